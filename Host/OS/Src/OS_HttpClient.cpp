/*
 * Sends HTTP requests to one opened server through libcurl and follows redirects itself. Send sets
 * the handle up anew for each hop, while a TransferT carries the state that the callbacks share:
 * what has been sent, the headers and the times. The callbacks stream the body in and out and
 * watch for answers that take too long. Open has to succeed before Send; the getters then tell
 * about the last request. Test server and waiting function are shared by all clients.
 */
#include "OS_HttpClient.h"

#include <curl/curl.h>
#include <chrono>
#include <fstream>
#include <sstream>

namespace OS {
namespace {

constexpr long connectSeconds = 15;
// The first request and up to ten redirects are sent; if the last answer redirects again, its
// status is returned.
constexpr int mostRedirects = 10;

/// Where tests send every request; see ConnectTo.
struct TestServerT {
    std::string m_strAddress;  ///< empty: none
    std::string m_strCertificates;
    // Seconds without data before a transfer is given up; Watch allows twice as much for a whole
    // answer.
    long m_iPatience = 30;
};

TestServerT& TestServer()
{
    static TestServerT server;
    return server;
}

// Called about every half second during a transfer, so that the caller can do something meanwhile.
std::function<void()>& Waiting()
{
    static std::function<void()> function;
    return function;
}

/// Makes an address of a path that may hold blanks, line ends and letters of all kinds. What is escaped stays so.
std::string Escape(const std::string& path)
{
    // The percent sign is not among them, which keeps existing escapes. A blank becomes %20, and a
    // letter of two bytes such as C3 A4 becomes %C3%A4.
    constexpr std::string_view unsafe = "\"#<>\\^`{|}";
    std::string escaped;
    for (const char c : path) {
        const auto byte = static_cast<unsigned char>(c);
        if (byte <= ' ' || byte >= 0x7F || unsafe.find(c) != unsafe.npos) {
            char hexadecimal[4];
            std::snprintf(hexadecimal, sizeof hexadecimal, "%%%02X", byte);
            escaped += hexadecimal;
        } else {
            escaped += c;
        }
    }
    return escaped;
}

bool IsHttps(std::string_view url)
{
    return url.starts_with("https:");
}

/// One request on its way; the callbacks of the transfer get it.
struct TransferT {
    CURL* m_pCurl;
    // Only a reference: the request has to outlive the transfer.
    const HttpRequestT& m_request;
    std::string m_strHeaders;
    long long m_iSent = 0;
    std::chrono::steady_clock::time_point m_told = std::chrono::steady_clock::now();
    std::chrono::steady_clock::time_point m_sent = m_told;  ///< the last part of the request

    int GetStatus() const
    {
        long status = 0;
        curl_easy_getinfo(m_pCurl, CURLINFO_RESPONSE_CODE, &status);
        return static_cast<int>(status);
    }

    /// Where the answer sends the request on to; empty when it does not, and for the way from HTTPS back to HTTP, on
    /// which login and data would be readable.
    std::string GetRedirect() const
    {
        const char* from = nullptr;
        const char* to = nullptr;
        curl_easy_getinfo(m_pCurl, CURLINFO_EFFECTIVE_URL, &from);
        // Filled because curl is not told to follow redirects itself.
        curl_easy_getinfo(m_pCurl, CURLINFO_REDIRECT_URL, &to);
        return to != nullptr && (IsHttps(to) || !IsHttps(from)) ? to : "";
    }

