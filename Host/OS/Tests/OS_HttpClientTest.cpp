/*
 * Sends requests through HttpClientC to a web server inside the test and checks the status, the
 * body delivered and what the server received. ConnectTo is static and leads the made-up host
 * names to this server, so the fixture sets it before a test and clears it afterwards. A test
 * first sets m_answer, which produces the reply to a request, and then calls Send or Upload. The
 * requests gather in m_requests and the delivered bodies in m_strBody. Logins, redirects, time
 * limits and the notice to a waiting caller are covered.
 */
#include "OS_HttpClient.h"
#include "TST_TempFolder.h"
#include "TST_WebServer.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>
#include <atomic>
#include <chrono>
#include <csignal>
#include <thread>

namespace {

const std::string body = "<measurements/>";

// Lines passed in headers have to end with \r\n themselves, because the length follows directly.
// The length is taken from the text, so the two always agree.
std::string Answer(const char* status, const std::string& headers = "", const std::string& text = "")
{
    return "HTTP/1.1 " + std::string(status) + "\r\nConnection: close\r\n" + headers +
           "Content-Length: " + std::to_string(text.size()) + "\r\n\r\n" + text;
}

class HttpClientTest : public testing::Test {
protected:
    HttpClientTest()
    {
        std::signal(SIGPIPE, SIG_IGN);  // the server's TLS writes to clients that have gone
        OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate());
    }
    ~HttpClientTest() override { OS::HttpClientC::ConnectTo("", 0, ""); }

    int Send(const char* server, bool https, OS::HttpRequestT request)
    {
        // Each piece is noted with its status, for example "404:none", so the body of an
        // intermediate answer would show up as well. The string is not cleared between requests.
        request.write = [this](int status, const char* data, std::size_t size) {
            m_strBody += std::to_string(status) + ":" + std::string(data, size);
        };
        EXPECT_TRUE(m_client.Open(server, https));
        return m_client.Send(request);
    }
    // Sends the body in pieces of at most 4 bytes: its 15 bytes go as 4, 4, 4 and 3, and then read
    // returns 0. A length above 15 announces more than read will ever deliver. The callbacks refer
    // to locals, which is possible because Send returns only when the request is over.
    int Upload(bool https, long long length = static_cast<long long>(body.size()))
    {
        std::size_t position = 0;
        OS::HttpRequestT request{.verb = "POST", .path = "/Upload/?a=1", .user = L"jürg", .password = "secret"};
        request.length = length;
        request.read = [&](char* buffer, std::size_t size) {
            const std::size_t count = std::min({size, std::size_t(4), body.size() - position});
            body.copy(buffer, count, position);
            position += count;
            return count;
        };
        // Without this the second sending after a challenge or a redirect would start at the end
        // of the body and find nothing left.
        request.rewind = [&] { position = 0; };
        return Send("dam.example", https, request);
    }

    std::function<std::string(const std::string&, bool)> m_answer;
    std::vector<std::string> m_requests;
    TST::TempFolderC m_folder;
    // It stands behind the members its callback uses, so they are built before the server and
    // destroyed after it.
    TST::WebServerC m_server{m_folder.GetPath(), [this](const std::string& request, bool tls) {
                                 m_requests.push_back(request);
                                 return m_answer(request, tls);
                             }};
    OS::HttpClientC m_client{"Vellor"};
    std::string m_strBody;
};

}  // namespace

