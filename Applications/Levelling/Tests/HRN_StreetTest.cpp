/*
 * Plays a surveyor who levels along a street and checks what the application shows, asks and
 * stores. Act sends a JSON list of inputs to the open page, m_world says where instrument and
 * prisms stand, and answers are queued with AnswerNext before the input that raises the question.
 * A station runs from MeasureBacksight over MeasureForesight to Store, after which its foresight
 * is the next backsight. End and GoOnWithLine play a restart, CPI::BorrowedC::GiveBackAll the
 * start after a power cut. Results are read from controls, from messages and from the job.
 */
#include "ABL_PointCode.h"
#include "ABL_PointListIterator.h"
#include "API_HostTexts.h"
#include "CPI_Borrowed.h"
#include "GMP_Undefined.h"
#include "HRN_Application.h"
#include "HRN_LineList.h"
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformationSet.h"
#include "OS_Clock.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"

#include <sqlite3.h>
#include <filesystem>

namespace {

/// A street in which the surveyor goes east: BM1, TP1, TP2 and TP3 every 60 m, the instrument always in the middle
/// between two, so that curvature and refraction cancel out.
class StreetTest : public TST::ScreenTestC {
protected:
    // Numbers of the controls on the page that measures. The JSON lists write them out, so that
    // ["Enter", 8, ...] types LN_FsId; on other pages the same numbers belong to other controls,
    // as 1 and 2 to the id and height of the first backsight.
    enum LineT {
        LN_BsId = 1,
        LN_BsElevation = 2,
        LN_BsRod = 3,
        LN_BsFace1 = 4,
        LN_BsFace2 = 5,
        LN_Instrument = 7,
        LN_FsId = 8,
        LN_FsRod = 9,
        LN_FsElevation = 13
    };
    // What AnswerNext hands to a question. Answers queue up, so a test that raises two questions
    // has to give both in the order in which they come.
    enum AnswerT { Yes = 4, No = 8 };

    StreetTest()
    {
        // The prisms stand a rod length above the ground, so a sight with 1.5 typed as rod height
        // gives the ground: 100, 101, 100.25 and 103 m for BM1 to TP3.
        constexpr double rod = 1.5;
        // With these times a distance is there as soon as the key is pressed. Tests that look at a
        // running measurement set others.
        m_world.SetTimes(0, 0, 0);
        m_world.PlacePrism("BM1", 1000, 2000, 100.0 + rod);
        m_world.PlacePrism("TP1", 1060, 2000, 101.0 + rod);
        m_world.PlacePrism("TP2", 1120, 2000, 100.25 + rod);
        m_world.PlacePrism("TP3", 1180, 2000, 103.0 + rod);
        m_world.PlacePrism("Kerb", 1060, 2010, 99.5 + rod);
    }

    static void StartApplication() { Start(new HRN::HeightrunApplicationC, 16007); }

    /// A new line in a job without lines, from BM1 at 100 m on.
    static void StartLine(const std::string& settings = "")
    {
        StartApplication();
        Act(R"([["Enter", 1, "L1"], ["Key", 0]])");
        // The settings go in front of the key that leaves their page, so a text that isn't empty
        // has to end with a comma.
        Act("[" + settings + R"(["Key", 0]])");
        Act(R"([["Enter", 1, "BM1"], ["Enter", 2, "100"], ["Key", 0]])");
    }

    /// The only line of the job, after a restart.
    static void GoOnWithLine()
    {
        // A question about sights that were left open comes up on this way, so its answer has to
        // be queued before the call.
        StartApplication();
        Act(R"([["Key", 0], ["Key", 0]])");
    }

    /// The telescope turns between the faces.
    void Measure(const char* prism, int faces = 2)
    {
        // With no faces this aims and measures nothing.
        m_world.AimAt(prism);
        for (int face = 0; face < faces; ++face) {
            Act(R"([["Key", 1]])");
        }
    }

    void MeasureBacksight(double easting, const char* prism)
    {
        m_world.PlaceStation(easting, 2000, 100.7, 0.0);
        Act(R"([["Enter", 3, "1.5"], ["Focus", 8]])");  // Enter moves the cursor on, and the backsight is still next
        Measure(prism);
    }

    void MeasureForesight(const char* prism)
    {
        // The name is both the id that is typed and the prism that is aimed at; a test that needs
        // them to differ types the id itself.
        Act(std::string(R"([["Enter", 8, ")") + prism + R"("], ["Enter", 9, "1.5"]])");
        Measure(prism);
    }

    /// An intermediate sight, after which no other one follows.
    void StoreKerb()
    {
        Act(R"([["Key", 4], ["Enter", 8, "Kerb"], ["Enter", 9, "1.5"]])");
        Measure("Kerb");
        Store({No});
    }

    static void Store(std::initializer_list<int> answers = {Yes})
    {
        // Queued first, since the questions come while the key is handled. A single Yes stores a
        // complete station; after an intermediate sight the question is whether another one
        // follows.
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Act(R"([["Key", 0]])");
    }

    void MeasureStation(double easting, const char* backsight, const char* foresight)
    {
        // An easting halfway between both points, as 1030 between 1000 and 1060, gives two sights
        // of 30 m and keeps the distance balance at zero.
        MeasureBacksight(easting, backsight);
        MeasureForesight(foresight);
        Store();
    }

    // A control without a value counts as 0.0.
    static double GetValue(int line) { return GetCtrl(line).value("value", 0.0); }

    static HRN::LineRowDataC GetLine()
    {
        // The selected row is the line in use. It is taken without a look whether there is one, so
        // the job must have a line.
        const HRN::LineListIteratorC lines(GetJob());
        return *lines.GetSelectedRow();
    }

    static double GetTotalHeight()
    {
        HRN::ACS::DbApplSettingsAccessorC line;
        line.Attach(*GetLine().m_refLine);
        return line.GetTotalHeight().value_or(0.0);
    }

    /// Roles and points of the line's sights, oldest first.
    static std::string GetSights()
    {
        std::string sights;
        for (auto sight = GetLine().m_refLine->GetPointResults().Query(); !sight.IsAtEnd(); sight.Next()) {
            // The role counts with its first letter alone: a station from BM1 to TP1 with one
            // sight between reads B:BM1 I:Kerb F:TP1.
            sights += std::string(sights.empty() ? "" : " ") + sight.Get()->GetRoleName()[0] + ":" +
                      sight.Get()->GetTechnicalPoint()->GetName().ToUtf8();
        }
        return sights;
    }
};

TEST_F(StreetTest, EscapeDropsWhatOtherPagesHaveTaken)
{
    StartApplication();
    Act(R"([["Enter", 1, "L1"], ["Key", 0]])");
    const bool before = GetCtrl(3)["value"];
    // The change is made on one tab and given up from another. The page is then opened anew, since
    // the old controls would not tell what was kept.
    Act(R"([["Toggle", 3], ["Tab", 1], ["Escape"], ["Key", 6], ["Tab", 0]])");
    EXPECT_EQ(GetCtrl(3)["value"], before);
}

TEST_F(StreetTest, BlanksBehindAnIdMakeNoOtherPoint)
{
    StartApplication();
    // The single blank must count as an empty id, so the page stays and its height control is
    // still there.
    Act(R"([["Enter", 1, "L1"], ["Key", 0], ["Key", 0], ["Enter", 1, " "], ["Enter", 2, "100"]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_NE(GetCtrl(2), nullptr) << "a blank is no id";
    Act(R"([["Enter", 1, "BM1 "], ["Key", 0]])");
    EXPECT_EQ(GetText(LN_BsId), "BM1");
    MeasureBacksight(1030, "BM1");
    Act(R"([["Enter", 8, "TP1 "], ["Enter", 9, "1.5"]])");
    Measure("TP1");
    Store();
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"TP1").IsNull());
    EXPECT_EQ(GetText(LN_BsId), "TP1");
}

TEST_F(StreetTest, OtherLettersMakeNoOtherPoint)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    // An id that the job has in other letters takes the letters of the job; tp9 isn't there and
    // stays as typed.
    for (const auto& [typed, there] : {std::pair("tp1", "TP1"), {"bm1", "BM1"}, {"tp9", "tp9"}}) {
        Act(std::string(R"([["Enter", 8, ")") + typed + R"("]])");
        EXPECT_EQ(GetText(8), there);
    }
    End();
    StartApplication();
    Act(R"([["Toggle", 1], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0], ["Key", 0]])");
    // STN1 is in the job, too, but as a place of the instrument: it lends no height to the start
    // of a line.
    Act(R"([["Enter", 1, "STN1"]])");
    EXPECT_EQ(GetText(2), "");
    Act(R"([["Enter", 1, "tp2"]])");
    EXPECT_EQ(GetText(2), "100.250");  // as the first line has left it
    Act(R"([["Enter", 2, "99"], ["Key", 0]])");
    EXPECT_EQ(GetText(LN_BsId), "TP2");
}

TEST_F(StreetTest, AStationThatWasTakenBackLendsNoHeight)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    // Key 11 opens the page that ends the line, and the second choice there takes the last station
    // back. TP2 was measured from that station alone, so its height goes with it; TP1 keeps the
    // 101 m of the first station.
    Act(R"([["Key", 11], ["Toggle", 2], ["Key", 0]])");
    HRN::ModelC model;
    model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    EXPECT_TRUE(model.FindStart(L"TP2").IsNull());
    ASSERT_FALSE(model.FindStart(L"TP1").IsNull());
    EXPECT_NEAR(model.FindStart(L"TP1")->GetPosition().GetHeight(), 101.0, 0.001);
}

