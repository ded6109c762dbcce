/*
 * Speaks HTTP with the cloud server over one client. Connect keeps the login and opens the client;
 * the uploads, the downloads and the login check then go through Send, which adds the login, sets
 * m_Error and returns the status. Upload and Download build the address and hand Send callbacks
 * for the body, and accept nothing but status 200. IsAnswering lets a second process try the
 * server, so that silence there does not hold up the caller.
 */
#include "FWT_Internet.h"

#include "API_File.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "GUIEx_Text.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>
#include <memory>

namespace FWT {
namespace {

using FilePtrT = std::unique_ptr<FILE, int (*)(FILE*)>;

enum StatusT {
    HTTP_Ok = 200,
    HTTP_Found = 302,
    HTTP_BadRequest = 400,
    HTTP_Denied = 401,
    HTTP_ProxyAuthRequired = 407,
    HTTP_TimeOut = 408,
    HTTP_TooManyRequests = 429,
    HTTP_ServerError = 500,
};

/// The same file would get the same answer again.
bool IsFileRefused(int status)
{
    // These four concern the login, a proxy or the moment, not the file, which stays worth another
    // try. So 404 gives true, while 429, 500 and 0 give false.
    constexpr int others[] = {HTTP_Denied, HTTP_ProxyAuthRequired, HTTP_TimeOut, HTTP_TooManyRequests};
    return status >= HTTP_BadRequest && status < HTTP_ServerError && std::ranges::count(others, status) == 0;
}

/// Names of jobs and files hold anything, also what separates parameters.
std::string Escape(const StringC& text)
{
    constexpr const char* digits = "0123456789ABCDEF";
    constexpr std::string_view harmless = "-._~:";
    std::string escaped;
    for (const char c : text.ToUtf8()) {
        // A plain char may be negative, which isalnum does not allow and which would index before
        // the digits.
        const auto byte = static_cast<unsigned char>(c);
        // The limit of 0x80 keeps the locale out of it: bytes of a longer UTF-8 character are
        // escaped everywhere.
        const bool isPlain = byte < 0x80 && (std::isalnum(byte) != 0 || harmless.find(c) != harmless.npos);
        // '&' is 0x26, so 38 / 16 = 2 and 38 % 16 = 6 make "%26".
        escaped += isPlain ? std::string(1, c) : std::string{'%', digits[byte / 16], digits[byte % 16]};
    }
    return escaped;
}

}  // namespace

// Returns a reference to one value for the whole process, so a caller can change how long
// IsAnswering waits.
std::chrono::seconds& Internet::GetPatience()
{
    static std::chrono::seconds patience{2};
    return patience;
}

/// Another process waits: it can be left alone, and ended.
bool Internet::IsAnswering()
{
    // A question from an earlier call that got no answer in time is still held here; it may have
    // one by now.
    if (m_pQuestion != nullptr) {
        m_pQuestion->Update({});
    }
    if (m_pQuestion == nullptr || m_pQuestion->GetAnswer().empty()) {
        // Asks without the login. Even a 401 counts as an answer, because only a status of 0 means
        // that nobody replied.
        const auto ask = [this](const OS::ApartC::SendT& send) {
            OS::HttpClientC::SetWaiting({});
            if (m_client.Open(m_Server, true) && m_client.Send({.path = m_ApiRest.ToUtf8() + "help"}) != 0) {
                send("yes");
            }
        };
        m_pQuestion = std::make_unique<OS::ApartC>(ask, OS::GetRoomApart());
        // Only a question still running without an answer counts as silence. If the process has
        // ended without one, the result is true, and the real request has to report the error.
        if (m_pQuestion->Update(GetPatience()) == OS::ApartC::AS_Running && m_pQuestion->GetAnswer().empty()) {
            m_Error = E_CanNotOpenSendRequest;
            return false;
        }
    }
    m_pQuestion.reset();
    return true;
}

// Opens the connection but does not check the login; AreCredentialsValid does that with a request
// of its own.
bool Internet::Connect(const StringC& user, const StringC& password, bool useHttps)
{
    m_User = user;
    m_Password = password;
    m_bConnected = m_client.Open(m_Server, useHttps);
    m_Error = m_bConnected ? E_NoError : E_CanNotConnectToServer;
    API::Log(LOG, m_bConnected ? 4 : 6, m_bConnected ? "Connected to server" : "Unable to connect to server");
    return m_bConnected;
}

void Internet::Disconnect()
{
    m_client.Close();
    // Close runs in any case, but the log gets a line only if a connection was marked as open.
    if (std::exchange(m_bConnected, false)) {
        API::Log(LOG, 4, "Desconnected form server");
    }
}

/// The status; 0 without an answer. The login goes along for a challenge only, and never into the log.
int Internet::Send(OS::HttpRequestT request)
{
    m_Error = E_NoError;
    API::Log(LOG, 3, " uri '%s'", request.path);
    request.user = m_User;
    request.password = m_Password;
    const int status = m_client.Send(request);
    if (status == 0) {
        // Without any way out it is the modem, not the server.
        m_Error = m_client.IsCertificateRefused() ? E_CertificateRefused
                  : OS::HttpClientC::HasRoute()   ? E_CanNotOpenSendRequest
                                                  : E_CanNotStartSession;
        API::Log(LOG, 6, "Unable to send request. GetLastError: %u, %S", m_client.GetError(), m_client.GetErrorText());
    } else if (status == HTTP_Denied || status == HTTP_ProxyAuthRequired) {
        m_Error = E_IncorrectUserOrPassword;
        API::Log(LOG, 6, status == HTTP_Denied ? "Http status denied" : "Http status proxy auth required");
    } else {
        // No error is set here, not even for a 500, so callers must test the returned status as
        // well as m_Error.
        API::Log(LOG, 3, "Http status %d", status);
    }
    // A page elsewhere is one for people: that of a login, or "back soon".
    return status == HTTP_Ok && m_client.IsLedAway() ? int{HTTP_Found} : status;
}

bool Internet::AreCredentialsValid()
{
    API::Log(LOG, 4, "Validating credentials");
    // A login page reached by a redirect comes back from Send as 302 and thus does not pass for a
    // valid login.
    return Send({.path = m_ApiRest.ToUtf8() + "help"}) == HTTP_Ok;
}

bool Internet::SendFile(const StringC& path, const ParametersT& parameters)
{
    const FilePtrT file(IO::File::Open(path, "rb"), std::fclose);
    const auto size = static_cast<long long>(IO::File::GetSize(IO::Path::ToFilesystemPath(path)));
    return Upload(IO::Path::GetFileName(path), file.get(), size, parameters);
}

bool Internet::SendText(const StringC& name, const std::string& text, const ParametersT& parameters)
{
    // The stream reads straight from this copy, which is declared first so that it outlives the
    // stream.
    std::string bytes = text;
    const FilePtrT file(fmemopen(bytes.data(), bytes.size(), "rb"), std::fclose);
    return Upload(name, file.get(), static_cast<long long>(bytes.size()), parameters);
}

bool Internet::Upload(const StringC& name, FILE* file, long long size, const ParametersT& parameters)
{
    API::Log(LOG, 4, "SendFile...");
    // Covers a file that could not be opened too. No request is made, and m_Error stays as it was.
    if (file == nullptr || size == 0) {
        return false;
    }
    std::string uri = m_ApiRest.ToUtf8() + "Upload/?fileName=" + Escape(name);
    // Only the values are escaped, so keys must be plain: a jobName of "A&B" becomes
    // "&jobName=A%26B".
    for (const auto& [key, value] : parameters) {
        uri += "&" + key + "=" + Escape(value);
    }
    long long sent = 0;
    OS::HttpRequestT request{.verb = "POST", .path = uri, .headers = {"Content-Type: text/xml; charset=utf-8"}};
    request.length = size;
    request.read = [&](char* buffer, std::size_t count) {
        const std::size_t got = std::fread(buffer, 1, count, file);
        sent += static_cast<long long>(got);
        return got;
    };
    // The body may be wanted twice. Without the reset, 100 bytes sent again would count as 200 and
    // fail the comparison with the size.
    request.rewind = [&] {
        std::rewind(file);
        sent = 0;
    };
    const int status = Send(std::move(request));
    API::Log(LOG, 4, "Total written: %S", GUIEx::FileSizeToString_IEC(static_cast<unsigned long long>(sent)));
    // Must follow Send, which sets m_Error itself.
    if (IsFileRefused(status)) {
        m_Error = E_FileRefused;
    }
    return status == HTTP_Ok && sent == size;
}

/// Nothing stays of an answer that is not the file.
bool Internet::Download(const std::string& path, const StringC& target)
{
    std::string bytes;
    OS::HttpRequestT request{.path = m_ApiRest.ToUtf8() + path};
    // Bodies that come with another status, such as an error page, are dropped and never mix with
    // the file.
    request.write = [&bytes](int status, const char* data, std::size_t size) {
        if (status == HTTP_Ok) {
            bytes.append(data, size);
        }
    };
    const int status = Send(std::move(request));
    API::Log(LOG, 4, "Total read: %S", GUIEx::FileSizeToString_IEC(bytes.size()));
    return status == HTTP_Ok && API::WriteWholeFile(target, bytes);
}

bool Internet::DownloadFile(const StringC& name)
{
    // The server is asked for the bare name, while the copy lands beside the given path with "_dw"
    // added.
    return Download("Download/?fileName=" + Escape(IO::Path::GetFileName(name)), name + "_dw");
}

bool Internet::GetDashboard()
{
    constexpr int card = 8;
    return Download("115/Dashboard", IO::Path::Combine(IO::Utils::ComposePath(card, IO::F_Data), "FW_Dashboard.xml"));
}

}  // namespace FWT
