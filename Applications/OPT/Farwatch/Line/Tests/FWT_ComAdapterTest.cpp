/*
 * Tests the backup log of the communication adapter, the order in which raised messages get the
 * function keys, and the automatic answer to open dialogs. The fixture sends messages and reads
 * back from the log, by way of the session guard, the measurements that a restart would send
 * again. One of the message tests works on a subclass that writes its callbacks into a string, the
 * other opens real dialogs and lets a timer answer them.
 */
#include "FWT_BackupLog.h"
#include "FWT_ComAdapter.h"
#include "FWT_Message.h"
#include "FWT_SessionGuard.h"
#include "GUI_MessageDialog.h"
#include "TST_FullCard.h"
#include "TST_Screen.h"

#include <filesystem>

namespace {

using FWT::Message;

/// The line ends nowhere.
class FarwatchSilentOffice : public TST::ScreenTestC {
protected:
    ~FarwatchSilentOffice() override { m_com.SetBackup(StringC()); }

    void Send(FWT::ComAdapter& com, int id, const std::string& data)
    {
        Message message;
        message.SetId(static_cast<std::uint16_t>(id));
        message.SetResponse();
        message.PackMessageData(data);
        com.Send(message);
    }
    /// What the next start sends again.
    std::string ReadLost() const
    {
        std::string lost;
        const FWT::SessionGuard& guard = *FWT::SessionGuard::Instance();
        FWT::BackupLog::Read(guard.GetBackupPath(), guard.GetLastMessage(), [&lost](const std::string& line) {
            Message message;
            // Other kinds of message in the log are passed over, so the long states of the first
            // test don't show up in the result.
            if (message.Read(line) && message.GetId() == Message::MSG_PositionMeasured) {
                // The space after each name keeps "1 2 " apart from "12 ".
                lost += message.GetParams().front() + " ";
            }
        });
        return lost;
    }

    const StringC m_strPath{(m_folder.GetPath() / "RemoteLogs/Dam.log").string()};
    FWT::ComAdapter m_com;
};

TEST_F(FarwatchSilentOffice, ItsLogStaysShortAndLosesNoMeasurement)
{
    m_com.SetSync(true);
    m_com.SetBackup(m_strPath);
    Send(m_com, Message::MSG_PositionMeasured, "delivered");
    m_com.Reset();
    // What was sent before the Reset is no longer due for sending again.
    EXPECT_EQ(ReadLost(), "");

    const std::string long4K(4000, 'x');
    std::uintmax_t longest = 0;
    std::string measured;
    for (int i = 0; i < 15; ++i) {
        const std::string name = std::to_string(i);
        Send(m_com, Message::MSG_PositionMeasured, name);
        measured += name + " ";
        // Each round adds about 4 million bytes, 15 x 1000 x 4000 = 60 million in all. The limit
        // below can hold just if the log is shortened on the way, while all 15 names stay.
        for (int k = 0; k < 1000; ++k) {
            Send(m_com, Message::MSG_MeasuringState, long4K);
        }
        longest = std::max(longest, std::filesystem::file_size(m_strPath.ToUtf8()));
    }
    EXPECT_LT(longest, 25'000'000U) << "of 60 million bytes";
    EXPECT_EQ(ReadLost(), measured);
}

TEST_F(FarwatchSilentOffice, AFullCardLosesNoneThatCouldBeSentAgain)
{
    m_com.SetSync(true);
    m_com.SetBackup(m_strPath);
    Send(m_com, Message::MSG_PositionMeasured, "before");
    {
        // The room left is 3 bytes, too little for a further message. Both sends in this block
        // must therefore be kept elsewhere than in the file, and turn up in their order once the
        // card has room again.
        const TST::FullCardC card(std::filesystem::file_size(m_strPath.ToUtf8()) + 3);
        Send(m_com, Message::MSG_PositionMeasured, "full");
        Send(m_com, Message::MSG_PositionMeasured, "still");
        EXPECT_EQ(ReadLost(), "before ");
    }
    Send(m_com, Message::MSG_PositionMeasured, "after");
    EXPECT_EQ(ReadLost(), "before full still after ");
}

/// Tells nobody, and notes what it would have told.
class NotedMessagesC : public GUIEx::MessageAutocloser {
public:
    void OnMessageRaised(const MessageData& message) override { m_strTold += "+" + std::to_string(message.Nr) + " "; }
    void OnMessageClosed(const MessageData& message) override { m_strTold += "-" + std::to_string(message.Nr) + " "; }

