#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace VLR {

/// An application whose library is installed. The build writes "<name>.application" beside the library: its id, a line
/// that says what it does, and one with its group in the list of applications.
struct InstalledT {
    std::string m_strName;
    int m_iId = 0;
    std::string m_strDescription;
    std::string m_strGroup;
    std::filesystem::path m_library;
    std::vector<std::filesystem::path> m_sensorPlugins;  ///< loaded with it; it runs without those that fail
};

class ApplicationsC {
public:
    /// By name.
    explicit ApplicationsC(const std::filesystem::path& folder);

    const std::vector<InstalledT>& GetAll() const { return m_installed; }

    /// By name, whatever the case; null for an unknown one.
    const InstalledT* Find(const std::string& name) const;

    /// Loads the library at the first time and runs the application over what is in front. False, with a sentence in
    /// `error`, when it cannot be loaded or does not want to start.
    static bool Start(const InstalledT& application, std::string& error);

private:
    std::vector<InstalledT> m_installed;
};

/// Where the build and an installation put the applications: beside the program's folder.
std::filesystem::path GetApplicationsFolder();

}  // namespace VLR
