/*
 * Tests the item screen from the crew's side: fields are filled by calls, questions are answered
 * in advance, and the job is read afterwards. A new weld is compared with the weld at the other
 * end of its joint, and a length that doesn't fit leads to questions, a corrected joint and
 * perhaps a pup from the rest. Other tests edit stored items, cut pieces, rename joints and bends,
 * and check which ids and values are offered next. The model carries the state between the steps:
 * the point of the item, the main task, the bend being measured and the base point for items at
 * the same place. These have to be set before the controller runs.
 */
#include "DCW_Item.h"

#include "ABL_PointIdModel.h"
#include "ABL_PointMean.h"
#include "ABL_SystemState.h"
#include "DCW_BendItemID.h"
#include "DCW_Bends.h"
#include "DCW_ConfigModel.h"
#include "DCW_ItemDetails.h"
#include "DCW_KnownItem.h"
#include "DCW_NewPUP.h"
#include "DCW_PipelineTest.h"
#include "DCW_WeldList.h"
#include "TLY_ItemId.h"
#include "TLY_SamePlace.h"
#include "TPI_Correction.h"
#include "TST_Utm32.h"
#include "UTL_UtilitySettings.h"

namespace DCW {
namespace {

// Adds to the pipeline fixture what the item screen needs: a weld to measure from, the list of
// welds, and helpers that press keys and give back the questions that came up.
class ItemTestC : public PipelineTestC {
protected:
    // Values of the answers to questions. YES and CORRECT are the same key, which has another
    // meaning from question to question.
    enum KeyT { ACCEPT = 1, YES = 4, CORRECT = 4, NO = 8, BACK = 32, OK = 2 };

    /// W1 between the joints J101 and J102, and a new point so far behind it.
    void Measure(double distance, const StringC& pointId = "2")
    {
        StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J101", L"J102"});
        // Has to be made after W1 is stored and before the screen runs, as the screen finds the
        // weld before this one through the list. Welds that a test adds itself must be stored
        // before Measure, too.
        m_pWelds = std::make_unique<WeldListIteratorC>(m_model);
        const auto point = StorePoint(pointId);
        MoveTo(point, 1000.0 + distance, 978.0);
        m_model.m_refItemTP = point;
        Run(new ItemControllerC(&m_model));
    }

    static void EnterWeld()
    {
        // The code comes first, because the fields 1 to 4 are its attributes: location, joint
        // behind, joint ahead and cover. J102 behind W2 is also the joint ahead of W1, so the
        // distance between the two welds is checked against its length.
        Act(R"([["Choose", 104, "WELD"], ["Enter", 102, "W2"], ["Choose", 1, "Main line"], ["Enter", 2, "J102"],
                ["Enter", 3, "J103"]])");
    }

    /// Does this, with these answers to the questions, whose numbers it gives back.
    static std::vector<unsigned> ActAndAnswer(const std::string& calls, const std::vector<int>& answers)
    {
        // Questions left from earlier steps would be counted as those of this one.
        TakeMessages();
        // Answers are queued before the calls, as the questions come up while the calls run; the
        // first answer goes to the first question.
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Act(calls);
        std::vector<unsigned> questions = TakeMessages();
        std::erase(questions, 0U);  // notices
        return questions;
    }
    static std::vector<unsigned> Store(const std::vector<int>& answers)
    {
        return ActAndAnswer(R"([["Key", 0]])", answers);
    }

    StringC GetValue(const StringC& itemId, const StringC& attribute) const
    {
        // An item that is known to the office alone has no point, and gives the same text as one
        // that isn't known at all.
        const auto item = FindKnownItem(m_model, itemId);
        return item && !item->m_point.IsNull() ? item->GetValue(attribute) : StringC("not in the job");
    }

    static void MoveTo(const ODM::DbTechnicalPointRefC& point, double east, double north)
    {
        SDI::PositionC position = point->GetPosition();
        // The height is that of StoreItem, so a move in plan doesn't change a cover.
        position.SetCoordinates({north, east, 98.5});
        point->SetPosition(position);
    }

    static ODM::DbTechnicalPointRefC StoreBendPoint(const StringC& pointId, const StringC& bendId)
    {
        const auto point = StoreItem(pointId, 1000.0, "", "BEND POINT", {bendId});
        // The id of the bend stands in two places, as an attribute of the code and in the record,
        // as it does after a real measurement.
        AddRecord(point).SetBendItemID(bendId);
        return point;
    }

    static ODM::DbTechnicalPointRefC MeasureAgain(const ODM::DbTechnicalPointRefC& point)
    {
        const auto again = ODM::DbTechnicalPointC::Create(GetJob(), point->GetAbstractPoint(), point->GetPosition());
        // The new measurement has neither code nor record; the mean is what makes the point one
        // with several measurements.
        ABL::StorePointMean(again);
        return again;
    }

