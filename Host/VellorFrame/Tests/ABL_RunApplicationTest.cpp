/*
 * Checks how applications are started, stacked and ended, and how commands and plugins hook into
 * that. RunApplication takes an application, an optional tester that may refuse, and a number; the
 * event loop then brings the application up. Observers on the application manager and the
 * destructors of the test classes write into one log, so that the order of events can be compared
 * as a whole. The later tests cover the command registry and the change of survey screens when the
 * active sensor changes.
 */
#include "ABL_RunApplication.h"

#include "ABL_ApplicationCommandHandler.h"
#include "ABL_ApplicationManager.h"
#include "ABL_Business.h"
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_CreateController.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunningApplications.h"
#include "ABL_SurveyControlSelector.h"
#include "ABL_SystemState.h"
#include "GUI_Application.h"
#include "GUI_Controller.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbError.h"
#include "OS_EventLoop.h"
#include "OS_Plugin.h"
#include "TST_ExpectedReport.h"
#include "TST_Screen.h"

#include <memory>

namespace {

constexpr int GNSS = 1;
constexpr int TOTAL_STATION = 2;

class ApplicationC : public GUI::ApplicationC {
public:
    // Keeps a reference to the log of the fixture, so the application has to be gone before the
    // fixture is, as its destructor still writes.
    explicit ApplicationC(std::vector<std::string>& log) : m_log(log) {}
    ~ApplicationC() override { m_log.push_back("deleted"); }

    void OnInitApplication() override
    {
        // Shows that the number is already set and marked as starting while the application builds
        // its first dialog.
        m_log.push_back(ABL::RunningApplicationsC::Get().IsStarting(GetApplicationId()) ? "starting" : "?");
        AddDialog(1, new GUI::StandardDialogC(StringC("Test")), true);
    }

private:
    std::vector<std::string>& m_log;
};

// Logs the number it was given and then answers as told. The base class is asked only if the
// answer is true, so a refusal doesn't depend on the state of the system.
class TesterC : public ABL::DefaultExecuteTesterC {
public:
    TesterC(std::vector<std::string>& log, bool answer) : m_log(log), m_bAnswer(answer) {}
    ~TesterC() override { m_log.push_back("tester deleted"); }
    bool CanExecute() const override
    {
        m_log.push_back("asked for " + std::to_string(GetId()));
        return m_bAnswer && DefaultExecuteTesterC::CanExecute();
    }

private:
    std::vector<std::string>& m_log;
    bool m_bAnswer;
};

using LogT = std::vector<std::string>;

}  // namespace

// Attaches an observer to each of three subjects of the application manager, so that starts, ends
// and general events land in the log in the order in which they happen.
class RunApplication : public TST::ScreenTestC {
protected:
    RunApplication()
    {
        const auto watch = [this](OBS::ObserverC& observer, OBS::SubjectC* subject) { observer.Attach(subject); };
        watch(m_started, ABL::ApplicationManagerC::Instance()->GetStartedSubject());
        watch(m_closed, ABL::ApplicationManagerC::Instance()->GetClosedSubject());
        watch(m_events, ABL::ApplicationManagerC::Instance()->GetSubject());
    }

    LogT m_log;
    OBS::ObserverC m_started{[this](int id, int) { m_log.push_back("started " + std::to_string(id)); }};
    OBS::ObserverC m_closed{[this](int id, int) { m_log.push_back("closed " + std::to_string(id)); }};
    OBS::ObserverC m_events{[this](int event, int) { m_log.push_back("event " + std::to_string(event)); }};
};

TEST_F(RunApplication, OwnsBothFromStartToEnd)
{
    // RunApplication returns 1 for a start and 0 for a refusal. The checks follow after the
    // pending events, when the application has come up.
    ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), new TesterC(m_log, true), 15991, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_TRUE(ABL::RunningApplicationsC::Get().IsRunning(15991));
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication()->GetApplicationId(), 15991);

    // The second start under a number that is in use opens a message, so the answer has to be set
    // before the call.
    GUI::ScreenC::Instance()->AnswerNext(2);
    EXPECT_EQ(ABL::RunApplication(new ApplicationC(m_log), new ABL::DefaultExecuteTesterC, 15991, 0, 0), 0);
    ASSERT_EQ(GUI::ScreenC::Instance()->TakeMessages().size(), 1u) << "it runs already";

    Act(R"([["Quit"]])");
    EXPECT_FALSE(ABL::RunningApplicationsC::Get().IsRunning(15991));
    // The first "deleted" is the second application, thrown away when it was refused; its plain
    // tester writes nothing. The other comes from Quit, which deletes the application before its
    // tester and announces the end after both are gone.
    EXPECT_EQ(m_log, (LogT{"asked for 15991", "starting", "started 15991", "deleted", "deleted", "tester deleted",
                           "closed 15991", "event 600"}));
}