TEST_F(StreetTest, ListsOfPointsHaveTheStartOfALineOnce)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    const auto list = [] {
        std::string ids;
        ABL::PointListIteratorC points(GetJob());
        for (bool more = !points.IsEmpty(); more; more = points.Advance()) {
            ids += StringC(points.GetElementStr()).ToUtf8() + " ";
        }
        return ids;
    };
    EXPECT_EQ(list(), "BM1 TP1 TP2 ");
    // The line keeps its start as a control point besides the points of its sights. With it
    // hidden, the sighted BM1 still puts the id into the list.
    const auto start = ODM::DbTechnicalPointC::Find(GetJob(), L"BM1", SDI::PositionC::CCF_Control);
    start->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    EXPECT_EQ(list(), "BM1 TP1 TP2 ");

    End();
    StartApplication();
    // Among the points offered as a start for L2, BM1 is left out now that its control point is
    // hidden.
    Act(R"([["Toggle", "#0"], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0], ["Key", 0], ["Key", 3]])");
    const auto rows = GetCtrl("#0")["rows"];
    std::string offered;
    for (const auto& row : rows) {
        offered += row["cells"][0].get<std::string>() + " ";
    }
    EXPECT_EQ(offered, "TP1 TP2 ") << "for the next line";
}

TEST_F(StreetTest, TheKeyThatMeasuresStopsWhileTheInstrumentDoes)
{
    StartLine();
    // The distance has to take a while, or the key would have nothing to stop.
    m_world.SetTimes(2.0, 0, 0);
    m_world.PlaceStation(1030, 2000, 100.7, 0.0);
    m_world.AimAt("BM1");
    Act(R"([["Enter", 3, "1.5"], ["Key", 1]])");
    EXPECT_EQ(GetKeyLabel(GUI::F2), "Stop");
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetKeyLabel(GUI::F2), "Measure");
}

TEST_F(StreetTest, BackFromTheListOfLinesLeavesTheLine)
{
    StartLine();
    End();
    StartApplication();
    Act(R"([["Key", 0], ["Open", 1]])");
    Act(R"([["Key", 1], ["Enter", 1, "A0"], ["Key", 0]])");  // a new line, and back
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(1), "L1");
}

TEST_F(StreetTest, ALookAtTheSettingsLeavesTheChoice)
{
    StartLine();
    End();
    StartApplication();
    Act(R"([["Toggle", "#0"], ["Key", 6], ["Escape"]])");
    EXPECT_EQ(GetCtrl("#0")["selected"], true) << "a new line";
}

TEST_F(StreetTest, TheIdsOfALineGoOnAfterARestart)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    End();
    // As another application leaves the running ids.
    ODM::DbAbstractPointC::Create(GetJob(), L"40");
    GoOnWithLine();
    // The id counts on from TP2, the line's last foresight, and not from the 40 that was created
    // since.
    EXPECT_EQ(GetText(LN_FsId), "TP3");
    MeasureBacksight(1090, "TP2");
    StoreKerb();
    End();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    EXPECT_EQ(GetText(LN_FsId), "TP3") << "also from a station without a foresight";

    // Who takes back several stations finds the cursor at the next one.
    End();
    StartApplication();
    Act(R"([["Key", 0], ["Key", 4]])");
    for (const char* station : {"STN3", "STN2", "STN1"}) {
        Act(std::string(R"([["Choose", "#0", ")") + station + R"("]])");
        GUI::ScreenC::Instance()->AnswerNext(Yes);
        Act(R"([["Key", 3]])");
        // The stations go from the newest back. After STN2 the cursor has to be at row 1, so that
        // the next station can be taken back without a search for it.
        if (station == std::string("STN2")) {
            EXPECT_EQ(GetScreen()["ctrls"][0]["selected"], 1);
        }
    }
}

TEST_F(StreetTest, GivesTheStationBackWithTheCableOut)
{
    m_world.PlaceStation(500, 600, 100, 1.6);
    m_world.SetUpStation("S1");
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    // The setup is given back while the instrument can't be reached. Once it is connected again,
    // S1 has to be in force and not STN1 of the line.
    m_world.Connect(SIM::SE_Opt, false);
    GUI::ScreenC::Instance()->AnswerNext(Yes);  // it still stands there
    End();
    m_world.Connect(SIM::SE_Opt, true);
    TPI::InstrumentSetupC inForce;
    EXPECT_TRUE(inForce.Get());
    EXPECT_EQ(inForce.GetStationId(), L"S1");
}

TEST_F(StreetTest, CarriesTheHeightFromEndToEnd)
{
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get() && config.SetReflector(L"none") && config.Activate()) << "as a facade was measured before";
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    EXPECT_EQ(GetText(LN_BsId), "TP1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);
    EXPECT_NEAR(GetValue(LN_BsRod), 1.5, 1e-6) << "the rod still stands there";
    MeasureStation(1090, "TP1", "TP2");

    End();
    GoOnWithLine();
    EXPECT_EQ(GetText(LN_BsId), "TP2");
    EXPECT_NEAR(GetValue(LN_BsElevation), 100.25, 1e-4);
    // The ground steps by +1, -0.75 and +2.75 m, 3.0 m in total; three stations with 2 · 30 m give
    // 180 m, and equal sights a balance of 0.
    MeasureStation(1150, "TP2", "TP3");
    EXPECT_NEAR(GetValue(LN_BsElevation), 103.0, 1e-4);

    Act(R"([["Key", 11], ["Key", 0]])");
    EXPECT_EQ(GetKeyLabel(GUI::F1), "") << "an ended line isn't measured further";
    const HRN::LineRowDataC line = GetLine();
    EXPECT_TRUE(line.m_bEnded);
    EXPECT_NEAR(line.m_dTotalDistance, 180.0, 1e-2);
    EXPECT_NEAR(line.m_dDistanceBalance, 0.0, 1e-2);
    EXPECT_NEAR(GetTotalHeight(), 3.0, 1e-4);
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1 B:TP1 F:TP2 B:TP2 F:TP3");
    // A line knows no easting or northing, so its points must have a height without coordinates.
    ODM::DbTechnicalPointC::ForEach(GetJob(), [](unsigned, const StringC& id, const SDI::PositionC& position) {
        EXPECT_TRUE(position.GetCoordinates().IsEmpty()) << id << " would stretch every map of the job";
    });
}

TEST_F(StreetTest, TheLineInUseIsOfferedAfterAPowerCut)
{
    StartLine();
    End();
    StartApplication();
    // L2 gets neither a start nor a sight. That it was opened last is enough to offer it first.
    Act(R"([["Toggle", 1], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0]])");
    StartApplication();  // the first one never learns of its end
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(), "L2");
}

TEST_F(StreetTest, TheFirstBacksightIsTypedOnce)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    // Neither a sight nor a station is stored by then, so the start has to be kept from the moment
    // it is accepted.
    End();  // before anything is stored
    GoOnWithLine();
    EXPECT_EQ(GetText(1), "BM1");
    EXPECT_EQ(GetText(2), "100.000");
}

