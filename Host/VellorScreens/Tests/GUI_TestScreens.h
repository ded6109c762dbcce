/*
 * Supplies screens that log each callback they override and can run an action planted by the test,
 * plus the fixture that runs them. The test classes inherit from the GUI class and from ScriptC;
 * their overrides call Tell, which writes to the one log in LogC and then looks up m_do.
 * ScreensTest starts applications on a manual clock, and its destructor closes them and empties
 * the log, which would otherwise carry over into the next test.
 */
#pragma once

#include "GUI_ActivateListener.h"
#include "GUI_Application.h"
#include "GUI_Controller.h"
#include "GUI_Screen.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedController.h"
#include "OS_EventLoop.h"
#include "TST_ManualClock.h"

#include <gtest/gtest.h>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>

/// What the screens of a test were told, in order.
class LogC {
public:
    // Entries are parted by single spaces: "app.init" and then "app.run" give "app.init app.run".
    static void Add(const std::string& entry) { Get() += (Get().empty() ? "" : " ") + entry; }
    static std::string Take() { return std::exchange(Get(), ""); }

private:
    static std::string& Get()
    {
        static std::string log;
        return log;
    }
};

/// Writes each call down and then does what the test wants: "menu.closed" and the like.
class ScriptC {
public:
    explicit ScriptC(std::string name) : m_strName(std::move(name)) {}

    // The key is the call as logged behind the dot, with its numbers, such as "closed2" or
    // "child1:3". A call without an action is just logged.
    std::map<std::string, std::function<void()>> m_do;

    // The entry is written before the action runs, so whatever the action causes stands behind it
    // in the log.
    void Tell(const std::string& call)
    {
        LogC::Add(m_strName + "." + call);
        if (const auto found = m_do.find(call); found != m_do.end()) {
            // A copy, so that an action may replace or erase its own entry in m_do while it runs.
            const auto action = found->second;
            action();
            // Handlers go on using their members: the sanitizer tells when they have gone.
            m_strName += "";
        }
    }

private:
    std::string m_strName;
};

class TestDialogC : public GUI::StandardDialogC, public ScriptC {
public:
    explicit TestDialogC(const std::string& name) : StandardDialogC(StringC(name)), ScriptC(name) {}
    // Carries no name, so the log tells that a test dialog has gone but not which.
    ~TestDialogC() override { LogC::Add("~"); }

    void OnInitDialog() override { Tell("init"); }
    void OnDialogActivated() override { Tell("shown"); }
    void RefreshControls() override
    {
        Tell("refresh");
        StandardDialogC::RefreshControls();
    }
    void OnDialogClosed(int exitCode) override { Tell("closed" + std::to_string(exitCode)); }
    void OnCtrlTapped(int ctrlId) override { Tell("tapped" + std::to_string(ctrlId)); }
};

class ListenerC : public GUI::ActivateListenerI {
public:
    explicit ListenerC(std::string name) : m_strName(std::move(name)) {}
    void OnActivate() override { LogC::Add(m_strName + "+"); }
    void OnDeactivate() override { LogC::Add(m_strName + "-"); }

private:
    std::string m_strName;
};

class TestControllerC : public GUI::ControllerC, public ScriptC {
public:
    // The dialog gets id 1 and the controller's name with a "D": "child" has "childD". Without
    // one, m_pDialog stays null.
    explicit TestControllerC(const std::string& name, bool withDialog = true) : ScriptC(name)
    {
        if (withDialog) {
            m_pDialog = new TestDialogC(name + "D");
            AddDialog(1, m_pDialog);
        }
    }

    void OnInitController() override { Tell("init"); }
    void OnControllerActivated() override { Tell(IsReturning() ? "back" : "active"); }
    void OnControllerClosed(int exitCode) override { Tell("closed" + std::to_string(exitCode)); }
    void OnPageActivated() override { Tell("page"); }
    void OnPageDeactivated() override { Tell("nopage"); }
    void OnActiveControllerClosed(int id, int exitCode) override
    {
        Tell("child" + std::to_string(id) + ":" + std::to_string(exitCode));
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }
    // Unlike the handler for controllers above, this one doesn't call the base, so a test's action
    // decides what follows.
    void OnActiveDialogClosed(int id, int exitCode) override
    {
        Tell("dialog" + std::to_string(id) + ":" + std::to_string(exitCode));
    }
    bool ConfirmClose(bool leaving) override
    {
        Tell(leaving ? "leave?" : "close?");
        return m_bMayClose;
    }
    // Close runs even if the action has already ended this controller, and the last Tell still
    // needs its members. The object must therefore outlive the whole handler.
    void OnF1Pressed() override
    {
        Tell("F1");
        Close(EC_KEY_CONT);
        Tell("F1end");
    }

    TestDialogC* m_pDialog = nullptr;
    bool m_bMayClose = true;
};

class TestApplicationC : public GUI::ApplicationC, public ScriptC {
public:
    TestApplicationC() : ScriptC("app") {}

    void OnInitApplication() override { Tell("init"); }
    void OnRunApplication() override { Tell("run"); }
    void OnApplicationClosed(int exitCode) override { Tell("closed" + std::to_string(exitCode)); }
    void OnActiveControllerClosed(int id, int exitCode) override
    {
        Tell("child" + std::to_string(id) + ":" + std::to_string(exitCode));
    }
};

/// Runs applications and ends them.
class ScreensTest : public testing::Test {
protected:
    // The loop relies on Close making another application current, or none. The clock is moved on
    // afterwards, while m_time still exists.
    ~ScreensTest() override
    {
        while (GUI::ApplicationC* application = GUI::ScreenC::Instance()->GetApplication()) {
            application->Close(EC_KEY_QUIT);
        }
        m_time.Pass(1000);
        GUI::ScreenC::Instance()->TakeMessages();
        LogC::Take();
    }

    // Takes over the application, which must come from new: the callback deletes it when it has
    // ended.
    void Run(GUI::ApplicationC* application)
    {
        GUI::ScreenC::Instance()->Run(application, [application] {
            LogC::Add("ended");
            delete application;
        });
        m_time.Pass(1);
    }

    // Takes a JSON list of calls, each a name with its arguments, like [["Key", 0]]. Comparing the
    // result with "" makes a failing test print the error.
    static std::string Act(const std::string& calls)
    {
        std::string error;
        return GUI::ScreenC::Instance()->Act(calls, error) ? "" : error;
    }

    static nlohmann::json GetState() { return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson()); }

    TST::ManualClockC m_time;
};
