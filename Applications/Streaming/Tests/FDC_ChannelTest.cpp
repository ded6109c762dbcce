/*
 * Tests the channels that carry records out and requests in, against real sockets, pseudo
 * terminals and temporary files. Each channel test sets up m_config, calls Open and then lets
 * RunUntil turn the event loop, as connections and incoming bytes are handled there. What the
 * channel receives gathers in m_received. Most waits repeat a Send until its result changes, since
 * a peer that comes or goes is noticed only after a while. The last test feeds the request reader
 * directly, without a channel.
 */
#include "FDC_Channel.h"

#include "ABL_SerialDevice.h"
#include "FDC_ConfigModel.h"
#include "FDC_Peer.h"
#include "FDC_RemoteMessage.h"
#include "OS_EventLoop.h"
#include "OS_SerialPort.h"
#include "TST_FreePort.h"
#include "TST_FullCard.h"
#include "TST_TempFolder.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <iterator>

namespace {

using namespace std::chrono_literals;
using SteadyT = std::chrono::steady_clock;

// Gives up after 60 seconds and then returns false, so a hanging channel fails the test instead of
// blocking it.
bool RunUntil(const std::function<bool()>& done)
{
    const auto end = SteadyT::now() + 60s;
    bool isDone = false;
    // The timer does nothing itself. It wakes the loop so that done is asked again even when no
    // other event comes.
    const int wake = OS::EventLoopC::Get().StartTimer(2, 2, [] {});
    OS::EventLoopC::Get().RunUntil([&] { return (isDone = done()) || SteadyT::now() > end; });
    OS::EventLoopC::Get().StopTimer(wake);
    return isDone;
}

class ChannelTest : public testing::Test {
protected:
    // Settings other than the interface, directory and port have to be in m_config before this
    // call. A second call replaces the channel.
    void Open(unsigned kind, int port = 0)
    {
        m_config.SetStreamingInterface(kind);
        // With 1 FindStreamFile returns the path as it is set; with 0 it would look in the folder
        // of a job.
        m_config.SetStreamDirectory(1);
        m_config.SetIpPort(StringC(std::to_string(port)));
        m_pChannel = FDC::MakeChannel(m_config, [this](std::string_view bytes) { m_received += bytes; });
    }

    /// Sends until one arrives.
    bool IsHeard(const PeerC& peer)
    {
        // A single record could be sent before the channel has its receiver and be lost, so it is
        // repeated.
        return RunUntil([&] {
            m_pChannel->Send("1\r\n");
            return !peer.Read().empty();
        });
    }