TEST_F(HttpClientTest, GetsOverAVerifiedConnection)
{
    m_answer = [](const std::string&, bool tls) {
        return Answer("404 Not Found", "X-Tls: " + std::to_string(tls) + "\r\n", "none");
    };
    // The space, ü, # and the line break have to be escaped, while %20 stays as it is and does not
    // become %2520. An unescaped line break would end the request line and make "X: y" a header.
    EXPECT_EQ(Send("dam.example", true, {.path = "/a b/?n=Süd#1&m=%20\r\nX: y", .headers = {"X-Job: 7"}}), 404);
    EXPECT_EQ(m_strBody, "404:none");
    EXPECT_NE(m_client.GetHeaders().Find("X-Tls: 1"), -1);
    ASSERT_EQ(m_requests.size(), 1u);
    EXPECT_TRUE(m_requests[0].starts_with("GET /a%20b/?n=S%C3%BCd%231&m=%20%0D%0AX:%20y HTTP/1.1\r\n"))
        << m_requests[0];
    EXPECT_NE(m_requests[0].find("X-Job: 7\r\n"), std::string::npos);

    EXPECT_EQ(Send("other.example", true, {}), 0);  // the certificate names another host
    EXPECT_TRUE(m_client.IsCertificateRefused());
    EXPECT_FALSE(m_client.GetErrorText().IsEmpty());
    // A host name with a path or an @ in it is refused, and Send then returns 0 because there is
    // no server to talk to.
    EXPECT_FALSE(m_client.Open("dam.example/x@evil", true));
    EXPECT_EQ(m_client.Send({}), 0);
}

TEST_F(HttpClientTest, LoginAnswersAChallengeAndTheBodyIsSentAgain)
{
    m_answer = [](const std::string& request, bool) {
        return request.find("Authorization: ") == request.npos
                   ? Answer("401 Unauthorized", "WWW-Authenticate: Basic realm=\"x\"\r\n", "no")
                   : Answer("200 OK", "", "yes");
    };
    EXPECT_EQ(Upload(true), 200);
    // The "no" of the 401 must not reach the caller, only the body of the final answer.
    EXPECT_EQ(m_strBody, "200:yes");
    ASSERT_EQ(m_requests.size(), 2u);
    EXPECT_NE(m_requests[1].find("Authorization: Basic asO8cmc6c2VjcmV0\r\n"), std::string::npos) << m_requests[1];
    EXPECT_TRUE(m_requests[1].ends_with("\r\n\r\n" + body));
}

TEST_F(HttpClientTest, RedirectsLeadToHttpsAndNeverBack)
{
    m_answer = [](const std::string& request, bool tls) {
        if (!tls) {
            return Answer("301 Moved", "Location: https://dam.example/new\r\n", "moved");
        }
        return request.find("Authorization: ") == request.npos
                   ? Answer("401 Unauthorized", "WWW-Authenticate: Basic realm=\"x\"\r\n")
                   : Answer("200 OK", "", "yes");
    };
    EXPECT_EQ(Upload(false), 200);
    EXPECT_EQ(m_strBody, "200:yes");
    // One request without TLS, one that gets the 401 and one with the login. The method stays POST
    // and the body goes along, though a 301 allows a client to change to GET.
    ASSERT_EQ(m_requests.size(), 3u);
    EXPECT_TRUE(m_requests[2].starts_with("POST /new "));
    EXPECT_TRUE(m_requests[2].ends_with("\r\n\r\n" + body));
    EXPECT_TRUE(m_client.IsLedAway());

    // Here only the scheme changes and the path stays, which does not count as being led away.
    m_answer = [](const std::string&, bool tls) {
        return tls ? Answer("200 OK") : Answer("301 Moved", "Location: https://dam.example/Upload/?a=1\r\n");
    };
    EXPECT_EQ(Upload(false), 200);
    EXPECT_FALSE(m_client.IsLedAway());

    // A path that still ends in the Upload folder counts as the same place, even below another
    // folder. The root does not, nor does an address that names the folder only in its query.
    const std::pair<std::string, bool> places[] = {
        {"/2/Upload?a=1", false}, {"/?a=1", true}, {"/login?next=/Upload/?a=1", true}};
    for (const auto& [place, isLedAway] : places) {
        m_answer = [&place](const std::string& request, bool) {
            return request.starts_with("POST /Upload/") ? Answer("308 Moved", "Location: " + place + "\r\n")
                                                        : Answer("200 OK");
        };
        EXPECT_EQ(Upload(true), 200);
        EXPECT_EQ(m_client.IsLedAway(), isLedAway) << place;
    }

    m_requests.clear();
    // A redirect from HTTPS to plain HTTP is not followed: the caller gets the 302 itself, and the
    // server sees a single request.
    m_answer = [](const std::string&, bool) { return Answer("302 Found", "Location: http://dam.example/\r\n"); };
    EXPECT_EQ(Upload(true), 302);
    EXPECT_EQ(m_requests.size(), 1u);

    m_requests.clear();
    m_answer = [](const std::string& request, bool) {
        return request.find("other.example") == request.npos
                   ? Answer("302 Found", "Location: https://other.example/\r\n")
                   : Answer("401 Unauthorized", "WWW-Authenticate: Basic realm=\"x\"\r\n");
    };
    Upload(false);  // login data are for one server only
    for (const std::string& request : m_requests) {
        EXPECT_EQ(request.find("Authorization"), request.npos);
    }
}

