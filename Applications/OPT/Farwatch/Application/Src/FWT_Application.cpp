/*
 * Runs the screens of the station one after another and keeps monitoring going with nobody
 * present. Run makes a controller when it is missing, reports the new state and opens the screen;
 * when that screen closes, OnActiveControllerClosed chooses the next one and removes the old.
 * While a survey runs, its events start and stop the watchdog and the timers. A reboot or station
 * setup that falls due at a bad moment only sets a pending flag, which OnSetCompleted or the
 * closing of a screen takes up later. SessionGuard records the active set, so that an interrupted
 * session can be taken up again.
 */
#include "FWT_Application.h"

#include "ABL_AppConfigModel.h"
#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobManagementController.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "ABL_RunningApplications.h"
#include "ABL_SystemState.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Result.h"
#include "FWT_AppConfigController.h"
#include "FWT_AppConfigModel.h"
#include "FWT_AppState.h"
#include "FWT_ComAdapter.h"
#include "FWT_CycleUpload.h"
#include "FWT_EndedRuns.h"
#include "FWT_EntryMenu.h"
#include "FWT_ExportController.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringMeasController.h"
#include "FWT_MonitoringModel.h"
#include "FWT_MovedPointsPage.h"
#include "FWT_OpenMessage.h"
#include "FWT_PositionSetTable.h"
#include "FWT_RemoteController.h"
#include "FWT_ResectionModel.h"
#include "FWT_ResectionSetEditor.h"
#include "FWT_ResultsController.h"
#include "FWT_SessionGuard.h"
#include "FWT_SessionRestore.h"
#include "FWT_StationState.h"
#include "FWT_Texts.h"
#include "FWT_UploadController.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "TBL_Instrument.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"
#include "UTLEx_CheckFreeSpace.h"

#include <algorithm>
#include <utility>

// C linkage keeps the exported name unmangled, so the module can be entered by the name Start2299.
extern "C" VELLOR_EXPORT int Start2299(int a, int b)
{
    return ABL::RunApplication(new FWT::Application, new ABL::DefaultExecuteTesterC, FWT::AT_AppId, a, b);
}

namespace FWT {
namespace {

using MessageT = GUI::MessageDialogC;

const ABL::ApplicationCommandFactoryC<Application, AT_AppId, 2, 0, 1, AT_AppId, ABL::DefaultExecuteTesterC> g_factory;

constexpr int SECONDS_TO_READ = 10;  // nobody may be there

}  // namespace

// The upload callback and SessionRestore receive this object while it is still being built, so
// their constructors may keep it but not call into it. The observers are declared after the timers
// in the class and are therefore destroyed before them.
Application::Application()
    : ApplicationC(AT_AppId),
      m_pCom(std::make_unique<ComAdapter>()),
      m_pUpload(std::make_unique<CycleUpload>([this] { return IsFree(); })),
      m_pSessionRestore(std::make_unique<SessionRestore>(*this)),
      m_menuObserver([this](int event, int item) { OnMenuDialogEvent(event, item); }),
      m_monitoringObserver([this](int event, int state) { OnMonitoringEvent(event, state); }),
      m_rebootObserver([this](int, int) { OnTimerAutoReboot(); }),
      m_resectionObserver([this](int, int) { OnTimerPlacewise(); })
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
    // The timers are members, so these two observers are attached once for good. The menu and
    // monitoring observers have to wait until their subjects are made.
    m_rebootObserver.Attach(m_rebootTimer.GetSubject());
    m_resectionObserver.Attach(m_resectionTimer.GetSubject());
}

// Defined here because the unique_ptr members point to types that the header only declares;
// deleting them needs the full definitions.
Application::~Application() = default;

// A survey can live in two places: directly in this application, or inside the remote controller
// when the office started it. The local one is looked for first.
MonitoringMeasController* Application::GetSurvey() const
{
    auto* const survey = dynamic_cast<MonitoringMeasController*>(GetController(CTL_MonitoringMeas));
    return survey == nullptr && GetRemote() != nullptr ? GetRemote()->GetSurvey() : survey;
}

// Start and end.