TEST_F(StreetTest, APointOfAPlanBeginsWithTheHeightThatWasFoundThere)
{
    MakeJob("Plans");
    ASSERT_TRUE(Activate("Plans", ABL::AppSystemInfoC::JM_DataJob));
    ODM::DbDatabaseC* const plans = GetJob(ABL::AppSystemInfoC::JM_DataJob);
    // K2 gets a measured twin with the full position of K3, Q1 one with a height alone that is
    // marked as levelled. The control points of both lose their heights below, so that what the
    // page shows can come from the twin alone.
    const SDI::PositionC measured = StorePoint("K3", plans)->GetPosition();
    SDI::PositionC level;
    level.SetCoordinateClass(SDI::PositionC::CC_Measured);
    level.SetHeight(411.5);
    for (const auto& [id, found] : {std::pair("K2", measured), std::pair("Q1", level)}) {
        const auto point = StorePoint(id, plans, SDI::PositionC::CC_Control);
        const auto there = ODM::DbTechnicalPointC::Create(plans, point->GetAbstractPoint(), found);
        there->SetStatus(id == std::string("Q1") ? ODM::DbTechnicalPointC::TS_Levelled : 0, 0);
        SDI::PositionC plan = point->GetPosition();
        plan.SetHeight(GMP::UNDEFINED);
        point->SetPosition(plan);
    }
    StartApplication();
    Act(R"([["Enter", 1, "L1"], ["Key", 0], ["Key", 0]])");
    for (const auto& [id, height] : {std::pair("K2", "412.000"), std::pair("Q1", "411.500")}) {
        Act(R"([["Enter", 1, ")" + std::string(id) + R"("]])");
        EXPECT_EQ(GetText(2), height) << "typed";
        // New clears the id and height that were typed before, so the list has to bring both.
        Act(R"([["Enter", 1, "New"], ["Key", 3], ["Choose", "#0", ")" + std::string(id) + R"("], ["Key", 0]])");
        EXPECT_EQ(GetText(1), id);
        EXPECT_EQ(GetText(2), height) << "chosen";
    }
}

TEST_F(StreetTest, LinesGoIntoTheJobThatWasChosen)
{
    MakeJob("Other");
    // Needed while the application starts, and taken back at once, as this switch is shared with
    // the tests that follow.
    ABL::JobSpaceCheckC::SetAlwaysAsk(true);
    StartApplication();
    ABL::JobSpaceCheckC::SetAlwaysAsk(false);
    Act(R"([["Choose", 0, "Other"], ["Key", 0], ["Enter", 1, "L1"], ["Key", 0]])");
    EXPECT_EQ(GetJob()->GetJobName(), L"Other");
    EXPECT_EQ(GetLine().m_strLineId, L"L1");
}

TEST_F(StreetTest, WarnsWhereTheFacesDisagree)
{
    m_world.SetAxisErrors(0, 0.0001, 0);  // 3 mm up and 3 mm down at 30 m
    StartLine();
    MeasureBacksight(1030, "BM1");
    MeasureForesight("TP1");
    // Two passes, each of which flips the check of the faces in the settings: at first it is on
    // and marks the 6 mm between them as too much, then it is off and marks nothing. Afterwards it
    // is on again, which the store below needs.
    for (const bool isChecked : {true, false}) {
        EXPECT_EQ(GetCtrl(LN_BsFace2).contains("beyond"), isChecked);
        Act(R"([["Key", 6], ["Tab", 1], ["Toggle", 1], ["Key", 0]])");
    }
    TakeMessages();
    // The first answer is to storing, the second to the warning about the faces. No keeps
    // everything as measured: the errors of +3 and -3 mm cancel out, so the foresight's mean still
    // gives 101 m.
    Store({Yes, No});
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8203, 8215}));
    EXPECT_EQ(GetSights(), "");
    EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4) << "the sights are still there, and their means are good";
    EXPECT_EQ(GetTitle(), "Levelling: backsight") << "which is the one to measure again";

    m_world.SetAxisErrors(0, 0, 0);
    // A new first face throws away the pair that was there. The kept sights have to follow at
    // once, hence the count of one.
    Measure("BM1", 1);
    HRN::ACS::DbApplSettingsAccessorC line;
    line.Attach(*GetLine().m_refLine);
    EXPECT_EQ(nlohmann::json::parse(line.GetOpenSights().ToUtf8())["backsight"]["faces"].size(), 1U)
        << "after a power cut the old face would count with the new one";
    Act(R"([["Key", 1]])");
    EXPECT_NEAR(GetValue(LN_BsFace1), GetValue(LN_BsFace2), 1e-5) << "the telescope turns as it did the first time";
    EXPECT_FALSE(GetCtrl(LN_BsFace2).contains("beyond"));

    // The warning comes once more because TP1 still has the faces measured with the error; this
    // time it is overruled.
    Store({Yes, Yes});
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8203, 8215}));
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");
}

TEST_F(StreetTest, BackForeForeBack)
{
    // The first setting turns on the order in which the foresight's two faces come between those
    // of the backsight. The helper below passes the face to AimAt, so that each step says in which
    // one the telescope is.
    StartLine(R"(["Toggle", 1], )");
    m_world.PlaceStation(1030, 2000, 100.7, 0.0);
    Act(R"([["Enter", 3, "1.5"], ["Enter", 8, "TP1"]])");
    const auto measure = [this](const char* prism, int face) {
        m_world.AimAt(prism, face);
        Act(R"([["Key", 1]])");
    };
    for (const char* pass : {"the first time", "again"}) {
        SCOPED_TRACE(pass);
        // The second pass starts over from the backsight and must replace its faces and those of
        // the foresight without mixing old with new.
        Act(R"([["Focus", 3]])");
        measure("BM1", 1);
        Act(R"([["Focus", 9], ["Enter", 9, "1.5"]])");
        measure("TP1", 1);
        measure("TP1", 2);
        EXPECT_EQ(GetTitle(), "Levelling: backsight") << "which lacks a face";
        measure("BM1", 2);
        EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4);
    }
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");

    m_world.PlaceStation(1090, 2000, 100.7, 0.0);
    measure("TP1", 1);
    Act(R"([["Focus", 8], ["Enter", 8, "TP2"], ["Focus", 9]])");
    // Here the cursor is at the foresight, but the telescope is in face two and the backsight has
    // one face so far: the distance completes the backsight.
    measure("TP1", 2);
    EXPECT_EQ(GetTitle(), "Levelling: foresight") << "both faces are the backsight's, whatever was typed in between";
    EXPECT_NE(GetText(LN_BsFace2), "");
}

TEST_F(StreetTest, TheForesightIsMeasuredFirstByWhoTapsIt)
{
    StartLine();
    m_world.PlaceStation(1030, 2000, 100.7, 0.0);
    // A tap on a height that is already typed asks for that sight next; typing, correcting or a
    // cursor moved by Enter doesn't. Hence the title changes at the last tap alone.
    Act(R"([["Enter", 3, "1.5"], ["Enter", 8, "TP1"], ["Tap", 9], ["Enter", 9, "1.4"]])");
    EXPECT_EQ(GetTitle(), "Levelling: backsight") << "it was only filled in";
    Act(R"([["Tap", 9], ["Enter", 9, "1.5"]])");
    EXPECT_EQ(GetTitle(), "Levelling: backsight") << "or corrected";
    Act(R"([["Focus", 9]])");
    EXPECT_EQ(GetTitle(), "Levelling: backsight") << "Enter has moved the cursor";
    Act(R"([["Tap", 9]])");
    EXPECT_EQ(GetTitle(), "Levelling: foresight");
    Measure("TP1");
    EXPECT_EQ(GetTitle(), "Levelling: backsight");
    Measure("BM1");
    EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4);
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");
}

TEST_F(StreetTest, ACorrectedHeightIsNoWishToMeasureAgain)
{
    const auto correct = [](int line) {
        const std::string ctrl = std::to_string(line);
        // A real change and back, 1.4 and then 1.5, so that the heights checked later stay right.
        // The tap alone would ask for a new measurement, and the typing behind it must withdraw
        // that.
        Act("[[\"Tap\", " + ctrl + "], [\"Enter\", " + ctrl + ", \"1.4\"], [\"Enter\", " + ctrl + ", \"1.5\"]]");
    };
    StartLine();
    MeasureBacksight(1030, "BM1");
    Act(R"([["Enter", 8, "TP1"], ["Enter", 9, "1.5"]])");
    for (const char* pass : {"the first time", "once more"}) {
        SCOPED_TRACE(pass);
        // The backsight has both faces by now, so the key must go on with the foresight, in the
        // second pass even with one that is complete already.
        correct(LN_BsRod);
        Measure("TP1");
        EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4);
    }
    correct(LN_FsRod);
    EXPECT_EQ(GetTitle(), "Levelling: foresight");
    correct(LN_BsRod);
    Act(R"([["Tap", 3]])");
    EXPECT_EQ(GetTitle(), "Levelling: backsight") << "which is how to do that";
}

