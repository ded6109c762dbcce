/*
 * Plays random screen calls from inside random handlers and checks that no object is deleted while
 * it runs and that what it is told comes in pairs. A WorldT holds the dice, a budget of actions
 * and lists of the living screens and applications. The handlers of the Random classes call
 * ActAtTimes, which may call Act, which picks an object and changes it, and so leads into further
 * handlers. The checks stand mostly in the destructors, so each seed has to end with everything
 * closed and deleted.
 */
#include "GUI_CheckBoxCtrl.h"
#include "GUI_Message.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TestScreens.h"
#include "OBS_Observer.h"

#include <random>

using namespace GUI;

// Whatever a handler may do, at any place: open, close, remove and cover screens, also its own, start applications and
// show messages. The sanitizer finds what goes too early; what a screen is told has to come in pairs all the same.

namespace {

class RandomControllerC;

/// One run of the dice.
struct WorldT {
    explicit WorldT(unsigned seed) : m_random(seed) {}

    // Gives 0 to sides - 1, so sides must not be 0.
    int Roll(int sides) { return static_cast<int>(m_random() % sides); }
    void Act();
    // Acts in about one of six calls. The budget is paid before Act, since Act can lead back here
    // through other handlers; paying first bounds that recursion to 60 actions in a run.
    void ActAtTimes()
    {
        if (m_iBudget > 0 && Roll(6) == 0) {
            --m_iBudget;
            Act();
        }
    }
    AppBaseC* Pick();
    RandomControllerC* MakeScreen();

    std::mt19937 m_random;
    int m_iBudget = 60;
    int m_iMessages = 0;
    std::vector<AppBaseC*> m_screens, m_applications;  ///< in the order made, or a seed would not be repeatable
};

// Its destructor fails the test when the dialog goes inside its own handler, or after being shown
// without being told that it closed.
class RandomDialogC : public StandardDialogC {
public:
    explicit RandomDialogC(WorldT& world) : m_world(world) {}
    ~RandomDialogC() override
    {
        EXPECT_FALSE(m_bRunning);
        EXPECT_FALSE(m_bOpen);
    }

    void OnInitDialog() override
    {
        for (const int id : {1, 2}) {
            AddCtrl(new CheckBoxCtrlC, id);
            // Lets a "Toggle" call reach m_observer below.
            m_observer.Attach(GetCtrl(id)->GetSubject());
        }
        SetFocus(1);
        Call();
    }
    void OnDialogActivated() override
    {
        m_bOpen = true;
        Call();
    }
    void RefreshControls() override { Call(); }
    void OnDialogClosed(int) override
    {
        m_bOpen = false;
        Call();
    }
    void OnCtrlFocusGot(int) override { Call(); }

private:
    void Call()
    {
        // The old value is put back at the end: a nested handler that simply cleared the flag
        // would hide that the outer one is still running.
        const bool before = std::exchange(m_bRunning, true);
        m_world.ActAtTimes();
        m_bRunning = before;
    }

    WorldT& m_world;
    bool m_bRunning = false;
    bool m_bOpen = false;
    OBS::ObserverC m_observer{[this](int, int) {
        if (m_world.Roll(4) == 0) {
            // This runs inside a control's own notification, so the control that is sending may be
            // among those removed.
            RemoveAllCtrls();
        }
        Call();
    }};
};

// Adds the dice to the handlers that controllers and applications share. m_iRunning counts instead
// of being a flag because an action can lead back into the same object; a count above 0 in the
// destructor means it was deleted under a running handler.
template <class T>
class RandomT : public T {
public:
    explicit RandomT(WorldT& world) : m_world(world) {}
    ~RandomT() override { EXPECT_EQ(m_iRunning, 0); }

protected:
    void Call()
    {
        ++m_iRunning;
        m_world.ActAtTimes();
        --m_iRunning;
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        Call();
        // Comes after the dice, so the object must outlive whatever its own handler has just done,
        // its own closing included.
        T::OnActiveControllerClosed(id, exitCode);
    }
    void OnActiveDialogClosed(int, int) override { Call(); }

