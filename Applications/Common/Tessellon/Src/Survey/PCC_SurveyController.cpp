/*
 * Leads a survey that compares each stored point with the reference at once. It changes between
 * measure mode and results: EnterMeasureMode prepares the instrument once, adds its pages and
 * follows its position, and SwitchToResults takes the pages and the observer away again. Live
 * positions run through ProjectPosition to the values page unless something tapped is shown.
 * StoreMeasured uses the same projection for the point it stores, and JoinComparison then adds
 * that point to the survey cloud, the statistics and the map. If another instrument is chosen
 * meanwhile, measuring ends with EC_OTHER_INSTRUMENT.
 */
#include "PCC_SurveyController.h"

#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GMAT_DateTime.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Application.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_TabbedDialog.h"
#include "PCC_AppModel.h"
#include "PCC_Canvas.h"
#include "PCC_DbPointResultAccessor.h"
#include "PCC_Reference.h"
#include "PCC_ReferenceSurveyPage.h"
#include "PCC_SurveyOwner.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

#include <algorithm>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

void AddMissingSurveyCloud(AppModel& model)
{
    if (model.GetSurveyCloud() == nullptr) {
        model.SetSurveyCloud(new VectorPointCloud);
    }
}

/// Whether the last point lies beside all that ShowWhole has shown: a floor may be far from the bench mark that gives
/// its height, and a road is long.
bool IsFarOut(const PointCloudI& measured, const ReferenceI& reference)
{
    std::vector<Point> shown = reference.GetPlaces();
    // The margin beyond the places of a reference is 1.0: with places from x = 0 to 50, a point at
    // 50.8 isn't beside them, one at 51.2 is. Without places it is as wide as ShowWhole makes the
    // surroundings of a point.
    const double notable = shown.empty() ? ResultsController::AROUND_POINT : 1.0;
    // The cloud must hold at least one point, or the unsigned count would wrap around.
    // JoinComparison has just added it.
    const unsigned last = measured.GetPointCount() - 1;
    for (unsigned i = 0; i < last; ++i) {
        shown.push_back(measured.GetPoint(i));
    }
    // The first point on a reference without places has nothing to be compared with, so it calls
    // for a new view.
    if (shown.empty()) {
        return true;
    }
    const auto isBeside = [&](double Point::*coordinate) {
        const auto [least, most] = std::ranges::minmax(shown, {}, coordinate);
        const double value = measured.GetPoint(last).*coordinate;
        return value < least.*coordinate - notable || value > most.*coordinate + notable;
    };
    // Just the plan counts, a difference in height doesn't move the point out of view.
    return isBeside(&Point::x) || isBeside(&Point::y);
}

}  // namespace

SurveyController::SurveyController() : m_pagesBuilder(AT_AppId) {}

SurveyController::~SurveyController() = default;

void SurveyController::OnInitController()
{
    AppModel* appModel = GetAppModel();
    if (!VERIFY(appModel != nullptr)) {
        return;
    }
    AddMissingSurveyCloud(*appModel);
    // Measuring is the start only if there is nothing to look at, neither measured nor compared
    // points.
    m_bStartInMeasureMode = !HasPoints(appModel->GetSurveyCloud()) && !HasPoints(appModel->GetComparedCloud());
    if (m_bStartInMeasureMode) {  // who only compares needs no station
        VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStart()));
    }
    m_instrumentObserver.Attach(ABL_SystemState()->GetSubject());
    ResultsController::OnInitController();
}

void SurveyController::OnControllerActivated()
{
    API::Log(CHANNEL, 3, "SurveyController::OnControllerActivated");
    // The instrument may have been changed while another controller was in front. If closing
    // succeeds, nothing else may be set up here.
    if (m_bMeasureMode && IsOtherInstrumentChosen() && Close(EC_OTHER_INSTRUMENT, true)) {
        return;
    }
    // The first activation of a measuring start enters the mode in full. Later ones in measure
    // mode just activate the instrument again, and in the results the key alone is brought up to
    // date.
    if (m_bStartInMeasureMode && !m_bPrepared) {
        EnterMeasureMode();
    } else if (m_bMeasureMode && m_bPrepared) {
        ActivateMeasurement();
    } else {
        UpdateSwitchKey();
    }
    constexpr unsigned checkEachMs = 500;
    m_sensorObserver.Attach(m_sensorTimer.GetSubject());
    m_sensorTimer.Start(checkEachMs);
    // Both are noted before the base class is activated, so they tell what stood on the page when
    // it was left.
    const bool wasShown = IsFollowingPosition() && !GetAppModel()->IsItemEmpty(AppModel::MI_Easting);
    const bool wasStored = wasShown && GetValuesPage()->IsInGrey();
    ResultsController::OnControllerActivated();
    if (IsReturning() && IsFollowingPosition() && (wasShown || !ShowsPointBefore())) {
        ProjectMeasuredPosition();  // by the settings, and on the reference, that may have changed
        // The new position has given no values, though those of a stored point had been there.
        // That point is projected once more from m_lastPoint, which ClearValues doesn't touch. The
        // grey is set last, as ShowProjection turns it off.
        if (wasStored && GetAppModel()->IsItemEmpty(AppModel::MI_Easting)) {  // the telescope has moved on since
            ComputePointProjection(m_lastPoint, {});
            GetValuesPage()->ShowInGrey(true);
        }
    }
}