    std::unique_ptr<WeldListIteratorC> m_pWelds;
};

TEST_F(ItemTestC, AWeldAtTheRightDistanceIsStoredWithoutAQuestion)
{
    // The office has J102 with 11.98 m, so this is 0.02 m less, which is close enough.
    Measure(11.96);
    EnterWeld();
    EXPECT_TRUE(Store({}).empty());
    ASSERT_EQ(m_pWelds->GetItemCount(), 2);
    // Rows count from 0, so W2 comes after W1. The list was made before W2 existed and has to have
    // taken it up.
    EXPECT_EQ(m_pWelds->GetWeldRowData(1)->m_strItemId, StringC("W2"));
    EXPECT_EQ(m_pWelds->GetWeldRowData(1)->m_iSection, 1);
}

/// The joint would be cut by as much as the first weld was wrong.
TEST_F(ItemTestC, AWeldIsCheckedAgainstWhatWasTypedForTheOneBefore)
{
    Measure(11.5);
    // From the typed place to the new weld it is 1011.5 - 999.5 = 12.0 m, 0.02 m from the 11.98 m
    // of J102. From the measured place it would be 11.5 m, 0.48 m too short.
    Type("1", 999.5, 98.5);
    EnterWeld();
    EXPECT_TRUE(Store({}).empty());
}

TEST_F(ItemTestC, AWeldAtTheWrongDistanceCorrectsTheJointAndLeavesAPup)
{
    Measure(11.0);
    EnterWeld();
    // The joint should be 11.98 m and measures 11.0 m. The crew corrects the joint, and is told
    // that it gets a point of its own.
    EXPECT_EQ(Store({CORRECT, OK}), (std::vector<unsigned>{8516, 8517}));
    // The joint was known to the office only.
    EXPECT_EQ(GetText(102), "J102");
    EXPECT_EQ(GetText(1), "11.000");
    // YES goes to the question whether the rest is kept as a pup.
    EXPECT_EQ(Store({YES}), std::vector<unsigned>{8519});
    EXPECT_EQ(GetTitle(), "New PUP");
    EXPECT_EQ(GetText(102), "J102_1");
    Store({});
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "all is done";
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.0"));
    EXPECT_EQ(GetValue("J102", "Heat number"), StringC("H8"));
    // The rest is 11.98 - 11.0 = 0.98 m.
    EXPECT_EQ(GetValue("J102_1", "Length"), StringC("0.98"));
    EXPECT_EQ(GetValue("W2", "Joint behind"), StringC("J102"));
}

/// Whoever leaves its screen has agreed all the same, and the rest is still there.
TEST_F(ItemTestC, ACorrectedJointIsStoredWithItsWeld)
{
    Measure(11.0);
    EnterWeld();
    Store({CORRECT, OK});
    // At this moment the screen of the joint is still open and nothing was confirmed there.
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.0"));
    EXPECT_EQ(GetValue("J102", "Heat number"), StringC("H8"));
    // Leaving the screen still asks for the rest of the joint; otherwise the 0.98 m would be lost
    // without a word.
    EXPECT_EQ(ActAndAnswer(R"([["Escape"]])", {YES}), std::vector<unsigned>{8519});
    EXPECT_EQ(GetTitle(), "New PUP");
    Store({});
    EXPECT_EQ(GetValue("J102_1", "Length"), StringC("0.98"));
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "all is done";
}

/// Both need a point id behind that of the weld, and letters come to an end.
TEST_F(ItemTestC, TwoJointsAreCorrectedAtOneWeld)
{
    std::ofstream(m_folder.GetPath() / "Internal/Data/Inventory/Office.tly", std::ios::app) << "J103,12.0,H9\n";
    // The file has to be read again, or the model wouldn't know J103.
    ASSERT_TRUE(m_model.ValidateInventoryDataFile());
    // W3 makes J103 the second joint at the new weld: 1022 - 1011 = 11.0 m where the office has
    // 12.0 m, while J102 measures 11.0 m instead of 11.98 m.
    StoreItem("7", 1022.0, "W3", "WELD", {L"Main line", L"J103", L"J104"});
    // After 10y there is one more letter, and two joints need an id.
    Measure(11.0, "10y");
    EnterWeld();
    Store({CORRECT, CORRECT, OK});
    const std::string first = GetText(102);
    // NO declines the pup of the first joint, and OK goes to the notice for the second one, whose
    // screen follows.
    Store({NO, OK});
    EXPECT_NE(GetText(102), first);
    Store({NO});
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "all is done";
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.0"));
    EXPECT_EQ(GetValue("J103", "Length"), StringC("11.0"));
}

/// 11 m of pipe are 10.996 m in the grid. J102 should have 11.980 m.
TEST_F(ItemTestC, AJointIsMeasuredOnTheGround)
{
    constexpr double meridian = 500000.0;
    constexpr double north = 5250000.0;
    TST::SetUtm32(GetJob(), "UTM");
    TPI::CorrectionC correction;
    correction.Get();
    // -400 ppm is the factor 0.9996, the same as that of UTM at the central meridian. It stands
    // for the correction that a total station applies to its distances.
    correction.SetPpm(-400.0F);
    correction.Activate();
    MoveTo(StoreItem("1", 0.0, "W1", "WELD", {L"Main line", L"J101", L"J102"}), meridian, north);
    m_pWelds = std::make_unique<WeldListIteratorC>(m_model);
    m_model.m_refItemTP = StorePoint("2");
    MoveTo(m_model.m_refItemTP, meridian + 11.0 * 0.9996, north);
    // The sensor decides where the scale comes from. Both have to turn 10.9956 m in the grid into
    // 11.0 m on the ground, and applying both factors at once would make 11.0044 m.
    for (const int sensor : {ABL::SystemStateC::SK_Gnss, ABL::SystemStateC::SK_Opt}) {
        SCOPED_TRACE(sensor);
        ASSERT_TRUE(ABL_SystemState()->SetSensorKind(sensor));
        Run(new ItemControllerC(&m_model));
        EnterWeld();
        GUI::ScreenC::Instance()->TakeMessages();
        // BACK stores nothing, so the second sensor starts from the same job.
        GUI::ScreenC::Instance()->AnswerNext(BACK);
        Act(R"([["Key", 0]])");
        const auto messages = GUI::ScreenC::Instance()->TakeMessages();
        ASSERT_EQ(messages.size(), 1U);
        // 11.98 - 11.0 = 0.980. With the distance in the grid the text would say 0.984.
        EXPECT_NE(messages.front().m_strText.Find(L"0.980 m less"), -1) << messages.front().m_strText.ToUtf8();
        End();
    }
}

TEST_F(ItemTestC, AJointThatHasItsPointIsCorrectedThere)
{
    // J102 has its own point here, so no second point is made, the notice 8517 doesn't come, and
    // no screen for the joint opens. After the correction the question about the rest follows at
    // once.
    StoreItem("5", 990.0, "J102", "JOINT", {11.98, L"H8"});
    Measure(11.0);
    EnterWeld();
    EXPECT_EQ(Store({CORRECT, NO}), (std::vector<unsigned>{8516, 8519}));
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.0"));
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr) << "all is done";
}

/// Typed by mistake. The joint would get an item with this id, too, and take it from the weld.
TEST_F(ItemTestC, NoJointIsCorrectedWhoseIdTheWeldHas)
{
    Measure(11.0);
    Act(R"([["Enter", 102, "j102"], ["Choose", 104, "WELD"], ["Choose", 1, "Main line"], ["Enter", 2, "J102"],
            ["Enter", 3, "J103"]])");
    // An answer without a key leaves the question unanswered, so the weld isn't stored and the
    // next Store asks again.
    EXPECT_EQ(Store({CORRECT}), std::vector<unsigned>{8516}) << "which has no such key";
    EXPECT_EQ(Store({ACCEPT}), std::vector<unsigned>{8516});
    // J102 is now the id of the weld, so the item found under it has a joint ahead, as joints
    // don't.
    EXPECT_EQ(GetValue("J102", "Joint ahead"), StringC("J103"));
}

/// Ids that are counted are offered for ground points, too.
TEST_F(ItemTestC, AWeldTakesItsIdFromTheGroundAndNothingElse)
{
    const auto ground = StoreItem("1", 1000.0, "W2", "GROUND");
    m_model.m_refItemTP = StorePoint("2");
    Run(new ItemControllerC(&m_model));
    // The id is typed in small letters and still counts as that of the ground point.
    Act(R"([["Choose", 104, "WELD"], ["Enter", 2, "J1"], ["Enter", 102, "w2"]])");
    EXPECT_EQ(Store({YES}), std::vector<unsigned>{8439});
    EXPECT_EQ(GetValue("W2", "Joint behind"), StringC("J1"));
    // The ground point loses its id and keeps its code, so it can still serve as a reference for
    // covers.
    EXPECT_EQ(ReadItemOfPoint(ground).m_strItemId, StringC());
    EXPECT_EQ(ReadItemOfPoint(ground).m_strCode, StringC("GROUND"));
}