    WorldT& m_world;
    int m_iRunning = 0;
};

// Enters itself in the world's list when made and leaves it when destroyed, so Pick can't return a
// dead one. The world must therefore outlive its screens.
class RandomControllerC : public RandomT<TabbedControllerC> {
public:
    explicit RandomControllerC(WorldT& world) : RandomT(world) { m_world.m_screens.push_back(this); }
    ~RandomControllerC() override
    {
        std::erase(m_world.m_screens, this);
        EXPECT_FALSE(m_bPage);
        EXPECT_FALSE(m_bActivated);
    }

    void OnInitController() override
    {
        // std::exchange returns the old value, so a second init fails here.
        EXPECT_FALSE(std::exchange(m_bInitialised, true));
        Call();
    }
    void OnControllerActivated() override
    {
        // Not checked for repeats: a kept screen or page may be activated again.
        m_bActivated = true;
        Call();
    }
    void OnControllerClosed(int) override
    {
        m_bActivated = false;
        Call();
    }
    void OnPageActivated() override
    {
        // Page calls must strictly alternate: on while already on, or off while already off, is a
        // failure.
        EXPECT_FALSE(std::exchange(m_bPage, true));
        Call();
    }
    void OnPageDeactivated() override
    {
        EXPECT_TRUE(std::exchange(m_bPage, false));
        Call();
    }
    void OnTabChange(int entered, int left) override
    {
        Call();
        TabbedControllerC::OnTabChange(entered, left);
    }
    bool ConfirmClose(bool) override
    {
        Call();
        // Refuses in one of four rolls, so closing has to cope with a no.
        return m_world.Roll(4) != 0;
    }
    void OnF1Pressed() override { Call(); }

private:
    bool m_bInitialised = false;
    bool m_bActivated = false;
    bool m_bPage = false;
};

class RandomApplicationC : public RandomT<ApplicationC> {
public:
    explicit RandomApplicationC(WorldT& world) : RandomT(world) { m_world.m_applications.push_back(this); }
    ~RandomApplicationC() override
    {
        std::erase(m_world.m_applications, this);
        EXPECT_TRUE(m_bClosed);
    }

