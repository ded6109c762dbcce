/*
 * Checks that a screen, page or control can be closed or removed while one of its own handlers
 * still runs, and goes only after that handler has ended. The fixture starts an application with a
 * menu; the tests open screens above it, drive them with Act or by passing time, and compare the
 * log. There the number behind "closed" is the exit code, and ~ marks the end of a test dialog, so
 * its place shows whether anything went too early. LogC::Take empties the log, so a bare call
 * discards the entries of the set-up.
 */
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TestScreens.h"
#include "GUI_TextList.h"
#include "GUI_Timer.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

using namespace GUI;

// Handlers close their own screen, remove the child that reports to them, open the next one, and then go on using their
// members. The address sanitizer finds what went too early.

namespace {

class ClosingFromInside : public ScreensTest {
protected:
    ClosingFromInside()
    {
        m_pApplication->m_do["init"] = [this] { m_pApplication->AddController(1, m_pMenu, true); };
        Run(m_pApplication);
        LogC::Take();
    }

    TestApplicationC* m_pApplication = new TestApplicationC;
    TestControllerC* m_pMenu = new TestControllerC("menu", false);
};

/// Closes itself when its timer ticks, and goes on.
class TimedC : public OBS::CommandC, public TestControllerC {
public:
    explicit TimedC(std::function<void(TimedC&)> tick) : TestControllerC("timed"), m_tick(std::move(tick))
    {
        m_observer.Attach(m_timer.GetSubject());
        m_timer.Start(10, 0);
    }

    OBS::SubjectC m_subject;

private:
    void OnTick(int, int)
    {
        // The copy does not depend on m_tick while it runs. Tell then uses the object that tick
        // may have closed or removed, so it must stay alive until this method returns.
        const auto tick = m_tick;
        tick(*this);
        Tell("end");
    }

    std::function<void(TimedC&)> m_tick;
    TimerC m_timer;
    // Declared after the timer, so it is destroyed first, while the subject it is attached to
    // still exists.
    OBS::ObserverC m_observer{methodToParam(&TimedC::OnTick), this};
};

/// A box whose list is a screen of its own.
class BoxWithScreenC : public ComboBoxDynCtrlC, public ControllerC {
public:
    ListIteratorC* GetListIterator() override { return &m_list; }
    TableDialogC* OpenSelection() override
    {
        AddController(0, new TestControllerC("chooser"));
        SetActiveController(0, true);
        return nullptr;
    }
    void OnActiveControllerClosed(int id, int exitCode) override
    {
        m_list.m_iRow = 1;
        UpdateShownText();
        // Handlers of this event may remove the box from its page, as ABoxWithAScreenOfItsOwn
        // does, yet the lines below still use its members. The row is set before, so that they see
        // the new choice.
        RaiseEvent(1);
        ControllerC::OnActiveControllerClosed(id, exitCode);
        LogC::Add(GetSelectedStr().ToUtf8());
    }

private:
    TextListC m_list{{"a#1", "b#2"}};
};

}  // namespace

// The tick at 10 ms closes its screen and then waits in a message box until the timer at 5000 ms
// answers it. At that moment the menu is back already, but timed.end and ~ are missing, as the
// handler is still on the stack.
TEST_F(ClosingFromInside, InItsOwnTimerWithAMessageBehindIt)
{
    m_pMenu->AddController(1, new TimedC([this](TimedC& timed) {
                               timed.Close(EC_KEY_CONT);
                               EXPECT_EQ(m_pMenu->GetController(1), nullptr);
                               ShowMessageBox(0, 1, "Done");
                           }),
                           true);
    LogC::Take();
    OS::EventLoopC::Get().StartTimer(5000, 0, [this] {
        EXPECT_EQ(LogC::Take(), "timedD.closed1 timed.closed1 menu.child1:1 menu.back");
        EXPECT_EQ(Act(R"([["Answer", 2]])"), "");
    });
    m_time.Pass(6000);
    EXPECT_EQ(LogC::Take(), "timed.end ~");
}

