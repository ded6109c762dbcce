/*
 * Turns the command line into OptionsT, or into nothing and a sentence in error. Words are read
 * from left to right: --help and --line stand alone, a word without "--" is the application, and
 * any other option takes the word after it as its value. An option given twice keeps its last
 * value, while a second application is an error. Ports and the certificate's file are checked
 * here; other names and paths are passed on as given.
 */
#include "VLR_Options.h"

#include <charconv>
#include <cstdlib>

namespace VLR {

const char* const HELP =
    "vellor [application] [options]\n"
    "\n"
    "Runs an application, or shows the list of them, on http://127.0.0.1:PORT/\n"
    "\n"
    "  --port PORT          8080 unless given; 0 takes any free one\n"
    "  --job NAME           the job to work in; otherwise the one in use last, at first the sample job\n"
    "  --data FOLDER        where jobs and settings are kept; otherwise ~/.local/share/vellor\n"
    "  --instruments FILE   what stands where on the simulated site, as a list of calls\n"
    "  --line               the serial line, open to a scoreboard, leads to the office as well\n"
    "  --cloud HOST:PORT:CERTIFICATE\n"
    "                       a server in place of the cloud services, and the PEM file that vouches for it\n"
    "  --help               this text\n";

namespace {

std::filesystem::path GetDefaultFolder()
{
    // An empty variable counts as not set. Without HOME too, the folder lies under the current
    // directory.
    if (const char* data = std::getenv("XDG_DATA_HOME"); data != nullptr && *data != '\0') {
        return std::filesystem::path(data) / "vellor";
    }
    const char* home = std::getenv("HOME");
    return std::filesystem::path(home != nullptr ? home : ".") / ".local/share/vellor";
}

bool ParsePort(const std::string& text, int& port)
{
    const auto result = std::from_chars(text.data(), text.data() + text.size(), port);
    // All of the text must be used up, so "80x" and "" fail. On failure port may already hold a
    // number out of range; callers then drop the options.
    return result.ec == std::errc() && result.ptr == text.data() + text.size() && port >= 0 && port <= 65535;
}

/// "127.0.0.1:8443:server.pem"
bool ParseCloud(const std::string& text, OptionsT& options)
{
    const std::size_t port = text.find(':');
    // Only the first two colons separate: the host can't contain one, the path of the certificate
    // can. In the example they are at 9 and 14, which leaves "8443" between them. A missing first
    // colon is passed on as npos, because npos + 1 would search again from 0.
    const std::size_t certificate = port == std::string::npos ? port : text.find(':', port + 1);
    if (port == 0 || certificate == std::string::npos) {
        return false;
    }
    options.m_strCloudServer = text.substr(0, port);
    options.m_strCloudCertificate = text.substr(certificate + 1);
    return ParsePort(text.substr(port + 1, certificate - port - 1), options.m_iCloudPort) &&
           std::filesystem::is_regular_file(options.m_strCloudCertificate);
}

}  // namespace

std::optional<OptionsT> ParseOptions(int argc, const char* const* argv, std::string& error)
{
    OptionsT options;
    // Set first, so that --data can replace it.
    options.m_data = GetDefaultFolder();
    for (int i = 1; i < argc; ++i) {
        const std::string word = argv[i];
        if (word == "--help") {
            // Reading goes on, so a wrong option after --help is still an error.
            options.m_bHelp = true;
        } else if (word == "--line") {
            options.m_bLine = true;
        } else if (!word.starts_with("--")) {
            if (!options.m_strApplication.empty()) {
                error = "Only one application can be started: " + options.m_strApplication + " or " + word + "?";
                return std::nullopt;
            }
            options.m_strApplication = word;
        } else if (i + 1 == argc) {
            // As the last word, an unknown option and a known one without its value look alike
            // here, hence both in one sentence.
            error = word + " is not an option, or its value is missing. See --help.";
            return std::nullopt;
        } else {
            // Steps over the value, so the loop doesn't read it as a word of its own, even if it
            // begins with "--".
            const std::string value = argv[++i];
            if (word == "--port") {
                if (!ParsePort(value, options.m_iPort)) {
                    error = value + " is not a port.";
                    return std::nullopt;
                }
            } else if (word == "--job") {
                options.m_strJob = value;
            } else if (word == "--data") {
                options.m_data = value;
            } else if (word == "--instruments") {
                options.m_instruments = value;
            } else if (word == "--cloud") {
                if (!ParseCloud(value, options)) {
                    error = value + " is not HOST:PORT:CERTIFICATE, or the certificate's file is not there.";
                    return std::nullopt;
                }
            } else {
                error = word + " is not an option. See --help.";
                return std::nullopt;
            }
        }
    }
    return options;
}

}  // namespace VLR
