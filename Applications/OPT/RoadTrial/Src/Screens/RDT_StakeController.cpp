#include "RDT_StakeController.h"

#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_GridConverter.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "MAT_StakeCalculator.h"
#include "ODM_DbPointResult.h"
#include "RDT_Texts.h"
#include "RDT_Tools.h"
#include "TBL_MeasResults.h"
#include "TPI_Sensor.h"
#include "WP_ConfigContainer.h"
#include "WP_DefinedChainage.h"
#include "WP_ExtraMenuExecTester.h"
#include "WP_OptInformation.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutPointController.h"
#include "WP_SetoutType.h"
#include "WP_StakeViewHelper.h"

#include <cmath>

namespace RDT {

namespace {

constexpr int CTL_MeasStart = 1;
constexpr int CTL_PointToStake = 2;
constexpr int CTL_MeanOfPoints = 2010;

constexpr unsigned RECORD_VERSION = 1;

class StakeViewC : public WP::StakeViewHelperC {
public:
    using StakeViewHelperC::StakeViewHelperC;

protected:
    void SupplyOrientationData() override
    {
        if (!WP::IsGpsSensorActive()) {
            GetStakeCalculator()->SetOrientationPoint(WP::OptInformationC::Instance()->GetInstrumentPosition());
        }
    }
};

WP::SetoutModelC& GetSetoutModel()
{
    return *WP::ConfigContainerC::Instance()->GetActiveSetoutModel();
}

/// Points of a layer have fields of their own.
const char* GetResultName()
{
    const int type = WP::ConfigContainerC::Instance()->GetActiveSetoutType();
    return type == WP::SO_StakeLayer || type == WP::SO_CheckLayer ? "WPLayerPoints" : "WPPoints";
}

void ApplyCurrentChainage()
{
    constexpr int mostSteps = 10;
    constexpr double there = 0.0005;
    WP::DefinedChainageC chainage(GetSetoutModel(), *WP::ConfigContainerC::Instance()->GetActiveSetoutMethod());
    int steps = 0;
    // An angle of the user's own counts from the road at the defined chainage, which this changes.
    while (chainage.TakeMeasured() && ++steps < mostSteps && GetSetoutModel().GetDouble(WP::MVI_DelSta).Abs() > there) {
    }
}

}  // namespace

StakeControllerC::StakeControllerC()
{
    m_tools.push_back(std::make_unique<ToolC>(WP::EXC_ApplyCurrentChainage, ApplyCurrentChainage));
    m_tools.push_back(std::make_unique<ToolC>(WP::EXC_StakePoint, [this] {
        // Points of the map have their own menu; here the choice in the list counts.
        OpenController(CTL_PointToStake, std::make_unique<WP::SetoutPointControllerC>(nullptr));
    }));
}

StakeControllerC::~StakeControllerC() = default;

WP::StakeViewHelperC* StakeControllerC::CreateStakeViewHelper(GSV::GeospatialViewCtrlC* view)
{
    return new StakeViewC(view);
}

/// With the first point; who only looks leaves none. Each time one of its own: it tells which layer the points that
/// belong to it were staked on.
void StakeControllerC::OpenRecord()
{
    using RecordT = ODM::DbApplicationC;
    const int kind = WP::IsGpsSensorActive() ? RecordT::RK_Gnss : RecordT::RK_TotalStation;
    const auto application =
        TBL::MeasResultsC::CreateApplicationRecord("Road", kind, GetApplicationType(), RECORD_VERSION);
    GetResults().SetApplication(application);
    GetSetoutModel().SetDbApplication(application);
    if (!application.IsNull()) {
        GetSetoutModel().StoreApplSettings();
    }
    m_strRecordedLayer = GetSetoutModel().GetStr(WP::MVI_NamLay);
}

/// The user may have gone on to another layer on the map.
void StakeControllerC::CloseRecordOfOtherLayer()
{
    if (GetSetoutModel().GetStr(WP::MVI_NamLay) != m_strRecordedLayer) {
        StoreSettings();
        GetResults().SetApplication({});
        GetSetoutModel().SetDbApplication({});
    }
}

void StakeControllerC::OnInitController()
{
    GetSetoutModel().SetDbApplication({});  // that of the screen before
    GetResults().SetSource(SDI::PositionC::CSRC_StakedOut);
    BaseMeasControllerC::OnInitController();
}

/// With EC_KEY_CONT the other instrument takes over. The task goes on; what is staked beside it doesn't.
void StakeControllerC::OnControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        if (IsStakeCatchPointOffsetPoint()) {
            GUI::ShowInfoText(StringC(APP_ID, M_RDT_CATCH_POINT_AGAIN));
        } else if (WP::ConfigContainerC::Instance()->GetActiveSetoutMethod()->IsSinglePointStaked()) {
            GUI::ShowInfoText(StringC(APP_ID, M_RDT_POINT_AGAIN));
        }
    }
    BaseMeasControllerC::OnControllerClosed(exitCode);
}

