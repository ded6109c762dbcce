/*
 * Pins down the order in which applications, controllers, dialogs and listeners hear that they
 * open, come up, are covered and close. A test hooks lambdas into m_do under an event name such as
 * "child1:2" (child 1 closed with code 2), drives the screens by direct calls or by JSON through
 * Act, and compares the log. LogC::Take also empties the log, so an expectation covers just what
 * happened since the Take before it, and a bare Take drops the setup. A "~" in the log is a dialog
 * being destroyed, which makes the moment of deletion part of the tested order.
 */
#include "GUI_TestScreens.h"

using namespace GUI;

class OrderOfCalls : public ScreensTest {
protected:
    OrderOfCalls()
    {
        // Only stored here; it runs inside Run, so a test can still add hooks, guards and
        // listeners first. The menu gets id 1, hence "child1:..." in the application's log.
        m_pApplication->m_do["init"] = [this] { m_pApplication->AddController(1, m_pMenu, true); };
    }

    TestApplicationC* m_pApplication = new TestApplicationC;
    TestControllerC* m_pMenu = new TestControllerC("menu");
};

// Follows one child from opening to closing, then ends the application from its own handler.
TEST_F(OrderOfCalls, StartOpenCloseEnd)
{
    m_pApplication->SetActivateListener(new ListenerC("appL"));
    m_pMenu->SetActivateListener(new ListenerC("menuL"));
    Run(m_pApplication);
    // The controller hears init and active before its dialog is set up. Its listener comes last,
    // once the dialog has been refreshed.
    EXPECT_EQ(LogC::Take(), "app.init app.run appL+ menu.init menu.active menuD.init menuD.shown menuD.refresh menuL+");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), m_pMenu);
    EXPECT_TRUE(m_pMenu->IsActive());

    auto* child = new TestControllerC("child");
    EXPECT_TRUE(m_pMenu->AddController(7, child));
    // Id 7 is taken, so the call returns false and the child stays where it is.
    EXPECT_FALSE(m_pMenu->AddController(7, child));
    // Without the third argument a child is only stored: its init waits for SetActiveController.
    EXPECT_EQ(LogC::Take(), "");
    EXPECT_TRUE(m_pMenu->SetActiveController(7));
    EXPECT_EQ(LogC::Take(), "menuL- child.init child.active childD.init childD.shown childD.refresh");
    EXPECT_FALSE(m_pMenu->IsActive());
    EXPECT_EQ(m_pMenu->GetActiveControllerID(), 7);

    // The closed child is readable in the parent's handler, and goes right after its own has returned.
    m_pMenu->m_do["child7:1"] = [this] {
        EXPECT_EQ(m_pMenu->GetController(7)->GetDialog(1)->GetTitle(), StringC("childD"));
    };
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    // The parent is up again, menuL+ included, while the child's F1 handler is still running. Code
    // after a Close can't count on its own screen being the active one.
    EXPECT_EQ(
        LogC::Take(),
        "child.F1 childD.closed1 child.closed1 menu.child7:1 menu.back menuD.shown menuD.refresh menuL+ child.F1end ~");
    EXPECT_EQ(m_pMenu->GetController(7), nullptr);
    // -1 stands for no open child.
    EXPECT_EQ(m_pMenu->GetActiveControllerID(), -1);

    // Without this handler the application, having nothing else to show, would bring the menu up
    // again.
    m_pApplication->m_do["child1:2"] = [this] { m_pApplication->Close(EC_KEY_ESC); };
    EXPECT_EQ(Act(R"([["Escape"]])"), "");
    EXPECT_EQ(LogC::Take(),
              "menu.leave? menuD.closed2 menu.dialog1:2 menuL- menu.closed2 app.child1:2 appL- app.closed2");
    // The application is deleted from the event loop, not inside Act, so "~ ended" needs the clock
    // to move.
    m_time.Pass(1);
    EXPECT_EQ(LogC::Take(), "~ ended");
}

