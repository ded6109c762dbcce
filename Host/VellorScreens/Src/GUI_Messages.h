#pragma once

#include "GUI_MessageDialog.h"
#include "GUI_Screen.h"

#include <deque>
#include <functional>
#include <optional>
#include <vector>

namespace GUI {

/// One message while it is made and shown. Its keys are pressed like those of a screen.
struct MessageDialogC::DataT : FunctionKeyEventI {
    void OnF1Pressed() override { Press(0); }
    void OnF2Pressed() override { Press(1); }
    void OnF3Pressed() override { Press(2); }
    void OnF4Pressed() override { Press(3); }
    void OnF5Pressed() override { Press(4); }
    void OnF6Pressed() override { Press(5); }
    void OnSHF1Pressed() override { Press(6); }
    void OnSHF2Pressed() override { Press(7); }
    void OnSHF3Pressed() override { Press(8); }
    void OnSHF4Pressed() override { Press(9); }
    void OnSHF5Pressed() override { Press(10); }
    void OnSHF6Pressed() override { Press(11); }

    void SetAnswerKeys();
    bool Give(int answer);  ///< false for an answer that it does not have
    void Press(int index);
    bool CanBeLeft() const { return m_iAnswers != 0; }
    void Leave();  ///< with the refusing answer

    int m_iType = MT_Information;
    unsigned m_uNumber = 0;
    StringC m_strText;
    int m_iAnswers = 0;  ///< 0: only the caller's keys
    std::array<int, KeyCount> m_answersOfKeys = {};
    int m_iSeconds = 65535;  ///< left, or for ever
    int m_iTimeOutAnswer = MBR_TimeOut;
    std::optional<int> m_answer;
    int m_iKey = -1;
};

/// All messages and notices.
class MessagesC {
public:
    static MessagesC& Get();

    /// Runs the event loop until it is answered.
    int Show(MessageDialogC::DataT& message);
    void ShowInfoText(const StringC& text);
    void EndInfoText();

    MessageDialogC::DataT* GetTop() const { return m_open.empty() ? nullptr : m_open.back(); }
    const StringC& GetInfoText() const { return m_strInfo; }

    std::function<void()> SetOpened(std::function<void()> function)
    {
        return std::exchange(m_opened, std::move(function));
    }

    void AnswerNext(int answer) { m_prepared.push_back(answer); }
    void SetAnswerAll(bool on) { m_bAnswerAll = on; }
    std::vector<MessageT> TakeMessages() { return std::exchange(m_shown, {}); }

private:
    bool AnswerByItself(MessageDialogC::DataT& message);
    void Remember(const MessageT& message);

    std::vector<MessageDialogC::DataT*> m_open;  ///< the one on top last
    std::function<void()> m_opened;
    std::deque<int> m_prepared;
    bool m_bAnswerAll = false;
    std::vector<MessageT> m_shown;
    StringC m_strInfo;
    int m_iInfoTimer = 0;
};

}  // namespace GUI
