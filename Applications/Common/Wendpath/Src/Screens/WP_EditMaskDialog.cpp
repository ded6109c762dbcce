/*
 * Edits the lines shown on the info page of the active setout method, and whether and which survey
 * display mask is shown. OnInitDialog creates the controls, RefreshControls fills them from the
 * settings and the page, and Store writes them back. The changed marks of the controls link these
 * steps: a refresh leaves a marked control alone, and storing clears the mark. If no info page is
 * found at the start there are no controls, which the other methods recognise by a null
 * m_pDspMaskCtrl.
 */
#include "WP_EditMaskDialog.h"

#include "ABL_CreateCtrl.h"
#include "ABL_DisplayMaskCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_ConfigPages.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutMethodContainer.h"

namespace WP {

namespace {

/// An entry that is not there leaves none selected, so that nothing else is stored in its place.
void Select(GUI::ComboLineCtrlC& line, int lineId)
{
    if (!line.GetComboBoxInputCtrl()->SetSelectedId(lineId)) {
        line.SetEmpty();
    }
}

}  // namespace

// Ticking the box shows or hides the mask list at once. Choosing a mask marks the list as changed,
// which keeps the choice through a refresh and makes StoreDisplayMask use it.
EditMaskDialogC::EditMaskDialogC(RoadConfigModelC* settings)
    : m_showObserver([this](int event, int) { event == GUI::EV_Ticked ? OnShowChanged() : void(); }),
      m_maskObserver([this](int event, int) { event == GUI::EV_Chosen ? m_pDspMaskCtrl->SetInputChanged() : void(); })
{
    constexpr int helpId = 483;

    VERIFY(m_settings.SetModel(settings));
    SetId(DLG_RC_Info);
    SetHelpId(helpId);
    SetKey(F4, StringC(0, HT_Clear));
    SetKey(SHIFT_F5, StringC(0, HT_Default));
}

RoadConfigModelC& EditMaskDialogC::GetSettings() const
{
    // The cast relies on the constructor having set a RoadConfigModelC as the model.
    return static_cast<RoadConfigModelC&>(*m_settings.GetModel());
}

// Goes from the application id to its configuration, the method container, the active method and
// its page, and each step may give null. It is looked up for each use, so the result follows a
// change of the active method. Callers have to test it.
InfoPageConfigC* EditMaskDialogC::FindInfoPage() const
{
    const auto application = static_cast<unsigned>(GetSettings().GetApplicationId());
    ConfigI* config = ConfigContainerC::Instance()->GetConfigByApplId(application);
    const SetoutMethodContainerC* methods = config != nullptr ? config->GetSetoutMethodContainer() : nullptr;
    const SetoutMethodI* method = methods != nullptr ? methods->GetActiveSetoutMethod() : nullptr;
    InfoPageConfigC* page = method != nullptr ? method->GetInfoPageConfig() : nullptr;
    VERIFY(page != nullptr);
    return page;
}

// Returns false as long as the mask control does not exist.
bool EditMaskDialogC::FocusDisplayMask()
{
    return m_pDspMaskCtrl != nullptr && m_pDspMaskCtrl->SetFocus();
}

void EditMaskDialogC::OnInitDialog()
{
    InfoPageConfigC* page = FindInfoPage();
    if (page == nullptr) {
        return;
    }
    // None has an id: those of the settings screen belong to items that the screen itself stores.
    m_pShowDspMaskCheckBox = new GUI::CheckBoxCtrlC(StringC(TEXTS, P_WP_SHOW_SURVEY_SCREEN_TOK));
    m_showObserver.Attach(m_pShowDspMaskCheckBox->GetSubject());
    AddCtrl(m_pShowDspMaskCheckBox);
    m_pDspMaskCtrl = new ABL::DisplayMaskCtrlC(&GetSettings());
    m_pDspMaskCtrl->SetLabel(StringC(TEXTS, P_WP_SCREEN_TO_SHOW_TOK));
    m_maskObserver.Attach(m_pDspMaskCtrl->GetInputCtrl()->GetSubject());
    AddCtrl(m_pDspMaskCtrl);
    VERIFY(Group(m_pShowDspMaskCheckBox, m_pDspMaskCtrl));

    auto* method = new GUI::ComboLineCtrlC(GUI::IC_String);
    method->SetLabel(StringC(TEXTS, P_WP_METHOD_TOK));
    method->SetText(StringC(TEXTS, page->GetSetoutNameTok()));
    // The method name is shown for information and can't be focused.
    method->SetCtrlState(GUI::CS_FocusUnable);
    method->SetEmptyAllowed(true);
    AddCtrl(method);
    for (unsigned short i = 0; i < m_lines.size(); ++i) {
        // Controls are numbered from 1 and the array from 0: m_lines[0] gets control 1. The line
        // ids read and stored elsewhere use the index from 0.
        m_lines[i] = page->CreateInfoMaskCtrl(i + 1);
        m_lines[i]->SetEmptyAllowed(true);
        AddCtrl(m_lines[i]);
    }
    VERIFY(Group(method, m_lines.back()));
}

void EditMaskDialogC::RefreshControls()
{
    const InfoPageConfigC* page = FindInfoPage();
    if (page != nullptr && m_pDspMaskCtrl != nullptr) {
        // Also runs when another screen has closed over this one: what was changed meanwhile stays.
        if (!m_pShowDspMaskCheckBox->IsInputChanged()) {
            bool isShown = false;
            VERIFY(GetSettings().GetItemVal(RoadConfigModelC::MI_bShowDisplayMask, isShown));
            m_pShowDspMaskCheckBox->SetValue(isShown);
        }
        // Called directly, so that the mask list matches the box even when no tick event has come.
        OnShowChanged();
        if (!m_pDspMaskCtrl->IsInputChanged()) {
            m_pDspMaskCtrl->SetSelection(GetSettings().GetDisplayMaskName());
        }
        for (unsigned short i = 0; i < m_lines.size(); ++i) {
            // A line the page can't tell starts out as unused.
            int lineId = ABL::SMC_TYP_UnusedLine;
            VERIFY(page->GetInfoLineId(i, lineId));
            if (!m_lines[i]->IsInputChanged()) {
                Select(*m_lines[i], lineId);
            }
        }
    }
    StandardDialogC::RefreshControls();
}

void EditMaskDialogC::OnShowChanged()
{
    m_pDspMaskCtrl->Show(m_pShowDspMaskCheckBox->IsChecked());
}

// Returns whether anything differs from the settings, which decides whether Store notifies.
bool EditMaskDialogC::StoreDisplayMask()
{
    RoadConfigModelC& settings = GetSettings();
    bool isShown = false;
    VERIFY(settings.GetItemVal(RoadConfigModelC::MI_bShowDisplayMask, isShown));
    const bool shows = m_pShowDspMaskCheckBox->IsChecked();
    // The page may be one of the other sensor, which can't be chosen here.
    const StringC mask =
        m_pDspMaskCtrl->IsInputChanged() ? m_pDspMaskCtrl->GetSelection() : settings.GetDisplayMaskName();
    // Cleared before the comparison can return, so the next refresh reads the settings again even
    // if nothing was stored.
    m_pShowDspMaskCheckBox->SetInputChanged(false);
    m_pDspMaskCtrl->SetInputChanged(false);
    // Ticking the box and unticking it again ends here, and the settings are not marked as
    // changed.
    if (shows == isShown && mask == settings.GetDisplayMaskName()) {
        return false;
    }
    settings.SetChanged(true);
    settings.SetDisplayMaskName(mask);
    VERIFY(settings.SetItemVal(RoadConfigModelC::MI_bShowDisplayMask, shows));
    return true;
}

void EditMaskDialogC::Store()
{
    // At this point the lines still have their changed marks, so a refresh set off by the
    // notification would not overwrite entries that are yet to be stored.
    if (m_pDspMaskCtrl != nullptr && StoreDisplayMask()) {
        GetSettings().GetSubject()->Notify(RoadConfigModelC::RC_DisplayMask);
    }
    InfoPageConfigC* page = FindInfoPage();
    if (page == nullptr || m_pDspMaskCtrl == nullptr) {
        return;
    }
    for (unsigned short i = 0; i < m_lines.size(); ++i) {
        page->SetInfoLineId(i, m_lines[i]->GetComboBoxInputCtrl()->GetSelectedId());
        m_lines[i]->SetInputChanged(false);
    }
    // The loop sets the lines one by one; the mask is stored once, after the last of them.
    VERIFY(page->StoreInfoMask());
}

// Fills the lines with the defaults of the page or sets them all to unused. This affects the
// controls alone; the page keeps its lines until Store runs.
void EditMaskDialogC::SelectLines(bool defaults)
{
    const InfoPageConfigC* page = FindInfoPage();
    if (page == nullptr || m_pDspMaskCtrl == nullptr) {
        return;
    }
    for (unsigned short i = 0; i < m_lines.size(); ++i) {
        int lineId = ABL::SMC_TYP_UnusedLine;
        if (defaults) {
            VERIFY(page->GetDfltInfoLineId(i, lineId));
        }
        Select(*m_lines[i], lineId);
        // Marked like an entry by the user, as the next refresh would otherwise bring back the
        // lines of the page.
        m_lines[i]->SetInputChanged();
    }
}

// Clears the lines, as the label of the key says; the display mask is left as it is.
void EditMaskDialogC::OnF4Pressed()
{
    SelectLines(false);
}

// Brings back the default lines and likewise leaves the display mask alone.
void EditMaskDialogC::OnSHF5Pressed()
{
    SelectLines(true);
}

}  // namespace WP
