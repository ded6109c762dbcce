/*
 * Checks the text of event times directly, and the rest by driving the application through keys
 * and fields in a simulated world. The fixture starts the application with a rover in place. Tests
 * then raise events or press keys, let the clock run on, and compare the screens with the points
 * in the job. Both sides matter: a point can be stored correctly while its screen is still waiting
 * behind another.
 */
#include "ABL_PointCode.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "PLS_Application.h"
#include "PLS_EventTime.h"
#include "PLS_Model.h"
#include "TST_Screen.h"

namespace PLS {
namespace {

TEST(PulseEventTimeTest, WritesTheCalendarDate)
{
    // 389122 s is 4 days and 43522 s. Week 2011 begins on 22 July 2018, so this is the 26th at
    // 12:05:22.
    EXPECT_EQ(FormatEventTime(2011, 389122845, 123270, 0), StringC("2018:07:26:12:05:22.845123270"));
    EXPECT_EQ(FormatEventTime(2011, 389122845, 123270, 18), StringC("2018:07:26:12:05:04.845123270"));
    // 5 s into the week less 18 s lies 13 s before midnight, so the date falls back to the day
    // before.
    EXPECT_EQ(FormatEventTime(2011, 5000, 0, 18), StringC("2018:07:21:23:59:47.000000000"));
    EXPECT_EQ(FormatEventTime(0, 0, 0, 0), StringC("1980:01:06:00:00:00.000000000"));
    EXPECT_EQ(GetTimeOfDay("2018:07:26:12:05:22.845123270"), StringC("12:05:22.845123270"));
}

class PulseTest : public TST::ScreenTestC {
protected:
    PulseTest()
    {
        // The world is arranged before Start, and the clock then runs on, so each test finds the
        // application running with the rover in place.
        SIM::WorldC& world = SIM::WorldC::Get();
        world.Connect(SIM::SE_Opt, false);
        world.PlaceRover(1000.0, 2000.0, 100.0);
        Start(new PulseApplicationC, APP_ID);
        m_clock.Pass(2000);
    }

    void RaiseEvent(unsigned count, unsigned ms)
    {
        // Week and nanoseconds are fixed, so a test chooses just the count and the milliseconds.
        // The clock runs on afterwards to let the application handle the event.
        SIM::WorldC::Get().RaiseEvent(1, count, 2011, ms, 123270);
        m_clock.Pass(1000);
    }

    static StringC GetAnnotation(const char* point, int index)
    {
        StringC text;
        ODM::DbTechnicalPointGenResultAccessorC(ODM::DbTechnicalPointC::Find(GetJob(), point))
            .GetPointAnnotation(index, text);
        return text;
    }
};

TEST_F(PulseTest, StoresAPointForEachEvent)
{
    RaiseEvent(7, 389122845);
    EXPECT_EQ(GetAnnotation("1", 1), StringC("7"));
    // 18 s earlier than the bare GPS time 12:05:22, because the leap seconds of the job are taken
    // off.
    EXPECT_EQ(GetAnnotation("1", 2), StringC("2018:07:26:12:05:04.845123270"));
    EXPECT_EQ(GetText(102), "7");
    EXPECT_EQ(GetText(103), "12:05:04.845123270");
    Act(R"([["Enter", 104, "TREE"]])");
    RaiseEvent(8, 389123845);  // the surveyor is still at the first, and keeps what he entered
    RaiseEvent(9, 389124845);
    EXPECT_EQ(GetText(101), "1");
    EXPECT_EQ(GetText(104), "TREE");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the job gets this code
    Act(R"([["Key", 0]])");
    EXPECT_EQ(ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), L"1"))->GetCode()->GetName(), StringC("TREE"));
    // The key closed the screen of point 1, and the queue brought up point 2, stored in the
    // meantime.
    EXPECT_EQ(GetText(101), "2");
    EXPECT_EQ(GetText(102), "8");
    // Leaves without the continue key, which drops the screen waiting for point 3. Its annotation
    // below shows that the point itself was stored.
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetScreen()["title"], "Events") << "no screen for the third";
    EXPECT_EQ(GetAnnotation("3", 1), StringC("9"));

    const auto result = ODM::DbTechnicalPointC::Find(GetJob(), L"2")->GetPointResults().Query().Get();
    // Role and type name differ on purpose: StorePoint gives the generic result the accessor's
    // name and keeps the role in a field.
    EXPECT_STREQ(result->GetRoleName(), "Event");
    EXPECT_STREQ(result->GetGenericResult()->GetTypeName(), "PulseDbPointResult");
    ODM::DbVariantC value;
    ASSERT_TRUE(result->GetGenericResult()->GetField("#ptResultTP", value));
    EXPECT_EQ(value.GetPointVal()->GetName(), StringC("2"));
}

