#include "VLR_Server.h"

#include "GUI_Screen.h"

#include <httplib.h>

#include <atomic>
#include <future>
#include <thread>

namespace VLR {
namespace {

/// As the default of the HTTP library, but without sharing the port: a second program has to notice that it is taken.
void SetSocketOptions(socket_t socket)
{
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
}

}  // namespace

struct ServerC::ImplT {
    httplib::Server m_server;
    HandlerT m_handler;
    std::thread m_thread;
    std::atomic<bool> m_bEnding = false;
    int m_iPort = 0;

    bool IsOwn(const std::string& host) const
    {
        const std::string port = ":" + std::to_string(m_iPort);
        return host == "127.0.0.1" + port || host == "localhost" + port;
    }

    bool IsAllowed(const httplib::Request& request) const
    {
        const std::string origin = request.get_header_value("Origin");
        return IsOwn(request.get_header_value("Host")) &&
               (origin.empty() || (origin.starts_with("http://") && IsOwn(origin.substr(7))));
    }

    void Answer(const httplib::Request& request, httplib::Response& response, const std::string& body = "")
    {
        // The promise is shared, because a request that nobody waits for any more may still run.
        const auto answer = std::make_shared<std::promise<AnswerT>>();
        auto result = answer->get_future();

        RequestT handed{request.method, request.path, body, [parameters = request.params](const char* name) {
                            const auto found = parameters.find(name);
                            return found == parameters.end() ? std::string() : found->second;
                        }};
        GUI::ScreenC::Instance()->PostRequest(
            [answer, handed = std::move(handed), handler = m_handler] { answer->set_value(handler(handed)); });

        while (result.wait_for(std::chrono::milliseconds(100)) != std::future_status::ready) {
            if (m_bEnding) {
                response.status = 503;
                return;
            }
        }
        AnswerT given = result.get();
        response.status = given.m_iStatus;
        response.set_content(std::move(given.m_strBody), given.m_szType);
    }
};

ServerC::ServerC(const std::filesystem::path& resources, HandlerT handler) : m_pImpl(std::make_unique<ImplT>())
{
    ImplT& impl = *m_pImpl;
    impl.m_handler = std::move(handler);

    httplib::Server& server = impl.m_server;
    server.set_socket_options(SetSocketOptions);
    server.set_keep_alive_max_count(1000000);
    server.set_payload_max_length(16 << 20);
    server.set_mount_point("/", (resources / "page").string(), {{"Cache-Control", "no-cache"}});
    server.set_mount_point("/resources", resources.string());
    server.set_default_headers(
        {{"X-Content-Type-Options", "nosniff"},
         {"Content-Security-Policy", "default-src 'self'; img-src 'self' data:; style-src 'self' 'unsafe-inline'"}});
    server.set_pre_routing_handler([&impl](const httplib::Request& request, httplib::Response& response) {
        if (impl.IsAllowed(request)) {
            return httplib::Server::HandlerResponse::Unhandled;
        }
        response.status = 403;
        response.set_content("Only the page of this program may use this address.\n", "text/plain");
        return httplib::Server::HandlerResponse::Handled;
    });
    server.Get(".*", [&impl](const httplib::Request& request, httplib::Response& response) {
        impl.Answer(request, response);
    });
    // Read piece by piece: what curl sends says that it is a form, and the library refuses forms above 8 KiB.
    server.Post(".*", [&impl](const httplib::Request& request, httplib::Response& response,
                              const httplib::ContentReader& read) {
        std::string body;
        if (read([&body](const char* data, std::size_t size) {
                body.append(data, size);
                return true;
            })) {
            impl.Answer(request, response, body);
        }
    });
}

ServerC::~ServerC()
{
    m_pImpl->m_bEnding = true;
    m_pImpl->m_server.stop();
    if (m_pImpl->m_thread.joinable()) {
        m_pImpl->m_thread.join();
    }
}

int ServerC::Start(int port)
{
    ImplT& impl = *m_pImpl;
    constexpr const char* loopback = "127.0.0.1";

    if (port == 0) {
        impl.m_iPort = std::max(impl.m_server.bind_to_any_port(loopback), 0);
    } else if (impl.m_server.bind_to_port(loopback, port)) {
        impl.m_iPort = port;
    }
    if (impl.m_iPort != 0) {
        impl.m_thread = std::thread([&impl] { impl.m_server.listen_after_bind(); });
    }
    return impl.m_iPort;
}

}  // namespace VLR
