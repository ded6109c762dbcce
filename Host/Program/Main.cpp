#include "ABL_AppSystemInfo.h"
#include "ABL_ControlJobs.h"
#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_File.h"
#include "CPI_Borrowed.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "GUI_BusyIndicator.h"
#include "GUI_PlayRepeating.h"
#include "GUI_Screen.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbError.h"
#include "OS_EventLoop.h"
#include "OS_HttpClient.h"
#include "OS_System.h"
#include "SIM_World.h"
#include "VLR_Applications.h"
#include "VLR_HomeApp.h"
#include "VLR_Instruments.h"
#include "VLR_Options.h"
#include "VLR_Pages.h"
#include "VLR_Restart.h"
#include "VLR_SampleDesign.h"
#include "VLR_SampleJob.h"
#include "VLR_SampleScans.h"
#include "VLR_SampleTerrain.h"
#include "VLR_Server.h"
#include "VLR_Settings.h"
#include "VLR_UnitsScreen.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <fstream>
#include <iostream>
#include <sstream>

#include <unistd.h>

namespace {

/// Ends the program in order when the terminal or the system asks for it; at the second time at once.
void WatchSignals()
{
    // What the handler uses is there before it runs.
    ABL_SystemState();
    OS::EventLoopC::Get();
    struct sigaction action {};
    action.sa_flags = SA_RESTART | SA_RESETHAND;
    action.sa_handler = [](int) {
        ABL_SystemState()->SetInterrupted();
        OS::EventLoopC::Get().Quit();
    };
    sigaction(SIGINT, &action, nullptr);
    sigaction(SIGTERM, &action, nullptr);
}

bool PrepareInstruments(const std::filesystem::path& file, std::string& error)
{
    std::ifstream stream(file);
    std::stringstream calls;
    calls << stream.rdbuf();
    if (!stream) {
        error = "The instruments' file " + file.string() + " cannot be read.";
        return false;
    }
    if (!SIM::WorldC::Get().Run(calls.str(), error)) {
        error = file.string() + ": " + error;
        return false;
    }
    return true;
}

/// What programs were just writing when they were killed; see API::WriteWholeFile.
void RemoveUnfinishedFiles(const std::filesystem::path& data)
{
    std::error_code failure;
    for (std::filesystem::recursive_directory_iterator entry(data, failure), end; !failure && entry != end;
         entry.increment(failure)) {
        int writer = 0;
        if (std::sscanf(entry->path().filename().c_str(), ".new-%d-", &writer) == 1 && kill(writer, 0) != 0 &&
            errno == ESRCH) {
            std::error_code ignored;
            std::filesystem::remove(entry->path(), ignored);
        }
    }
}

/// The jobs folder; empty when nothing can be stored in it.
std::string GetJobsFolder()
{
    StringC folder;
    const bool isThere =
        CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, CPI::SensorC::ftAddJobs, folder) == CPI::RC_OK;
    return isThere && access(folder.ToUtf8().c_str(), W_OK) == 0 ? folder.ToUtf8() : std::string();
}

