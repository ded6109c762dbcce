/*
 * Asks a question with radio buttons and hands the number of the selected one to a callback. The
 * dialog is built from a set of texts and task numbers; F1 makes it call the callback and then
 * closes the controller. The inventory's own controller offers measuring or looking at items, and
 * its callback puts the answer into the model's m_eTask.
 */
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
    TasksDialogC(const TaskTextsT& texts, int chosen, std::function<void(int)> choose)
        : StandardDialogC(StringC(texts.application, texts.title)), m_choose(std::move(choose))
    {
        SetHelpId(texts.helpId, texts.application);
        AddCtrl(new GUI::TextCtrlC(StringC(texts.application, texts.question)));
        for (const auto& [text, task] : texts.tasks) {
            m_pLastTask = new GUI::RadioButtonCtrlC(StringC(texts.application, text), task);
            AddCtrl(m_pLastTask);
        }
        // One button is enough to reach its whole group, here and in UpdateData. texts.tasks needs
        // at least one entry, or this pointer is still null.
        m_pLastTask->SelectSibling(chosen);
    }

    void UpdateData() override { m_choose(m_pLastTask->GetSelectedSibling()->GetValue()); }

private:
    std::function<void(int)> m_choose;
    GUI::RadioButtonCtrlC* m_pLastTask = nullptr;  ///< the dialog's
};

}  // namespace

TaskChoiceControllerC::TaskChoiceControllerC(GUI::ModelC* model, const TaskTextsT& texts, int chosen,
                                             std::function<void(int)> choose)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_Tasks, new TasksDialogC(texts, chosen, std::move(choose)), true));
    SetKey(F1, StringC(0, HT_Continue));
}

void TaskChoiceControllerC::OnF1Pressed()
{
    // The callback has to run before Close, because the application reads m_eTask when the
    // controller has closed.
    static_cast<TasksDialogC*>(GetDialog(DLG_Tasks))->UpdateData();
    Close(EC_KEY_CONT);
}

TasksControllerC::TasksControllerC(InventoryModelC* model)
    : TaskChoiceControllerC(model,
                            {.application = TEXTS,
                             .helpId = 3,
                             .title = TX_Tasks,
                             .question = TX_WhatToDo,
                             .tasks = {{TX_MeasureItems, TK_Survey}, {TX_LookAtItems, TK_Items}}},
                            model->m_eTask, [model](int task) { model->m_eTask = task; })
{
}

}  // namespace TLY