TEST_F(ItemTestC, BackStoresNothing)
{
    Measure(13.0);
    EnterWeld();
    // 13.0 m is longer than the 11.98 m of the office, which is a question of its own, 8515; a
    // joint that measures too short gives 8516.
    EXPECT_EQ(Store({BACK}), std::vector<unsigned>{8515});
    EXPECT_EQ(GetTitle(), "Item");
    // What was entered is still on the screen, so the crew can correct it.
    EXPECT_EQ(GetText(2), "J102");
    EXPECT_EQ(GetValue("W2", "Joint behind"), StringC("not in the job"));
}

/// Phones write small letters. A bent joint is as long as the office says, until it was cut.
TEST_F(ItemTestC, TheJointIsFoundInOtherLettersAndAfterBending)
{
    // The bend has no length of its own, so the 11.98 m of the office hold, and 10.0 m is too
    // short.
    StoreItem("5", 990.0, "J102", "FIELD BEND");
    Measure(10.0);
    Act(R"([["Choose", 104, "WELD"], ["Enter", 102, "W2"], ["Choose", 1, "Main line"], ["Enter", 2, " j102"],
            ["Enter", 3, "j103"]])");
    EXPECT_EQ(Store({BACK}), std::vector<unsigned>{8516});
    // The field takes the spelling under which the joint is known.
    EXPECT_EQ(GetText(2), "J102");
    const auto bend = m_model.FindItem("J102");
    const auto length = ODM::DbCodeDescriptorC::Find(GetJob(), "FIELD BEND")->GetAttributeDescriptors()[0];
    // Now the bend itself has a length, as after a cut. It goes before that of the office, and the
    // same distance fits.
    ABL::StorePointCode(bend, "FIELD BEND", {{length, ToAttribute(10.0)}});
    EXPECT_TRUE(Store({}).empty());
    EXPECT_EQ(m_pWelds->GetWeldRowData(1)->m_iSection, 1);
}

/// On an arc of 30 degrees 11.980 m of pipe end 11.844 m from where they began. Whoever comes from the other side
/// measures its points in the other order, and a careful one measures one of them again.
TEST_F(ItemTestC, ABentJointIsAsLongAsThePipeIs)
{
    // Pairs of metres along the straight from the weld and metres across it. The radius is 11.98 /
    // (pi / 6) = 22.88 m, so the middle lies 22.88 * (1 - cos 15°) = 0.780 m beside the chord. The
    // chord alone would be 0.136 m too short.
    const std::pair<double, double> first{2.935, 0.584}, middle{5.922, 0.780}, last{8.908, 0.584};
    const struct {
        const char* m_szJoint;
        std::vector<std::pair<double, double>> m_points;
    } cases[] = {{"along", {first, middle, last}}, {"against", {last, middle, first}}, {"one point", {middle}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szJoint);
        const StringC joint = c.m_szJoint;
        // Each case has its own joint, and the names of its points begin with that of the joint,
        // so the cases don't mix on the one job.
        StoreItem(joint + L"W", 1000.0, "", "WELD", {L"Main line", joint + L"-", joint});
        const auto bend = StoreItem(joint + L"B", 1000.0, joint, "FIELD BEND", {11.98});
        for (const auto& [along, across] : c.m_points) {
            const bool isAlone = c.m_points.size() == 1;
            // A bend with a single point has it as the item itself; otherwise separate bend points
            // are stored. Each is made at 1000 and moved from there.
            MoveTo(isAlone ? bend : StoreBendPoint(joint + StringC(std::to_string(along)), joint), 1000.0 + along,
                   978.0 + across);
            if (isAlone) {
                AddRecord(bend).SetBendItemID(joint);
            }
        }
        if (const auto points = FindBendPoints(m_model, joint); !points.empty()) {
            // The repeated point has the same place and the same bend. Counting it twice must not
            // lengthen the pipe.
            AddRecord(MeasureAgain(points.front())).SetBendItemID(joint);
        }
        m_pWelds = std::make_unique<WeldListIteratorC>(m_model);
        m_model.m_refItemTP = StorePoint(joint + L"N");
        // The far end of the chord, where the pipe ends after 11.980 m.
        MoveTo(m_model.m_refItemTP, 1011.844, 978.0);
        Run(new ItemControllerC(&m_model));
        Act(R"([["Choose", 104, "WELD"], ["Choose", 1, "Main line"], ["Enter", 2, ")" + joint.ToUtf8() + R"("],
                ["Enter", 3, ")" +
            joint.ToUtf8() + R"(+"]])");
        EXPECT_TRUE(Store({}).empty());
        End();
    }
}

/// The surveyor agrees to correct one joint, sees at the next that this was no weld, and takes another code.
TEST_F(ItemTestC, BackAtTheSecondJointLeavesTheFirstAsItWas)
{
    StoreItem("5", 990.0, "J102", "JOINT", {11.98, L"H8"});
    StoreItem("6", 990.0, "J103", "JOINT", {12.0, L"H9"});
    // From the new weld at 1011 to W3 it is 19 m, and J103 has 12.0 m. So the second question is
    // about a joint that is too long.
    StoreItem("7", 1030.0, "W3", "WELD", {L"Main line", L"J103", L"J104"});
    Measure(11.0);
    EnterWeld();
    // CORRECT for J102 may be carried out only once the question for J103 is answered, too, as
    // BACK there gives up the whole step.
    EXPECT_EQ(Store({CORRECT, BACK}), (std::vector<unsigned>{8516, 8515}));
    Act(R"([["Choose", 104, "GROUND"]])");
    EXPECT_TRUE(Store({}).empty());
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.98"));
}

TEST_F(ItemTestC, AWeldTooHighIsTold)
{
    // The distance fits exactly, so the question below can come from the cover alone.
    Measure(11.98);
    EnterWeld();
    Act(R"([["Enter", 4, "1.49"]])");
    EXPECT_EQ(Store({NO}), std::vector<unsigned>{8522});
    // The limit itself is deep enough: 1.49 m gives the question, 1.5 m doesn't.
    Act(R"([["Enter", 4, "1.5"]])");
    EXPECT_TRUE(Store({}).empty());
}

