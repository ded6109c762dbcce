#pragma once

#include <openssl/ssl.h>
#include <filesystem>
#include <functional>
#include <string>
#include <thread>

/// A small HTTP and HTTPS server on one port of this machine, with a certificate for "dam.example".
class TestServerC {
public:
    /// The answer gets a whole request; an empty one leaves the client waiting until the server ends.
    TestServerC(const std::filesystem::path& folder,
                std::function<std::string(const std::string& request, bool tls)> answer);
    ~TestServerC();

    int GetPort() const { return m_iPort; }
    std::string GetCertificate() const { return m_certificate; }

private:
    void MakeCertificate();
    void Serve();
    void Talk(int connection);

    std::function<std::string(const std::string&, bool)> m_answer;
    std::filesystem::path m_certificate;
    SSL_CTX* m_pTls;
    int m_iListener;
    int m_iPort = 0;
    std::thread m_thread;
};
