/*
 * Runs the page that sends measurements on as a stream. A stream starts by key, by remote command
 * or by itself after the page opens, and its records come either from tracking or from survey
 * measurements; both paths take their time from the same time base and end in SendRecord. Remote
 * requests for a search, turn or distance are kept until it ends and are answered then. Work that
 * must wait for the current event to finish goes through a timer to OnLater. Another timer repeats
 * ShowProgress, because FindTrouble judges by the time gone by.
 */
#include "FDC_FeedcastGUI.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "CPI_Record.h"
#include "CPI_SystemArchive.h"
#include "FDC_Application.h"
#include "FDC_ConfigGui.h"
#include "GMAT_DateTime.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "OS_Clock.h"
#include "TBL_Measurement.h"
#include "TBL_StationSetup.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"

namespace FDC {
namespace {

/// Of a stream that starts by itself. After a power cut its receiver must know it again.
struct RunningStreamT {
    StringC m_strPointId;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_strPointId);
    }
};
constexpr int RUNNING_STREAM = 2;  ///< number of the record
constexpr unsigned RUNNING_STREAM_VERSION = 1;

}  // namespace

// Distance and recognition failures are reported as ignored, so that no message waits for an
// answer while a remote distance runs; other kinds take the usual way. MeasureByRemote enables
// this handler and OnLater disables it.
int MeasErrorHandlerC::HandleMeasError(unsigned code, unsigned kind, int more)
{
    return kind == TPI::MK_Distance || kind == TPI::MK_Recognition
               ? TBL::HK_ErrorIgnored
               : TBL::MeasErrorHandlerC::HandleMeasError(code, kind, more);
}

FeedcastDlgC::FeedcastDlgC(FeedcastModelC* model, GUI::ControllerC* measuring, FeedcastApplicationC* application)
    : m_pMeasurement(dynamic_cast<TBL::MeasurementC*>(measuring)),
      m_pApplication(application),
      m_pCount(new GUI::ComboLineCtrlC(CT_Count, Text(P_FDC_RECORDS_SENT), GUI::IC_Int)),
      m_pTime(new GUI::ComboLineCtrlC(CT_Time, Text(P_FDC_LAST_RECORD), GUI::IC_Time)),
      m_results(model->GetConfig(), m_pMeasurement, model->GetSubject()),
      m_sync(model->GetConfig(), model->GetSurveyModel(), [this](bool isDone) { OnSynchronised(isDone); }),
      m_tracking([this](int handle, int) { OnTrackingMeasurement(handle); }),
      m_survey([this](int code, int) {
          if (code == 1) {
              OnSurveyMeasurement();
          }
      }),
      m_notifications([this](int code, int value) { OnStreamNotification(code, value); }),
      m_distances([this](int event, int) { OnDistanceFinished(event); }),
      m_states([this](int, int) { ShowProgress(); }),
      m_later([this](int, int) { OnLater(); }),
      m_watch([this](int, int) { ShowProgress(); })
{
    SetId(PAGE_ID);
    SetModel(model);
    m_results.SetModel(model->GetSurveyModel());
    GUI::BaseCtrlC* id = ABL::CreateCtrl(ABL::SMC_TYP_PointId, model->GetSurveyModel());
    if (VERIFY(id != nullptr)) {
        AddCtrl(id);
    }
    AddCtrl(m_pCount);
    AddCtrl(m_pTime);
    Group(id, m_pTime);
    m_pCount->SetCtrlState(GUI::CS_ReadOnly);
    m_pCount->SetAnswer();
    m_pCount->SetValue(0);
    m_pTime->SetCtrlState(GUI::CS_ReadOnly);
    m_notifications.Attach(model->GetSubject());
    m_later.Attach(m_laterTimer.GetSubject());
    m_watch.Attach(m_watchTimer.GetSubject());
    m_states.Attach(m_pMeasurement->GetDistSubject());
    UpdateKeys();
}

FeedcastDlgC::~FeedcastDlgC()
{
    // Leaving the page in the ordinary way clears the stored point; after a power cut this doesn't
    // run and the record stays for TakeUpPointId.
    KeepPointId({});
}

void FeedcastDlgC::OnInitDialog()
{
    StandardDialogC::OnInitDialog();
    m_results.OpenChannel();
    m_bAutoStart = GetConfig().IsAutoStart();
    if (m_bAutoStart) {
        // Through the timer, so that the station question and the start of the instrument don't
        // come while the page is still opening.
        m_laterTimer.Start(0, 0);
    }
}

