/*
 * Runs the total station's survey screen, which reports results, errors and changes of state to
 * the office program and stores the points it asks for. Activation attaches four observers,
 * through which requests, commands, function calls and configuration changes arrive until closing
 * detaches them. Both sides share the model, with its state bits, the pending picture request and
 * the store requests. A store runs from StoreRequested through Store to StorePoint. It works on
 * copies of measurement and position, because those in the survey model can change while a
 * question is open.
 */
#include "QRT_OptSurveyCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateCtrl.h"
#include "ABL_PointPlace.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "GMP_Point3D.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbApplication.h"
#include "ODM_DbError.h"
#include "ODM_DbScan.h"
#include "QRT_Communicator.h"
#include "QRT_DbHelper.h"
#include "QRT_DriverOpt.h"
#include "QRT_DriverTas.h"
#include "QRT_ImageHandler.h"
#include "QRT_MapView.h"
#include "QRT_Model.h"
#include "QRT_SurveyPage.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"
#include "RSC_VoicePromptManager.h"
#include "SDI_Position.h"
#include "SDI_Scan.h"
#include "TBL_CameraService.h"
#include "TBL_MeasProgram.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace QRT {
namespace {

// FN_DefineScan is started with F2 and also listened for in HandleFunctionEvent, from where
// FN_MeasureScan follows if a scan was prepared.
enum FunctionT { FN_DefineScan = 650, FN_MeasureScan = 652 };

constexpr int SCANNING = 16;

}  // namespace

// Only errors that are not of the kind MK_User and have a code above ME_Void go to the office
// program. The return value is the same whether the error was passed on or not.
int MeasErrorHandlerC::HandleMeasError(unsigned code, unsigned kind, int)
{
    if (kind != TPI::MK_User && code > TPI::ME_Void) {
        m_model.GetCommunicator().GetDriverOpt().SendMeasurementOptError(code);
    }
    return TBL::HK_ErrorIgnored;
}

OptSurveyCtrlC::OptSurveyCtrlC(QuarrantModelC* model) : m_model(*model), m_errorHandler(*model)
{
    SetApplicationId(APP_ID);
    VERIFY(SetModel(model));
    SetSurveyModel(model->GetOptSurveyModel());
    GetMeasResults()->SetAveraging(false);  // the new measurement replaces those before
    VERIFY(AddGuardController(CTL_MeasStartController, CreateMeasStartController()));
}

void OptSurveyCtrlC::OnInitController()
{
    API::Log("QRT_Quarrant", 4, "OptSurveyCtrlC::OnInitController");
    SetTitle(ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob));
    // Without a camera Get gives null, and the screen then works without a link handler.
    if (TBL::CameraServiceC* const camera = TBL::CameraServiceC::Get()) {
        camera->SetLinkHandler(new AutoCaptureLinkImageHandler);
        AttachCamera(camera);
    }
    using enum ABL::SurveyMaskCtrlT;
    auto* const page = new SurveyPageC(GetSurveyModel(), {{SMC_TYP_ReflectorHeight},
                                                          {SMC_TYP_HzAngle, SMC_TYP_ZenithAngle, SMC_TYP_SlopeDistance},
                                                          {SMC_TYP_Easting, SMC_TYP_Northing, SMC_TYP_Height}});
    page->GetCtrl(SMC_TYP_SlopeDistance)->SetAnswer();  // the angles that go to the office with it are always there
    VERIFY(AddPage(page, "Survey"));
    m_pMapCtrl = AddMapPage(*this, m_model);
    SetKey(SHIFT_F2, StringC(0, HT_View));
    SetKey(F6, StringC(APP_ID, K_QRT_QUARR));
    // The base class comes last, when pages and keys are already set.
    TabbedControllerC::OnInitController();
}

