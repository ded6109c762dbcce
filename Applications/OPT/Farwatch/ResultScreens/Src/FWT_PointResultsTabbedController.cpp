/*
 * Shows one position's results on three tabs: the displacement values, a table of its
 * measurements, and a map of the current measurement. The screen holds no data of its own. The
 * ResultsModel knows the selected position, and its measurement list is shared by table and map.
 * F2 and F3 change the position and redraw everything through ShowSelected. F4 and F5 step the
 * measurement list, after which UpdateMeasuresResults must run before anything is drawn, because
 * the map reads the model's item values and not the list.
 */
#include "FWT_PointResultsTabbedController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_Calcs.h"
#include "FWT_DbPositionMeasureListIterator.h"
#include "FWT_MapController.h"
#include "FWT_PositionMeasuresTablePage.h"
#include "FWT_ResultsMap.h"
#include "FWT_ResultsModel.h"
#include "FWT_Texts.h"
#include "FWT_ValuesPage.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GSV_NavigationViewManager.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"

#include <cmath>

namespace FWT {
namespace {

using M = ResultsModel;

// The values are page indexes, so they must follow the order of the AddPage calls in
// OnInitController; GetActivePage and OnTabChange are compared with them.
enum TabT { TAB_Moved, TAB_Measurements, TAB_Map };

// Builds the lines for both ways of giving a displacement, along and across as well as east and
// north. ShowAnswer later hides the latest-displacement pair that does not apply, so every item it
// looks up with GetCtrl has to be created here.
ValuesPage* MakeMovedPage(GUI::ModelC* model)
{
    const auto text = [](int token) { return StringC(AT_AppId, token); };
    const auto host = [](int token) { return StringC(0, token); };
    // Puts a displacement label into the V_FWT_MEAN text, so the mean lines can be told from the
    // latest ones that use the same label.
    const auto mean = [](int token) { return GUI::FormatText(AT_AppId, V_FWT_MEAN, StringC(AT_AppId, token)); };
    return new ValuesPage(
        model,
        {{{M::MI_PosLastTime, text(MD_FWT_MODIF_TIME), GUI::IC_String},
          {M::MI_PosLastAlong, text(P_FWT_DISPL_LONG)},
          {M::MI_PosLastOffset, text(P_FWT_DISPL_TRANS)},
          {M::MI_PosLastDeltaX, text(P_FWT_DISP_E)},
          {M::MI_PosLastDeltaY, text(P_FWT_DISP_N)},
          {M::MI_PosLastDeltaZ, text(P_FWT_DISP_H)}},
         {{M::MI_PosName, host(HT_PointId), GUI::IC_String}, {M::MI_PosNumSets, text(MD_FWT_SET_COUNT), GUI::IC_Int}},
         {{M::MI_PosDeltaAlong, mean(P_FWT_DISPL_LONG)},
          {M::MI_PosDeltaOffset, mean(P_FWT_DISPL_TRANS)},
          {M::MI_PosDeltaZ, mean(P_FWT_DISP_H)}},
         {{M::MI_PosDeltaX, mean(P_FWT_DISP_E)}, {M::MI_PosDeltaY, mean(P_FWT_DISP_N)}},
         {{M::MI_PosAvgX, host(HT_Easting)}, {M::MI_PosAvgY, host(HT_Northing)}, {M::MI_PosAvgZ, host(HT_HeightLabel)}},
         {{M::MI_PosStdX, host(HT_SigmaEasting)},
          {M::MI_PosStdY, host(HT_SigmaNorthing)},
          {M::MI_PosStdZ, host(HT_SigmaHeight)}}});
}

}  // namespace

// The callback draws through m_gsv, which is null until OnInitController; it can run only once the
// observer is attached there.
PointResultsTabbedController::PointResultsTabbedController()
    : m_mapObserver([this](int, int) { DrawCurrentMeasurement(); })
{
}

// The type is tested before the base class takes the model, because GetResultsModel casts with no
// check of its own.
bool PointResultsTabbedController::SetModel(GUI::ModelC* model)
{
    return VERIFY(dynamic_cast<ResultsModel*>(model) != nullptr) && TabbedControllerC::SetModel(model);
}

ResultsModel& PointResultsTabbedController::GetResultsModel() const
{
    return static_cast<ResultsModel&>(*GetModel());
}

void PointResultsTabbedController::OnInitController()
{
    m_pMoved = MakeMovedPage(GetModel());
    // Runs over a range of model items, so it depends on their order in ResultsModel: each item
    // from MI_PosLastDeltaX to MI_PosLastOffset needs a line on the page built above. An item
    // inserted between them without a line would be looked up here too.
    for (int item = M::MI_PosLastDeltaX; item <= M::MI_PosLastOffset; ++item) {
        m_pMoved->GetCtrl(item)->SetAnswer();
    }
    VERIFY(AddPage(m_pMoved, StringC(AT_AppId, TT_FWT_DISPLACEMENTS)));
    // The table gets the model's own list and not a copy. That is why choosing a row also chooses
    // the measurement for the map.
    m_pMeasures = new PositionMeasuresTablePage(GetResultsModel().GetMeasListIterator());
    VERIFY(AddPage(m_pMeasures, StringC(AT_AppId, TT_FWT_INDIVIDUAL_RESULTS)));
    auto* const map = new GSV::GeospatialViewDialogC;
    m_gsv = map->GetGsvCtrl();
    VERIFY(AddPage(map, StringC(0, TT_MAP_TOK)));
    MapController::Setup(*m_gsv);
    // Redraws the measurement when the map view notifies its observers. Attached after m_gsv is
    // set, since the callback uses it.
    m_mapObserver.Attach(m_gsv->GetShownSubject());
    TabbedControllerC::OnInitController();
}

void PointResultsTabbedController::OnControllerActivated()
{
    ShowSelected();
    TabbedControllerC::OnControllerActivated();
}

void PointResultsTabbedController::SetFunctionKeys()
{
    const ResultsModel& model = GetResultsModel();
    DbPositionMeasureListIterator& measurements = *model.GetMeasListIterator();
    // A key that does not apply is removed explicitly, because it may still be there from the
    // previous position, measurement or tab.
    const auto set = [this](GUI::KeyT key, const StringC& label, bool isThere) {
        if (isThere) {
            SetKey(key, label);
        } else {
            RemoveKey(key);
        }
    };
    // F4 and F5 step through measurements on the map alone; in the table the user picks the row
    // directly.
    const bool isMap = GetActivePage() == TAB_Map;
    SetKey(F1, StringC(0, HT_Continue));
    set(F2, StringC(0, HT_Previous), !model.IsPositionAtBegin());
    set(F3, StringC(0, HT_Next), !model.IsPositionAtEnd());
    set(F4, StringC(AT_AppId, K_FWT_BACK), isMap && !measurements.IsAtBegin());
    set(F5, StringC(AT_AppId, K_FWT_FORWARD), isMap && !measurements.IsAtEnd());
    RefreshKeys();
}

/// The user chooses in the table which measurement the map shows, and the other way round: both move one list.
void PointResultsTabbedController::OnTabChange(int entered, int left)
{
    // The list may stand on another row now, but the model's measurement items still belong to the
    // former one. They are updated first and drawn afterwards, otherwise the map would show the
    // old measurement.
    if (left == TAB_Measurements) {
        GetResultsModel().UpdateMeasuresResults();
        DrawCurrentMeasurement();
    }
    // F4 and F5 move the list without touching the table, so the table catches up when it is
    // entered.
    if (entered == TAB_Measurements) {
        m_pMeasures->Refresh();
    }
    SetFunctionKeys();
    TabbedControllerC::OnTabChange(entered, left);
}

// Brings all three tabs to the selected position. Needed after each change of position, while a
// change of measurement needs only ShowMeasurement.
void PointResultsTabbedController::ShowSelected()
{
    SetTitle(GetResultsModel().GetItemWStr(M::MI_PosName));
    ShowAnswer();
    m_pMeasures->Refresh();
    ShowMeasurement();
    ZoomToSelected();
}

/// How far off it stands now, for the mean of a prism that moves lags behind: along its direction and across, or
/// without one east and north.
void PointResultsTabbedController::ShowAnswer()
{
    // An empty displacement along the direction is taken as the sign that there is none. Only the
    // latest east and north lines give way to the along and across lines; the mean east and north
    // lines stay in both cases.
    const bool hasDirection = !GetResultsModel().IsItemEmpty(M::MI_PosLastAlong);
    for (const int item : {M::MI_PosLastAlong, M::MI_PosLastOffset, M::MI_PosDeltaAlong, M::MI_PosDeltaOffset}) {
        m_pMoved->GetCtrl(item)->Show(hasDirection);
    }
    for (const int item : {M::MI_PosLastDeltaX, M::MI_PosLastDeltaY}) {
        m_pMoved->GetCtrl(item)->Show(!hasDirection);
    }
}

/// So far that most measurements are seen apart, and the same for all of them: steps show a movement then.
void PointResultsTabbedController::ZoomToSelected()
{
    constexpr double smallest = 0.01;
    constexpr double sigmas = 3.0;
    constexpr double margin = 1.3;
    const PositionResults result = GetResultsModel().GetPositionSelected();
    // Without a design position there is no centre to show, so the map keeps its present extent.
    if (result.DesignPos == nullptr) {
        return;
    }
    const Point moved = Calcs::CoordsDeltas(result);
    const double spread = std::hypot(result.StdCoords.GetX(), result.StdCoords.GetY());
    // Displacement plus three times the plan spread, with 30 percent of margin. Moved by 0.03 and
    // 0.04 gives 0.05, deviations of 0.003 and 0.004 give 0.005, so the radius is 1.3 * (0.05 +
    // 0.015) = 0.0845.
    const double radius = margin * (std::hypot(moved.GetX(), moved.GetY()) + sigmas * spread);
    // The lower limit keeps the radius above zero for a point that has not moved and has no
    // spread. With smallest as first argument std::max also returns it when the radius is NaN.
    m_gsv->ShowPlace(result.DesignPos->GetCoordinates(), std::max(smallest, radius));
}

// Leaves the zoom alone, so that stepping through measurements happens at one scale. The keys are
// set again because the list may have reached an end.
void PointResultsTabbedController::ShowMeasurement()
{
    SetFunctionKeys();
    DrawCurrentMeasurement();
}

void PointResultsTabbedController::OnF1Pressed()
{
    Close(EC_KEY_CONT);
}

// Has no range check of its own: SetFunctionKeys offers F2 only while the position is not the
// first, and F3 likewise before the last.
void PointResultsTabbedController::OnF2Pressed()
{
    GetResultsModel().PrevPosition();
    ShowSelected();
}

void PointResultsTabbedController::OnF3Pressed()
{
    GetResultsModel().NextPosition();
    ShowSelected();
}

// The order matters: move the list, let the model recalculate its measurement items, then draw
// from them.
void PointResultsTabbedController::OnF4Pressed()
{
    GetResultsModel().GetMeasListIterator()->StepBack();
    GetResultsModel().UpdateMeasuresResults();
    ShowMeasurement();
}

void PointResultsTabbedController::OnF5Pressed()
{
    GetResultsModel().GetMeasListIterator()->Advance();
    GetResultsModel().UpdateMeasuresResults();
    ShowMeasurement();
}

void PointResultsTabbedController::DrawCurrentMeasurement()
{
    const ResultsModel& model = GetResultsModel();
    m_gsv->GetAppDataManager()->Clear();
    double easting = 0.0;
    double northing = 0.0;
    // Stays undefined if the model has no height. A missing height does not stop the drawing,
    // whereas a missing easting, northing or set does.
    double height = GMP::UNDEFINED;
    const bool isMeasured = model.GetItemVal(M::MI_PosMeasEasting, easting) &&
                            model.GetItemVal(M::MI_PosMeasNorthing, northing) && model.GetMonitoringSet() != nullptr;
    model.GetItemVal(M::MI_PosMeasHeight, height);
    m_gsv->SetInfoText(model.GetItemWStr(M::MI_PosMeasTime));
    m_gsv->ShowInfoText(isMeasured);
    if (isMeasured) {
        DrawMovedPosition(*model.GetPositionSelected().DesignPos, {easting, northing, height},
                          *model.GetMonitoringSet(), *m_gsv);
    }
    ShowGuidance();
}

/// Beside the map, how far the point has moved: along and across, or north and east.
void PointResultsTabbedController::ShowGuidance()
{
    const ResultsModel& model = GetResultsModel();
    MAT::StakeCalculatorC& panel = *m_gsv->GetNavigationViewManager()->GetStakeCalculator();
    // Carries the validity along with the number, so an empty item reaches the panel as invalid
    // and not as zero.
    const auto read = [&model](int item) {
        MAT::StakeCalculatorC::ValueT value;
        value.valid = model.GetItemVal(item, value.value);
        return value;
    };
    MAT::StakeCalculatorC::ResultC& result = panel.GetResult();
    // The panel keeps its result between calls, so values of the measurement shown before are
    // cleared first.
    result = {};
    result.longitudinal = read(M::MI_PosMeasDisplaceLong);
    result.lateral = read(M::MI_PosMeasDisplaceTrans);
    MAT::StakeDeltaC deltas;
    // North and east are filled only if there is no displacement along a direction, so the panel
    // gets one kind of plan displacement and not both.
    if (!result.longitudinal.valid) {
        const auto north = read(M::MI_PosMeasDeltaY);
        const auto east = read(M::MI_PosMeasDeltaX);
        deltas.SetDeltaNorthing(north.value, north.valid);
        deltas.SetDeltaEasting(east.value, east.valid);
    }
    const auto up = read(M::MI_PosMeasDeltaZ);
    deltas.SetDeltaHeight(up.value, up.valid);
    if (const PositionPtrT position = model.GetPositionSelected().DesignPos; position != nullptr) {
        // This is the design height, not the measured one; the difference goes in separately as
        // the height delta above.
        const double height = position->GetCoordinates().GetHeight();
        deltas.SetHeight(height, !GMP::IsNAN(height));
    }
    panel.SetDeltas(deltas);
    panel.Refresh();
}

}  // namespace FWT