/// The joint is shorter by then, and nobody would miss the piece.
TEST_F(ItemTestC, TheRestOfAJointIsNotLeftUnasked)
{
    m_model.m_refItemTP = StoreItem("7", 1000.0, "J7", "JOINT", {12.0, L"H9"});
    // In this task the screen opens an item that is stored already, so a changed length is
    // compared with the stored one.
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    Act(R"([["Enter", 1, "11"]])");
    // From 12.0 m to 11 m leaves 1.0 m, for which the screen of a pup opens.
    EXPECT_EQ(Store({YES}), std::vector<unsigned>{8506});
    GUI::ScreenC::Instance()->AnswerNext(NO);
    // The question whether to leave without the pup is answered with NO, so the screen has to
    // stay.
    ActRefused(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "New PUP");
    Store({});
    EXPECT_EQ(GetValue("J7_1", "Length"), StringC("1.0"));
}

/// The office has J102 with 11.98 m, whatever the crew reads. The limit of 1.5 m is 4.921 feet.
TEST_F(ItemTestC, AWeldIsCheckedInFeetAsInMetres)
{
    UTL::UtilitySettingsC::Get().SetDistanceUnit(2);
    Measure(11.98);
    EnterWeld();
    // 4.92 ft are 1.4996 m, just under the limit, and 4.93 ft are 1.5027 m, just above.
    Act(R"([["Enter", 4, "4.92"]])");
    EXPECT_EQ(Store({NO}), std::vector<unsigned>{8522});
    Act(R"([["Enter", 4, "4.93"]])");
    EXPECT_TRUE(Store({}).empty());
    // The unit is global and would reach the tests that follow.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
}

/// Metres in the morning, feet in the afternoon: it is the same pipe.
TEST_F(ItemTestC, AStoredLengthStaysTheSameInAnotherUnit)
{
    const auto setUnit = [](int unit) { UTL::UtilitySettingsC::Get().SetDistanceUnit(unit); };
    m_model.m_refItemTP = StorePoint("5");
    Run(new ItemControllerC(&m_model));
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J102"], ["Enter", 1, "11.98"], ["Key", 0]])");
    setUnit(2);
    Measure(11.98);
    EnterWeld();
    Act(R"([["Enter", 4, "6"]])");  // feet
    EXPECT_TRUE(Store({}).empty());
    // GetValue gives the length in the unit that is set: 11.98 / 0.3048 = 39.3045 ft.
    EXPECT_EQ(GetValue("J102", "Length"), StringC("39.3045"));

    // Another value of the joint is changed in feet.
    m_model.SetPipelineMainTask(PMT_Items);
    m_model.m_refItemTP = m_model.FindItem("J102");
    Run(new ItemControllerC(&m_model));
    // Storing the joint in feet for the sake of its heat number must not touch the length, which
    // has to be 11.98 again in metres.
    Act(R"([["Enter", 2, "H9"], ["Key", 0]])");
    setUnit(0);
    EXPECT_EQ(GetValue("J102", "Length"), StringC("11.98"));
    EXPECT_EQ(GetValue("J102", "Heat number"), StringC("H9"));
    // 6 ft * 0.3048 = 1.8288 m.
    EXPECT_EQ(GetValue("W2", "Cover"), StringC("1.8288"));
}

/// The office measured its joints in metres, and some crews read feet. A joint that is bent keeps its length.
TEST_F(ItemTestC, ALengthOfTheOfficeIsTheSameInAnotherUnit)
{
    const auto setUnit = [](int unit) { UTL::UtilitySettingsC::Get().SetDistanceUnit(unit); };
    setUnit(2);
    m_model.m_refItemTP = StorePoint("5");
    Run(new ItemControllerC(&m_model));
    Act(R"([["Enter", 102, "J101"]])");
    // The file of the office is in metres, whatever the unit of the screen is: 12.05 / 0.3048 =
    // 39.534.
    EXPECT_EQ(GetText(1), "39.534");
    Act(R"([["Key", 0]])");
    m_model.m_refItemTP = StorePoint("6");
    Run(new ItemControllerC(&m_model));
    Act(R"([["Enter", 102, "J9"], ["Choose", 104, "FIELD BEND"], ["Enter", 1, "10"], ["Key", 0]])");
    setUnit(0);
    EXPECT_EQ(GetValue("J101", "Length"), StringC("12.05"));
    // This length was typed in feet: 10 * 0.3048 = 3.048. The first joint got its length from the
    // office and has to come back as it was.
    EXPECT_EQ(GetValue("J9", "Length"), StringC("3.048"));
}

/// Who types has carried the pole on, and the weld may share its place with another item.
TEST_F(ItemTestC, AWeldIsCheckedWhereItWasMeasured)
{
    auto* config = new ConfigModelC;
    config->m_settings.m_bCheckWeldReferenceLineOffset = true;
    m_model.SetConfigModel(config);
    // The offset where the pole is now. It would pass the check, while the record of the weld says
    // -0.5.
    m_model.m_lineResults.m_offset = 0.0;
    ABL::IdGeneratorC ids(ABL::PointIdModelC::IK_Measured, nullptr);
    for (const bool isSamePlace : {false, true}) {
        SCOPED_TRACE(isSamePlace);
        const auto point = StorePoint(isSamePlace ? "20" : "10");
        auto record = AddRecord(point);
        record.SetCover(100.0, 1.4, {});
        record.SetLineResults({.m_chainage = 12.0, .m_offset = -0.5, .m_designHeight = {}, .m_heightDifference = {}});
        (isSamePlace ? m_model.m_refBatchBaseTP : m_model.m_refItemTP) = point;
        m_model.m_strBatchPointId = "21";
        m_model.m_pBatchPointIdGenerator = &ids;
        Run(new ItemControllerC(&m_model));
        Act(R"([["Choose", 104, "WELD"]])");
        EXPECT_EQ(GetText(4), "1.400");
        // The recorded cover of 1.4 m is under the limit and is accepted with YES; the recorded
        // offset then gives 8533. NO leaves the weld unstored.
        EXPECT_EQ(Store({YES, NO}), (std::vector<unsigned>{8522, 8533}));
        End();
    }
}

/// A weld that was cut out is deleted, and the joint beside it stays where it is.
TEST_F(ItemTestC, AnItemAtTheSamePlaceKnowsItsChainageByItself)
{
    const auto weld = StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"J2"});
    AddRecord(weld).SetLineResults(
        {.m_chainage = 12.0, .m_offset = -0.5, .m_designHeight = {}, .m_heightDifference = {}});
    // The model gets no more than the address of ids, so the screen has to end before this scope
    // does.
    ABL::IdGeneratorC ids(ABL::PointIdModelC::IK_Measured, nullptr);
    m_model.m_refBatchBaseTP = weld;
    m_model.m_strBatchPointId = "2";
    m_model.m_pBatchPointIdGenerator = &ids;
    Run(new ItemControllerC(&m_model));
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J1"], ["Key", 0]])");
    End();
    weld->Delete();
    // The weld and its record are gone, so the chainage must have been stored with the joint when
    // the joint was made.
    EXPECT_EQ(ReadLineResults(m_model.FindItem("J1")).m_chainage, 12.0);
}