void OptSurveyCtrlC::OnControllerActivated()
{
    m_model.m_application = GetApplicationRecord(L"Quarrant", ODM::DbApplicationC::RK_TotalStation, APP_ID, 0);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_TotalStation);
    GetMeasResults()->SetApplication(m_model.m_application);
    MeasurementC::Activate();
    m_errorHandler.Enable();
    CommunicatorC& office = m_model.GetCommunicator();
    m_driverObserver.Attach(office.GetDriverOpt().GetSubject());
    m_commandObserver.Attach(office.GetDriverTas().GetSubject());
    // Commands and sensor events share one observer, so both arrive in HandleCommandEvent and need
    // distinct event numbers.
    m_commandObserver.Attach(office.GetDriverTas().GetSensorSubject());
    m_functionObserver.Attach(ABL::CommandRegistryC::Instance()->GetSubject());
    m_configObserver.Attach(GetSurveyModel()->GetConfigSubject());
    m_model.m_iListeningSensor = ABL::SystemStateC::SK_Opt;
    TabbedControllerC::OnControllerActivated();
    // Only a fresh start takes the present reflector type as known. On return the old value stays,
    // so that OnMeasConfigChanged can still notice a type that differs from the one last reported.
    if (!IsReturning()) {
        m_pMapCtrl->HandleCommandEvent(DriverTasC::TE_AxisChanged);  // maybe while another screen was in front
        office.SendCurrentBatteryStatus();
        m_iReflectorType = GetSurveyModel()->GetMeasConfig().GetReflectorType();
    }
    // A refused set-up may stay pending, and must not close the screen again at each activation.
    if (m_model.m_setup.IsPending() && !m_model.m_setup.m_bRefused) {  // it came while the user was asked something
        Close(EC_NEW_SETUP);
    }
}

void OptSurveyCtrlC::OnControllerClosed(int exitCode)
{
    MeasuringControllerC::OnControllerClosed(exitCode);
    m_bChangingFace = false;  // its turn ended with the screen
    // The second argument is true only if the tracking bit was still set when the screen closed.
    m_model.ClearStateBits(QuarrantModelC::SB_Tracking, m_model.IsStateBitSet(QuarrantModelC::SB_Tracking));
    m_errorHandler.Disable();
    // The observers call back into this object, so all four are detached, or a closed screen would
    // go on answering requests.
    for (OBS::ObserverC* observer : {&m_driverObserver, &m_commandObserver, &m_functionObserver, &m_configObserver}) {
        observer->Detach();
    }
    m_model.m_iListeningSensor = 0;
}

// The question about leaving comes before the measurement is touched, so a user who says no keeps
// it running. While measuring, an attempt to leave only stops the measurement and keeps the screen
// open; it takes another attempt to get out. Without leaving there is nothing to ask.
bool OptSurveyCtrlC::ConfirmClose(bool leaving)
{
    if (!leaving) {
        return true;
    }
    if (!ConfirmLeaving(m_model)) {
        return false;
    }
    if (IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    return TabbedControllerC::ConfirmClose(leaving);
}

// Answers the turn begun by PositionTelescope. Exit code 1 alone counts as success; with any other
// the office program gets the error message, so it does not wait in vain.
void OptSurveyCtrlC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_PositTelescope) {
        // Without a line feed: that is how the office program knows them.
        m_model.GetCommunicator().GetDriverOpt().SendMessage(exitCode == 1 ? "POSITION" : "POSITIONERROR");
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
}

// Keys.

void OptSurveyCtrlC::UpdateDisplay(int state)
{
    SetKey(F1, StringC(0, HT_Stop));
    ShowKey(F1, state != MS_Ready);
    SetKey(F2, StringC(0, HT_Scan));
    ShowKey(F2, TPI::Sensor()->HasFeature(SCANNING));
    SetKey(F4, StringC(0, HT_Picture));
    // F4 is there only while a picture is asked for. The key therefore has to be refreshed
    // whenever m_iPictureRequest changes, as OnImageCaptured does.
    ShowKey(F4, m_model.m_iPictureRequest != 0);
    ShowAveraging(state == MS_Averaging);
    RefreshKeys();
}

void OptSurveyCtrlC::OnF1Pressed()
{
    // An average is finished with what has been measured so far, while in any other state the
    // measurement is broken off.
    if (GetMeasState() == MS_Averaging) {
        FinishAveraging();
    } else {
        StopMeasurement();
    }
}

void OptSurveyCtrlC::OnF2Pressed()
{
    if (TPI::Sensor()->HasFeature(SCANNING)) {
        // Taken before the definition begins, so that StartScanMeas can tell the new scan from
        // older ones by its time stamp.
        m_dScanDefinition = GMAT::Now();
        UtilsC::ExecuteFunction(FN_DefineScan);
    }
}