TEST_F(PulseTest, StoresAnEventWhateverTheSurveyorIsDoing)
{
    Act(R"([["Enter", 150, ""]])");  // about to type another id
    RaiseEvent(1, 1000);
    // The emptied id field did not hold up the event, which took the free id 1.
    EXPECT_EQ(GetText(101), "1");
    Act(R"([["Key", 0]])");

    // An occupied point waits under its id for the key that stores it, while the antenna has moved on.
    Act(R"([["Enter", 150, "MAST"], ["Key", 0]])");
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    SIM::WorldC::Get().PlaceRover(1050.0, 2000.0, 100.0);
    m_clock.Pass(2000);
    // Raised on the world directly, without letting the clock run, so that the next event follows
    // 1 ms later with nothing handled in between.
    SIM::WorldC::Get().RaiseEvent(1, 2, 2011, 2000, 123270);
    RaiseEvent(3, 2001);
    // Two presses close the screens of the two events, and the third stores the point that was
    // occupied.
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    const auto getEasting = [](const char* point) {
        return ODM::DbTechnicalPointC::Find(GetJob(), point)->GetPosition().GetEasting();
    };
    // Events take the place of the antenna when they arrive, 1050, while MAST keeps 1000, where it
    // was occupied.
    EXPECT_NEAR(getEasting("MAST1"), 1050.0, 1e-6);
    EXPECT_NEAR(getEasting("MAST2"), 1050.0, 1e-6);
    EXPECT_NEAR(getEasting("MAST"), 1000.0, 1e-6);
}

TEST_F(PulseTest, StoresAnEventWhereItHappenedWhateverItsIdMeans)
{
    SDI::PositionC known;
    known.SetCoordinateClass(SDI::PositionC::CC_Control);
    known.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    known.SetCoordinates({0.0, 0.0, 100.0});
    // Two ids are taken beforehand by control points at easting 0, which the events must neither
    // move nor join.
    for (const char* id : {"1", "GATE"}) {
        ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), id), known);
    }
    for (const char* typed : {"1", "GATE", "9Z"}) {
        Act(R"([["Enter", 150, ")" + std::string(typed) + R"("]])");
        for (const double easting : {1010.0, 1020.0}) {
            SIM::WorldC::Get().PlaceRover(easting, 2000.0, 100.0);
            m_clock.Pass(2000);
            RaiseEvent(1, 1000);
            // No question may come up, whatever id was typed.
            EXPECT_TRUE(GetScreen()["message"].is_null()) << typed;
        }
        // Closes whatever screens the two events left, so that the next id is typed on the main
        // page.
        while (GetTitle() != "Events") {
            Act(R"([["Escape"]])");
        }
    }
    std::string places;
    ODM::DbTechnicalPointC::ForEach(GetJob(), [&](unsigned, const StringC& id, const SDI::PositionC& position) {
        places += id.ToUtf8() + " " + std::to_string(std::lround(position.GetEasting())) + ", ";
    });
    // The typed 1 is taken, so its events become 2 and 3. GATE is taken as well and leads to GATE1
    // and GATE2. 9Z is free and goes to the first event, and the second continues with 4. The
    // control points still lie at 0.
    EXPECT_EQ(places, "1 0, GATE 0, 2 1010, 3 1020, GATE1 1010, GATE2 1020, 9Z 1010, 4 1020, ");
}

