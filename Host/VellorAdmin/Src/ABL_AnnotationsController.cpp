/*
 * Shows a dialog with one text line for each annotation and takes the edited texts over into
 * m_annotations on F1. Until then nothing there changes, so leaving another way keeps the former
 * texts. Line ids are the index plus one, both when the lines are made and when they are read.
 */
#include "ABL_AnnotationsController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"

namespace ABL {

AnnotationsControllerC::AnnotationsControllerC(AnnotationsT& annotations, unsigned fixed)
    : m_annotations(annotations), m_uFixed(fixed)
{
}

void AnnotationsControllerC::OnInitController()
{
    constexpr int labels[] = {HT_Annotation1, HT_Annotation2, HT_Annotation3, HT_Annotation4};
    constexpr int longest = 30;
    SetKey(F1, StringC(0, HT_Ok));
    auto* dialog = new GUI::StandardDialogC(StringC(0, HT_Notes));
    for (std::size_t i = 0; i < m_annotations.size(); ++i) {
        auto* line = new GUI::ComboLineCtrlC(static_cast<int>(i) + 1, StringC(0, labels[i]), GUI::IC_String);
        line->SetEmptyAllowed(true);
        line->SetText(m_annotations[i]);
        // Bit i fixes line i: a mask of 5, binary 101, locks the first and the third. F1 skips the
        // same lines.
        if ((m_uFixed >> i & 1U) != 0) {
            line->SetCtrlState(GUI::CS_FocusUnable);
        } else {
            line->GetStringInputCtrl()->SetCharsCountMax(longest);
        }
        dialog->AddCtrl(line);
    }
    VERIFY(AddDialog(1, dialog, true));
}

void AnnotationsControllerC::OnF1Pressed()
{
    for (std::size_t i = 0; i < m_annotations.size(); ++i) {
        if ((m_uFixed >> i & 1U) == 0) {
            m_annotations[i] = GetComboLine(static_cast<int>(i) + 1)->GetStringInputCtrl()->GetString();
        }
    }
    Close(EC_KEY_CONT);
}

bool AnnotationsControllerC::ConfirmClose(bool leaving)
{
    // The question about unsaved input comes only when the user is leaving; any other close goes
    // through unasked.
    return !leaving || GUI::ConfirmLeaving(*GetDialog(1));
}

}  // namespace ABL