void OptSurveyCtrlC::OnF4Pressed()
{
    // The key may be hidden and still be pressed, so the request is checked here too.
    if (m_model.m_iPictureRequest == 0 || IsOnHold()) {
        return;
    }
    TBL::MeasProgramC program;
    program.Append(m_model.m_iPictureRequest == DriverOptC::OE_OverviewPicture
                       ? TBL::MeasProgramC::MP_OverviewPicture
                       : TBL::MeasProgramC::MP_TelescopePicture);
    // The request stays pending until OnImageCaptured reports success, so after a failed picture
    // F4 can be pressed again.
    RunProgram(program, 0.0, 0.0, false);
}

void OptSurveyCtrlC::OnF6Pressed()
{
    UtilsC::ActivateQuarrantApp(m_model);
}

void OptSurveyCtrlC::OnSHF2Pressed()
{
    m_pMapCtrl->ZoomAll();
}

// What comes of it.

void OptSurveyCtrlC::OnMeasurementEvent(int event, int state)
{
    MeasurementC::OnMeasurementEvent(event, state);
    if (event == TBL::ME_Started) {
        // The tracking bit follows the sensor. It is set when a measurement starts with tracking
        // on, and cleared at an event other than start or completion once the sensor tracks no
        // more.
        if (TPI::Sensor()->IsTracking()) {
            m_model.SetStateBits(QuarrantModelC::SB_Tracking, true);
        }
    } else if (event != TBL::ME_Completed) {
        if (m_model.IsStateBitSet(QuarrantModelC::SB_Tracking) && !TPI::Sensor()->IsTracking()) {
            m_model.ClearStateBits(QuarrantModelC::SB_Tracking, true);
        }
    } else {
        // Each completed measurement is sent, tracked ones included. m_iDistanceRequest is not
        // reset, so every distance of a tracking run carries the values that the request for it
        // asked for.
        m_model.GetCommunicator().GetDriverOpt().SendMeasurementValues(GetSurveyModel()->GetCurrentMeasurement(),
                                                                       m_iDistanceRequest);
    }
}

void OptSurveyCtrlC::OnSearchEvent(int event, int kind)
{
    constexpr int searchOfFunctions = 3;
    MeasurementC::OnSearchEvent(event, kind);
    // Searches of another kind are left to the base class and do not touch the state bits.
    if (kind != searchOfFunctions) {
        return;
    }
    if (event == TBL::PrismSearchControllerC::SO_Start) {
        m_model.SetStateBits(QuarrantModelC::SB_ReflectorSearch, true);
    } else if (event == TBL::PrismSearchControllerC::SO_Success) {
        // Success ends the search and raises the acquired bit for a moment only: it is set and
        // cleared at once, so it does not remain as a lasting state. Of these three calls only the
        // one that sets it passes true.
        m_model.ClearStateBits(QuarrantModelC::SB_ReflectorSearch, false);
        m_model.SetStateBits(QuarrantModelC::SB_ReflectorAcquired, true);
        m_model.ClearStateBits(QuarrantModelC::SB_ReflectorAcquired, false);
    } else {
        // Any event but start and success ends the search, so the searching bit cannot stay behind
        // after a failure.
        m_model.ClearStateBits(QuarrantModelC::SB_ReflectorSearch, true);
    }
}

void OptSurveyCtrlC::OnImageCaptured(bool ok)
{
    if (ok) {
        // The exchange hands over the request and sets it to 0 in one step, so that the display
        // update below hides F4. A failed capture leaves the request as it was.
        m_model.GetCommunicator().GetDriverOpt().SendPicture(GetLastImageFileName(),
                                                             std::exchange(m_model.m_iPictureRequest, 0));
        UpdateDisplay(GetMeasState());
    }
}

void OptSurveyCtrlC::OnTargetPointMeasFinished(int result)
{
    // Only a turn begun by ChangeFace is answered, and only once, since the exchange takes the
    // flag back. Other target measurements end here without a message.
    if (std::exchange(m_bChangingFace, false)) {
        m_model.GetCommunicator().GetDriverOpt().SendMessage(result == 0 ? "CHANGEFACE" : "CHANGEFACEERROR");
    }
}

void OptSurveyCtrlC::OnMeasConfigChanged()
{
    const int type = GetSurveyModel()->GetMeasConfig().GetReflectorType();
    // The exchange stores the new type and gives back the old one. A change from 3 to 5 sends 5,
    // while a change of some other setting leaves 3 against 3 and sends nothing.
    if (std::exchange(m_iReflectorType, type) != type) {
        m_model.GetCommunicator().GetDriverOpt().SendReflectorType(type);
    }
}