void Application::OnInitApplication()
{
    API::Log(LOG, 4, "==============   OnInitApplication   ==============");
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    API::Log(LOG, 4, "Version: %.50s", version.GetText());
    UTLEx::LogMemoryDevices(LOG);
    UTLEx::CmdCheckFreeMemory(LOG).Execute();
    API::Log(LOG, 4, "----------------------------------------------------");
    // A refused start leaves before the menu, the connection and the stored session are touched.
    if (!MayStart()) {
        Close(EC_KEY_QUIT);
        return;
    }
    auto* const menu = new EntryMenuDlg(m_resectionTimer);
    m_menuObserver.Attach(&menu->m_selectionSubject);
    VERIFY(AddDialog(DLG_Menu, menu));
    SetupFunctionKeys();
    CloseDialogWithF4();
    // Set before Connect, so that a request coming in over the line finds somebody to answer it.
    m_pCom->GetState().m_pChanger = this;
    m_pCom->Connect("RS232", false);
    m_pUpload->InitCloudUploader();

    SessionGuard::Instance()->Load();
    VERIFY(SetActiveDialog(DLG_Menu, IsActive()));
    SessionGuard::Instance()->Attach();
    // A session that is being restored chooses its own screen, and a controller that is already
    // active is left alone. Otherwise the settings decide between the office and the main menu.
    if (!SessionGuard::Instance()->IsRestoring() && GetActiveController() == nullptr) {
        IsRemoteControlOn() ? LeaveToOffice() : ReportAppState(AS_MainMenu);
    }
    ApplicationC::OnInitApplication();
}

// A missing instrument, or one without target recognition, brings a message but doesn't prevent
// the start. The start is refused only when more than one application is running and either the
// exclusive one is among them or the system is busy. With a count of 1, the busy state isn't even
// asked.
bool Application::MayStart()
{
    TPI::InstrumentInfoC instrument;
    if (!instrument.Get()) {
        TBL::CheckInstrument(true);  // says that it isn't connected
    } else if ((instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_TargetRecognition) == 0) {
        GUI::ShowHostMessage(HT_NoTargetRecognition, {}, SECONDS_TO_READ);
    }
    constexpr int exclusive = 10070;
    const auto& running = ABL::RunningApplicationsC::Get();
    if (running.GetCount() > 1 && (running.IsRunning(exclusive) || ABL_SystemState()->IsBusy())) {
        GUI::ShowHostMessage(HT_OtherApplication, {}, SECONDS_TO_READ);
        return false;
    }
    return true;
}

// The session stays open only when the application is quit in or beyond the measuring state, so
// that the next start can take it up. Any other end closes it: leaving with another exit code, or
// quitting while nothing was being measured.
void Application::OnApplicationClosed(int exitCode)
{
    const int state = SessionGuard::Instance()->GetMeasuringState();
    API::Log(LOG, 3, "AP.OnApplicationClosed(%d)", exitCode);
    API::Log(LOG, 3, " measuring state %d", state);
    m_pCom->Disconnect();
    const bool goesOn = exitCode == EC_KEY_QUIT && state >= SessionGuard::MS_Measuring;
    if (!goesOn) {
        SessionGuard::Instance()->CloseSession();
    }
    ApplicationC::OnApplicationClosed(exitCode);
}

// Screens.

void Application::SetupFunctionKeys()
{
    // The settings key belongs to the menu. OpenScreen hides it, and this brings it back once no
    // controller is active.
    if (GetActiveController() == nullptr) {
        SetKey(SHIFT_F1, StringC(0, HT_Settings));
    }
    RefreshKeys();
}

void Application::OnSHF1Pressed()
{
    // A controller that is still there is opened again instead of being added a second time under
    // the same id.
    if (GetController(CTL_Settings) == nullptr) {
        AddController(CTL_Settings, std::make_unique<AppConfigController>());
    }
    OpenScreen(CTL_Settings);
}

void Application::OpenScreen(int controllerId)
{
    ShowKey(SHIFT_F1, false);  // removed, it would work all the same, and monitoring stand still behind the settings
    VERIFY(SetActiveController(controllerId, IsActive()));
}

// Only EC_KEY_CONT has consequences here. IsRemoteControlOn loads the configuration anew, so
// remote control that was just switched on in the settings hands the station over at once.
void Application::OnSettingsClosed(int exitCode)
{
    if (exitCode != EC_KEY_CONT) {
        return;
    }
    if (IsRemoteControlOn()) {
        LeaveToOffice();
    } else {
        m_pCom->SetAppState(AS_MainMenu);
    }
}

