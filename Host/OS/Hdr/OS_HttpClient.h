#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <cstddef>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace OS {

struct HttpRequestT {
    std::string verb = "GET";
    std::string path{};                  ///< with the query, from the first "/"
    std::vector<std::string> headers{};  ///< "Name: value"
    StringC user{};                      ///< answers a challenge only
    StringC password{};

    // The body; asked for again from its first byte after a challenge or redirect.
    long long length = 0;
    std::function<std::size_t(char* buffer, std::size_t size)> read{};
    std::function<void()> rewind{};

    /// Gets the body of the answer in pieces; without, that is dropped.
    std::function<void(int status, const char* data, std::size_t size)> write{};
};

/// One session with one server, blocking. Certificates are always checked; redirects lead from HTTP to HTTPS, never
/// back. It gives up after 15 s without a connection, 30 s without a byte, and a minute of an answer that nobody wants.
class VELLOR_EXPORT HttpClientC {
public:
    explicit HttpClientC(const std::string& agent);
    ~HttpClientC();

    HttpClientC(const HttpClientC&) = delete;
    HttpClientC& operator=(const HttpClientC&) = delete;

    bool Open(const StringC& server, bool https);  ///< reaches no server; that shows at the first request
    void Close();

    int Send(const HttpRequestT& request);  ///< HTTP status; 0 without an answer, then the error tells why
    unsigned GetError() const;
    StringC GetErrorText() const;
    /// There is a server, but its certificate is foreign, or not valid on the date that this computer has.
    bool IsCertificateRefused() const;
    /// Redirects led to something else, not to the same request at another place: a page for people answered, such as a
    /// login, and says nothing about the request.
    bool IsLedAway() const;
    StringC GetHeaders() const;  ///< of the answer

    /// Whether a request can leave this computer at all: it has a way to other networks, or the server below.
    static bool HasRoute();

    /// For tests: sends every request there and trusts these certificates (a PEM file) as well. The
    /// patience is in seconds.
    static void ConnectTo(const std::string& server, int port, const std::string& certificates, int patience = 30);

    /// Called on the caller's thread, about once a second, while a request keeps it waiting. No timer and no key may
    /// run in there: the caller is in the middle of something.
    static void SetWaiting(std::function<void()> function);

private:
    struct DataT;
    std::unique_ptr<DataT> m_pData;
};

}  // namespace OS
