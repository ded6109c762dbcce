#include "ABL_AppSystemInfo.h"
#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_File.h"
#include "CPI_Sensor.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbError.h"
#include "OS_EventLoop.h"
#include "SIM_World.h"
#include "VLR_Applications.h"
#include "VLR_HomeApp.h"
#include "VLR_Options.h"
#include "VLR_Pages.h"
#include "VLR_SampleJob.h"
#include "VLR_SampleScans.h"
#include "VLR_Server.h"

#include <csignal>
#include <fstream>
#include <iostream>
#include <sstream>

#include <sys/signalfd.h>
#include <unistd.h>

namespace {

/// Ends the program in order when the terminal or the system asks for it.
void WatchSignals()
{
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    sigprocmask(SIG_BLOCK, &signals, nullptr);
    const int descriptor = signalfd(-1, &signals, SFD_CLOEXEC | SFD_NONBLOCK);
    OS::EventLoopC::Get().Watch(descriptor, [descriptor] {
        signalfd_siginfo ignored;
        if (read(descriptor, &ignored, sizeof ignored) > 0) {
            ABL_SystemState()->SetInterrupted();
            OS::EventLoopC::Get().Quit();
        }
    });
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

/// The job asked for, else the one in use last, else the sample job.
bool OpenJob(const std::string& name, std::string& error)
{
    using ABL::AppSystemInfoC;
    constexpr auto device = static_cast<AppSystemInfoC::eDevicesT>(1);

    StringC folder;
    CPI::Sensor()->GetPath(device, CPI::SensorC::ftAddJobs, folder);
    VLR::MakeSampleJob(folder.ToUtf8());

    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    if (name.empty() && jobs->GetJobDatabase(AppSystemInfoC::JM_MeasJob) != nullptr) {
        return true;
    }
    const std::string wanted = name.empty() ? VLR::SAMPLE_JOB : name;
    const ODM::DbDatabaseInfoC info{StringC(wanted)};
    if (!jobs->ActivateJob(&info, device, AppSystemInfoC::JM_MeasJob)) {
        error = "The job \"" + wanted + "\" cannot be opened.";
        return false;
    }
    if (wanted == VLR::SAMPLE_JOB) {
        const ODM::DbDatabaseInfoC road{StringC(VLR::ROAD_JOB)};
        const ODM::DbDatabaseInfoC tunnel{StringC(VLR::TUNNEL_JOB)};
        jobs->ActivateJob(&road, device, AppSystemInfoC::JM_RoadJob);
        jobs->ActivateJob(&tunnel, device, AppSystemInfoC::JM_TunnelJob);
    }
    return true;
}

int Run(const VLR::OptionsT& options, std::string& error)
{
    const VLR::ApplicationsC applications(VLR::GetApplicationsFolder());
    const VLR::InstalledT* application = nullptr;
    if (!options.m_strApplication.empty()) {
        application = applications.Find(options.m_strApplication);
        if (application == nullptr) {
            error = "There is no application \"" + options.m_strApplication + "\". Installed:";
            for (const VLR::InstalledT& installed : applications.GetAll()) {
                error += " " + installed.m_strName;
            }
            return 1;
        }
    }
    CPI::Sensor()->SetRoot(StringC(std::filesystem::absolute(options.m_data).string()));

    const std::filesystem::path resources = API::GetResourceFolder() / "resources";
    const auto instruments =
        options.m_instruments.empty() ? resources / "program/sample-instruments.json" : options.m_instruments;
    if (options.m_instruments.empty()) {
        std::vector<SIM::ScanPointT> front;
        for (const SIO::SdbPointC& point : VLR::MakeFrontScan()) {
            front.push_back(
                {point.x, point.y, point.z, point.intensity, point.colour[0], point.colour[1], point.colour[2]});
        }
        SIM::WorldC::Get().SetScan(front);
    }
    if (!PrepareInstruments(instruments, error) || !OpenJob(options.m_strJob, error)) {
        return 1;
    }

    VLR::ServerC server(resources, VLR::Answer);
    const int port = server.Start(options.m_iPort);
    if (port == 0) {
        error = "Port " + std::to_string(options.m_iPort) + " is in use. Choose another one with --port.";
        return 1;
    }
    WatchSignals();
    ABL::RunApplication(new VLR::HomeAppC(applications), nullptr, 0, 0, 0);
    if (application != nullptr && !VLR::ApplicationsC::Start(*application, error)) {
        return 1;
    }
    std::cout << "Open http://127.0.0.1:" << port << "/ in a browser. Ctrl+C ends the program." << std::endl;
    OS::EventLoopC::Get().Run();
    return 0;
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
    int result = 1;
    if (options) {
        try {
            result = Run(*options, error);
        } catch (const std::exception& exception) {
            error = exception.what();
        }
    }
    if (!error.empty()) {
        std::cerr << error << "\n";
    }
    // Screens, jobs and registries of the plug-ins are not taken apart: everything that counts is on disk already.
    std::cout.flush();
    std::_Exit(result);
}