void FeedcastDlgC::OnLater()
{
    // The flag is cleared as it is read, for this timer also serves other work and the start must
    // happen once.
    if (std::exchange(m_bAutoStart, false)) {
        TakeUpPointId();
        if (ConfirmStation()) {
            PrepareInstrument();
        }
    }
    // Before the resumption below, which switches the handler on again.
    if (!m_bRemoteDistance) {
        m_errorHandler.Disable();
    }
    // The end of the next turn comes here again.
    if (m_bWasMeasuring && !IsTelescopeBusy()) {
        m_bWasMeasuring = false;
        MeasureByRemote();
    }
}

void FeedcastDlgC::TakeUpPointId()
{
    RunningStreamT stream;
    // An empty name is what KeepPointId stored when the last stream ended, so nothing is taken up.
    if (CPI::LoadRecord<CPI::SystemArchiveC>(AT_Feedcast, RUNNING_STREAM, RUNNING_STREAM_VERSION, stream) &&
        !stream.m_strPointId.IsEmpty()) {
        GetFeedcastModel().GetSurveyModel()->SetPointId(stream.m_strPointId);
        m_strKeptId = stream.m_strPointId;
    }
}

/// At once, for the battery may fall out; empty when the stream ends.
void FeedcastDlgC::KeepPointId(const StringC& id)
{
    // With automatic start this is called for each record sent, but it writes only on a change:
    // P1, P1, P2 store twice.
    if (std::exchange(m_strKeptId, id) != id) {
        CPI::StoreRecord<CPI::SystemArchiveC>(AT_Feedcast, RUNNING_STREAM, RUNNING_STREAM_VERSION, RunningStreamT{id});
    }
}

void FeedcastDlgC::UpdateKeys()
{
    SetKey(F3, Text(m_bStreaming ? K_FDC_STOP : K_FDC_SEND));
    SetKey(F6, Text(T_FDC_SETTINGS), !m_bStreaming);
    if (HasClockDrift()) {
        SetKey(SHIFT_F3, Text(K_FDC_COMPARE), !m_bStreaming);
    }
    RefreshKeys();
}

void FeedcastDlgC::OnF3Pressed()
{
    if (m_bStreaming) {
        StopStreaming();
    } else if (ConfirmStation()) {
        StartStreaming();
    }
}

/// That of another job would fill the log with places of another site.
bool FeedcastDlgC::ConfirmStation() const
{
    return !m_results.NeedsPosition() || TBL::ConfirmStation();
}

void FeedcastDlgC::OnF6Pressed()
{
    if (!m_bStreaming) {
        m_pApplication->OpenSettings();
    }
}

void FeedcastDlgC::OnSHF3Pressed()
{
    if (!m_bStreaming && HasClockDrift()) {
        m_sync.StartClockSync(true);
        ShowProgress();
    }
}

/// Tracking, following the prism, and then the stream.
bool FeedcastDlgC::PrepareInstrument()
{
    TBL::SurveyModelC* const survey = GetFeedcastModel().GetSurveyModel();
    if (m_bStreaming) {
        return true;
    }
    TPI::MeasDataC config = survey->GetMeasConfig();
    const int mode = config.GetEDMMode();
    const int recognition = config.GetATRMode();
    if (!VERIFY(config.SetEdmModeTracking())) {
        return false;
    }
    // Only recognition that is on becomes following; any other mode is left as it is.
    if (recognition == TPI::MeasDataC::AM_On && !VERIFY(config.SetATRMode(TPI::MeasDataC::AM_Lock))) {
        return false;
    }
    // Measuring is interrupted only when a mode really changes, and it ends before the new
    // settings are handed over.
    if (config.GetEDMMode() != mode || config.GetATRMode() != recognition) {
        m_pMeasurement->StopMeasurement();
        survey->SetMeasConfig(config, false, true);
    }
    return m_pMeasurement->StartDist() && StartStreaming();
}

