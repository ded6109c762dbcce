/*
 * Tests the text protocol between instrument and office: reading and writing single lines, packing
 * sets, measurements and screen messages, cutting lines out of a byte stream, and the handler that
 * sends one message at a time. Packed messages are compared as exact strings, by the data between
 * the colon and the checksum. The handler tests replace the line by a lambda that notes what is
 * written and can pretend to be cut, and feed the answers in by hand, so the order of calls in
 * each test matters.
 */
#include "FWT_LineReader.h"
#include "FWT_Message.h"
#include "FWT_MonitoringSet.h"
#include "FWT_PositionMeasData.h"
#include "FWT_ResectionData.h"
#include "FWT_ResectionSet.h"
#include "FWT_SyncComHandler.h"
#include "GMAT_DateTime.h"
#include "GUI_MessageDialog.h"

#include <gtest/gtest.h>

// Checksums were computed in Python: functools.reduce(operator.xor, line[1:].encode()).

namespace {

using FWT::Message;

Message Read(const std::string& line)
{
    Message message;
    EXPECT_TRUE(message.Read(line)) << line;
    return message;
}

/// The data alone.
std::string GetData(const Message& message)
{
    const std::string line = message.GetAscii();
    // The first colon ends the header and the last star begins the checksum, so
    // "%FWS,12,34:a,b*53" gives "a,b" and a star within the data would stay.
    const std::size_t begin = line.find(':') + 1;
    return line.substr(begin, line.rfind('*') - begin);
}

TEST(FarwatchMessage, ReadsWhatTheOfficeSends)
{
    struct CaseT {
        const char* m_szLine;
        bool m_bRead;
        std::string m_strAnswer;  ///< empty: none
    };
    // A missing checksum is accepted, a wrong or empty one is not. A refused line can turn the
    // message into its own answer, with the refused id and a code as data: 1 for the checksum, 4
    // for an id that is 0, too large or no number, 5 for a transaction number that is too large.
    const CaseT cases[] = {
        {"%FWS,12,34:a,b*53", true, ""},
        {"%FWS,12,34:a,b", true, ""},
        {"%FWS,12,34:a,b*52", false, "%FWR,1,34:12,1*51\r\n"},
        {"%FWS,12,34:a,b*", false, "%FWR,1,34:12,1*51\r\n"},
        {"%FWS,0,34:", false, "%FWR,1,0:0,4*50\r\n"},
        {"%FWS,65536,34:", false, "%FWR,1,0:0,4*50\r\n"},
        {"%FWS,letters,34:", false, "%FWR,1,0:0,4*50\r\n"},
        {"%FWS,12,65536:", false, "%FWR,1,0:12,5*62\r\n"},
        {"%FWS,12", true, ""},
        {"%FWS", false, ""},
        {"%FXS,12,34:a,b", false, ""},
        {"", false, ""},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szLine);
        Message message;
        EXPECT_EQ(message.Read(c.m_szLine), c.m_bRead);
        EXPECT_EQ(!message.IsEmpty() && message.IsResponse() ? message.GetAscii() : "", c.m_strAnswer);
    }
    // The empty parameter in the middle is kept, the one after the last comma is not. The two
    // commas more than in "a,b" cancel out under XOR, hence the same checksum 53.
    const Message message = Read("%FWS,12,34:a,,b,*53");
    EXPECT_TRUE(message.IsSetter());
    EXPECT_EQ(message.GetTransactionId(), 34);
    EXPECT_EQ(message.GetParams(), (std::vector<std::string>{"a", "", "b"}));
}

