#include "GUI_Messages.h"

#include "API_HostTexts.h"
#include "GUI_Life.h"
#include "GUI_Message.h"
#include "GUI_Revision.h"
#include "GUI_Stage.h"
#include "OS_EventLoop.h"

#include <algorithm>

namespace GUI {

namespace {

using enum MessageDialogC::MessageBoxResultT;

/// Answers in the order in which they refuse.
constexpr int refusals[] = {MBR_Cancel, MBR_Refuse, MBR_No};

struct AnswerKeyT {
    int m_iAnswer;
    int m_iKey;
    int m_iText;
};

int GetDefaultAnswers(int type)
{
    return type == MessageDialogC::MT_Question ? MBR_Yes | MBR_No : MBR_Ok;
}

}  // namespace

void MessageDialogC::DataT::SetAnswerKeys()
{
    const bool isF6Taken = (m_iAnswers & (MBR_Refuse | MBR_Cancel)) != 0;
    // Lists delete with F4, and a key that bounces must not say yes to its own question.
    const bool isDeletion = m_uNumber == HT_ConfirmDelete;
    const AnswerKeyT keys[] = {{MBR_Ok, F4, HT_Ok},
                               {MBR_Yes, isDeletion ? F1 : F4, V_YES_TOK},
                               {MBR_No, isF6Taken ? F5 : F6, V_NO_TOK},
                               {MBR_Retry, F5, HT_AnswerRetry},
                               {MBR_Refuse, F6, HT_AnswerCancel},
                               {MBR_Cancel, F6, HT_AnswerCancel},
                               {MBR_Stop, F6, HT_AnswerStop}};
    for (const auto& [answer, key, text] : keys) {
        if ((m_iAnswers & answer) != 0 && GetKey(key) == nullptr) {
            SetKey(key, StringC(0, text));
            m_answersOfKeys[key] = answer;
        }
    }
}

bool MessageDialogC::DataT::Give(int answer)
{
    const auto key = std::ranges::find(m_answersOfKeys, answer);
    if (key == m_answersOfKeys.end()) {
        return false;
    }
    Press(static_cast<int>(key - m_answersOfKeys.begin()));
    return true;
}

void MessageDialogC::DataT::Press(int index)
{
    if (GetKey(index) != nullptr && GetKey(index)->Enabled && !m_answer) {
        m_answer = m_answersOfKeys[index];
        m_iKey = index;
        CountRevision();
    }
}

void MessageDialogC::DataT::Leave()
{
    if (!m_answer) {
        const auto found = std::ranges::find_if(refusals, [this](int answer) { return (m_iAnswers & answer) != 0; });
        m_answer = found != std::end(refusals) ? *found : MBR_Ok;
        CountRevision();
    }
}

MessagesC& MessagesC::Get()
{
    static auto& messages = *new MessagesC;
    return messages;
}

bool MessagesC::AnswerByItself(MessageDialogC::DataT& message)
{
    if (message.m_iSeconds == 0) {
        message.m_answer = message.m_iTimeOutAnswer;
    } else if (!m_prepared.empty()) {
        const int answer = m_prepared.front();
        m_prepared.pop_front();
        if (!message.Give(answer)) {
            message.m_answer = answer;
        }
    } else if (m_bAnswerAll) {
        message.Leave();
    }
    return message.m_answer.has_value();
}

int MessagesC::Show(MessageDialogC::DataT& message)
{
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    message.m_answer.reset();
    message.m_iKey = -1;
    if (!AnswerByItself(message)) {
        m_open.push_back(&message);
        CountRevision();
        if (m_opened) {
            m_opened();
        }
        constexpr int forEver = 65535;
        constexpr int second = 1000;
        const auto countDown = [&message] {
            CountRevision();
            if (--message.m_iSeconds <= 0 && !message.m_answer) {
                message.m_answer = message.m_iTimeOutAnswer;
            }
        };
        const int timer = message.m_iSeconds != forEver ? loop.StartTimer(second, second, countDown) : 0;
        // Whoever asks may be an observer or a timer of a screen that closes meanwhile, and goes on using it.
        const auto hold = std::make_shared<HoldC>(StageC::Get().GetLivesOfAll());
        loop.RunUntil([&message] { return message.m_answer.has_value(); });
        if (hold->IsNeeded()) {
            RunAfterThisHandler([hold] {});
        }
        if (timer != 0) {
            loop.StopTimer(timer);
        }
        message.Leave();  // the program ends
        std::erase(m_open, &message);
        CountRevision();
    }
    Remember({message.m_iType, message.m_uNumber, message.m_strText, *message.m_answer});
    return *message.m_answer;
}

void MessagesC::Remember(const MessageT& message)
{
    constexpr size_t most = 1000;  // an unattended station notes something every few seconds, for months
    if (m_shown.size() == most) {
        m_shown.erase(m_shown.begin());
    }
    m_shown.push_back(message);
}

void MessagesC::ShowInfoText(const StringC& text)
{
    constexpr int shortestMs = 5000;
    constexpr int letterMs = 60;  // read beside the work, once the eye is back on the screen
    EndInfoText();
    m_strInfo = text;
    Remember({MessageDialogC::MT_Information, 0, text, 0});
    CountRevision();
    m_iInfoTimer = OS::EventLoopC::Get().StartTimer(std::max(shortestMs, letterMs * text.GetLength()), 0, [this] {
        m_iInfoTimer = 0;
        EndInfoText();
    });
}

void MessagesC::EndInfoText()
{
    if (m_iInfoTimer != 0) {
        OS::EventLoopC::Get().StopTimer(std::exchange(m_iInfoTimer, 0));
    }
    if (!m_strInfo.IsEmpty()) {
        m_strInfo = StringC();
        CountRevision();
    }
}

// The dialog that callers see.

MessageDialogC::MessageDialogC(int type, unsigned number, const StringC& text, int answers)
    : m_pData(std::make_unique<DataT>())
{
    SetType(type, number);
    SetText(text);
    SetButtons(answers);
}

MessageDialogC::~MessageDialogC() = default;

void MessageDialogC::SetType(int type, unsigned number)
{
    m_pData->m_iType = type;
    m_pData->m_uNumber = number;
    CountRevision();
}

void MessageDialogC::SetText(const StringC& text)
{
    m_pData->m_strText = text;
    CountRevision();
}

void MessageDialogC::SetButtons(int answers)
{
    m_pData->m_iAnswers = answers;
}

void MessageDialogC::SetKey(int index, const StringC& label, bool enabled)
{
    m_pData->SetKey(index, label, enabled);
    if (m_pData->GetKey(index) != nullptr) {
        m_pData->m_answersOfKeys[index] = 1 << index;
    }
}

void MessageDialogC::SetAutoClose(int seconds, int answer)
{
    m_pData->m_iSeconds = seconds;
    m_pData->m_iTimeOutAnswer = answer;
}

int MessageDialogC::Show()
{
    const auto isKey = [this](int index) { return m_pData->GetKey(index) != nullptr; };
    bool hasOwnKeys = false;
    for (int index = 0; index < FunctionKeyEventI::KeyCount; ++index) {
        hasOwnKeys |= isKey(index);
    }
    if (m_pData->m_iAnswers == 0 && !hasOwnKeys) {
        m_pData->m_iAnswers = GetDefaultAnswers(m_pData->m_iType);
    }
    m_pData->SetAnswerKeys();
    const int answer = MessagesC::Get().Show(*m_pData);
    RunAfterThisHandler([this] { delete this; });  // callers may still ask for the key
    return answer;
}

int MessageDialogC::GetKey() const
{
    return m_pData->m_iKey;
}

void MessageDialogC::Close()
{
    m_pData->Leave();
}

bool Ask(unsigned number, const StringC& question)
{
    return ShowMessageBox(MessageDialogC::MT_Question, number, question, MBR_Yes | MBR_No) == MBR_Yes;
}

void Tell(unsigned number, const StringC& text, int type)
{
    ShowMessageBox(type, number, text, MessageDialogC::MBR_Ok);
}

int ShowMessageBox(int type, unsigned number, const StringC& text, int answers, int seconds, int onTimeOut)
{
    auto* message = new MessageDialogC(type, number, text, answers);
    message->SetAutoClose(seconds, onTimeOut);
    return message->Show();
}

int ShowHostMessage(int number, const std::vector<StringC>& inserts, int seconds, int onTimeOut)
{
    if (seconds == 0) {
        return onTimeOut;
    }
    static constexpr std::pair<int, int> answersOfNumbers[] = {
        {HT_ConfirmDelete, MBR_Yes | MBR_No},
        {HT_NotTurned, MBR_Ok | MBR_Retry},
        {HT_ConfirmOverwriteKind, MBR_Yes | MBR_No},
        {HT_NoPrism, MBR_Ok | MBR_Retry | MBR_Stop},
        {HT_NoPrismNearby, MBR_Ok | MBR_Retry | MBR_Stop},
        {HT_ConfirmStore, MBR_Yes | MBR_No | MBR_Cancel},
        {HT_ConfirmDeleteTarget, MBR_Yes | MBR_No},
        {HT_ConfirmNoHeight, MBR_Yes | MBR_No},
        {HT_InsertSdCard, MBR_Ok | MBR_Refuse},
        {HT_InsertUsbStick, MBR_Ok | MBR_Refuse},
    };
    const auto* own = std::ranges::find(answersOfNumbers, number, &std::pair<int, int>::first);
    const int answers = own != std::end(answersOfNumbers) ? own->second : MBR_Ok;
    const bool isQuestion = (answers & MBR_Yes) != 0;

    StringC text;
    constexpr size_t mostInserts = 4;
    std::vector<StringC> filled = inserts;
    filled.resize(mostInserts);
    text.Format(StringC(0, number), filled[0], filled[1], filled[2], filled[3]);
    return ShowMessageBox(isQuestion ? MessageDialogC::MT_Question : MessageDialogC::MT_Warning, number, text, answers,
                          seconds, onTimeOut);
}

void ShowInfoText(const StringC& text)
{
    MessagesC::Get().ShowInfoText(text);
}

}  // namespace GUI