    // Declared before the channel and therefore destroyed after it.
    FDC::FDCConfigC m_config{FDC::AT_Feedcast};
    std::unique_ptr<FDC::ChannelI> m_pChannel;
    std::string m_received;
};

TEST_F(ChannelTest, ServerGetsItsReceiverBack)
{
    const TST::FreePortC port;
    Open(FDC::SI_Tcp, port.Get());
    EXPECT_FALSE(m_pChannel->Send("nobody\r\n"));
    // The peer is closed at the end of each round, so the second and third show that the server
    // takes a new receiver after losing one.
    for (int time = 0; time < 3; ++time) {
        PeerC peer;
        // EISCONN means that an earlier try has already connected this socket, which counts as
        // success.
        ASSERT_TRUE(RunUntil([&] { return peer.Connect(port.Get()) || errno == EISCONN; })) << time;
        EXPECT_TRUE(IsHeard(peer)) << time;
        // One request in two writes: the pieces have to arrive complete and in order, however TCP
        // divides them.
        peer.Write("%R8Q,");
        peer.Write("3,1\r");
        EXPECT_TRUE(RunUntil([&] { return m_received == "%R8Q,3,1\r"; })) << m_received;
        m_received.clear();
        // The first peer is still connected here, so this one has to be turned away.
        PeerC second;
        EXPECT_FALSE(second.Connect(port.Get())) << "one receiver at a time";
    }
}

TEST_F(ChannelTest, ClientCallsAgain)
{
    PeerC server;
    listen(server.m_socket.Get(), 1);
    // accept is called from within the event loop, which also runs the channel. If it blocked, the
    // channel could never call.
    fcntl(server.m_socket.Get(), F_SETFL, O_NONBLOCK);
    // Has to come before Open, as the default is to be the server.
    m_config.SetIpServer(false);
    Open(FDC::SI_Tcp, server.GetPort());
    for (int time = 0; time < 3; ++time) {
        PeerC peer;
        ASSERT_TRUE(RunUntil([&] {
            // Until the channel calls, accept returns -1 and the descriptor does not count as
            // open.
            peer.m_socket = FDC::DescriptorC(accept(server.m_socket.Get(), nullptr, nullptr));
            return peer.m_socket.IsOpen();
        })) << time;
        EXPECT_TRUE(IsHeard(peer)) << time;
        peer.m_socket.Close();
        // The first records after the close may still be taken, because the sender learns of it
        // only later.
        EXPECT_TRUE(RunUntil([&] { return !m_pChannel->Send("gone\r\n"); })) << time;
    }
}

TEST_F(ChannelTest, PeerThatNeverReadsIsDroppedAndHoldsNothing)
{
    const TST::FreePortC port;
    Open(FDC::SI_Tcp, port.Get());
    PeerC deaf;
    const int small = 4096;
    // A small receive buffer, set before connecting, lets the line fill up after few records.
    setsockopt(deaf.m_socket.Get(), SOL_SOCKET, SO_RCVBUF, &small, sizeof small);
    ASSERT_TRUE(deaf.Connect(port.Get()));
    ASSERT_TRUE(RunUntil([&] { return m_pChannel->Send("first\r\n"); }));

    const std::string record(100, 'x');
    auto longest = SteadyT::duration::zero();
    // Sends until a record is refused and notes the longest single call, as a blocking Send would
    // hold up the whole event loop.
    EXPECT_TRUE(RunUntil([&] {
        const auto start = SteadyT::now();
        const bool isTaken = m_pChannel->Send(record);
        longest = std::max(longest, SteadyT::now() - start);
        return !isTaken;
    }));
    EXPECT_LT(longest, 3s) << "a wait would take five";

    // Dropping the deaf peer has to free the only place for a receiver.
    PeerC next;
    EXPECT_TRUE(RunUntil([&] { return next.Connect(port.Get()); }));
    EXPECT_TRUE(IsHeard(next));
}

TEST_F(ChannelTest, OldRecordsDoNotQueueForASlowPeer)
{
    const TST::FreePortC port;
    Open(FDC::SI_Tcp, port.Get());
    PeerC slow;
    const int room = 4096;
    setsockopt(slow.m_socket.Get(), SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
    ASSERT_TRUE(slow.Connect(port.Get()));
    int waiting = 0;
    EXPECT_TRUE(RunUntil([&] {
        // Counts only bytes that were taken while the channel was not busy; the wait ends as soon
        // as it is.
        waiting += !m_pChannel->IsBusy() && m_pChannel->Send(std::string(100, 'x')) ? 100 : 0;
        return m_pChannel->IsBusy();
    }));
    // The limit is 8192 bytes, so at most 81 records of 100 bytes may be under way.
    EXPECT_LT(waiting, 2 * room) << "beyond what the peer itself has room for";
}

TEST_F(ChannelTest, DatagramsOfStrangersAreNotHeard)
{
    const PeerC peer(SOCK_DGRAM);
    Open(FDC::SI_Udp, peer.GetPort());
    ASSERT_TRUE(m_pChannel->Send("1,2,3\r\n")) << "the first one counts";
    char record[100];
    sockaddr_in instrument{};
    socklen_t size = sizeof instrument;
    // The record has 7 bytes with its line end. The call also yields the address from which the
    // instrument sends, needed for the replies.
    EXPECT_EQ(recvfrom(peer.m_socket.Get(), record, sizeof record, 0, reinterpret_cast<sockaddr*>(&instrument), &size),
              7);
    const auto write = [&](const PeerC& from, const std::string& text) {
        const sockaddr_in to = MakeAddress(ntohs(instrument.sin_port));
        sendto(from.m_socket.Get(), text.data(), text.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof to);
    };
    // The stranger writes first, so its text would come first in m_received if it were let
    // through. The second sender has the right address but another port, and is heard: only the
    // address counts.
    write(PeerC(SOCK_DGRAM, "127.0.0.2"), "stranger");
    write(PeerC(SOCK_DGRAM), "another port");
    EXPECT_TRUE(RunUntil([&] { return !m_received.empty(); }));
    EXPECT_EQ(m_received, "another port");
}

TEST_F(ChannelTest, SerialLineInBothDirections)
{
    // A pseudo terminal stands in for the cable: the test holds this end, and the channel opens
    // the other by its name. grantpt and unlockpt have to come before that.
    const FDC::DescriptorC line(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK));
    grantpt(line.Get());
    unlockpt(line.Get());
    m_config.SetPcPort(ptsname(line.Get()));
    Open(FDC::SI_Serial);
    ASSERT_TRUE(m_pChannel->Send("1,2,3\r\n"));
    // Filled with zeros, so that what is read ends as a string for the comparison.
    char record[100]{};
    EXPECT_TRUE(RunUntil([&] { return read(line.Get(), record, sizeof record) > 0; }));
    EXPECT_STREQ(record, "1,2,3\r\n");
    EXPECT_EQ(write(line.Get(), "%R8Q,3,1\r", 9), 9);
    EXPECT_TRUE(RunUntil([&] { return m_received == "%R8Q,3,1\r"; }));

    // Nobody reads any more: records get lost, time does not.
    const auto start = SteadyT::now();
    int lost = 0;
    // 2000 records of 100 bytes make 200000 bytes, more than the unread line can hold, so some
    // have to be refused.
    for (int i = 0; i < 2000; ++i) {
        lost += m_pChannel->Send(std::string(100, 'x')) ? 0 : 1;
    }
    EXPECT_GT(lost, 0);
    // 200 seconds would be a tenth of a second for each record; the limit allows a tenth of that
    // on average.
    EXPECT_LT(SteadyT::now() - start, 20s) << "a wait for each would take 200";
}

TEST_F(ChannelTest, RemoteInterfaceIsFoundAgainAfterItWasUnplugged)
{
    m_config.SetDeviceName("RS232");
    // The line closes at the end of the first round, which is the unplugging. The second round
    // gives the same name a new line.
    for (int time = 0; time < 2; ++time) {
        const FDC::DescriptorC line(posix_openpt(O_RDWR | O_NOCTTY | O_NONBLOCK));
        grantpt(line.Get());
        unlockpt(line.Get());
        ABL::SerialDeviceC::SetPort("RS232", ptsname(line.Get()), 115200);
        // The channel is made once only, so in the second round it has to find the new line by
        // itself.
        if (m_pChannel == nullptr) {
            Open(FDC::SI_RemoteByName);
        }
        char record[100]{};
        EXPECT_TRUE(RunUntil([&] {
            m_pChannel->Send("1,2,3\r\n");
            return read(line.Get(), record, sizeof record) > 0;
        })) << time;
    }
    // SetPort is static, so the entry would otherwise outlast this test.
    ABL::SerialDeviceC::SetPort("RS232", "", 0);
}

TEST_F(ChannelTest, CardThatIsTakenOutGetsNothing)
{
    const TST::TempFolderC folder;
    const auto card = folder.GetPath() / "Card", elsewhere = folder.GetPath() / "Elsewhere";
    std::filesystem::create_directory(card);
    m_config.SetStreamFile(StringC((card / "Stream.log").string()));
    Open(FDC::SI_File);
    EXPECT_TRUE(m_pChannel->Send("1\r\n"));
    // Renaming the folder takes the path away while an open file would still accept writes, so the
    // channel has to notice more than a failed write.
    std::filesystem::rename(card, elsewhere);
    EXPECT_FALSE(m_pChannel->Send("2\r\n"));
    std::filesystem::rename(elsewhere, card);
    // Refused tries must not leave anything in the file either, as the content is compared below.
    EXPECT_TRUE(RunUntil([&] { return m_pChannel->Send("3\r\n"); }));
    std::ifstream file(card / "Stream.log", std::ios::binary);
    // Record 2 is missing, and of each line end only the carriage return is in the file.
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), "1\r3\r");
}

