/*
 * Shows the rows of the point list on a map and keeps the map selection in step with the current
 * row of the list. Both directions meet in the iterator held by the model: ShowCurrent selects the
 * point it stands on, and TakeSelection moves it to the selected point. The item id shown on the
 * map is read from it afterwards.
 */
#include "TLY_ItemsGsv.h"

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "TLY_Model.h"
#include "TLY_PointList.h"

namespace TLY {

ItemsGsvControllerC::ItemsGsvControllerC(InventoryModelC* model)
    : m_selectionObserver([this](int, int) { TakeSelection(); })
{
    SetModel(model);
    auto* dialog = new GSV::GeospatialViewDialogC;
    m_pMap = dialog->GetGsvCtrl();
    m_pMap->SetJob(model->m_oMeasJobHelper.GetRef());
    // With points alone selectable, the id of a selected object is one that the list can search
    // for.
    m_pMap->GetSelection()->SetSelectableTypes({GSV::OT_Point});
    m_selectionObserver.Attach(m_pMap->GetSelection()->GetSubject());
    VERIFY(AddDialog(DLG_Map, dialog, true));
}

InventoryModelC& ItemsGsvControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void ItemsGsvControllerC::ShowPoints()
{
    const PointListIteratorC* points = GetInventoryModel().m_pPointListIter;
    if (!VERIFY(points != nullptr)) {
        return;
    }
    GSV::ObjectVecT objects;
    // An index past the last row gives nullptr, which ends the loop.
    for (int i = 0; const PointRowDataC* point = points->GetPointRowData(i); ++i) {
        objects.push_back({GetInventoryModel().GetJob(), GSV::OT_Point, point->m_refTP.GetUniqueId()});
    }
    m_pMap->SetObjects(objects);
    ShowCurrent();
}

void ItemsGsvControllerC::ShowCurrent()
{
    const PointRowDataC* point = GetInventoryModel().m_pPointListIter->GetPointRowData();
    // The observer may call TakeSelection for these changes too. An empty selection is ignored
    // there, and selecting the current point finds the row that is already current, so the list
    // does not move.
    m_pMap->GetSelection()->Clear();
    if (point != nullptr) {
        m_pMap->GetSelection()->Select({GetInventoryModel().GetJob(), GSV::OT_Point, point->m_refTP.GetUniqueId()});
    }
    ShowItemId();
}

void ItemsGsvControllerC::TakeSelection()
{
    const GSV::SelectionC& selection = *m_pMap->GetSelection();
    // None or several selected points do not name one row, so the current row then stays.
    if (selection.GetItemCount() == 1) {
        GetInventoryModel().m_pPointListIter->Search(static_cast<int>(selection.GetItem(0).GetUniqueId()));
        ShowItemId();
    }
}

void ItemsGsvControllerC::ShowItemId()
{
    const PointRowDataC* point = GetInventoryModel().m_pPointListIter->GetPointRowData();
    const bool hasItemId = GetInventoryModel().m_bUseItemId && point != nullptr && point->HasItemId();
    m_pMap->SetInfoText(hasItemId ? point->m_strItemId : StringC());
    m_pMap->ShowInfoText(hasItemId);
}

}  // namespace TLY