// RunController asks CreateController for an id that has no controller yet and uses the kept one
// from then on.
TEST_F(ScreensTest, AnApplicationMakesItsScreensWhenTheyAreMissing)
{
    class MakerC : public TestApplicationC {
    public:
        using ApplicationC::RunController;

        std::unique_ptr<ControllerC> CreateController(int id) override
        {
            // The id goes into the name, so "made3" in the log proves which one was asked for.
            return std::make_unique<TestControllerC>("made" + std::to_string(id), false);
        }
    };
    auto* const maker = new MakerC;
    maker->m_do["init"] = [maker] { maker->RunController(3); };
    Run(maker);
    EXPECT_EQ(LogC::Take(), "app.init app.run made3.init made3.active");

    ControllerC* const made = maker->GetController(3);
    maker->m_do["child3:1"] = [maker] { maker->RunController(3); };
    made->Close(EC_KEY_CONT);
    // No "made3.init" the second time: an application keeps a closed child, whereas a controller
    // lets it go, as GetController(7) above shows.
    EXPECT_EQ(LogC::Take(), "made3.closed1 app.child3:1 made3.active");
    EXPECT_EQ(maker->GetController(3), made);

    auto refused = std::make_unique<TestControllerC>("refused");
    // This form takes ownership even when it refuses, so the new controller is destroyed by the
    // call. With a raw pointer the caller keeps it.
    EXPECT_FALSE(maker->AddController(3, std::move(refused)));
    EXPECT_EQ(LogC::Take(), "~") << "its dialog went with it";

    // Open answers true although id 3 is taken: the new controller is destroyed, which gives the
    // "~", and the old one is activated.
    maker->m_do["child3:1"] = [maker] { EXPECT_TRUE(maker->Open(3, std::make_unique<TestControllerC>("in vain"))); };
    made->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(), "made3.closed1 app.child3:1 ~ made3.active") << "the one that is kept comes up";
}

// As the handler opens another screen, the menu isn't brought up in between: there is no
// "menu.back" until the second screen has closed too.
TEST_F(OrderOfCalls, TheNextScreenOpensInTheHandlerOfTheClosedOne)
{
    Run(m_pApplication);
    auto* first = new TestControllerC("first");
    m_pMenu->AddController(1, first, true);
    LogC::Take();
    m_pMenu->m_do["child1:1"] = [this] { m_pMenu->AddController(2, new TestControllerC("second"), true); };
    first->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(),
              "firstD.closed1 first.closed1 menu.child1:1 "
              "second.init second.active secondD.init secondD.shown secondD.refresh");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), m_pMenu->GetController(2));

    // It comes back to what both have covered.
    m_pMenu->GetController(2)->Close(55);
    // The exit code, here 55, goes unchanged through dialog, controller and parent handler.
    EXPECT_EQ(LogC::Take(), "secondD.closed55 second.closed55 menu.child2:55 menu.back menuD.shown menuD.refresh");
}

// A child that closes itself in init never gets active, and one that does so in active never gets
// its dialog set up. The dialog has no "closed" entry either, since it never came up.
TEST_F(OrderOfCalls, WhatAHandlerClosesDoesNotComeUpFurther)
{
    Run(m_pApplication);
    for (const std::string when : {"init", "active"}) {
        auto* child = new TestControllerC("child");
        child->m_do[when] = [child] { child->Close(EC_KEY_ESC); };
        LogC::Take();
        // Id 1 is free again in the second round because the closed child was removed in the
        // first.
        m_pMenu->AddController(1, child, true);
        const std::string before = when == "init" ? "child.init " : "child.init child.active ";
        EXPECT_EQ(LogC::Take(), before + "child.closed2 menu.child1:2 menu.back menuD.shown menuD.refresh ~");
    }
}

// A guard comes up in place of the screen it guards. Closed with code 1 (EC_KEY_CONT) it lets the
// opening go on; one added in init still runs before active.
TEST_F(OrderOfCalls, GuardsRunFirst)
{
    m_pMenu->AddGuardController(1, new TestControllerC("guard1", false));
    m_pMenu->m_do["init"] = [this] { m_pMenu->AddGuardController(1, new TestControllerC("guard2", false)); };
    Run(m_pApplication);
    EXPECT_EQ(LogC::Take(), "app.init app.run guard1.init guard1.active");
    // While a guard is up, it is the active controller.
    ScreenC::Instance()->GetActiveController()->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(), "guard1.closed1 menu.init guard2.init guard2.active");
    ScreenC::Instance()->GetActiveController()->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(), "guard2.closed1 menu.active menuD.init menuD.shown menuD.refresh");

    // Any other code closes the guarded screen.
    auto* child = new TestControllerC("child");
    child->AddGuardController(1, new TestControllerC("guard3", false));
    m_pMenu->AddController(1, child, true);
    LogC::Take();
    ScreenC::Instance()->GetActiveController()->Close(EC_KEY_ESC);
    // The child never got init, yet it hears closed, and the guard's code 2 reaches the parent as
    // the child's own.
    EXPECT_EQ(LogC::Take(), "guard3.closed2 child.closed2 menu.child1:2 menu.back menuD.shown menuD.refresh");
}