TEST_F(RunApplication, SingleScreensWithoutANumberRunOverEachOther)
{
    // Number 0 is no identity: the same call that is refused for 15991 while it runs succeeds
    // twice here. Each Escape then ends only the one on top.
    for (int running = 1; running <= 2; ++running) {
        ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), new ABL::DefaultExecuteTesterC, 0, 0, 0), 1);
        OS::EventLoopC::Get().ProcessPending();
        EXPECT_EQ(ABL::RunningApplicationsC::Get().GetCount(), running);
    }
    Act(R"([["Escape"]])");
    EXPECT_EQ(ABL::RunningApplicationsC::Get().GetCount(), 1);
    Act(R"([["Escape"]])");
    EXPECT_EQ(ABL::RunningApplicationsC::Get().GetCount(), 0);
}

TEST_F(RunApplication, TheJobCanBeChangedOverTheListOfApplications)
{
    MakeJob("Next");
    ASSERT_NE(GetJob(), nullptr);
    // The one without a number plays the list, and 15991 on top of it may change the job. With
    // 15992 above, 15991 lies underneath and the change is refused.
    ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), nullptr, 0, 0, 0), 1);
    ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), nullptr, 15991, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_TRUE(Activate("Next", ABL::AppSystemInfoC::JM_MeasJob));
    EXPECT_EQ(GetJob()->GetJobName(), "Next");

    ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), nullptr, 15992, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_FALSE(Activate("Site", ABL::AppSystemInfoC::JM_MeasJob)) << "the first application is in the midst of it";
    // One Quit for each of the three applications, from the top down.
    Act(R"([["Quit"]])");
    Act(R"([["Quit"]])");
    Act(R"([["Quit"]])");
}

