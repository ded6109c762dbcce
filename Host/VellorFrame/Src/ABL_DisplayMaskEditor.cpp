/*
 * Edits the name of a display mask and the kind of each of its lines. The constructor fills the
 * dialog from the kept mask, and nothing is changed there until F1 has checked the name and handed
 * over all lines at once. Closing with EC_KEY_CONT tells the opener that the mask was changed.
 */
#include "ABL_DisplayMaskEditor.h"

#include "ABL_CreateCtrl.h"
#include "ABL_CtrlKinds.h"
#include "ABL_DisplayMasks.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"

namespace ABL {
namespace {

constexpr int NAME_ID = 100;
constexpr int LONGEST_NAME = 17;  // of what the settings keep

}  // namespace

DisplayMaskEditorC::DisplayMaskEditorC(int mask, int key)
    : m_iMask(mask), m_iKey(key), m_pName(new GUI::ComboLineCtrlC(NAME_ID, StringC(0, HT_Name), GUI::IC_String))
{
    auto* dialog = new GUI::StandardDialogC(StringC(0, HT_Page));
    m_pName->GetStringInputCtrl()->SetCharsCountMax(LONGEST_NAME);
    m_pName->SetText(DisplayMasksC::GetName(mask, key));
    dialog->AddCtrl(m_pName);

    std::vector<int> kinds = GetCtrlKinds();
    // Only values of the survey: another job chosen while measuring would change nothing.
    std::erase_if(kinds, [](int kind) { return kind > SMC_TYP_Separator && kind < SMC_TYP_PointCode; });
    const std::vector<int> present = DisplayMasksC::GetLines(mask, key);
    for (size_t i = 0; i < std::size(HT_Lines); ++i) {
        // Line numbers start at 1 and have to stay below NAME_ID to be distinct from the name's.
        auto* line = new GUI::ComboLineCtrlC(static_cast<int>(i) + 1, StringC(0, HT_Lines[i]), GUI::IC_ComboBox);
        for (const int kind : kinds) {
            // The kind serves as the entry's id, so F1 reads it back without regard to the text.
            line->GetComboBoxInputCtrl()->AddItem(StringC(0, GetCtrlToken(kind)), kind);
        }
        // Lines beyond the kept ones show as unused: with four kept, these are the fifth and
        // later.
        line->GetComboBoxInputCtrl()->SetSelectedId(i < present.size() ? present[i] : SMC_TYP_UnusedLine);
        dialog->AddCtrl(line);
        m_lines.push_back(line);
    }
    AddDialog(1, dialog, true);
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(SHIFT_F1, StringC());  // the settings from which it was opened would begin anew
}

void DisplayMaskEditorC::OnF1Pressed()
{
    const StringC name = m_pName->GetStringInputCtrl()->GetString();
    if (name.IsEmpty()) {
        GUI::TellMissing(*m_pName);
        return;
    }
    const int sameName = DisplayMasksC::Find(name, m_iKey);
    // Finding this mask itself means that the name is unchanged, which is fine. Another mask's
    // name is refused because masks are looked up by name.
    if (sameName != -1 && sameName != m_iMask) {
        GUI::ShowHostMessage(HT_AlreadyExists, {name});
        return;
    }

    std::vector<int> kinds;
    for (const GUI::ComboLineCtrlC* line : m_lines) {
        kinds.push_back(line->GetComboBoxInputCtrl()->GetSelectedId());
    }
    // Only unused lines at the end are cut; gaps between others stay. If every line is unused, the
    // list becomes empty and the mask counts as not in use.
    while (!kinds.empty() && kinds.back() == SMC_TYP_UnusedLine) {
        kinds.pop_back();
    }
    DisplayMasksC::SetLines(m_iMask, m_iKey, name, kinds);
    Close(EC_KEY_CONT);
}

}  // namespace ABL
