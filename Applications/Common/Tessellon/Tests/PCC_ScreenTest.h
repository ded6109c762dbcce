#pragma once

#include "ABL_RunApplication.h"
#include "GUI_Application.h"
#include "GUI_Screen.h"
#include "OS_EventLoop.h"
#include "PCC_AppModel.h"
#include "PCC_JobTest.h"
#include "TST_ManualClock.h"

#include <nlohmann/json.hpp>

/// Tests that use a screen of the application as its user does, on the simulated instruments.
class ScreenTestC : public JobTestC {
protected:
    ScreenTestC()
    {
        m_holder.SetModel(&m_model);
        GUI::ScreenC::Instance()->SetAnswerAll(true);  // else a message waits for ever
    }
    ~ScreenTestC() override
    {
        if (GUI::ScreenC::Instance()->GetApplication() != nullptr) {
            GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_QUIT);
        }
        m_clock.Pass(0);
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->SetAnswerAll(false);
    }

    /// The only screen of an application.
    template <class ControllerT>
    ControllerT& Run(ControllerT* controller)
    {
        if (controller->GetModel() == nullptr) {
            controller->SetModel(&m_model);
        }
        auto* application = new ApplicationC(m_iExitCode);
        application->AddController(1, controller, true);
        EXPECT_EQ(ABL::RunApplication(application, nullptr, 15035, 0, 0), 1);
        m_clock.Pass(0);
        return *controller;
    }

    /// What a user does; the test fails when it is refused.
    void Act(const std::string& calls)
    {
        std::string error;
        EXPECT_TRUE(GUI::ScreenC::Instance()->Act(calls, error)) << calls << ": " << error;
        m_clock.Pass(0);
    }

    /// What the screen refuses.
    void ActRefused(const std::string& calls)
    {
        std::string error;
        EXPECT_FALSE(GUI::ScreenC::Instance()->Act(calls, error)) << calls;
        m_clock.Pass(0);
    }

    /// Those that wanted an answer, since the last call.
    static std::size_t CountMessages()
    {
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        return static_cast<std::size_t>(std::count_if(messages.begin(), messages.end(),
                                                      [](const auto& message) { return message.m_iAnswer != 0; }));
    }

    static nlohmann::json GetScreen() { return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson()); }
    static std::string GetKeyLabel(int key)
    {
        const auto screen = GetScreen();
        return screen["keys"][key].is_null() ? "" : screen["keys"][key]["label"].get<std::string>();
    }

    TST::ManualClockC m_clock;
    PCC::AppModel& m_model = *new PCC::AppModel;  ///< held below
    GUI::ModelHandlerC m_holder;
    int m_iExitCode = 0;  ///< of the screen, once it has closed

private:
    class ApplicationC : public GUI::ApplicationC {
    public:
        explicit ApplicationC(int& exitCode) : GUI::ApplicationC(15035), m_exitCode(exitCode) {}
        void OnActiveControllerClosed(int, int exitCode) override
        {
            m_exitCode = exitCode;
            Close(exitCode);
        }

    private:
        int& m_exitCode;
    };
};