TEST_F(PulseTest, GivesThePointACodeWithItsAttributes)
{
    using AttributeT = ODM::DbCodeAttributeDescriptorC;
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", ODM::DbCodeGroupC::Create(GetJob(), L"Plants"));
    const auto species = AttributeT::Create(tree, L"Species", ODM::DbVariantC::VT_WString);
    species->SetChoices({L"Oak", L"Beech"});
    // The species must be chosen before the screen can be left with the continue key; the height
    // may stay empty.
    species->SetStatus(AttributeT::CAS_HasChoiceList | AttributeT::CAS_Mandatory, 0);
    const auto height = AttributeT::Create(tree, L"Height", ODM::DbVariantC::VT_Real);

    RaiseEvent(1, 1000);
    Act(R"([["Choose", 104, "TREE"]])");
    // Nothing is chosen beforehand for the mandatory attribute.
    EXPECT_EQ(GetText(1), "-----");
    Act(R"([["Key", 0]])");  // the species is missing
    EXPECT_EQ(GetText(101), "1");
    Act(R"([["Choose", 1, "Beech"], ["Enter", 2, "12.5"], ["Key", 2]])");
    Act(R"([["Enter", 1, "by the gate"], ["Key", 0]])");
    EXPECT_EQ(GetText(2), "12.500");  // still there behind the notes
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetScreen()["title"], "Events");
    EXPECT_EQ(GetAnnotation("1", 0), StringC("by the gate"));
    EXPECT_EQ(GetAnnotation("1", 1), StringC("1"));
    const auto values = ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), L"1"))->GetAttributeInstances();
    ASSERT_EQ(values.size(), 2U);
    EXPECT_EQ(StringC(values[0]->GetValue().GetWStringVal()), StringC("Beech"));
    EXPECT_EQ(values[1]->GetValue().GetDoubleVal(), 12.5);

    // The next point is offered the same code, and on demand the same values.
    RaiseEvent(2, 2000);
    // The code comes from GetLastUsedPointCode, which ShowEvent hands to each new dialog.
    EXPECT_EQ(GetText(104), "TREE");
    Act(R"([["Key", 3], ["Key", 0]])");
    EXPECT_EQ(ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), L"2"))
                  ->GetAttributeInstances()[1]
                  ->GetValue()
                  .GetDoubleVal(),
              12.5);

    // A code that the list lacks joins its only group.
    RaiseEvent(3, 3000);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the job gets this code
    Act(R"([["Enter", 104, "KERB"], ["Key", 0]])");
    // Plants is the one group in the job, so the new code has nowhere else to go.
    EXPECT_EQ(ODM::DbCodeDescriptorC::Find(GetJob(), L"KERB")->GetGroup()->GetName(), StringC("Plants"));
}

TEST_F(PulseTest, MeasuresByHand)
{
    Act(R"([["Key", 0]])");
    m_clock.Pass(3000);
    std::string error;
    // ConfirmClose ends the occupation and returns false, so the key counts as refused and the
    // page stays.
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error));  // only ends the measurement
    EXPECT_EQ(GetScreen()["title"], "Events");
    // Three presses take a point from the start of the measurement to its storing.
    for (int press = 0; press < 3; ++press) {
        Act(R"([["Key", 0]])");
        m_clock.Pass(2000);
    }
    EXPECT_EQ(GetText(101), "1");
    // A point measured by hand has no event count to show.
    EXPECT_EQ(GetText(102), "missing");
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"1");
    EXPECT_STREQ(point->GetPointResults().Query().Get()->GetRoleName(), "Survey");

    // An event without a position leaves no trace in the next point.
    Act(R"([["Escape"]])");
    // Takes the position away, so that the event cannot be stored.
    SIM::WorldC::Get().SetSolution(0, 0.0, 0.0);
    m_clock.Pass(2000);
    RaiseEvent(9, 1000);
    EXPECT_NE(GetScreen()["info"].get<std::string>().find("Event 9 was not stored"), std::string::npos);
    SIM::WorldC::Get().SetSolution(4, 0.01, 0.02);
    m_clock.Pass(2000);
    for (int press = 0; press < 3; ++press) {
        Act(R"([["Key", 0]])");
        m_clock.Pass(2000);
    }
    // OnReceiverEvent empties the annotations after a failed store. Otherwise this point would
    // carry the count 9.
    EXPECT_EQ(GetAnnotation("2", 1), StringC());
}

TEST_F(PulseTest, TellsOfAnyMeasurementThatLiesFarOffTheOthers)
{
    const auto measure = [this](double easting) {
        SIM::WorldC::Get().PlaceRover(easting, 2000.0, 100.0);
        m_clock.Pass(2000);
        // The same id each time makes the measurements belong to one point, which is what brings
        // averaging about.
        Act(R"([["Enter", 150, "P"]])");
        for (int press = 0; press < 3; ++press) {
            Act(R"([["Key", 0]])");
            m_clock.Pass(2000);
        }
        // Read before the loop below, as closing the screens may change what is shown.
        const std::string notice = GetScreen()["info"];
        while (GetTitle() != "Events") {  // the editor of the mean, then the point's own screen
            Act(R"([["Escape"]])");
        }
        return notice;
    };
    measure(1000.0);
    // 1 cm apart is within the limit, so the mean is taken without a question.
    EXPECT_EQ(measure(1000.01), "2 measurements were averaged.");
    for (int question = 0; question < 2; ++question) {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // all the same the mean
    }
    EXPECT_EQ(measure(1001.0), "The measurements differ by more than the limit.");
    // This one agrees with the first two, but the measurement at 1001 is still among them.
    EXPECT_EQ(measure(1000.0), "The measurements differ by more than the limit.") << "one of them still does";
}

}  // namespace
}  // namespace PLS
