/*
 * Runs the weld screen with its two tabs, the list and the map. The list dialog owns the weld
 * list, and both tabs reach it through the model, so the list page has to exist before the map is
 * drawn. Edits, deletions and changes of the job refresh the list first and then the map, which
 * draws from its rows. The current row is shared as well, so a weld chosen on one tab is the
 * current one on the other.
 */
#include "DCW_Welds.h"

#include "ABL_ApplicationManager.h"
#include "ABL_PointMean.h"
#include "ABL_PointUse.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "DCW_Item.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_WeldList.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "TLY_FindItem.h"
#include "TLY_Items.h"

namespace DCW {

// Creating the list also reads the welds and registers it with the model. The control works on
// that list by pointer, while the dialog keeps ownership.
WeldsDialogC::WeldsDialogC(PipelineModelC& model) : m_pWelds(std::make_unique<WeldListIteratorC>(model))
{
    constexpr int helpId = 209;
    SetHelpId(helpId, APP_ID);
    m_modelHolder.SetModel(&model);
    m_pListCtrl = new WeldListCtrlC(m_pWelds.get(), model.m_bUseItemId);
    AddCtrl(m_pListCtrl);
}

// Defined here because destroying the unique_ptr needs the complete WeldListIteratorC.
WeldsDialogC::~WeldsDialogC() = default;

// The model has to be set first and the dialog added before EnableKeys, which asks the list that
// the dialog creates.
WeldsControllerC::WeldsControllerC(WeldMappingControllerC& mapping, PipelineModelC* model) : m_mapping(mapping)
{
    SetModel(model);
    VERIFY(AddDialog(DLG_Welds, new WeldsDialogC(*model), true));
    SetKey(F2, StringC(APP_ID, TX_Find));
    ShowKey(F2, model->m_bUseItemId);
    SetKey(F3, StringC(0, HT_Edit));
    SetKey(F4, StringC(0, HT_Delete));
    EnableKeys();
}

PipelineModelC& WeldsControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

void WeldsControllerC::EnableKeys()
{
    for (const int key : {F2, F3, F4}) {
        EnableKey(key, !GetPipelineModel().m_pWeldListIter->IsEmpty());
    }
    RefreshKeys();
}

// With reload the welds are read again; without it only the display and keys are renewed. Faults
// are told last, when the screen already shows the new rows.
void WeldsControllerC::Refresh(bool reload)
{
    GetPipelineModel().m_pWeldListIter->Refresh(reload);
    static_cast<WeldsDialogC*>(GetDialog(DLG_Welds))->GetListCtrl()->Refresh(false);
    EnableKeys();
    if (reload) {
        GetPipelineModel().m_pWeldListIter->TellFaults();
    }
}

void WeldsControllerC::OnUserEvent(int event, int)
{
    if (event == EV_RowConfirmed) {
        OnF3Pressed();
    }
}

void WeldsControllerC::OnF2Pressed()
{
    PipelineModelC& model = GetPipelineModel();
    // Lent to the finder and set back to null in OnActiveControllerClosed.
    model.m_pPointListIter = model.m_pWeldListIter;  // the finder looks there
    model.m_eFindItemMode = TLY::FIM_PointList;
    Open(CTL_FindItem, std::make_unique<TLY::FindItemControllerC>(&model));
}

void WeldsControllerC::OnF3Pressed()
{
    PipelineModelC& model = GetPipelineModel();
    if (const WeldRowDataC* weld = model.m_pWeldListIter->GetWeldRowData()) {
        // Kept to tell, after the item screen closes, whether the edit has split or joined
        // sections.
        m_iSections = model.m_pWeldListIter->GetSectionCount();
        model.m_refItemTP = weld->m_refTP;
        Open(CTL_Item, std::make_unique<ItemControllerC>(&model));
    }
}

// Deletes the current weld after a question. The whole list is read again only if the deletion
// succeeds, and the map follows because its lines depend on the new order.
void WeldsControllerC::OnF4Pressed()
{
    const WeldRowDataC* current = GetPipelineModel().m_pWeldListIter->GetWeldRowData();
    if (current == nullptr) {
        return;
    }
    const TLY::PointRowDataC weld = *current;  // the list may be read again under the question
    if (ABL::ConfirmDeleteRow(weld.m_refTP) &&
        TLY::DeleteListedItem(weld, [&weld] { return ABL::DeleteRow(weld.m_refTP); })) {
        Refresh(true);
        m_mapping.RefreshMap();
    }
}

// Refreshes only when the screen was left with EC_KEY_CONT. The message about sections comes after
// an edited item and only if their number has changed, so that a pipe in several pieces does not
// bring it each time.
void WeldsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (id == CTL_FindItem) {
        GetPipelineModel().m_pPointListIter = nullptr;
    }
    if (exitCode == EC_KEY_CONT) {
        Refresh(false);  // a stored weld has found its place already
        m_mapping.RefreshMap();
        if (id == CTL_Item && GetPipelineModel().m_pWeldListIter->GetSectionCount() != m_iSections) {
            GetPipelineModel().m_pWeldListIter->TellSections();
        }
    }
}

