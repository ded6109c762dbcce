/*
 * Checks the screen layer from the side of its page: GetState gives the JSON that describes what
 * is shown, and Act carries out a list of calls on it, returning an empty text or the reason for a
 * refusal. The Screen fixture starts an application with one controller and one dialog, and the
 * tests put keys, controls, messages, progress and models on them. Waiting calls such as
 * ShowMessageBox block, so their answers are started as timers beforehand and run inside the wait.
 */
#include "GUI_BusyIndicator.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_GController.h"
#include "GUI_GModel.h"
#include "GUI_GeospatialViewCtrl.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_Layout.h"
#include "GUI_Message.h"
#include "GUI_ProgressDialog.h"
#include "GUI_RadioButtonCtrl.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TestScreens.h"
#include "OBS_Observer.h"

using namespace GUI;

namespace {

// Each test starts with "main" and its dialog "mainD" up and the log empty.
class Screen : public ScreensTest {
protected:
    Screen()
    {
        // Has to be set before Run, which triggers init.
        m_pApplication->m_do["init"] = [this] { m_pApplication->AddController(1, m_pController, true); };
        Run(m_pApplication);
        LogC::Take();
    }

    TestApplicationC* m_pApplication = new TestApplicationC;
    TestControllerC* m_pController = new TestControllerC("main");
    // Read from m_pController, so it must stay declared after it.
    TestDialogC* m_pDialog = m_pController->m_pDialog;
};

// A map that logs when it is shown, hidden or called. Its revision can be raised by hand to act as
// a redraw.
class MapC : public GeospatialViewCtrlC {
public:
    void OnShow() override { LogC::Add("map+"); }
    void OnHide() override { LogC::Add("map-"); }
    std::string GetSvg(int, int) override { return "<svg/>"; }
    unsigned GetRevision() const override { return m_uRevision; }
    std::string GetJson(int, int) override { return "{}"; }
    bool Act(const std::string& call, std::string&) override
    {
        LogC::Add(call);
        return true;
    }

    unsigned m_uRevision = 1;
};

}  // namespace

// A key is looked up in the dialog, then the controller, then the application, and the innermost
// one set wins.
TEST_F(Screen, KeysGoFromTheInsideOut)
{
    m_pApplication->SetKey(4, "App");
    m_pController->SetKey(4, "Screen");
    m_pController->SetKey(1, "Off", false);
    EXPECT_EQ(GetState()["keys"][4]["label"], "Screen");
    EXPECT_EQ(ScreenC::Instance()->GetKey(4).Handler, static_cast<FunctionKeyI*>(m_pController));
    m_pController->RemoveKey(4);
    EXPECT_EQ(GetState()["keys"][4]["label"], "App");
    // Key 1 was set with false, that is, switched off, so pressing it is refused.
    EXPECT_NE(Act(R"([["Key", 1]])"), "");

    // F1 of the page has a label and no handler of its own: its press ends in the controller.
    m_pDialog->SetKey(0, "OK");
    // The exception stays inside the key press: Act still reports success.
    m_pController->m_do["F1"] = [] { throw std::runtime_error("caught and logged"); };
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "main.F1");
    // Only a key with an empty label ends there.
    m_pDialog->SetKey(0, "");
    // The press is accepted but goes no further, so "main.F1" is missing from the log.
    EXPECT_EQ(Act(R"([["Key", 0]])"), "");
    EXPECT_EQ(LogC::Take(), "");

    // A handler takes its keys with it.
    {
        TestControllerC helper("helper", false);
        m_pController->SetKey(2, "Helper", true, &helper);
        EXPECT_EQ(GetState()["keys"][2]["label"], "Helper");
    }
    // With the helper destroyed, its key must be gone too, or a press would call a dead object.
    EXPECT_TRUE(GetState()["keys"][2].is_null());
    LogC::Take();
}

