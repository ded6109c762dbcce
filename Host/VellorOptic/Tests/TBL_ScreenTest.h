/*
 * Test fixture that opens applications on the shared screen and collects the messages they raise.
 * Run starts a controller in an application of its own and works off pending events, so the test
 * gets the controller back with its start-up done. The destructor closes what the test left open.
 */
#pragma once

#include "ABL_FrameTest.h"
#include "ABL_RunApplication.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_SingleControllerApp.h"
#include "TST_ManualClock.h"

/// Screens over each other, on a clock of the test's own.
class ScreenTestC : public FrameTestC {
protected:
    ~ScreenTestC() override
    {
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        // The loop ends only when no application is left, so every round closes the present one
        // and processes its events before asking again.
        while (GUI::ScreenC::Instance()->GetApplication() != nullptr) {
            GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_ESC);
            OS::EventLoopC::Get().ProcessPending();
        }
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        // The screen outlives the fixture: messages not taken here would turn up in the next test.
        GUI::ScreenC::Instance()->TakeMessages();
    }

    template <class ControllerT>
    static ControllerT* Run(ControllerT* controller)
    {
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(controller);
        EXPECT_EQ(ABL::RunApplication(application, nullptr, 0, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
        return controller;
    }

    /// Numbers of the messages since the last call.
    static std::vector<unsigned> TakeMessages()
    {
        std::vector<unsigned> numbers;
        for (const GUI::MessageT& message : GUI::ScreenC::Instance()->TakeMessages()) {
            numbers.push_back(message.m_uNumber);
        }
        return numbers;
    }

    static int CountPoints() { return ODM::DbTechnicalPointExtentC(GetJob()).Count(); }

    SIM::WorldC& m_world = SIM::WorldC::Get();
    TST::ManualClockC m_clock;
};