void SurveyController::OnControllerClosed(int exitCode)
{
    API::Log(CHANNEL, 3, "SurveyController::OnControllerClosed(%d)", exitCode);
    // The timer stops first, so that no tick comes in while the controller is being closed.
    m_sensorTimer.Stop();
    ResultsController::OnControllerClosed(exitCode);
}

void SurveyController::OnActiveControllerClosed(int controllerId, int exitCode)
{
    API::Log(CHANNEL, 3, "SurveyController::OnActiveControllerClosed(%d,%d)", controllerId, exitCode);
    ResultsController::OnActiveControllerClosed(controllerId, exitCode);
    // Just a point dialog that was confirmed can have added something, so other controllers and
    // exit codes end here.
    if (controllerId != CTL_StorePoint || exitCode != EC_KEY_CONT) {
        return;
    }
    GetSurveyModel()->RenewProposedId();  // the stored point may have taken the one that is shown for the next prism
    if (HasPoints(GetAppModel()->GetSurveyCloud())) {
        OfferResults();
    }
}

bool SurveyController::ConfirmClose(bool leaving)
{
    // Who came from the results goes back to them. False keeps the controller open.
    if (leaving && IsReturningToResults()) {
        SwitchToResults();
        return false;
    }
    return ResultsController::ConfirmClose(leaving);
}

void SurveyController::OnF4Pressed()
{
    if (m_bMeasureMode) {
        SwitchToResults();
    } else if (IsOtherInstrumentChosen()) {
        Close(EC_OTHER_INSTRUMENT, true);
    } else if (ConfirmStation()) {
        // While a triangle is being picked IsFollowingPosition is false, so the instrument's
        // values wouldn't be shown. Picking therefore ends before measuring begins.
        EndPicking();
        EnterMeasureMode();
    }
}

void SurveyController::GoOnMeasuring(int page)
{
    if (!m_bMeasureMode && IsActive()) {  // it closes by itself when there is no station to begin with
        OnF4Pressed();
    }
    // Asked again, because F4 may have been refused for want of a station or may have closed the
    // controller.
    if (m_bMeasureMode) {
        SetActivePage(page);
    }
}

bool SurveyController::IsOtherInstrumentChosen() const
{
    return !ABL_SystemState()->IsSensorActive(GetSensorKind());
}

/// Results don't mind which one it is. Who measures gets the other one's screen, at once or when he comes back to this
/// one.
void SurveyController::FollowChosenInstrument()
{
    if (!IsOtherInstrumentChosen()) {
        return;
    }
    // In the results the instrument is merely released. An inactive controller in measure mode is
    // left alone, since OnControllerActivated makes the same check on return.
    if (!m_bMeasureMode) {
        ReleaseInstrument();
    } else if (IsActive()) {
        Close(EC_OTHER_INSTRUMENT, true);
    }
}

void SurveyController::UpdateSwitchKey()
{
    // The key names the mode it leads to, not the present one. From measuring the way back is open
    // at all times, the way to measuring only while CanMeasure allows it.
    SetKey(F4, StringC(AT_AppId, m_bMeasureMode ? K_PCC_SWITCH_COMP_TOK : K_PCC_SWITCH_MEAS_TOK));
    ShowKey(F4, m_bMeasureMode || CanMeasure());
    RefreshKeys();
}

/// Since there is a first point.
void SurveyController::OfferResults()
{
    UpdateSwitchKey();
    if (auto* owner = dynamic_cast<SurveyOwnerI*>(GetApplication())) {
        owner->UpdateFunctionKeys();
    }
}

