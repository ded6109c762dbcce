/*
 * Serves the program's page, its pictures and the answers of a handler over HTTP to browsers on
 * the same machine. One thread runs the network: it accepts connections, and each reads a request,
 * answers it and reads the next. Requests for existing files are answered on that thread; the
 * others are handed to the GUI thread and their answers posted back, since the streams are read
 * and written only by the network thread. Pending operations keep a connection alive, while the
 * list of connections merely watches it. The site's data is set before the thread starts and only
 * read after that.
 */
#include "VLR_Server.h"

#include "API_Log.h"
#include "GUI_Screen.h"
#include "VLR_Files.h"

#include <utility>

#define BOOST_BEAST_USE_STD_STRING_VIEW
#include <boost/asio.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>

#include <charconv>
#include <list>
#include <map>
#include <thread>

namespace VLR {
namespace {

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;

constexpr std::size_t LONGEST_BODY = 16 << 20;
constexpr std::size_t MOST_CONNECTIONS = 400;  // far from the number of files that a program may open
constexpr std::chrono::seconds PATIENCE{30};   // with a client that neither sends nor reads

constexpr const char* PAGE_POLICY =
    "default-src 'self'; img-src 'self' data:; style-src 'self' 'unsafe-inline'; frame-ancestors 'none'";
// For files that the handler names: a browser runs no scripts in them and treats them as of
// another origin, yet the page may show them in a frame.
constexpr const char* FILE_POLICY =
    "sandbox; default-src 'none'; img-src 'self' data:; style-src 'unsafe-inline'; frame-ancestors 'self'";

/// Of a query or path: "%20" and, in a query, "+" are blanks.
std::string Decode(std::string_view text, bool isQuery)
{
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int code = 0;
        // Both digits have to be there and be read; otherwise the sign stays, as in "100%". In a
        // query "a%20b+c" becomes "a b c", in a path "a b+c".
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 1] + 2, code, 16).ptr == &text[i + 1] + 2) {
            decoded += static_cast<char>(code);
            i += 2;
        } else {
            decoded += isQuery && text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

// Splits before decoding, so that "%26" and "%3D" end up inside a value. "a=1&b" gives a as "1"
// and b as empty; of a name that comes twice the first value stays.
std::map<std::string, std::string> ParseQuery(std::string_view query)
{
    std::map<std::string, std::string> parameters;
    while (!query.empty()) {
        const std::string_view part = query.substr(0, query.find('&'));
        query.remove_prefix(std::min(part.size() + 1, query.size()));
        const std::size_t sign = std::min(part.find('='), part.size());
        parameters.emplace(Decode(part.substr(0, sign), true),
                           Decode(part.substr(std::min(sign + 1, part.size())), true));
    }
    return parameters;
}

/// What all connections share.
struct SiteT {
    std::filesystem::path m_resources;
    ServerC::HandlerT m_handler;
    int m_iPort = 0;

    bool IsOwn(std::string_view host) const
    {
        const std::string port = ":" + std::to_string(m_iPort);
        return host == "127.0.0.1" + port || host == "localhost" + port;
    }

    /// Browsers name the origin only where something is sent. Another page that merely shows the map is known by its
    /// site. Its links may lead here; and reports, which are kept apart from this page, need their pictures.
    bool IsAllowed(const http::request_header<>& request) const
    {
        const std::string_view host = request[http::field::host];
        const std::string_view origin = request[http::field::origin];
        const std::string_view site = request["Sec-Fetch-Site"];
        const bool isOfOtherPage = (site == "cross-site" || site == "same-site") &&
                                   request["Sec-Fetch-Dest"] != "document" && !request.target().starts_with("/files/");
        // A missing header reads as empty, so a client without Sec-Fetch-Site and Origin passes if
        // its host is right. The origin "null" does not.
        return IsOwn(host) && !isOfOtherPage &&
               (origin.empty() || (origin.starts_with("http://") && IsOwn(origin.substr(7))));
    }

    /// A file of the page or a picture; empty when there is none.
    std::filesystem::path FindFile(const std::string& path) const
    {
        constexpr std::string_view pictures = "/resources/";
        const bool isPicture = path.starts_with(pictures);
        const std::filesystem::path folder = isPicture ? m_resources : m_resources / "page";
        const std::string name = path == "/" ? "index.html" : path.substr(isPicture ? pictures.size() : 1);
        std::error_code failure;
        // Resolves ".." and links first, so that IsInside is given the real place of the file; a
        // missing file fails here.
        const auto file = std::filesystem::canonical(folder / name, failure);
        return !failure && IsInside(file, folder) && std::filesystem::is_regular_file(file, failure)
                   ? file
                   : std::filesystem::path();
    }
};

/// One connection, on the server's thread: reads a request, sends the answer, reads the next.
class ConnectionC : public std::enable_shared_from_this<ConnectionC> {
public:
    ConnectionC(net::ip::tcp::socket socket, const SiteT& site) : m_stream(std::move(socket)), m_site(site)
    {
        error_code ignored;
        m_stream.socket().set_option(net::ip::tcp::no_delay(true), ignored);
    }

    // The connection must already be held by a shared pointer. The parser is new for each request,
    // while the buffer stays, as it may hold the start of the next one. The time limit covers head
    // and body together, and also the idle wait before them.
    void Read()
    {
        m_parser.emplace();
        m_parser->body_limit(LONGEST_BODY);
        m_stream.expires_after(PATIENCE);
        http::async_read_header(m_stream, m_buffer, *m_parser, [self = shared_from_this()](error_code error, auto) {
            error ? self->Refuse(error) : self->ReadBody();
        });
    }

    void Close()
    {
        error_code ignored;
        m_stream.socket().shutdown(net::ip::tcp::socket::shutdown_both, ignored);
        m_stream.close();
    }

private:
    void ReadBody()
    {
        const auto& request = m_parser->get();
        m_bClosing = !request.keep_alive();
        if (!m_site.IsAllowed(request)) {
            m_bClosing = true;  // its body stays unread
            Send({403, "Only the page of this program may use this address.\n", "text/plain"});
            return;
        }
        // Such a client may hold its body back until it hears this, so the line goes out before
        // the body is read.
        if (beast::iequals(request[http::field::expect], "100-continue")) {
            error_code ignored;
            net::write(m_stream.socket(), net::buffer(std::string_view("HTTP/1.1 100 Continue\r\n\r\n")), ignored);
        }
        http::async_read(m_stream, m_buffer, *m_parser, [self = shared_from_this()](error_code error, auto) {
            error ? self->Refuse(error) : self->Serve();
        });
    }

    void Refuse(error_code error)
    {
        m_bClosing = true;
        // Comes first because the body limit belongs to the same category of errors as a malformed
        // request. A client that has gone or a timeout gets no answer.
        if (error == http::error::body_limit) {
            Send({413, R"({"error": "That is too long."})"});
        } else if (error.category() == make_error_code(http::error::bad_method).category() &&
                   error != http::error::end_of_stream && error != http::error::partial_message) {
            Send({400, R"({"error": "That is no request."})"});
        } else {
            Close();
        }
    }

    void Serve()
    {
        const auto& request = m_parser->get();
        const std::string_view target = request.target();
        const std::size_t end = std::min(target.find('?'), target.size());
        // Cut at '?' before decoding, so an escaped "%3F" stays part of the path.
        const std::string path = Decode(target.substr(0, end), false);
        if (request.method() == http::verb::get && path.starts_with('/')) {
            if (const auto file = m_site.FindFile(path); !file.empty()) {
                SendFile(file, PAGE_POLICY);
                return;
            }
        }
        // The handler may take longer than PATIENCE; Write sets the limit again.
        m_stream.expires_never();
        RequestT handed{std::string(request.method_string()), path, request.body(),
                        [parameters = ParseQuery(target.substr(std::min(end + 1, target.size())))](const char* name) {
                            const auto found = parameters.find(name);
                            return found == parameters.end() ? std::string() : found->second;
                        }};
        // Only the GUI thread uses the mark.
        const auto give = [self = shared_from_this(), isGiven = std::make_shared<bool>(false)](AnswerT answer) {
            // Copies of give share the mark, so only the first answer is sent. If the handler
            // drops them all without answering, the connection goes with the last.
            if (!std::exchange(*isGiven, true)) {
                net::post(self->m_stream.get_executor(), [self, answer = std::move(answer)]() mutable {
                    answer.m_file.empty() ? self->Send(std::move(answer)) : self->SendFile(answer.m_file, FILE_POLICY);
                });
            }
        };
        // The handler is taken by reference, so the server has to exist until the request has run.
        GUI::ScreenC::Instance()->PostRequest(
            [handed = std::move(handed), give, &handler = m_site.m_handler] { handler(handed, give); });
    }

    template <class BodyT>
    void Write(const std::shared_ptr<http::response<BodyT>>& response, const char* type, const char* policy)
    {
        response->set(http::field::content_type, type);
        response->set(http::field::cache_control, "no-cache");
        response->set("X-Content-Type-Options", "nosniff");
        response->set("Content-Security-Policy", policy);
        response->keep_alive(!m_bClosing);
        response->prepare_payload();
        m_stream.expires_after(PATIENCE);
        // The response is captured as well because async_write only refers to it. Reading goes on
        // after the whole answer is out, so answers keep the order of the requests.
        http::async_write(m_stream, *response, [self = shared_from_this(), response](error_code error, auto) {
            error || self->m_bClosing ? self->Close() : self->Read();
        });
    }

    void Send(AnswerT answer)
    {
        const auto response = std::make_shared<http::response<http::string_body>>();
        response->result(static_cast<unsigned>(answer.m_iStatus));
        response->body() = std::move(answer.m_strBody);
        Write(response, answer.m_szType, PAGE_POLICY);
    }

    void SendFile(const std::filesystem::path& file, const char* policy)
    {
        const auto response = std::make_shared<http::response<http::file_body>>();
        error_code failure;
        response->body().open(file.c_str(), beast::file_mode::scan, failure);
        if (failure) {
            Send({404, R"({"error": "The file cannot be read."})"});
            return;
        }
        Write(response, GetFileType(file), policy);
    }

    beast::tcp_stream m_stream;
    beast::flat_buffer m_buffer;
    std::optional<http::request_parser<http::string_body>> m_parser;
    const SiteT& m_site;
    bool m_bClosing = false;
};

}  // namespace