// A waiting station setup takes the place of the menu. The flag is cleared before the setup
// starts; when the setup ends and leads back here, the menu appears instead of another setup.
void Application::ShowMenu()
{
    if (std::exchange(m_bResectionPending, false)) {
        Run(CTL_ResectionMeas);
        return;
    }
    VERIFY(SetActiveDialog(DLG_Menu, true));
    ReportAppState(AS_MainMenu);
}

// Monitoring sets and resection go through Run, which also reports the new state. Results, export
// and upload are made and opened directly: Run has no state for them, so the office isn't told.
void Application::OnMenuDialogEvent(int event, int item)
{
    API::Log(LOG, 3, "AP.OnMenuDialogEvent(%d,%d)", event, item);
    if (event != EntryMenuDlg::EV_Confirmed) {
        return;
    }
    if (item == EntryMenuDlg::MI_MeasureSet) {
        Run(CTL_MonitoringSets);
    } else if (item == EntryMenuDlg::MI_Resection) {
        Run(CTL_ResectionSets);
    } else if (item == EntryMenuDlg::MI_Results) {
        auto results = std::make_unique<ResultsController>();
        results->SetLastSelectedSet(m_spMonitoringSet != nullptr ? m_spMonitoringSet->GetName() : StringC());
        AddController(CTL_Results, std::move(results));
        OpenScreen(CTL_Results);
    } else if (item == EntryMenuDlg::MI_Export) {
        AddController(CTL_Export, std::make_unique<ExportController>());
        OpenScreen(CTL_Export);
    } else if (item == EntryMenuDlg::MI_Upload) {
        AddController(CTL_Upload, std::make_unique<UploadController>(m_pUpload->GetUploader()));
        OpenScreen(CTL_Upload);
    }
}

bool Application::MakeSets()
{
    auto sets = std::make_unique<MonitorigSetTableController>();
    sets->SetModel(new MonitoringModel);
    // When a monitoring run has ended, the list of sets opens again, with the set just used as the
    // one to select.
    if (m_spMonitoringSet != nullptr) {
        sets->m_sSetToSelect = m_spMonitoringSet->GetName();
    }
    return VERIFY(AddController(CTL_MonitoringSets, std::move(sets)));
}

// The old survey has to go first: Run reuses a controller that exists, and would go on with the
// former set in spite of the new choice.
void Application::TakeChosenSet()
{
    EndSurvey();  // one that waits for the end of a station setup has another set
    const auto& model = static_cast<MonitoringModel&>(*GetController(CTL_MonitoringSets)->GetModel());
    m_spMonitoringSet = std::dynamic_pointer_cast<MonitoringSet>(model.GetSet());
}

/// The one of an interrupted session.
bool Application::LoadSet()
{
    // The name comes from the stored session. If loading fails, or the result isn't a
    // MonitoringSet, the member ends up null and MakeSurvey shows a message instead of a screen.
    MonitoringModel model;
    const int result = model.Load(SessionGuard::Instance()->GetActiveSet(), model.GetAppId());
    m_spMonitoringSet =
        result == MonitoringModel::E_OK ? std::dynamic_pointer_cast<MonitoringSet>(model.GetSet()) : nullptr;
    return m_spMonitoringSet != nullptr;
}

// Everything that can be missing is checked before a model or controller is made. The set is null
// when none has been chosen since the start, as after a power cut; then the stored session has to
// supply it.
bool Application::MakeSurvey()
{
    if (m_spMonitoringSet == nullptr && !LoadSet()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_FWT_NO_SET));
        return false;
    }
    if (m_spMonitoringSet->GetCollection()->Count() == 0) {
        GUI::ShowInfoText(StringC(AT_AppId, M_FWT_SET_WITH_NO_POINTS));
        return false;
    }
    // Without the office, the job alone has the measurements.
    AppConfigModel config;
    config.Load();
    const bool isRemote = config.GetRemoteControl();
    // With remote control off, points are stored whatever the defaults say, and backup is off.
    // With it on, both follow the monitoring defaults: StoreMeasPoint false means that the job
    // gets no points.
    m_spMonitoringSet->SetStoreMeasPoint(!isRemote || config.GetMonitoringDefaults().StoreMeasPoint);
    m_spMonitoringSet->SetBackupOn(isRemote && config.GetMonitoringDefaults().BackupOn);
    m_pCom->GetState().m_spMonitoringSet = m_spMonitoringSet;

    auto* const model = new MeasModel;
    model->SetPositionSet(m_spMonitoringSet);
    model->SetTitleBase(GUI::FormatText(AT_AppId, T_FWT_MEAS_SET_FORMAT, m_spMonitoringSet->GetName()));
    model->SetOption(MeasModel::O_KeyStop);
    model->SetOption(MeasModel::O_KeyPause);
    model->SetOption(MeasModel::O_KeySkip);
    auto added = std::make_unique<MonitoringMeasController>();
    MonitoringMeasController* const survey = added.get();
    survey->SetComAdapter(*m_pCom);
    survey->SetRebootTimer(&m_rebootTimer);
    survey->SetSetupTimer(&m_resectionTimer);
    survey->SetModel(model);
    // Attached before the survey is added and initialised, so that its first events already
    // arrive.
    m_monitoringObserver.Attach(survey->GetSubject());
    if (!VERIFY(AddController(CTL_MonitoringMeas, std::move(added)))) {
        return false;
    }
    survey->Init();  // its own pages come first
    return VERIFY(survey->AddPage(new MovedPointsPage(m_spMonitoringSet, survey->GetSubject()),
                                  StringC(AT_AppId, TT_FWT_POINTS)));
}