// The covered controller's key 2 is gone from the state, while the application's key 4 still
// counts.
TEST_F(Screen, KeysOfACoveredScreenRest)
{
    m_pApplication->SetKey(4, "App");
    m_pController->SetKey(2, "Store");
    m_pController->AddController(2, new TestControllerC("settings"), true);
    LogC::Take();
    EXPECT_EQ(GetState()["keys"][4]["label"], "App");
    EXPECT_TRUE(GetState()["keys"][2].is_null());
}

// A control is addressed by its id, as 3, or by its place counted from 0, as "#1" for the check
// box, which was given no id.
TEST_F(Screen, ControlsByIdAndPlace)
{
    auto* line = new ComboLineCtrlC(3, "Name", IC_String);
    m_pDialog->AddCtrl(line);
    m_pDialog->AddCtrl(new CheckBoxCtrlC("On"));
    EXPECT_FALSE(m_pDialog->AddCtrl(nullptr));
    CheckBoxCtrlC second;
    // Id 3 is taken. Refusal leaves the control with its maker, which matters here as it lives on
    // the stack.
    EXPECT_FALSE(m_pDialog->AddCtrl(&second, 3));
    const unsigned revision = ScreenC::Instance()->GetRevision();

    EXPECT_EQ(Act(R"([["Enter", 3, "abc"], ["Toggle", "#1"]])"), "");
    EXPECT_NE(ScreenC::Instance()->GetRevision(), revision);
    nlohmann::json state = GetState();
    EXPECT_EQ(state["title"], "mainD");
    EXPECT_EQ(state["ctrls"][0]["text"], "abc");
    EXPECT_EQ(state["ctrls"][0]["label"], "Name");
    EXPECT_EQ(state["ctrls"][1]["value"], true);

    // A refused call ends the list.
    line->SetCtrlState(CS_FocusUnable);
    // Enter fails because the line can't take the focus, so the Toggle after it isn't carried out;
    // the value is still true further down.
    EXPECT_NE(Act(R"([["Enter", 3, "x"], ["Toggle", "#1"]])"), "");
    line->Show(false);
    EXPECT_NE(Act(R"([["Enter", 3, "x"]])"), "");
    EXPECT_NE(Act(R"([["Enter", 4, "x"]])"), "");
    EXPECT_NE(Act("nonsense"), "");
    EXPECT_EQ(GetState()["ctrls"][1]["value"], true);
    // As long as this object lives, calls are refused.
    const BusyIndicatorC busy;
    EXPECT_NE(Act(R"([["Toggle", "#1"]])"), "");
}

TEST_F(Screen, OneControlHasTheFocus)
{
    for (const int id : {1, 2}) {
        m_pDialog->AddCtrl(new ComboLineCtrlC(id, "Line", IC_String));
    }
    EXPECT_TRUE(m_pDialog->SetFocus(1));
    // Entering text moves the focus to that control.
    EXPECT_EQ(Act(R"([["Enter", 2, "x"]])"), "");
    EXPECT_FALSE(m_pDialog->GetCtrl(1)->HasFocus());
    EXPECT_TRUE(m_pDialog->GetCtrl(2)->HasFocus());
    m_pDialog->GetCtrl(1)->Show(false);
    EXPECT_FALSE(m_pDialog->SetFocus(1));

    WidgetC* missing = nullptr;
    EXPECT_EQ(m_pDialog->Validate(missing), 0);  // hidden ones do not count
    m_pDialog->GetCtrl(1)->Show(true);
    EXPECT_EQ(m_pDialog->Validate(missing), 1);
    EXPECT_EQ(missing, m_pDialog->GetCtrl(1));
}

TEST_F(Screen, ATapIsToldAlsoWhereTheCursorStands)
{
    m_pDialog->AddCtrl(new ComboLineCtrlC(1, "Line", IC_String));
    m_pDialog->AddCtrl(new CheckBoxCtrlC, 2);
    m_pDialog->SetFocus(2);
    LogC::Take();
    EXPECT_EQ(Act(R"([["Focus", 1]])"), "");
    EXPECT_EQ(LogC::Take(), "");
    // Control 1 already has the focus from the call before, and its tap is told all the same. The
    // Focus call alone told nothing.
    EXPECT_EQ(Act(R"([["Tap", 1], ["Tap", 2]])"), "");
    EXPECT_EQ(LogC::Take(), "mainD.tapped1 mainD.tapped2");
    EXPECT_TRUE(m_pDialog->GetCtrl(2)->HasFocus());
}

// A handle names one control object, not its id: the replacement has the same id and label, yet a
// call with the old handle is refused.
TEST_F(Screen, WhatWasMeantForAControlReachesNoOther)
{
    auto* line = new ComboLineCtrlC(1, "Point id", IC_String);
    m_pDialog->AddCtrl(line);
    const std::string handle = GetState()["ctrls"][0]["handle"];
    EXPECT_EQ(Act(R"([["Enter", ")" + handle + R"(", "P1"]])"), "");
    EXPECT_EQ(line->GetStringInputCtrl()->GetString(), StringC("P1"));

    auto* next = new ComboLineCtrlC(1, "Point id", IC_String);
    EXPECT_TRUE(m_pDialog->ReplaceCtrl(line, next));
    // ReplaceCtrl hands the old control back, so it is deleted here.
    delete line;
    EXPECT_NE(Act(R"([["Enter", ")" + handle + R"(", "P2"]])"), "");
    EXPECT_TRUE(next->GetStringInputCtrl()->IsEmpty());
}

// The cursor number changes when the application sets the focus, not when the user's own Focus or
// Enter moves it.
TEST_F(Screen, TellsWhenTheApplicationPutsTheCursorSomewhere)
{
    m_pDialog->AddCtrl(new ComboLineCtrlC(1, "Name", IC_String));
    const auto getCursor = [this] { return GetState()["cursor"].get<unsigned>(); };
    m_pDialog->SetFocus(1);
    const unsigned before = getCursor();
    EXPECT_EQ(Act(R"([["Focus", 1], ["Enter", 1, "x"]])"), "");
    EXPECT_EQ(getCursor(), before);
    m_pDialog->SetFocus(1);  // where it is already: the user is to look there
    EXPECT_NE(getCursor(), before);
}

TEST_F(Screen, RadioButtonsOfOneBlock)
{
    for (const int id : {1, 2, 3, 4}) {
        // The value is ten times the id, so that the two can't be mixed up below.
        m_pDialog->AddCtrl(new RadioButtonCtrlC("Button", id * 10), id);
    }
    m_pDialog->AddCtrl(new CheckBoxCtrlC, 5);
    EXPECT_TRUE(m_pDialog->Group(1, 2));
    EXPECT_TRUE(m_pDialog->Group(3, 5));
    EXPECT_TRUE(m_pDialog->Group(4, 5));  // a block of its own with something else
    // There is no control 9, so no block is made.
    EXPECT_FALSE(m_pDialog->Group(1, 9));

    std::string events;
    OBS::ObserverC observer([&](int code, int id) { events += std::to_string(code) + ":" + std::to_string(id) + " "; });
    for (const int id : {1, 2, 3, 4}) {
        observer.Attach(m_pDialog->GetCtrl(id)->GetSubject());
    }
    EXPECT_EQ(Act(R"([["Toggle", 1], ["Toggle", 3], ["Toggle", 4], ["Toggle", 4]])"), "");
    // Toggling 1 and 3 gives one event each. Toggling 4 first reports 3, which loses its mark,
    // then 4; the second toggle of 4 changes nothing and is silent. Button 1, in another block,
    // stays selected.
    EXPECT_EQ(events, "13:1 13:3 13:3 13:4 ");
    const auto* third = dynamic_cast<RadioButtonCtrlC*>(m_pDialog->GetCtrl(3));
    // Asked through button 3, the block names its selected member, button 4 with value 40.
    EXPECT_EQ(third->GetSelectedSibling()->GetValue(), 40);
    EXPECT_TRUE(dynamic_cast<RadioButtonCtrlC*>(m_pDialog->GetCtrl(1))->IsSelected());
}

TEST_F(Screen, ControlsInALayoutAndExchangedOnes)
{
    auto* layout = new LayoutC(0);
    auto* row = new LayoutC(1);
    auto* first = new CheckBoxCtrlC("first");
    first->SetId(1);
    m_pDialog->SetLayout(layout);
    layout->Add(row);
    row->Add(first);
    auto* second = new CheckBoxCtrlC("second");
    second->SetId(2);
    // The old control sits two layouts deep, and its replacement takes that place. Afterwards the
    // old one is free and can be added again.
    EXPECT_TRUE(m_pDialog->ReplaceCtrl(first, second));
    EXPECT_EQ(m_pDialog->GetCtrl(2), second);
    EXPECT_FALSE(first->IsAdded());
    EXPECT_TRUE(m_pDialog->AddCtrl(first));
    EXPECT_EQ(Act(R"([["Toggle", 1], ["Toggle", 2]])"), "");
    delete second;  // its maker may
    // A deleted control takes itself out of the layout, so the dialog isn't left with a dead
    // pointer.
    EXPECT_EQ(m_pDialog->GetFirstCtrl(), first);
    EXPECT_TRUE(first->IsChecked());
}

// OnShow and OnHide follow whether the map is really visible, also when another screen covers its
// dialog.
TEST_F(Screen, AMapIsShownAndHiddenInPairs)
{
    auto* map = new MapC;
    map->SetId(7);
    m_pDialog->AddCtrl(map);
    EXPECT_EQ(LogC::Take(), "map+");
    const unsigned revision = ScreenC::Instance()->GetRevision();
    EXPECT_EQ(ScreenC::Instance()->GetRevision(), revision);
    ++map->m_uRevision;
    // The screen's revision takes in that of the map, so a redraw counts as a change although no
    // control was touched.
    EXPECT_NE(ScreenC::Instance()->GetRevision(), revision);
    EXPECT_EQ(ScreenC::Instance()->GetMap("7"), map);
    EXPECT_EQ(ScreenC::Instance()->GetMap("#0"), map);
    EXPECT_EQ(ScreenC::Instance()->GetMap("8"), nullptr);
    EXPECT_EQ(Act(R"([["Tap", 7, 1.5, 2]])"), "");
    // The map receives the whole call as JSON without blanks.
    EXPECT_EQ(LogC::Take(), R"(["Tap",7,1.5,2])");

    m_pController->AddController(1, new TestControllerC("child", false), true);
    EXPECT_EQ(LogC::Take(), "map- child.init child.active");
    // Only a map on the visible screen can be found.
    EXPECT_EQ(ScreenC::Instance()->GetMap("7"), nullptr);
    m_pController->GetController(1)->Close(1);
    // The map is told last, after its dialog has been refreshed.
    EXPECT_EQ(LogC::Take(), "child.closed1 main.child1:1 main.back mainD.shown mainD.refresh map+");
}

TEST_F(Screen, MessagesWaitForTheirAnswer)
{
    // Drops earlier messages, so that the count below holds.
    ScreenC::Instance()->TakeMessages();
    const auto later = [this](const std::string& calls) {
        // Captures calls by value, as the parameter is gone by the time the timer fires.
        OS::EventLoopC::Get().StartTimer(10, 0, [=, this] { EXPECT_EQ(Act(calls), ""); });
    };
    later(R"([["Key", 5]])");
    EXPECT_EQ(ShowMessageBox(2, 11, "Go on?"), 8);
    later(R"([["Escape"]])");
    EXPECT_EQ(ShowHostMessage(1650), 1024);
    // No timer is started for this box, so it ends by itself.
    EXPECT_EQ(ShowMessageBox(1, 12, "Wait", 12, 3, 4), 4);  // nobody answers
    EXPECT_EQ(ShowHostMessage(67, {"a"}, 0), 128);

    // Another program presses the key that closes the box.
    OS::EventLoopC::Get().StartTimer(10, 0, [] {
        EXPECT_EQ(ScreenC::Instance()->GetKey(3).Label, StringC("OK"));
        // Keys count from 0, so index 3 is F4.
        ScreenC::Instance()->GetKey(3).Handler->OnF4Pressed();
    });
    EXPECT_EQ(ShowMessageBox(0, 13, "Error"), 2);

    // Holds for the next message alone: "a" gets 4, while "b" gets 8 from SetAnswerAll.
    ScreenC::Instance()->AnswerNext(4);
    ScreenC::Instance()->SetAnswerAll(true);
    EXPECT_EQ(ShowHostMessage(67, {"a"}), 4);
    EXPECT_EQ(ShowHostMessage(67, {"b"}), 8);
    ScreenC::Instance()->SetAnswerAll(false);
    const auto messages = ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 6u);
    EXPECT_EQ(messages[5].m_strText, StringC("Delete \"b\"?"));
    EXPECT_EQ(messages[5].m_iAnswer, 8);

    // Keys of the caller's own: they alone close the message.
    auto* message = new MessageDialogC(3, 14, "Choose");
    message->SetKey(1, "This");
    message->SetKey(2, "That");
    OS::EventLoopC::Get().StartTimer(10, 0, [this] {
        // With keys of its own the message has no Escape.
        EXPECT_NE(Act(R"([["Escape"]])"), "");
        EXPECT_EQ(GetState()["message"]["keys"][2]["label"], "That");
        EXPECT_EQ(Act(R"([["Key", 2]])"), "");
    });
    EXPECT_EQ(message->Show(), 4);
    EXPECT_EQ(message->GetKey(), 2);
}

// While a calculation asks IsCancelled, requests of the page are served but timers are held back,
// so nothing else runs in the middle of it.
TEST_F(Screen, ProgressServesThePageAndNothingElse)
{
    bool timerRan = false;
    OS::EventLoopC::Get().StartTimer(0, 0, [&timerRan] { timerRan = true; });
    ProgressDialogC progress;
    progress.Show();
    // Too large a value is cut to 100 percent, as the state shows below.
    progress.SetProgress(250);
    std::string refused, percent;
    ScreenC::Instance()->PostRequest([&] {
        refused = Act(R"([["Escape"]])");
        percent = GetState()["progress"]["percent"].dump();
        // Key 5 is the cancel key while progress is shown.
        EXPECT_EQ(Act(R"([["Key", 5]])"), "");
    });
    EXPECT_TRUE(progress.IsCancelled());
    EXPECT_NE(refused, "");
    EXPECT_EQ(percent, "100");
    EXPECT_FALSE(timerRan);
    progress.Close();
    EXPECT_TRUE(GetState()["progress"].is_null());
    // Runs the held timer now, while the local flag it refers to still exists.
    m_time.Pass(1);
}

// A message on top hides the progress from the state and takes key 5 for itself: the press answers
// the box and doesn't cancel the calculation.
TEST_F(Screen, AMessageDuringACalculationGetsItsOwnKeys)
{
    ProgressDialogC progress;
    progress.Show();
    OS::EventLoopC::Get().StartTimer(10, 0, [this] {
        EXPECT_TRUE(GetState()["progress"].is_null());
        EXPECT_EQ(Act(R"([["Key", 5]])"), "");
    });
    EXPECT_EQ(ShowMessageBox(2, 11, "Go on without the heights?", 0, 60), 8);
    EXPECT_FALSE(progress.IsCancelled());
}

TEST_F(Screen, NoticesOfMonthsDoNotFillTheMemory)
{
    for (int i = 0; i < 5000; ++i) {
        ShowInfoText("stored");
    }
    ShowInfoText("last");
    const auto messages = ScreenC::Instance()->TakeMessages();
    // At most 1000 messages are kept, and the newest is among them.
    EXPECT_LE(messages.size(), 1000u);
    EXPECT_EQ(messages.back().m_strText, StringC("last"));
}

TEST_F(Screen, ANoticeEndsWithTheNextStep)
{
    auto* controller = new GControllerC;
    auto* form = new StandardDialogC("Form");
    form->AddCtrl(new ComboLineCtrlC(7, "Kind", IC_String));
    controller->AddDialog(1, form);
    m_pController->AddController(1, controller, true);
    ShowInfoText("A value is missing.");
    EXPECT_EQ(Act(R"([["Focus", 7], ["Tap", 7]])"), "");
    EXPECT_EQ(GetState()["info"], "A value is missing.") << "the cursor alone mends nothing";
    // Escape has to stand last: it closes the only dialog of the controller, and the Enter needs
    // that form.
    for (const char* step : {R"([["Enter", 7, "Oak"]])", R"([["Key", 0]])", R"([["Escape"]])"}) {
        SCOPED_TRACE(step);
        ShowInfoText("A value is missing.");
        EXPECT_EQ(Act(step), "");
        EXPECT_EQ(GetState()["info"], "");
    }
}

// How long a notice stays depends on its text: the short one is gone after 5 seconds, the long one
// is still there after 9 and gone after 10.
TEST_F(Screen, ALongNoticeStaysUntilItIsRead)
{
    ShowInfoText("Point 12 is stored.");
    m_time.Pass(5000);
    EXPECT_EQ(GetState()["info"], "");

    ShowInfoText(
        "All points are measured. To measure one again, tap it on the map and delete it in the menu there. "
        "Was the column moved? Measure a new one and give it the same id.");
    m_time.Pass(9000);
    EXPECT_NE(GetState()["info"], "");
    m_time.Pass(1000);
    EXPECT_EQ(GetState()["info"], "");
}

TEST_F(Screen, ItemsOfAModelInTheControls)
{
    auto* model = new GModelC;
    model->AddItem(1, API::VT_Real);
    model->AddItem(2, API::VT_Long);
    model->SetItemVal(1, 1.5);
    auto* controller = new GControllerC;
    controller->SetModel(model);
    auto* dialog = new StandardDialogC("Items");
    dialog->AddCtrl(new ComboLineCtrlC(1, "Height", IC_Distance));
    auto* choice = new ComboLineCtrlC(2, "Kind", IC_ComboBox);
    choice->GetComboBoxInputCtrl()->AddItem("first", 1);
    choice->GetComboBoxInputCtrl()->AddItem("second", 2);
    dialog->AddCtrl(choice);
    controller->AddDialog(1, dialog);
    m_pController->AddController(1, controller, true);
    EXPECT_EQ(GetState()["ctrls"][0]["value"], 1.5);
    model->SetItemVal(2, 2);
    // A change in the model reaches an open control at once.
    EXPECT_EQ(choice->GetComboBoxInputCtrl()->GetSelectedId(), 2);

    // Nothing is written without a handler; with one before anybody hears of the event.
    EXPECT_EQ(Act(R"([["Enter", 1, "2.5"]])"), "");
    double value = 0;
    EXPECT_TRUE(model->GetItemVal(1, value));
    // The typed 2.5 stayed in the control.
    EXPECT_EQ(value, 1.5);
    controller->SetUserEventHandler(new UserEventHandlerC);
    // Reads the model inside the event: the 3.5 found below shows that the item was written before
    // the observer was called.
    OBS::ObserverC observer([&](int, int) { model->GetItemVal(1, value); });
    observer.Attach(dialog->GetCtrl(1)->GetSubject());
    EXPECT_EQ(Act(R"([["Enter", 1, "3.5"], ["Choose", 2, "first"]])"), "");
    EXPECT_EQ(value, 3.5);
    int kind = 0;
    EXPECT_TRUE(model->GetItemVal(2, kind));
    EXPECT_EQ(kind, 1);
    EXPECT_EQ(Act(R"([["Enter", 1, ""]])"), "");
    // An empty entry makes the item empty, not 0.
    EXPECT_TRUE(model->IsItemEmpty(1));

    // What was typed survives a screen on top.
    controller->SetUserEventHandler(nullptr);
    EXPECT_EQ(Act(R"([["Enter", 1, "9"]])"), "");
    controller->AddController(1, new TestControllerC("child"), true);
    controller->GetController(1)->Close(EC_KEY_ESC);
    // With the handler taken away, 9 exists only in the control and the model's item is empty, so
    // coming back must not reload the control from the model.
    EXPECT_EQ(GetState()["ctrls"][0]["value"], 9);
}

TEST_F(Screen, MenusAndTabs)
{
    auto* menu = new GraphMenuDialogC("Menu");
    menu->AddItem("a.png", "", "First", "", 0, 1);
    menu->AddItem("b.png", "", "Second", "", 0, 2);
    menu->RemoveItem(1);
    auto* tabbed = new TabbedDialogC;
    tabbed->AddPage(menu, "Menu");
    tabbed->AddPage(new StandardDialogC("Other"), "Other");
    tabbed->AddPage(new StandardDialogC("Hidden"), "Hidden");
    tabbed->SetTabInvisible(2);
    m_pController->AddDialog(2, tabbed, true);
    int chosen = 0;
    OBS::ObserverC observer([&](int code, int id) { chosen = code * 100 + id; });
    observer.Attach(menu->GetSubject());

    EXPECT_EQ(GetState()["items"].size(), 1u);
    // A removed item can't be chosen any more.
    EXPECT_NE(Act(R"([["Item", 1]])"), "");
    ShowInfoText("Point 12 is stored.");
    EXPECT_EQ(Act(R"([["Item", 2]])"), "");
    // Event code 7 with item id 2: 7 * 100 + 2.
    EXPECT_EQ(chosen, 702);
    EXPECT_EQ(GetState()["info"], "");
    menu->AddItem("a.png", "", "First", "", 0, 1);
    EXPECT_EQ(GetState()["items"][0]["title"], "First");  // in its old place

    // An invisible tab can't be reached by a call.
    EXPECT_NE(Act(R"([["Tab", 2]])"), "");
    EXPECT_EQ(Act(R"([["Tab", 1]])"), "");
    EXPECT_EQ(GetState()["title"], "Other");
    EXPECT_EQ(GetState()["tabs"][1]["active"], true);
    EXPECT_TRUE(tabbed->RemovePage(0));
    // The page in front stays the same, but its index drops from 1 to 0 with the page before it
    // gone.
    EXPECT_EQ(tabbed->GetActivePage(), 0);
    EXPECT_EQ(GetState()["title"], "Other");
    tabbed->RemoveAllPages();
    EXPECT_EQ(tabbed->GetPageCount(), 0);
}

// The calls of one list each work on the screen as the one before left it: Key 0 is looked up on
// the second page, where it reaches the controller.
TEST_F(Screen, AKeyBehindAnEntryCountsOnThePageThatWasOpenedInBetween)
{
    auto* page = new StandardDialogC("First");
    page->AddCtrl(new ComboLineCtrlC(3, "Name", IC_String));
    auto* tabbed = new TabbedDialogC;
    tabbed->AddPage(page, "First");
    tabbed->AddPage(new StandardDialogC("Second"), "Second");
    m_pController->AddDialog(2, tabbed, true);
    bool isPressed = false;
    m_pController->m_do["F1"] = [&] { isPressed = true; };
    EXPECT_EQ(Act(R"([["Enter", 3, "x"], ["Tab", 1], ["Key", 0]])"), "");
    EXPECT_TRUE(isPressed);
}