TEST_F(ChannelTest, FileGoesOnWhereItEnded)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "Stream.log";
    // The stream is a temporary, so the text is written and the file closed before the channel
    // opens it.
    std::ofstream(path) << "before\r";
    m_config.SetStreamFile(StringC(path.string()));
    Open(FDC::SI_File);
    EXPECT_TRUE(m_pChannel->Send("1\r\n"));
    EXPECT_TRUE(m_pChannel->Send("2\r\n"));
    std::ifstream file(path, std::ios::binary);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), "before\r1\r2\r");

    // The folder does not exist and is not created, so the record is refused.
    m_config.SetStreamFile(StringC((folder.GetPath() / "missing" / "Stream.log").string()));
    Open(FDC::SI_File);
    EXPECT_FALSE(m_pChannel->Send("3\r\n"));
}

TEST_F(ChannelTest, FullCardLeavesNoHalfRecord)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "Stream.log";
    m_config.SetStreamFile(StringC(path.string()));
    Open(FDC::SI_File);
    const std::string record(30, '1');

    int taken = 0;
    {
        // Each record takes 31 bytes in the file: three make 93 and fit into 100, a fourth would
        // need 124.
        const TST::FullCardC card(100);
        // The bound of 5 ends the loop should the card never get full.
        while (taken < 5 && m_pChannel->Send(record + "\r\n")) {
            ++taken;
        }
    }
    EXPECT_EQ(taken, 3);

    // There is room again.
    EXPECT_TRUE(RunUntil([&] { return m_pChannel->Send("2\r\n"); }));
    std::ifstream file(path, std::ios::binary);
    // Seven bytes of the fourth record would still have fitted; none of them may stand between the
    // third and the last one.
    const std::string whole = record + "\r";
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}), whole + whole + whole + "2\r");
}