/// The point that the task had when it was left.
void StakeControllerC::PrepareActivation()
{
    CloseRecordOfOtherLayer();
    if (!IsReturning()) {
        WP::DefinedChainageC(GetSetoutModel(), *WP::ConfigContainerC::Instance()->GetActiveSetoutMethod()).Resume();
    }
}

/// The next point gets it.
void StakeControllerC::HandleQuickCode()
{
    GUI::ShowInfoText(GetSurveyModel()->GetCodeName());
}

bool StakeControllerC::CheckAveraging()
{
    return GetResults().IsAveragingWanted();
}

bool StakeControllerC::CompleteAveraging()
{
    const auto mean = GetResults().GetAveragedPoint();
    if (!VERIFY(!mean.IsNull()) || GetController(CTL_MeanOfPoints) != nullptr) {
        return false;
    }
    OpenController(CTL_MeanOfPoints,
                   std::make_unique<ABL::DMPointEditControllerC>(new ABL::DMPointEditModelC(mean.GetDatabase(), mean)));
    return true;
}

int StakeControllerC::GetAveragingCount() const
{
    return GetResults().GetAveragingCount(0);
}

void StakeControllerC::ShowStakeKeys(bool isReady)
{
    SetKey(F1, StringC(0, isReady ? HT_MeasureOptic : HT_Stop));
    SetKey(F3, StringC(0, HT_Store));
    RefreshKeys();
}

/// An offset peg stands beside the catch point on purpose.
bool StakeControllerC::IsRefused() const
{
    // The second half of a double tap would store one place as two points.
    constexpr double doubleTap = 1.0 / 86400.0;
    if (std::abs(GMAT::Now() - m_dStoreTime) < doubleTap) {
        return true;
    }
    return !IsStakeCatchPointOffsetPoint() && GetSetoutModel().IsOutOfTolerance();
}

bool StakeControllerC::StorePoint()
{
    InitPointResult();
    TBL::MeasResultsC& results = GetResults();
    CloseRecordOfOtherLayer();
    if (results.GetApplication().IsNull()) {
        OpenRecord();
    }
    const auto addResult = [&results](const ODM::DbTechnicalPointRefC&) {
        return GetSetoutModel().StorePointResult(results.GetPointResultRef());
    };
    if (results.GetApplication().IsNull() || !results.StoreWith(addResult)) {
        return false;
    }
    m_dStoreTime = GMAT::Now();
    results.ShowPointStoreMessage();
    return true;
}

void StakeControllerC::FinishPoint()
{
    const auto point = GetResults().GetStoredPoint();
    LogPoint(point);
    RetrieveOrientationPoint(WP::ORIENTATE_LastPoint);
    if (GetResults().TakesPartInAveraging()) {
        HandlePointAveraging();
    }
    if (IsCatchPointStory()) {
        HandleCatchPointStory(point);
    }
}

// With the total station.

OptStakeControllerC::OptStakeControllerC()
    : m_turnToPoint(*this), m_anglesObserver(methodToParam(&OptStakeControllerC::OnAngles), this)
{
    m_running.Start();
    m_anglesObserver.Attach(TPI::Sensor()->GetMeasSubject(1));
    SetSurveyModel(new TBL::SurveyModelC);
    MeasurementC::GetSurveyModel()->SetTarget(TBL::SurveyModelC::TG_Rod);
    MeasurementC::GetSurveyModel()->SetResult(GetResultName());
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_SetupReminder)));
}

OptStakeControllerC::~OptStakeControllerC() = default;

/// The telescope has left the point that was stored last.
void OptStakeControllerC::OnAngles(int, int)
{
    auto* const roadModel = dynamic_cast<WP::RoadModelC*>(GetModel());
    if (roadModel != nullptr && MeasurementC::GetSurveyModel()->GetCurrentPosition().IsEmpty()) {
        roadModel->OnMeasurementReceived(0, 0);
    }
}

ABL::SurveyModelC* OptStakeControllerC::GetSurveyModel() const
{
    return MeasurementC::GetSurveyModel();
}

OBS::SubjectC* OptStakeControllerC::GetMeasConfigSubject()
{
    return MeasurementC::GetSurveyModel()->GetConfigSubject();
}

void OptStakeControllerC::OnControllerActivated()
{
    Activate();
    MeasuringControllerC::OnControllerActivated();
}

void OptStakeControllerC::OnControllerClosed(int exitCode)
{
    MeasuringControllerC::OnControllerClosed(exitCode);
    m_distanceMode.GiveBack();
}

/// The other settings may have been changed meanwhile and stay.
bool OptStakeControllerC::SetDistanceMode(int mode) const
{
    TPI::MeasDataC config;
    return config.Get() && config.SetEDMMode(mode) && config.Activate();
}

void OptStakeControllerC::UpdateDisplay(int state)
{
    const bool isReady = state == MS_Ready && !m_turnToPoint.IsTurning();
    if (isReady && TurnToPointC::IsPossible()) {
        SetKey(F2, StringC(APP_ID, K_RDT_TURN));
    } else {
        HideKey(F2);
    }
    ShowStakeKeys(isReady);
    HandleBeepNearPoint(false);
}