// Closing a dialog brings up the one below it. The controller is asked for leave only when its
// last dialog is to close.
TEST_F(OrderOfCalls, DialogsOfOneController)
{
    Run(m_pApplication);
    auto* second = new TestDialogC("second");
    m_pMenu->AddDialog(2, second, true);
    EXPECT_EQ(m_pMenu->GetActiveDialogID(), 2);
    LogC::Take();
    EXPECT_EQ(Act(R"([["Escape"]])"), "");
    EXPECT_EQ(LogC::Take(), "second.closed2 menu.dialog2:2 menuD.shown menuD.refresh");

    // The last one closes the controller, which may refuse.
    m_pMenu->m_bMayClose = false;
    // A refused call returns a text that isn't empty.
    EXPECT_NE(Act(R"([["Escape"]])"), "");
    EXPECT_EQ(LogC::Take(), "menu.leave?");
    EXPECT_TRUE(m_pMenu->IsActive());

    // Or the handler brings the same dialog back.
    m_pMenu->m_bMayClose = true;
    m_pMenu->m_do["dialog1:2"] = [this] { m_pMenu->SetActiveDialog(1); };
    EXPECT_EQ(Act(R"([["Escape"]])"), "");
    // Leave was given, but the handler set a dialog active again, so there is no "menu.closed2".
    EXPECT_EQ(LogC::Take(), "menu.leave? menuD.closed2 menu.dialog1:2 menuD.shown menuD.refresh");
}

// The application underneath stays open: its listener hears "-", but none of its screens is told
// closed.
TEST_F(OrderOfCalls, AnApplicationOverAnother)
{
    m_pApplication->SetActivateListener(new ListenerC("appL"));
    Run(m_pApplication);
    LogC::Take();
    auto* second = new TestApplicationC;
    second->m_do["run"] = [second] { second->AddController(1, new TestControllerC("other"), true); };
    second->m_do["child1:1"] = [second] { second->Close(1); };
    Run(second);
    EXPECT_EQ(LogC::Take(), "appL- app.init app.run other.init other.active otherD.init otherD.shown otherD.refresh");

    EXPECT_FALSE(m_pMenu->IsActive());
    EXPECT_FALSE(m_pApplication->IsActive());

    // Nothing comes up in the one underneath.
    m_pMenu->AddController(1, new TestControllerC("late"), true);
    // The new child is kept, and its init comes only when the upper application has closed.
    EXPECT_EQ(LogC::Take(), "");
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(),
              "other.F1 otherD.closed1 other.closed1 app.child1:1 app.closed1 appL+ "
              "late.init late.active lateD.init lateD.shown lateD.refresh other.F1end");
    m_time.Pass(1);
    EXPECT_EQ(LogC::Take(), "~ ended");
}

// With no handler a closed screen is activated again without a second init. If the handler removes
// it, nothing is left and the application closes with code 3, the one EC_KEY_QUIT gives.
TEST_F(OrderOfCalls, AnApplicationWithNothingOpenBringsBackTheLastOrEnds)
{
    Run(m_pApplication);
    LogC::Take();
    m_pMenu->Close(EC_KEY_ESC);
    EXPECT_EQ(LogC::Take(), "menuD.closed2 menu.closed2 app.child1:2 menu.active menuD.shown menuD.refresh");
    m_pApplication->m_do["child1:2"] = [this] { m_pApplication->RemoveController(1); };
    m_pMenu->Close(EC_KEY_ESC);
    EXPECT_EQ(LogC::Take(), "menuD.closed2 menu.closed2 app.child1:2 app.closed3");
}

