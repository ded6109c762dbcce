/*
 * Checks in which order screens, dialogs and applications hear of opening and closing, above all
 * when one ends while its own handler still runs. A test plants actions in m_do, drives the
 * screens with Act or a timer, and compares what was logged since the last LogC::Take. In the log,
 * exit code 1 comes from EC_KEY_CONT, 3 from EC_KEY_QUIT and 2 from removal, while "~" is the
 * destructor of a test dialog.
 */
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TestScreens.h"

using namespace GUI;

namespace {

class StackScenarios : public ScreensTest {
protected:
    // The action has to be in m_do before Run, which triggers it. The Take at the end drops the
    // start-up entries, so a test begins with an empty log.
    StackScenarios()
    {
        m_pApplication->m_do["init"] = [this] { m_pApplication->AddController(1, m_pMenu, true); };
        Run(m_pApplication);
        LogC::Take();
    }

    TestControllerC* OpenChild(const std::string& name)
    {
        auto* child = new TestControllerC(name);
        m_pMenu->AddController(1, child, true);
        LogC::Take();
        return child;
    }

    TestApplicationC* m_pApplication = new TestApplicationC;
    // Without a dialog, the menu adds neither "menuD" entries nor a "~" to the log.
    TestControllerC* m_pMenu = new TestControllerC("menu", false);
};

}  // namespace

TEST_F(StackScenarios, AScreenLivesUntilItsMessageIsAnswered)
{
    auto* child = OpenChild("child");
    child->m_do["F1"] = [] { ShowMessageBox(0, 1, "Wait"); };
    // Fires while the F1 handler waits in ShowMessageBox. The child is told closed2 at once, but
    // its "~" has to come after "child.F1end", since OnF1Pressed goes on using the object.
    OS::EventLoopC::Get().StartTimer(10, 0, [this] {
        EXPECT_TRUE(m_pMenu->RemoveController(1));
        m_pMenu->AddController(1, new TestControllerC("next"), true);
    });
    OS::EventLoopC::Get().StartTimer(3600000, 0, [this] {
        EXPECT_EQ(LogC::Take(),
                  "child.F1 childD.closed2 child.closed2 menu.back next.init next.active nextD.init nextD.shown "
                  "nextD.refresh");
        // The message lies below this handler, but the new screen doesn't know it: it goes at once.
        EXPECT_TRUE(m_pMenu->RemoveController(1));
        EXPECT_EQ(LogC::Take(), "nextD.closed2 next.closed2 ~ menu.back");
        // Lets ShowMessageBox return, and with it the Key call below, which has waited since.
        EXPECT_EQ(Act(R"([["Answer", 2]])"), "");
    });
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "child.F1end ~");
}

TEST_F(StackScenarios, AnApplicationEndsUnderTheMessageOfItsScreen)
{
    auto* application = new TestApplicationC;
    auto* screen = new TestControllerC("screen");
    application->m_do["run"] = [=] { application->AddController(1, screen, true); };
    screen->m_do["F1"] = [] { ShowMessageBox(0, 1, "Wait"); };
    Run(application);
    LogC::Take();
    OS::EventLoopC::Get().StartTimer(10, 0, [=] { application->Close(EC_KEY_QUIT); });
    OS::EventLoopC::Get().StartTimer(60000, 0, [this] {
        EXPECT_EQ(LogC::Take(), "screen.F1 screenD.closed3 screen.closed3 app.closed3");
        // The earlier application is current again before the closed one is deleted: "ended"
        // follows once the F1 handler has returned.
        EXPECT_EQ(ScreenC::Instance()->GetApplication(), m_pApplication);
        EXPECT_EQ(Act(R"([["Answer", 2]])"), "");
    });
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "screen.F1end ~ ended");
}

TEST_F(StackScenarios, QuitEndsWhatPassesItOn)
{
    auto* child = OpenChild("child");
    auto* grandchild = new TestControllerC("grandchild");
    child->AddController(1, grandchild, true);
    // The child closes itself in its own callback, after which TestControllerC still calls the
    // base handler on it. The menu has no such action, so the quit stops there.
    child->m_do["child1:3"] = [=] { child->Close(EC_KEY_QUIT); };
    LogC::Take();
    EXPECT_EQ(Act(R"([["Quit"]])"), "");
    EXPECT_EQ(LogC::Take(),
              "grandchild.leave? grandchildD.closed3 grandchild.dialog1:3 grandchild.closed3 child.child1:3 "
              "childD.closed3 child.closed3 menu.child1:3 menu.back ~ ~");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), m_pMenu);
}