bool FeedcastDlgC::StartStreaming()
{
    constexpr unsigned noClock = 8056;
    using MessageT = GUI::MessageDialogC;

    // If a remote start comes in while the question below is open, it gets false instead of a
    // second question.
    if (m_bStarting || m_bStreaming) {
        return m_bStreaming;
    }
    if (!m_pMeasurement->HasTimeStamps() && !m_sync.IsSynchronised()) {
        m_bStarting = true;
        const bool goesOn = GetConfig().GetNumInitSync() == 0 ||
                            GUI::ShowMessageBox(MessageT::MT_Warning, noClock, Text(M_FDC_NO_CLOCK),
                                                MessageT::MBR_Ok | MessageT::MBR_Cancel) != MessageT::MBR_Cancel;
        m_bStarting = false;
        if (!goesOn) {
            return false;
        }
        m_sync.SetSynchronised();
    }
    constexpr unsigned look = 1000;
    // Set before a comparison starts: OnSynchronised goes on to follow the measurements only while
    // this is true.
    m_bStreaming = true;
    m_uShown = 0;
    // Counts like a first good record, which gives the stream a second before a loss is shown.
    m_uTaken = OS::ClockC::Get().GetTickCount();
    m_watchTimer.Start(look);
    // Comparing the clocks takes dozens of measurements: too many for who measures one now and then.
    if (m_sync.IsSynchronised() || GetConfig().GetStreamingCondition() == SC_EachMeasurement) {
        FollowMeasurements();
    } else {
        m_sync.StartClockSync(false);
    }
    UpdateKeys();
    ShowProgress();
    return true;
}

void FeedcastDlgC::FollowMeasurements()
{
    m_condition.Reset();  // its times are those of the instrument, which may have started again
    // The wait for a target starts here, or the time spent comparing clocks would count as
    // silence.
    m_uArrived = OS::ClockC::Get().GetTickCount();
    if (GetConfig().GetStreamingCondition() == SC_EachMeasurement) {
        m_survey.Attach(GetFeedcastModel().GetSurveyModel()->GetMeasSubject());
    } else {
        constexpr int eachDistance = 2;
        m_tracking.Attach(TPI::Sensor()->GetMeasSubject(eachDistance));
    }
}

void FeedcastDlgC::StopStreaming()
{
    m_tracking.Detach();
    m_survey.Detach();
    m_watchTimer.Stop();
    // Cancel doesn't call m_done, so OnSynchronised can call this method without coming back to
    // itself.
    m_sync.Cancel();
    m_results.CloseFile();
    m_bStreaming = m_bLost = false;
    KeepPointId({});
    ShowProgress();
    UpdateKeys();
}

void FeedcastDlgC::OnSynchronised(bool isDone)
{
    if (m_bStreaming && isDone) {
        FollowMeasurements();
    } else if (!isDone) {
        StopStreaming();
        GUI::ShowInfoText(Text(M_FDC_NOT_COMPARED));
    }
    ShowProgress();
}

void FeedcastDlgC::OnTrackingMeasurement(int handle)
{
    constexpr int hasDistance = 0x2000;
    constexpr unsigned refreshEach = 100;

    SDI::OPTMeasDataC measurement;
    const auto reading = static_cast<unsigned short>(handle);
    if ((handle & hasDistance) == 0 || !TPI::Sensor()->GetMeasurement(reading, measurement)) {
        return;
    }
    m_uArrived = OS::ClockC::Get().GetTickCount();
    TimeBaseC& clock = m_sync.GetTimeBase();
    // Not set when the clocks were only declared synchronised, as for an instrument without time
    // stamps.
    if (!clock.IsSet()) {
        clock.Set(measurement.GetTimeStamp(), GMAT::Now());
    } else if (!clock.Fits(measurement.GetTimeStamp(), GMAT::Now())) {
        // The reading is dropped and the stream pauses: OnSynchronised attaches again once the
        // clocks are compared.
        m_tracking.Detach();
        m_sync.StartClockSync(true);
        return;
    } else if (GetConfig().IsDetectClockDrift() && HasClockDrift()) {
        measurement.SetTimeStamp(clock.Correct(measurement.GetTimeStamp(), GMAT::Now()));
    }
    const unsigned time = measurement.GetTimeStamp();
    measurement.SetTime(clock.GetTime(time));

    // Without a station there is none, and the one before must not go out again.
    SDI::PositionC position;
    TPI::Sensor()->GetPosition(reading, position);
    switch (m_condition.Check(GetConfig(), time, position)) {
        case StreamConditionC::SR_NoPosition:
            StopStreaming();
            GUI::ShowInfoText(Text(M_FDC_STOPPED_WITHOUT_PLACE));
            return;
        case StreamConditionC::SR_Send:
            if (SendRecord(measurement, position)) {
                // Only a record that went out becomes the reference; after a failure the condition
                // still goes by the last one sent.
                m_condition.SetSent(time, position);
            }
            break;
        case StreamConditionC::SR_Wait:
            break;
    }
    if (time - m_uShown >= refreshEach) {
        m_uShown = time;
        ShowProgress();
    }
}

