#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <memory>

namespace GUI {

/// A message with keys of its own. Only made with new; deletes itself after Show, at the end of the event.
class VELLOR_EXPORT MessageDialogC {
public:
    enum MessageTypeT { MT_Error = 0, MT_Warning = 1, MT_Question = 2, MT_Information = 3 };

    enum MessageBoxResultT {
        MBR_Ok = 2,
        MBR_Yes = 4,
        MBR_No = 8,
        MBR_Retry = 16,
        MBR_Refuse = 32,
        MBR_TimeOut = 128,  ///< nobody answered
        MBR_Cancel = 1024,
        MBR_Stop = 2048,
    };

    explicit MessageDialogC(int type = 3, unsigned number = 0, const StringC& text = StringC(), int answers = 0);

    MessageDialogC(const MessageDialogC&) = delete;
    MessageDialogC& operator=(const MessageDialogC&) = delete;

    void SetType(int type, unsigned number);
    void SetText(const StringC& text);
    void SetButtons(int answers);

    /// A key of the caller's own, answer 1 << index, in place of an answer's key of that index. With answers 0 these
    /// keys alone close the message.
    void SetKey(int index, const StringC& label, bool enabled = true);
    void SetAutoClose(int seconds, int answer = 128);

    int Show();
    int GetKey() const;  ///< index of the key that closed it, -1 for any other end
    void Close();        ///< from outside

private:
    friend class MessagesC;
    friend class ScreenC;
    ~MessageDialogC();

    struct DataT;
    std::unique_ptr<DataT> m_pData;
};

}  // namespace GUI