TEST_F(StreetTest, ACorrectedHeightLeavesTheOrderOfTheFaces)
{
    // m_iBefore is the place in the order, counted from 0, before which the rod height is typed
    // again. In the first case it is 1: B1 is measured, then the backsight's rod is typed again,
    // and F1 must still be next.
    const struct {
        const char* m_szOrder;  ///< sights and faces
        int m_iCorrected, m_iBefore;
    } cases[] = {
        {"B1 F1 F2 B2", LN_BsRod, 1},
        {"B1 F1 F2 B2", LN_BsRod, 2},
        {"B1 F1 F2 B2", LN_FsRod, 3},
        {"F1 F2 B2 B1", LN_FsRod, 3},
    };
    StartLine(R"(["Toggle", 1], )");
    m_world.PlaceStation(1030, 2000, 100.7, 0.0);
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.m_szOrder) + ", " + std::to_string(c.m_iBefore));
        Act(R"([["Enter", 3, "1.5"], ["Enter", 8, "TP1"]])");
        for (int place = 0; place < 4; ++place) {
            // Entries are three characters apart: place 2 of B1 F1 F2 B2 begins at character 6 and
            // reads F2, which gives face '2' - '0' = 2.
            const char* const sight = c.m_szOrder + 3 * place;
            const bool isBacksight = sight[0] == 'B';
            // The foresight has no rod height when it comes up for the first time. The second tap
            // then asks for this sight, which matters where the order starts with F1.
            if (!isBacksight && GetText(LN_FsRod).empty()) {
                Act(R"([["Tap", 9], ["Enter", 9, "1.5"], ["Tap", 9]])");
            }
            if (place == c.m_iBefore) {
                const std::string ctrl = std::to_string(c.m_iCorrected);
                Act("[[\"Tap\", " + ctrl + "], [\"Enter\", " + ctrl + ", \"1.5\"]]");
            }
            m_world.AimAt(isBacksight ? "BM1" : "TP1", sight[1] - '0');
            Act(R"([["Key", 1]])");
        }
        EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4);
        // Yes gives up the four sights, so the next case finds an empty station in the same line.
        GUI::ScreenC::Instance()->AnswerNext(Yes);
        Act(R"([["Escape"], ["Key", 0]])");
    }
}

TEST_F(StreetTest, ABacksightMeasuredAgainGetsBothFaces)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    MeasureForesight("TP1");
    // Prism and rod go up together, 102.0 - 2 = 100 m, so the ground and with it the foresight
    // stay. If the second distance went to the foresight, it would be one to BM1 and give another
    // height than 101.
    m_world.PlacePrism("BM1", 1000, 2000, 102.0);
    Act(R"([["Tap", 3], ["Enter", 3, "2"], ["Tap", 3]])");
    Measure("BM1", 1);
    Act(R"([["Enter", 8, "TP2"], ["Key", 1]])");
    EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4) << "whatever was typed in between";
}

TEST_F(StreetTest, TakesIntermediateSightsInOneFaceOrTwo)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    Act(R"([["Key", 4], ["Enter", 8, "Kerb"], ["Enter", 9, "1.5"]])");
    Measure("Kerb", 1);
    EXPECT_NEAR(GetValue(LN_FsElevation), 99.5, 1e-3);
    Store({Yes, Yes});  // in one face; another one follows
    Act(R"([["Enter", 8, "Kerb2"], ["Enter", 9, "1.5"]])");
    Measure("Kerb");
    Store({No});  // that was the last
    EXPECT_EQ(GetTitle(), "Levelling: foresight");
    EXPECT_EQ(GetSights(), "B:BM1 I:Kerb I:Kerb2");
    MeasureForesight("TP1");
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 I:Kerb I:Kerb2 F:TP1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);
}

/// Behind the bench mark at the end of the line comes another one, and what is between has the id of neither.
TEST_F(StreetTest, IntermediateSightsGetNoIdOfABenchMark)
{
    MakeJob("Bench marks");
    ASSERT_TRUE(Activate("Bench marks", ABL::AppSystemInfoC::JM_DataJob));
    for (const char* id : {"E7", "E8"}) {
        StorePoint(id, GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    }
    StartLine();
    MeasureBacksight(1030, "BM1");
    // E7 is typed for the foresight, then Key 4 turns to an intermediate sight. The id counts on
    // from E7 and skips E8, which the other job knows.
    Act(R"([["Enter", 8, "E7"], ["Key", 4]])");
    EXPECT_EQ(GetText(LN_FsId), "E9");
}

TEST_F(StreetTest, TurningPointsGetNoIdOfABenchMark)
{
    MakeJob("Bench marks");
    ASSERT_TRUE(Activate("Bench marks", ABL::AppSystemInfoC::JM_DataJob));
    for (const char* id : {"1", "2", "4"}) {
        StorePoint(id, GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    }
    StartLine();
    // 1 and 2 are known in the other job, so counting begins at 3; once 3 is used, 4 is skipped as
    // well.
    EXPECT_EQ(GetText(LN_FsId), "3");
    m_world.PlacePrism("3", 1060, 2000, 102.5);
    MeasureStation(1030, "BM1", "3");
    EXPECT_EQ(GetText(LN_FsId), "5");
}

TEST_F(StreetTest, AsksForTheCodesOfForesights)
{
    // The third setting opens a page for the code after a foresight is stored. Its 101 shows the
    // point and its 104 takes the code; leaving it leads to the next backsight.
    StartLine(R"(["Toggle", 3], )");
    MeasureStation(1030, "BM1", "TP1");
    EXPECT_EQ(GetText(101), "TP1");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // the job gets this code
    Act(R"([["Enter", 104, "PEG"], ["Key", 0]])");
    EXPECT_EQ(ABL::GetPointCode(ODM::DbTechnicalPointC::Find(GetJob(), "TP1"))->GetCode()->GetName(), L"PEG");
    EXPECT_EQ(GetText(LN_BsId), "TP1");
    MeasureStation(1090, "TP1", "TP2");
    EXPECT_EQ(GetText(104), "PEG") << "offered again";
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(LN_BsId), "TP2");
}

TEST_F(StreetTest, TakesTheMeanOfAveragedDistancesAndOneOfTracked)
{
    struct CaseT {
        int m_iMode;
        bool m_bEndsByHand;
    };
    StartLine();
    // Distances take time here, because the two modes differ in when they end: averaging goes on
    // until Key 0, tracking is content with one distance.
    m_world.SetTimes(0.1, 0.1, 0.1);
    m_world.PlaceStation(1030, 2000, 100.7, 0.0);
    Act(R"([["Enter", 3, "1.5"]])");
    for (const CaseT& c : {CaseT{TPI::MeasDataC::EM_Averaging, true}, CaseT{TPI::MeasDataC::EM_Tracking, false}}) {
        SCOPED_TRACE(c.m_iMode);
        TPI::MeasDataC config;
        ASSERT_TRUE(config.Get() && config.SetEDMMode(c.m_iMode) && config.Activate());
        m_world.AimAt("BM1");
        Act(R"([["Focus", 3]])");
        for (const int line : {LN_BsFace1, LN_BsFace2}) {
            Act(R"([["Key", 1]])");
            m_clock.Pass(1000);
            if (c.m_bEndsByHand) {
                Act(R"([["Key", 0]])");
            }
            m_clock.Pass(500);  // the telescope turns
            // The prism at 101.5 m is 0.8 m above the axis at 100.7 m; less the rod of 1.5 m that
            // is -0.7 m.
            EXPECT_NEAR(GetValue(line), -0.7, 1e-3);
        }
        EXPECT_EQ(GetTitle(), "Levelling: foresight");
        GUI::ScreenC::Instance()->AnswerNext(Yes);
        // Key 5 deletes the measured backsight after a Yes, so the second mode starts without
        // faces.
        Act(R"([["Focus", 3], ["Key", 5]])");
        EXPECT_EQ(GetText(LN_BsFace1), "");
    }
}

TEST_F(StreetTest, StationWithoutForesightIsMeasuredAgain)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    End();
    TakeMessages();

    GUI::ScreenC::Instance()->AnswerNext(No);  // the instrument was carried on
    GoOnWithLine();
    EXPECT_EQ(TakeMessages(), std::vector{8223U});
    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Escape"], ["Key", 0]])");  // later there is only something to tell
    EXPECT_EQ(TakeMessages(), std::vector{8213U});
    EXPECT_EQ(GetText(LN_BsId), "BM1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 100.0, 1e-9);
    // The new place is 28 m from BM1 and 32 m from TP1, together 60 m again. The 30 m to BM1 from
    // the station given up must not be added to that.
    MeasureBacksight(1028, "BM1");
    End();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    MeasureForesight("TP1");
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 I:Kerb B:BM1 F:TP1") << "what was stored before the power cut stays";
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);
    EXPECT_NEAR(GetLine().m_dTotalDistance, 60.0, 1e-2);
}

