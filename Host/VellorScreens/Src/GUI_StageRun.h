#pragma once

#include "GUI_Stage.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace GUI {

/// One running application.
struct StageC::RunT {
    ApplicationC* m_pApplication;
    std::function<void()> m_ended;
    FailedT m_failed;
    std::vector<OpenT> m_open = {};    ///< the one on top last
    std::optional<OpenT> m_up = {};    ///< what has come up, or is about to
    std::vector<OpenT> m_closed = {};  ///< the application's own children that are still registered, the last one last
    const AppBaseC* m_pTold = nullptr;
    ControllerC* m_pActive = nullptr;
    unsigned m_uTurn = 0;  ///< counts openings and closings
    bool m_bMayShow = false;
    bool m_bStarted = false;
    bool m_bSeen = false;  ///< a screen has come up
    bool m_bClosing = false;
    bool m_bSkipRefresh = false;
};

/// Tells whether a handler has closed the screen that is coming up, or put something on it: the rest is left out then.
struct StageC::TurnT {
    explicit TurnT(const std::shared_ptr<RunT>& run) : m_pRun(run), m_uTurn(run->m_uTurn) {}
    bool HasChanged() const { return m_pRun->m_uTurn != m_uTurn; }

    std::shared_ptr<RunT> m_pRun;
    unsigned m_uTurn;
};

/// Another value for a while.
template <class T>
struct RestoreC {
    RestoreC(T& variable, T value) : m_variable(variable), m_before(std::exchange(variable, value)) {}
    ~RestoreC() { m_variable = m_before; }
    T& m_variable;
    T m_before;
};

/// Whoever closes a screen may be its own observer or timer, of which nobody here knows.
void HoldForCaller(const LivesT& lives);

AppBaseC* GetParentOf(const AppBaseC& object);
/// The parent, or the controller on whose dialog it is a page, or a box or line that is a controller as well.
const AppBaseC* GetOuterOf(const AppBaseC& object);
bool IsWithin(const AppBaseC* object, const AppBaseC& outer);

}  // namespace GUI
