#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_FunctionKeyEvent.h"
#include "GUI_MessageDialog.h"

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

namespace GUI {

class ApplicationC;
class ControllerC;
class BaseDialogC;
class CtrlC;
class GeospatialViewCtrlC;
class TabbedDialogC;

/// A message or info text that was shown.
struct MessageT {
    int m_iType = 0;
    unsigned m_uNumber = 0;
    StringC m_strText;
    int m_iAnswer = 0;  ///< 0 for an info text
};

/// What is in front, and the user's side of it for the host program and for tests. On the GUI thread only, except where
/// noted.
class VELLOR_EXPORT ScreenC {
public:
    static ScreenC* Instance();

    /// Starts the application over the running one. Ended is called once, never inside Run, when the application has
    /// closed and none of its code is on the stack: the caller deletes it there. Failed hears before why it closes when
    /// its first screen can't come up.
    using FailedT = std::function<void(const std::exception& failure)>;
    bool Run(ApplicationC* application, std::function<void()> ended, FailedT failed = nullptr);

    ApplicationC* GetApplication() const;      ///< the one in front
    ControllerC* GetActiveController() const;  ///< the innermost active one; a tabbed controller, not its page
    /// A key that is on the screen now, an open message's included; calling its handler presses it.
    KeyC GetKey(int index) const;

    /// The state as the page and tests see it; ScreenState.md describes it.
    std::string GetJson(int firstRow = 0, int rows = 50) const;
    unsigned GetRevision() const;  ///< tells whether to ask again
    /// A map of the screen in front by its id or place ("7", "#2"); null when there is none.
    GeospatialViewCtrlC* GetMap(const std::string& ctrl) const;

    /// What a user can do, as a list of calls: [["Enter", 7, "12.5"], ["Key", 0]]. What can't be done is refused with
    /// the reason, and the rest of the list is left out.
    bool Act(const std::string& json, std::string& error);

    /// Called when a message begins to wait for the user. Gives back the function before.
    std::function<void()> SetMessageOpened(std::function<void()> function);
    void PostRequest(std::function<void()> request);  ///< from any thread; run by the event loop and by UpdateNow
    void UpdateNow();                                 ///< serves waiting requests and nothing else

    // Answers for tests and unattended runs.
    void AnswerNext(int answer);           ///< for the next message; several wait in order
    void SetAnswerAll(bool on);            ///< messages without a prepared answer close at once as if left
    std::vector<MessageT> TakeMessages();  ///< since the last call, at most the last 1000

private:
    ScreenC() = default;

    static std::vector<BaseDialogC*> GetFrontDialogs();
    static std::vector<CtrlC*> GetShownCtrls();
    static CtrlC* FindCtrl(const std::string& name);
    static const KeyC* FindKey(int index);
    static void DescribeTabs(const TabbedDialogC& dialog, nlohmann::json& state);

    bool ActOnce(const std::string& name, const nlohmann::json& call, std::string& error);
    bool ActOnMessage(MessageDialogC::DataT& message, const std::string& name, int number, std::string& error);
    bool ActOnCtrl(const std::string& name, const nlohmann::json& call, std::string& error);
    bool PressKey(int index, std::string& error);
    bool Leave(int exitCode, std::string& error);
    void TypeCode(int code);
    bool ChooseTab(int index, std::string& error);
    bool ChooseItem(int itemId, std::string& error);
};

}  // namespace GUI
