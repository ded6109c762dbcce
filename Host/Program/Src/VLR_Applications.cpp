/*
 * Keeps the list of installed applications and starts them from shared libraries. The constructor
 * reads the description files of one folder once; entries from that list are later handed to
 * Start. Start loads the application's library, then its sensor plugins, then installs its format
 * files, and calls the entry function last. Loaded libraries stay in a map that all calls of Start
 * share.
 */
#include "VLR_Applications.h"

#include "API_Log.h"
#include "OS_Plugin.h"
#include "VLR_Formats.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <memory>

#include <strings.h>

namespace VLR {

ApplicationsC::ApplicationsC(const std::filesystem::path& folder)
{
    std::error_code ignored;
    // With the error code, a folder that does not exist gives an empty list instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        if (entry.path().extension() != ".application") {
            continue;
        }
        InstalledT application;
        application.m_strName = entry.path().stem();
        application.m_library = folder / ("lib" + application.m_strName + ".so");
        std::ifstream file(entry.path());
        // std::ws swallows the line break after the id; without it the first getline would return
        // the empty rest of that line as the description.
        if (!(file >> application.m_iId >> std::ws) || !std::getline(file, application.m_strDescription) ||
            !std::getline(file, application.m_strGroup)) {
            continue;
        }
        for (std::string name; file >> name;) {
            application.m_sensorPlugins.push_back(folder / ("lib" + name + ".so"));
        }
        m_installed.push_back(std::move(application));
    }
    std::ranges::sort(m_installed, {}, &InstalledT::m_strName);
}

const InstalledT* ApplicationsC::Find(const std::string& name) const
{
    const auto found = std::ranges::find_if(m_installed, [&name](const InstalledT& application) {
        return strcasecmp(application.m_strName.c_str(), name.c_str()) == 0;
    });
    return found == m_installed.end() ? nullptr : &*found;
}

bool ApplicationsC::Start(const InstalledT& application, std::string& error)
{
    // Never unloaded: objects and registrations of the libraries live as long as the program.
    static auto& loaded = *new std::map<std::filesystem::path, std::unique_ptr<OS::PluginC>>;

    const auto load = [&error](const std::filesystem::path& library) -> OS::PluginC* {
        // The lookup creates a null entry, which stays null when loading fails, so the next start
        // tries again.
        auto& plugin = loaded[library];
        if (plugin == nullptr) {
            auto fresh = std::make_unique<OS::PluginC>();
            if (!fresh->Load(StringC(library.string()))) {
                error = fresh->GetError().ToUtf8();
                return nullptr;
            }
            plugin = std::move(fresh);
        }
        return plugin.get();
    };

    const OS::PluginC* library = load(application.m_library);
    if (library == nullptr) {
        return false;
    }
    for (const std::filesystem::path& sensor : application.m_sensorPlugins) {
        if (load(sensor) == nullptr) {
            // Whoever works with the other instrument goes on.
            API::Log(nullptr, 6, "%s runs without %s: %s", application.m_strName, sensor.stem().string(), error);
            error.clear();
        }
    }
    InstallFormats(application.m_iId);
    // Id 12 gives the entry function "Start12"; the library must export it unmangled under that
    // name.
    const std::string name = "Start" + std::to_string(application.m_iId);
    const auto start = reinterpret_cast<int (*)(int, int)>(library->Find(name.c_str()));
    if (start == nullptr) {
        error = application.m_strName + " has no " + name + ".";
        return false;
    }
    if (start(0, 0) == 0) {
        error = application.m_strName + " cannot be started now.";
        return false;
    }
    return true;
}

std::filesystem::path GetApplicationsFolder()
{
    // A program at /opt/x/bin/program gives /opt/x/applications.
    return std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "applications";
}

}  // namespace VLR
