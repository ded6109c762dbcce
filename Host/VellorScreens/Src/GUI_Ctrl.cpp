/*
 * Implements what controls have in common: a handle, a life mark, focus, events and the input
 * check. An event travels from RaiseEvent to the holder, which decides when the observers are
 * notified; without a holder they are notified at once. Handlers may delete the control, so the
 * notification carries a weak life mark and checks it before touching the control.
 */
#include "GUI_Ctrl.h"

#include "GUI_CtrlHolder.h"
#include "GUI_Handle.h"
#include "GUI_InputValidation.h"

#include <nlohmann/json.hpp>
#include <unordered_map>

namespace GUI {

namespace {

unsigned g_lastHandle = 0;
unsigned g_cursorRequests = 0;

std::unordered_map<const CtrlC*, unsigned>& GetHandles()
{
    static auto& handles = *new std::unordered_map<const CtrlC*, unsigned>;  // static controls go last
    return handles;
}

}  // namespace

unsigned GetHandle(const CtrlC& ctrl)
{
    // Throws std::out_of_range for a control that is no longer registered.
    return GetHandles().at(&ctrl);
}

unsigned GetCursorRequests()
{
    return g_cursorRequests;
}

CtrlC::CtrlC() : m_pLifeMark(std::make_shared<char>())
{
    GetHandles()[this] = ++g_lastHandle;
}

CtrlC::~CtrlC()
{
    // The mark goes first, so a pending notification finds it expired. The derived parts are
    // already gone here, so the holder must only drop its pointers and call no handlers.
    m_pLifeMark.reset();
    GetHandles().erase(this);
    if (m_pCtrlHolder != nullptr) {
        m_pCtrlHolder->ForgetCtrl(this);
    }
}

void CtrlC::SetLabel(const StringC& label)
{
    m_strLabel = label;
    CountRevision();
}

void CtrlC::SetAnswer(bool answer)
{
    m_bAnswer = answer;
    CountRevision();
}

void CtrlC::Show(bool show)
{
    m_bHidden = !show;
    CountRevision();
}

bool CtrlC::AcceptsFocus() const
{
    return !m_bHidden;
}

bool CtrlC::SetFocus()
{
    if (m_pCtrlHolder == nullptr || !AcceptsFocus()) {
        return false;
    }
    // Counted even if the control already has the focus.
    ++g_cursorRequests;
    CountRevision();
    return m_pCtrlHolder->FocusCtrl(this);
}

bool CtrlC::HasFocus() const
{
    return m_pCtrlHolder != nullptr && m_pCtrlHolder->HasCtrlFocus(this);
}

void CtrlC::RaiseEvent(int code)
{
    CountRevision();
    // Built before the holder runs, while the control surely lives. Nothing may touch members
    // after the holder returns.
    const auto notify = MakeNotification(code);
    if (m_pCtrlHolder != nullptr) {
        m_pCtrlHolder->HandleCtrlEvent(this, code, notify);
    } else {
        notify();
    }
}

std::function<void()> CtrlC::MakeNotification(int event)
{
    // The observer code is fixed now, but the id is read only when the notification runs.
    return [this, lifeMark = GetLifeMark(), code = GetObserverCode(event)] {
        if (!lifeMark.expired()) {
            m_subject.Notify(code, GetId());
        }
    };
}

void CtrlC::SetCtrlHolder(CtrlHolderI* holder)
{
    m_pCtrlHolder = holder;
    CountRevision();
}

void CtrlC::Describe(nlohmann::json& state, int, int) const
{
    state["id"] = GetId();
    state["handle"] = "@" + std::to_string(GetHandle(*this));
    state["label"] = m_strLabel.ToUtf8();
    state["visible"] = !m_bHidden;
    state["focus"] = HasFocus();
    if (m_bAnswer) {
        state["answer"] = true;
    }
}

bool CtrlC::Operate(const std::string& call, const nlohmann::json&, std::string& error)
{
    error = "This control has no call \"" + call + "\".";
    return false;
}

int CtrlC::CheckInput()
{
    // The user would never get past a field that he can't fill or correct.
    const bool isOpen = AcceptsFocus();
    if (isOpen && !CheckRange()) {
        return 2;
    }
    auto* validation = dynamic_cast<InputValidationC*>(this);
    const int result = validation != nullptr ? validation->Validate() : 0;
    // For a control that takes no focus, the range check is skipped and a result of 1 becomes 0. A
    // result of 2 from Validate still stands.
    return result == 1 && !isOpen ? 0 : result;
}

void CtrlC::ShowItem(const GModelC&, int) {}

void CtrlC::StoreItem(GModelC&, int) const {}

}  // namespace GUI
