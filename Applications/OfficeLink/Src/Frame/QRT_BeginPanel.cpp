/*
 * Lets the user choose the working job and brings the office program to the point where its
 * project is open, then closes with EC_KEY_CONT. F1 activates the job, reaches or starts the
 * office program and opens the project, each step only after the one before has worked. The
 * controller also listens to the command and instrument channels, even while a survey screen is
 * open. It switches the sensor when asked and refuses requests that no suitable screen takes.
 */
#include "QRT_BeginPanel.h"

#include "ABL_CommandRegistry.h"
#include "ABL_DatabaseListIterator.h"
#include "ABL_JobComboBox.h"
#include "ABL_RunningApplications.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CPI_Record.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TextCtrl.h"
#include "OS_System.h"
#include "QRT_Communicator.h"
#include "QRT_CreateJob.h"
#include "QRT_DriverGps.h"
#include "QRT_DriverOpt.h"
#include "QRT_Model.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"

namespace QRT {
namespace {

using ABL::AppSystemInfoC;

constexpr int DLG_Begin = 1;
// Serves both as the command that F4 executes and as the event after which the panel selects the
// job in use again.
constexpr int JOB_DATA = 14003;
constexpr int PANEL_ARCHIVE = 2;
// Goes into loading and storing alike; the two have to agree on it.
constexpr unsigned VERSION = 1;

void ShowError(unsigned number, int token)
{
    GUI::Tell(number, StringC(APP_ID, token), GUI::MessageDialogC::MT_Error);
}

// Undoes the narrowing in GetJobInUse, where the device is put into an unsigned short for the
// stored record.
AppSystemInfoC::eDevicesT GetDevice(const PanelSettingsT& job)
{
    return static_cast<AppSystemInfoC::eDevicesT>(job.m_uDevice);
}

PanelSettingsT GetJobInUse()
{
    AppSystemInfoC& jobs = *AppSystemInfoC::Instance();
    return {static_cast<unsigned short>(jobs.GetJobDevice(AppSystemInfoC::JM_MeasJob)),
            jobs.GetJobName(AppSystemInfoC::JM_MeasJob)};
}

}  // namespace

BeginPanelDialogC::BeginPanelDialogC(const StringC& jobName, AppSystemInfoC::eDevicesT device)
    : m_pJobs(new ABL::JobComboBoxC(ODM::DbJobC::SK_Survey, false)), m_jobObserver([this](int event, int) {
          if (event == GUI::EV_Chosen) {
              Activate();
          }
      })
{
    SetTitle(StringC(APP_ID, T_QRT_BEGIN_PANEL));
    auto* const line = new GUI::ComboLineCtrlC(CT_Job, StringC(APP_ID, P_QRT_SOLVANE_JOB_NAME), GUI::IC_ComboBoxDyn);
    line->SetInputCtrl(m_pJobs, GUI::IC_ComboBoxDyn);
    VERIFY(AddCtrl(line, CT_Job));
    // While other applications use the job, the line takes no focus and the choice stays as it is.
    if (ABL::RunningApplicationsC::Get().GetJobUserCount() > 0) {
        line->SetCtrlState(GUI::CS_FocusUnable);
    }
    SelectJob(jobName, device);
    // Attached after the first selection, so that only a later choice of the user activates a job.
    m_jobObserver.Attach(line->GetSubject());
    AddCtrl(new GUI::TextCtrlC(StringC(APP_ID, L_QRT_BEGIN_PANEL_INFO)), 1);
}

// Tries the wanted job and falls back to the first one in the list, for instance when the stored
// job has been deleted. With no job at all nothing is selected, and Activate then returns false.
void BeginPanelDialogC::SelectJob(const StringC& name, AppSystemInfoC::eDevicesT device)
{
    if (auto* const jobs = dynamic_cast<ABL::DatabaseListIteratorC*>(m_pJobs->GetListIterator())) {
        jobs->SetDevices(JOB_DEVICES);
    }
    if (!m_pJobs->Select(name, device)) {
        ABL::DatabaseListIteratorC jobs(JOB_DEVICES, ODM::DbJobC::SK_Survey);
        if (!jobs.IsEmpty()) {
            m_pJobs->Select(jobs.GetElementStr(), jobs.GetDevice());
        }
    }
}

bool BeginPanelDialogC::Activate()
{
    return m_pJobs->GetSelectedDbInfo() != nullptr &&
           ABL::JobComboBoxC::ActivateJob(m_pJobs->GetSelectedDbInfo(), m_pJobs->GetSelectedDevice(),
                                          AppSystemInfoC::JM_MeasJob);
}

// Run again on F1 although a choice activates at once, because a job that was merely preselected
// has not been activated by this panel.
bool BeginPanelDialogC::ActivateSelectedJob()
{
    if (Activate()) {
        return true;
    }
    // Tells the two failures apart: a job held by other applications, or one that cannot be used.
    if (ABL::RunningApplicationsC::Get().GetJobUserCount() > 0) {
        GUI::Tell(8002, L"Working job can not be opened due to other running applications",
                  GUI::MessageDialogC::MT_Error);
    } else {
        ShowError(8003, M_QRT_WORKING_JOB_NOT_VALID);
    }
    return false;
}

// The observers are attached here, before OnInitController creates the panel, so an event may find
// no panel yet.
BeginPanelControllerC::BeginPanelControllerC(QuarrantModelC& model) : m_model(model)
{
    SetApplicationId(APP_ID);
    CommunicatorC& office = model.GetCommunicator();
    m_hostObserver.Attach(ABL::CommandRegistryC::Instance()->GetSubject());
    m_commandObserver.Attach(office.GetDriverTas().GetSubject());
    m_instrumentObserver.Attach(office.GetDriverOpt().GetSubject());
    m_instrumentObserver.Attach(office.GetDriverGps().GetSubject());
    m_connectionObserver.Attach(office.GetDriverTas().GetConnectionSubject());
}

// The cast relies on OnInitController adding a BeginPanelDialogC under this number. Null until
// then.
BeginPanelDialogC* BeginPanelControllerC::GetPanel() const
{
    return static_cast<BeginPanelDialogC*>(GetDialog(DLG_Begin));
}

void BeginPanelControllerC::OnInitController()
{
    m_job = GetJobInUse();
    // The job in use goes first; the one stored at the last F1 is loaded only when there is none.
    if (m_job.m_strJobName.IsEmpty()) {
        CPI::LoadRecord(APP_ID, PANEL_ARCHIVE, VERSION, m_job);
    }
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F3, L"*.QRD");
    SetKey(F4, L"*.XML");
    SetKey(F6, StringC(APP_ID, K_QRT_QUARR));
    VERIFY(AddDialog(DLG_Begin, new BeginPanelDialogC(m_job.m_strJobName, GetDevice(m_job)), true));
    ControllerC::OnInitController();
}

