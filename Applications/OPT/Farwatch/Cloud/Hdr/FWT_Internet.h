#pragma once

#include "OS_Apart.h"
#include "OS_HttpClient.h"

#include <chrono>
#include <cstdio>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace FWT {

/// The web service that monitoring results go to. Every call waits until the exchange is over.
class Internet {
public:
    enum Errors {
        E_NoError = 0,
        E_Unknown = 1,
        E_CanNotStartSession = 2,
        E_CanNotConnectToServer = 3,
        E_CanNotOpenSendRequest = 4,
        E_IncorrectUserOrPassword = 5,
        E_CertificateRefused = 6,
        E_FileRefused = 7,  ///< others may be taken
    };
    using ParametersT = std::vector<std::pair<std::string, StringC>>;

    void SetServer(const StringC& server) { m_Server = server; }  ///< host name alone
    void SetApiRest(const StringC& path) { m_ApiRest = path; }    ///< with "/" at the end

    /// False when nothing comes within two seconds, where a request would wait for half a minute. What comes later
    /// counts for the next call.
    bool IsAnswering();
    /// For tests: these two seconds, which are too short for a busy machine.
    static std::chrono::seconds& GetPatience();
    /// An unreachable server shows at the first request.
    bool Connect(const StringC& user, const StringC& password, bool useHttps);
    void Disconnect();
    bool IsConnected() const { return m_bConnected; }
    /// Of the last call that failed; a server that can't serve it now leaves none.
    Errors GetError() const { return m_Error; }

    bool AreCredentialsValid();
    // True when the server has all of it.
    bool SendFile(const StringC& path, const ParametersT& parameters);
    bool SendText(const StringC& name, const std::string& text, const ParametersT& parameters);
    bool DownloadFile(const StringC& name);  ///< beside it, with "_dw" behind its name
    bool GetDashboard();                     ///< into the data folder

private:
    int Send(OS::HttpRequestT request);
    bool Upload(const StringC& name, FILE* file, long long size, const ParametersT& parameters);
    bool Download(const std::string& path, const StringC& target);

    StringC m_Server;
    StringC m_ApiRest;
    StringC m_User;
    StringC m_Password;
    OS::HttpClientC m_client{"OptMonitoring"};
    std::unique_ptr<OS::ApartC> m_pQuestion;  ///< of IsAnswering, while it waits
    bool m_bConnected = false;
    Errors m_Error = E_NoError;
};

}  // namespace FWT