TEST_F(HttpClientTest, GivesUpOnSilenceAndOnABodyThatEndsEarly)
{
    OS::HttpClientC::ConnectTo("127.0.0.1", m_server.GetPort(), m_server.GetCertificate(), 1);
    m_answer = [](const std::string&, bool) { return ""; };
    EXPECT_EQ(Send("dam.example", false, {}), 0);
    EXPECT_FALSE(m_client.GetErrorText().IsEmpty());
    // 1000 bytes are announced but only 15 come, so the request can't be completed and must not
    // count as sent.
    EXPECT_EQ(Upload(false, 1000), 0);
    EXPECT_EQ(m_strBody, "");
}

TEST_F(HttpClientTest, GivesUpOnAnAnswerInDrops)
{
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    // The port stays 0, so the system picks a free one. The getsockname call below writes it into
    // this address, from where ConnectTo takes it.
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(server, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(server, 1), 0);
    getsockname(server, reinterpret_cast<sockaddr*>(&address), &size);
    std::thread drops([server] {
        const int client = accept(server, nullptr, nullptr);
        // There is no Content-Length, so this answer ends only with the connection. Three bytes
        // every 100 ms keep it from ever being silent, so only a limit on the whole answer can end
        // it.
        std::string part = "HTTP/1.1 200 OK\r\n\r\n";
        while (send(client, part.data(), part.size(), MSG_NOSIGNAL) > 0) {
            part = "...";
            std::this_thread::sleep_for(std::chrono::milliseconds(100));
        }
        close(client);
    });
    OS::HttpClientC::ConnectTo("127.0.0.1", ntohs(address.sin_port), m_server.GetCertificate(), 1);
    ASSERT_TRUE(m_client.Open("dam.example", false));
    EXPECT_EQ(m_client.Send({}), 0);
    // Closing has to come before join: the thread leaves its loop only when send fails, and
    // MSG_NOSIGNAL makes that an error instead of a signal.
    m_client.Close();
    drops.join();
    close(server);
}

TEST_F(HttpClientTest, TellsWhileTheCallerWaits)
{
    std::atomic<int> told = 0;
    OS::HttpClientC::SetWaiting([&told] { ++told; });
    m_answer = [](const std::string&, bool) { return Answer("200 OK"); };
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(Send("dam.example", true, {}), 200);
    // At most one notice per full 500 ms is allowed, so an answer after 80 ms has to come without
    // any.
    EXPECT_LE(told.load(), (std::chrono::steady_clock::now() - start) / std::chrono::milliseconds(500))
        << "an answer at once lets nothing flicker";
    told = 0;
    m_answer = [&told](const std::string&, bool) {
        // The server holds its answer back until two notices have come, but for about 10 seconds
        // at most, so a missing notice fails the test instead of blocking it.
        for (int i = 0; i < 1000 && told < 2; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return Answer("200 OK");
    };
    EXPECT_EQ(Send("dam.example", true, {}), 200);
    EXPECT_GE(told, 2);
    // The function refers to a local of this test and is kept in a static place, so it has to go
    // before the test returns.
    OS::HttpClientC::SetWaiting({});
}