void FeedcastDlgC::OnSurveyMeasurement()
{
    TBL::SurveyModelC& survey = *GetFeedcastModel().GetSurveyModel();
    SDI::OPTMeasDataC measurement = survey.GetCurrentMeasurement();
    TimeBaseC& clock = m_sync.GetTimeBase();
    // Single measurements are too few for a comparison, so a base that no longer fits is simply
    // set anew.
    if (!clock.IsSet() || !clock.Fits(measurement.GetTimeStamp(), GMAT::Now())) {
        clock.Set(measurement.GetTimeStamp(), GMAT::Now());
    }
    measurement.SetTime(clock.GetTime(measurement.GetTimeStamp()));
    SendRecord(measurement, survey.GetCurrentPosition());
    ShowProgress();
}

bool FeedcastDlgC::SendRecord(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position)
{
    const bool isSent = m_results.WriteRecord(measurement, position);
    // A record without a position may go out and be counted, yet it is a loss for the display;
    // m_uTaken then keeps the time of the last complete one.
    m_bLost = !isSent || m_results.IsPositionMissing();
    m_uTaken = m_bLost ? m_uTaken : OS::ClockC::Get().GetTickCount();
    if (isSent) {
        ++m_iCount;
        m_dLastRecord = measurement.GetTime();
    }
    if (isSent && GetConfig().IsAutoStart()) {
        KeepPointId(GetFeedcastModel().GetSurveyModel()->GetPointId());
    }
    return isSent;
}

/// The text that tells why nothing goes out; none while all is well.
std::optional<TextT> FeedcastDlgC::FindTrouble() const
{
    constexpr unsigned longestDistance = 3000, shortLoss = 1000;  // a slow line leaves out a record now and then

    const unsigned now = OS::ClockC::Get().GetTickCount();
    const bool isTracking = m_bStreaming && GetConfig().GetStreamingCondition() != SC_EachMeasurement;
    if ((isTracking || m_sync.IsRunning()) && !m_pMeasurement->IsMeasuring()) {
        return M_FDC_NO_DISTANCES;
    }
    // Last arrival at 10000: no trouble at 13000, M_FDC_NO_TARGET from 13001. Streams of single
    // measurements are exempt, as pauses are normal there.
    if (isTracking && !m_sync.IsRunning() && now - m_uArrived > longestDistance) {
        return M_FDC_NO_TARGET;
    }
    if (!m_bLost || now - m_uTaken < shortLoss) {
        return std::nullopt;
    }
    if (m_results.IsPositionMissing()) {
        return M_FDC_NO_POSITION;
    }
    return GetConfig().GetStreamingInterface() == SI_File ? M_FDC_NO_FILE
           : m_results.IsOpen()                           ? M_FDC_NO_RECEIVER
                                                          : M_FDC_NOT_OPEN;
}

void FeedcastDlgC::ShowProgress()
{
    const std::optional<TextT> trouble = FindTrouble();
    SetText(trouble ? Text(*trouble) : StringC());
    // Told once for each change: the same trouble stays quiet until it has gone or another has
    // taken its place, even if it began while this page was in front.
    if (m_bStreaming && trouble && trouble != m_trouble && !m_pApplication->IsPageInFront()) {
        GUI::ShowInfoText(Text(*trouble));  // the surveyor measures on another page
    }
    m_trouble = trouble;
    m_pCount->SetValue(m_iCount);
    m_pCount->GetIntInputCtrl()->SetBeyondLimit(trouble.has_value());
    if (m_iCount > 0) {
        m_pTime->SetValue(m_dLastRecord);
    }
}