// The order of the members matters: they go in reverse, so connections kept by pending operations
// are destroyed with the context while m_site, to which they refer, still exists.
struct ServerC::ImplT {
    SiteT m_site;
    net::io_context m_context{1};
    net::ip::tcp::acceptor m_acceptor{m_context};
    std::list<std::weak_ptr<ConnectionC>> m_connections;  ///< oldest first
    std::thread m_thread;

    void Accept()
    {
        m_acceptor.async_accept([this](error_code error, net::ip::tcp::socket socket) {
            if (!error) {
                // Finished connections are dropped first. Each accept adds one at most, so the
                // size cannot pass the limit and == is enough.
                m_connections.remove_if([](const auto& connection) { return connection.expired(); });
                if (m_connections.size() == MOST_CONNECTIONS) {
                    // Whoever holds so many must not keep the surveyor out.
                    if (const auto oldest = m_connections.front().lock()) {
                        oldest->Close();
                    }
                    m_connections.pop_front();
                }
                const auto connection = std::make_shared<ConnectionC>(std::move(socket), m_site);
                m_connections.push_back(connection);
                connection->Read();
            }
            // Also after an error: without a new accept nobody could connect any more.
            Accept();
        });
    }
};

ServerC::ServerC(const std::filesystem::path& resources, HandlerT handler) : m_pImpl(std::make_unique<ImplT>())
{
    // FindFile compares real paths, so the folder is made one here; a missing folder throws.
    m_pImpl->m_site.m_resources = std::filesystem::canonical(resources);
    m_pImpl->m_site.m_handler = std::move(handler);
}

