#pragma once

#include "PCC_AppModel.h"
#include "PCC_Tokens.h"
#include "TST_Screen.h"

/// Tests that use a screen of the application as its user does, with the application's model.
class ScreenTestC : public TST::ScreenTestC {
protected:
    ScreenTestC()
    {
        m_holder.SetModel(&m_model);
        GUI::ScreenC::Instance()->SetAnswerAll(true);  // else a message waits for ever
    }
    ~ScreenTestC() override { End(EC_KEY_QUIT); }  // while the model lives

    /// The only screen of an application.
    template <class ControllerT>
    ControllerT& Run(ControllerT* controller)
    {
        if (controller->GetModel() == nullptr) {
            controller->SetModel(&m_model);
        }
        auto* application = new ApplicationC(m_iExitCode);
        application->AddController(1, controller, true);
        Start(application, PCC::AT_AppId);
        return *controller;
    }

    /// Those that wanted an answer, since the last call.
    static std::size_t CountMessages()
    {
        return static_cast<std::size_t>(std::ranges::count_if(
            GUI::ScreenC::Instance()->TakeMessages(), [](const auto& message) { return message.m_iAnswer != 0; }));
    }

    PCC::AppModel& m_model = *new PCC::AppModel;  ///< held below
    GUI::ModelHandlerC m_holder;
    int m_iExitCode = 0;  ///< of the screen, once it has closed

private:
    class ApplicationC : public GUI::ApplicationC {
    public:
        explicit ApplicationC(int& exitCode) : GUI::ApplicationC(PCC::AT_AppId), m_exitCode(exitCode) {}
        void OnActiveControllerClosed(int, int exitCode) override
        {
            m_exitCode = exitCode;
            Close(exitCode);
        }

    private:
        int& m_exitCode;
    };
};