TEST_F(StreetTest, AStationWithAnIntermediateSightCanBeLeftForLater)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    // The first pass leaves the foresight aimed at but not measured, the second with one face.
    for (const int faces : {0, 1}) {  // of the foresight
        Act(R"([["Enter", 8, "TP1"], ["Enter", 9, "1.5"]])");
        Measure("TP1", faces);
        ActRefused(R"([["Escape"]])");
        GUI::ScreenC::Instance()->AnswerNext(Yes);                   // it still stands there
        Act(R"([["Key", 6], ["Escape"], ["Key", 0], ["Key", 0]])");  // after a look at the settings
        EXPECT_EQ(GetTitle(), "Levelling: foresight");
        EXPECT_EQ(TakeMessages().back(), 8223U);
    }
    // The face of the second pass was kept, so one more distance completes the foresight.
    Act(R"([["Key", 1]])");
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 I:Kerb F:TP1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);
}

TEST_F(StreetTest, WhatWasTypedForALineIsNotThrownAwayUnasked)
{
    StartApplication();
    Act(R"([["Enter", 1, "L1"]])");
    GUI::ScreenC::Instance()->AnswerNext(No);
    ActRefused(R"([["Escape"]])");
    Act(R"([["Key", 0], ["Key", 0], ["Enter", 1, "BM1"], ["Enter", 2, "100"]])");
    GUI::ScreenC::Instance()->AnswerNext(No);
    ActRefused(R"([["Escape"]])");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(LN_BsId), "BM1");
}

TEST_F(StreetTest, AStationThatWaitsToBeStoredOutlastsAPowerCut)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    MeasureForesight("TP1");
    Store({No});  // or never answered
    // No to storing is followed by the question about the instrument and leads back to the
    // foresight; Yes stores at once and leads to the next backsight. The number of messages shows
    // that no further question came.
    for (const auto& answers : {std::vector<int>{No, Yes}, std::vector<int>{Yes}}) {
        End();
        for (const int answer : answers) {  // to storing, and whether the instrument stands still
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        GoOnWithLine();
        Act(R"([["Key", 0]])");
        EXPECT_EQ(TakeMessages().size(), answers.size());
        EXPECT_EQ(GetText(answers.front() == Yes ? LN_BsId : LN_FsId), "TP1");
    }
    End();
    GoOnWithLine();
    EXPECT_TRUE(TakeMessages().empty()) << "stored once";
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);
}

TEST_F(StreetTest, AHalfMeasuredStationGoesOnWhereTheInstrumentStandsStill)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureBacksight(1090, "TP1");
    End();
    // Cancel stays in front of the line and keeps the sights, about which the next start asks
    // again.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Cancel);
    GoOnWithLine();
    EXPECT_EQ(GetTitle(), "Levelling line");
    End();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    EXPECT_EQ(GetTitle(), "Levelling: foresight") << "or the next distance would take the place of the backsight";
    Act(R"([["Enter", 8, "TP2"], ["Enter", 9, "1.2"]])");
    // The prism is raised to fit the rod typed before, 100.25 + 1.2 m. A rod height lost in the
    // restart would show as a wrong height in the end.
    m_world.PlacePrism("TP2", 1120, 2000, 100.25 + 1.2);
    Measure("TP2", 1);
    End();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    EXPECT_EQ(GetTitle(), "Levelling: foresight");
    Act(R"([["Key", 1]])");  // the telescope has turned already
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1 B:TP1 F:TP2");
    EXPECT_NEAR(GetValue(LN_BsElevation), 100.25, 1e-4);

    // Carried on meanwhile, or the line went back behind these sights: they count for nothing, and are gone.
    for (const bool isCarried : {true, false}) {
        MeasureBacksight(1150, "TP2");
        End();
        TakeMessages();
        // Either the answer says that the instrument was moved, or the last station is deleted
        // through a model of its own while the application is closed. In the second case nothing
        // is asked, since the kept backsight to TP2 no longer fits the end of the line.
        if (isCarried) {
            GUI::ScreenC::Instance()->AnswerNext(No);
        } else {
            HRN::ModelC model;
            model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
            model.SetApplication(GetLine().m_refLine);
            EXPECT_TRUE(model.DeleteLastStation());
        }
        GoOnWithLine();
        EXPECT_EQ(TakeMessages().size(), isCarried ? 1U : 0U);
        EXPECT_EQ(GetText(LN_BsFace1), "");
        HRN::ACS::DbApplSettingsAccessorC line;
        line.Attach(*GetLine().m_refLine);
        EXPECT_TRUE(line.GetOpenSights().IsEmpty());
    }
}

TEST_F(StreetTest, AForesightBehindIntermediateSightsOutlastsAPowerCut)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    // The backsight went into the job with Kerb, the foresight is still open. The restart has to
    // store the foresight alone and under the station that is there already, which the loop over
    // the measurements checks.
    MeasureForesight("TP1");
    End();
    CPI::BorrowedC::GiveBackAll();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    EXPECT_EQ(GetSights(), "B:BM1 I:Kerb F:TP1") << "the backsight isn't stored twice";
    EXPECT_NEAR(GetLine().m_dTotalDistance, 60.0, 1e-2);
    for (auto sight = ODM::DbOPTMeasurementExtentC(GetJob()).Query(); !sight.IsAtEnd(); sight.Next()) {
        EXPECT_EQ(sight.Get()->GetStationPoint()->GetName(), L"STN1");
    }
}

TEST_F(StreetTest, SightsThatAnEarlierVersionKeptStillCount)
{
    // Strips the "stored" entry from the kept sights while the application is closed, and starts
    // again. Whether the backsight is in the job must then be found out without it: the first time
    // it isn't, the second time it went in with Kerb.
    const auto update = [] {
        End();
        CPI::BorrowedC::GiveBackAll();
        HRN::ACS::DbApplSettingsAccessorC line;
        line.Attach(*GetLine().m_refLine);
        auto sights = nlohmann::json::parse(line.GetOpenSights().ToUtf8());
        sights.erase("stored");
        ODM::DbTransactionC transaction(GetJob());
        transaction.Begin();
        line.SetOpenSights(StringC(sights.dump()));
        transaction.Commit();
        GUI::ScreenC::Instance()->AnswerNext(Yes);
        GoOnWithLine();
    };
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureBacksight(1090, "TP1");
    update();
    EXPECT_EQ(GetTitle(), "Levelling: foresight");
    StoreKerb();
    MeasureForesight("TP2");
    update();
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1 B:TP1 I:Kerb F:TP2");
}