TEST_F(OrderOfCalls, Pages)
{
    Run(m_pApplication);
    auto* tabbed = new TabbedControllerC;
    auto* first = new TestControllerC("first");
    auto* second = new TestControllerC("second");
    EXPECT_TRUE(tabbed->AddPage(first, "1"));
    EXPECT_TRUE(tabbed->AddPage(second, "2"));
    EXPECT_TRUE(tabbed->AddPage(new TestDialogC("third"), "3"));
    // A page gets its parent only once the tabbed controller comes up.
    EXPECT_EQ(first->GetParent(), nullptr);
    LogC::Take();
    m_pMenu->AddController(1, tabbed, true);
    EXPECT_EQ(LogC::Take(),
              "first.init first.active firstD.init firstD.shown firstD.refresh first.page firstD.refresh");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), tabbed);
    EXPECT_EQ(first->GetParent(), tabbed);
    EXPECT_TRUE(first->IsActive());

    EXPECT_EQ(Act(R"([["Tab", 1]])"), "");
    // Leaving a page gives "nopage", not "closed", so a return to it needs no init.
    EXPECT_EQ(LogC::Take(),
              "first.nopage second.init second.active secondD.init secondD.shown secondD.refresh "
              "second.page secondD.refresh");
    tabbed->SetActivePage(2);
    EXPECT_EQ(LogC::Take(), "second.nopage third.init third.shown third.refresh third.refresh");
    tabbed->SetActivePage(0);
    EXPECT_EQ(LogC::Take(), "first.active firstD.shown firstD.refresh first.page firstD.refresh");

    // The page answers for the whole, and its code closes the whole.
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    // Pages that aren't in front are closed too. The three "~" are one for each page's dialog and
    // wait until F1 has returned.
    EXPECT_EQ(LogC::Take(),
              "first.F1 first.nopage third.closed1 firstD.closed1 first.closed1 secondD.closed1 "
              "second.closed1 menu.child1:1 menu.back menuD.shown menuD.refresh first.F1end ~ ~ ~");
}

TEST_F(OrderOfCalls, ADialogWaitsUnderAnotherApplication)
{
    Run(m_pApplication);
    auto* second = new TestApplicationC;
    second->m_do["run"] = [second] { second->AddController(1, new TestControllerC("other"), true); };
    Run(second);
    LogC::Take();
    m_pMenu->AddDialog(2, new TestDialogC("late"), true);
    EXPECT_EQ(LogC::Take(), "");
    second->Close(EC_KEY_QUIT);
    // The waiting dialog comes up instead of menuD, which is why there is no "menuD.shown".
    EXPECT_EQ(LogC::Take(), "otherD.closed3 other.closed3 app.closed3 late.init late.shown late.refresh");
    EXPECT_EQ(GetState()["title"], "late");
}

TEST_F(OrderOfCalls, AListenerHearsWhenItsScreenIsComplete)
{
    m_pMenu->m_do["active"] = [this] { m_pMenu->SetActivateListener(new ListenerC("first")); };
    Run(m_pApplication);
    // Set during active, the listener still waits for the refresh. Set on a screen that is already
    // complete, as below, it hears "+" at once, after the old one's "-".
    EXPECT_EQ(LogC::Take(), "app.init app.run menu.init menu.active menuD.init menuD.shown menuD.refresh first+");
    m_pMenu->SetActivateListener(new ListenerC("second"));
    EXPECT_EQ(LogC::Take(), "first- second+");
}

TEST_F(OrderOfCalls, ARemovedScreenGivesWayToTheOneClosedBeforeIt)
{
    Run(m_pApplication);
    auto* survey = new TestControllerC("survey");
    m_pApplication->m_do["child1:1"] = [&] { m_pApplication->AddController(2, survey, true); };
    // Once survey is removed, the application falls back to the menu, which was closed earlier but
    // kept, so it gets active without init.
    m_pApplication->m_do["child2:-1"] = [this] { m_pApplication->RemoveController(2); };
    m_pMenu->Close(EC_KEY_CONT);
    LogC::Take();
    survey->Close(-1);
    EXPECT_EQ(LogC::Take(), "surveyD.closed-1 survey.closed-1 app.child2:-1 menu.active menuD.shown menuD.refresh");
}
