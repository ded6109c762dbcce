#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <thread>

struct ssl_ctx_st;

namespace TST {

/// A small HTTP and HTTPS server on one port of this machine, with a certificate for "dam.example".
class WebServerC {
public:
    /// The answer gets a whole request; an empty one leaves the client waiting until the server ends.
    WebServerC(const std::filesystem::path& folder,
               std::function<std::string(const std::string& request, bool tls)> answer);
    ~WebServerC();

    int GetPort() const { return m_iPort; }
    std::string GetCertificate() const { return m_certificate; }

private:
    void MakeCertificate();
    void Serve();
    bool Talk(int connection);  ///< true when the client still waits

    std::function<std::string(const std::string&, bool)> m_answer;
    std::filesystem::path m_certificate;
    ssl_ctx_st* m_pTls;
    int m_iListener;
    int m_iPort = 0;
    std::thread m_thread;
};

}  // namespace TST