TEST(FarwatchMessage, SetsComeAndGoTheSame)
{
    // The last character of the name comes as two surrogates of three bytes each, not as one UTF-8
    // sequence of four. Reading joins them to U+1F600, and writing must split them again for the
    // strings to be equal.
    const std::string dam = "Gef\xC3\xA4lle \xED\xA0\xBD\xED\xB8\x80,0,1,0,60,1,0.025,1,2,2,600,ROUND,M1,M2";
    std::shared_ptr<FWT::MonitoringSet> set;
    ASSERT_TRUE(Message::UnPackMonitoringSet(Read("%FWS,10,1:" + dam), set));
    EXPECT_EQ(set->GetName(), L"Gefälle \U0001F600");
    EXPECT_TRUE(set->GetSleepOn());
    EXPECT_TRUE(set->IsMasterReflector("M2"));
    Message message;
    Message::PackMonitoringSet(message, *set);
    EXPECT_EQ(GetData(message), dam);

    const std::string firm = "Firm,0,1,0,5,3600,1,0.0002,0.025,0.030,3,1,0";
    std::shared_ptr<FWT::ResectionSet> resection;
    ASSERT_TRUE(Message::UnPackResectionSet(Read("%FWS,13,1:" + firm), resection));
    Message::PackResectionSet(message, *resection);
    EXPECT_EQ(GetData(message), firm);

    std::shared_ptr<FWT::Position> position;
    ASSERT_TRUE(Message::UnPackPosition(Read("%FWS,11,1:P1,12.5,7.25,10,ROUND"), position));
    EXPECT_EQ(position->GetCoordinates().GetNorthing(), 7.25);
    Message::PackMonitoringPosition(message, *position);
    EXPECT_EQ(GetData(message), "P1,12.500,7.250,10.000,ROUND");
}

TEST(FarwatchMessage, WhatDescribesNothingIsRefused)
{
    std::shared_ptr<FWT::MonitoringSet> set;
    std::shared_ptr<FWT::ResectionSet> resection;
    std::shared_ptr<FWT::Position> position;
    // The first line lacks its last field; the second has it, but its name holds a UTF-8 lead byte
    // without a continuation.
    EXPECT_FALSE(Message::UnPackMonitoringSet(Read("%FWS,10,1:Dam,2,0,1,5,1,0.000,0,0,1,600"), set));
    EXPECT_FALSE(Message::UnPackMonitoringSet(Read("%FWS,10,1:D\xC3(m,2,0,1,5,1,0.000,0,0,1,600,ROUND"), set));
    EXPECT_FALSE(Message::UnPackResectionSet(Read("%FWS,13,1:F,0,1,0,5,3600,1,0,0,0,3,1"), resection));
    EXPECT_FALSE(Message::UnPackPosition(Read("%FWS,11,1:P1,12.5,7.25,10"), position));
    // The same character is accepted as a surrogate pair above; as one sequence of four bytes it
    // makes the name refused.
    EXPECT_FALSE(Message::UnPackPosition(Read("%FWS,11,1:\xF0\x9F\x98\x80,1,2,3,ROUND"), position));

    // No telescope is sent to a place that is no number.
    ASSERT_TRUE(Message::UnPackPosition(Read("%FWS,11,1:P1,nan,inf,0x10,ROUND"), position));
    // The position is unpacked all the same, with 0.0 for each such value; hexadecimal doesn't
    // count as a number either.
    EXPECT_EQ(position->GetCoordinates().GetEasting(), 0.0);
    EXPECT_EQ(position->GetCoordinates().GetNorthing(), 0.0);
    EXPECT_EQ(position->GetCoordinates().GetHeight(), 0.0);
}

