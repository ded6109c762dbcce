/*
 * A line for choosing a display mask by name, which F3 opens for editing. The choice holds an
 * entry for none and the masks in use for the present sensor. The editor runs under a controller
 * of its own, which refills the choice when the editor is confirmed. The key belongs to the line
 * only while it has the focus.
 */
#include "ABL_DisplayMaskCtrl.h"

#include "ABL_AppConfigModel.h"
#include "ABL_DisplayMaskEditor.h"
#include "ABL_DisplayMasks.h"
#include "ABL_SystemState.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_Screen.h"

namespace ABL {
namespace {

int GetSensor()
{
    return ABL_SystemState()->GetSensorKind();
}

}  // namespace

/// Belongs to no screen: its child covers the one in front.
class DisplayMaskCtrlC::EditorHostC : public GUI::ControllerC {
public:
    explicit EditorHostC(DisplayMaskCtrlC& line) : m_line(line) {}

    void Edit(int mask)
    {
        constexpr int editor = 1;
        // Kept for the time of closing, when the mask must be found by number because its name may
        // have changed.
        m_iMask = mask;
        Open(editor, std::make_unique<DisplayMaskEditorC>(mask, GetSensor()));
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        if (exitCode == EC_KEY_CONT) {
            // Filled again before selecting, since the selection goes by name and the mask may be
            // new or renamed. Other exit codes leave the choice alone.
            m_line.FillChoice();
            m_line.SetSelection(DisplayMasksC::GetName(m_iMask, GetSensor()));
            m_line.RaiseEvent(GUI::EV_Chosen);
        }
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }

private:
    DisplayMaskCtrlC& m_line;
    int m_iMask = 0;
};

DisplayMaskCtrlC::DisplayMaskCtrlC(AppConfigModelC* model)
    : ComboLineCtrlC(IC_ComboBox), m_pEditorHost(std::make_unique<EditorHostC>(*this))
{
    SetLabel(StringC(0, HT_Page));
    FillChoice();
    if (model != nullptr) {
        SetSelection(model->GetDisplayMaskName());
    }
}

DisplayMaskCtrlC::~DisplayMaskCtrlC() = default;

void DisplayMaskCtrlC::FillChoice()
{
    GUI::ComboBoxCtrlC* choice = GetComboBoxInputCtrl();
    choice->Clear();
    choice->AddItem(StringC(0, HT_None));
    for (int mask = 0; mask < DisplayMasksC::MASK_COUNT; ++mask) {
        // Masks without lines are left out.
        if (DisplayMasksC::IsInUse(mask, 0, GetSensor())) {
            choice->AddItem(DisplayMasksC::GetName(mask, GetSensor()));
        }
    }
}

StringC DisplayMaskCtrlC::GetSelection() const
{
    const StringC name = GetComboBoxInputCtrl()->GetSelectedStr();
    // None reads as an empty string, so callers need not know the text of that entry.
    return name == StringC(0, HT_None) ? StringC() : name;
}

void DisplayMaskCtrlC::SetSelection(const StringC& name)
{
    // A name that the choice does not hold falls back to none.
    if (!GetComboBoxInputCtrl()->SetSelectedStr(name)) {
        GetComboBoxInputCtrl()->SetSelectedStr(StringC(0, HT_None));
    }
}

void DisplayMaskCtrlC::EditMask()
{
    int mask = DisplayMasksC::Find(GetSelection(), GetSensor());
    // With none chosen, the first unused mask is edited: if 0 is in use and 1 is not, that is 1.
    // If all are in use, the mask stays -1 and no editor opens.
    for (int unused = 0; mask == -1 && unused < DisplayMasksC::MASK_COUNT; ++unused) {
        if (!DisplayMasksC::IsInUse(unused, 0, GetSensor())) {
            mask = unused;
        }
    }
    if (mask != -1) {
        m_pEditorHost->Edit(mask);
    }
}

void DisplayMaskCtrlC::OnFocusGot()
{
    ComboLineCtrlC::OnFocusGot();
    GUI::ControllerC* screen = GUI::ScreenC::Instance()->GetActiveController();
    // A key that the screen already has on F3 stays. The flag records that this line set the key,
    // so that losing the focus does not remove someone else's.
    if (screen != nullptr && screen->GetKey(GUI::F3) == nullptr) {
        screen->SetKey(GUI::F3, StringC(0, HT_Edit));
        screen->RefreshKeys();
        m_bKeySet = true;
    }
}

void DisplayMaskCtrlC::OnFocusLost()
{
    GUI::ControllerC* screen = GUI::ScreenC::Instance()->GetActiveController();
    // The exchange comes first in the condition, so the flag is cleared even when no screen is
    // active.
    if (std::exchange(m_bKeySet, false) && screen != nullptr) {
        screen->RemoveKey(GUI::F3);
        screen->RefreshKeys();
    }
    ComboLineCtrlC::OnFocusLost();
}

}  // namespace ABL