WeldsGsvControllerC::WeldsGsvControllerC(PipelineModelC* model) : m_map(*model, *this)
{
    SetModel(model);
    auto* dialog = new GSV::GeospatialViewDialogC;
    m_pGsvCtrl = dialog->GetGsvCtrl();
    m_pGsvCtrl->SetJob(model->m_oMeasJobHelper.GetRef());
    m_map.SetMap(*m_pGsvCtrl);
    VERIFY(AddDialog(DLG_Map, dialog, true));
}

// Shows the points of all listed welds, then the lines. Draw uses the bends kept in memory, so
// they are read just before. The current weld is selected last, once its point is among the
// objects.
void WeldsGsvControllerC::DrawWelds()
{
    const auto& model = static_cast<const PipelineModelC&>(*GetModel());
    GSV::ObjectVecT points;
    for (int i = 0; const WeldRowDataC* weld = model.m_pWeldListIter->GetWeldRowData(i); ++i) {
        points.push_back({model.GetJob(), GSV::OT_Point, weld->m_refTP.GetUniqueId()});
    }
    m_pGsvCtrl->SetObjects(points);
    m_map.ReadBends();
    m_map.Draw();
    SelectCurrentWeld();
}

// The observer is attached before the pages exist, so a change of the job may be reported early;
// the test for null skips it then.
WeldMappingControllerC::WeldMappingControllerC(PipelineModelC* model)
    : m_applicationObserver([this](int event, int) {
          if (event == ABL::ApplicationManagerC::AE_JobDataChanged && m_pWeldsController != nullptr) {
              m_pWeldsController->Refresh(true);
              RefreshMap();
          }
      })
{
    SetModel(model);
    SetTitle(StringC(APP_ID, TX_WeldsTitle));
    SetKey(F1, StringC(0, HT_Continue));
    m_applicationObserver.Attach(ABL::ApplicationManagerC::Instance()->GetSubject());
}

// The list page comes first, since its dialog creates the weld list that the map page reads in
// DrawWelds.
void WeldMappingControllerC::OnInitController()
{
    auto* model = static_cast<PipelineModelC*>(GetModel());
    m_pWeldsController = new WeldsControllerC(*this, model);
    VERIFY(AddPage(m_pWeldsController, StringC(APP_ID, TT_DCW_WELDS)));
    m_pGsvController = new WeldsGsvControllerC(model);
    VERIFY(AddPage(m_pGsvController, StringC(0, TT_MAP_TOK)));
    m_pGsvController->DrawWelds();
    TabbedControllerC::OnInitController();
}

/// Once the list can be seen.
void WeldMappingControllerC::OnControllerActivated()
{
    // Skipped on the way back from another screen, so that the same faults are not told again.
    if (!IsReturning()) {
        static_cast<PipelineModelC*>(GetModel())->m_pWeldListIter->TellFaults();
    }
}

void WeldMappingControllerC::RefreshMap()
{
    m_pGsvController->DrawWelds();
}

// On entering the map the current weld is selected there. On leaving it the list is shown anew
// without reading, because a selection on the map may have changed the current row.
void WeldMappingControllerC::OnTabChange(int entered, int left)
{
    if (entered == PG_Map) {
        m_pGsvController->SelectCurrentWeld();
    } else if (left == PG_Map) {
        m_pWeldsController->Refresh(false);
    }
    TabbedControllerC::OnTabChange(entered, left);
}

}  // namespace DCW