/// Only while distances tell where the rod is.
void OptStakeControllerC::HandleBeepNearPoint(bool restart)
{
    if (GetMeasState() == MS_Ready) {
        BeepNearPoint(false, 0);
    } else {
        MeasuringControllerC::HandleBeepNearPoint(restart);
    }
}

void OptStakeControllerC::OnSetoutModelChanged(int item, int data)
{
    MeasuringControllerC::OnSetoutModelChanged(item, data);
    m_turnToPoint.OnSetoutChanged();
}

void OptStakeControllerC::OnTargetPointMeasFinished(int result)
{
    m_turnToPoint.OnProgramEnded(result);
    UpdateDisplay(GetMeasState());
}

/// The station may be taken away while distances go on. Without a word the user would wait for the arrows.
void OptStakeControllerC::OnMeasurementEvent(int event, int state)
{
    if (event == TBL::ME_Completed) {
        const bool isPlaced = !MeasurementC::GetSurveyModel()->GetCurrentPosition().IsEmpty();
        if (std::exchange(m_bHasStation, isPlaced) && !isPlaced) {
            GUI::ShowInfoText(StringC(0, HT_NoStation));
        }
    }
    MeasuringControllerC::OnMeasurementEvent(event, state);
}

void OptStakeControllerC::OnF1Pressed()
{
    const bool isReady = GetMeasState() == MS_Ready && !m_turnToPoint.IsTurning();
    m_turnToPoint.Stop();
    if (!isReady) {
        StopMeasurement();
        return;
    }
    // One distance after the other, so that the screen follows the rod.
    const TPI::MeasDataC config = MeasurementC::GetSurveyModel()->GetMeasConfig();
    if (!m_distanceMode.IsBorrowed() && config.GetEDMMode() != SDI::OPTMeasDataC::EM_Tracking) {
        m_distanceMode.Borrow();
        if (!SetDistanceMode(SDI::OPTMeasDataC::EM_Tracking)) {
            m_distanceMode.GiveBack();
        }
    }
    if (!StartDist()) {
        GUI::ShowInfoText(StringC(0, HT_DistanceNotPossible));
    }
}

void OptStakeControllerC::OnF2Pressed()
{
    m_turnToPoint.Start();
    UpdateDisplay(GetMeasState());
}

void OptStakeControllerC::OnF3Pressed()
{
    if (HasMeasurement() && !IsOnHold()) {
        Store();
    }
}

bool OptStakeControllerC::Store()
{
    TBL::SurveyModelC& model = *MeasurementC::GetSurveyModel();
    const TPI::MeasDataC measurement = model.GetCurrentMeasurement();
    const SDI::PositionC position = model.GetCurrentPosition();
    if (position.IsEmpty()) {  // the station was taken away since
        GUI::ShowInfoText(StringC(0, HT_NoStation));
        return false;
    }
    if (!PrepareStore() || IsRefused()) {
        return false;
    }
    if (!(model.GetCurrentPosition() == position)) {
        // The rod was carried on while the user was asked.
        model.SetCurrentMeasurement(measurement);
        model.SetCurrentPosition(position);
    }
    if (!StorePoint()) {
        return false;
    }
    AfterStore();
    FinishPoint();
    return true;
}

// With the receiver.

SatStakeControllerC::SatStakeControllerC()
{
    SetSurveyModel(new GBL::SurveyModelC);
    MeasurementC::GetSurveyModel()->SetResult(GetResultName());
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController()));
}

ABL::SurveyModelC* SatStakeControllerC::GetSurveyModel() const
{
    return MeasurementC::GetSurveyModel();
}

/// The antenna counts from the next position on, and that comes by itself.
OBS::SubjectC* SatStakeControllerC::GetMeasConfigSubject()
{
    return &m_configSubject;
}

void SatStakeControllerC::OnControllerActivated()
{
    Activate();
    StakeControllerC::OnControllerActivated();
}

void SatStakeControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    StakeControllerC::OnControllerClosed(exitCode);
}

void SatStakeControllerC::UpdateDisplay(int state)
{
    ShowStakeKeys(state != MS_Occupying);
}

void SatStakeControllerC::OnF1Pressed()
{
    // A mean that is kept would stand still on the screen while the rover is carried on.
    if (!AbortOccupation() && IsInGrid()) {
        StartOccupation();
    }
}

/// As the road is. Tells the user when the position can't be converted.
bool SatStakeControllerC::IsInGrid() const
{
    const int fault = ABL::GridConverterC::FindFault(MeasurementC::GetSurveyModel()->GetCurrentPosition());
    if (fault != 0) {
        GUI::ShowInfoText(StringC(0, fault));
    }
    return fault == 0;
}

void SatStakeControllerC::OnF3Pressed()
{
    if (IsOnHold()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_NO_POSITION));
        return;
    }
    if (!IsInGrid()) {
        return;
    }
    // The position stays while the user is asked about it. What was measured so far is the better one.
    HoldPosition();
    if (!Store()) {
        Reset();
    }
}

bool SatStakeControllerC::Store()
{
    if (!PrepareStore() || IsRefused() || !StorePoint()) {
        return false;
    }
    AfterStore();
    FinishPoint();
    return true;
}

}  // namespace RDT