TEST_F(ItemTestC, JointsAtAWeldFollowEachOther)
{
    m_model.m_eItemIdIncrement = TLY::II_Up;
    const auto weld = StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"J2"});
    // Makes W1 an item of a pipeline run, from which the ids go on at the next place.
    weld->SetApplication(*ODM::DbApplicationC::Create(GetJob(), "Run", 2, APP_ID));
    ABL::IdGeneratorC ids(ABL::PointIdModelC::IK_Measured, nullptr);
    m_model.m_refBatchBaseTP = weld;
    m_model.m_pBatchPointIdGenerator = &ids;
    m_model.m_strBatchPointId = "2";
    Run(new ItemControllerC(&m_model));
    Act(R"([["Choose", 104, "JOINT"], ["Enter", 102, "J201"], ["Key", 0]])");
    // The screen stays open for the next item at the same place, and offers the id after J201.
    EXPECT_EQ(GetText(102), "J202");
    End();
    const auto piece = TLY::CreateBatchPoint(ODM::DbTechnicalPointC::Find(GetJob(), "2"), "2_1");
    // The piece is the youngest item at this place. Counting on from J201_1 would be wrong, so
    // J202 is expected again.
    TLY::InventoryModelC::SetItemId(*piece, "J201_1");
    ABL::StorePointCode(piece, "PUP", {});
    Run(new ItemControllerC(&m_model));
    EXPECT_EQ(GetText(102), "J202");
    End();
    m_model.m_refBatchBaseTP = {};
    m_model.m_refItemTP = StorePoint("9");
    Run(new ItemControllerC(&m_model));
    // At a new place the id follows that of the weld, and not those of the joints stored there
    // later.
    EXPECT_EQ(GetText(102), "W2");
}

/// The battery fell out before the point had its code, or the surveyor took a wrong one and corrects it.
TEST_F(ItemTestC, AWeldThatGetsItsCodeLaterHasItsCover)
{
    m_model.SetPipelineMainTask(PMT_Items);
    for (const bool hadWrongCode : {false, true}) {
        SCOPED_TRACE(hadWrongCode);
        // One point has no code yet, the other that of a loose end. In both cases the cover is in
        // the record and has to appear once WELD is chosen.
        m_model.m_refItemTP =
            hadWrongCode ? StoreItem("11", 1000.0, "W1", "LOOSE END", {L"Main line", L"J1"}) : StorePoint("10");
        AddRecord(m_model.m_refItemTP).SetCover(100.0, 1.4, {});
        Run(new ItemControllerC(&m_model));
        Act(R"([["Choose", 104, "WELD"]])");
        EXPECT_EQ(GetText(4), "1.400");
        End();
    }
}

TEST_F(ItemTestC, AnEditedWeldStaysChosenInTheList)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J0", L"J1"});
    const auto second = StoreItem("2", 1012.0, "W2", "WELD", {L"Main line", L"J1", L"J2"});
    StoreItem("3", 1024.0, "W3", "WELD", {L"Main line", L"J2", L"J3"});
    m_pWelds = std::make_unique<WeldListIteratorC>(m_model);
    // The list is searched by point id, not by item id.
    ASSERT_TRUE(m_pWelds->Search(L"2"));
    m_pWelds->Update(second);
    EXPECT_EQ(m_pWelds->GetElementStr(), StringC("2"));
    // The update takes W2 up again, but the last weld is still W3, and its joint ahead, J3, is the
    // open one.
    EXPECT_EQ(m_pWelds->FindOpenJointOfLastWeld().m_strJoint, StringC("J3")) << "it is no newer than before";
}

/// A joint in the list of items: a piece is cut from it, and its length follows.
TEST_F(ItemTestC, APieceIsCutFromAJoint)
{
    m_model.m_refItemTP = StoreItem("7", 1000.0, "J7", "JOINT", {12.0, L"H9"});
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    // Changes the code and goes back at once, which exchanges the fields. The length that was
    // typed has to return with the code.
    const char* const wrongCodeAndBack = R"([["Enter", 104, "PUP"], ["Enter", 104, "JOINT"]])";
    Act(R"([["Enter", 1, "12"]])");
    Act(wrongCodeAndBack);
    EXPECT_EQ(GetText(1), "12.000");
    // Key 8 cuts a piece from the joint, with the length field in focus. A piece of 12 m would
    // leave nothing and is refused with a notice; one of 2.5 m leaves 9.5 m.
    Act(R"([["Focus", 1], ["Key", 8], ["Enter", 1, "12"]])");
    EXPECT_EQ(Store({OK}), std::vector<unsigned>{8505}) << "as long as the joint itself";
    ActRefused(R"([["Enter", 1, "-2"]])");
    Act(R"([["Enter", 1, "2.5"], ["Key", 0]])");
    EXPECT_EQ(GetValue("J7", "Length"), StringC("9.5"));
    EXPECT_EQ(GetValue("J7_1", "Length"), StringC("2.5"));
    EXPECT_EQ(GetValue("J7_1", "Heat number"), StringC("H9"));
    EXPECT_EQ(GetText(102), "J7") << "the joint is still on the screen";
    Act(wrongCodeAndBack);
    // The cut has replaced the 12 m that were typed, so changing the code must not bring them
    // back.
    EXPECT_EQ(GetText(1), "9.500") << "what was typed before the cut is over";
    EXPECT_TRUE(Store({}).empty()) << "and isn't shorter than before any more";
}

/// Whoever types the new length first means the same piece. A joint that is longer then, or little shorter, was
/// corrected.
TEST_F(ItemTestC, APieceIsTakenOffTheLengthBeforeTheCut)
{
    m_model.SetPipelineMainTask(PMT_Items);
    // The joint has 12.05 m and the piece 1.05 m. For J7 the typed 11 is 1.05 m less, so it means
    // the rest already. 12.55 is longer than before, and 11.75 is just 0.30 m less, so both are
    // corrections, and the piece comes off: 11.5 and 10.7.
    const struct {
        const char* m_szJoint;
        const char* m_szTyped;
        const char* m_szLeft;
    } cases[] = {{"J7", "11", "11.0"}, {"J8", "12.55", "11.5"}, {"J9", "11.75", "10.7"}};
    for (const auto& c : cases) {
        m_model.m_refItemTP = StoreItem(c.m_szJoint, 1000.0, c.m_szJoint, "JOINT", {12.05, L"H9"});
        Run(new ItemControllerC(&m_model));
        Act(R"([["Enter", 1, ")" + std::string(c.m_szTyped) + R"("], ["Key", 8], ["Enter", 1, "1.05"], ["Key", 0]])");
        EXPECT_EQ(GetValue(c.m_szJoint, "Length"), StringC(c.m_szLeft));
        EXPECT_EQ(GetValue(StringC(c.m_szJoint) + L"_1", "Length"), StringC("1.05"));
        EXPECT_TRUE(Store({}).empty()) << "the piece is known";
    }
}

