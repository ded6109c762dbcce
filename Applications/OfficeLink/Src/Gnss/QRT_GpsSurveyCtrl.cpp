/*
 * Runs the survey screen of the receiver, where the surveyor's keys and the office program's
 * events both start, stop and store occupations. A finished measurement waits either in the survey
 * model, when the surveyor stopped it, or in m_reported, a copy taken when the office program did;
 * StoreMeasurement serves both. The office program may name the next point while one is still
 * unstored, so the id and antenna of an occupied point are remembered at the stop. Events reach
 * the screen while its observers are attached, from activation to closing.
 */
#include "QRT_GpsSurveyCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateCtrl.h"
#include "ABL_IdGenerator.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GBL_SurveyModel.h"
#include "GMAT_DateTime.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Message.h"
#include "ODM_DbApplication.h"
#include "QRT_Communicator.h"
#include "QRT_DriverGps.h"
#include "QRT_DriverTas.h"
#include "QRT_MapView.h"
#include "QRT_Model.h"
#include "QRT_OptSurveyCtrl.h"
#include "QRT_SurveyPage.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"
#include "TBL_MeasResults.h"

namespace QRT {

/// With the position in the job's own coordinates.
class GpsSurveyDialogC : public SurveyPageC {
public:
    enum LineT { LN_Easting = 1, LN_Northing = 2, LN_Height = 3 };

    explicit GpsSurveyDialogC(GBL::SurveyModelC* model)
        : SurveyPageC(model, {{ABL::SMC_TYP_AntennaHeight}, {ABL::SMC_TYP_Position, ABL::SMC_TYP_Quality3D}}),
          m_survey(*model)
    {
        for (const auto& [id, token] :
             {std::pair(LN_Easting, HT_Easting), {LN_Northing, HT_Northing}, {LN_Height, HT_Height}}) {
            auto* const line = new GUI::ComboLineCtrlC(id, StringC(0, token), GUI::IC_Distance);
            line->SetCtrlState(GUI::CS_FocusUnable);
            line->SetAnswer(id != LN_Height);
            AddCtrl(line);
        }
        VERIFY(Group(LN_Easting, LN_Height));
    }

    void RefreshControls() override
    {
        // The base class does not know the coordinate lines, which get their values by hand.
        SurveyPageC::RefreshControls();
        RefreshPosition();
    }

    void RefreshPosition()
    {
        SDI::PositionC position = TBL::ToGrid(m_survey.GetCurrentPosition());
        if (position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Grid) {
            // An empty position takes the place of one that is not in the grid, since latitude and
            // longitude make no sense in lines for distances.
            position = SDI::PositionC();
        }
        SetValue(LN_Easting, position.GetEasting());
        SetValue(LN_Northing, position.GetNorthing());
        SetValue(LN_Height, position.GetHeight());
    }

private:
    void SetValue(int id, double value) { static_cast<GUI::ComboLineCtrlC*>(GetCtrl(id))->SetValue(value); }

    GBL::SurveyModelC& m_survey;  ///< held by the lines
};

namespace {

constexpr int SKY_PLOT = 411;

}  // namespace

GpsSurveyControllerC::GpsSurveyControllerC(QuarrantModelC* model) : m_model(*model)
{
    SetApplicationId(APP_ID);
    VERIFY(SetModel(model));
    SetSurveyModel(model->GetGnssSurveyModel());
    VERIFY(AddGuardController(CTL_MeasStartController, CreateMeasStartController()));
}

void GpsSurveyControllerC::OnInitController()
{
    SetTitle(ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob));
    m_pSurveyDlg = new GpsSurveyDialogC(GetSurveyModel());
    // This page has to be added before the map, as TellMap brings the map to the front by its
    // place, 1.
    VERIFY(AddPage(m_pSurveyDlg, "Survey"));
    m_pMapCtrl = AddMapPage(*this, m_model);
    GetOption()->Reset();
    GetOption()->SetOn(true);
    SetKey(SHIFT_F2, StringC(0, HT_View));
    SetKey(F6, StringC(APP_ID, K_QRT_QUARR));
    TabbedControllerC::OnInitController();
}