ServerC::~ServerC()
{
    // The thread uses the context, so it has to end before the members go. There is none to join
    // when Start failed or was not called.
    m_pImpl->m_context.stop();
    if (m_pImpl->m_thread.joinable()) {
        m_pImpl->m_thread.join();
    }
}

// Returns the port, or 0 when it cannot be had. With port 0 the system picks one, and the real
// number is read back.
int ServerC::Start(int port)
{
    ImplT& impl = *m_pImpl;
    const net::ip::tcp::endpoint address(net::ip::address_v4::loopback(), static_cast<unsigned short>(port));
    error_code taken;
    impl.m_acceptor.open(address.protocol());
    impl.m_acceptor.set_option(net::socket_base::reuse_address(true));
    impl.m_acceptor.bind(address, taken);
    if (!taken) {
        impl.m_acceptor.listen(net::socket_base::max_listen_connections, taken);
    }
    if (taken) {
        return 0;
    }
    // Port and first accept come before the thread: IsOwn reads the port there, and run would
    // return at once without work.
    impl.m_site.m_iPort = impl.m_acceptor.local_endpoint().port();
    impl.Accept();
    impl.m_thread = std::thread([&impl] {
        while (!impl.m_context.stopped()) {
            try {
                // An exception leaves run but does not stop the context, so the loop goes on with
                // the other connections.
                impl.m_context.run();
            } catch (const std::exception& exception) {
                constexpr int failure = 6;
                API::Log(nullptr, failure, "Server: %s", exception.what());  // one connection less
            }
        }
    });
    return impl.m_site.m_iPort;
}

}  // namespace VLR
