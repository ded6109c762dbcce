/*
 * Shows the event's four annotations as text lines and writes the surveyor's two back to the model
 * when F1 is pressed. The two from the receiver are shown but cannot take the focus. Edits stay in
 * the controls until F1, which reads them through the line pointers that the initialisation set,
 * so the dialog must be built first.
 */
#include "PLS_Annotations.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "PLS_Model.h"

namespace PLS {

AnnotationsControllerC::AnnotationsControllerC(PulseModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
}

void AnnotationsControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Ok));
    auto* dialog = new GUI::StandardDialogC(StringC(APP_ID, 6));
    const auto add = [&](PulseModelC::AnnotationT index, int label, bool isOpen) {
        auto* line = new GUI::ComboLineCtrlC(index + 1, StringC(0, label), GUI::IC_String);
        line->SetText(m_model.GetEventAnnotation(index));
        line->SetEmptyAllowed(true);
        line->SetCtrlState(isOpen ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
        dialog->AddCtrl(line);
        return line;
    };
    m_pFirst = add(PulseModelC::AN_First, HT_Annotation1, true);
    add(PulseModelC::AN_EventCount, HT_Annotation2, false);
    add(PulseModelC::AN_EventTime, HT_Annotation3, false);
    m_pLast = add(PulseModelC::AN_Last, HT_Annotation4, true);
    VERIFY(AddDialog(1, dialog, true));
}

void AnnotationsControllerC::OnF1Pressed()
{
    m_model.SetEventAnnotation(PulseModelC::AN_First, m_pFirst->GetStringInputCtrl()->GetString());
    m_model.SetEventAnnotation(PulseModelC::AN_Last, m_pLast->GetStringInputCtrl()->GetString());
    Close(EC_KEY_CONT);
}

}  // namespace PLS