    void OnInitApplication() override
    {
        AddController(0, m_world.MakeScreen(), true);
        Call();
    }
    void OnRunApplication() override { Call(); }
    void OnApplicationClosed(int) override
    {
        EXPECT_FALSE(std::exchange(m_bClosed, true));
        Call();
    }

private:
    bool m_bClosed = false;
};

// Picks an application in one of five rolls, otherwise a screen. Null when the chosen list is
// empty, which also keeps Roll from dividing by 0.
AppBaseC* WorldT::Pick()
{
    auto& objects = Roll(5) == 0 ? m_applications : m_screens;
    return objects.empty() ? nullptr : objects[Roll(static_cast<int>(objects.size()))];
}

RandomControllerC* WorldT::MakeScreen()
{
    auto* screen = new RandomControllerC(*this);
    if (Roll(2) == 0) {
        screen->AddPage(new RandomDialogC(*this), "dialog");
    }
    if (Roll(3) == 0) {
        // Nests with a chance of one in three: one screen in nine has pages at least two levels
        // deep, and the recursion ends by itself.
        screen->AddPage(MakeScreen(), "screen");
    }
    return screen;
}

void StartApplication(WorldT& world)
{
    auto* application = new RandomApplicationC(world);
    EXPECT_TRUE(ScreenC::Instance()->Run(application, [application] { delete application; }));
}

// Does one random thing to one random object, which may be the very one whose handler is running.
// For an application screen is null, and the cases that need a screen do nothing.
void WorldT::Act()
{
    AppBaseC* object = Pick();
    auto* screen = dynamic_cast<RandomControllerC*>(object);
    const int id = Roll(3);
    const int exitCode = 1 + Roll(3);
    if (object == nullptr) {
        return;
    }
    switch (Roll(14)) {
        case 0:
        case 1: {
            auto* child = MakeScreen();
            if (!object->AddController(id, child, Roll(4) != 0)) {
                // A refused child still belongs to the caller.
                delete child;
            }
            break;
        }
        case 2:
            object->SetActiveController(id, Roll(2) == 0);
            break;
        case 3:
            object->RemoveController(id);
            break;
        case 4:
        case 5:
            if (screen != nullptr) {
                screen->Close(exitCode, Roll(2) == 0);
            } else {
                dynamic_cast<ApplicationC*>(object)->Close(exitCode);
            }
            break;
        case 6: {
            BaseDialogC* dialog = new RandomDialogC(*this);
            if (Roll(2) == 0) {
                auto* tabbed = new TabbedDialogC;
                tabbed->AddPage(dialog, "dialog");
                tabbed->AddPage(MakeScreen(), "screen");
                dialog = tabbed;
            }
            // Dialog ids are 1 to 3, as id is 0 to 2.
            if (!object->AddDialog(1 + id, dialog, true)) {
                delete dialog;
            }
            break;
        }
        case 7:
            if (BaseDialogC* dialog = object->GetActiveDialog()) {
                dialog->Close(exitCode);
            }
            break;
        case 8:
            object->RemoveDialog(1 + id);
            break;
        case 9:
            if (screen != nullptr) {
                screen->AddPage(MakeScreen(), "late");
            }
            break;
        case 10:
            if (screen != nullptr) {
                screen->GetTabbedDialog()->RemovePage(id);
            }
            break;
        case 11:
            if (screen != nullptr) {
                screen->SetActivePage(id);
            }
            break;
        case 12:
            // The box waits inside this call, and handlers run meanwhile can get here again; three
            // boxes at once are the limit.
            if (m_iMessages < 3) {
                ++m_iMessages;
                ShowMessageBox(0, 1, "Wait", 2, 1 + Roll(5));
                --m_iMessages;
            }
            break;
        // Roll(14) ends at 13, so this is the single case 13.
        default:
            if (Roll(3) == 0) {
                StartApplication(*this);
            } else {
                object->AddGuardController(id, MakeScreen());
            }
    }
}

}  // namespace

TEST(RandomScreens, AnythingFromInsideAnyHandler)
{
    // Stops after the first failing seed, which the trace names, so that run can be repeated
    // alone.
    for (unsigned seed = 0; seed < 100 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        TST::ManualClockC time;
        WorldT world(seed);
        StartApplication(world);
        time.Pass(1);
        while (world.m_iBudget > 0 && ScreenC::Instance()->GetApplication() != nullptr) {
            // Each round costs budget too, so the loop ends even if no handler acts.
            --world.m_iBudget;
            std::string error;
            static const char* const calls[] = {R"([["Key", 0]])", R"([["Escape"]])",
                                                R"([["Quit"]])",   R"([["Tab", 0]])",
                                                R"([["Tab", 1]])", R"([["Toggle", 1], ["Toggle", 2]])"};
            const int call = world.Roll(9);
            // 0 to 5 send one of the six call lists, as a page would; 6 to 8 act from outside any
            // handler.
            call < 6 ? static_cast<void>(ScreenC::Instance()->Act(calls[call], error)) : world.Act();
            // The result is dropped: building it visits the screens after each step.
            ScreenC::Instance()->GetJson();
            time.Pass(100);
        }
        // With no budget left the handlers open nothing new, so closing one application after
        // another comes to an end.
        world.m_iBudget = 0;
        while (ApplicationC* application = ScreenC::Instance()->GetApplication()) {
            application->Close(EC_KEY_QUIT);
            time.Pass(10000);
        }
        // Lets pending deletions run while the world still exists, as the destructors write to its
        // lists.
        time.Pass(10000);
        EXPECT_TRUE(world.m_screens.empty());
        EXPECT_TRUE(world.m_applications.empty());
    }
}