// Here the close comes from outside: the observer opens its message at 10 ms, a second timer
// closes the screen at 20 ms, and the answer at 5000 ms lets the observer go on in a screen that
// is long closed.
TEST_F(ClosingFromInside, UnderTheMessageOfItsOwnObserver)
{
    class AskingC : public TestControllerC {
    public:
        explicit AskingC(OBS::SubjectC& subject) : TestControllerC("asking") { m_observer.Attach(&subject); }

    private:
        OBS::ObserverC m_observer{[this](int, int) {
            ShowMessageBox(0, 1, "Wait");
            Tell("end");
        }};
    };
    OBS::SubjectC subject;
    m_pMenu->AddController(1, new AskingC(subject), true);
    LogC::Take();
    OS::EventLoopC::Get().StartTimer(10, 0, [&] { subject.Notify(1); });
    OS::EventLoopC::Get().StartTimer(20, 0, [this] { m_pMenu->GetController(1)->Close(EC_KEY_CONT); });
    OS::EventLoopC::Get().StartTimer(5000, 0, [this] {
        EXPECT_EQ(LogC::Take(), "askingD.closed1 asking.closed1 menu.child1:1 menu.back");
        EXPECT_EQ(Act(R"([["Answer", 2]])"), "");
    });
    m_time.Pass(6000);
    EXPECT_EQ(LogC::Take(), "asking.end ~");
}

// The observer removes the sender within its Notify and puts another screen under the same id.
// Removal logs code 2 and no menu.child1 entry, which a screen that closes itself does cause.
TEST_F(ClosingFromInside, RemovedByTheOneToWhomItReports)
{
    auto* timed = new TimedC([](TimedC& self) { self.m_subject.Notify(1); });
    m_pMenu->AddController(1, timed, true);
    OBS::ObserverC observer([this](int, int) {
        EXPECT_TRUE(m_pMenu->RemoveController(1));
        m_pMenu->AddController(1, new TestControllerC("next"), true);
    });
    observer.Attach(&timed->m_subject);
    LogC::Take();
    m_time.Pass(20);
    EXPECT_EQ(LogC::Take(),
              "timedD.closed2 timed.closed2 menu.back next.init next.active nextD.init nextD.shown "
              "nextD.refresh timed.end ~");
}

TEST_F(ClosingFromInside, WhatIsNotInUseGoesAtOnce)
{
    m_pMenu->AddController(1, new TestControllerC("old"));
    // No handler of it runs, so ~ must come without any time passing.
    EXPECT_TRUE(m_pMenu->RemoveController(1));
    EXPECT_EQ(LogC::Take(), "~");  // before a new one takes over what both have in common
}

// Entering x raises code 6 on the first line, whose observer replaces both lines while that event
// is still being raised. The new lines have no observer, so y stays in the new second line while
// the new first one keeps its text.
TEST_F(ClosingFromInside, APageThatRebuildsItself)
{
    auto* dialog = new TestDialogC("page");
    const auto rebuild = [dialog](const std::string& text) {
        dialog->RemoveAllCtrls();
        for (const int id : {1, 2}) {
            auto* line = new ComboLineCtrlC(id, "Line", IC_String);
            line->SetText(text.c_str());
            dialog->AddCtrl(line);
        }
    };
    rebuild("first");
    m_pMenu->AddDialog(1, dialog, true);
    OBS::ObserverC observer([&](int code, int) {
        if (code == 6) {
            rebuild("second");
        }
    });
    observer.Attach(dialog->GetFirstCtrl()->GetSubject());
    EXPECT_EQ(Act(R"([["Enter", 1, "x"], ["Enter", 2, "y"]])"), "");
    EXPECT_EQ(GetState()["ctrls"][0]["text"], "second");
    EXPECT_EQ(GetState()["ctrls"][1]["text"], "y");
}

TEST_F(ClosingFromInside, TheDialogGoesInTheEventOfItsControl)
{
    auto* dialog = new TestDialogC("page");
    auto* line = new ComboLineCtrlC(1, "Line", IC_String);
    dialog->AddCtrl(line);
    auto* child = new TestControllerC("child", false);
    child->AddDialog(1, dialog);
    m_pMenu->AddController(1, child, true);
    OBS::ObserverC observer([&](int code, int) {
        if (code == 6) {
            m_pMenu->RemoveController(1);
            // The page has gone from the menu, but the control whose event this is must still be
            // readable.
            EXPECT_EQ(line->GetStringInputCtrl()->GetString(), StringC("x"));
        }
    });
    observer.Attach(line->GetSubject());
    LogC::Take();
    // The key was meant for the screen that the entry has closed.
    EXPECT_EQ(Act(R"([["Enter", 1, "x"], ["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "page.closed2 child.closed2 menu.back ~");
}

TEST_F(ClosingFromInside, ABoxWithAScreenOfItsOwn)
{
    auto* dialog = new TestDialogC("page");
    auto* line = new ComboLineCtrlC(5, "Line", IC_ComboBoxDyn);
    EXPECT_TRUE(line->SetInputCtrl(new BoxWithScreenC, IC_ComboBoxDyn));
    dialog->AddCtrl(line);
    m_pMenu->AddDialog(1, dialog, true);
    LogC::Take();
    EXPECT_EQ(Act(R"([["Open", 5]])"), "");
    EXPECT_EQ(LogC::Take(), "chooser.init chooser.active chooserD.init chooserD.shown chooserD.refresh");

    // The page under it keeps what is typed in it.
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "chooser.F1 chooserD.closed1 chooser.closed1 b menu.back page.shown chooser.F1end ~");

    // Now the choice rebuilds the page.
    OBS::ObserverC observer([&](int, int) { dialog->RemoveAllCtrls(); });
    observer.Attach(line->GetSubject());
    EXPECT_EQ(Act(R"([["Open", 5], ["Key", 0]])"), "");
    EXPECT_EQ(dialog->GetFirstCtrl(), nullptr);
    m_time.Pass(1);
    LogC::Take();
}

