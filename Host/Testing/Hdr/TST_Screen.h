#pragma once

#include "ABL_RunApplication.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_Screen.h"
#include "GUI_SingleControllerApp.h"
#include "OS_EventLoop.h"
#include "TST_Job.h"
#include "TST_ManualClock.h"

#include <nlohmann/json.hpp>

namespace TST {

/// Screens as their users see and use them: with a real job, on the simulated site and on a clock of the test's own.
class ScreenTestC : public JobTestC {
protected:
    ScreenTestC() { GUI::ScreenC::Instance()->SetMessageOpened(WatchMessage); }
    ~ScreenTestC() override
    {
        if (HasFailure()) {  // a message that nobody answered may have closed the screen
            for (const GUI::MessageT& message : GUI::ScreenC::Instance()->TakeMessages()) {
                std::cout << "Message: " << message.m_strText.ToUtf8() << "\n";
            }
        }
        End();
        GUI::ScreenC::Instance()->SetMessageOpened({});
    }

    /// Starts an application over the one that runs.
    template <class ApplicationT>
    static ApplicationT* Start(ApplicationT* application, int applicationId = 0)
    {
        EXPECT_EQ(ABL::RunApplication(application, nullptr, applicationId, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
        return application;
    }

    /// The only screen of an application.
    template <class ControllerT>
    static ControllerT* Run(ControllerT* controller)
    {
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(controller);
        Start(application);
        return controller;
    }

    /// The only page of such a screen.
    template <class DialogT>
    static DialogT* Show(DialogT* dialog)
    {
        auto* controller = new GUI::ControllerC;
        controller->AddDialog(1, dialog, true);
        Run(controller);
        return dialog;
    }

    /// Closes all that runs, as the destructor does.
    static void End(int exitCode = EC_KEY_ESC)
    {
        GUI::ScreenC* screen = GUI::ScreenC::Instance();
        screen->SetAnswerAll(true);
        while (GUI::ApplicationC* const application = screen->GetApplication()) {
            if (!application->Close(exitCode)) {
                screen->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it asks whether to end
            }
            OS::EventLoopC::Get().ProcessPending();
        }
        screen->SetAnswerAll(false);
        screen->TakeMessages();
    }

    /// What a user does, as in [["Enter", 7, "12.5"], ["Key", 0]]; the test fails when it is refused.
    static void Act(const std::string& calls)
    {
        std::string error;
        EXPECT_TRUE(GUI::ScreenC::Instance()->Act(calls, error)) << calls << ": " << error;
        OS::EventLoopC::Get().ProcessPending();
    }

    static void ActRefused(const std::string& calls)
    {
        std::string error;
        EXPECT_FALSE(GUI::ScreenC::Instance()->Act(calls, error)) << calls;
        OS::EventLoopC::Get().ProcessPending();
    }

    /// All that the page gets; Host/VellorScreens/ScreenState.md describes it.
    static nlohmann::json GetScreen() { return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson()); }
    static std::string GetTitle() { return GetScreen()["title"]; }

    /// By its id or place, as in Act: 7 or "#0". Null when the screen has no such control.
    static nlohmann::json GetCtrl(const nlohmann::json& ctrl)
    {
        const auto screen = GetScreen();
        for (const auto& shown : screen["ctrls"]) {
            if (shown[ctrl.is_string() ? "place" : "id"] == ctrl) {
                return shown;
            }
        }
        return nullptr;
    }

    /// "hidden" when the control takes no room, "missing" when there is none.
    static std::string GetText(const nlohmann::json& ctrl = "#0")
    {
        const auto shown = GetCtrl(ctrl);
        return shown.is_null() ? "missing" : !shown["visible"] ? "hidden" : shown.value("text", "");
    }

    /// First cells of the rows of the first control.
    static std::string GetRows()
    {
        std::string rows;
        const auto list = GetCtrl("#0");
        for (const auto& row : list["rows"]) {
            rows += (rows.empty() ? "" : " ") + std::string(row["cells"][0]);
        }
        return rows;
    }

    /// Empty when there is no such key.
    static std::string GetKeyLabel(int key)
    {
        const auto shown = GetScreen()["keys"][key];
        return shown.is_null() ? "" : shown["label"];
    }

    /// The labels of all keys, with a blank between them.
    static std::string GetKeys()
    {
        std::string labels;
        for (int key = GUI::F1; key <= GUI::SHIFT_F6; ++key) {
            const std::string label = GetKeyLabel(key);
            labels += label.empty() || labels.empty() ? label : " " + label;
        }
        return labels;
    }

    /// Numbers of the messages and info texts since the last call.
    static std::vector<unsigned> TakeMessages()
    {
        std::vector<unsigned> numbers;
        for (const GUI::MessageT& message : GUI::ScreenC::Instance()->TakeMessages()) {
            numbers.push_back(message.m_uNumber);
        }
        return numbers;
    }

    ManualClockC m_clock;

private:
    /// What no test expects would wait for its answer for ever.
    static void WatchMessage()
    {
        constexpr int second = 1000;
        constexpr int patience = 600;
        const auto timer = std::make_shared<int>();
        *timer = OS::EventLoopC::Get().StartTimer(second, second, [timer, left = patience]() mutable {
            const auto message = GetScreen()["message"];
            if (message.is_null()) {
                OS::EventLoopC::Get().StopTimer(*timer);
            } else if (--left == 0) {
                left = patience;  // for the one below
                ADD_FAILURE() << "unexpected message: " << message["text"];
                std::string error;
                bool isAnswered = GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error);
                for (int key = GUI::F1; !isAnswered && key <= GUI::SHIFT_F6; ++key) {
                    isAnswered = GUI::ScreenC::Instance()->Act("[[\"Key\", " + std::to_string(key) + "]]", error);
                }
            }
        });
    }
};

}  // namespace TST