void GpsSurveyControllerC::OnControllerActivated()
{
    m_model.m_application = GetApplicationRecord(L"Quarrant", ODM::DbApplicationC::RK_Gnss, APP_ID, 0);
    GetMeasResults()->SetApplication(m_model.m_application);
    TabbedControllerC::OnControllerActivated();
    MeasurementC::Activate();
    CommunicatorC& office = m_model.GetCommunicator();
    m_driverObserver.Attach(office.GetDriverGps().GetSubject());
    m_commandObserver.Attach(office.GetDriverTas().GetSubject());
    m_commandObserver.Attach(office.GetDriverTas().GetSensorSubject());
    m_functionObserver.Attach(ABL::CommandRegistryC::Instance()->GetSubject());
    // Set once the observers are attached, so that whoever reads it finds a screen that can hear
    // the request.
    m_model.m_iListeningSensor = ABL::SystemStateC::SK_Gnss;
    if (!IsReturning()) {
        m_pMapCtrl->HandleCommandEvent(DriverTasC::TE_AxisChanged);  // maybe while another screen was in front
        office.SendCurrentBatteryStatus();
        if (m_model.m_bPositionsWanted) {
            HandleDriverEvent(DriverGpsC::GE_PositionsOn);  // asked for while another screen was in front
        }
    }
}

void GpsSurveyControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    for (OBS::ObserverC* observer : {&m_driverObserver, &m_commandObserver, &m_functionObserver}) {
        observer->Detach();
    }
    m_model.m_iListeningSensor = 0;
    TabbedControllerC::OnControllerClosed(exitCode);
}

// A finished occupation is stored or dropped first. After that the result is false whenever the
// screen was to be left, so it stays open; otherwise true means that the state is ready again, and
// false that the measurement is still there.
bool GpsSurveyControllerC::ConfirmClose(bool leaving)
{
    if (leaving && !ConfirmLeaving(m_model)) {
        return false;
    }
    if (GetMeasState() != MS_Occupied) {
        return TabbedControllerC::ConfirmClose(leaving);
    }
    StopOccupation();
    UtilsC::ShowFieldApplication(m_model);
    if (GUI::Ask(HT_ConfirmStore, StringC(0, HT_ConfirmStore))) {
        StoreMeasurement();
    } else {
        Reset();
    }
    return !leaving && GetMeasState() == MS_Ready;  // for the other instrument, or the next point
}

// Keys.

void GpsSurveyControllerC::UpdateDisplay(int)
{
    SetKey(F1, GetGoOnText());
    RefreshKeys();
}

// One key leads through the whole cycle: ready starts, occupying stops, occupied stores.
void GpsSurveyControllerC::OnF1Pressed()
{
    if (GetMeasState() == MS_Ready) {
        BeginOccupation();
    } else if (GetMeasState() == MS_Occupying) {
        StopOccupation();
    } else {
        StoreMeasurement();
    }
}

void GpsSurveyControllerC::OnF6Pressed()
{
    UtilsC::ActivateQuarrantApp(m_model);
}

void GpsSurveyControllerC::OnSHF2Pressed()
{
    m_pMapCtrl->ZoomAll();
}

void GpsSurveyControllerC::OnSHF3Pressed()
{
    GetOption()->SetOn(!GetOption()->IsOn());
}

// What the office program asks the receiver for.

void GpsSurveyControllerC::HandleDriverEvent(int event)
{
    DriverGpsC& driver = m_model.GetCommunicator().GetDriverGps();
    switch (event) {
        case DriverGpsC::GE_PositionsOn:
            // The flag is set as it is tested, so the description goes out once, though both the
            // channel and a later activation can lead here.
            if (!std::exchange(m_bInfoSent, true)) {
                driver.SendInstrumentInfo(GetSurveyModel()->GetCurrentMeasurement());
            }
            break;
        case DriverGpsC::GE_Start:
            // A point that the surveyor has occupied is settled first, and nothing starts while it
            // is not. A running occupation is dropped without a question.
            if (MakeRoomForNext()) {
                AbortOccupation();
                BeginOccupation();
            }
            break;
        case DriverGpsC::GE_Stop:
            ReportOccupation();
            break;
        case DriverGpsC::GE_SkyPlot:
            UtilsC::ExecuteFunction(SKY_PLOT);
            break;
        default:
            break;
    }
}