TEST_F(StreetTest, TellsTheClosingErrorAtAKnownPoint)
{
    // Known in the job of the known points: 8 mm lower than it is.
    MakeJob("Bench marks");
    ASSERT_TRUE(Activate("Bench marks", ABL::AppSystemInfoC::JM_DataJob));
    const auto known = StorePoint("TP2", GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    SDI::PositionC position = known->GetPosition();
    position.SetHeight(100.242, SDI::CrsC::HK_Orthometric);
    known->SetPosition(position);

    StartLine();
    const auto store = [this](double easting, const char* from, const char* to) {
        GUI::ScreenC::Instance()->TakeMessages();
        MeasureStation(easting, from, to);
        return GUI::ScreenC::Instance()->TakeMessages().back().m_strText.ToUtf8();
    };
    // One whose height nobody knows tells nothing.
    SDI::PositionC plan = position;
    plan.SetHeight(GMP::UNDEFINED);
    StorePoint("TP1", GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control)->SetPosition(plan);
    EXPECT_EQ(store(1030, "BM1", "TP1"), "TP1: 101.000 m. Store this station?");
    // Measured less known height: 100.250 - 100.242 = 0.008 m.
    const std::string closing = "TP2: 100.250 m, known as 100.242 m in \"Bench marks\". Closing error 0.008 m. ";
    EXPECT_EQ(store(1090, "TP1", "TP2"), closing + "Store this station?");
    Act(R"([["Key", 11]])");
    EXPECT_EQ(GetScreen()["text"], closing + "What do you want to do with this line?");

    // Where this job has used it before, and the other one was corrected since, both heights are told. That with which
    // an earlier line began may be an assumed one.
    constexpr unsigned levelled = 2;
    const auto id = ODM::DbAbstractPointC::Find(GetJob(), L"TP2");
    SDI::PositionC assumed;
    assumed.SetCoordinateClass(SDI::PositionC::CC_Control);
    assumed.SetHeight(50.0);
    // The assumed 50 m is marked as levelled and must be passed over, although it is a control
    // point. The one created after it counts, comes before that of the other job, and gives
    // 100.250 - 100.240 = 0.010 m.
    ODM::DbTechnicalPointC::Create(GetJob(), id, assumed)->SetStatus(levelled, 0);
    position.SetHeight(100.240, SDI::CrsC::HK_Orthometric);
    ODM::DbTechnicalPointC::Create(GetJob(), id, position);
    Act(R"([["Escape"], ["Key", 11]])");
    EXPECT_EQ(GetScreen()["text"],
              "TP2: 100.250 m, known as 100.240 m in \"Site\". Closing error 0.010 m. In "
              "\"Bench marks\" it has 100.242 m. What do you want to do with this line?");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Levelling line");
    EXPECT_NE(GetScreen()["text"].get<std::string>().find("Closing error 0.010 m."), std::string::npos);
}

TEST_F(StreetTest, ATypedIdBringsItsOwnHeight)
{
    MakeJob("Bench marks");
    ASSERT_TRUE(Activate("Bench marks", ABL::AppSystemInfoC::JM_DataJob));
    for (const auto& [id, height] : {std::pair("BM1", 101.25), std::pair("BM2", 104.492)}) {
        const auto known = StorePoint(id, GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
        SDI::PositionC position = known->GetPosition();
        position.SetHeight(height, SDI::CrsC::HK_Orthometric);
        known->SetPosition(position);
    }
    // Typed here, too, but without a height.
    const auto own = StorePoint("BM2", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC plan = own->GetPosition();
    plan.SetHeight(GMP::UNDEFINED);
    own->SetPosition(plan);
    StorePoint("BM3", GetJob(), SDI::PositionC::CC_Control);  // used before, and corrected in the other job since
    SDI::PositionC corrected = own->GetPosition();
    corrected.SetHeight(412.1, SDI::CrsC::HK_Orthometric);
    StorePoint("BM3", GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control)->SetPosition(corrected);
    StartApplication();
    Act(R"([["Enter", 1, "L1"], ["Key", 0], ["Key", 0]])");
    const struct {
        const char* m_szTyped;
        const char* m_szId;
        const char* m_szHeight;
        const char* m_szText;
    } cases[] = {{"BM1", "BM1", "101.250", ""},
                 {"BM3", "BM3", "412.000", "In \"Bench marks\" it has 412.100 m."},
                 {"bm2 ", "BM2", "104.492", ""},
                 {"New", "New", "", ""}};
    for (const auto& c : cases) {
        Act(R"([["Enter", 1, ")" + std::string(c.m_szTyped) + R"("]])");
        EXPECT_EQ(GetText(1), c.m_szId);
        EXPECT_EQ(GetText(2), c.m_szHeight);
        EXPECT_EQ(GetScreen()["text"], c.m_szText);
    }
    Act(R"([["Enter", 1, "BM1"], ["Enter", 2, "101.3"], ["Enter", 1, "BM1"]])");
    EXPECT_EQ(GetText(2), "101.300") << "the id was only entered once more";
    // 101.250 is the known height again, so the known point is taken with its coordinates instead
    // of a new one with a height alone.
    Act(R"([["Enter", 2, "101.250"], ["Key", 0]])");
    EXPECT_EQ(ODM::DbTechnicalPointC::Find(GetJob(), L"BM1")->GetPosition().GetNumOfDimensions(), 3)
        << "who types the height again doesn't lose easting and northing";
}

TEST_F(StreetTest, AHeightThatIsCorrectedInTheListIsShown)
{
    const auto known = StorePoint("BM1", GetJob(), SDI::PositionC::CC_Control);
    StartApplication();
    Act(R"([["Enter", 1, "L1"], ["Key", 0], ["Key", 0], ["Enter", 1, "BM1"], ["Key", 3]])");
    // The correction happens while the list covers the page, as if it were made there. On return
    // the shown height has to be read again, unless it was typed.
    SDI::PositionC corrected = known->GetPosition();
    corrected.SetHeight(101.25, SDI::CrsC::HK_Orthometric);
    known->SetPosition(corrected);
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetText(2), "101.250") << "the line begins with it";
    Act(R"([["Enter", 2, "101.3"], ["Key", 3], ["Escape"]])");
    EXPECT_EQ(GetText(2), "101.300") << "a typed one stays";
}

TEST_F(StreetTest, AHeightTypedAsTheScreenShowsItIsTheKnownOne)
{
    const auto known = StorePoint("BM1", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC position = known->GetPosition();
    // Shown with three decimals this is 100.000, and StartLine types 100. The difference of 0.42
    // mm must neither raise a question nor overwrite the stored value.
    position.SetHeight(100.00042, SDI::CrsC::HK_Orthometric);
    known->SetPosition(position);

    StartLine();
    EXPECT_TRUE(TakeMessages().empty());
    MeasureBacksight(1030, "BM1");
    EXPECT_DOUBLE_EQ(known->GetPosition().GetHeight(), 100.00042);
}

TEST_F(StreetTest, FewDecimalsOnTheScreenDontHideAnotherHeight)
{
    const auto known = StorePoint("BM1", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC position = known->GetPosition();
    position.SetHeight(100.035, SDI::CrsC::HK_Orthometric);
    known->SetPosition(position);

    UTL::UtilitySettingsC& settings = UTL::UtilitySettingsC::Get();
    // Kept and put back, as the setting outlives the test.
    const int decimals = settings.GetDistanceDecimals();
    // With one decimal 100.035 looks like the typed 100, yet the 35 mm between them must still
    // raise the question.
    settings.SetDistanceDecimals(1);
    GUI::ScreenC::Instance()->AnswerNext(No);
    StartLine();
    settings.SetDistanceDecimals(decimals);
    EXPECT_EQ(TakeMessages(), std::vector{8209U});
}

TEST_F(StreetTest, AKnownPointWithoutAHeightIsAskedForAsSuch)
{
    const auto known = StorePoint("BM1", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC position = known->GetPosition();
    position.SetHeight(GMP::UNDEFINED);
    known->SetPosition(position);

    GUI::ScreenC::Instance()->AnswerNext(Yes);
    StartLine();
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText,
              L"BM1 is in this job without a height. Give it this one, for all applications?");
    EXPECT_DOUBLE_EQ(known->GetPosition().GetHeight(), 100.0);
}

/// Levelling needs the height alone, and the easting and northing of another grid would be wrong here.
TEST_F(StreetTest, ABenchMarkOfAnotherGridLendsItsHeight)
{
    MakeJob("Other grid");
    ASSERT_TRUE(Activate("Other grid", ABL::AppSystemInfoC::JM_DataJob));
    const auto known = StorePoint("K1", GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    HRN::ModelC model;
    model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    known.GetDatabase()->GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC::Create(known.GetDatabase(), "UTM"));
    // Both systems are called UTM but differ in their ellipsoid, so equal names don't make the
    // grids equal. The copy then has one dimension, the height.
    const auto system = ODM::DbTransformationSetC::Create(GetJob(), "UTM");
    system->SetEllipsoid(ODM::DbEllipsoidC::Create(GetJob(), "Bessel"));
    GetJob()->GetJob()->SetCoordinateSystem(system);
    const auto copy = model.CopyControlPoint(known);
    ASSERT_FALSE(copy.IsNull());
    EXPECT_EQ(copy->GetPosition().GetNumOfDimensions(), 1);
    EXPECT_EQ(copy->GetPosition().GetHeight(), 412.0);
}

/// Columns have the names of the design, and their centres lie as high as the corners were measured.
TEST_F(StreetTest, AColumnIsNoBenchMark)
{
    MakeJob("Design");
    ASSERT_TRUE(Activate("Design", ABL::AppSystemInfoC::JM_DataJob));
    const auto design = StorePoint("A1", GetJob(ABL::AppSystemInfoC::JM_DataJob), SDI::PositionC::CC_Control);
    const auto column = StorePoint("A1", GetJob(), SDI::PositionC::CC_Control);
    // An application owns this A1, which rules it out as a bench mark: the search goes on to the
    // design in the other job.
    column->SetApplication(*ODM::DbApplicationC::Create(GetJob(), "Girderon", 1, ODM::DbApplicationC::AT_Girderon));
    SDI::PositionC position = column->GetPosition();
    position.SetHeight(413.5);
    column->SetPosition(position);

    HRN::ModelC model;
    model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    model.GetDataJobHelper().Open(ABL::JobHelperC::JUT_DataJob);
    EXPECT_TRUE(model.FindBenchMark(L"A1") == design);
    // The design comes first and leaves a start of 412 m. Choosing the column then means another
    // height for the same id, hence the question; the column itself keeps its 413.5 m.
    for (const auto& chosen : {design, column}) {
        if (chosen == column) {
            GUI::ScreenC::Instance()->AnswerNext(Yes);  // another height than that of the first line
        }
        const auto start = model.CopyControlPoint(chosen);
        ASSERT_FALSE(start.IsNull());
        EXPECT_EQ(start->GetPosition().GetNumOfDimensions(), 1) << "the centre moves with its corners";
        EXPECT_EQ(start->GetPosition().GetHeight(), chosen->GetPosition().GetHeight());
        EXPECT_TRUE(model.FindBenchMark(L"A1") == start);
        EXPECT_EQ(column->GetPosition().GetHeight(), 413.5);
    }
}

/// Its height belongs to the monitoring set: another one would be a movement.
TEST_F(StreetTest, AWatchedPrismIsNoBenchMark)
{
    const auto prism = StorePoint("T1", GetJob(), SDI::PositionC::CC_Control);
    prism->SetApplication(*ODM::DbApplicationC::Create(GetJob(), "Slope", 1, ODM::DbApplicationC::AT_Farwatch));
    HRN::ModelC model;
    model.GetMeasJobHelper().Open(ABL::JobHelperC::JUT_MeasJob);
    // The id is taken by the prism, whose 412 m differ from the 100 m given here. A second point
    // under the same id takes the new height.
    const auto start = model.CreateKnownHeightPoint(L"T1", 100.0);
    ASSERT_FALSE(start.IsNull());
    EXPECT_EQ(start->GetPosition().GetHeight(), 100.0);
    EXPECT_EQ(prism->GetPosition().GetHeight(), 412.0);
}

TEST_F(StreetTest, TakesTheLastStationBack)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    Act(R"([["Key", 11], ["Toggle", 2], ["Key", 0]])");
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");
    EXPECT_NEAR(GetLine().m_dTotalDistance, 60.0, 1e-2);
    EXPECT_NEAR(GetTotalHeight(), 1.0, 1e-4);
    for (auto point = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !point.IsAtEnd(); point.Next()) {
        // Points that were taken back stay in the job with a mark, so one named TP2 may be found,
        // but not without the mark.
        const bool isHidden = (point.Get()->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) != 0;
        EXPECT_TRUE(isHidden || point.Get()->GetName() != L"TP2") << "its wrong height must not be used";
    }
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(LN_BsId), "TP1");
    EXPECT_NEAR(GetValue(LN_BsElevation), 101.0, 1e-4);

    // The same from the stored sights, and the choice of the line shows it at once.
    Act(R"([["Escape"], ["Key", 4], ["Choose", "#0", 1]])");
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    Act(R"([["Key", 3], ["Key", 0]])");
    EXPECT_EQ(GetSights(), "");
    constexpr int totalDistance = 7;
    EXPECT_EQ(GetValue(totalDistance), 0.0);

    End();
    GoOnWithLine();
    EXPECT_EQ(GetTitle(), "First backsight");
    EXPECT_EQ(GetText(1), "BM1") << "the height at which the line started is not lost";
}

TEST_F(StreetTest, AStationIsNotTakenBackFromUnderAnotherLine)
{
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    MeasureStation(1090, "TP1", "TP2");
    End();
    StartApplication();
    // L2 starts at TP2, whose height comes from the second station of L1. Taking that station back
    // would pull the start from under L2, which is why a second question follows.
    Act(R"([["Toggle", 1], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0], ["Key", 0], ["Enter", 1, "TP2"], ["Key", 0]])");
    ASSERT_EQ(GetText(LN_BsId), "TP2");
    End();

    const auto deleteLastStation = [](std::initializer_list<int> answers) {
        StartApplication();
        Act(R"([["Toggle", 2], ["Key", 0], ["Choose", "#0", "L1"], ["Key", 4], ["Choose", "#0", 4]])");
        for (const int answer : answers) {
            GUI::ScreenC::Instance()->AnswerNext(answer);
        }
        Act(R"([["Key", 3]])");
        End();
    };
    // The first Yes is to taking back, the second answer to the other line: No leaves both lines
    // as they are.
    deleteLastStation({Yes, No});
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1 B:TP1 F:TP2");
    deleteLastStation({Yes, Yes});
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");

    StartApplication();
    Act(R"([["Toggle", 2], ["Key", 0], ["Choose", "#0", "L2"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "First backsight");
    EXPECT_EQ(GetText(1), "") << "its height was taken back";
}

TEST_F(StreetTest, StationsAndPointsHaveIdsOfTheirOwn)
{
    constexpr int newestFirst = 1;
    StartLine();
    MeasureBacksight(1030, "BM1");
    // The foresight takes the id STN1 before the station is stored, so the station has to move on
    // to STN2.
    Act(R"([["Enter", 8, "STN1"], ["Enter", 9, "1.5"]])");
    Measure("TP1");
    Store();
    const auto sight = GetLine().m_refLine->GetPointResults().Query(nullptr, ODM::DbSortCriterionC(newestFirst)).Get();
    HRN::ACS::DbPointResultAccessorC result;
    result.Attach(*sight);
    const auto measurement = ODM::DbOPTMeasurementExtentC(GetJob()).Find(result.GetF1MeasId(0));
    EXPECT_EQ(measurement->GetStationPoint()->GetName(), L"STN2");
}

TEST_F(StreetTest, NothingIsHalfStored)
{
    // Takes everything but foresights until a line of the name "repaired" exists.
    MakeJob("Damaged");
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open((GetJobsFolder() + "Damaged/Damaged.job").ToUtf8().c_str(), &file), SQLITE_OK);
    // The trigger lets the backsight in and refuses the foresight, so the storing fails halfway
    // and the job has to return to the state before it.
    EXPECT_EQ(sqlite3_exec(file,
                           "CREATE TRIGGER refuse BEFORE INSERT ON point_result "
                           "WHEN EXISTS(SELECT 1 FROM object WHERE id = NEW.id AND name = 'Foresight') "
                           "AND NOT EXISTS(SELECT 1 FROM object WHERE name = 'repaired') "
                           "BEGIN SELECT RAISE(ABORT, 'refused'); END",
                           nullptr, nullptr, nullptr),
              SQLITE_OK);
    sqlite3_close(file);
    ASSERT_TRUE(Activate("Damaged", ABL::AppSystemInfoC::JM_MeasJob));

    StartLine();
    MeasureBacksight(1030, "BM1");
    MeasureForesight("TP1");
    const int points = CountPoints();
    TakeMessages();
    Store();
    EXPECT_EQ(TakeMessages().size(), 2U) << "the question, and why it wasn't stored";
    EXPECT_EQ(GetSights(), "");
    EXPECT_EQ(CountPoints(), points);
    EXPECT_TRUE(ODM::DbOPTInstrumentSetupExtentC(GetJob()).IsEmpty());
    TPI::InstrumentSetupC inForce;
    EXPECT_FALSE(inForce.Get()) << "the instrument must not stand where the job has no station";

    // An object of this name switches the trigger off. The sights are still on the page, so the
    // same key can store them now.
    ODM::DbApplicationC::Create(GetJob(), "repaired", 1, 1);
    Store();
    EXPECT_EQ(GetSights(), "B:BM1 F:TP1");
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), "STN1").IsNull());
}

TEST_F(StreetTest, SightsStayWhenTheJobIsGone)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    // Takes the file away from under the open job. The failure shows up at the store, and the
    // measured values have to stay on the page.
    std::filesystem::remove((GetJobsFolder() + "Site/Site.job").ToUtf8());
    TakeMessages();
    MeasureForesight("TP1");
    Store({Yes, 2});
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8203, 8222}));
    EXPECT_NEAR(GetValue(LN_FsElevation), 101.0, 1e-4);
}

