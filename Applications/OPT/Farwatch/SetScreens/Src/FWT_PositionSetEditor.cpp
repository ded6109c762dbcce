/*
 * Drives the tabbed editor of one set. The pages work on the set that the model holds, which
 * Reload hands out to them after noting its name. A change of page and F1 both check the inputs of
 * the page in front, so that the set is complete when F1 judges it. F1 then looks for points, a
 * free name and a valid set before it stores; a refusal keeps the editor open.
 */
#include "FWT_PositionSetEditor.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_PositionSetModel.h"
#include "FWT_PositionTable.h"
#include "FWT_Texts.h"
#include "GUI_CheckInputs.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"

namespace FWT {

bool PositionSetEditorTabbedController::SetModel(GUI::ModelC* model)
{
    return dynamic_cast<PositionSetModel*>(model) != nullptr && TabbedControllerC::SetModel(model);
}

PositionSetModel* PositionSetEditorTabbedController::GetSetModel() const
{
    auto* const model = dynamic_cast<PositionSetModel*>(GetModel());
    // A wrong or absent model still comes back as null, so the callers here test the result before
    // they use it.
    VERIFY(model != nullptr);
    return model;
}

void PositionSetEditorTabbedController::Reload()
{
    const PositionSetModel* const model = GetSetModel();
    if (model == nullptr || !VERIFY(model->GetSet() != nullptr)) {
        return;
    }
    // Taken before the user can type another name; OnF1Pressed needs it to tell a rename from
    // storing under the same name.
    m_strOrigName = model->GetSet()->GetName();
    for (int page = 0; page < GetTabbedDialog()->GetPageCount(); ++page) {
        // Pages that don't implement PositionSetEditorI give null here and are passed over.
        if (auto* const editor = dynamic_cast<PositionSetEditorI*>(GetTabbedDialog()->GetPage(page))) {
            editor->SetPositionSet(model->GetSet());
        }
    }
}

void PositionSetEditorTabbedController::OnInitController()
{
    if (GetSetModel() == nullptr) {
        return;
    }
    // ShowPoints takes the last page for this one, so a derived class has to add its own pages
    // before it calls this method.
    auto* const points = new PositionTableController;
    VERIFY(points->SetModel(GetModel()));
    VERIFY(AddPage(points, StringC(AT_AppId, TT_FWT_SET_POINTS)));
    SetKey(F1, StringC(0, HT_Store));
    TabbedControllerC::OnInitController();
}

void PositionSetEditorTabbedController::OnControllerClosed(int exitCode)
{
    m_strOrigName = StringC();
    TabbedControllerC::OnControllerClosed(exitCode);
}

bool PositionSetEditorTabbedController::ConfirmClose(bool leaving)
{
    if (!TabbedControllerC::ConfirmClose(leaving)) {
        return false;
    }
    const PositionSetModel* const model = GetSetModel();
    const bool losesPoints = model != nullptr && model->LosesPoints();
    return !leaving || GUI::ConfirmLeaving(*GetTabbedDialog(), losesPoints);
}

bool PositionSetEditorTabbedController::CanChangeTab(int, int)
{
    return CheckInputs();
}

/// On the page in front: the others were left with valid ones.
bool PositionSetEditorTabbedController::CheckInputs()
{
    return GUI::CheckInputs(*GetTabbedDialog()->GetPage(GetActivePage()));
}

bool PositionSetEditorTabbedController::TakeInputs()
{
    if (!CheckInputs()) {
        return false;
    }
    // The page in front has not been left yet, so its inputs are fetched here; otherwise F1 would
    // judge and store older values.
    GetTabbedDialog()->GetPage(GetActivePage())->UpdateData();
    return true;
}

void PositionSetEditorTabbedController::ShowPoints()
{
    SetActivePage(GetTabbedDialog()->GetPageCount() - 1);
}

void PositionSetEditorTabbedController::OnF1Pressed()
{
    PositionSetModel* const model = GetSetModel();
    if (model == nullptr || !TakeInputs()) {
        return;
    }
    const auto set = model->GetSet();
    if (set->GetCollection()->Count() == 0) {
        constexpr unsigned number = 8006;
        GUI::Tell(number, StringC(AT_AppId, M_FWT_SET_WITH_NO_POINTS));
        ShowPoints();
        return;
    }
    // Without the comparison a set stored under its own name would be found as its own duplicate.
    // "Wall" changed to "Other" is looked up, "Wall" left as it is isn't. An empty original name
    // skips the lookup.
    const bool isRenamed = !m_strOrigName.IsEmpty() && set->GetName() != m_strOrigName;
    if (isRenamed && model->ExistsSet(set->GetName())) {
        GUI::ShowHostMessage(HT_AlreadyExists, {set->GetName()});
        SetActivePage(0);
        return;
    }
    if (!CheckSet()) {
        return;
    }
    const int result = model->UpdateSet();
    if (result == PositionSetModel::E_FAILED) {
        constexpr unsigned number = 8017;
        GUI::Tell(number, StringC(AT_AppId, M_FWT_SET_NOT_STORED), GUI::MessageDialogC::MT_Error);
        return;
    }
    // Results other than E_OK and E_FAILED are put down to the set's name, hence the message about
    // that field and the first page.
    if (result != PositionSetModel::E_OK) {
        GUI::ShowHostMessage(HT_CheckInput, {StringC(AT_AppId, P_FWT_SET_ID)});
        SetActivePage(0);
        return;
    }
    VERIFY(Close(EC_KEY_CONT));
}

}  // namespace FWT
