#include "DCW_Tasks.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_Model.h"
#include "DCW_Texts.h"
#include "GUI_RadioButtonCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"

namespace DCW {
namespace {

class TasksDialogC : public GUI::StandardDialogC {
public:
    explicit TasksDialogC(PipelineModelC& model)
        : StandardDialogC(StringC(APP_ID, TX_Tasks)),
          m_model(model),
          m_pSurveyRadio(new GUI::RadioButtonCtrlC(StringC(APP_ID, TX_MeasurePipeline), PMT_Survey))
    {
        constexpr int helpId = 204;
        SetHelpId(helpId, APP_ID);
        AddCtrl(new GUI::TextCtrlC(StringC(APP_ID, TX_WhatToDo)));
        AddCtrl(m_pSurveyRadio);
        AddCtrl(new GUI::RadioButtonCtrlC(StringC(APP_ID, TX_LookAtItems), PMT_Items));
        AddCtrl(new GUI::RadioButtonCtrlC(StringC(APP_ID, TX_LookAtWelds), PMT_WeldMapping));
    }

    void OnInitDialog() override { m_pSurveyRadio->SelectSibling(m_model.GetPipelineMainTask()); }

    void UpdateData() override
    {
        const int task = m_pSurveyRadio->GetSelectedSibling()->GetValue();
        m_model.SetPipelineMainTask(static_cast<TYPE_PipelineMainTasksT>(task));
    }

private:
    PipelineModelC& m_model;
    GUI::RadioButtonCtrlC* m_pSurveyRadio;  ///< the dialog's
};

}  // namespace

TasksControllerC::TasksControllerC(PipelineModelC* model)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_Tasks, new TasksDialogC(*model), true));
    SetKey(F1, StringC(0, HT_Continue));
}

void TasksControllerC::OnF1Pressed()
{
    static_cast<TasksDialogC*>(GetDialog(DLG_Tasks))->UpdateData();
    Close(EC_KEY_CONT);
}

}  // namespace DCW