TEST_F(StreetTest, OtherApplicationsFindTheirStationAgain)
{
    m_world.PlaceStation(500, 600, 100, 1.6);
    m_world.SetUpStation("S1");
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    TPI::InstrumentSetupC inForce;
    EXPECT_TRUE(inForce.Get());
    EXPECT_EQ(inForce.GetStationId(), L"STN1");
    GUI::ScreenC::Instance()->AnswerNext(Yes);  // it still stands there
    End();
    EXPECT_TRUE(inForce.Get());
    EXPECT_EQ(inForce.GetStationId(), L"S1");
    TakeMessages();
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());

    GoOnWithLine();
    MeasureStation(1090, "TP1", "TP2");
    EXPECT_TRUE(inForce.Get());
    EXPECT_EQ(inForce.GetStationId(), L"STN2");
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    End();
    EXPECT_TRUE(inForce.Get()) << "who goes on with a line may have stayed where he was";
    EXPECT_EQ(inForce.GetStationId(), L"S1");

    GoOnWithLine();
    // Two more stations in one run prove that the instrument was moved. After a single one S1
    // would come back in doubt, as AfterAPowerCutNobodyMeasuresUnaskedFromTheStationBefore shows.
    MeasureStation(1150, "TP2", "TP3");
    MeasureStation(1150, "TP3", "TP2");
    CPI::BorrowedC::GiveBackAll();  // as the start after a power cut does
    EXPECT_FALSE(inForce.Get()) << "the instrument was carried on: that from before stands nowhere now";
}

