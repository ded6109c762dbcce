#include "TLY_Tasks.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_RadioButtonCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TLY_Model.h"

namespace TLY {
namespace {

class TasksDialogC : public GUI::StandardDialogC {
public:
    explicit TasksDialogC(InventoryModelC& model)
        : StandardDialogC(StringC(TEXTS, TX_Tasks)),
          m_model(model),
          m_pSurvey(new GUI::RadioButtonCtrlC(StringC(TEXTS, TX_MeasureItems), TK_Survey))
    {
        constexpr int helpId = 3;
        SetHelpId(helpId, TEXTS);
        AddCtrl(new GUI::TextCtrlC(StringC(TEXTS, TX_WhatToDo)));
        AddCtrl(m_pSurvey);
        AddCtrl(new GUI::RadioButtonCtrlC(StringC(TEXTS, TX_LookAtItems), TK_Items));
    }

    void OnInitDialog() override { m_pSurvey->SelectSibling(m_model.m_eTask); }
    void UpdateData() override { m_model.m_eTask = m_pSurvey->GetSelectedSibling()->GetValue(); }

private:
    InventoryModelC& m_model;
    GUI::RadioButtonCtrlC* m_pSurvey;  ///< the dialog's
};

}  // namespace

TasksControllerC::TasksControllerC(InventoryModelC* model)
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

}  // namespace TLY