    std::string m_strTold;
};

TEST(FarwatchMessages, TheNewestHasTheKeys)
{
    struct OwnerC : GUI::FunctionKeyI {
        void OnF3Pressed() override { ++m_iPressed; }
        int m_iPressed = 0;
    };
    enum NumberT { Battery = 1, Tilt, Storage };
    // Message numbers begin at 1 and serve as index, so owners[0] stays unused.
    OwnerC owners[4];
    NotedMessagesC messages;
    messages.AddRule(Storage);
    for (const int number : {Battery, Tilt, Storage}) {
        GUIEx::MessageAutocloser::MessageData message;
        message.Nr = number;
        message.Owner[GUI::F3] = &owners[number];
        messages.RaiseMessage(message);
    }
    messages.OnF3Pressed();
    EXPECT_EQ(owners[Storage].m_iPressed, 1);
    // Battery goes from the bottom of the list and Storage from the top, which leaves Tilt as the
    // newest.
    messages.CloseMessage(Battery);
    messages.CloseMessage(Storage);
    messages.OnF3Pressed();
    EXPECT_EQ(owners[Tilt].m_iPressed, 1);
    EXPECT_EQ(owners[Battery].m_iPressed, 0);
    // Storage has a rule and appears neither with + nor with -. Tilt is still open, so there is no
    // -2.
    EXPECT_EQ(messages.m_strTold, "+1 +2 -1 ") << "the station stores by itself";
}

struct OpenKeyT {
    int m_iKey;
    const char* m_szLabel;
    bool m_bEnabled = true;
};

TEST_F(FarwatchSilentOffice, AMessageIsConfirmedOrElseCancelled)
{
    struct CaseT {
        std::vector<OpenKeyT> m_keys;
        int m_iPressed;  ///< -1 for none
    };
    // A disabled OK gives way to Cancel, F1 is not looked at, and Yes and No match neither label,
    // so nothing is pressed there.
    const CaseT cases[] = {
        {{{GUI::F4, "OK"}, {GUI::F6, "Cancel"}}, GUI::F4},
        {{{GUI::F6, "Cancel"}}, GUI::F6},
        {{{GUI::F2, "Cancel"}, {GUI::F5, "Cancel"}}, GUI::F2},
        {{{GUI::F3, "OK"}, {GUI::F5, "OK"}}, GUI::F5},
        {{{GUI::F4, "OK", false}, {GUI::F6, "Cancel"}}, GUI::F6},
        {{{GUI::F1, "OK"}}, -1},
        {{{GUI::F4, "Yes"}, {GUI::F6, "No"}}, -1},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(&c - cases);
        auto* const message = new GUI::MessageDialogC;
        for (const OpenKeyT& key : c.m_keys) {
            message->SetKey(key.m_iKey, key.m_szLabel, key.m_bEnabled);
        }
        // Show returns when the dialog is closed, so the timer has to be started first for its
        // callback to find the dialog open. Without the Close in it, the two cases that press
        // nothing would wait on.
        OS::EventLoopC::Get().StartTimer(1, 0, [&] {
            EXPECT_EQ(GUIEx::MessageAutocloser::CloseModalDialogs(), c.m_iPressed >= 0);
            message->Close();  // what is left open
        });
        message->Show();
        EXPECT_EQ(message->GetKey(), c.m_iPressed);
    }
    // With the last dialog closed there is no key left to press.
    EXPECT_FALSE(GUIEx::MessageAutocloser::CloseModalDialogs());
}

}  // namespace