// What the office program tells of its project.

void OptSurveyCtrlC::HandleCommandEvent(int event, int data)
{
    switch (event) {
        case DriverTasC::TE_StoreRequested:
            // For this event data is the index of the request in m_requests, and has to be valid
            // there.
            StoreRequested(m_model.m_requests[static_cast<std::size_t>(data)]);
            break;
        case DriverTasC::TE_StationRefused:
            StopMeasurement();
            break;
        case DriverTasC::TE_SetupInSurvey:
            Close(EC_NEW_SETUP);
            break;
        default:
            TellMap(*this, *m_pMapCtrl, event);
            break;
    }
}

void OptSurveyCtrlC::StoreRequested(const StoreRequestC& request)
{
    // Requests for another sensor reach this observer too and are not for this screen.
    if (request.m_iSensorKind != ABL::SystemStateC::SK_Opt) {
        return;
    }
    request.SetPointId(*GetSurveyModel());
    // A distance to another target must not be stored under the new point id, so it is dropped
    // before PrepareStore is asked whether there is anything to store.
    if (IsTurnedAway()) {
        TPI::Sensor()->ResetDist();
    }
    // Without a measurement there is nothing to correct, and Store then gives the notice.
    if (request.m_targetHeight && PrepareStore()) {
        TakeReflectorHeight(*request.m_targetHeight);
    }
    if (!Store()) {
        UtilsC::ShowFieldApplication(m_model);
    }
}

/// The telescope points at something else than what was measured, in whatever face.
bool OptSurveyCtrlC::IsTurnedAway() const
{
    const TPI::MeasDataC& measured = GetSurveyModel()->GetCurrentMeasurement();
    SDI::OPTMeasDataC now;
    // While tracking, or when the angles cannot be read, the measurement counts as still valid for
    // the target.
    if (TPI::Sensor()->IsTracking() || !TPI::Sensor()->GetAngles(now)) {
        return false;
    }
    // Points in space are compared instead of angles, because the two faces read differently for
    // the same target. In the other face Hz becomes Hz + pi and V becomes 2 pi - V; both sines
    // change sign, their product does not, and the cosine of V stays the same.
    const auto getTarget = [&measured](const SDI::OPTMeasDataC& angles) {
        const double distance = measured.GetSlopeDistance(), plan = distance * std::sin(angles.GetV());
        return GMP::Point3DC(plan * std::sin(angles.GetHz()), plan * std::cos(angles.GetHz()),
                             distance * std::cos(angles.GetV()));
    };
    // Both points use the measured distance, so the same turn weighs more the farther the target
    // is: 0.01 rad aside is about 0.1 m at 10 m, but 1 m at 100 m.
    const GMP::Point3DC before = getTarget(measured), target = getTarget(now);
    return std::hypot(target.GetX() - before.GetX(), target.GetY() - before.GetY(), target.GetZ() - before.GetZ()) >
           ABL::FAR_FROM_MEAN;
}

/// The distance was measured before the office program told how high the reflector stands.
void OptSurveyCtrlC::TakeReflectorHeight(float height)
{
    TBL::SurveyModelC& survey = *GetSurveyModel();
    TPI::MeasDataC measurement = survey.GetCurrentMeasurement();
    SDI::PositionC position = survey.GetCurrentPosition();
    // A higher reflector means a lower ground point. Measured with 1.5 and told 2.0, higher is
    // 0.5, so a height difference of 3.2 becomes 2.7 and a height of 103.2 becomes 102.7.
    const double higher = static_cast<double>(height) - static_cast<double>(measurement.GetReflectorHeight());
    measurement.SetReflectorHeight(height, SDI::OPTMeasDataC::DS_UserSpecified);
    measurement.SetHeightDifference(measurement.GetHeightDifference() - higher);
    // An empty position has no height to correct.
    if (!position.IsEmpty()) {
        position.SetHeight(position.GetHeight() - higher);
    }
    // The changes were made to copies and take effect only here. Both are set together, so that
    // measurement and position keep telling the same height.
    survey.SetCurrentMeasurement(measurement);
    survey.SetCurrentPosition(position);
}