TEST_F(StreetTest, AStationFromWhichTheInstrumentWasCarriedToTheLineIsGone)
{
    m_world.SetUpStation("S1");
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    // An answer that is neither Yes nor No. The escapes lead to the end of the application, which
    // must stay open until the question is decided.
    constexpr int swipe = 1024;
    GUI::ScreenC::Instance()->AnswerNext(swipe);
    Act(R"([["Escape"], ["Escape"], ["Escape"]])");
    EXPECT_EQ(GetTitle(), "Heightrun") << "that is no answer";
    GUI::ScreenC::Instance()->AnswerNext(No);
    End();
    TPI::InstrumentSetupC inForce;
    EXPECT_FALSE(inForce.Get());
}

TEST_F(StreetTest, ABacksightThatIsGivenUpMayHaveBeenMeasuredFromElsewhere)
{
    m_world.SetUpStation("S1");
    StartLine();
    // Nothing is stored, but a backsight was measured and the instrument may have moved for it, so
    // the question comes here as well.
    MeasureBacksight(1030, "BM1");
    GUI::ScreenC::Instance()->AnswerNext(No);
    End();
    EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), L"");
}

TEST_F(StreetTest, WhatIsSetUpByHandMeanwhileIsTheStationBefore)
{
    m_world.SetUpStation("S1");
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    // The id equals that of the line's own station, so the two can't be told apart by it. The one
    // set up by hand has to replace S1 as the station to return to.
    m_world.SetUpStation("STN1");  // as the line has called its first one, too
    MeasureStation(1090, "TP1", "TP2");
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    Act(R"([["Escape"], ["Escape"], ["Escape"]])");
    EXPECT_EQ(GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText,
              L"Does the total station still stand at STN1, where it was before the levelling?");
    EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), L"STN1");
}

TEST_F(StreetTest, AfterAPowerCutNobodyMeasuresUnaskedFromTheStationBefore)
{
    m_world.SetUpStation("S1");
    TPI::InstrumentSetupC before = TPI::Sensor()->GetSetup();
    // S1 belongs to another job, which brings a second question after the one about the place.
    before.SetJobs({L"Yesterday"});
    before.PutInForce();
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    CPI::BorrowedC::GiveBackAll();  // as the start after a power cut does
    EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), L"S1");
    TakeMessages();

    // Kept so that the doubt can be put back after the No has removed the setup.
    const TPI::InstrumentSetupC inDoubt = TPI::Sensor()->GetSetup();
    GUI::ScreenC::Instance()->AnswerNext(No);
    EXPECT_FALSE(TBL::ConfirmStation());
    EXPECT_FALSE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{HT_ConfirmSamePlace, HT_ConfirmNoStation})) << "it is gone";

    TPI::InstrumentSetupC(inDoubt).PutInForce();
    constexpr int escape = 1024;
    // Escape decides nothing: the station is refused for this time, and the next call asks about
    // the place again. Yes to both questions settles place and job, after which nothing more is
    // asked.
    GUI::ScreenC::Instance()->AnswerNext(escape);
    EXPECT_FALSE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmSamePlace});
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{HT_ConfirmSamePlace, HT_ConfirmOtherStation}));
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
}

TEST_F(StreetTest, AfterAPowerCutTheStationBeforeIsConfirmedOnceByWhoLevelsAgain)
{
    m_world.SetUpStation("S1");
    StartLine();
    MeasureStation(1030, "BM1", "TP1");
    CPI::BorrowedC::GiveBackAll();  // as the start after a power cut does
    End();
    StartApplication();
    // S1 is back in doubt here, and the new line replaces it for a while once more. The question
    // at the end of that line must settle the doubt, so that ConfirmStation below has nothing left
    // to ask.
    Act(R"([["Toggle", 1], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0], ["Key", 0]])");
    Act(R"([["Enter", 1, "BM1"], ["Key", 0]])");
    MeasureStation(1030, "BM1", "TP2");
    GUI::ScreenC::Instance()->AnswerNext(Yes);  // it still stands there
    End();
    EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), L"S1");
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
}

TEST_F(StreetTest, ALookAtAnUnfinishedStationLeavesThePresentOne)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    ActRefused(R"([["Escape"]])");
    Act(R"([["Key", 0]])");  // it is gone on with later
    End();
    m_world.SetUpStation("S1");
    GUI::ScreenC::Instance()->AnswerNext(2);
    // The unfinished station is shown, but nothing is measured from it, so S1 stays in force and
    // the end asks nothing.
    GoOnWithLine();
    TakeMessages();
    TPI::InstrumentSetupC inForce;
    EXPECT_TRUE(inForce.Get());
    EXPECT_EQ(inForce.GetStationId(), L"S1");
    End();
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>());
}

TEST_F(StreetTest, WhoHasLeftAnUnfinishedStationHasLeftTheOneBeforeAsWell)
{
    StartLine();
    m_world.SetUpStation("S1");
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    // The answer No says that the instrument has left the unfinished station. S2, set up after it,
    // stays in force; without such a setup nothing does, since the one from before that station is
    // out of date, too.
    for (const bool isSetUpSince : {true, false}) {
        GUI::ScreenC::Instance()->AnswerNext(Yes);  // it still stands there
        End();
        if (isSetUpSince) {
            // Makes S2 later than the sights that are stored.
            OS::ClockC::Get().Advance(1000);
            m_world.SetUpStation("S2");
        }
        GUI::ScreenC::Instance()->AnswerNext(No);
        GoOnWithLine();
        EXPECT_EQ(TPI::Sensor()->GetSetup().GetStationId(), isSetUpSince ? L"S2" : L"");
        MeasureBacksight(1030, "BM1");
        StoreKerb();
    }
}

TEST_F(StreetTest, WhoGoesOnWithAStationAndThenWithAnotherLineIsAskedAboutTheStationBefore)
{
    StartLine();
    MeasureBacksight(1030, "BM1");
    StoreKerb();
    End();
    m_world.SetUpStation("S1");
    // S1 was set up while the line was closed, yet Yes says that the instrument stands at the
    // unfinished station. L2 is then measured in the same run, and the question about the station
    // before has to wait until its end, where No leaves none in force.
    GUI::ScreenC::Instance()->AnswerNext(Yes);
    GoOnWithLine();
    MeasureForesight("TP1");
    Store();
    Act(R"([["Escape"], ["Escape"], ["Toggle", 1], ["Key", 0], ["Enter", 1, "L2"], ["Key", 0], ["Key", 0]])");
    Act(R"([["Enter", 1, "TP1"], ["Key", 0]])");
    MeasureStation(1090, "TP1", "TP2");
    GUI::ScreenC::Instance()->AnswerNext(No);
    End();
    TPI::InstrumentSetupC inForce;
    EXPECT_FALSE(inForce.Get()) << inForce.GetStationId().ToUtf8();
}

}  // namespace
