/*
 * Checks that a combo line and the input inside it act as one control. Text goes in through
 * Operate("Enter"), as from a user, and the tests compare values, control states and the event
 * codes that both sides report. They also replace or delete the inner input at awkward moments,
 * even during its own event. The last two tests cover the limits of string inputs and the exchange
 * of values with the typed items of a model.
 */
#include "GUI_ComboLineCtrl.h"

#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Events.h"
#include "GUI_GModel.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace GUI;

namespace {

// Gives "" on success and the refusal's message otherwise, so EXPECT_EQ with "" means accepted and
// EXPECT_NE means refused.
std::string Enter(CtrlC& ctrl, const std::string& text)
{
    std::string error;
    return ctrl.Operate("Enter", {text}, error) ? "" : error;
}

}  // namespace

TEST(ComboLine, IsOneWithItsInput)
{
    ComboLineCtrlC line(17, "Height", IC_Distance);
    EventsC lineEvents(line);
    EventsC inputEvents(*line.GetInputCtrl());
    EXPECT_EQ(line.GetInputCtrl()->GetId(), 17);
    EXPECT_EQ(line.GetDistanceInputCtrl(), line.GetValueInputCtrl());
    EXPECT_EQ(line.GetStringInputCtrl(), nullptr);

    line.SetValue(1.5);
    line.SetEmptyAllowed(true);
    // Values set by code raise no event. Take also empties the record, so the "5 6" below stems
    // from the typed 2.5 alone.
    EXPECT_EQ(lineEvents.Take(), "");
    EXPECT_EQ(Enter(line, "2.5"), "");
    EXPECT_EQ(lineEvents.Take(), "5 6");
    EXPECT_EQ(inputEvents.Take(), "5 6");
    EXPECT_TRUE(line.IsInputChanged());
    EXPECT_EQ(line.GetDistanceInputCtrl()->GetValue(), 2.5);

    line.GetInputCtrl()->SetCtrlState(CS_FocusUnable);
    EXPECT_EQ(line.GetCtrlState(), CS_FocusUnable);
    EXPECT_NE(Enter(line, "3"), "");
    line.SetEmpty();
    EXPECT_TRUE(line.GetDistanceInputCtrl()->IsEmpty());
}

TEST(ComboLine, BecomesAnotherKind)
{
    ComboLineCtrlC line(IC_Distance);
    line.SetValue(0.5);
    line.SetCtrlState(CS_FocusUnable);
    EXPECT_TRUE(line.SetInputInputControlType(IC_Grade));
    // The raw number survives a change between numeric kinds, 0.5 staying 0.5. A change to a
    // string drops it but keeps the control state.
    EXPECT_EQ(line.GetGradeInputCtrl()->GetValue(), 0.5);
    EXPECT_TRUE(line.SetInputInputControlType(IC_String));
    EXPECT_TRUE(line.IsEmpty());
    EXPECT_EQ(line.GetCtrlState(), CS_FocusUnable);
    line.SetText("12");
    EXPECT_EQ(line.GetStringInputCtrl()->GetString(), StringC("12"));

    // A maker may delete an input that the line holds.
    delete line.GetInputCtrl();
    // The getter has to supply a new, empty input here; the "12" went with the deleted one.
    EXPECT_TRUE(line.GetStringInputCtrl()->IsEmpty());
}

TEST(ComboLine, GoesAwayInItsOwnEvent)
{
    for (const int when : {5, 6}) {
        auto* line = new ComboLineCtrlC(IC_String);
        OBS::ObserverC observer([&](int code, int) {
            if (code == when) {
                // The pointer becomes null before the destructor runs, which lets the check after
                // Enter prove that the deletion took place inside the event. Enter must still
                // return success, without touching the deleted control.
                delete std::exchange(line, nullptr);
            }
        });
        observer.Attach(line->GetInputCtrl()->GetSubject());
        EXPECT_EQ(Enter(*line, "text"), "");
        EXPECT_EQ(line, nullptr);
    }

    // The same for an input that its line exchanges.
    ComboLineCtrlC line(IC_String);
    OBS::ObserverC observer([&](int code, int) {
        if (code == 6) {
            line.SetInputInputControlType(IC_Distance);
        }
    });
    observer.Attach(line.GetSubject());
    EXPECT_EQ(Enter(line, "text"), "");
    EXPECT_NE(line.GetDistanceInputCtrl(), nullptr);
}

TEST(EditString, LimitsHoldForTypingOnly)
{
    EditStringCtrlC input;
    input.SetCharsCountMax(5);
    input.SetAllowedCharsDef(AC_FileName);
    input.SetString("longer/text");
    EXPECT_EQ(input.GetString(), StringC("longer/text"));
    // Five characters but seven bytes in UTF-8, so the maximum of 5 counts characters.
    EXPECT_EQ(Enter(input, "ab äß"), "");
    for (const char* refused : {"abcdef", "a/b", "a*", "a\nb"}) {
        EXPECT_NE(Enter(input, refused), "") << refused;
    }
    EXPECT_EQ(input.GetString(), StringC("ab äß"));
    input.SetCharsCountMax(300);
    std::string umlauts;  // two bytes each, and a disk takes 255
    for (int i = 0; i < 130; ++i) {
        umlauts += "ü";
    }
    // 130 umlauts stay below the 300 characters allowed but take 260 bytes, which is over the 255
    // for a file name.
    EXPECT_NE(Enter(input, umlauts), "");

    input.SetMasked(true);
    nlohmann::json state;
    input.Describe(state, 0, 0);
    EXPECT_EQ(state.dump().find("äß"), std::string::npos);
}

TEST(Items, KeepTheirTypes)
{
    GModelC model;
    model.AddItem(1, API::VT_UShort);
    model.AddItem(2, API::VT_Real);
    model.AddItem(3, API::VT_WString);
    ComboLineCtrlC line(IC_Value);

    line.ShowItem(model, 2);
    EXPECT_TRUE(line.IsEmpty());
    model.SetItemVal(2, 0.1 + 0.2);
    line.ShowItem(model, 2);
    EXPECT_EQ(line.GetValueInputCtrl()->GetValue(), 0.1 + 0.2);

    EXPECT_EQ(Enter(line, "70000.4"), "");
    line.StoreItem(model, 1);
    line.StoreItem(model, 3);
    unsigned short number = 0;
    EXPECT_TRUE(model.GetItemVal(1, number));
    // 70000 is held at the largest unsigned short; a plain conversion would wrap to 70000 - 65536
    // = 4464.
    EXPECT_EQ(number, 65535);
    EXPECT_EQ(model.GetItemWStr(3), StringC("70000.400"));

    EXPECT_EQ(Enter(line, ""), "");
    line.StoreItem(model, 1);
    // An empty input empties the item instead of storing 0.
    EXPECT_TRUE(model.IsItemEmpty(1));
}