/// The office program may send the next thing at any time, so notices say what is missing.
bool OptSurveyCtrlC::Store()
{
    if (IsOnHold()) {
        return false;
    }
    const bool isMeasured = PrepareStore();
    // Two different lacks end here: no measurement at all, or a position with fewer than two
    // dimensions. The notice names the one that applies.
    if (!isMeasured || GetSurveyModel()->GetCurrentPosition().GetNumOfDimensions() < 2) {
        GUI::ShowInfoText(isMeasured ? StringC(APP_ID, I_QRT_NO_STATION) : StringC(0, HT_NoMeasurement));
        return false;
    }
    // Copied before the question, so that what the user confirms is also what gets stored, even if
    // another measurement comes in meanwhile.
    const TPI::MeasDataC measurement = GetSurveyModel()->GetCurrentMeasurement();
    const SDI::PositionC position = GetSurveyModel()->GetCurrentPosition();
    if (!ConfirmPlace(m_model, *GetSurveyModel(), position, false)) {
        return false;
    }
    if (IsOnHold() || !PrepareStore()) {  // the office program went on while the question stood
        GUI::ShowInfoText(StringC(0, HT_NoMeasurement));
        return false;
    }
    // The next point may be measured by now. What tracking has brought meanwhile is none.
    const TPI::MeasDataC newest = GetSurveyModel()->GetCurrentMeasurement();
    const SDI::PositionC newestPosition = GetSurveyModel()->GetCurrentPosition();
    // A different time means that another measurement arrived during the question. With the same
    // time there is nothing to bring back, and a tracked one is not kept for the next point.
    const bool isNext =
        newest.GetTime() != measurement.GetTime() && newest.GetEDMMode() != SDI::OPTMeasDataC::EM_Tracking;
    const bool isStored = StorePoint(measurement, position);
    // StorePoint has put the older pair into the survey model. The newer one goes back whether or
    // not the store succeeded, or the next point would lose its measurement.
    if (isNext) {
        GetSurveyModel()->SetCurrentMeasurement(newest);
        GetSurveyModel()->SetCurrentPosition(newestPosition);
    }
    return isStored;
}

/// Measured again, the point takes the place of the one before.
bool OptSurveyCtrlC::StorePoint(const TPI::MeasDataC& measurement, const SDI::PositionC& position)
{
    // The confirmed pair goes back into the survey model first, since a newer one may have taken
    // its place during the question.
    GetSurveyModel()->SetCurrentMeasurement(measurement);
    GetSurveyModel()->SetCurrentPosition(position);
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetTime(GMAT::Now());
    results.SetReplaced(
        FindMeasured(ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), GetSurveyModel()->GetPointId()),
                     {ODM::DbTechnicalPointC::PU_Office}));
    // After a failed store the method ends here, so the sound, the message, AfterStore and the
    // copy to the last point follow only a point that was really stored.
    if (!results.StoreWith([](const ODM::DbTechnicalPointRefC&) { return true; })) {
        return false;
    }
    RSC::PlaySystemSound("POINT_STORED");
    results.ShowPointStoreMessage();
    AfterStore();
    m_model.CopyPointToLast();
    return true;
}

// Scans.

void OptSurveyCtrlC::HandleFunctionEvent(int id)
{
    // StartScanMeas finds only what is already in the job, so this event has to come after the new
    // scan was saved.
    if (id == FN_DefineScan) {
        StartScanMeas();
    }
}

void OptSurveyCtrlC::StartScanMeas()
{
    bool isDefined = false;
    try {
        for (auto scan = ODM::DbScanExtentC(ABL::GetMeasurementJob()).Query(); !scan.IsAtEnd(); scan.Next()) {
            const SDI::ScanC found = scan.Get()->GetScan();
            // The first scan found with a later time stamp than the press of F2 decides, whatever
            // its state. If the definition left no such scan, isDefined stays false and nothing is
            // measured.
            if (found.GetTimeStamp() > m_dScanDefinition) {
                isDefined = found.GetState() == SDI::ScanC::SS_Prepared;
                break;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        // An error is only logged and counts as no scan found.
        API::Log("QRT_Quarrant", 6, "Looking for the scan: %s", error.what());
    }
    if (isDefined) {
        UtilsC::ExecuteFunction(FN_MeasureScan);
    }
}

}  // namespace QRT