/// The office has J101 with 12.05 m, J102 with 11.98 m and H8.
TEST_F(ItemTestC, OnlyACutJointKeepsItsLengthUnderItsNewId)
{
    struct CaseT {
        const char* m_szItemId;
        double m_dLength;
        std::vector<int> m_answers;
        const char* m_szLength;
    };
    // A length equal to that of the office for the old id gives way to the 11.98 m of J102 without
    // a question, and so does one that has 11.98 m anyway. Another length may be a cut, so the
    // question 8551 comes, and the answer decides.
    const CaseT cases[] = {
        {"J101", 12.05, {}, "11.980"},    // the office's
        {"J101", 7.5, {YES}, "7.500"},    // cut
        {"J101", 12.21, {NO}, "11.980"},  // the office has corrected it since
        {"J88", 12.21, {NO}, "11.980"},   // of another delivery
        {"J88", 11.98, {}, "11.980"},
    };
    m_model.SetPipelineMainTask(PMT_Items);
    for (const CaseT& c : cases) {
        SCOPED_TRACE(std::string(c.m_szItemId) + " " + std::to_string(c.m_dLength));
        m_model.m_refItemTP = StoreItem("1", 1000.0, c.m_szItemId, "JOINT", {c.m_dLength, L"H7"});
        Run(new ItemControllerC(&m_model));
        // The number of expected questions is that of the answers: a case without answers must not
        // ask.
        EXPECT_EQ(ActAndAnswer(R"([["Enter", 102, "J102"]])", c.m_answers),
                  std::vector<unsigned>(c.m_answers.size(), 8551));
        EXPECT_EQ(GetText(1), c.m_szLength);
        EXPECT_EQ(GetText(2), "H8");
        // In the first case the length went from 12.05 to 11.98. That comes from the new id and
        // not from a cut, so no pup may be offered.
        EXPECT_TRUE(Store({}).empty()) << "nothing more was cut off";
        End();
        // Frees the point id, which the next case uses again.
        m_model.m_refItemTP->Delete();
    }
}

TEST_F(ItemTestC, AJointDoesNotKeepTheLengthOfAnIdThatWasEnteredByMistake)
{
    m_model.SetPipelineMainTask(PMT_Items);
    m_model.m_refItemTP = StoreItem("1", 1000.0, "J88", "JOINT", {12.21, L"H7"});
    Run(new ItemControllerC(&m_model));
    // With NO the length of the office for J101 is taken instead of 12.21.
    EXPECT_EQ(ActAndAnswer(R"([["Enter", 102, "J101"]])", {NO}), std::vector<unsigned>{8551});
    // The length now belongs to J101 in the office, so it isn't the joint's own any more, and the
    // second change needs no question.
    EXPECT_TRUE(ActAndAnswer(R"([["Enter", 102, "J102"]])", {}).empty());
    EXPECT_EQ(GetText(1), "11.980");
}

TEST_F(ItemTestC, NoPieceIsCutWhenPupsHaveNoCode)
{
    // Without a name the role of the pups has no code that a piece could be stored with.
    m_model.GetCodeMapping()->SetCodelistName(CMI_PUP, StringC());
    m_model.m_refItemTP = StoreItem("7", 1000.0, "J7", "JOINT", {12.0, L"H9"});
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    ActRefused(R"([["Key", 8]])");
}

/// An id that a weld has already is told, and doesn't make a weld of the piece.
TEST_F(ItemTestC, APieceStaysAPupWhateverItsIdIs)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J7", L"J8"});
    m_model.m_refItemTP = StoreItem("7", 1000.0, "J7", "JOINT", {12.0, L"H9"});
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    Act(R"([["Focus", 1], ["Key", 8], ["Enter", 1, "2.5"], ["Focus", 102]])");
    ActRefused(R"([["Key", 1]])");
    Act(R"([["Enter", 102, "W1"]])");
    // The id belongs to a weld, so the piece isn't stored. The screen stays, and the code must not
    // change to that of the weld.
    EXPECT_EQ(Store({OK}), std::vector<unsigned>{8530});
    Act(R"([["Enter", 102, "P1"], ["Key", 0]])");
    ASSERT_EQ(GetValue("P1", "Length"), StringC("2.5"));
    // Finds the piece under its new id, still with the code that the model maps to pups.
    EXPECT_EQ(FindKnownItem(m_model, "P1")->m_strCode, m_model.GetRoleName(CMI_PUP));
    EXPECT_TRUE(ActAndAnswer(R"([["Escape"]])", {}).empty()) << "the joint was stored with its piece";
}

TEST_F(ItemTestC, TheNextWeldGoesOnFromTheLast)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J0", L"J1"});
    StoreItem("2", 1012.0, "W2", "WELD", {L"Main line", L"J1", L"J2"});
    m_pWelds = std::make_unique<WeldListIteratorC>(m_model);
    m_model.m_refItemTP = StorePoint("3");
    Run(new ItemControllerC(&m_model));
    Act(R"([["Choose", 104, "WELD"]])");
    EXPECT_EQ(GetText(1), "Main line");
    // The joint ahead of the last weld is the joint behind the new one. What comes next isn't
    // known, so field 3 stays empty.
    EXPECT_EQ(GetText(2), "J2");
    EXPECT_EQ(GetText(3), "");
}

/// W2 was measured. Its joint was cut, and the rest got its id; then a bend was measured, and the total station set up.
TEST_F(ItemTestC, IdsAndCodesGoOnFromTheLastItemThatWasMeasured)
{
    // Sets by which application a point was measured, as the ids go on from items of the pipeline.
    const auto belongTo = [](const ODM::DbTechnicalPointRefC& point, int application) {
        point->SetApplication(*ODM::DbApplicationC::Create(GetJob(), "Run", 2, application));
    };
    m_model.m_eItemIdIncrement = TLY::II_Up;
    belongTo(StoreItem("0", 988.0, "E1", "LOOSE END"), APP_ID);
    const auto weld = StoreItem("1", 1000.0, "W2", "WELD", {L"Main line", L"J101", L"J102"});
    belongTo(weld, APP_ID);
    // Several younger items follow W2, and none may count: the pup is a piece at the weld's place,
    // the bend and its point carry the id of a joint, and T1 belongs to a free station. So W3 is
    // offered, with the code of W2.
    const auto pup = TLY::CreateBatchPoint(weld, "1_1");
    TLY::InventoryModelC::SetItemId(*pup, "J102_1");
    ABL::StorePointCode(pup, "PUP", {});
    belongTo(StoreBendPoint("2", "J103"), APP_ID);
    const auto bend = StoreItem("3", 1010.0, "J103", "FIELD BEND");
    AddRecord(bend).SetBendItemID("J103");
    belongTo(bend, APP_ID);
    belongTo(StoreItem("T1", 1020.0, "", "GROUND"), ODM::DbApplicationC::AT_FreeStation);
    m_model.m_refItemTP = StorePoint("4");
    Run(new ItemControllerC(&m_model));
    EXPECT_EQ(GetText(102), "W3");
    EXPECT_EQ(GetText(104), "WELD");
}