TEST_F(RunApplication, EndsWhenADamagedJobKeepsItFromComingUp)
{
    // Static, because the member functions of the local classes below may not use automatic
    // variables of this function.
    static const auto fail = [] { throw ODM::DbErrorC(ODM::DbErrorC::DE_General, "disk image is malformed"); };
    struct StartC : GUI::ApplicationC {
        void OnInitApplication() override { fail(); }
    };
    struct ScreenC : GUI::ControllerC {
        void OnInitController() override { fail(); }
    };
    const TST::ExpectedReportC report("malformed");
    // A sound application lies underneath, so that the checks can tell whether the failing one was
    // removed and the screen before it is back.
    ASSERT_EQ(ABL::RunApplication(new ApplicationC(m_log), nullptr, 0, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    // The error is thrown once while an application comes up and once while a mere screen does.
    const std::function<void()> cases[] = {[] { ABL::RunApplication(new StartC, nullptr, 15991, 0, 0); },
                                           [] { Run(new ScreenC); }};
    for (const auto& start : cases) {
        // Clears earlier messages, so that the count below is that of this case alone.
        TakeMessages();
        // Posted, so that the start runs inside the event loop and the error is raised there, not
        // in the body of the test.
        OS::EventLoopC::Get().Post(start);
        m_clock.Pass(1000);
        EXPECT_EQ(GetTitle(), "Test");
        EXPECT_EQ(ABL::RunningApplicationsC::Get().GetCount(), 1);
        EXPECT_EQ(TakeMessages().size(), 1U) << "the user is told";
    }
    EXPECT_EQ(report.GetCount(), 2);
    End();  // the application underneath writes into the log
}

TEST_F(RunApplication, RefusedOrMissing)
{
    // RunApplication owns what it gets even when it refuses, and deletes the application before
    // the tester. Without an application it returns 0, and nothing is written to the log.
    EXPECT_EQ(ABL::RunApplication(new ApplicationC(m_log), new TesterC(m_log, false), 15992, 0, 0), 0);
    EXPECT_EQ(ABL::RunApplication(nullptr, nullptr, 15992, 0, 0), 0);
    EXPECT_EQ(m_log, (LogT{"asked for 15992", "deleted", "tester deleted"}));
    EXPECT_EQ(ABL::RunningApplicationsC::Get().GetCount(), 0);
}

TEST_F(RunApplication, APluginRegistersAtLoadAndWithdrawsAtUnload)
{
    constexpr int id = 15990;
    ABL::CommandRegistryC* commands = ABL::CommandRegistryC::Instance();
    // Nothing answers to the number before the plugin is loaded, so what is found later comes from
    // the plugin.
    EXPECT_FALSE(commands->Execute(id));
    EXPECT_EQ(ABL::CreateBusiness(id), nullptr);

    OS::PluginC plugin;
    ASSERT_TRUE(plugin.Load(TEST_PLUGIN)) << plugin.GetError();
    EXPECT_NE(ABL::CreateBusiness(id), nullptr);
    // The unique_ptr deletes the controller at the end of the statement, well before the plugin's
    // code is unloaded.
    EXPECT_NE(std::unique_ptr<GUI::ControllerC>(ABL::CreateController(id)), nullptr);

    // Declared before the observer, which writes to it and is therefore destroyed first.
    int finished = 0;
    OBS::ObserverC observer([&finished](int command, int) { finished = command; });
    observer.Attach(commands->GetSubject());
    // Execute returns as soon as the command has begun; the subject reports its number only when
    // the screen is closed.
    ASSERT_TRUE(commands->Execute(id));
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(finished, 0) << "its screen is open";
    Act(R"([["Quit"]])");
    EXPECT_EQ(finished, id);

    plugin.Unload();
    EXPECT_EQ(commands->Find(id), nullptr);
    EXPECT_EQ(ABL::CreateBusiness(id), nullptr);
    EXPECT_EQ(ABL::CreateController(id), nullptr);
}

TEST_F(RunApplication, TheFirstRegistrationStays)
{
    // Creates nothing, as only the address of the factory matters to this test.
    struct FactoryC : ABL::CommandFactoryI {
        using CommandFactoryI::CommandFactoryI;
        UTL::CommandI* Create() const override { return nullptr; }
    };
    ABL::CommandRegistryC* commands = ABL::CommandRegistryC::Instance();
    FactoryC first(15993);
    FactoryC second(15993);
    EXPECT_TRUE(commands->Register(&first));
    {
        // The report is expected in this scope only, so the calls outside it have to pass without
        // one.
        const TST::ExpectedReportC report("isNew");
        EXPECT_FALSE(commands->Register(&second));
    }
    // Withdrawing a factory that was never accepted must not remove the one registered under the
    // same number.
    commands->Withdraw(&second);
    EXPECT_EQ(commands->Find(15993), &first);
    // Both factories live on the stack, so the registry must hold neither when the test ends.
    commands->Withdraw(&first);
    EXPECT_EQ(commands->Find(15993), nullptr);
}

TEST_F(RunApplication, AHandlerTakesOverACommand)
{
    // Takes the command over for as long as the object lives. Test decides whether Action runs,
    // and the shared counter shows how often it did.
    struct HandlerC : ABL::ApplicationCommandHandlerC {
        HandlerC(int& runs, bool agrees) : ApplicationCommandHandlerC(1000000), m_runs(runs), m_bAgrees(agrees) {}
        bool Test() override { return m_bAgrees; }
        bool Action() override { return ++m_runs > 0; }
        int& m_runs;
        bool m_bAgrees;
    };
    ABL::CommandRegistryC* commands = ABL::CommandRegistryC::Instance();
    int runs = 0;
    {
        const HandlerC older(runs, true);
        {
            // The newest handler decides alone: its refusal isn't passed on to the older one, so
            // the counter stays at 0 until this one is destroyed.
            const HandlerC newer(runs, false);
            EXPECT_FALSE(commands->Execute(1000000));
        }
        EXPECT_TRUE(commands->Execute(1000000));
    }
    EXPECT_FALSE(commands->Execute(1000000));
    EXPECT_EQ(runs, 1);
}

namespace {

/// Two survey screens, one for each sensor, and a menu behind them.
class SurveyApplicationC : public GUI::ApplicationC {
public:
    // The settings screen is opened beside the survey screens, and closing it neither ends the
    // application nor opens another survey screen.
    static constexpr int SETTINGS = 6;

    bool m_bHasPoint = false;  ///< which isn't stored

    // 3 is the screen for GNSS and 4 the one for the total station.
    SurveyApplicationC() { m_selector.SetIds(3, 4); }

    void OnInitApplication() override { Open(m_selector.GetCtrlMeasSysNew()); }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        // The closed screen is removed first, since its successor or the end of the application
        // follows from here.
        RemoveController(id);
        if (id == SETTINGS) {
            return;
        }
        // A survey screen closes for two reasons. After a change of sensor the selector names the
        // successor; otherwise the user has left, and the application ends with the same exit
        // code.
        if (m_selector.IsMeasSysSwitched()) {
            EXPECT_EQ(exitCode, EC_KEY_CONT);
            Open(m_selector.GetCtrlMeasSysNew());
        } else {
            Close(exitCode);
        }
    }

    // With a parent the new screen lies above that one, and the application's active controller
    // stays the same; without one it becomes a screen of the application itself.
    void Open(int id, GUI::AppBaseC* parent = nullptr)
    {
        auto* controller = new ScreenC(*this);
        controller->AddDialog(1, new GUI::StandardDialogC(StringC("Survey")), true);
        (parent != nullptr ? *parent : *this).AddController(id, controller, true);
    }

private:
    class ScreenC : public GUI::ControllerC {
    public:
        explicit ScreenC(const SurveyApplicationC& application) : m_application(application) {}
        // Refuses to close while a point is unsaved, which also holds up a change of sensor.
        bool ConfirmClose(bool) override { return !m_application.m_bHasPoint; }

    private:
        const SurveyApplicationC& m_application;
    };

    ABL::SurveyControlSelectorC m_selector{this};
};

}  // namespace

TEST_F(RunApplication, AnotherSensorBringsItsOwnSurveyScreen)
{
    // Set before the start, because OnInitApplication opens the screen for the sensor that is
    // active then.
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(TOTAL_STATION));
    auto* application = new SurveyApplicationC;
    ASSERT_EQ(ABL::RunApplication(application, nullptr, 15994, 0, 0), 1);
    OS::EventLoopC::Get().ProcessPending();
    ASSERT_EQ(application->GetActiveControllerID(), 4);

    ABL_SystemState()->SetSensorKind(GNSS);
    OS::EventLoopC::Get().ProcessPending();
    EXPECT_EQ(application->GetActiveControllerID(), 3);

    // Covered by a screen of its own, the survey waits until the user is back.
    application->Open(5, application->GetController(3));
    ABL_SystemState()->SetSensorKind(TOTAL_STATION);
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), 3);
    Act(R"([["Escape"]])");
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), 4);

    // Here the covering screen belongs to the application itself, so its own id is the active one
    // until Escape.
    application->Open(SurveyApplicationC::SETTINGS);
    ABL_SystemState()->SetSensorKind(GNSS);
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), SurveyApplicationC::SETTINGS);
    Act(R"([["Escape"]])");
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), 3);

    // The change is undone, not put off: with the point unsaved the sensor goes back to GNSS, and
    // it has to be requested again afterwards.
    application->m_bHasPoint = true;
    ABL_SystemState()->SetSensorKind(TOTAL_STATION);
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), 3);
    EXPECT_EQ(ABL_SystemState()->GetSensorKind(), GNSS) << "the screen in front is that of the active sensor";
    application->m_bHasPoint = false;
    ABL_SystemState()->SetSensorKind(TOTAL_STATION);
    EXPECT_EQ(application->GetActiveControllerID(), 4);

    // Who has asked goes on with the answer on the same screen.
    OS::EventLoopC& loop = OS::EventLoopC::Get();
    // Runs when the message opens. The change of sensor and the key that answers are posted, so
    // that both happen while Ask is still waiting.
    GUI::ScreenC::Instance()->SetMessageOpened([&loop] {
        loop.Post([] {
            ABL_SystemState()->SetSensorKind(GNSS);
            Act(R"([["Key", 3]])");
        });
    });
    loop.Post([application] {
        EXPECT_TRUE(GUI::Ask(1, "Store it?"));
        // The sensor has changed by now, but the screen must not be replaced under the code that
        // is still running here.
        EXPECT_EQ(application->GetActiveControllerID(), 4);
    });
    m_clock.Pass(0);
    GUI::ScreenC::Instance()->SetMessageOpened(nullptr);
    m_clock.Pass(1000);
    EXPECT_EQ(application->GetActiveControllerID(), 3);
    ABL_SystemState()->SetSensorKind(TOTAL_STATION);

    // While this listener is set, a change of sensor is refused from the start.
    application->SetActivateListener(new ABL::LockActiveMeasSysC);
    EXPECT_FALSE(ABL_SystemState()->SetSensorKind(GNSS));
    Act(R"([["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "left by the user, nothing opens again";
    EXPECT_TRUE(ABL_SystemState()->SetSensorKind(TOTAL_STATION));
}
