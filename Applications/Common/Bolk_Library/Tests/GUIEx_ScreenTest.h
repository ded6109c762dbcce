/*
 * Runs a dialog or controller inside a small application, so that a test can act on it like a
 * user, and reads back the screen's JSON as short strings. Show wraps a dialog in a controller and
 * passes it to Run, which starts the application and processes pending events before it returns.
 * End closes whatever is still open and also runs on destruction, so that no screen or message
 * reaches the next test.
 */
#pragma once

#include "ABL_FrameTest.h"
#include "ABL_RunApplication.h"
#include "GUI_Application.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "TST_ManualClock.h"

#include <nlohmann/json.hpp>

/// Puts screens of the library in front and reads what the user sees.
class ScreenTestC : public FrameTestC {
protected:
    // Members are destroyed after this body, so the manual clock still exists while the screens
    // close.
    ~ScreenTestC() override { End(); }

    /// In the application's only screen.
    static void Show(GUI::BaseDialogC* dialog)
    {
        auto* screen = new GUI::ControllerC;
        screen->AddDialog(1, dialog, true);
        Run(screen);
    }

    static void Run(GUI::ControllerC* screen)
    {
        auto* application = new ApplicationC(screen);
        EXPECT_EQ(ABL::RunApplication(application, nullptr, 15035, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
    }

    static void End()
    {
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        // Closing takes effect through the event loop, and another application may then be in
        // front, so this repeats until none is left.
        while (GUI::ScreenC::Instance()->GetApplication() != nullptr) {
            GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_ESC);
            OS::EventLoopC::Get().ProcessPending();
        }
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        GUI::ScreenC::Instance()->TakeMessages();
    }

    // Returns by value. Keep the result in a variable before looping over a part of it, as the
    // loop would otherwise refer into a destroyed temporary.
    static nlohmann::json GetScreen() { return nlohmann::json::parse(GUI::ScreenC::Instance()->GetJson()); }
    static std::string GetTitle() { return GetScreen()["title"]; }

    /// Labels of the keys that can be pressed.
    static std::string GetKeys()
    {
        std::string keys;
        const auto screen = GetScreen();
        for (const auto& key : screen["keys"]) {
            // Keys without an entry are null and are skipped, so the position in the text is not
            // the key number.
            keys += key.is_null() ? "" : (keys.empty() ? "" : " ") + std::string(key["label"]);
        }
        return keys;
    }

    /// First cells of the rows of the first control.
    static std::string GetRows()
    {
        std::string rows;
        const auto screen = GetScreen();
        for (const auto& row : screen["ctrls"][0]["rows"]) {
            rows += (rows.empty() ? "" : " ") + std::string(row["cells"][0]);
        }
        return rows;
    }

    static std::string GetText(int ctrl = 0) { return GetScreen()["ctrls"][ctrl]["text"]; }

    /// The numbers of the messages since the last call.
    static std::vector<unsigned> TakeMessages()
    {
        std::vector<unsigned> numbers;
        for (const GUI::MessageT& message : GUI::ScreenC::Instance()->TakeMessages()) {
            numbers.push_back(message.m_uNumber);
        }
        return numbers;
    }

    TST::ManualClockC m_clock;

private:
    class ApplicationC : public GUI::ApplicationC {
    public:
        explicit ApplicationC(GUI::ControllerC* screen) : m_pScreen(screen) {}
        void OnInitApplication() override { AddController(1, m_pScreen, true); }
        // The application has just this one controller, so it ends with it and passes on its exit
        // code.
        void OnActiveControllerClosed(int, int exitCode) override { Close(exitCode); }

    private:
        GUI::ControllerC* m_pScreen;
    };
};