    void Rewind()
    {
        // A source that has not been read yet is at its start anyway.
        if (m_iSent > 0 && m_request.rewind) {
            m_request.rewind();
        }
        m_iSent = 0;
    }
};

std::size_t ReadBody(char* buffer, std::size_t size, std::size_t count, void* data)
{
    auto& transfer = *static_cast<TransferT*>(data);
    const auto left = static_cast<std::size_t>(transfer.m_request.length - transfer.m_iSent);
    // Asks for no more than the announced length: with 900 of 1,000 bytes sent, 100, however large
    // the buffer. At the end 0 is returned, which closes the body.
    const std::size_t wanted = std::min(size * count, left);
    const std::size_t got = wanted > 0 && transfer.m_request.read ? transfer.m_request.read(buffer, wanted) : 0;
    if (got > wanted || (got == 0 && left > 0)) {
        return CURL_READFUNC_ABORT;  // the server would wait for the rest
    }
    transfer.m_iSent += static_cast<long long>(got);
    transfer.m_sent = std::chrono::steady_clock::now();
    return got;
}

// Curl calls this when it has to send the body again, for instance after a login challenge. Only
// going back to the start is possible.
int SeekBody(void* data, curl_off_t offset, int origin)
{
    if (offset != 0 || origin != SEEK_SET) {
        return CURL_SEEKFUNC_CANTSEEK;
    }
    static_cast<TransferT*>(data)->Rewind();
    return CURL_SEEKFUNC_OK;
}

std::size_t TakeHeader(char* text, std::size_t size, std::size_t count, void* data)
{
    auto& headers = static_cast<TransferT*>(data)->m_strHeaders;
    const std::string_view line(text, size * count);
    // Each answer begins with a status line, so only the headers of the last one are kept, after
    // redirects too.
    if (line.starts_with("HTTP/")) {
        headers.clear();  // an answer after a challenge
    }
    headers += line;
    return line.size();
}

std::size_t TakeBody(char* text, std::size_t size, std::size_t count, void* data)
{
    const auto& transfer = *static_cast<TransferT*>(data);
    const int status = transfer.GetStatus();
    if (transfer.m_request.write && status / 100 != 3) {  // a redirect's is a page for people
        transfer.m_request.write(status, text, size * count);
    }
    // Says that all was taken even if nobody wanted it; a smaller number would make curl abort.
    return size * count;
}

/// A server that answers in drops, or without end, must not hold the caller for good.
int Watch(void* data, curl_off_t, curl_off_t, curl_off_t, curl_off_t)
{
    constexpr std::chrono::milliseconds interval{500};
    auto& transfer = *static_cast<TransferT*>(data);
    const auto now = std::chrono::steady_clock::now();
    if (Waiting() && now - transfer.m_told >= interval) {
        transfer.m_told = now;
        Waiting()();
    }
    const std::chrono::seconds longestAnswer(2 * TestServer().m_iPatience);
    // Anything but 0 aborts the transfer. With a patience of 30, an answer may take 60 s from the
    // last part of the request. Requests with a write function are exempt, so long downloads can
    // go on while data flows.
    return !transfer.m_request.write && now - transfer.m_sent > longestAnswer ? 1 : 0;
}

/// The last name of the path, with the parameters: it stays when a service moves.
std::string GetSubject(const std::string& url)
{
    // For a path ending in /a/list/?id=5 the result is list?id=5. Without a question mark the
    // query is empty.
    const std::size_t query = std::min(url.find('?'), url.size());
    std::string path = url.substr(0, query);
    path.erase(path.find_last_not_of('/') + 1);
    return path.substr(path.rfind('/') + 1) + url.substr(query);
}

// Leaves out scheme and port; empty when curl cannot parse the address.
std::string GetHost(const std::string& url)
{
    const std::unique_ptr<CURLU, void (*)(CURLU*)> parts(curl_url(), curl_url_cleanup);
    char* host = nullptr;
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK ||
        curl_url_get(parts.get(), CURLUPART_HOST, &host, 0) != CURLUE_OK) {
        return {};
    }
    const std::string result = host;
    curl_free(host);
    return result;
}

}  // namespace

struct HttpClientC::DataT {
    std::string m_strAgent;
    std::string m_strServer;  ///< with "http://" or "https://"; empty when closed
    std::unique_ptr<CURL, void (*)(CURL*)> m_pCurl{nullptr, curl_easy_cleanup};
    CURLcode m_error = CURLE_OK;
    // Curl writes here during a transfer, so it has to live as long as the handle uses it.
    char m_szError[CURL_ERROR_SIZE] = "";
    std::string m_strHeaders;
    bool m_bLedAway = false;