bool Application::MakeScreen(int controllerId)
{
    switch (controllerId) {
        case CTL_Remote:
            // The office begins with a clean slate: no local setup timer, no waiting setup and no
            // set left over from work at the station.
            StopResectionTimer();
            m_pCom->GetState().m_spMonitoringSet = nullptr;
            m_pCom->GetState().m_spResectionSet = nullptr;
            return VERIFY(AddController(CTL_Remote, std::make_unique<RemoteController>(*m_pCom)));
        case CTL_MonitoringSets:
            return MakeSets();
        case CTL_MonitoringMeas:
            return MakeSurvey();
        case CTL_ResectionSets: {
            auto editor = std::make_unique<ResectionSetEditorTabbedController>();
            return VERIFY(editor->SetModel(new ResectionModel)) &&
                   VERIFY(AddController(CTL_ResectionSets, std::move(editor)));
        }
        case CTL_ResectionMeas:
            return MakeResectionSurvey();
        default:
            // A string literal is never null, so the negation is false: an unknown id fails the
            // check and Run returns without opening anything.
            return VERIFY(!"screen");
    }
}

// An existing controller is used again as it is. That is how monitoring resumes after a station
// setup: its survey was kept and is merely reopened. When a screen can't be made, Run returns
// before any state is reported, so the office isn't told of a screen that never came.
void Application::Run(int controllerId, Message* request)
{
    API::Log(LOG, 3, "AP.Run(%d)", controllerId);
    const GUI::BusyIndicatorC busy;
    if (GetController(controllerId) == nullptr && !MakeScreen(controllerId)) {
        return;
    }
    if (controllerId == CTL_MonitoringMeas) {
        // LoadSet reads this name when the session has to be continued after an interruption.
        SessionGuard::Instance()->SetActiveSet(m_spMonitoringSet->GetName());
    }
    constexpr std::pair<int, int> states[] = {
        {CTL_Remote, AS_Remote},
        {CTL_MonitoringSets, AS_MonitoringSets},
        {CTL_MonitoringMeas, AS_MonitoringSurvey},
        {CTL_ResectionSets, AS_ResectionSets},
        {CTL_ResectionMeas, AS_ResectionSurvey},
    };
    // Looks up the state by the first member of the pair: CTL_ResectionMeas gives
    // AS_ResectionSurvey. The five ids that MakeScreen can build have their row in the table; a
    // new screen needs one too, because the result is dereferenced directly.
    ReportAppState(std::ranges::find(states, controllerId, &std::pair<int, int>::first)->second, request);
    OpenScreen(controllerId);
}