TEST(FarwatchMessage, TellsWhatWasMeasured)
{
    FWT::PositionMeasData data;
    data.m_strName = "P1";
    data.m_dEasting = 1040.00004;
    data.m_dNorthing = -7.5;
    data.m_dHeight = 100.25;
    data.m_dHz = 1.5;
    data.m_dV = 1.25;
    data.m_dSlopeDistance = 40.0;
    data.m_dTime = GMAT::ComposeDateTime(2024, 3, 5, 7, 8, 9);
    data.m_strSerialNumber = "77";
    Message message;
    message.SetTransactionId(9);
    Message::PackPositionMeasured(message, data);
    EXPECT_EQ(message.GetId(), 12);
    EXPECT_EQ(message.GetTransactionId(), 9);
    EXPECT_EQ(GetData(message), "P1,00,1040.0000,-7.5000,100.2500,1.50000000,1.25000000,40.0000,240305070809,77");

    data.m_iKind = FWT::PositionMeasData::PK_Resection;
    data.m_uCode = 5;
    // The year takes two places and is padded with a space, not a zero: 2105 becomes " 5", whereas
    // 2024 above became "24".
    data.m_dTime = GMAT::ComposeDateTime(2105, 12, 31, 23, 59, 59);
    Message::PackPositionMeasError(message, data);
    EXPECT_EQ(message.GetId(), 15);
    // Coordinates, angles and distance go out as plain 0 although data still holds them from the
    // first half.
    EXPECT_EQ(GetData(message), "P1,05,0,0,0,0,0,0, 51231235959,77");

    FWT::ResectionResultsData result;
    result.m_strStation = "S1";
    result.m_iResult = FWT::ResectionResultsData::RI_Done;
    result.m_uChecks = FWT::ResectionResultsData::RC_Height;
    result.m_dScale = 1.0000025;
    Message::PackResectionResult(message, result);
    EXPECT_EQ(GetData(message),
              "1,S1,0.00000000,-1.0000,-1.0000,-1.0000,4,-1.00000000,-1.00000,-1.00000,-1.00000,1.000002500000");
}

TEST(FarwatchMessage, TellsWhatTheScreenAsks)
{
    GUIEx::MessageAutocloser::MessageData data;
    data.AppId = 2299;
    data.Nr = 8002;
    data.Type = GUI::MessageDialogC::MT_Question;
    data.Time = GMAT::ComposeDateTime(2024, 3, 5, 7, 8, 9);
    data.Text = L"Measure on\r\nat the Gefälle?";
    // The keys go out as a bit mask with F1 as bit 0: F4 is 8 and F6 is 32, which makes the 40
    // expected below.
    data.AllowedKeys.set(GUI::F4).set(GUI::F6);
    data.KeyTexts = {"Yes", "No"};
    Message message;
    Message::PackMessageRaised(message, data);
    EXPECT_EQ(message.GetId(), 19);
    // The line break within the text becomes one backslash. The message for closing repeats the
    // first five values, without text and keys.
    EXPECT_EQ(GetData(message), "2,8002,2299,240305070809,40,\"Measure on\\at the Gef\xC3\xA4lle?\",Yes,No");
    Message::PackMessageClosed(message, data);
    EXPECT_EQ(message.GetId(), 20);
    EXPECT_EQ(GetData(message), "2,8002,2299,240305070809,40");
}