/// The job asked for, else the one in use last, at the first start the sample job. A job on a card that is out stays in
/// use, and one that was closed stays closed, so that nothing is measured into another one: the start screen tells.
bool OpenJob(const std::string& name, const std::string& jobsFolder, std::string& error)
{
    using ABL::AppSystemInfoC;
    constexpr auto device = AppSystemInfoC::eInternalMemory;

    std::string reason;
    try {
        VLR::MakeSampleJobs(jobsFolder);
    } catch (const std::exception& failure) {
        reason = std::string(" (") + failure.what() + ")";  // on a full card the surveyor's own job still opens
    }
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    constexpr int activeJobs = 1;  // the archive that AppSystemInfoC writes with the first choice
    if (!name.empty() || !CPI::SystemArchiveC(0, activeJobs).Load()) {
        const std::string wanted = name.empty() ? VLR::SAMPLE_JOB : name;
        const ODM::DbDatabaseInfoC info{StringC(wanted)};
        if (!jobs->ActivateJob(&info, device, AppSystemInfoC::JM_MeasJob)) {
            error = "The job \"" + wanted + "\" cannot be opened" + reason + ".";
            return false;
        }
    }
    const AppSystemInfoC::JobIdT measured = jobs->GetJobId(AppSystemInfoC::JM_MeasJob);
    if (measured.m_strName == StringC(VLR::SAMPLE_JOB)) {
        const auto isChosen = [&measured](AppSystemInfoC::JobModeT mode) {  // also when its card is out
            return !ABL::ControlJobsC::FindFor(measured, mode).m_strName.IsEmpty();
        };
        const bool isNew = !isChosen(AppSystemInfoC::JM_RoadJob);  // and its own control job, as all are
        for (const auto& [mode, design] : {std::pair(AppSystemInfoC::JM_DataJob, VLR::DESIGN_JOB),
                                           std::pair(AppSystemInfoC::JM_RoadJob, VLR::ROAD_JOB),
                                           std::pair(AppSystemInfoC::JM_TunnelJob, VLR::TUNNEL_JOB),
                                           std::pair(AppSystemInfoC::JM_DtmJob, VLR::TERRAIN_JOB)}) {
            const bool servesItself = isNew && jobs->GetJobName(mode) == StringC(VLR::SAMPLE_JOB);
            if (servesItself || !isChosen(mode)) {
                const ODM::DbDatabaseInfoC info{StringC(design)};
                jobs->ActivateJob(&info, device, mode);
            }
        }
    }
    return true;
}

/// Null with the list of applications in front; an unknown name is an error.
const VLR::InstalledT* FindApplication(const VLR::ApplicationsC& applications, const std::string& name,
                                       std::string& error)
{
    const VLR::InstalledT* const application = name.empty() ? nullptr : applications.Find(name);
    if (application == nullptr && !name.empty()) {
        error = "There is no application \"" + name + "\". Installed:";
        for (const VLR::InstalledT& installed : applications.GetAll()) {
            error += " " + installed.m_strName;
        }
    }
    return application;
}

/// The site stands as before a restart, else as the options or the sample have it.
bool SetUpInstruments(const VLR::OptionsT& options, const std::filesystem::path& resources, std::string& error)
{
    if (VLR::TakeUpSite(options.m_data)) {
        VLR::TakeUpSettings(VLR::SI_Kept);
        return true;
    }
    const bool isGiven = !options.m_instruments.empty();
    if (!isGiven) {
        std::vector<SIM::ScanPointT> front;
        for (const SIO::SdbPointC& point : VLR::MakeFrontScan()) {
            front.push_back(
                {point.x, point.y, point.z, point.intensity, point.colour[0], point.colour[1], point.colour[2]});
        }
        SIM::WorldC::Get().SetScan(front);
    }
    if (!PrepareInstruments(isGiven ? options.m_instruments : resources / "program/sample-instruments.json", error)) {
        return false;
    }
    VLR::TakeUpSettings(isGiven ? VLR::SI_Given : VLR::SI_Sample);
    return true;
}

/// The serial line, the cloud and the office program.
void ConnectOtherEnds(const VLR::OptionsT& options)
{
    try {
        VLR::Line() = std::make_unique<VLR::LineC>(options.m_bLine);
    } catch (const std::runtime_error&) {
        if (options.m_bLine) {
            throw;
        }
    }
    if (!options.m_strCloudServer.empty()) {
        OS::HttpClientC::ConnectTo(options.m_strCloudServer, options.m_iCloudPort, options.m_strCloudCertificate);
    }
    OS::SetProgramPath(VLR::OFFICE_PROGRAM,
                       StringC((VLR::GetApplicationsFolder().parent_path() / "bin/office").string()));
}