void BeginPanelControllerC::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    ShowConnection();
}

// The key leads to the office program, so it works only while that is connected.
void BeginPanelControllerC::ShowConnection()
{
    EnableKey(F6, m_model.GetCommunicator().GetDriverTas().IsConnected());
    RefreshKeys();
}

// Keys.

/// Starts it when it does not run.
bool BeginPanelControllerC::ReachOfficeProgram(DriverTasC::PatienceC& patience)
{
    constexpr int greeting = 2000;  // milliseconds
    constexpr int start = 30000, step = 500;
    DriverTasC& office = m_model.GetCommunicator().GetDriverTas();
    if (office.ConnectToServer()) {
        // A program that is already running has to answer within two seconds; the long wait is
        // only for one that is starting.
        return office.WaitForGreeting(greeting);
    }
    StringC path;
    UtilsC::GetOfficeProgramPath(path);
    if (!OS::StartProgram(path, {L"-tasprojektverwaltung"})) {
        return false;
    }
    // At most 60 rounds of 500 ms. The greeting gets what is left of the 30 seconds: a connection
    // after ten rounds has used 5000 and leaves 25000. Time spent in the attempts themselves is
    // not counted.
    for (int waited = 0; waited < start && !patience.IsGivenUp(); waited += step) {
        if (office.ConnectToServer()) {
            return office.WaitForGreeting(start - waited);
        }
        office.Pause(step);
    }
    return false;
}