TEST(FarwatchLineReader, FindsLinesInNoise)
{
    FWT::LineReader reader;
    reader.Take("noise\r\n\xFF%FWQ,");
    reader.Take("2,1:\r\n%FWQ,3,1:\r%FWQ,4");
    // A lone LF ends no line, so "%FWQ,4" doesn't arrive on its own, and the long run after it
    // must not keep the reader from finding the next line.
    reader.Take("\n" + std::string(100'000, '%') + "\r\n%FWQ,5,1:\r\n");
    std::string lines;
    while (const auto line = reader.TakeLine()) {
        // Longer lines are taken but not noted, so the test leaves open whether the long run is
        // delivered.
        lines += line->size() < 20 ? *line + " " : "";
    }
    EXPECT_EQ(lines, "%FWQ,2,1: %FWQ,3,1: %FWQ,5,1: ");
}

/// The wire, and an office that answers as told.
class FarwatchSyncTest : public testing::Test {
protected:
    // The data is a running number, so "12=1" in the notes means id 12, made first. The
    // transaction number is the same for all, which lets a late answer to one look like the answer
    // to the next of the same id.
    Message Make(int id)
    {
        Message message;
        message.SetId(static_cast<std::uint16_t>(id));
        message.SetTransactionId(7);
        message.SetResponse();
        message.PackMessageData(std::to_string(++m_iSent));
        return message;
    }
    void Send(int id) { m_handler.Send(Make(id)); }
    bool Answer(const std::string& line)
    {
        Message message = Read(line);
        return m_handler.Process(message);
    }
    std::string TakeWritten() { return std::exchange(m_strWritten, ""); }

    bool m_bIsCut = false;
    int m_iSent = 0;
    std::string m_strWritten;
    // Writes are noted even while the line is cut; the returned false is what tells the handler
    // that nothing went out. The 4 is how many messages it keeps, the one on the line included.
    FWT::SyncComHandler m_handler{[this](const Message& message) {
                                      m_strWritten += std::to_string(message.GetId()) + "=" + GetData(message) + " ";
                                      return !m_bIsCut;
                                  },
                                  4};
};

TEST_F(FarwatchSyncTest, OneAfterTheOther)
{
    Send(12);
    Send(5);
    Send(5);
    EXPECT_EQ(TakeWritten(), "12=1 ");
    // The new position is number 4 and waits at the end; what is written again is number 1, still
    // unanswered.
    Send(12);
    EXPECT_EQ(TakeWritten(), "12=1 ") << "a measured position tries the line again";
    EXPECT_FALSE(Answer("%FWR,1,7:12,1"));
    EXPECT_EQ(TakeWritten(), "12=1 ") << "it came damaged";
    EXPECT_FALSE(Answer("%FWR,1,8:12,0"));
    EXPECT_EQ(TakeWritten(), "1=1,5 ") << "the answer to something else";
    EXPECT_FALSE(Answer("%FWR,1,7:12,0"));
    EXPECT_EQ(TakeWritten(), "5=2 ");
    EXPECT_FALSE(Answer("%FWQ,3,1:"));
    // The answer to 3 is the count of messages waiting, here numbers 2, 3 and 4. Number 2, which
    // is on the line, is then written again.
    EXPECT_EQ(TakeWritten(), "3=3 5=2 ");
    EXPECT_FALSE(Answer("%FWS,12,1:"));
    EXPECT_EQ(TakeWritten(), "1=12,7 ");
    EXPECT_FALSE(Answer("%FWR,1,7:5,0"));
    EXPECT_FALSE(Answer("%FWR,1,7:5,6")) << "refused, so it was received";
    EXPECT_TRUE(Answer("%FWR,1,7:12,0"));
    // The last answer empties the queue, and the count goes out once more as 3=0. In
    // ASilentOfficeLosesTheOldestOnly, where the office hasn't asked for it, the queue empties
    // without that.
    EXPECT_EQ(TakeWritten(), "5=3 12=4 3=0 ");
}

TEST_F(FarwatchSyncTest, AfterARestartTheLineGetsOneAtATimeToo)
{
    // Braces evaluate from left to right, so the three are numbered 1, 2 and 3 in this order.
    m_handler.Restore({Make(12), Make(12), Make(12)});
    EXPECT_EQ(TakeWritten(), "12=1 ");
    EXPECT_FALSE(Answer("%FWR,1,7:12,0"));
    EXPECT_EQ(TakeWritten(), "12=2 ");
}

TEST_F(FarwatchSyncTest, ASilentOfficeLosesTheOldestOnly)
{
    for (int i = 0; i < 7; ++i) {
        Send(5);
    }
    for (int i = 0; i < 3; ++i) {
        EXPECT_FALSE(Answer("%FWR,1,7:5,0"));
    }
    EXPECT_TRUE(Answer("%FWR,1,7:5,0"));
    // Seven are sent and four kept: number 1 is on the line and stays, so 2, 3 and 4 make room for
    // 5, 6 and 7.
    EXPECT_EQ(TakeWritten(), "5=1 5=5 5=6 5=7 ");
}

TEST_F(FarwatchSyncTest, NothingIsConfirmedThatNeverWentOut)
{
    Send(12);
    Send(12);
    m_bIsCut = true;
    // This confirms number 1, but number 2 then fails to go out. The same answer coming again fits
    // number 2 by id and transaction number and must still not remove it, hence the one pending
    // message.
    EXPECT_FALSE(Answer("%FWR,1,7:12,0"));
    m_bIsCut = false;
    EXPECT_FALSE(Answer("%FWR,1,7:12,0")) << "a late one for the first";
    EXPECT_EQ(m_handler.GetPendingMessages(), 1U);
    EXPECT_TRUE(Answer("%FWR,1,7:12,0"));
}

}  // namespace