// The order of the checks matters. Quitting comes before everything else, a pause for a station
// setup before the handling of a stop, and a takeover by the office before the choice of the next
// local screen.
void Application::OnActiveControllerClosed(int id, int exitCode)
{
    API::Log(LOG, 3, "AP.OnActiveControllerClosed(%d,%d)", id, exitCode);
    if (exitCode == EC_KEY_QUIT) {
        VERIFY(Close(EC_KEY_QUIT));
        return;
    }
    // The early return leaves the survey in place, with its observer attached and m_bMonitoring
    // still true. Falling through would stop the timers and remove the controller that is to go on
    // later.
    if (id == CTL_MonitoringMeas && exitCode == MonitoringMeasController::EC_AUTORESECTION_TIME_REACHED) {
        Run(CTL_ResectionMeas);
        return;  // monitoring goes on after it
    }
    if (id == CTL_MonitoringMeas) {
        // The stop is passed on by hand before detaching, so that watchdog and reboot timer end
        // even if the survey itself has not announced it.
        OnMonitoringEvent(MeasController::NT_State, MeasController::S_Stopped);
        m_monitoringObserver.Detach();
    }
    // ChangeAppState only asked the screen to close; the takeover is completed here. A survey that
    // was waiting behind a station setup is ended too, as the office starts its own.
    if (std::exchange(m_bRemoteTakeoverPending, false)) {
        EndSurvey();
        Run(CTL_Remote);
        RemoveController(id);
        return;
    }
    if (id == CTL_Settings) {
        OnSettingsClosed(exitCode);
    } else if (id == CTL_Remote) {
        // Requests to change the state come to this class again, now that the remote screen is
        // gone.
        m_pCom->GetState().m_pChanger = this;
        VERIFY(SetActiveDialog(DLG_Menu, IsActive()));
        ReportAppState(AS_Undefined);
    } else if (id == CTL_MonitoringMeas) {
        Run(CTL_MonitoringSets);
    } else if (id == CTL_MonitoringSets && exitCode == EC_KEY_CONT) {
        TakeChosenSet();
        Run(CTL_MonitoringMeas);
    } else if (id == CTL_MonitoringSets) {
        ShowMenu();
    } else if (id == CTL_ResectionSets) {
        OnResectionSetsClosed(exitCode);
    } else if (id == CTL_ResectionMeas) {
        OnResectionSurveyClosed(exitCode);
    } else if (id == CTL_Upload) {
        m_pUpload->InitCloudUploader();
    }
    // Takes up a setup that fell due behind some other screen. If the timer fires during an
    // export, only the flag is set; when the export closes and no controller is active, ShowMenu
    // starts the setup.
    if (m_bResectionPending && GetActiveController() == nullptr) {
        ShowMenu();  // which begins with it
    }
    SetupFunctionKeys();
    // Removed last, because TakeChosenSet and TakeResectionSet still read the model of the closed
    // screen.
    RemoveController(id);
}

// While monitoring.

void Application::OnMonitoringEvent(int event, int state)
{
    API::Log(LOG, 3, "AP.OnMonitoringEvent(%d,%d)", event, state);
    if (event == MeasController::NT_State) {
        OnMonitoringState(state);
    } else if (event == MeasController::NT_SetCompleted) {
        OnSetCompleted();
    } else {
        // Every event other than a state change or a completed set counts as a sign of life.
        m_watchDog.Pet();
    }
}

void Application::OnMonitoringState(int state)
{
    constexpr unsigned secondsAnHour = 3600;
    if (state == MeasController::S_Stopped) {
        API::Log(LOG, 4, ">>>> STOP set measurement");
        m_watchDog.Stop();
        m_rebootTimer.Stop();
        m_bRebootPending = false;
        m_bMonitoring = false;
    } else if (state == MeasController::S_Measuring) {
        API::Log(LOG, 4, ">>>> START set measurement");
        // The watchdog gets one and a half times the sleep time: 600 seconds give 900. Multiplying
        // first keeps the half; 3 / 2 alone would be 1 in whole numbers.
        m_watchDog.Start(static_cast<unsigned>(m_spMonitoringSet->GetSleepSeconds()) * 3 / 2);
        // The exchange stands first so that the flag is set in every case. Only the first round
        // after a stop can arm the setup timer, and a timer that is already running, such as a
        // restored one, keeps its rhythm.
        if (!std::exchange(m_bMonitoring, true) && !m_resectionTimer.IsActive() && LoadResectionSet()) {
            ArmResectionTimer();
        }
        // Started only when it isn't running; a restart in every round would put the reboot off
        // again and again. A setting of 24 hours gives 86400 seconds, and zero means no reboot.
        if (!m_rebootTimer.IsActive()) {
            AppConfigModel config;
            config.Load();
            if (config.GetRebootEveryHours() > 0) {
                m_rebootTimer.StartLoop(static_cast<unsigned>(config.GetRebootEveryHours()) * secondsAnHour);
            }
        }
    } else {
        API::Log(LOG, 4, ">>>> PAUSE set measurement");
        m_watchDog.Pet();
    }
}

