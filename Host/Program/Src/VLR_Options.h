#pragma once

#include <filesystem>
#include <optional>
#include <string>

namespace VLR {

/// What was given on the command line.
struct OptionsT {
    std::string m_strApplication;  ///< name; empty: the list of applications
    std::string m_strJob;          ///< name; empty: the one in use last, else the sample job
    int m_iPort = 8080;
    std::filesystem::path m_data;         ///< jobs, settings, files
    std::filesystem::path m_instruments;  ///< calls for the simulated instruments; empty: those of the sample job
    bool m_bLine = false;
    std::string m_strCloudServer;  ///< in place of the real ones; empty: those
    int m_iCloudPort = 0;
    std::string m_strCloudCertificate;
    bool m_bHelp = false;
};

extern const char* const HELP;

/// Nothing, and a sentence in `error`, for options that the program does not know.
std::optional<OptionsT> ParseOptions(int argc, const char* const* argv, std::string& error);

}  // namespace VLR