/// Nobody tells when an instrument is plugged in or out.
void SurveyController::FollowSensor()
{
    const auto* const key = GetKey(F4);
    const bool isShown = key != nullptr && key->Shown;
    // The keys are rebuilt only if the answer differs from what is shown, and not while another
    // controller is active.
    if (!m_bMeasureMode && GetActiveControllerID() == -1 && CanMeasure() != isShown) {
        UpdateSwitchKey();
    }
}

void SurveyController::EnterMeasureMode()
{
    AppModel* appModel = GetAppModel();
    if (!VERIFY(appModel != nullptr)) {
        return;
    }
    // Preparation and record are made once per controller. Changing to the results and back goes
    // on with the same record.
    if (!m_bPrepared) {
        PrepareMeasurement();
        OpenSurveyContainer();
        m_bPrepared = true;
    }
    ActivateMeasurement();
    // JoinComparison needs a survey cloud for the points to come, so one is added if there is
    // none.
    AddMissingSurveyCloud(*appModel);
    AddMeasurePages();
    // Set before UpdateSwitchKey, which picks the text and the visibility of the key by it.
    m_bMeasureMode = true;
    RefreshMeasurementKeys();
    SetTitle(StringC(AT_AppId, T_PCC_RESULTS_MEAS_TOK));
    // Without a single point there are no results to change to.
    if (!m_bStartInMeasureMode || HasPoints(appModel->GetSurveyCloud())) {
        UpdateSwitchKey();
    }
    // Positions are followed last, when pages and mode are in place; before that
    // IsFollowingPosition would turn them away.
    if (ABL::SurveyModelPositionI* positions = GetPositionModel()) {
        m_positionObserver.Attach(positions->GetPositionSubject());
    }
}

void SurveyController::SwitchToResults()
{
    // No position may come in while the pages are being taken away, so the observer goes first.
    m_positionObserver.Detach();
    OpenValuesPage();
    m_pagesBuilder.RemovePagesFromDialog();
    // The mode must be off before UpdateSwitchKey, or the key would offer the results again.
    m_bMeasureMode = false;
    SetTitle(StringC(AT_AppId, T_PCC_RESULTS_COMP_TOK));
    SetFunctionKeys();
    UpdateSwitchKey();
    ClearSelection();
}

void SurveyController::AddMeasurePages()
{
    // Without a survey model there is nothing for the pages to show, and the dialog stays as it
    // is.
    ABL::SurveyModelC* surveyModel = GetSurveyModel();
    if (surveyModel == nullptr) {
        return;
    }
    for (const int page : {DLG_DisplayMask1, DLG_DisplayMask2, DLG_DisplayMask3}) {
        VERIFY(m_pagesBuilder.AddDisplayMask(page));
    }
    m_pagesBuilder.SetCodingPageId(DLG_Coding);
    VERIFY(m_pagesBuilder.AddPagesToDialog(GetTabbedDialog(), surveyModel));
}

// Null if the survey model gives no positions, so callers have to check the result.
ABL::SurveyModelPositionI* SurveyController::GetPositionModel()
{
    auto* positions = dynamic_cast<ABL::SurveyModelPositionI*>(GetSurveyModel());
    VERIFY(positions != nullptr);
    return positions;
}

/// The values are those of the instrument's point, not of something tapped.
bool SurveyController::IsFollowingPosition() const
{
    const AppModel::CurrentPointT& current = GetAppModel()->m_CurrentPoint;
    // A map item of -1 means that no point has been tapped. Building objects aren't entered in the
    // current point, so the selection is asked for them.
    return m_bMeasureMode && current.m_mode != AppModel::CurrentPointT::PickingTriangle && current.m_iMapItem == -1 &&
           GetGsv()->GetSelection()->GetCount(GSV::OT_Ifc) == 0;
}

void SurveyController::OnPositionChanged(int, int)
{
    if (IsActive() && IsFollowingPosition()) {
        ProjectMeasuredPosition();
    }
}

void SurveyController::ProjectMeasuredPosition()
{
    Point point;
    if (ABL::SurveyModelPositionI* positions = GetPositionModel()) {
        ProjectPosition(positions->GetCurrentPosition(), point);
    }
    // The projection may just have turned the grey off, so it is decided after it.
    ShowWhetherStored();
}

/// What is stored stays for who wants to read it, in grey as on the other pages.
void SurveyController::ShowWhetherStored()
{
    GetValuesPage()->ShowInGrey(ShowsPointBefore());
}