TEST(RemoteMessage, RequestsHoweverTheyArrive)
{
    struct CaseT {
        const char* m_szName;
        std::string m_bytes;
        std::string m_requests;  ///< id, number and parameters
    };
    // An unknown command is reported as 9, be it 12, -1 or 0, so that it can be answered, and a
    // missing number as 0. A line feed alone does not end a request: in that case only the last
    // start before the carriage return counts.
    const CaseT cases[] = {
        {"a plain one", "%R8Q,3,17\r", "3 17 ;"},
        {"with blanks and parameters", "%R8Q, 6 , 2 :3:4\r", "6 2 3:4;"},
        {"noise in front, line feeds behind", "abc\r\n%R8Q,1,1\r\n%R8Q,2,2\r\n", "1 1 ;2 2 ;"},
        {"ended by a line feed alone", "%R8Q,1,1\n%R8Q,2,2\r", "2 2 ;"},
        {"unknown commands", "%R8Q,12,5\r%R8Q,-1,6\r%R8Q,0,7\r", "9 5 ;9 6 ;9 7 ;"},
        {"no request at all", "%R1Q,3,1\r%R8Q,x\r%\r", ""},
        {"no number", "%R8Q,4\r", "4 0 ;"},
        {"endless, and a good one after it", "%R8Q,3,8" + std::string(400, 'x') + "\r%R8Q,3,9\r", "3 8 long;3 9 ;"},
    };
    for (const CaseT& c : cases) {
        // Single bytes split the input at every place, 7 cuts through the middle of requests, and
        // 256 passes the short cases whole but still divides the endless one.
        for (const std::size_t piece : {std::size_t(1), std::size_t(7), std::size_t(256)}) {
            // A new reader for each run, since it keeps an unfinished request from one Take to the
            // next.
            FDC::RequestReaderC reader;
            std::string requests;
            for (std::size_t at = 0; at < c.m_bytes.size(); at += piece) {
                for (const auto& request : reader.Take(std::string_view(c.m_bytes).substr(at, piece))) {
                    // A request that is too long keeps its id and number, with "long" standing
                    // here for its parameters.
                    requests += std::to_string(request.m_iId) + " " + std::to_string(request.m_uNumber) + " " +
                                (request.m_bTooLong ? "long" : request.m_strParameters) + ";";
                }
            }
            EXPECT_EQ(requests, c.m_requests) << c.m_szName << " in pieces of " << piece;
        }
    }
}

}  // namespace
