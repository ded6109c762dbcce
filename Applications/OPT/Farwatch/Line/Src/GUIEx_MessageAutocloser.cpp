/*
 * Keeps the raised messages in a list, newest last, and hands function keys to the owner of the
 * newest. Messages whose number has a rule stay in the list and take keys like the others, but the
 * raised and closed callbacks are not called for them. Apart from that list, a static method
 * answers what the screen shows at the moment by pressing its OK or Cancel key.
 */
#include "GUIEx_MessageAutocloser.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "GUI_Revision.h"
#include "GUI_Screen.h"

#include <algorithm>

namespace GUIEx {

using FWT::LOG;

void MessageAutocloser::RaiseMessage(const MessageData& message)
{
    m_vecMessagesRaised.push_back(message);
    if (!HasRule(message.Nr)) {
        OnMessageRaised(message);
    }
}

void MessageAutocloser::CloseMessage(int number)
{
    const auto newest = std::find_if(m_vecMessagesRaised.rbegin(), m_vecMessagesRaised.rend(),
                                     [number](const MessageData& message) { return message.Nr == number; });
    if (!VERIFY(newest != m_vecMessagesRaised.rend())) {
        return;
    }
    // The copy outlives the erase, which destroys the element that OnMessageClosed still has to be
    // told about.
    const MessageData message = *newest;
    // base() of a reverse iterator points one element past the one it stands for, hence std::prev.
    m_vecMessagesRaised.erase(std::prev(newest.base()));
    if (!HasRule(number)) {
        OnMessageClosed(message);
    }
}

void MessageAutocloser::OnKey(int key)
{
    API::Log(LOG, 3, "OnF%dPressed", key + 1);
    ProcessFKey(key);
}

bool MessageAutocloser::ProcessFKey(int key)
{
    API::Log(LOG, 3, "Processing FKey: %d", key);
    if (!VERIFY(!m_vecMessagesRaised.empty())) {
        GUI::CountRevision();  // the page shows a key that is no more
        return false;
    }
    if (!VERIFY(key >= F1 && key <= F6)) {
        return false;
    }
    GUI::FunctionKeyI* const owner = m_vecMessagesRaised.back().Owner[static_cast<std::size_t>(key)];
    // An owner equal to this object would get the key back through its own handler, so it ends
    // here unhandled.
    if (!VERIFY(owner != nullptr) || owner == this) {
        return false;
    }
    GUI::CallKeyHandler(*owner, key);
    return true;
}

bool MessageAutocloser::PressFunctionKey(int key)
{
    return key >= F1 && key <= F6 && !m_vecMessagesRaised.empty() &&
           m_vecMessagesRaised.back().AllowedKeys.test(static_cast<std::size_t>(key)) && ProcessFKey(key);
}

/// F1 is left out: there it confirms whole screens.
bool MessageAutocloser::CloseModalDialogs()
{
    const StringC ok(0, HT_Ok);
    const StringC cancel(0, HT_AnswerCancel);
    GUI::KeyC chosen;
    int chosenKey = F1;
    for (int index = F2; index <= F6; ++index) {
        const GUI::KeyC key = GUI::ScreenC::Instance()->GetKey(index);
        // An OK replaces whatever was chosen before, a Cancel counts just while nothing is: OK on
        // F3 and F5 gives F5, Cancel on F2 and F5 gives F2.
        const bool isBetter = key.Label == ok || (chosen.Handler == nullptr && key.Label == cancel);
        if (key.Shown && key.Enabled && key.Handler != nullptr && isBetter) {
            chosen = key;
            chosenKey = index;
        }
    }
    if (chosen.Handler == nullptr) {
        return false;
    }
    API::Log(LOG, 4, "Closing modal dialogs with OK or CANCEL");
    GUI::CallKeyHandler(*chosen.Handler, chosenKey);
    return true;
}

}  // namespace GUIEx