TEST_F(StackScenarios, PagesCloseFromInside)
{
    // The first three are callbacks of the second page, run as Tab opens it; "nopage" belongs to
    // the first page, run as it is left. Each closes the whole tabbed controller in the middle of
    // the switch.
    for (const std::string when : {"init", "active", "page", "nopage"}) {
        SCOPED_TRACE(when);
        auto* tabbed = new TabbedControllerC;
        auto* first = new TestControllerC("first");
        auto* second = new TestControllerC("second");
        tabbed->AddPage(first, "1");
        tabbed->AddPage(second, "2");
        m_pMenu->AddController(1, tabbed, true);
        (when == "nopage" ? first : second)->m_do[when] = [tabbed] { tabbed->Close(5); };
        LogC::Take();
        Act(R"([["Tab", 1]])");
        const std::string calls = LogC::Take();
        EXPECT_NE(calls.find("menu.child1:5 menu.back"), std::string::npos) << calls;
        EXPECT_EQ(calls.find("closed5", calls.find("menu.child1:5")), std::string::npos) << calls;
        // Looks for a second "first.nopage". Without a first one, npos + 1 wraps to 0 and the
        // whole log is searched, again in vain.
        EXPECT_EQ(calls.find("first.nopage", calls.find("first.nopage") + 1), std::string::npos) << calls;
        EXPECT_EQ(m_pMenu->GetController(1), nullptr);
        EXPECT_EQ(ScreenC::Instance()->GetActiveController(), m_pMenu);
    }
}

TEST_F(StackScenarios, APageRemovesItselfInItsKey)
{
    auto* tabbed = new TabbedControllerC;
    auto* first = new TestControllerC("first");
    tabbed->AddPage(first, "1");
    tabbed->AddPage(new TestControllerC("second"), "2");
    m_pMenu->AddController(1, tabbed, true);
    // The page goes while OnF1Pressed still runs on it. The Close that follows there must not end
    // the tabbed controller.
    first->m_do["F1"] = [tabbed] { EXPECT_TRUE(tabbed->GetTabbedDialog()->RemovePage(0)); };
    LogC::Take();
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    const std::string calls = LogC::Take();
    EXPECT_EQ(calls.substr(0, calls.find(" second")), "first.F1 first.nopage firstD.closed2 first.closed2");
    EXPECT_EQ(m_pMenu->GetController(1), tabbed) << calls;
    EXPECT_EQ(tabbed->GetTabbedDialog()->GetPageCount(), 1);
}

TEST_F(StackScenarios, AMessageDuringTheStartBringsTheApplicationToTheFront)
{
    auto* application = new TestApplicationC;
    application->AddGuardController(1, new TestControllerC("guard", false));
    application->m_do["run"] = [application] {
        EXPECT_FALSE(application->IsActive());
        // Fires inside ShowMessageBox, before "first" is added, so the active controller it closes
        // is the guard. The answer then lets the run action go on.
        OS::EventLoopC::Get().StartTimer(10, 0, [application] {
            EXPECT_TRUE(application->IsActive());
            ScreenC::Instance()->GetActiveController()->Close(EC_KEY_CONT);
            EXPECT_EQ(Act(R"([["Answer", 2]])"), "");
        });
        ShowMessageBox(3, 1, "Ready");
        // It had nothing to show yet, and is still open.
        application->AddController(1, new TestControllerC("first", false), true);
    };
    Run(application);
    EXPECT_EQ(LogC::Take(), "app.init app.run guard.init guard.active guard.closed1 first.init first.active");
}

TEST_F(StackScenarios, OpenedFromACoveredScreen)
{
    auto* child = OpenChild("child");
    m_pMenu->AddController(2, new TestControllerC("second", false));
    EXPECT_TRUE(m_pMenu->SetActiveController(2, false));
    EXPECT_EQ(LogC::Take(), "");  // waits until the menu is back
    EXPECT_EQ(m_pMenu->GetActiveControllerID(), 2);

    EXPECT_TRUE(m_pMenu->SetActiveController(2, true));
    EXPECT_EQ(LogC::Take(), "second.init second.active");
    // What lies on a closed screen stays up.
    child->Close(EC_KEY_CONT);
    // There is no menu.back yet, as controller 2 still covers the menu.
    EXPECT_EQ(LogC::Take(), "childD.closed1 child.closed1 menu.child1:1");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), m_pMenu->GetController(2));
    m_pMenu->GetController(2)->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(), "second.closed1 menu.child2:1 menu.back");
}

TEST_F(StackScenarios, ADialogGivesWayToAScreenThatCoversTheOneBeforeIt)
{
    auto* child = OpenChild("child");
    child->AddDialog(2, new TestDialogC("choice"), true);
    child->m_do["dialog2:1"] = [child] { child->AddController(1, new TestControllerC("editor", false), true); };
    LogC::Take();
    EXPECT_TRUE(child->GetDialog(2)->Close(EC_KEY_CONT));
    // The child's own dialog isn't shown in between: childD.shown waits until the editor has
    // closed.
    EXPECT_EQ(LogC::Take(), "choice.closed1 child.dialog2:1 editor.init editor.active");
    child->GetController(1)->Close(EC_KEY_CONT);
    EXPECT_EQ(LogC::Take(), "editor.closed1 child.child1:1 child.back childD.shown childD.refresh");

    // Quit closes the controller whatever its handler does.
    child->SetActiveDialog(2);
    child->m_do["dialog2:3"] = [child] { child->SetActiveDialog(1); };
    LogC::Take();
    EXPECT_EQ(Act(R"([["Quit"]])"), "");
    // The first 41 characters end right after "child.dialog2", so the exit code and all that
    // follows stay unchecked.
    EXPECT_EQ(LogC::Take().substr(0, 41), "child.leave? choice.closed3 child.dialog2");
    EXPECT_EQ(m_pMenu->GetController(1), nullptr);
}
