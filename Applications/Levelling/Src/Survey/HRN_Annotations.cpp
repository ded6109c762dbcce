/*
 * Lets the user edit the annotations of a point in one dialog of combo lines. The texts are taken
 * from the model when the dialog is built and go back to it only on F1. Nothing here writes to the
 * job; the coding controller does that.
 */
#include "HRN_Annotations.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "HRN_Model.h"
#include "HRN_Texts.h"

namespace HRN {
namespace {

constexpr int LABELS[] = {HT_Annotation1, HT_Annotation2, HT_Annotation3, HT_Annotation4};

}  // namespace

AnnotationsControllerC::AnnotationsControllerC(ModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
}

void AnnotationsControllerC::OnInitController()
{
    constexpr int longest = 30;
    SetKey(F1, StringC(0, HT_Ok));
    auto* dialog = new GUI::StandardDialogC(Text(98));
    for (int i = 0; i < ModelC::ANNOTATION_COUNT; ++i) {
        auto* line = new GUI::ComboLineCtrlC(i + 1, StringC(0, LABELS[i]), GUI::IC_String);
        line->GetStringInputCtrl()->SetCharsCountMax(longest);
        line->SetEmptyAllowed(true);
        line->SetText(m_model.GetAnnotation(i));
        dialog->AddCtrl(line);
    }
    VERIFY(AddDialog(1, dialog, true));
}

void AnnotationsControllerC::OnF1Pressed()
{
    for (int i = 0; i < ModelC::ANNOTATION_COUNT; ++i) {
        m_model.SetAnnotation(i, GetComboLine(i + 1)->GetStringInputCtrl()->GetString());
    }
    Close(EC_KEY_CONT);
}

}  // namespace HRN