    template <class T>
    void Set(CURLoption option, T value)
    {
        curl_easy_setopt(m_pCurl.get(), option, value);
    }

    void SetUp(TransferT& transfer, const std::string& url, bool sendLogin);
};

// Sets all options for one hop. The handle keeps pointers to the transfer, so it must not perform
// again once that is gone.
void HttpClientC::DataT::SetUp(TransferT& transfer, const std::string& url, bool sendLogin)
{
    const HttpRequestT& request = transfer.m_request;
    curl_easy_reset(m_pCurl.get());  // the connection stays
    Set(CURLOPT_URL, url.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_USERAGENT, m_strAgent.c_str());
    Set(CURLOPT_ERRORBUFFER, m_szError);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_CONNECTTIMEOUT, connectSeconds);
    // Together with the next option: less than 1 byte a second for the whole patience ends the
    // transfer.
    Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    Set(CURLOPT_LOW_SPEED_TIME, TestServer().m_iPatience);

    if (request.read || request.verb == "POST" || request.verb == "PUT") {
        // Makes curl send a body, also for PUT and others; CURLOPT_CUSTOMREQUEST below then only
        // replaces the verb. A length of 0 is announced as such.
        Set(CURLOPT_POST, 1L);
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.length));
        Set(CURLOPT_READFUNCTION, ReadBody);
        Set(CURLOPT_READDATA, &transfer);
        Set(CURLOPT_SEEKFUNCTION, SeekBody);
        Set(CURLOPT_SEEKDATA, &transfer);
    }
    Set(CURLOPT_CUSTOMREQUEST, request.verb.c_str());
    Set(CURLOPT_HEADERFUNCTION, TakeHeader);
    Set(CURLOPT_HEADERDATA, &transfer);
    Set(CURLOPT_WRITEFUNCTION, TakeBody);
    Set(CURLOPT_WRITEDATA, &transfer);

    transfer.m_sent = std::chrono::steady_clock::now();
    // Progress is off by default, and Watch would not be called.
    Set(CURLOPT_NOPROGRESS, 0L);
    Set(CURLOPT_XFERINFOFUNCTION, Watch);
    Set(CURLOPT_XFERINFODATA, &transfer);

    if (sendLogin && !request.user.IsEmpty()) {
        // With more than one way to choose from, the first request goes without login data.
        Set(CURLOPT_HTTPAUTH, static_cast<long>(CURLAUTH_BASIC | CURLAUTH_DIGEST));
        // Curl copies strings, so the temporary may go at once.
        Set(CURLOPT_USERNAME, request.user.ToUtf8().c_str());
        Set(CURLOPT_PASSWORD, request.password.ToUtf8().c_str());
    }
}

HttpClientC::HttpClientC(const std::string& agent) : m_pData(std::make_unique<DataT>())
{
    m_pData->m_strAgent = agent;
}

HttpClientC::~HttpClientC() = default;

bool HttpClientC::Open(const StringC& server, bool https)
{
    Close();
    const std::string name = server.ToUtf8();
    // These characters would end the host name or give part of it another meaning in the address.
    // A colon is allowed, so a port can be named.
    if (name.empty() || name.find_first_of("/\\?#@ \r\n\t") != name.npos) {
        return false;
    }
    m_pData->m_pCurl.reset(curl_easy_init());
    m_pData->m_strServer = (https ? "https://" : "http://") + name;
    return m_pData->m_pCurl != nullptr;
}

void HttpClientC::Close()
{
    m_pData->m_pCurl.reset();
    m_pData->m_strServer.clear();
}

