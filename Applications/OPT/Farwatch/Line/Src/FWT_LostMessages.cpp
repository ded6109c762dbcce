/*
 * Collects the measured positions from the backup log and asks the user whether to send them; on
 * any answer but No they go to the ComAdapter, and the result tells whether that happened.
 */
#include "API_Log.h"
#include "FWT_BackupLog.h"
#include "FWT_ComAdapter.h"
#include "FWT_Message.h"
#include "FWT_SessionGuard.h"
#include "FWT_SyncComHandler.h"
#include "FWT_Texts.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"

namespace FWT {
namespace {

/// States and answers from before a restart are of no use to anybody.
std::deque<Message> ReadLostMessages()
{
    const SessionGuard& guard = *SessionGuard::Instance();
    std::deque<Message> lost;
    BackupLog::Read(guard.GetBackupPath(), guard.GetLastMessage(), [&lost](const std::string& line) {
        Message message;
        if (!line.empty() && !message.Read(line)) {
            API::Log(LOG, 4, "ERROR: The message can not been read.");
        } else if (message.GetId() == Message::MSG_PositionMeasured) {
            lost.push_back(std::move(message));
        }
        // Restore takes the list as it is, and Send makes room just when the count equals the
        // limit, so a longer list would not be trimmed there. The oldest stand in front and go
        // first.
        if (lost.size() > SyncComHandler::MOST_PENDING) {
            lost.pop_front();
        }
    });
    return lost;
}

}  // namespace

bool AskResendBackup(ComAdapter& com)
{
    using MessageT = GUI::MessageDialogC;
    constexpr unsigned number = 8003;
    constexpr int seconds = 10;
    std::deque<Message> lost = ReadLostMessages();
    if (lost.empty() || GUI::ShowMessageBox(MessageT::MT_Question, number, StringC(AT_AppId, M_FWT_SEND_MESSAGES),
                                            MessageT::MBR_Yes | MessageT::MBR_No, seconds) == MessageT::MBR_No) {
        return false;
    }
    com.ContinueBackup(std::move(lost));
    return true;
}

}  // namespace FWT
