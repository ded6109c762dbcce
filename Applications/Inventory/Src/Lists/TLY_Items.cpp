/*
 * Shows the items of a job on two pages, a list and a map, which share one PointListIteratorC and
 * so one current row. PointsDialogC owns the iterator and lends it to the model, where the map and
 * the search find it. Finding, editing, filtering and deleting start on the list page and come
 * back to its Refresh; where the rows may have changed, the map is filled again as well. A change
 * of the job data reported by the application takes the same way.
 */
#include "TLY_Items.h"

#include "ABL_ApplicationManager.h"
#include "ABL_PointMean.h"
#include "ABL_PointUse.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "GUI_TextCtrl.h"
#include "ODM_StoreWhole.h"
#include "TLY_Export.h"
#include "TLY_FindItem.h"
#include "TLY_Item.h"
#include "TLY_ItemCodeFilter.h"
#include "TLY_ItemsGsv.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_PointList.h"

namespace TLY {

bool DeleteListedItem(const PointRowDataC& row, const std::function<bool()>& deletePoints)
{
    // Set by deletePoints inside StoreWhole, so that a refusal can be told from storing that
    // failed for another reason. It stays true if deletePoints is not reached or throws, and the
    // message below is then left out.
    bool isAllowed = true;
    const bool isDeleted =
        ODM::StoreWhole(row.m_refTP.GetDatabase(), "delete an item", [&] { return isAllowed = deletePoints(); });
    if (!isAllowed) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_NotDeleted, row.m_strPointId, StringC()));
    }
    return isDeleted;
}

// The iterator reads the job in its own constructor, so the rows are there before the list control
// is built on them. The model gets a plain pointer, and the ownership stays with m_pPoints.
PointsDialogC::PointsDialogC(InventoryModelC& model) : m_pPoints(std::make_unique<PointListIteratorC>(&model))
{
    constexpr int helpId = 6;
    SetHelpId(helpId, TEXTS);
    m_modelHolder.SetModel(&model);
    model.m_pPointListIter = m_pPoints.get();
    m_pListCtrl = new PointListCtrlC(m_pPoints.get(), model.m_bUseItemId);
    AddCtrl(m_pListCtrl);
    m_pFilter = new GUI::TextCtrlC;
    AddCtrl(m_pFilter);
    ShowFilter();
}

void PointsDialogC::ShowFilter()
{
    const StringC filter = static_cast<const InventoryModelC&>(*m_modelHolder.GetModel()).GetFilterText();
    m_pFilter->SetText(filter);
    m_pFilter->Show(!filter.IsEmpty());
}

PointsDialogC::~PointsDialogC()
{
    // m_pPoints is destroyed after this body, so the pointer lent to the model has to be withdrawn
    // here.
    static_cast<InventoryModelC&>(*m_modelHolder.GetModel()).m_pPointListIter = nullptr;
}

PointsControllerC::PointsControllerC(ItemsControllerC* items, InventoryModelC* model) : m_pItemsController(items)
{
    SetModel(model);
    // Has to come before EnableKeys, which asks m_pPointListIter; the constructor of the dialog is
    // what sets it.
    VERIFY(AddDialog(DLG_Points, new PointsDialogC(*model), true));
    if (model->m_bUseItemId) {
        SetKey(F2, StringC(TEXTS, TX_Find));
    }
    SetKey(F3, StringC(0, HT_Edit));
    SetKey(F4, StringC(0, HT_Delete));
    SetKey(SHIFT_F4, StringC(TEXTS, TX_Export));
    constexpr int filter = 7961;
    SetKey(SHIFT_F5, StringC(0, filter));
    EnableKeys();
}

InventoryModelC& PointsControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

PointsDialogC* PointsControllerC::GetPointsDialog() const
{
    return static_cast<PointsDialogC*>(GetDialog(DLG_Points));
}

void PointsControllerC::EnableKeys()
{
    // SHIFT_F5 is not among them: a filter that no point passes empties the list, and the filter
    // must then still be within reach to change it.
    for (const int key : {F2, F3, F4, SHIFT_F4}) {
        EnableKey(key, !GetInventoryModel().m_pPointListIter->IsEmpty());
    }
    RefreshKeys();
}

void PointsControllerC::OnControllerActivated()
{
    EnableKeys();
    ControllerC::OnControllerActivated();
}

// The iterator is brought up to date before the control that shows its rows, and the keys come
// last because they depend on whether rows are left. Without reload the job is not read again, and
// just the current row is settled anew.
void PointsControllerC::Refresh(bool reload)
{
    GetInventoryModel().m_pPointListIter->Refresh(reload);
    GetPointsDialog()->GetListCtrl()->Refresh(false);
    GetPointsDialog()->ShowFilter();
    EnableKeys();
}

void PointsControllerC::OnUserEvent(int event, int)
{
    if (event == EV_RowConfirmed) {
        OnF3Pressed();
    }
}

