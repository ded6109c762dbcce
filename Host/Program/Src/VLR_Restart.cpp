/*
 * Carries the simulated site over a restart in which the process replaces itself with its own
 * program. OfferRestart registers a reset callback that saves the settings, writes the site and
 * the time left to a file in the data folder, and executes the program again with a command line
 * built from the current state. TakeUpSite then consumes that file, so a later ordinary start
 * finds none.
 */
#include "VLR_Restart.h"

#include "ABL_JobManagementController.h"
#include "API_File.h"
#include "GUI_Application.h"
#include "GUI_Screen.h"
#include "OS_PassTime.h"
#include "SIM_World.h"
#include "VLR_Applications.h"
#include "VLR_Settings.h"

#include <linux/close_range.h>
#include <unistd.h>
#include <cstdio>
#include <fstream>
#include <iterator>

#include <nlohmann/json.hpp>

namespace VLR {
namespace {

using nlohmann::json;

/// The site, kept from the end of the program to its next start.
std::filesystem::path GetSiteFile(const std::filesystem::path& data)
{
    return data / "restart";
}

std::vector<std::string> GetArguments(const OptionsT& options, int port, const ApplicationsC& applications)
{
    std::vector<std::string> arguments = {"vellor", "--port", std::to_string(port), "--data", options.m_data.string()};
    // The application in front is passed as a bare name; with none in front, or one that is not in
    // the list, no name is passed.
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
    // These pointers lead into the strings of arguments, which must stay unchanged until execv has
    // taken them over.
    std::vector<char*> list;
    for (std::string& argument : arguments) {
        list.push_back(argument.data());
    }
    list.push_back(nullptr);
    // execv discards whatever the stdio buffers still hold.
    std::fflush(nullptr);
    // The port above all: the next program listens on it.
    constexpr unsigned firstOwn = 3;
    // This only marks the descriptors, so they stay open should execv fail and return.
    close_range(firstOwn, ~0U, CLOSE_RANGE_CLOEXEC);
    execv("/proc/self/exe", list.data());
}

}  // namespace

void OfferRestart(const OptionsT& options, int port, const ApplicationsC& applications)
{
    // applications is held by reference and must outlive the callback; options and port are
    // copies.
    ABL::JobManagementControllerC::SetReset([options, port, &applications] {
        KeepSettings();
        const json kept = {{"site", SIM::WorldC::Get().ToCalls()}, {"timeLeft", OS::InterruptTime()}};
        API::WriteWholeFile(StringC(GetSiteFile(options.m_data).string()), kept.dump());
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
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    std::error_code ignored;
    // Removed before the text is parsed, so content that fails is not tried again at the next
    // start.
    std::filesystem::remove(file, ignored);
    SIM::WorldC::Get().Reset();
    std::string error;
    // Without exceptions, broken text gives a discarded value, for which contains is false.
    const json kept = json::parse(text, nullptr, false);
    if (!kept.contains("site") || !SIM::WorldC::Get().Run(kept["site"], error)) {
        return false;
    }
    if (const long long left = kept.value("timeLeft", 0LL); left > 0) {
        OS::PassTime(left);
    }
    return true;
}

}  // namespace VLR
