/*
 * Takes a server, its accepted peer and a logging client through one local session on a single
 * thread: early calls, connecting, a small exchange, then a send that times out because nobody
 * reads. The sockets are shared throughout, so each stage relies on the state left before it.
 */
#include "BSS_NET_Socket.h"

#include "TST_FreePort.h"

#include <gtest/gtest.h>

namespace {

class HeardC : public QRT::SocketLoggerI {
public:
    void Log(int /*level*/, const char* format, std::initializer_list<API::FormatArgumentC> arguments) override
    {
        StringC line;
        line.FormatArguments(format, arguments);
        m_lines += line.ToUtf8() + ";";
    }

    std::string m_lines;
};

TEST(Socket, ConnectsTalksAndGivesUp)
{
    constexpr int patience = 60'000;  // milliseconds
    constexpr int little = 100;
    const TST::FreePortC port;
    HeardC heard;
    QRT::SocketServerC server;
    QRT::SocketC accepted;
    // Declared after heard, so it is destroyed first and its logger pointer never dangles.
    QRT::SocketClientC client(&heard);
    ASSERT_EQ(server.PrepareSocket(L"", port.Get(), true), CPI::RC_OK);
    EXPECT_EQ(server.CheckForNewConnection(accepted), CPI::RC_TIMEOUT);
    EXPECT_EQ(client.PrepareSocket(L"", 1, true), CPI::RC_BAD_ARGUMENT);
    ASSERT_EQ(client.PrepareSocket(L"localhost", port.Get(), true), CPI::RC_OK);
    // Already true before Connect(), so this alone doesn't prove a peer.
    EXPECT_TRUE(client.IsConnected());
    ASSERT_EQ(client.Connect(), CPI::RC_OK);
    ASSERT_EQ(client.WaitForConnection(patience), CPI::RC_OK);
    ASSERT_EQ(server.CheckForNewConnection(accepted), CPI::RC_OK);
    EXPECT_EQ(accepted.GetAddress(), L"127.0.0.1");
    EXPECT_FALSE(accepted == client);

    std::string got;
    EXPECT_EQ(client.SendData("Ping", patience), CPI::RC_OK);
    EXPECT_EQ(accepted.ReadData(got, patience), CPI::RC_OK);
    EXPECT_EQ(got, "Ping");
    // "Ping" is consumed; unlike the send timeout below, this one leaves the connection open.
    EXPECT_EQ(accepted.ReadData(got, 0), CPI::RC_TIMEOUT);
    EXPECT_TRUE(accepted.IsConnected());

    // A peer that takes nothing.
    heard.m_lines.clear();
    // This thread can't read while sending, so the data must outgrow the socket buffers.
    EXPECT_EQ(client.SendData(std::string(50'000'000, 'x'), little), CPI::RC_TIMEOUT);
    EXPECT_FALSE(client.IsConnected());
    EXPECT_TRUE(heard.m_lines.ends_with("SocketC::Close(): socket closed;SocketC::SendData() timeout(100) exceeded;"))
        << heard.m_lines;
    CPI::ResultT result = CPI::RC_OK;
    // Bytes delivered before the close may still be queued; drain them to reach the disconnect.
    while (result == CPI::RC_OK) {
        result = accepted.ReadData(got, patience);
    }
    EXPECT_EQ(result, CPI::RC_NOT_CONNECTED);
    EXPECT_FALSE(accepted.IsConnected());
}

}  // namespace