TEST_F(ItemTestC, AWeldLikeTheLastHasItsOwnJointsAndDepth)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"J2", 1.6});
    const auto point = m_model.m_refItemTP = StorePoint("2");
    AddRecord(point).SetCover(100.0, 1.4, {});
    Run(new ItemControllerC(&m_model));
    // Key 3 takes over the values of the last weld, but the location alone may come from there. J2
    // was typed before and stays, the joint ahead stays empty, and the depth is the 1.4 of this
    // point's record, not the 1.6 of W1.
    Act(R"([["Choose", 104, "WELD"], ["Enter", 2, "J2"], ["Key", 3]])");
    EXPECT_EQ(GetText(1), "Main line");
    EXPECT_EQ(GetText(2), "J2");
    EXPECT_EQ(GetText(3), "");
    EXPECT_EQ(GetText(4), "1.400");
}

TEST_F(ItemTestC, APointLikeTheLastBelongsToTheBendThatIsMeasured)
{
    StoreBendPoint("1", "B1");
    // The bend in progress is B2, while the last stored point belongs to B1. The running bend has
    // to win over the copied value.
    m_model.m_bend.emplace().m_strItemId = "B2";
    m_model.m_refItemTP = StorePoint("2");
    Run(new ItemControllerC(&m_model));
    Act(R"([["Key", 3]])");
    EXPECT_EQ(GetText(1), "B2");
}

/// The points of a bend keep to it when it gets another id.
TEST_F(ItemTestC, BendPointsFollowTheIdOfTheirBend)
{
    StoreBendPoint("1", "B1");
    StoreBendPoint("2", "B1");
    const auto bend = m_model.m_refItemTP = StoreItem("3", 1000.0, "B1", "FIELD BEND");
    AddRecord(bend).SetBendItemID("B1");
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    Act(R"([["Enter", 102, "B9"]])");
    Store({});
    // Nothing may be left under the old id; a point that stayed behind would be missing when the
    // length of the bend is measured.
    EXPECT_TRUE(FindBendPoints(m_model, "B1").empty());
    const auto points = FindBendPoints(m_model, "B9");
    ASSERT_EQ(points.size(), 2U);
    // The attribute and the record have to change together, for the points as well as for the bend
    // itself, whose record is checked below.
    EXPECT_EQ(ReadItemOfPoint(points[0]).GetValue("Bend id"), StringC("B9"));
    EXPECT_EQ(FindPointRecord(bend)->GetBendItemID(), StringC("B9"));
}

/// They may also have meant another joint, which isn't measured yet.
TEST_F(ItemTestC, WeldsFollowTheIdOfTheirJointWhenTheUserSaysSo)
{
    // W1 names the joint in small letters, W2 in capitals, and a loose end names it, too. All
    // three have to follow together.
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J1", L"j2"});
    StoreItem("2", 1010.0, "W2", "WELD", {L"Main line", L"J2", L"J3"});
    StoreItem("3", 1020.0, "E1", "LOOSE END", {L"Main line", L"J2"});
    StoreItem("4", 1000.0, "J2", "JOINT");
    // The cases build on each other, as the joint keeps the id of the last one. J3 is named by W2
    // already, so taking it and returning to J2 asks nothing. NO leaves the welds at J2 while the
    // joint is J9, which no weld names, so the way back asks nothing, either.
    const struct {
        const char* m_szName;
        const char* m_szNewId;
        std::vector<int> m_answers;
        const char* m_szInWelds;
    } cases[] = {
        {"that of the next joint", "J3", {}, "J2"},
        {"back", "J2", {}, "J2"},
        {"no", "J9", {NO}, "J2"},
        {"named by no weld", "J2", {}, "J2"},
        {"yes", "J8", {YES}, "J8"},
        {"other letters are the same joint", "j8", {}, "J8"},
    };
    m_model.SetPipelineMainTask(PMT_Items);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Read anew for each case, since the stored item has changed.
        m_model.m_refItemTP = ODM::DbAbstractPointC::Find(GetJob(), "4")->GetTechnicalPoints().Query().Get();
        Run(new ItemControllerC(&m_model));
        Act(R"([["Enter", 102, ")" + std::string(c.m_szNewId) + R"("]])");
        EXPECT_EQ(Store(c.m_answers), std::vector<unsigned>(c.m_answers.size(), 8550));
        // Compared without regard to letters, as W1 keeps its j2 until the welds follow.
        EXPECT_EQ(TLY::FoldItemId(GetValue("W1", "Joint ahead")), TLY::FoldItemId(c.m_szInWelds));
        EXPECT_EQ(GetValue("W2", "Joint behind"), StringC(c.m_szInWelds));
        EXPECT_EQ(GetValue("W2", "Joint ahead"), StringC("J3"));
        EXPECT_EQ(GetValue("E1", "Joint"), StringC(c.m_szInWelds));
    }
}

/// The piece stores the joint, too, and whoever then leaves its screen isn't asked any more.
TEST_F(ItemTestC, WeldsFollowAJointThatIsCutUnderItsNewId)
{
    StoreItem("1", 1000.0, "W1", "WELD", {L"Main line", L"J6", L"J7"});
    m_model.m_refItemTP = StoreItem("7", 1000.0, "J7", "JOINT", {12.0, L"H9"});
    m_model.SetPipelineMainTask(PMT_Items);
    Run(new ItemControllerC(&m_model));
    // The question comes with the cut and not first when the joint is stored, because cutting
    // stores the joint under its new id.
    EXPECT_EQ(ActAndAnswer(R"([["Enter", 102, "J8"], ["Focus", 1], ["Key", 8]])", {YES}), std::vector<unsigned>{8550});
    Act(R"([["Enter", 1, "2.5"], ["Key", 0]])");
    // 12.0 - 2.5 = 9.5, under the new id.
    EXPECT_EQ(GetValue("J8", "Length"), StringC("9.5"));
    EXPECT_EQ(GetValue("W1", "Joint ahead"), StringC("J8"));
}

