#include "PCC_PointManagementController.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_PointListIterator.h"
#include "API_Assert.h"
#include "GSV_Selection.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

/// Points without height can't be compared.
void Add(PointList& list, const ODM::DbTechnicalPointRefC& point)
{
    constexpr int withHeight = 1;

    GMP::Point3DC position;
    if (!point.IsNull() && ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(point, position, 1, withHeight)) {
        list.Points.push_back(Point::FromGmpPoint(position));
        list.PointIds.push_back(point.GetUniqueId());
    }
}

void FillPointListFromRows(PointList& list, ABL::PointListIteratorC& itr)
{
    if (itr.IsEmpty()) {
        return;
    }
    const StringC current = itr.GetUniqueStr();
    itr.Reset();
    do {
        if (itr.IsMarked()) {
            Add(list, itr.GetPointRef());
        }
    } while (itr.Advance());
    itr.SearchUnique(current);
}

void FillPointListFromMap(PointList& list, const GSV::SelectionC& selection)
{
    for (unsigned i = 0; i < selection.GetItemCount(); ++i) {
        Add(list, selection.GetItem(i).GetPointRef());
    }
}

}  // namespace

PointManagementController::PointManagementController(int jobKind) : DataSelectionController(jobKind, ABL::DMSettingsC())
{
}

void PointManagementController::OnInitController()
{
    DataSelectionController::OnInitController();
    if (GSV::SelectionC* selection = GetMapSelection()) {
        selection->SetMultiSelectionMode(true);
    }
}

void PointManagementController::OnControllerActivated()
{
    DataSelectionController::OnControllerActivated();
    GUI::ShowInfoText(StringC(AT_AppId, I_OCC_SELECT_POINTS_FROM_MAP_TOK));
}

void PointManagementController::OnControllerClosed(int exitCode)
{
    GUI::ShowInfoText(StringC());
    DataSelectionController::OnControllerClosed(exitCode);
}

bool PointManagementController::TakeSelection()
{
    constexpr unsigned message = 8005;

    m_pointList = {};
    auto* itr = dynamic_cast<ABL::PointListIteratorC*>(GetListIterator());
    const GSV::SelectionC* gsvSelection = GetMapSelection();
    if (!VERIFY(itr != 0) || !VERIFY(gsvSelection != 0)) {
        return false;
    }
    ODM::DbTransactionC transaction(itr->GetDatabase());
    transaction.Begin(0);
    try {
        if (gsvSelection->GetItemCount() > 1) {
            FillPointListFromMap(m_pointList, *gsvSelection);
        } else {
            FillPointListFromRows(m_pointList, *itr);
        }
        m_pointList.Name = itr->GetDatabase()->GetJobName();
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 0);
    }
    if (m_pointList.Points.size() < m_uMinimumCount) {
        GUI::ShowMessageBox(GUI::MessageDialogC::MT_Warning, message, StringC(AT_AppId, M_PCC_MINIMUM_3_POINTS_TOK));
        return false;
    }
    return true;
}

}  // namespace PCC
