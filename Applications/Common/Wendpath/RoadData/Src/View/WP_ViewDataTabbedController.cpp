/*
 * Runs the screen for a road design at one chainage: it fills a model from the entry screen's
 * data, adds the pages and the map around it, and turns keys into steps along the road. A change
 * of chainage goes into the model first, then IntersectLayer cuts the section, then UpdatePages
 * rebuilds the list and refreshes what is shown. Keeping that order matters, because the pages
 * read the list and the section without renewing them.
 */
#include "WP_ViewDataTabbedController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_TabbedDialog.h"
#include "WP_ChainageRange.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadLayer.h"
#include "WP_Tokens.h"
#include "WP_ViewDataMapController.h"
#include "WP_ViewDataModel.h"
#include "WP_ViewDataPages.h"
#include "WP_ViewEditDataModel.h"
#include "WP_ViewSegDataController.h"

#include <algorithm>

namespace WP {

namespace {

/// The page that the user was on when he left the screen.
int s_iLastPage = 0;

/// The line that the user has picked on another screen, else 0.
unsigned GetPickedLine()
{
    // The test for empty comes first, because front() needs at least one item. Of several selected
    // items the first one counts.
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    return configs.SelectionItemsEmpty() || configs.GetSelectionCmd() != ABL::SelectionItemsC::CMD_OpenRoadLine
               ? 0
               : configs.GetSelectionItems()->GetItems().front().uniqueId;
}

}  // namespace

ViewDataTabbedControllerC::ViewDataTabbedControllerC(const ViewEditDataModelC& data) : m_pJob(data.GetDatabase())
{
    auto* const model = new ViewDataModelC;
    VERIFY(SetModel(model));
    model->SetLayerCollection(&data.GetLayers());
    model->SetSelectedLayerIndex(data.GetSelectedLayerIndex());
    model->SetChainage(data.GetChainage());
    model->SetChainageIncrement(data.GetChainageIncrement());
    // The picked line may not be in the section at this chainage. SelectValidLine replaces it when
    // a page is refreshed.
    model->SetSelectedLineId(GetPickedLine());
    if (const auto layer = model->GetSelectedRoadLayer(); !layer.IsNull()) {
        layer->InvalidatePolyline3DInfo();
    }
}

ViewDataModelC& ViewDataTabbedControllerC::GetData() const
{
    // The cast isn't checked at run time. It holds because the constructor sets a model of this
    // type.
    return static_cast<ViewDataModelC&>(*GetModel());
}

void ViewDataTabbedControllerC::OnInitController()
{
    ViewDataModelC& model = GetData();
    // The result isn't used: the pages are added for an empty section as well and show empty
    // fields.
    model.IntersectLayer();
    auto* const lineInfo = new ViewDataLineInfoDialogC(model, *this);
    lineInfo->SetId(DLG_LineInfo);
    VERIFY(AddPage(lineInfo, StringC(TEXTS, TT_WP_VD_LINE_INFO_TOK)));
    if (model.IsLinesPageShown()) {
        auto* const lines = new ViewDataLinesDialogC(model);
        lines->SetId(DLG_Lines);
        VERIFY(AddPage(lines, StringC(TEXTS, TT_WP_VD_LINES_TOK)));
    }
    m_pMap = new ViewDataMapControllerC(model, DLG_Map, m_pJob);
    VERIFY(AddPage(m_pMap, StringC(TEXTS, TT_WP_VD_PLOT_TOK)));

    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F2, StringC(TEXTS, K_WP_DEC_STA_TOK));
    SetKey(F3, StringC(TEXTS, K_WP_INC_STA_TOK));
    SetKey(F4, StringC(TEXTS, K_WP_VD_SEG_TOK));
    SetKey(SHIFT_F5, StringC(TEXTS, K_WP_INIT_TOK));
}

void ViewDataTabbedControllerC::OnControllerActivated()
{
    if (!IsReturning()) {
        // The number of pages can differ from last time. If page 2 of three was left and the lines
        // page is now hidden, two pages remain and the smaller of 2 and 1 opens page 1, the map.
        SetActivePage(std::min(s_iLastPage, GetTabbedDialog()->GetPageCount() - 1));
    }
    UpdatePages();
    TabbedControllerC::OnControllerActivated();
}

void ViewDataTabbedControllerC::OnControllerClosed(int exitCode)
{
    s_iLastPage = GetActivePage();
    TabbedControllerC::OnControllerClosed(exitCode);
}

void ViewDataTabbedControllerC::OnTabChange(int entered, int left)
{
    // With -1 no page was left, and OnControllerActivated fills the pages itself. Otherwise the
    // page entered has to take over a line chosen on another one.
    if (GUI::BaseDialogC* const page = GetTabbedDialog()->GetPage(entered); page != nullptr && left != -1) {
        page->RefreshControls();
    }
    TabbedControllerC::OnTabChange(entered, left);
}

void ViewDataTabbedControllerC::SetChainage(double groundChainage)
{
    GetData().SetGroundChainage(groundChainage);
    GetData().IntersectLayer();
    UpdatePages();
}

void ViewDataTabbedControllerC::UpdatePages()
{
    const GUI::BusyIndicatorC busy;
    // The list has to be new before any page is refreshed, since SelectValidLine and the pages
    // read it.
    GetData().RebuildListItems();
    UpdateTitle();
    for (int i = 0; i < GetTabbedDialog()->GetPageCount(); ++i) {
        // A page that has its own controller, as the map does, is passed over here. The map
        // follows below, when the pages can already have settled on a valid line.
        if (GetPage(i) == nullptr) {
            GetTabbedDialog()->GetPage(i)->RefreshControls();
        }
    }
    if (m_pMap != nullptr) {
        m_pMap->RefreshSelection();
    }
}

void ViewDataTabbedControllerC::UpdateTitle()
{
    // Without a valid chainage the title stays as it is.
    if (const RCL::DoubleC chainage = GetData().GetGroundChainage(); chainage.IsValid()) {
        SetTitle(GUI::FormatValue(chainage.GetDbl(), GUI::IC_Chainage, 0));
    }
}

void ViewDataTabbedControllerC::OnF1Pressed()
{
    VERIFY(Close(EC_KEY_CONT));
}

void ViewDataTabbedControllerC::OnF2Pressed()
{
    StepChainage(false);
}

void ViewDataTabbedControllerC::OnF3Pressed()
{
    StepChainage(true);
}

void ViewDataTabbedControllerC::StepChainage(bool forward)
{
    ViewDataModelC& model = GetData();
    // A failed step leaves the chainage alone, so nothing is cut again and the user sees the range
    // of the line instead. Without a chainage line the key does nothing.
    if (forward ? model.IncrementChainage() : model.DecrementChainage()) {
        model.IntersectLayer();
        UpdatePages();
    } else if (const auto line = model.GetChainageStringline(); !line.IsNull()) {
        ShowChainageRange(*line);
    }
}

void ViewDataTabbedControllerC::OnF4Pressed()
{
    Open(CTL_ID_VIEW_DATA_SEG, std::make_unique<ViewSegDataControllerC>(GetData()));
}

void ViewDataTabbedControllerC::OnSHF5Pressed()
{
    // The layers have to be invalidated before the cut, and the map fitted after the refresh, so
    // that it fits what is shown now.
    GetData().InvalidateLayers();
    GetData().IntersectLayer();
    UpdatePages();
    if (m_pMap != nullptr) {
        m_pMap->Fit();
    }
}

}  // namespace WP