// Between two rounds the watchdog rests; the next S_Measuring starts it again.
void Application::OnSetCompleted()
{
    m_watchDog.Stop();
    int battery = 0;
    if (TPI::Sensor()->GetBatteryCapacity(battery) == CPI::RC_OK) {
        API::Log(LOG, 4, "Battery capacity: %d", battery);
    }
    // The survey's own timer is held while the work between two rounds is done, and released at
    // the end.
    GetSurvey()->SetTimerInactive(true);
    m_pUpload->SendCycle(m_spMonitoringSet);
    // One thing per pause, the reboot first. A setup that waits at the same time keeps its flag
    // for a later round, and the silent upload, which is told when the next round begins, runs
    // only if neither is due.
    if (std::exchange(m_bRebootPending, false)) {
        RunAutoReboot();
    } else if (m_bResectionPending) {
        RunPlacewise();
    } else {
        m_pUpload->RunUploadSilent(GetSurvey()->GetNextTime());
    }
    if (GetSurvey() != nullptr) {  // it may have been closed under a message
        GetSurvey()->SetTimerInactive(false);
    }
}

/// Nothing is being measured, and nobody fills in a screen.
bool Application::IsFree() const
{
    // The upload asks this through the callback given in the constructor. When the office has the
    // station, the screen inside the remote controller counts. Free means the bare menu, or a
    // survey between two rounds with its level closed; an open export screen, for example, is not
    // free.
    const GUI::ControllerC* active = GetActiveController();
    if (active != nullptr && active == GetRemote()) {
        active = GetRemote()->GetActiveController();
    }
    return active == nullptr || (active == GetSurvey() && GetSurvey()->GetState() != MeasController::S_Measuring &&
                                 !GetSurvey()->IsLevelOpen());
}

void Application::OnTimerAutoReboot()
{
    API::Log(LOG, 4, "AP.OnTimerAutoReboot...");
    constexpr unsigned number = 8005;
    if (!VERIFY(GetSurvey() != nullptr)) {
        return;
    }
    const bool isBusy =
        GetSurvey()->GetState() == MeasController::S_Measuring || GetController(CTL_ResectionMeas) != nullptr;
    m_bRebootPending = true;  // a station setup that falls due meanwhile waits
    // Yes calls this reboot off. No, or no answer within ten seconds, leaves the flag set, and
    // OnSetCompleted reboots at the end of the round.
    if (isBusy) {
        const int answer = GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_REBOOT_WHEN),
                                               MessageT::MBR_Yes | MessageT::MBR_No, SECONDS_TO_READ);
        API::Log(LOG, 3, "MesageClosed when measuring with %d", answer);
        if (answer == MessageT::MBR_Yes) {
            m_bRebootPending = false;
        }
        if (GetSurvey() != nullptr) {
            GetSurvey()->RefreshInfo();
        }
        return;
    }
    constexpr int countdown = 30;
    // No new round may begin during the countdown.
    GetSurvey()->SetTimerInactive(true);
    const int answer =
        GUI::ShowMessageBox(MessageT::MT_Question, number, GUI::FormatText(AT_AppId, M_FWT_REBOOT_IN, countdown),
                            MessageT::MBR_Cancel, countdown);
    API::Log(LOG, 3, "MesageClosed with %d", answer);
    m_bRebootPending = false;
    // Only a countdown that runs out leads to the reboot. Cancel skips this one, and the loop
    // timer brings the next.
    if (answer == MessageT::MBR_TimeOut) {
        RunAutoReboot();
    }
    if (GetSurvey() != nullptr) {  // it may have been closed under the message
        GetSurvey()->RefreshInfo();
        GetSurvey()->SetTimerInactive(false);
    }
}

void Application::RunAutoReboot()
{
    API::Log(LOG, 4, "AP.RunAutoReboot...");
    const bool hasUnstored =
        (GetSurvey() != nullptr && GetSurvey()->HasUnstoredPoints()) || !EndedRuns::Get().IsEmpty();
    // A restart now could lose points, ended runs or cycles that are not yet written, or the
    // session needed to go on. No flag is set again, so the next attempt comes with the next turn
    // of the reboot timer.
    if (hasUnstored || m_pUpload->HasUnwrittenCycles() || !SessionGuard::Instance()->IsKept()) {
        return;  // the next one is not far
    }
    constexpr int systemDevice = 0;
    constexpr int internalDevice = 1;
    GUI::ShowInfoText("Reset");
    ABL::JobManagementControllerC::PrepareDeviceForReset(systemDevice);
    ABL::JobManagementControllerC::PrepareDeviceForReset(internalDevice);
}

}  // namespace FWT
