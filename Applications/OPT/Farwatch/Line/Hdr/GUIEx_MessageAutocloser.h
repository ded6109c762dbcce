#pragma once

#include "API_String.h"
#include "GUI_FunctionKey.h"

#include <array>
#include <bitset>
#include <set>
#include <vector>

namespace GUIEx {

/// Answers messages while nobody is on site: by itself, or as somebody far away wants who was told of them. Whoever
/// shows a message raises a record of it and closes that again; the newest record has the keys.
class MessageAutocloser : public GUI::FunctionKeyI {
public:
    struct MessageData {
        int AppId = 0;  ///< whose message it is
        int Nr = 0;
        double Time = 0.0;  ///< date-time
        int Type = 0;       ///< GUI::MessageDialogC::MessageTypeT
        StringC Text;
        std::bitset<11> AllowedKeys;  ///< those that may be pressed from afar, by their KeyT
        std::vector<StringC> KeyTexts;
        std::array<GUI::FunctionKeyI*, 6> Owner = {};  ///< handlers of F1 to F6, null for a key that it does not have
    };

    void RaiseMessage(const MessageData& message);
    void CloseMessage(int number);  ///< the newest of this number
    void ClearMessages() { m_vecMessagesRaised.clear(); }

    /// Nobody is told of messages with a rule: the station deals with them itself.
    void AddRule(int number) { m_Rules.insert(number); }
    bool HasRule(int number) const { return m_Rules.contains(number); }

    // False when nothing was pressed.
    bool ProcessFKey(int key);        ///< of the newest record
    bool PressFunctionKey(int key);   ///< the same from afar: only what is allowed
    static bool CloseModalDialogs();  ///< the message that is open, recorded or not, by its OK or else its cancel

    void OnF1Pressed() override { OnKey(F1); }
    void OnF2Pressed() override { OnKey(F2); }
    void OnF3Pressed() override { OnKey(F3); }
    void OnF4Pressed() override { OnKey(F4); }
    void OnF5Pressed() override { OnKey(F5); }
    void OnF6Pressed() override { OnKey(F6); }

protected:
    virtual void OnMessageRaised(const MessageData&) {}
    virtual void OnMessageClosed(const MessageData&) {}

private:
    void OnKey(int key);

    std::set<int> m_Rules;
    std::vector<MessageData> m_vecMessagesRaised;
};

}  // namespace GUIEx