// Returns the status of the last answer, or 0 when the transfer failed or no server is open.
int HttpClientC::Send(const HttpRequestT& request)
{
    DataT& data = *m_pData;
    data.m_strHeaders.clear();
    data.m_szError[0] = 0;
    // Stands for the case that no handle exists, so that GetError has something to tell.
    data.m_error = CURLE_COULDNT_CONNECT;
    if (data.m_pCurl == nullptr) {
        return 0;
    }

    curl_slist* lines = curl_slist_append(nullptr, "Pragma: no-cache");
    for (const std::string& line : request.headers) {
        lines = curl_slist_append(lines, line.c_str());
    }
    // Curl does not copy lists; both have to last until the loop is over.
    const std::unique_ptr<curl_slist, void (*)(curl_slist*)> headers(lines, curl_slist_free_all);
    const TestServerT& test = TestServer();
    const std::unique_ptr<curl_slist, void (*)(curl_slist*)> connectTo(
        test.m_strAddress.empty() ? nullptr : curl_slist_append(nullptr, test.m_strAddress.c_str()),
        curl_slist_free_all);

    TransferT transfer{data.m_pCurl.get(), request, {}, 0};
    std::string url = data.m_strServer + Escape(request.path);
    const std::string subject = GetSubject(url);
    int status = 0;
    for (int redirects = 0; !url.empty(); ++redirects) {
        // Login data go only to the host that was opened, not to one a redirect names.
        data.SetUp(transfer, url, GetHost(url) == GetHost(data.m_strServer));
        data.Set(CURLOPT_HTTPHEADER, headers.get());
        if (connectTo != nullptr) {
            data.Set(CURLOPT_CONNECT_TO, connectTo.get());
            // An empty name turns proxies off, including those from the environment.
            data.Set(CURLOPT_PROXY, "");
            data.Set(CURLOPT_CAINFO, test.m_strCertificates.c_str());
        }
        data.m_error = curl_easy_perform(data.m_pCurl.get());
        if (data.m_error != CURLE_OK) {
            status = 0;
            break;
        }
        status = transfer.GetStatus();
        // Compares with the first address: a move from /a/list to /b/list is none, but one from
        // /a/list to /login is.
        data.m_bLedAway = GetSubject(url) != subject;
        url = redirects < mostRedirects ? transfer.GetRedirect() : "";
        if (!url.empty()) {
            // The next hop sends the body from its start.
            transfer.Rewind();
        }
    }
    data.m_strHeaders = std::move(transfer.m_strHeaders);
    return status;
}

unsigned HttpClientC::GetError() const
{
    return m_pData->m_error;
}

StringC HttpClientC::GetErrorText() const
{
    // The buffer holds the details of this failure; the general text serves when curl left it
    // empty.
    return m_pData->m_szError[0] != 0 ? m_pData->m_szError : curl_easy_strerror(m_pData->m_error);
}

bool HttpClientC::IsLedAway() const
{
    return m_pData->m_bLedAway;
}

bool HttpClientC::IsCertificateRefused() const
{
    return m_pData->m_error == CURLE_PEER_FAILED_VERIFICATION;
}

StringC HttpClientC::GetHeaders() const
{
    return StringC(m_pData->m_strHeaders);
}

bool HttpClientC::HasRoute()
{
    if (!TestServer().m_strAddress.empty()) {
        return true;
    }
    // The IPv4 table writes addresses as eight hexadecimal digits, and all zeros is the default
    // route. The heading does not match.
    const std::string everywhere(8, '0');
    std::ifstream routes("/proc/net/route");
    for (std::string line, interface, destination; std::getline(routes, line);) {
        if (std::istringstream(line) >> interface >> destination && destination == everywhere) {
            return true;
        }
    }
    // The loopback device has a route to everywhere that refuses.
    const std::string everywhere6 = std::string(32, '0') + " 00 ";
    std::ifstream routes6("/proc/net/ipv6_route");
    for (std::string line; std::getline(routes6, line);) {
        if (line.starts_with(everywhere6) && !line.ends_with(" lo")) {
            return true;
        }
    }
    return false;
}

void HttpClientC::ConnectTo(const std::string& server, int port, const std::string& certificates, int patience)
{
    // The two empty fields in front match every host and port, so all requests go to this server.
    // An empty server name turns that off.
    const std::string address = server.empty() ? "" : "::" + server + ":" + std::to_string(port);
    TestServer() = {address, certificates, patience};
}

void HttpClientC::SetWaiting(std::function<void()> function)
{
    Waiting() = std::move(function);
}

}  // namespace OS