void BeginPanelControllerC::OnF1Pressed()
{
    // A set-up of the office program opens the project as well, maybe while the user is asked about it.
    if (GUI::BusyIndicatorC::IsBusy() || m_model.GetCommunicator().GetDriverTas().IsBeingReached() ||
        !GetPanel()->ActivateSelectedJob()) {
        return;
    }
    // Read back after the activation, so that the stored record and the project get the job really
    // in use.
    m_job = GetJobInUse();
    // A failure costs only the preselection next time, so the work goes on.
    if (!CPI::StoreRecord(APP_ID, PANEL_ARCHIVE, VERSION, m_job)) {
        API::Log("QRT_Quarrant", 6, "The choice of the job is not stored");
    }
    if (ReachProject()) {
        Close(EC_KEY_CONT);
    }
}

/// True when it is open; else the user was told why, unless he has given up himself.
bool BeginPanelControllerC::ReachProject()
{
    DriverTasC& office = m_model.GetCommunicator().GetDriverTas();
    // Lives until the return, so the user can give up during any of the steps below.
    DriverTasC::PatienceC patience(office);
    const bool isReached = ReachOfficeProgram(patience);
    // Comes before every message: a wait that the user ended himself needs no error.
    if (patience.IsGivenUp()) {
        return false;
    }
    // A connection alone is not enough, as a program that hangs keeps it; so it is asked for an
    // answer too.
    if (!isReached || !office.IsAnswering()) {
        ShowError(8002, M_QRT_QUARR_FELD_SERVER_INACTIVE);
    } else if (office.IsProjectOpen()) {
        // Nothing is closed or opened again, and the model keeps its state.
        return true;
    } else if (office.IsQuarrBusy()) {
        ShowError(8002, M_QRT_QUARR_BUSY);
        // Brought up after the message, so that the user can finish there what keeps it busy.
        office.MaximizeQuarrant();
    } else {
        return OpenProject(patience);
    }
    return false;
}

bool BeginPanelControllerC::OpenProject(DriverTasC::PatienceC& patience)
{
    DriverTasC& office = m_model.GetCommunicator().GetDriverTas();
    GUI::BusyIndicatorC busy;
    // A project still open there makes room first.
    office.CloseProject();
    office.MinimizeQuarrant();
    const DriverTasC::OpenResultT result = office.OpenProject(&busy);
    // Hidden before any message, which would otherwise compete with the indicator.
    busy.Hide();
    if (result == DriverTasC::OR_Opened) {
        // Only a project that was really opened changes the model. It gets the job it belongs to,
        // and reflector, picture request, wanted positions and distance of the former one are
        // dropped.
        m_model.m_project.m_strJobName = m_job.m_strJobName;
        m_model.m_project.m_device = GetDevice(m_job);
        m_model.m_bOfficeReflector = false;
        m_model.m_iPictureRequest = 0;
        m_model.m_bPositionsWanted = false;
        m_model.DropDistance();
        return true;
    }
    office.MinimizeQuarrant();
    // Silent once the user has given up, even though the opening then ends unconfirmed.
    if (result == DriverTasC::OR_NotConfirmed && !patience.IsGivenUp()) {
        ShowError(8004, M_QRT_UNABLE_OPEN_QUARR_JOB);
    }
    return false;
}

void BeginPanelControllerC::OnF3Pressed()
{
    Open(CTL_CreateJob, std::make_unique<CreateJobControllerC>());
}

void BeginPanelControllerC::OnF4Pressed()
{
    ABL::CommandRegistryC::Instance()->Execute(JOB_DATA);
}