// Closing in init wins over what comes after: "never" gets its closed entry but no init, although
// it was made active twice. The second Close also returns true, yet the first code, 7, stays.
TEST_F(ClosingFromInside, AnApplicationInItsFirstStep)
{
    auto* application = new TestApplicationC;
    application->m_do["init"] = [application] {
        application->AddController(1, new TestControllerC("never"), true);
        EXPECT_TRUE(application->Close(7));
        EXPECT_TRUE(application->Close(8));
        EXPECT_TRUE(application->SetActiveController(1));
    };
    Run(application);
    EXPECT_EQ(LogC::Take(), "app.init never.closed7 app.closed7 ~ ended");
}

// The child closes with 1, and a handler on the way closes the parent with 3. From the child's
// dialog this comes before the child has logged its own close, so the child takes over the 3; from
// the child itself it comes after, and 1 stands.
TEST_F(ClosingFromInside, EachScreenClosesOnce)
{
    for (const std::string when : {"childD", "child"}) {
        auto* parent = new TestControllerC("parent", false);
        auto* child = new TestControllerC("child");
        m_pMenu->AddController(1, parent, true);
        parent->AddController(1, child, true);
        const auto closeParent = [parent] { parent->Close(EC_KEY_QUIT); };
        (when == "child" ? child->m_do : child->m_pDialog->m_do)["closed1"] = closeParent;
        LogC::Take();
        child->Close(EC_KEY_CONT);
        const std::string code = when == "child" ? "1" : "3";  // the parent's, when it was first
        EXPECT_EQ(LogC::Take(), "childD.closed1 child.closed" + code + " parent.closed3 menu.child1:3 menu.back");
        m_time.Pass(1);
        LogC::Take();
    }
}

// The guard and its dialog are gone before the child it guards is closed: ~ stands in front of
// child.closed2.
TEST_F(ClosingFromInside, AGuardGoesWithWhatItGuards)
{
    auto* child = new TestControllerC("child", false);
    child->AddGuardController(1, new TestControllerC("guard"));
    m_pMenu->AddController(1, child, true);
    LogC::Take();
    EXPECT_TRUE(m_pMenu->RemoveController(1));
    m_time.Pass(1);
    EXPECT_EQ(LogC::Take(), "guardD.closed2 guard.closed2 ~ child.closed2 menu.back");
}

TEST_F(ClosingFromInside, ARemovedPageIsAClosedOne)
{
    auto* tabbed = new TabbedControllerC;
    auto* page = new TestControllerC("page");
    tabbed->AddPage(page, "1");
    tabbed->AddPage(new TestDialogC("other"), "2");
    m_pMenu->AddController(1, tabbed, true);
    LogC::Take();
    // The page removes itself in its own key handler, so the other page appears before page.F1end,
    // and ~ comes last.
    page->m_do["F1"] = [tabbed] { tabbed->GetTabbedDialog()->RemovePage(0); };
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");  // its handler closes the page then
    EXPECT_EQ(LogC::Take(),
              "page.F1 page.nopage pageD.closed2 page.closed2 other.init other.shown other.refresh "
              "page.F1end ~");
    EXPECT_EQ(ScreenC::Instance()->GetActiveController(), tabbed);
    EXPECT_EQ(Act(R"([["Escape"]])"), "");
    EXPECT_EQ(LogC::Take(), "other.closed2 menu.child1:2 menu.back ~");
}