/// What the layers below leave to whoever has a screen.
void OfferScreen()
{
    VLR::LoadUnits();
    CPI::Sensor()->SetFileViewer(VLR::ShowFile);
    OS::SetSoundPlayer(GUI::ShowSound);
    OS::HttpClientC::SetWaiting([] {
        const GUI::BusyIndicatorC busy;
        GUI::ScreenC::Instance()->UpdateNow();
    });
}

/// Some cards can be read a few seconds after the start only, and at an unattended station nobody opens the application
/// then. Gives up once the user has opened another one.
void StartWithJob(const VLR::InstalledT& application, std::string& error)
{
    constexpr int pause = 1000;  // milliseconds
    if (ABL::GetMeasurementJob() != nullptr) {
        if (!VLR::ApplicationsC::Start(application, error)) {
            OS::EventLoopC::Get().Quit();
        }
    } else if (dynamic_cast<VLR::HomeAppC*>(GUI::ScreenC::Instance()->GetApplication()) != nullptr) {
        OS::EventLoopC::Get().StartTimer(pause, 0, [&application, &error] { StartWithJob(application, error); });
    }
}

/// In the loop, for its first screen may be a question.
void StartInLoop(const VLR::InstalledT& application, std::string& error)
{
    OS::EventLoopC::Get().Post([&application, &error] {
        if (ABL::GetMeasurementJob() == nullptr) {
            VLR::TellMissingJob();
        }
        StartWithJob(application, error);
    });
}

/// Until the user or the system ends the program; false when it cannot start.
bool Run(const VLR::OptionsT& options, std::string& error)
{
    WatchSignals();
    const VLR::ApplicationsC applications(VLR::GetApplicationsFolder());
    const VLR::InstalledT* const application = FindApplication(applications, options.m_strApplication, error);
    if (!error.empty()) {
        return false;
    }
    CPI::Sensor()->SetRoot(StringC(std::filesystem::absolute(options.m_data).string()));
    const std::string jobsFolder = GetJobsFolder();
    if (jobsFolder.empty()) {
        error = "Nothing can be stored in the folder " + options.m_data.string() + ". Choose another one with --data.";
        return false;
    }
    RemoveUnfinishedFiles(options.m_data);
    const std::filesystem::path resources = API::GetResourceFolder() / "resources";
    const ABL::ControlJobsC controlJobs;
    if (!SetUpInstruments(options, resources, error) || !OpenJob(options.m_strJob, jobsFolder, error)) {
        return false;
    }
    ConnectOtherEnds(options);
    OfferScreen();

    VLR::ServerC server(resources, VLR::Answer);
    const int port = server.Start(options.m_iPort);
    if (port == 0) {
        error = "Port " + std::to_string(options.m_iPort) + " is in use. Choose another one with --port.";
        return false;
    }
    CPI::BorrowedC::GiveBackAll();  // not before the port is ours: a program that runs on this folder still needs it
    VLR::WatchSettings();
    VLR::OfferRestart(options, port, applications);
    ABL::RunApplication(new VLR::HomeAppC(applications), nullptr, 0, 0, 0);
    if (application != nullptr) {
        StartInLoop(*application, error);
    }
    std::cout << "Open http://127.0.0.1:" << port << "/ in a browser. Ctrl+C ends the program." << std::endl;
    OS::EventLoopC::Get().Run();
    ODM::DbDatabaseC::WriteBackAll();
    VLR::KeepSettings();  // the last change may still be waiting for its turn
    return error.empty();
}

}  // namespace

int main(int argc, char** argv)
{
    std::string error;
    const auto options = VLR::ParseOptions(argc, argv, error);
    if (options && options->m_bHelp) {
        std::cout << VLR::HELP;
        return 0;
    }
    bool isDone = false;
    if (options) {
        try {
            isDone = Run(*options, error);
        } catch (const std::exception& exception) {
            error = exception.what();
        }
    }
    if (!error.empty()) {
        std::cerr << error << "\n";
    }
    // Screens, jobs and registries of the plug-ins are not taken apart: everything that counts is on disk already.
    std::cout.flush();
    std::fflush(nullptr);  // the log
    std::_Exit(isDone ? 0 : 1);
}