bool SurveyController::ShowsPointBefore()
{
    // A survey model of another type can't tell about a point before, and its values aren't shown
    // in grey for that reason.
    const auto* const optic = dynamic_cast<const TBL::SurveyModelC*>(GetSurveyModel());
    return optic != nullptr && optic->IsOfPointBefore();
}

/// Without a position that has a height the point stays undefined, and no values are shown.
ProjectionData SurveyController::ProjectPosition(SDI::PositionC position, Point& point)
{
    constexpr int planAndHeight = 3;

    // Undefined from the start, so that each early return leaves it so. ShowNotCompared reads the
    // reason from the height.
    point = {NOT_SET, NOT_SET, NOT_SET};
    bool isInGrid = false;
    try {
        // The conversion changes the position itself, which is why it is passed by value. One with
        // two dimensions has no height and is turned down like one that can't be converted.
        isInGrid = CVT::ConverterC().Convert(position) && position.GetNumOfDimensions() == planAndHeight;
    } catch (const CVT::ErrorC& error) {
        API::Log(CHANNEL, 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
    }
    if (!isInGrid) {
        ClearValues();
        return {};
    }
    point = Point::FromSensorPoint(position.GetCoordinates());
    return VERIFY(GetReference() != nullptr) ? ComputePointProjection(point, {}) : ProjectionData();
}

/// Who looks at the prism would miss a notice.
void SurveyController::ShowStoringFailed()
{
    GUI::Tell(8018, GUI::FormatText(AT_AppId, M_PCC_POINT_NOT_STORED_TOK, GetSurveyModel()->GetPointId()),
              GUI::MessageDialogC::MT_Error);
}

bool SurveyController::StoreMeasured(TBL::MeasResultsC& results)
{
    results.SetTime(GMAT::Now());
    Point point;
    ProjectionData projection;
    // The result record is written within the storing, where the stored point is at hand.
    // Projection and point are handed out for the steps below.
    const bool isStored = results.StoreWith([&](const ODM::DbTechnicalPointRefC& stored) {
        projection = ProjectPosition(stored->GetPosition(), point);
        if (projection.IsValid()) {
            WriteResultRecord(results.GetApplication(), projection, stored);
        }
        // True without a projection too: a point off the reference is still stored, it just isn't
        // compared.
        return true;
    });
    if (!isStored) {
        ShowStoringFailed();
        return false;
    }
    // The cloud is touched only after the storing has succeeded, so it holds no point that the job
    // lacks.
    if (projection.IsValid()) {
        JoinComparison(projection, point, results.GetStoredPoint().GetUniqueId());
    } else {
        ShowNotCompared(GetSurveyModel()->GetPointId(), point);
    }
    return true;
}

void SurveyController::JoinComparison(ProjectionData projection, const Point& point, unsigned pointId)
{
    AppModel* appModel = GetAppModel();
    PointCloudI* cloud = appModel->GetSurveyCloud();
    if (!VERIFY(cloud != nullptr)) {
        return;
    }
    // Point and id are added together, because SelectCloudPoint looks up the id by the index of
    // the point.
    cloud->AddPoint(point);
    cloud->AddId(pointId);
    // The new point is the last: with five points in the cloud its index is 4. The projection must
    // carry it before Compare is called.
    const int index = static_cast<int>(cloud->GetPointCount()) - 1;
    projection.SetPointIdx(index);
    // Reference and alignment both take in the comparison, and either may be absent. ForEachPoint
    // later refuses a cloud in which points lack their distance.
    for (ReferenceI* reference : {appModel->GetReference(), appModel->GetAlignment()}) {
        if (reference != nullptr) {
            reference->Compare(cloud, projection);
        }
    }
    // With the first point there are results to change to, so the key for them appears.
    if (index == 0) {
        OfferResults();
    }
    // While it tracks, the next position takes the place of these values at once.
    ShowCompared(GetSurveyModel()->GetPointId(), projection.Distance);
    // The arrow already drawn by the projection becomes that of the stored point under its index,
    // so the map needn't be drawn anew.
    VERIFY(m_canvas->KeepProposedArrow(index));
    // The view is moved only in a survey that began with measuring, and only if the point lies
    // outside what was shown.
    if (m_bStartInMeasureMode && IsFarOut(*cloud, *GetReference())) {
        ShowWhole();
    }
    // Comes after Compare, so that the new deviation is included in the figures.
    RecalculateStats();
}

}  // namespace PCC