void FeedcastDlgC::OnStreamNotification(int code, int value)
{
    // A copy, so that the reply still belongs to this request if another comes in while the start
    // asks its question.
    const RemoteMessageC request = m_results.GetRequest();
    switch (code) {
        case CMD_StartDistance:
            StartDistance(request);
            break;
        case CMD_StartStreaming:
            // RC_Ok is sent while the clocks may still be being compared, so the first record can
            // come later.
            m_results.SendReply(request, m_bStreaming       ? RC_StreamingRuns
                                         : StartStreaming() ? RC_Ok
                                                            : RC_StreamingNotStarted);
            break;
        case CMD_StopStreaming:
            if (m_bStreaming) {
                StopStreaming();
                m_results.SendReply(request, RC_Ok);
            } else {
                m_results.SendReply(request, RC_StreamingStopped);
            }
            break;
        case CMD_StopDistance:
            // Also gives up the resumption after a turn; a turn or search under way is left alone,
            // yet the reply is RC_Ok.
            m_bWasMeasuring = false;
            if (!IsTelescopeBusy()) {
                m_pMeasurement->StopMeasurement();
            }
            m_results.SendReply(request, RC_Ok);
            break;
        case CMD_ReflectorSearch:
            // No reply yet when the start succeeds: it follows with NT_SearchClosed, whose value
            // becomes the reply code.
            TakeOver(m_search, RC_SearchOpen, [&] { return m_pApplication->StartPrismSearch(value); });
            break;
        case CMD_Posit: {
            double hz = 0.0, v = 0.0;
            m_results.GetTargetDirection(hz, v);
            TakeOver(m_turn, RC_PositOpen, [&] { return m_pApplication->StartTelescopePositioning(hz, v); });
            break;
        }
        case FeedcastModelC::NT_SearchClosed:
            Answer(m_search, value);
            break;
        case FeedcastModelC::NT_PositClosed:
            Answer(m_turn, value);
            break;
        case FeedcastModelC::NT_SettingsAccepted:
            m_results.OpenChannel();
            break;
        default:
            break;
    }
}

// Starts a search or turn on behalf of a remote request and remembers the request for Answer. It
// is refused at once while the telescope is busy, because each kind has room for one request.
void FeedcastDlgC::TakeOver(std::optional<RemoteMessageC>& request, int refusal, const std::function<bool()>& start)
{
    if (IsTelescopeBusy()) {
        m_results.SendReply(m_results.GetRequest(), refusal);
        return;
    }
    const bool wasMeasuring = m_pMeasurement->IsMeasuring();
    request = m_results.GetRequest();  // first: without an instrument it ends, and is answered, while it starts
    if (!start()) {
        Answer(request, refusal);
    }
    // The start may already have answered and emptied the request; then nothing is left to wait
    // for and no resumption is noted. The |= keeps one that was noted earlier.
    m_bWasMeasuring |= request && wasMeasuring;
}

// Replies at most once, as the request is emptied before the reply goes out. A turn begun at the
// instrument has no request, and only the resumption is looked at.
void FeedcastDlgC::Answer(std::optional<RemoteMessageC>& request, int code)
{
    if (request) {
        m_results.SendReply(*std::exchange(request, std::nullopt), code);
    }
    if (m_bWasMeasuring) {
        m_laterTimer.Start(0, 0);  // turning has ended the tracking
    }
}

// Requests taken up before a distance finishes share its result: up to 16 wait and are answered
// together by OnDistanceFinished, the 17th is turned down at once.
void FeedcastDlgC::StartDistance(const RemoteMessageC& request)
{
    constexpr std::size_t most = 16;

    if (m_distanceRequests.size() >= most) {
        m_results.SendReply(request, RC_COM_CONS_REQ);
        return;
    }
    if (MeasureByRemote()) {
        m_distanceRequests.push_back(request);
    } else {
        m_results.SendReply(request, RC_DistNotStarted);
    }
}

/// A distance, or another turn, would end the one under way, and its screen would wait for ever.
bool FeedcastDlgC::IsTelescopeBusy() const
{
    const TPI::SensorC::OrderT order = TPI::Sensor()->GetOrder();
    // The two requests cover the remote orders; the sensor's own order also covers one begun at
    // the instrument.
    return m_search || m_turn || order == TPI::SensorC::OR_Turn || order == TPI::SensorC::OR_Search;
}

/// Nobody stands at the instrument to answer a message.
bool FeedcastDlgC::MeasureByRemote()
{
    if (IsTelescopeBusy() || !m_pMeasurement->StartDist()) {
        return false;
    }
    // Keeps an OnLater that is still due from disabling the handler.
    m_bRemoteDistance = true;
    m_errorHandler.Enable();
    m_distances.Attach(m_pMeasurement->GetDistSubject());
    return true;
}

void FeedcastDlgC::OnDistanceFinished(int event)
{
    if (event == TBL::ME_Started) {
        return;
    }
    m_distances.Detach();
    m_bRemoteDistance = false;
    m_laterTimer.Start(0, 0);  // the error handler is asked about a failure only after this
    // The list is emptied first, so a request that comes in during the replies waits for its own
    // distance. It may be empty after a resumed tracking, and then no reply goes out.
    for (const RemoteMessageC& request : std::exchange(m_distanceRequests, {})) {
        m_results.SendReply(request, event == TBL::ME_Completed ? RC_Ok : RC_DistFailed);
    }
}

}  // namespace FDC
