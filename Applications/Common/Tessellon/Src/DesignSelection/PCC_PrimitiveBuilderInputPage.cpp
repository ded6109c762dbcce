/*
 * Passes what the user does in the input lines on to the builder model. Control ids equal item
 * ids, so an event leads straight to its item: focus selects it, a chosen point or an entered
 * distance is written to it. When the model refuses a point, the user is told and the line goes
 * back to the point that the model still holds.
 */
#include "PCC_PrimitiveBuilderInputPage.h"

#include "ABL_DataManagementPointCtrl.h"
#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PCC_PrimitiveBuilderModel.h"
#include "PCC_Tokens.h"

namespace PCC {
namespace {

constexpr int DLG_INPUT = 1;

PrimitiveBuilderModel* GetBuilderModel(const GUI::ModelHandlerC& holder)
{
    auto* builderModel = dynamic_cast<PrimitiveBuilderModel*>(holder.GetModel());
    VERIFY(builderModel != nullptr);
    return builderModel;
}

}  // namespace

void PrimitiveBuilderInputDialog::OnFocusedCtrlChanged(int ctrlId)
{
    if (PrimitiveBuilderModel* model = GetBuilderModel(*this)) {
        model->SetSelectedItemId(ctrlId);
    }
}

void PrimitiveBuilderInputPage::CreateInputDialog()
{
    auto* dialog = new PrimitiveBuilderInputDialog;
    // The dialog needs the model itself, because OnFocusedCtrlChanged looks for it in the dialog
    // and not in the page.
    VERIFY(dialog->SetModel(GetModel()));
    if (!VERIFY(AddDialog(DLG_INPUT, dialog, true))) {
        delete dialog;
    }
}

GUI::StandardDialogC* PrimitiveBuilderInputPage::GetInputDialog() const
{
    return static_cast<GUI::StandardDialogC*>(GetDialog(DLG_INPUT));
}

void PrimitiveBuilderInputPage::OnUserEvent(int event, int ctrlId)
{
    PrimitiveBuilderModel* model = GetBuilderModel(*this);
    if (model == nullptr) {
        return;
    }
    if (event == GUI::EV_Chosen && model->ItemPointExist(ctrlId)) {
        if (!OnPointChanged(ctrlId)) {
            KeepPointBefore(ctrlId);
        }
    } else if (event == GUI::EV_Entered && model->ItemDistanceExist(ctrlId)) {
        model->SetItemDistance(ctrlId, GetComboLine(ctrlId)->GetDistanceInputCtrl()->GetValueStd());
    }
}

bool PrimitiveBuilderInputPage::OnPointChanged(int itemId)
{
    PrimitiveBuilderModel* model = GetBuilderModel(*this);
    const auto* uxPoint = dynamic_cast<const ABL::DataManagementPointCtrlC*>(GetCtrl(itemId));
    if (model == nullptr || !VERIFY(uxPoint != nullptr)) {
        return false;
    }
    const ODM::DbTechnicalPointRefC point = uxPoint->GetSelectedPoint();
    // A line without a selected point is no failure: the model stays as it is, and SetItemPoint,
    // which asserts on null, isn't called.
    return point.IsNull() || model->SetItemPoint(itemId, point, model->GetJob().GetDatabase());
}

void PrimitiveBuilderInputPage::KeepPointBefore(int itemId)
{
    auto* uxPoint = dynamic_cast<ABL::DataManagementPointCtrlC*>(GetCtrl(itemId));
    if (!VERIFY(uxPoint != nullptr)) {
        return;
    }
    ShowHeightMissing(uxPoint->GetPointId());
    const ItemPoint& before = GetBuilderModel(*this)->GetItemPoint(itemId);
    // The model refused the new point and so still holds the one before. With none before, the
    // slot stays empty, and HasAllPoints stops at this line when the user wants to continue.
    if (before.uniqueId != 0) {
        uxPoint->SelectPoint(ODM::DbTechnicalPointExtentC(before.database).Find(before.uniqueId));
    }
}

void ShowHeightMissing(const StringC& point)
{
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_POINT_WITHOUT_HEIGHT_TOK, point));
}

}  // namespace PCC