void BeginPanelControllerC::OnF6Pressed()
{
    UtilsC::ActivateQuarrantApp(m_model);
}

void BeginPanelControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_CreateJob && exitCode == EC_KEY_CONT) {
        // Read before the base class handles the closing, while the controller can still be
        // fetched by its number.
        const CreateJobModelC& created = static_cast<CreateJobControllerC*>(GetController(id))->GetCreateJobModel();
        GetPanel()->SelectJob(created.GetJobName(), created.GetJobDevice());
    }
    ControllerC::OnActiveControllerClosed(id, exitCode);
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
    }
}

// Events.

void BeginPanelControllerC::OnHostEvent(int id)
{
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // The panel may not exist yet, since the observer is attached in the constructor.
    if (id == JOB_DATA && GetPanel() != nullptr) {
        GetPanel()->SelectJob(jobs->GetJobName(AppSystemInfoC::JM_MeasJob),
                              jobs->GetJobDevice(AppSystemInfoC::JM_MeasJob));
    }
}

void BeginPanelControllerC::OnCommandChannelEvent(int event, int data)
{
    using ABL::SystemStateC;
    if (event == DriverTasC::TE_Linked) {
        UtilsC::ShowFieldApplication(m_model);
    } else if (event == DriverTasC::TE_SetupOutsideSurvey) {
        SwitchSensor(SystemStateC::SK_Gnss, SystemStateC::SK_Opt);
    } else if (event == DriverTasC::TE_GnssWanted) {
        SwitchSensor(SystemStateC::SK_Opt, SystemStateC::SK_Gnss);
    } else if (event == DriverTasC::TE_StoreRequested) {
        // The data is the place in the model's list of requests. A survey screen listening for the
        // same sensor takes the request itself; with another one listening, or none, it is refused
        // here.
        const StoreRequestC& request = m_model.m_requests[static_cast<std::size_t>(data)];
        if (request.m_iSensorKind != m_model.m_iListeningSensor) {
            RefuseStore(request);
        }
    }
}

/// The total station keeps its distance for the next try. What the receiver has measured went with its screen.
void BeginPanelControllerC::RefuseStore(const StoreRequestC& request)
{
    GUI::ShowInfoText(request.m_iSensorKind == ABL::SystemStateC::SK_Opt
                          ? GUI::FormatText(APP_ID, I_QRT_STATION_NOT_IN_USE, request.m_strPointId)
                          : StringC(0, HT_NoMeasurement));
    UtilsC::ShowFieldApplication(m_model);
}

// Changes the sensor only when the unwanted one is active: a wish for the receiver turns SK_Opt
// into SK_Gnss and leaves SK_Gnss alone. If this panel is in front it goes on as if F1 had been
// pressed.
void BeginPanelControllerC::SwitchSensor(int from, int to)
{
    if (ABL_SystemState()->IsSensorActive(from)) {
        ABL_SystemState()->SetSensorKind(to);
    }
    if (IsActive()) {
        OnF1Pressed();
    }
}

/// Also while a survey screen is open. What neither of the two does is refused, or the office program waits for ever.
void BeginPanelControllerC::OnInstrumentChannelEvent(int event)
{
    // Tested first, as it asks for no measurement and so needs no refusal.
    if (event == DriverCommonC::EVENT_BRING_TO_FRONT) {
        UtilsC::ShowFieldApplication(m_model);
    } else if (event == DriverGpsC::GE_Start && m_model.m_iListeningSensor != ABL::SystemStateC::SK_Gnss) {
        GUI::ShowInfoText(StringC(APP_ID, I_QRT_RECEIVER_NOT_IN_USE));  // its channel has no word for a failure
        UtilsC::ShowFieldApplication(m_model);
    } else if (m_model.m_iListeningSensor != ABL::SystemStateC::SK_Opt) {
        m_model.GetCommunicator().GetDriverOpt().Refuse(event);
    }
}

}  // namespace QRT
