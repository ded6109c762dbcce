/*
 * Answers HTTP and HTTPS on one loopback port from a thread of its own. The constructor prepares
 * certificate and listener, then starts Serve, which accepts one connection after another and
 * hands each to Talk. Talk reads a request, calls the answer function on the server's thread and
 * reports whether the socket has to stay open. The destructor ends the accept loop before it
 * releases what the thread uses.
 */
#include "TST_WebServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>
#include <vector>

namespace TST {

WebServerC::WebServerC(const std::filesystem::path& folder, std::function<std::string(const std::string&, bool)> answer)
    : m_answer(std::move(answer)),
      m_certificate(folder / "server.pem"),
      m_pTls(SSL_CTX_new(TLS_server_method())),
      m_iListener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0))
{
    MakeCertificate();
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* generic = reinterpret_cast<sockaddr*>(&address);
    if (bind(m_iListener, generic, size) != 0 || listen(m_iListener, 5) != 0 ||
        getsockname(m_iListener, generic, &size) != 0) {
        throw std::runtime_error("no port for the test server");
    }
    m_iPort = ntohs(address.sin_port);
    // Started last, because the thread uses the TLS context and the listener at once.
    m_thread = std::thread(&WebServerC::Serve, this);
}

WebServerC::~WebServerC()
{
    // Makes the blocked accept4 fail, which ends the loop in Serve. Closing and freeing wait for
    // the join, as the thread may still be in Talk.
    shutdown(m_iListener, SHUT_RDWR);
    m_thread.join();
    close(m_iListener);
    SSL_CTX_free(m_pTls);
}

void WebServerC::MakeCertificate()
{
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // Versions count from 0, so 2 means X.509 v3, which extensions need.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
    // Issuer and subject are the same: the certificate is self-signed, and a client has to be
    // given the PEM file to accept it.
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:dam.example");
    // Adds a copy, so the extension is still freed here.
    X509_add_ext(certificate, host, -1);
    X509_EXTENSION_free(host);
    X509_sign(certificate, key, EVP_sha256());

    FILE* file = std::fopen(m_certificate.c_str(), "w");
    PEM_write_X509(file, certificate);
    std::fclose(file);
    SSL_CTX_use_certificate(m_pTls, certificate);
    SSL_CTX_use_PrivateKey(m_pTls, key);
    // The TLS context holds references of its own to certificate and key.
    X509_free(certificate);
    EVP_PKEY_free(key);
}

void WebServerC::Serve()
{
    std::vector<int> waiting;
    for (int connection; (connection = accept4(m_iListener, nullptr, nullptr, SOCK_CLOEXEC)) >= 0;) {
        if (Talk(connection)) {
            waiting.push_back(connection);
        } else {
            close(connection);
        }
    }
    for (const int connection : waiting) {
        close(connection);
    }
}

bool WebServerC::Talk(int connection)
{
    char first = 0;
    // Peeking leaves the byte in the socket, so SSL_accept still sees the whole handshake.
    recv(connection, &first, 1, MSG_PEEK);
    const bool tls = first == 0x16;  // a handshake
    SSL* session = tls ? SSL_new(m_pTls) : nullptr;
    if (tls) {
        SSL_set_fd(session, connection);
        if (SSL_accept(session) != 1) {
            SSL_free(session);
            return false;
        }
    }

    std::string request;
    // Stays at the largest value until the header is complete, so the loop reads on.
    std::size_t expected = std::string::npos;
    char buffer[4096];
    while (request.size() < expected) {
        const auto got = tls ? SSL_read(session, buffer, sizeof buffer) : recv(connection, buffer, sizeof buffer, 0);
        if (got <= 0) {
            break;
        }
        request.append(buffer, got);
        const std::size_t end = request.find("\r\n\r\n");
        if (end != std::string::npos && expected == std::string::npos) {
            const std::size_t length = request.find("Content-Length: ");
            // Header, blank line and body: with the header's end at 80 and a Content-Length of 20,
            // 104 bytes. The name counts only when found before that end, not in the body; without
            // it the body is taken as empty.
            expected = end + 4 + (length < end ? std::stoul(request.substr(length + 16)) : 0);
        }
    }
    const std::string answer = request.empty() ? "" : m_answer(request, tls);
    if (tls) {
        SSL_write(session, answer.data(), static_cast<int>(answer.size()));
        SSL_shutdown(session);
        SSL_free(session);
    } else {
        // A client that has already gone gives an error here and no SIGPIPE, which would end the
        // test program.
        send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
    }
    // A connection that brought no request is closed at once, although its answer is empty too.
    return answer.empty() && !request.empty();
}

}  // namespace TST