/// What the surveyor has occupied himself is stored under its own name, with the antenna height that it had: the office
/// program has told those of the next one.
bool GpsSurveyControllerC::MakeRoomForNext()
{
    if (GetMeasState() != MS_Occupied) {
        return true;
    }
    GBL::SurveyModelC& survey = *GetSurveyModel();
    const StoreRequestC next{ABL::SystemStateC::SK_Gnss, survey.GetPointId(), {}};
    const SDI::AntennaC antennaOfNext = survey.GetAntenna();
    // The model already carries the next point. With P7 at 1.8 occupied and P8 at 2.0 told
    // meanwhile, P7 and 1.8 are put back for the question and the store, then P8 and 2.0 return.
    survey.SetPointId(m_strOccupied);
    survey.SetAntenna(m_antennaOccupied);
    if (!ConfirmClose(false)) {
        return false;
    }
    // Set through the request, so that the id counts as given and does not yield to the one
    // counted on after the store.
    next.SetPointId(survey);
    survey.SetAntenna(antennaOfNext);
    return true;
}

bool GpsSurveyControllerC::StopOccupation()
{
    // Noted only while the occupation still runs. Later calls, such as the one in
    // StoreMeasurement, may come after the office program has named the next point and must not
    // overwrite the values of this one.
    if (GetMeasState() == MS_Occupying) {
        m_strOccupied = GetSurveyModel()->GetPointId();
        m_antennaOccupied = GetSurveyModel()->GetAntenna();
    }
    return MeasurementC::StopOccupation();
}

void GpsSurveyControllerC::BeginOccupation()
{
    // A report left from the last point must go, or StoreMeasurement would take it instead of the
    // new occupation.
    m_reported.reset();
    if (StartOccupation()) {
        m_model.GetCommunicator().GetDriverGps().SendMessage(StringC(L"MEASURE=YES"));
    } else {
        UtilsC::ShowFieldApplication(m_model);
    }
}

void GpsSurveyControllerC::ReportOccupation()
{
    if (GetMeasState() == MS_Ready) {
        return;
    }
    StopOccupation();  // before it the model has the last position alone
    if (!IsOnHold()) {
        // The copy is taken between stop and abort: the stop gives the result of the whole
        // occupation, the abort clears the way for the next one. From here on the report does not
        // depend on what the receiver measures.
        m_reported = std::make_shared<ReportedT>(
            ReportedT{GetSurveyModel()->GetCurrentMeasurement(), GetSurveyModel()->GetCurrentPosition()});
    }
    AbortOccupation();
    DriverGpsC& driver = m_model.GetCommunicator().GetDriverGps();
    // Goes out before the record, and alone when the occupation ended on hold and there is no
    // report.
    driver.SendMessage(StringC(L"MEASURE=NO"));
    // The report is kept even when the record could not be sent, so the point can still be stored.
    if (m_reported && !driver.SendGnssRecord(m_reported->m_measurement, m_reported->m_position, GR_Measurement)) {
        GUI::ShowInfoText(StringC(0, HT_CheckCoordinateSystem));
    }
}

void GpsSurveyControllerC::OnPositionUpdate(int code, int data)
{
    MeasurementC::OnPositionUpdate(code, data);
    m_pSurveyDlg->RefreshPosition();
    // In the occupied state the model holds a finished measurement, which must not go out as the
    // present position. A ready receiver sends kind 0, a running occupation kind 1.
    if (m_model.m_bPositionsWanted && GetMeasState() != MS_Occupied) {
        m_model.GetCommunicator().GetDriverGps().SendGnssRecord(
            GetSurveyModel()->GetCurrentMeasurement(), GetSurveyModel()->GetCurrentPosition(),
            GetMeasState() == MS_Ready ? GR_Position : GR_PositionWhileMeasuring);
    }
}

// What the office program tells of its project.

void GpsSurveyControllerC::HandleCommandEvent(int event, int data)
{
    switch (event) {
        case DriverTasC::TE_StoreRequested:
            // The event carries the place of the request in the list, so entries must keep their
            // places as long as events may name them.
            StoreRequested(m_model.m_requests[static_cast<std::size_t>(data)]);
            break;
        case DriverTasC::TE_GnssRefused:
            // Only a running occupation is dropped; one that the surveyor has finished stays for
            // him to store.
            if (GetMeasState() == MS_Occupying) {
                AbortOccupation();
            }
            break;
        case DriverTasC::TE_SetupInSurvey:
            Close(EC_NEW_SETUP, true);
            break;
        default:
            TellMap(*this, *m_pMapCtrl, event);
            break;
    }
}