void PointsControllerC::OnF2Pressed()
{
    if (GetInventoryModel().m_bUseItemId) {
        GetInventoryModel().m_eFindItemMode = FIM_PointList;
        Open(CTL_FindItem, std::make_unique<FindItemControllerC>(&GetInventoryModel()));
    }
}

void PointsControllerC::OnF3Pressed()
{
    InventoryModelC& model = GetInventoryModel();
    if (const PointRowDataC* point = model.m_pPointListIter->GetPointRowData()) {
        // Tells the model which point is being edited while the item controller is open;
        // OnActiveControllerClosed clears it again.
        model.m_refItemTP = point->m_refTP;
        Open(CTL_Item, CreateItemController());
    }
}

std::unique_ptr<GUI::ControllerC> PointsControllerC::CreateItemController()
{
    return std::make_unique<ItemControllerC>(&GetInventoryModel(), nullptr);
}

std::unique_ptr<GUI::ControllerC> PointsControllerC::CreateExportController()
{
    return std::make_unique<ExportControllerC>(&GetInventoryModel());
}

bool PointsControllerC::ConfirmDelete(const PointRowDataC& row) const
{
    return ABL::ConfirmDeleteRow(row.m_refTP);
}

bool PointsControllerC::DeleteItem(const PointRowDataC& row)
{
    return ABL::DeleteRow(row.m_refTP);
}

void PointsControllerC::OnF4Pressed()
{
    const PointRowDataC* current = GetInventoryModel().m_pPointListIter->GetPointRowData();
    if (current == nullptr) {
        return;
    }
    const PointRowDataC row = *current;  // the list may be read again under the question
    if (ConfirmDelete(row) && DeleteListedItem(row, [&] { return DeleteItem(row); })) {
        PointListIteratorC& points = *GetInventoryModel().m_pPointListIter;
        // The current row may have changed during the question, so the deleted one is looked up by
        // its number. Taking it out before Refresh matters: Refresh would otherwise look for the
        // deleted number, then for its point id, and could end at Reset instead of at the
        // neighbour.
        if (points.Search(row.m_iUniquePointId)) {
            points.Delete();  // its neighbour is the current one then
        }
        Refresh(true);
        m_pItemsController->RefreshMap();
    }
}

void PointsControllerC::OnSHF4Pressed()
{
    Open(CTL_Export, CreateExportController());
}

void PointsControllerC::OnSHF5Pressed()
{
    Open(CTL_CodeFilter, std::make_unique<ItemCodeFilterControllerC>(&GetInventoryModel()));
}

void PointsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    // Cleared for each exit code, so it stands before the return below.
    if (id == CTL_Item) {
        GetInventoryModel().m_refItemTP = {};
    }
    if (exitCode != EC_KEY_CONT || id == CTL_Export) {
        return;
    }
    // A search has only moved the current row, so the rows and the map objects can stay. After the
    // item or the filter controller the job is read again, because codes, ids or the choice of
    // rows may be different.
    const bool mayDiffer = id != CTL_FindItem;
    Refresh(mayDiffer);
    if (mayDiffer) {
        m_pItemsController->RefreshMap();
    }
}

ItemsControllerC::ItemsControllerC(InventoryModelC* model)
    : m_applicationObserver([this](int event, int) {
          // Until OnInitController has made the points page there is nothing to refresh.
          if (event == ABL::ApplicationManagerC::AE_JobDataChanged && m_pPointsController != nullptr) {
              m_pPointsController->Refresh(true);
              RefreshMap();
          }
      })
{
    SetModel(model);
    SetTitle(StringC(TEXTS, TX_ItemsOfJob));
    SetKey(F1, StringC(0, HT_Back));
    m_applicationObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
}

InventoryModelC& ItemsControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void ItemsControllerC::OnInitController()
{
    // The points page has to be made before the map is filled: its dialog lends the model the
    // iterator that ShowPoints reads.
    m_pPointsController = CreatePointsController();
    VERIFY(AddPage(m_pPointsController, StringC(TEXTS, TT_TLY_POINTS_TOK)));
    m_pMapController = new ItemsGsvControllerC(&GetInventoryModel());
    VERIFY(AddPage(m_pMapController, StringC(0, TT_MAP_TOK)));
    m_pMapController->ShowPoints();
    TabbedControllerC::OnInitController();
}

PointsControllerC* ItemsControllerC::CreatePointsController()
{
    return new PointsControllerC(this, &GetInventoryModel());
}

void ItemsControllerC::RefreshMap()
{
    m_pMapController->ShowPoints();
}

void ItemsControllerC::OnTabChange(int entered, int left)
{
    // Either page can move the shared current row. On entering the map that row is selected there,
    // and on leaving it the list is refreshed to show the row last tapped, without reading the job
    // again.
    if (entered == PG_Map) {
        m_pMapController->ShowCurrent();
    } else if (left == PG_Map) {
        m_pPointsController->Refresh(false);
    }
    TabbedControllerC::OnTabChange(entered, left);
}

void ItemsControllerC::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

}  // namespace TLY
