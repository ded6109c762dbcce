#include "VLR_Restart.h"

#include "ABL_JobManagementController.h"
#include "API_File.h"
#include "GUI_Application.h"
#include "GUI_Screen.h"
#include "SIM_World.h"
#include "VLR_Applications.h"
#include "VLR_Settings.h"

#include <linux/close_range.h>
#include <unistd.h>
#include <cstdio>
#include <fstream>
#include <iterator>

namespace VLR {
namespace {

/// The site, kept from the end of the program to its next start.
std::filesystem::path GetSiteFile(const std::filesystem::path& data)
{
    return data / "restart";
}

std::vector<std::string> GetArguments(const OptionsT& options, int port, const ApplicationsC& applications)
{
    std::vector<std::string> arguments = {"vellor", "--port", std::to_string(port), "--data", options.m_data.string()};
    const GUI::ApplicationC* const front = GUI::ScreenC::Instance()->GetApplication();
    for (const InstalledT& installed : applications.GetAll()) {
        if (front != nullptr && installed.m_iId == front->GetApplicationId()) {
            arguments.push_back(installed.m_strName);
        }
    }
    if (options.m_bLine) {
        arguments.emplace_back("--line");
    }
    if (!options.m_strCloudServer.empty()) {
        arguments.emplace_back("--cloud");
        arguments.push_back(options.m_strCloudServer + ":" + std::to_string(options.m_iCloudPort) + ":" +
                            options.m_strCloudCertificate);
    }
    return arguments;
}

void Restart(std::vector<std::string> arguments)
{
    std::vector<char*> list;
    for (std::string& argument : arguments) {
        list.push_back(argument.data());
    }
    list.push_back(nullptr);
    std::fflush(nullptr);
    // The port above all: the next program listens on it.
    constexpr unsigned firstOwn = 3;
    close_range(firstOwn, ~0U, CLOSE_RANGE_CLOEXEC);
    execv("/proc/self/exe", list.data());
}

}  // namespace

void OfferRestart(const OptionsT& options, int port, const ApplicationsC& applications)
{
    ABL::JobManagementControllerC::SetReset([options, port, &applications] {
        KeepSettings();
        API::WriteWholeFile(StringC(GetSiteFile(options.m_data).string()), SIM::WorldC::Get().ToCalls());
        Restart(GetArguments(options, port, applications));
    });
}

bool TakeUpSite(const std::filesystem::path& data)
{
    const std::filesystem::path file = GetSiteFile(data);
    std::ifstream stream(file);
    if (!stream) {
        return false;
    }
    const std::string calls{std::istreambuf_iterator<char>(stream), {}};
    std::error_code ignored;
    std::filesystem::remove(file, ignored);
    SIM::WorldC::Get().Reset();
    std::string error;
    return SIM::WorldC::Get().Run(calls, error);
}

}  // namespace VLR