void GpsSurveyControllerC::HandleFunctionEvent(int id)
{
    if (id == SKY_PLOT) {
        m_model.GetCommunicator().GetDriverTas().MaximizeQuarrant();
    }
}

void GpsSurveyControllerC::StoreRequested(const StoreRequestC& request)
{
    if (request.m_iSensorKind != ABL::SystemStateC::SK_Gnss) {
        // The channel carries requests for the other instrument as well, which are not for this
        // screen.
        return;
    }
    // The id has to be in the model before StoreMeasurement, which reads it for the place question
    // and to see that a point can be stored on hold.
    request.SetPointId(*GetSurveyModel());
    // What the receiver's screen has may be for the next point by now.
    if (m_reported && request.m_targetHeight) {
        GBL::CorrectAntenna(m_reported->m_position, m_reported->m_measurement, GetSurveyModel()->GetAntenna());
    }
    if (!StoreMeasurement()) {
        UtilsC::ShowFieldApplication(m_model);
    }
}

bool GpsSurveyControllerC::StoreMeasurement()
{
    StopOccupation();
    // A second owner keeps the report alive while a question stands, when a start or stop from the
    // office program may reset or replace m_reported. It also serves to notice that this has
    // happened.
    const std::shared_ptr<const ReportedT> reported = m_reported;
    if (GetMeasState() == MS_Ready && !reported) {
        GUI::ShowInfoText(StringC(0, HT_NoMeasurement));
        return false;
    }
    // What was reported is stored under trees, too, where the receiver has no position any more.
    const bool isReady = reported && IsOnHold() ? !GetSurveyModel()->GetPointId().IsEmpty() : PrepareStore();
    if (!isReady || !StorePoint(reported.get())) {
        return false;
    }
    GetMeasResults()->ShowPointStoreMessage();
    if (m_reported == reported) {
        // Reached for the surveyor's own occupation, too, where both pointers are null.
        m_reported.reset();
        AfterStore();
    } else {  // the office program has gone on to the next point while the user was asked about this one
        // A new occupation may be running by now, so AfterStore is left out and only the id counts
        // on.
        GetIdGenerator()->Advance();
    }
    m_model.CopyPointToLast();
    // Positions flow again after each store, even if the office program had turned them off
    // before.
    m_model.m_bPositionsWanted = true;
    return true;
}

/// @param reported null for what the surveyor has occupied himself
bool GpsSurveyControllerC::StorePoint(const ReportedT* reported)
{
    // The question is about the reported position, not the receiver's present one. For what the
    // surveyor has occupied himself it is left to the results, through SetAsking below.
    if (reported != nullptr && !ConfirmPlace(m_model, *GetSurveyModel(), reported->m_position, true)) {
        return false;
    }
    // Taken from the measurement that is stored, since the receiver may have another kind of
    // solution by now.
    const bool isPhase =
        (reported != nullptr ? reported->m_measurement : GetSurveyModel()->GetCurrentMeasurement()).IsPhaseProcessed();
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetAsking(reported == nullptr);  // or it would be about the place to which the surveyor has walked on
    results.SetTime(GMAT::Now());
    results.SetSource(isPhase ? SDI::PositionC::CSRC_GnssPhase : SDI::PositionC::CSRC_GnssCode);
    // Runs on the point before it is stored and puts the reported position and measurement in the
    // place of those from the survey model. Without a report the point stays as it is.
    return results.StoreWith([reported](const ODM::DbTechnicalPointRefC& point) {
        if (reported != nullptr) {
            SDI::PositionC position = reported->m_position;
            position.SetCoordinateClass(SDI::PositionC::CC_Measured);
            // Both source codes are carried over from the point, so they have to be read before
            // SetPosition replaces its position.
            position.SetCoordinateSourcePos(point->GetPosition().GetCoordinateSourcePos());
            position.SetCoordinateSourceHgt(point->GetPosition().GetCoordinateSourceHgt());
            point->SetPosition(position);
            point->SetGnssData(reported->m_measurement);
        }
        return true;
    });
}

}  // namespace QRT
