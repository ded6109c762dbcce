#include "GUI_Screen.h"

#include "API_Log.h"
#include "GUI_Application.h"
#include "GUI_BaseCtrl.h"
#include "GUI_BitmapTextSelectDialog.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Controller.h"
#include "GUI_CtrlHolder.h"
#include "GUI_CtrlList.h"
#include "GUI_GeospatialViewCtrl.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Handle.h"
#include "GUI_Messages.h"
#include "GUI_PlayRepeating.h"
#include "GUI_Progress.h"
#include "GUI_ProgressDialog.h"
#include "GUI_StageRun.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TabbedPage.h"
#include "OS_EventLoop.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <nlohmann/json.hpp>

namespace GUI {

namespace {

using nlohmann::json;

std::mutex g_requestsMutex;
std::deque<std::function<void()>> g_requests;
bool g_updating = false;

/// One at a time: what the last one has posted, like the first screen of an application, comes before the next, however
/// fast a script asks on. False when none waits.
bool ServeRequest()
{
    std::unique_lock lock(g_requestsMutex);
    if (g_requests.empty()) {
        return false;
    }
    const auto request = std::move(g_requests.front());
    g_requests.pop_front();
    lock.unlock();
    request();
    return true;
}

/// That of the innermost who has set it.
const KeyC* FindScreenKey(int index)
{
    for (const FunctionKeyEventI* owner : StageC::Get().GetKeyOwners()) {
        if (const KeyC* key = owner->GetKey(index)) {
            return key;
        }
    }
    return nullptr;
}

json DescribeKeys(const std::function<const KeyC*(int)>& getKey)
{
    json keys = json::array();
    for (int index = 0; index < FunctionKeyEventI::KeyCount; ++index) {
        const KeyC* key = getKey(index);
        keys.push_back(key == nullptr || !key->Shown ? json()
                                                     : json{{"label", key->Label.ToUtf8()}, {"enabled", key->Enabled}});
    }
    return keys;
}

json DescribeMessage()
{
    const auto* message = MessagesC::Get().GetTop();
    if (message == nullptr) {
        return nullptr;
    }
    constexpr int forEver = 65535;
    json answers = json::object();
    for (int index = 0; index < FunctionKeyEventI::KeyCount; ++index) {
        if (message->GetKey(index) != nullptr) {
            answers[std::to_string(message->m_answersOfKeys[index])] = message->GetKey(index)->Label.ToUtf8();
        }
    }
    return {{"type", message->m_iType},
            {"number", message->m_uNumber},
            {"text", message->m_strText.ToUtf8()},
            {"keys", DescribeKeys([message](int index) { return message->GetKey(index); })},
            {"answers", answers},
            {"canBeLeft", message->CanBeLeft()},
            {"secondsLeft", message->m_iSeconds == forEver ? json() : json(message->m_iSeconds)}};
}

}  // namespace

/// The dialogs in front, the tabbed ones before their pages.
std::vector<BaseDialogC*> ScreenC::GetFrontDialogs()
{
    std::vector<BaseDialogC*> dialogs;
    for (BaseDialogC* dialog = StageC::Get().GetFrontDialog(); dialog != nullptr;) {
        dialogs.push_back(dialog);
        const auto* tabbed = dynamic_cast<const TabbedDialogC*>(dialog);
        dialog = tabbed != nullptr ? tabbed->GetPage(tabbed->GetActivePage()) : nullptr;
    }
    return dialogs;
}

std::vector<CtrlC*> ScreenC::GetShownCtrls()
{
    std::vector<CtrlC*> ctrls;
    for (const BaseDialogC* dialog : GetFrontDialogs()) {
        const auto further = dialog->m_pCtrlList->GetAll();
        ctrls.insert(ctrls.end(), further.begin(), further.end());
    }
    return ctrls;
}

/// By its id, its place on the screen ("#2") or its handle ("@1234").
CtrlC* ScreenC::FindCtrl(const std::string& name)
{
    const auto ctrls = GetShownCtrls();
    const bool isPlace = name.starts_with('#');
    const bool isHandle = name.starts_with('@');
    const std::string digits = name.substr(isPlace || isHandle ? 1 : 0);
    if (digits.empty() || digits.size() > 9 || digits.find_first_not_of("-0123456789") != std::string::npos) {
        return nullptr;
    }
    const int number = std::atoi(digits.c_str());
    if (isPlace) {
        return number >= 0 && number < static_cast<int>(ctrls.size()) ? ctrls[number] : nullptr;
    }
    const auto found = std::ranges::find_if(ctrls, [=](const CtrlC* ctrl) {
        return isHandle ? GetHandle(*ctrl) == static_cast<unsigned>(number) : ctrl->GetId() == number;
    });
    return found != ctrls.end() ? *found : nullptr;
}

ScreenC* ScreenC::Instance()
{
    static ScreenC screen;
    return &screen;
}

bool ScreenC::Run(ApplicationC* application, std::function<void()> ended, FailedT failed)
{
    return StageC::Get().Run(application, std::move(ended), std::move(failed));
}

ApplicationC* ScreenC::GetApplication() const
{
    return StageC::Get().GetApplication();
}

ControllerC* ScreenC::GetActiveController() const
{
    return StageC::Get().GetActiveController();
}

KeyC ScreenC::GetKey(int index) const
{
    const KeyC* key = FindKey(index);
    return key != nullptr ? *key : KeyC();
}

const KeyC* ScreenC::FindKey(int index)
{
    const auto* message = MessagesC::Get().GetTop();
    return message != nullptr ? message->GetKey(index) : FindScreenKey(index);
}

unsigned ScreenC::GetRevision() const
{
    static unsigned lastOfMaps = 0;
    unsigned ofMaps = 0;
    for (const CtrlC* ctrl : GetShownCtrls()) {
        const auto* map = dynamic_cast<const GeospatialViewCtrlC*>(ctrl);
        ofMaps += map != nullptr ? map->GetRevision() : 0;
    }
    if (std::exchange(lastOfMaps, ofMaps) != ofMaps) {
        CountRevision();
    }
    return GUI::GetRevision();
}

GeospatialViewCtrlC* ScreenC::GetMap(const std::string& ctrl) const
{
    return dynamic_cast<GeospatialViewCtrlC*>(FindCtrl(ctrl));
}

std::string ScreenC::GetJson(int firstRow, int rows) const
{
    json state;
    const ApplicationC* application = GetApplication();
    state["revision"] = GetRevision();
    state["turn"] = StageC::Get().GetTurn();
    state["cursor"] = GetCursorRequests();
    state["application"] = application != nullptr ? json(application->GetApplicationId()) : json();

    const ControllerC* controller = GetActiveController();
    StringC title, text;
    for (const BaseDialogC* dialog : GetFrontDialogs()) {
        title = title.IsEmpty() ? dialog->GetTitle() : title;
        if (title.IsEmpty() && controller != nullptr) {
            title = controller->GetTitle();
        }
        text = dialog->m_strText.IsEmpty() ? text : dialog->m_strText;
        if (dialog->m_iHelpNumber != 0) {
            state["help"] = {dialog->m_iHelpNumber, dialog->m_iHelpApplicationId};
        }
        if (const auto* tabbed = dynamic_cast<const TabbedDialogC*>(dialog)) {
            DescribeTabs(*tabbed, state);
        }
        if (const auto* menu = dynamic_cast<const GraphMenuDialogC*>(dialog)) {
            menu->Describe(state["items"] = json::array());
        }
        if (const auto* menu = dynamic_cast<const BitmapTextSelectDialogC*>(dialog)) {
            menu->Describe(state["items"] = json::array());
        }
    }
    state["title"] = title.ToUtf8();
    state["text"] = text.ToUtf8();

    auto& ctrls = state["ctrls"] = json::array();
    for (const CtrlC* ctrl : GetShownCtrls()) {
        json described;
        ctrl->Describe(described, firstRow, rows);
        described["place"] = "#" + std::to_string(ctrls.size());
        described["blocks"] = ctrl->GetCtrlHolder()->GetHolderDialog()->m_pCtrlList->GetBlockNumbers(ctrl);
        ctrls.push_back(std::move(described));
    }

    state["keys"] = DescribeKeys(FindScreenKey);
    state["message"] = DescribeMessage();
    state["info"] = MessagesC::Get().GetInfoText().ToUtf8();
    state["busy"] = BusyIndicatorC::IsBusy();
    // A message that the calculation has opened covers it.
    const bool isCovered = !g_updating && MessagesC::Get().GetTop() != nullptr;
    const ProgressDialogC* progress = isCovered ? nullptr : GetShownProgress();
    state["progress"] = progress == nullptr ? json()
                                            : json{{"title", progress->m_strTitle.ToUtf8()},
                                                   {"text", progress->m_strText.ToUtf8()},
                                                   {"percent", progress->m_iPercent},
                                                   {"canBeCancelled", progress->m_bCancelKey}};
    const RepeatedSoundT sound = GetRepeatedSound();
    state["sound"] = {{"name", sound.m_strName}, {"interval", sound.m_iIntervalMs}};
    const PlayedSoundT played = GetPlayedSound();
    state["played"] = {{"name", played.m_strName}, {"number", played.m_iNumber}};
    return state.dump(-1, ' ', false, json::error_handler_t::replace);
}

void ScreenC::DescribeTabs(const TabbedDialogC& dialog, json& state)
{
    if (!dialog.m_bTabsShown) {
        return;
    }
    auto& tabs = state["tabs"] = json::array();
    for (int index = 0; index < dialog.GetPageCount(); ++index) {
        const TabbedDialogC::PageT& page = *dialog.FindPageAt(index);
        tabs.push_back({{"title", page.m_strTitle.ToUtf8()},
                        {"picture", page.m_strIcon.ToUtf8()},
                        {"visible", page.m_bVisible},
                        {"active", index == dialog.GetActivePage()}});
    }
}

// What the user does.

bool ScreenC::Act(const std::string& text, std::string& error)
{
    const json calls = json::parse(text, nullptr, false);
    if (!calls.is_array()) {
        error = "A list of calls was expected.";
        return false;
    }
    unsigned turnOfEntry = StageC::Get().GetTurn();
    bool isBehindEntry = false;
    for (const json& call : calls) {
        if (!call.is_array() || call.empty() || !call[0].is_string()) {
            error = "A call is a list that begins with its name.";
            return false;
        }
        const std::string name = call[0];
        if (name == "Enter") {
            if (!std::exchange(isBehindEntry, true)) {
                turnOfEntry = StageC::Get().GetTurn();
            }
        } else if (std::exchange(isBehindEntry, false) && name == "Key" && turnOfEntry != StageC::Get().GetTurn()) {
            continue;  // it was meant for the screen that the entry has closed
        }
        try {
            if (!ActOnce(name, call, error)) {
                return false;
            }
        } catch (const std::exception& exception) {
            constexpr int failure = 6;
            error = exception.what();
            API::Log(nullptr, failure, "Exception after \"%s\": %s", name, error);
            return false;
        }
    }
    return true;
}

bool ScreenC::ActOnce(const std::string& name, const json& call, std::string& error)
{
    const int number = call.size() > 1 && call[1].is_number() ? call[1].get<int>() : -1;
    // A message that a calculation has opened comes first; while the calculation runs, only its own key is served.
    auto* message = g_updating ? nullptr : MessagesC::Get().GetTop();
    if (message != nullptr) {
        return ActOnMessage(*message, name, number, error);
    }
    if (ProgressDialogC* progress = GetShownProgress(); progress != nullptr || g_updating) {
        constexpr int cancelKey = 5;
        if (progress != nullptr && progress->m_bCancelKey && name == "Key" && number == cancelKey) {
            progress->m_bCancelled = true;
            return true;
        }
        error = "The application is calculating.";
        return false;
    }
    if (BusyIndicatorC::IsBusy()) {
        error = "The application is busy.";
        return false;
    }
    if (name == "Key") {
        return PressKey(number, error);
    }
    if (name == "Escape" || name == "Quit") {
        return Leave(name == "Quit" ? EC_KEY_QUIT : EC_KEY_ESC, error);
    }
    if (name == "Code") {
        TypeCode(number);
        return true;
    }
    if (name == "Tab") {
        return ChooseTab(number, error);
    }
    if (name == "Item") {
        return ChooseItem(number, error);
    }
    if (name == "Answer") {
        error = "No message is open.";
        return false;
    }
    return ActOnCtrl(name, call, error);
}

bool ScreenC::ActOnMessage(MessageDialogC::DataT& message, const std::string& name, int number, std::string& error)
{
    if (name == "Answer" && message.Give(number)) {
        return true;
    }
    if (name == "Key" && message.GetKey(number) != nullptr && message.GetKey(number)->Enabled) {
        message.Press(number);
        return true;
    }
    if ((name == "Escape" || name == "Quit") && message.CanBeLeft()) {
        message.Leave();
        return true;
    }
    error = "A message is open: " + message.m_strText.ToUtf8();
    return false;
}

bool ScreenC::PressKey(int index, std::string& error)
{
    if (index < 0 || index >= FunctionKeyEventI::KeyCount) {
        error = "There is no such key.";
        return false;
    }
    const KeyC* key = FindKey(index);
    if (key != nullptr && (!key->Shown || !key->Enabled)) {
        error = "The key is disabled.";
        return false;
    }
    MessagesC::Get().EndInfoText();  // it was about the step before
    StageC::Get().PressKey(index);
    return true;
}

bool ScreenC::Leave(int exitCode, std::string& error)
{
    const auto dialogs = GetFrontDialogs();
    ControllerC* controller = GetActiveController();
    const HoldC hold(!dialogs.empty()        ? StageC::GetLives(*dialogs.back())
                     : controller != nullptr ? StageC::GetLives(*controller)
                                             : LivesT());
    MessagesC::Get().EndInfoText();
    const bool isLeft = !dialogs.empty()        ? StageC::Get().Close(*dialogs.back(), exitCode, true)
                        : controller != nullptr ? controller->Close(exitCode, true)
                                                : false;
    if (!isLeft) {
        // What the screen has just said about it tells more.
        const StringC info = MessagesC::Get().GetInfoText();
        error = info.IsEmpty() ? "The screen stays open." : info.ToUtf8();
    }
    return isLeft;
}

void ScreenC::TypeCode(int code)
{
    const auto dialogs = GetFrontDialogs();
    if (dialogs.empty()) {
        return;
    }
    const HoldC hold(StageC::GetLives(*dialogs.back()));
    const auto isTaken = [&dialogs, code](auto handler) {
        return std::ranges::any_of(dialogs, [=](BaseDialogC* dialog) { return !(dialog->*handler)(code); });
    };
    if (!isTaken(&BaseDialogC::OnKeyDown)) {
        isTaken(&BaseDialogC::OnKeyUp);
    }
}

bool ScreenC::ChooseTab(int index, std::string& error)
{
    // The innermost row of tabs that has this one.
    const auto dialogs = GetFrontDialogs();
    for (auto dialog = dialogs.rbegin(); dialog != dialogs.rend(); ++dialog) {
        auto* tabbed = dynamic_cast<TabbedDialogC*>(*dialog);
        if (tabbed != nullptr && tabbed->m_bTabsShown && tabbed->IsTabVisible(index)) {
            if (index == tabbed->GetActivePage() || StageC::Get().ChangePage(*tabbed, index, true)) {
                return true;
            }
            error = "The page stays in front.";
            return false;
        }
    }
    error = "There is no such tab.";
    return false;
}

bool ScreenC::ChooseItem(int itemId, std::string& error)
{
    MessagesC::Get().EndInfoText();
    for (BaseDialogC* dialog : GetFrontDialogs()) {
        const HoldC hold(StageC::GetLives(*dialog));
        auto* menu = dynamic_cast<GraphMenuDialogC*>(dialog);
        if (menu != nullptr && menu->SetSelection(itemId)) {
            menu->OnItemChosen(itemId);
            return true;
        }
        auto* list = dynamic_cast<BitmapTextSelectDialogC*>(dialog);
        if (list != nullptr && list->SetSelectedId(itemId)) {
            return true;
        }
    }
    error = "There is no such item.";
    return false;
}

bool ScreenC::ActOnCtrl(const std::string& name, const json& call, std::string& error)
{
    const std::string ctrlName = call.size() < 2       ? ""
                                 : call[1].is_string() ? call[1].get<std::string>()
                                                       : call[1].dump();
    CtrlC* ctrl = FindCtrl(ctrlName);
    if (ctrl == nullptr) {
        error = "The screen has no control " + ctrlName + ".";
        return false;
    }
    if (ctrl->IsHidden()) {
        error = "Control " + ctrlName + " is hidden.";
        return false;
    }
    const HoldC hold(StageC::GetLives(*ctrl->GetCtrlHolder()->GetHolderDialog()));
    const bool isTap = name == "Tap" && ctrl->AcceptsFocus();  // maps have their own
    if (name != "Focus" && !isTap && ctrl->AcceptsFocus()) {
        MessagesC::Get().EndInfoText();  // what it said may be mended now
    }
    const bool isFocused = !ctrl->AcceptsFocus() || ctrl->GetCtrlHolder()->FocusCtrl(ctrl);
    if (name == "Focus") {
        error = ctrl->AcceptsFocus() ? "" : "Control " + ctrlName + " takes no focus.";
        return ctrl->AcceptsFocus() && isFocused;
    }
    const auto ctrls = GetShownCtrls();
    if (std::ranges::find(ctrls, ctrl) == ctrls.end()) {
        error = "Control " + ctrlName + " has gone.";
        return false;
    }
    if (isTap) {
        if (isFocused) {
            ctrl->GetCtrlHolder()->GetHolderDialog()->OnCtrlTapped(ctrl->GetId());
        }
        return isFocused;
    }
    if (auto* const input = dynamic_cast<BaseCtrlC*>(ctrl)) {
        input->RememberInput();
    }
    return ctrl->Operate(name, json(call.begin() + 2, call.end()), error);
}

// Requests of the page's server.

std::function<void()> ScreenC::SetMessageOpened(std::function<void()> function)
{
    return MessagesC::Get().SetOpened(std::move(function));
}

void ScreenC::PostRequest(std::function<void()> request)
{
    {
        const std::scoped_lock lock(g_requestsMutex);
        g_requests.push_back(std::move(request));
    }
    OS::EventLoopC::Get().Post(ServeRequest);
}

void ScreenC::UpdateNow()
{
    const RestoreC<bool> updating(g_updating, true);
    while (ServeRequest()) {
    }
}

void ScreenC::AnswerNext(int answer)
{
    MessagesC::Get().AnswerNext(answer);
}

void ScreenC::SetAnswerAll(bool on)
{
    MessagesC::Get().SetAnswerAll(on);
}

std::vector<MessageT> ScreenC::TakeMessages()
{
    return MessagesC::Get().TakeMessages();
}

}  // namespace GUI