/// Whoever bends a joint that has a point already.
TEST_F(ItemTestC, OnlyABendOfOnePointStandsWhereItsJointDid)
{
    StoreItem("7", 1000.0, "J7", "JOINT", {12.05, L"H9"});
    m_model.m_bend = BendSurveyT{.m_strItemId = "J7", .m_points = {}};
    for (const bool isSeveral : {false, true}) {
        m_model.m_bend->m_bSeveralPoints = isSeveral;
        GUI::ScreenC::Instance()->AnswerNext(isSeveral ? OK : YES);
        // Point 7 belongs to the joint J7 and the bend is J7 as well. With one point the bend may
        // take the place of the joint, if the user agrees; with several the id stays taken.
        EXPECT_EQ(m_model.CheckDuplicatePointID("7"), !isSeveral);
    }
    m_model.m_bend.reset();
}

/// New points replace those of a bend that is measured again. One that a power cut left unfinished goes on with its
/// points or begins anew, as the user says.
TEST_F(ItemTestC, PointsOfAnUnfinishedBendStayWhenItGoesOn)
{
    // B1 and B2 have points but no item, so they are unfinished: YES to 8548 keeps the two points,
    // NO drops them. B3 has its item and gives 8540 instead, and after YES its old points go.
    const struct {
        const char* m_szBend;
        std::vector<int> m_answers;
        std::vector<unsigned> m_questions;
        std::size_t m_uOldPoints;
    } cases[] = {{"B1", {YES, NO}, {8548, 8541}, 2}, {"B2", {NO, NO}, {8548, 8541}, 0}, {"B3", {YES}, {8540}, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szBend);
        const StringC bendId = c.m_szBend;
        StoreBendPoint(bendId + L"-1", bendId);
        // This point has several measurements now and still has to count once, hence 2 old points
        // for B1.
        MeasureAgain(StoreBendPoint(bendId + L"-2", bendId));  // as a check
        if (c.m_questions.size() == 1) {
            StoreItem(bendId + L"-3", 1000.0, bendId, "FIELD BEND");
        }
        Run(new BendItemIdControllerC(&m_model, nullptr));
        // The id is typed as b1, b2 or b3, and the points of the bend in capitals have to be
        // found.
        Act(R"([["Enter", 1, "b)" + std::string(c.m_szBend + 1) + R"("]])");
        EXPECT_EQ(Store(c.m_answers), c.m_questions);
        ASSERT_TRUE(m_model.m_bend);
        EXPECT_EQ(m_model.m_bend->m_points.size(), c.m_uOldPoints);
        // The last point of the new measurement becomes the bend item itself, so it isn't counted
        // among the bend points below.
        m_model.m_refItemTP = StorePoint(bendId + L"-4");
        m_model.m_bend->m_points.push_back(m_model.m_refItemTP);
        m_model.m_bend->m_bItemOpen = true;
        Run(new ItemControllerC(&m_model));
        EXPECT_TRUE(Store({}).empty());
        EXPECT_EQ(FindBendPoints(m_model, bendId).size(), c.m_uOldPoints);
        // Old points are deleted from the job, not just taken from the list, when the bend begins
        // anew.
        EXPECT_EQ(ODM::DbTechnicalPointC::Find(GetJob(), bendId + L"-2").IsNull(), c.m_uOldPoints == 0);
        EXPECT_TRUE(ODM::DbTechnicalPointC::Find(GetJob(), bendId + L"-3").IsNull()) << "where the old one ended";
        m_model.m_bend.reset();
    }
}

/// A steel pole has a height, and high ones are painted: the office has kept both from the time before the wooden pole.
TEST_F(ItemTestC, DetailsLeaveOutWhatDoesNotApply)
{
    std::ofstream(m_folder.GetPath() / "Internal/Data/Inventory/Lamps.tly")
        << "--TLY,1.0\n--LAMP,Pole,Height,Paint\nL1,Wood,8 m,Good\nL2,Steel,8 m,Good\n";
    m_model.m_strLastInventoryDataFile = L"Lamps";
    ASSERT_TRUE(m_model.ValidateInventoryDataFile());
    TLY::CodeC lamp(L"LAMP");
    const auto add = [&lamp](const StringC& name, const StringC& parent, const StringC& value) {
        TLY::AttributeC attribute(name, TLY::AVT_Text);
        TLY::AttributeParentConditionC condition;
        condition.SetParentAttributeName(parent);
        condition.AddValue(value);
        attribute.AddAttributeParentCondition(condition);
        lamp.AddAttribute(attribute);
    };
    add("Height", "Pole", "Steel");
    // Paint depends on Height, which itself depends on Pole. L1 has 8 m in the file, but its pole
    // is wood, so Height doesn't apply, and Paint has to go with it although its own condition is
    // met.
    add("Paint", "Height", "8 m");
    m_model.GetCodelist()->AddCode(lamp);
    const struct {
        const char* m_szItem;
        std::vector<std::string> m_lines;
    } cases[] = {{"L1", {"L1", "LAMP", "Wood"}}, {"L2", {"L2", "LAMP", "Steel", "8 m", "Good"}}};
    // The screen shows the id, the code and then the values that apply.
    for (const auto& c : cases) {
        Run(new ItemDetailsControllerC(&m_model, c.m_szItem, "Details"));
        const auto screen = GetScreen();
        std::vector<std::string> lines;
        for (const auto& line : screen["ctrls"]) {
            lines.push_back(line["text"]);
        }
        EXPECT_EQ(lines, c.m_lines);
        End();
    }
}

TEST(PupId, HasTheEndingOfItsJoint)
{
    // An id that has an ending already keeps it, even if the other kind of suffix is asked for.
    const struct {
        const char* m_szId;
        int m_iSuffix;
        const char* m_szPup;
    } cases[] = {{"J100", PIS_Number, "J100_1"}, {"J100", PIS_Letter, "J100_A"}, {"J100_1", PIS_Letter, "J100_1"}};
    for (const auto& c : cases) {
        EXPECT_EQ(AppendPupSuffix(c.m_szId, c.m_iSuffix), StringC(c.m_szPup));
    }
    // The limit is 16 characters. Of 17 the one before the ending is dropped, so that _1 survives.
    EXPECT_EQ(TruncateToPointIdSize("123456789012345_1"), StringC("12345678901234_1"));
    // Here the result is simply the first 16 characters, and the ending is lost.
    EXPECT_EQ(TruncateToPointIdSize("12_456789012345678_1"), StringC("12_4567890123456"));
    EXPECT_EQ(TruncateToPointIdSize("short_1"), StringC("short_1"));
}

}  // namespace
}  // namespace DCW
