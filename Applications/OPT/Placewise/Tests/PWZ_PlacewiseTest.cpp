/*
 * Runs the whole application against a simulated site and instrument, the way a surveyor would use
 * it. The fixture places the instrument, the prisms and a control job; a test then sends key
 * presses and entries through Act, lets simulated time pass, and looks at the screen, the
 * messages, the job and the station in the instrument. Answers to questions have to be queued
 * before the step that raises them, and TakeMessages is called beforehand where older messages
 * would disturb the comparison. World and job are separate: placing a prism again under its name
 * moves the prism and leaves its known point where it was, which is how many tests make a target
 * that doesn't fit.
 */
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Borrowed.h"
#include "CPI_ConfigSetArchive.h"
#include "CPI_Sensor.h"
#include "CVT_Projection.h"
#include "GMP_Undefined.h"
#include "ODM_DbApplication.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbJob.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbProjection.h"
#include "ODM_DbResectionResultAccessor.h"
#include "ODM_DbTransformationSet.h"
#include "PWZ_Application.h"
#include "PWZ_Texts.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "TST_Screen.h"

#include <cmath>
#include <fstream>
#include <map>
#include <set>

namespace PWZ {
namespace {

constexpr int RETRY = 8, MANUAL = 32;  ///< answers to the questions of the search
// Title of the screen that a finished search ends on, and so what Wait looks for unless told
// otherwise.
constexpr const char* RESULTS = "Resection results";

/// An instrument that was carried to 1007, 995 on a site with four known prisms, and has no station.
class PlacewiseTest : public TST::ScreenTestC {
protected:
    PlacewiseTest()
    {
        MakeJob("Control");
        // Has to come before the first known prism, since the points go into whatever data job is
        // active at that moment.
        Activate("Control", ABL::AppSystemInfoC::JM_DataJob);
        m_world.PlaceStation(1007, 995, 100, 1.55, 1.1);
        // An empty name leaves the instrument without a station. Tests call this again between two
        // setups to start afresh.
        m_world.SetUpStation("");
        AddKnownPrism("T1", 1040, 1012, 101.2);
        AddKnownPrism("T2", 985, 1051, 103.4);
        AddKnownPrism("T3", 962, 974, 99.1);
        AddKnownPrism("S2", 1055.25, 990.12, 100.84);
    }

    // Looks up the active data job at each call. AddKnownPoint has it as default argument, so
    // after another job is activated the points go there.
    static ODM::DbDatabaseC* GetControlJob() { return GetJob(ABL::AppSystemInfoC::JM_DataJob); }

    static void AddKnownPoint(const char* id, double e, double n, double h, ODM::DbDatabaseC* job = GetControlJob())
    {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        // The height kind must agree with the value: a point without height is stored with no kind
        // at all, and so counts in plan only.
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local,
                                  GMP::IsNAN(h) ? SDI::CrsC::HK_None : SDI::CrsC::HK_Orthometric));
        // Takes north before east, the other way round than this method's own parameters.
        position.SetCoordinates(SDI::CoordinatePointC(n, e, h));
        ODM::DbTechnicalPointC::Create(job, ODM::DbAbstractPointC::Create(job, id), position);
    }

    static void UseControlJobWithoutHeights()
    {
        // The prisms of the fixture stay in the world, but S2 gets no point here, so its prism is
        // a stranger's in this job.
        ODM::DbDatabaseC::Create(GetJobsFolder(), ODM::DbDatabaseInfoC("Plan"));
        Activate("Plan", ABL::AppSystemInfoC::JM_DataJob);
        AddKnownPoint("T1", 1040, 1012, GMP::UNDEFINED);
        AddKnownPoint("T2", 985, 1051, GMP::UNDEFINED);
        AddKnownPoint("T3", 962, 974, GMP::UNDEFINED);
    }

    void AddKnownPrism(const char* id, double e, double n, double h)
    {
        // The same name for both, so a test can later move the prism alone by placing it once
        // more.
        m_world.PlacePrism(id, e, n, h);
        AddKnownPoint(id, e, n, h);
    }

    void StartSetup()
    {
        // Ends on the screen where the way of measuring is chosen. Key 0 there starts the search;
        // with control 2 toggled first, the prisms are measured by hand.
        Start(new Application, APP_ID);
        Act(R"([["Enter", 6, "ST1"], ["Enter", 7, "1.55"], ["Key", 0]])");
    }

    /// Until the instrument rests, or another screen is there.
    void Wait(const std::string& title = RESULTS)
    {
        // Two minutes of simulated time at most, a second at a time, so that the application gets
        // its timers in order. If the screen never comes, the check below reports the title that
        // is there instead.
        for (int second = 0; second < 120 && GetTitle() != title; ++second) {
            m_clock.Pass(1000);
        }
        EXPECT_EQ(GetTitle(), title);
    }

    void SearchAll()
    {
        StartSetup();
        Act(R"([["Key", 0]])");
        Wait("Prism 1");
        // Control 24 says that all prisms have the same reflector, so the rest are measured
        // without asking. The search is still running when this returns; answers for it can be
        // queued before Wait.
        Act(R"([["Toggle", 24], ["Key", 0]])");
    }

    /// Aimed by hand; until it counts, with its pictures.
    void MeasurePrism(const std::string& id, const std::string& reflectorHeight)
    {
        m_world.AimAt(id);
        Act(R"([["Enter", 321, ")" + reflectorHeight + R"("], ["Key", 0]])");
        // The key reads Measure again once the prism and its pictures are done. Time passes once
        // before the label is looked at.
        do {
            m_clock.Pass(100);
        } while (GetKeyLabel(GUI::F1) != "Measure");
    }

    static std::filesystem::path GetFolder(CPI::SensorC::FolderT kind)
    {
        StringC folder;
        EXPECT_EQ(CPI::Sensor()->GetPath(CPI::SensorC::DE_Internal, kind, folder), CPI::RC_OK);
        // Tests put format files here before the application has run, so the folder may not exist
        // yet.
        std::filesystem::create_directories(API::ToSystemPath(folder));
        return API::ToSystemPath(folder);
    }

    static void ExpectStation(const char* id, double e, double n, int dimensions = 3)
    {
        TPI::InstrumentSetupC setup;
        // A null id stands for an instrument without station; the coordinates are then not looked
        // at.
        EXPECT_EQ(setup.Get(), id != nullptr);
        EXPECT_EQ(setup.GetStationId(), StringC(id));
        if (id != nullptr) {
            EXPECT_NEAR(setup.GetStationPosition().GetEasting(), e, 1e-4);
            EXPECT_NEAR(setup.GetStationPosition().GetNorthing(), n, 1e-4);
            EXPECT_EQ(setup.GetStationPosition().GetNumOfDimensions(), dimensions);
        }
    }
};

TEST_F(PlacewiseTest, FindsItselfAmongStrangers)
{
    // From the station at (1007, 995) this prism is (3, 10) away, which is 10.4 m, and the next
    // one (-7, 45), which is 45.5 m. The message below has to name both distances.
    m_world.PlacePrism("Not ours", 1010, 1005, 100.3);
    m_world.PlacePrism("Nor this one", 1000, 1040, 101);
    m_world.AimAt("T1", 2);  // as levelling may leave the telescope
    SearchAll();
    // The strangers are reported during the wait, so the answer must be there before it.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Wait();
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(GetText(2), "995.000");
    EXPECT_EQ(GetText(3), "100.000");
    EXPECT_EQ(GetText(22), "Control");
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    EXPECT_TRUE(std::ranges::any_of(messages, [](const auto& message) {
        const std::string text = message.m_strText.ToUtf8();
        return text.starts_with("These prisms fit no control point") && text.find("(10.4 m away)") != text.npos &&
               text.find("(45.5 m away)") != text.npos;
    }));

    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8004});
    ExpectStation("ST1", 1007, 995);
    const auto record = ODM::DbApplicationC::Find(GetJob(), "Placewise");
    // Six prisms were measured, but the two strangers must not count as targets.
    EXPECT_EQ(ODM::DbResectionResultAccessorC(record->GetGenericResult()).GetTargetCount(), 4);
    EXPECT_EQ(ODM::DbResectionResultAccessorC(record->GetGenericResult()).GetControlJobName(), StringC("Control"));

    // From now on the instrument reads true bearings.
    m_world.AimAt("Not ours");
    SDI::OPTMeasDataC angles;
    TPI::Sensor()->GetAngles(angles);
    // The prism is 3 m east and 10 m north of the station, so its bearing is 0.2915. The
    // instrument can only read that if the new orientation has reached it.
    EXPECT_NEAR(angles.GetHz(), std::atan2(1010.0 - 1007.0, 1005.0 - 995.0), 1e-6);
}

TEST_F(PlacewiseTest, FindsItselfInTheJobThatItWroteBefore)
{
    // The job then holds each target as control point and as measured.
    StringC controlJob = "Control";
    // The same name is typed both times; the second station has to become ST1_1, as ST1 is taken
    // by then.
    for (const char* id : {"ST1", "ST1_1"}) {
        SearchAll();
        Wait();
        GUI::ScreenC::Instance()->AnswerNext(2);
        Act(R"([["Key", 0]])");
        ExpectStation(id, 1007, 995);
        auto setups = ODM::DbApplicationExtentC(GetJob()).Query();
        // Two setups are in the job on the second round, and the last one is the one just stored.
        setups.Last();
        EXPECT_EQ(ODM::DbResectionResultAccessorC(setups.Get()->GetGenericResult()).GetControlJobName(), controlJob);
        // With no data job active, the second round takes its known points from the job itself,
        // and the record then names no control job.
        controlJob = "";
        m_world.SetUpStation("");
        ABL::AppSystemInfoC::Instance()->ActivateJob(nullptr, ABL::AppSystemInfoC::eNone,
                                                     ABL::AppSystemInfoC::JM_DataJob);
    }
    // Measuring the targets twice must not have moved the control points.
    const auto control = ODM::DbTechnicalPointC::Find(GetJob(), "T1", SDI::PositionC::CCF_Control);
    EXPECT_EQ(control->GetPosition().GetEasting(), 1040.0);
}

/// One of another site that happens to have the same name: stations and sets stand on it.
TEST_F(PlacewiseTest, AKnownPointOfTheJobStaysWhereItIs)
{
    // Same name but other coordinates than in the control job, so the copy of T1 has to get a new
    // name. T2 below is in the job as a measured point only, far from the real one.
    AddKnownPoint("T1", 2000, 3000, 50, GetJob());
    const auto measured = StorePoint("T2", GetJob());
    SDI::PositionC position = measured->GetPosition();
    position.SetCoordinates(SDI::CoordinatePointC(2700, 1800, 50));
    measured->SetPosition(position);
    for (const char* station : {"ST1", "ST1_1"}) {
        SearchAll();
        Wait();
        // The messages of the search are thrown away, so that the first one taken below is that of
        // storing.
        GUI::ScreenC::Instance()->TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        Act(R"([["Key", 0]])");
        const std::string text = GUI::ScreenC::Instance()->TakeMessages().at(0).m_strText.ToUtf8();
        EXPECT_NE(text.find("T1 is stored as T1_1"), std::string::npos) << text;
        // Both sides are true or false together: the sentence on the station's name belongs in the
        // second round, when ST1 exists, and must be absent in the first.
        EXPECT_EQ(text.find("a point ST1 already. The station is stored as ST1_1") != std::string::npos,
                  station == std::string("ST1_1"))
            << text;
        ExpectStation(station, 1007, 995);
        m_world.SetUpStation("");
    }
    const auto getEasting = [](const char* id) {
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), id, SDI::PositionC::CCF_Control);
        // A missing point gives an undefined easting, so the same helper serves to show that a
        // point was not created.
        return point.IsNull() ? GMP::UNDEFINED : point->GetPosition().GetEasting();
    };
    EXPECT_EQ(getEasting("T1"), 2000.0);
    EXPECT_EQ(getEasting("T1_1"), 1040.0) << "the one that the station was computed from";
    // The second round finds T1_1 with the very coordinates it needs and uses it again, instead of
    // adding one more copy.
    EXPECT_TRUE(GMP::IsNAN(getEasting("T1_2")));
    EXPECT_TRUE(GMP::IsNAN(getEasting("T2"))) << "or what was measured wouldn't count any more";
    EXPECT_EQ(getEasting("T2_1"), 985.0);
}

/// Nobody would ever find out what the others show.
TEST_F(PlacewiseTest, OnlyPicturesOfTheStationsTargetsStay)
{
    // Compares the picture files on disk with the image records of the job each time it counts, so
    // that neither a file without record nor a record without file goes unnoticed.
    const auto countPictures = [] {
        const std::filesystem::recursive_directory_iterator files(GetJobsFolder().ToUtf8());
        const auto inJob = ODM::DbImgImageExtentC(GetJob()).Count();
        EXPECT_EQ(
            std::count_if(begin(files), end(files), [](const auto& file) { return file.path().extension() == ".jpg"; }),
            inJob);
        return inJob;
    };
    m_world.PlacePrism("Not ours", 1010, 1005, 100.3);
    SearchAll();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Wait();
    // Two pictures for each of the five prisms. Storing throws away the stranger's two and leaves
    // 8.
    EXPECT_EQ(countPictures(), 10);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(countPictures(), 8);

    SearchAll();
    Wait();
    Act(R"([["Key", 4], ["Key", 0]])");  // one more, and away in the middle of it
    End();
    // The second setup was never stored, so all its pictures have to go and those of the first
    // stay.
    EXPECT_EQ(countPictures(), 8);
}

TEST_F(PlacewiseTest, LeavingHalfwayKeepsTheOldStation)
{
    // Height 1.6 differs from the 1.55 that StartSetup types, so it shows below which of the two
    // the instrument has kept.
    m_world.PlaceStation(1000, 1000, 100, 1.6, 0.3);
    m_world.SetUpStation("OLD");
    SearchAll();
    Wait();
    Act(R"([["Key", 4]])");  // back to measuring, with four prisms to throw away
    EXPECT_EQ(GetTitle(), "Prism 5");
    // The first Escape asks before it throws a prism away: No leaves five as the next number, Yes
    // takes the fourth prism back.
    for (const int answer : {GUI::MessageDialogC::MBR_No, GUI::MessageDialogC::MBR_Yes}) {
        GUI::ScreenC::Instance()->AnswerNext(answer);
        // Escape counts as refused here, since it takes back a prism and leaves the screen open.
        ActRefused(R"([["Escape"]])");
        EXPECT_EQ(GetTitle(), answer == GUI::MessageDialogC::MBR_No ? "Prism 5" : "Prism 4");
    }
    // Three prisms are left, and each Escape takes one of them back without another answer being
    // queued.
    for (int i = 0; i < 3; ++i) {
        ActRefused(R"([["Escape"]])");
    }
    EXPECT_EQ(GetTitle(), "Prism 1");
    // With no prism left, Escape is accepted and closes the screen.
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Placewise");
    Act(R"([["Escape"], ["Escape"]])");
    ExpectStation("OLD", 1000, 1000);
    TPI::InstrumentSetupC setup;
    setup.Get();
    EXPECT_NEAR(setup.GetInstrumentHeight(), 1.6, 1e-6);  // and not the one typed
    // A setup that was given up must not leave a record in the job either.
    EXPECT_TRUE(ODM::DbApplicationExtentC(GetJob()).IsEmpty());
}

TEST_F(PlacewiseTest, AnInstrumentWithoutStationHasNoneAgainWhenTheUserLeaves)
{
    StartSetup();
    // While the setup runs, a station is in force that is only assumed, because the instrument had
    // none. It must be gone when the application ends.
    TPI::InstrumentSetupC assumed;
    EXPECT_TRUE(assumed.Get());
    End();
    ExpectStation(nullptr, 0, 0);

    Start(new Application, APP_ID);
    EXPECT_EQ(GetText(7), "") << "nobody has measured a height yet";
    CPI::BorrowedC::GiveBackAll();  // as the start after a power cut does
    ExpectStation(nullptr, 0, 0);
}

TEST_F(PlacewiseTest, AfterAPowerCutNobodyMeasuresUnaskedFromTheStationBefore)
{
    m_world.SetUpStation("OLD");
    StartSetup();
    CPI::BorrowedC::GiveBackAll();  // as the start after a power cut does
    // Kept before the application ends, so that the same doubtful setup can be put in force again
    // further down.
    const TPI::InstrumentSetupC inDoubt = TPI::Sensor()->GetSetup();
    EXPECT_EQ(inDoubt.GetStationId(), L"OLD");
    TakeMessages();
    // No answer is queued, so the question whether the instrument still stands in the same place
    // is not confirmed.
    EXPECT_FALSE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_ConfirmSamePlace});
    End();

    // Starts from the doubtful station once more. A new station set up over it must take the doubt
    // away, so that ConfirmStation no longer asks.
    TPI::InstrumentSetupC(inDoubt).PutInForce();
    SearchAll();
    Wait();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    ExpectStation("ST1", 1007, 995);
    TakeMessages();
    EXPECT_TRUE(TBL::ConfirmStation());
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>()) << "he has said where it stands";
}

TEST_F(PlacewiseTest, AStationThatWasOnlyAssumedGoesAlsoWhenTheInstrumentIsSilent)
{
    StartSetup();
    // The assumed station can't be taken back while the cable is out. It has to go once the
    // instrument is connected again.
    m_world.Connect(SIM::SE_Opt, false);
    End();
    m_world.Connect(SIM::SE_Opt, true);
    ExpectStation(nullptr, 0, 0);
}

TEST_F(PlacewiseTest, ComputesTheSameHeightWhileTheInstrumentIsSilent)
{
    SearchAll();
    Wait();
    m_world.Connect(SIM::SE_Opt, false);
    Act(R"([["Key", 6]])");
    EXPECT_EQ(GetTitle(), "Settings");
    // Confirming the settings computes the station again. That must not depend on the instrument,
    // or the height would change with the cable out.
    Act(R"([["Key", 0]])");  // computes anew
    EXPECT_EQ(GetText(3), "100.000");
}

TEST_F(PlacewiseTest, ComputesWithoutTheSetupThatWasTakenAwayMeanwhile)
{
    Start(new Application, APP_ID);
    // Takes the setup away after the application has started but before anything is typed. That is
    // why the steps of StartSetup and SearchAll are written out here.
    m_world.SetUpStation("");
    Act(R"([["Enter", 6, "ST1"], ["Enter", 7, "1.55"], ["Key", 0], ["Key", 0]])");
    Wait("Prism 1");
    Act(R"([["Toggle", 24], ["Key", 0]])");
    Wait();
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(GetText(3), "100.000");
}

TEST_F(PlacewiseTest, ATargetThatDoesNotFitIsLeftOut)
{
    // Moves the prism by 6 cm while its known point stays.
    m_world.PlacePrism("T2", 985.06, 1051, 103.4);  // somebody ran into it
    SearchAll();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Wait();
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_NE(GetText(1), "1007.000");
    TakeMessages();
    Act(R"([["Tab", 3]])");
    const auto rows = GetCtrl("#0")["rows"];
    int moved = -1;
    for (const auto& row : rows) {
        const bool isMoved = row["cells"][0] == "T2";
        // The third cell marks the moved target alone, although the station computed from all four
        // is drawn aside by it.
        EXPECT_EQ(row["cells"][2], isMoved ? "!" : "---") << row;
        moved = isMoved ? int(row["row"]) : moved;
    }
    // Key 2 passes to the next way of using a target; from full use, the third press arrives at
    // not using it.
    Act(R"([["Choose", "#0", )" + std::to_string(moved) + R"(], ["Key", 2], ["Key", 2], ["Key", 2]])");
    EXPECT_EQ(GetCtrl("#0")["rows"][moved]["cells"][1], "No");
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(1), "1007.000");

    // This answers the question before the target is removed. The one for storing is queued
    // further down, after the list has been checked.
    GUI::ScreenC::Instance()->AnswerNext(4);
    Act(R"([["Tab", 3], ["Key", 3]])");
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 3);
    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Key", 0]])");
    ExpectStation("ST1", 1007, 995);
}

TEST_F(PlacewiseTest, RobustWeightsDoNotVouchForThreeTargets)
{
    m_world.PlacePrism("T2", 985.09, 1051, 103.4);  // somebody ran into it
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "T3", "S2"}) {
        MeasurePrism(id, "0");
    }
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // Key 4 ends the measuring, key 2 switches to robust weights. With four targets these hold off
    // the one that was moved by 9 cm, and the station is right within 5 mm.
    Act(R"([["Key", 4], ["Key", 2]])");
    EXPECT_NEAR(std::stod(GetText(1)), 1007, 0.005);
    EXPECT_FALSE(GetCtrl(1).contains("beyond"));
    Act(R"([["Tab", 3]])");
    const auto rows = GetCtrl("#0")["rows"];
    const auto right = std::ranges::find_if(rows, [](const auto& row) { return row["cells"][0] == "S2"; });
    ASSERT_NE(right, rows.end());
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    GUI::ScreenC::Instance()->AnswerNext(4);
    // Removes a good target. The three that are left include the moved one, and nothing is left
    // over to show which of them is wrong.
    Act(R"([["Choose", "#0", )" + (*right)["row"].dump() + R"(], ["Key", 3], ["Tab", 0]])");
    EXPECT_GT(std::abs(std::stod(GetText(1)) - 1007), 0.01);
    // The station is now more than a centimetre off, so its coordinate must be marked, although
    // robust weights are still on: the key offers Standard as the other choice.
    EXPECT_TRUE(GetCtrl(1).contains("beyond"));
    EXPECT_EQ(GetKeyLabel(GUI::F3), "Standard");
}

/// They don't hold off each moved prism.
TEST_F(PlacewiseTest, AStationDrawnAsideLooksSoWithRobustWeights)
{
    m_world.PlaceStation(5020.5, 2002.25, 50, 1.55, 1.1);
    AddKnownPrism("K1", 5000, 2000, 50.5);
    AddKnownPrism("K2", 5040, 2003, 51.2);
    AddKnownPrism("K3", 5036, 2031, 52.7);
    AddKnownPrism("K4", 5002, 2034, 50.9);
    // Moved by 5 cm east and 6 cm north. In this layout the robust weights don't hold it off, so
    // the result is off by more than a centimetre and has to be marked as such.
    m_world.PlacePrism("K2", 5040.05, 2003.06, 51.2);
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"K1", "K2", "K3", "K4"}) {
        MeasurePrism(id, "0");
    }
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 4], ["Key", 2]])");
    EXPECT_GT(std::abs(std::stod(GetText(1)) - 5020.5), 0.01);
    EXPECT_TRUE(GetCtrl(1).contains("beyond"));
}

TEST_F(PlacewiseTest, AWrongReflectorHeightCostsThatPrismAlone)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    MeasurePrism("T1", "0");
    // The prism has no reflector height, so typing 0.06 puts this one height 6 cm wrong and leaves
    // its position in plan alone.
    MeasurePrism("T2", "0.06");
    MeasurePrism("T3", "0");
    MeasurePrism("S2", "0");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 4]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(GetTitle(), RESULTS);
    EXPECT_NE(GetText(3), "100.000");

    Act(R"([["Tab", 3]])");
    const auto rows = GetCtrl("#0")["rows"];
    // One wrong height must not bring the mark on the other three, so the first marked row has to
    // be T2.
    const auto wrong = std::ranges::find_if(rows, [](const auto& row) { return row["cells"][2] == "!"; });
    ASSERT_NE(wrong, rows.end());
    EXPECT_EQ((*wrong)["cells"][0], "T2");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Act(R"([["Choose", "#0", )" + (*wrong)["row"].dump() + R"(], ["Key", 3], ["Key", 4]])");
    // Three prisms are left after the removal, so the next one is the fourth.
    EXPECT_EQ(GetTitle(), "Prism 4");
    MeasurePrism("T2", "0");
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(3), "100.000");
    Act(R"([["Tab", 3]])");
    // T2 measured again counts as a target like the others.
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 4U);
}

TEST_F(PlacewiseTest, WithoutHeightsOnlyInPlan)
{
    UseControlJobWithoutHeights();
    SearchAll();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);  // S2 is left out
    Wait();
    EXPECT_EQ(GetText(3), "");
    TakeMessages();
    // Answers are used in the order they are queued: this one goes to message 5036, the next to
    // 8004.
    GUI::ScreenC::Instance()->AnswerNext(4);  // go on without height
    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{5036, 8004}));
    // Two dimensions: the station is stored in plan, without an invented height.
    ExpectStation("ST1", 1007, 995, 2);
}

/// Also where no height tells it apart from the others.
TEST_F(PlacewiseTest, ATargetThatWasSwitchedOffStaysOffWithMoreTargets)
{
    UseControlJobWithoutHeights();
    // Makes four points without heights, so that S2 can join as a known target later.
    AddKnownPoint("S2", 1055.25, 990.12, GMP::UNDEFINED);
    m_world.PlacePrism("T2", 985.04, 1051, 103.4);  // moved since
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "T3"}) {
        MeasurePrism(id, "0");
    }
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 4], ["Tab", 3]])");
    // Reads the list anew at each call, since the row of T2 and its state can change between two
    // presses.
    const auto getRow = [this] {
        const auto rows = GetCtrl("#0")["rows"];
        return *std::ranges::find_if(rows, [](const auto& row) { return row["cells"][0] == "T2"; });
    };
    // Presses until the target is off, at most three times, as the number of steps depends on how
    // it was being used.
    for (int press = 0; press < 3 && getRow()["cells"][1] != "No"; ++press) {
        Act(R"([["Choose", "#0", )" + getRow()["row"].dump() + R"(], ["Key", 2]])");
    }
    ASSERT_EQ(getRow()["cells"][1], "No");
    Act(R"([["Key", 4]])");
    MeasurePrism("S2", "0");
    Act(R"([["Key", 4], ["Tab", 3]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    // The fourth prism makes the application match and compute once more. T2 is 4 cm off, so
    // 1007.000 below comes out only if it is still switched off.
    EXPECT_EQ(getRow()["cells"][1], "No");
    Act(R"([["Tab", 0]])");
    EXPECT_EQ(GetText(1), "1007.000");
}

TEST_F(PlacewiseTest, SaysWhichPrismsAreOneTooMany)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (int i = 0; i < 11; ++i) {
        const std::string id = "N" + std::to_string(i);
        // The prisms lie on a spiral around the station: number 0 at 20 m due north, number 10 at
        // 50 m and bearing 5.0. No two are at the same distance.
        AddKnownPrism(id.c_str(), 1007 + (20 + 3 * i) * std::sin(0.5 * i), 995 + (20 + 3 * i) * std::cos(0.5 * i), 101);
        MeasurePrism(id, "0");
    }
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    TakeMessages();
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), RESULTS);
    // Eleven prisms are measured and ten can be used, so the user is told of the one left out.
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8006});
    EXPECT_EQ(GetText(1), "1007.000");

    // It takes the place of one that no longer counts.
    const auto first = ODM::DbTechnicalPointC::Find(GetControlJob(), "N0", SDI::PositionC::CCF_Control);
    SDI::PositionC position = first->GetPosition();
    // As a measured point, N0 no longer counts once the setting below leaves such points out. The
    // list stays at ten only if the prism left out before was kept and moves up.
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    first->SetPosition(position);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 6], ["Toggle", 2], ["Key", 0], ["Tab", 3]])");
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 10U);
}

TEST_F(PlacewiseTest, AStationNeedsAnIdAndAnInstrumentHeight)
{
    Start(new Application, APP_ID);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    // An id of blanks alone is as good as none and gets 5024. Blanks around an id are cut off;
    // that one is accepted, and the missing height is then refused with 8002.
    Act(R"([["Enter", 6, "  "], ["Key", 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Enter", 6, " ST1 "], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{5024, 8002}));
    EXPECT_EQ(GetText(6), "ST1");
    Act(R"([["Enter", 7, "1.55"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Placewise");
}

TEST_F(PlacewiseTest, ALookAtTheSettingsKeepsTheWayOfMeasuring)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 6], ["Escape"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Prism 1") << "and not the search";
}

TEST_F(PlacewiseTest, ControlJobThatCannotServe)
{
    // Gives a job a coordinate system whose false easting alone varies, so two jobs agree or
    // differ by that one number.
    const auto addSystem = [](ODM::DbDatabaseC* job, double falseEasting) {
        CVT::ProjectionC grid;
        grid.kind = CVT::ProjectionC::PK_TransverseMercator;
        grid.falseE = falseEasting;
        const auto ellipsoid = ODM::DbEllipsoidC::Create(job, "WGS84");
        ellipsoid->SetSemiMajorAxis(6378137.0);
        ellipsoid->SetFlattening(1.0 / 298.257223563);
        const auto projection = ODM::DbProjectionC::Create(job, "Grid");
        projection->SetProjection(grid);
        const auto system = ODM::DbTransformationSetC::Create(job, job->GetJobName());
        system->SetEllipsoid(ellipsoid);
        system->SetProjection(projection);
        job->GetJob()->SetCoordinateSystem(system);
    };
    // The job and Control have the same system and go together. Other grid gets 500000 instead of
    // 1000 and has to be refused.
    addSystem(GetJob(), 1000.0);
    addSystem(GetControlJob(), 1000.0);
    MakeJob("Empty");
    MakeJob("Bench marks");
    Activate("Bench marks", ABL::AppSystemInfoC::JM_DataJob);
    // Has a height but no position in plan, so the job isn't empty and still can't place a
    // station.
    AddKnownPoint("BM1", GMP::UNDEFINED, GMP::UNDEFINED, 100);
    MakeJob("Other grid");
    Activate("Other grid", ABL::AppSystemInfoC::JM_DataJob);
    addSystem(GetControlJob(), 500000.0);

    Activate("Control", ABL::AppSystemInfoC::JM_DataJob);
    Start(new Application, APP_ID);
    GUI::ScreenC::Instance()->AnswerNext(2);
    Act(R"([["Enter", 6, "ST1"], ["Enter", 7, "1.55"], ["Choose", 23, "Other grid"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Station");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8002});
    // A refused choice must leave the former control job active.
    EXPECT_EQ(GetControlJob()->GetJobName(), StringC("Control"));
    for (const char* calls :
         {R"([["Choose", 23, "Empty"], ["Key", 0]])", R"([["Choose", 23, "Bench marks"], ["Key", 0]])"}) {
        GUI::ScreenC::Instance()->AnswerNext(2);
        Act(calls);
        EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8002}) << calls;
    }
    Act(R"([["Choose", 23, "Control"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Placewise");
}

TEST_F(PlacewiseTest, TwoPointsAtOnePlace)
{
    // Exactly the place of T1, so no measurement can tell the two apart. The user hears of it once
    // and not for each computation.
    AddKnownPoint("Bolt 7", 1040, 1012, 101.2);
    SearchAll();
    GUI::ScreenC::Instance()->AnswerNext(2);
    Wait();
    const auto messages = TakeMessages();
    EXPECT_EQ(std::ranges::count(messages, 8005U), 1);
    EXPECT_EQ(GetText(1), "1007.000");
}

TEST_F(PlacewiseTest, PointsNamedLikeTheReflectors)
{
    MakeJob("Numbers");
    Activate("Numbers", ABL::AppSystemInfoC::JM_DataJob);
    // Clockwise they are found as 1, 2, 3, 4.
    AddKnownPoint("2", 1055.25, 990.12, 100.84);
    AddKnownPoint("3", 962, 974, 99.1);
    AddKnownPoint("4", 985, 1051, 103.4);
    AddKnownPoint("1", 1040, 1012, 101.2);
    SearchAll();
    Wait();
    Act(R"([["Tab", 3]])");
    // Remembered by name, as the row may be another one after the next computation.
    const std::string point = GetCtrl("#0")["rows"][1]["cells"][0];
    Act(R"([["Choose", "#0", 1], ["Key", 2], ["Key", 2], ["Key", 2]])");  // not used
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Prism 5");
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), RESULTS);
    Act(R"([["Tab", 3]])");
    const auto list = GetCtrl("#0");
    EXPECT_EQ(list["rows"].size(), 4);
    // Going back to measuring and returning computes again. The switched-off target has to stay
    // off, and none of the others may be taken for it.
    for (const auto& row : list["rows"]) {
        EXPECT_EQ(row["cells"][1], row["cells"][0] == point ? "No" : "3D");
    }
}

TEST_F(PlacewiseTest, InBothFaces)
{
    // An error of 0.0005 is about 19 mm at the 37 m to T1. Exact coordinates come out only if the
    // errors cancel between the two faces.
    m_world.SetAxisErrors(0.0005, 0.0003, 0.0);
    StartSetup();
    // Control 1 of the settings turns on measuring in both faces.
    Act(R"([["Key", 6], ["Toggle", 1], ["Key", 0], ["Key", 0]])");
    Wait("Prism 1");
    Act(R"([["Toggle", 24], ["Key", 0]])");
    Wait();
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(GetText(3), "100.000");
}

TEST_F(PlacewiseTest, TheOtherFaceIsThatOfThePrismWhoseDistanceIsStored)
{
    m_world.SetAxisErrors(0.0005, 0.0003, 0.0);
    StartSetup();
    Act(R"([["Key", 6], ["Toggle", 1], ["Key", 0], ["Toggle", 2], ["Key", 0]])");
    m_world.AimAt("T1");
    // Key 1 measures the distance, key 2 stores it. The telescope is turned to T2 in between, yet
    // the second face has to be measured to T1, where the distance came from.
    Act(R"([["Enter", 321, "0"], ["Key", 1]])");
    m_clock.Pass(3000);
    m_world.AimAt("T2");
    Act(R"([["Key", 2]])");
    // Leaves time for the instrument to turn over and measure T1 by itself.
    m_clock.Pass(20'000);
    ASSERT_EQ(GetTitle(), "Prism 2");
    MeasurePrism("T2", "0");
    MeasurePrism("T3", "0");
    Act(R"([["Key", 4]])");
    // A second face taken at T2 would have spoilt the first target and with it this coordinate.
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(GetText(3), "100.000");
}

TEST_F(PlacewiseTest, WithoutAPrismTheOtherFaceIsAimedAtByHand)
{
    constexpr int spot = 1;
    m_world.PlacePrism("T1", 1040, 1012, 101.2, spot);
    m_world.PlacePrism("T2", 985, 1051, 103.4, spot);
    m_world.PlacePrism("T3", 962, 974, 99.1, spot);
    m_world.SetAxisErrors(0.0005, 0.0003, 0.0);
    StartSetup();
    Act(R"([["Key", 6], ["Toggle", 1], ["Key", 0], ["Toggle", 2], ["Key", 0], ["Choose", 388, "Reflectorless"]])");
    for (const char* const id : {"T1", "T2", "T3"}) {
        const std::string before = GetTitle();
        // Checks before each press that the prism number hasn't moved on. Of the five presses for
        // a target, only the last may complete it.
        const auto measure = [&](const char* prism, int face) {
            EXPECT_EQ(GetTitle(), before);
            m_world.AimAt(prism, face);
            Act(R"([["Key", 0]])");
            m_clock.Pass(5000);
        };
        measure(id, 1);
        measure(id, 1);    // who forgets to turn it over hasn't measured both
        measure("S2", 2);  // nor has who goes on to the next one
        // The second face fails once. The first face must survive that, so that the next press is
        // enough.
        m_world.Fail(3);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        measure(id, 2);
        measure(id, 2);
        EXPECT_NE(GetTitle(), before);
    }
    EXPECT_EQ(ODM::DbImgImageExtentC(GetJob()).Count(), 6) << "two of each, as with prisms";
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(GetText(3), "100.000");
    const std::string orientation = GetText(4);
    // Leaves the page and comes back, so that the orientation is shown afresh while the telescope
    // is in the second face.
    Act(R"([["Tab", 1], ["Tab", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetText(4), orientation) << "the telescope is still turned over";
}

TEST_F(PlacewiseTest, LogSettingsStayAndOlderSettingsAreKept)
{
    // Writes settings as version 1 stored them. The archive is a plain sequence, so number, types
    // and order of the values must stay as they are here.
    CPI::ConfigSetArchiveC older(APP_ID, 1);
    older.SetVersionNumber(1);
    for (const bool isOn : {true, false, false}) {
        older.Write(isOn);
    }
    older.Write(static_cast<unsigned short>(2));
    older.Write(false);
    for (const double tolerance : {0.001, 0.03, 0.04}) {
        older.Write(tolerance);
    }
    older.Write(false);
    older.Write(true);
    ASSERT_TRUE(older.Store());
    std::ofstream(GetFolder(CPI::SensorC::ftFormats) / "Station.frt") << "Station";

    StartSetup();
    Act(R"([["Key", 6]])");
    // The first value written above. It shows that the old settings were read and not replaced by
    // defaults.
    EXPECT_EQ(GetCtrl(1)["value"], true);
    Act(R"([["Tab", 2]])");
    // Version 1 had nothing about a log, so it has to be off.
    EXPECT_EQ(GetCtrl("#0")["value"], false);
    Act(R"([["Toggle", "#0"], ["Enter", "#1", "Setup.txt"], ["Choose", "#2", "Station.frt"], ["Key", 0]])");
    End();

    StartSetup();
    Act(R"([["Key", 6], ["Tab", 2]])");
    EXPECT_EQ(GetCtrl("#0")["value"], true);
    EXPECT_EQ(GetText("#1"), "Setup.txt");
    EXPECT_EQ(GetText("#2"), "Station.frt");
    // What is typed and then left with Escape must not be kept, so the next look shows Setup.txt
    // again.
    Act(R"([["Enter", "#1", "Other.txt"], ["Escape"]])");
    Act(R"([["Key", 6], ["Tab", 2]])");
    EXPECT_EQ(GetText("#1"), "Setup.txt");
}

TEST_F(PlacewiseTest, TheLogGetsTheStationAndItsTargets)
{
    const auto format = GetFolder(CPI::SensorC::ftFormats) / "Short.frt";
    // One line for each point, with id, easting and height, which makes the five lines expected
    // below.
    std::ofstream(format) << "[Point]\n{Id} {Easting} {Height}\n";
    StartSetup();
    Act(R"([["Key", 6], ["Tab", 2], ["Toggle", "#0"], ["Enter", "#1", "Stations"], ["Choose", "#2", "Short.frt"]])");
    Act(R"([["Key", 0]])");
    // The log settings have to outlast the end of the application, as the station is set up in a
    // new run.
    End();
    SearchAll();
    Wait();
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages().size(), 1U);
    // The name was typed without extension, which the application adds.
    const auto log = GetFolder(CPI::SensorC::ftUserAscii) / "Stations.txt";
    // The order of the targets doesn't matter, but a line written twice would show.
    std::multiset<std::string> lines;
    std::ifstream file(log);
    for (std::string line; std::getline(file, line);) {
        lines.insert(line);
    }
    EXPECT_EQ(lines, (std::multiset<std::string>{"S2 1055.250 100.840", "ST1 1007.000 100.000", "T1 1040.000 101.200",
                                                 "T2 985.000 103.400", "T3 962.000 99.100"}));

    // The station counts also when the log can't be written, and the user knows it.
    std::filesystem::remove(format);
    SearchAll();
    Wait();
    TakeMessages();
    // Two messages come this time, first the one about the log and then that of the stored
    // station.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_EQ(messages.size(), 2U);
    const std::string missing = messages.front().m_strText.ToUtf8();
    // The message must name the station, all its targets and the format that is gone, so that the
    // user knows what the log lacks.
    for (const char* name : {"ST1_1", "T1", "T2", "T3", "S2", "Short.frt"}) {
        EXPECT_NE(missing.find(name), std::string::npos) << missing;
    }
    ExpectStation("ST1_1", 1007, 995);
}

TEST_F(PlacewiseTest, WhatIsCorrectedAfterwardsHoldsForMoreTargets)
{
    SearchAll();
    Wait();
    // The instrument really stands at 1.55. An empty entry after 1.65 is not accepted, and the
    // value before it stays.
    Act(R"([["Tab", 1], ["Enter", 7, "1.65"], ["Enter", 7, ""]])");
    EXPECT_EQ(GetText(7), "1.650") << "a station has one";
    // Types a scale of 1000 and then 0 again. Nothing of the first may remain, or the easting
    // below would be off.
    Act(R"([["Focus", 8], ["Key", 3], ["Enter", 1, "1000"], ["Key", 0], ["Key", 3], ["Enter", 1, "0"], ["Key", 0]])");
    Act(R"([["Tab", 0], ["Key", 4], ["Key", 4]])");
    EXPECT_EQ(GetTitle(), RESULTS);
    EXPECT_EQ(GetText(1), "1007.000");
    // The instrument height is 10 cm more than the real one, so the station comes out 10 cm lower.
    EXPECT_EQ(GetText(3), "99.900");
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    // The correction must also reach the measurements that are stored with the targets. Points
    // without a measurement, such as the copies of the control points, are passed over.
    for (auto measured = ODM::DbTechnicalPointExtentC(GetJob()).Query(); !measured.IsAtEnd(); measured.Next()) {
        if (const auto measurement = measured.Get()->GetMeasurement(); !measurement.IsNull()) {
            EXPECT_NEAR(measurement->GetMeasData().GetInstrumentHeight(), 1.65, 1e-6);
        }
    }
}

TEST_F(PlacewiseTest, ByHandWhereTheInstrumentFindsNothing)
{
    m_world.RemovePrisms();
    StartSetup();
    // The first failure is answered with another search and the second with measuring by hand, so
    // the question comes twice.
    GUI::ScreenC::Instance()->AnswerNext(RETRY);
    GUI::ScreenC::Instance()->AnswerNext(MANUAL);
    Act(R"([["Key", 0]])");
    for (int second = 0; second < 60; ++second) {
        m_clock.Pass(1000);
    }
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8003, 8003}));
    for (const auto& [id, e, n, h] :
         {std::tuple("T1", 1040.0, 1012.0, 101.2), std::tuple("T2", 985.0, 1051.0, 103.4)}) {
        m_world.PlacePrism(id, e, n, h);
        m_world.AimAt(id);
        Act(R"([["Key", 0]])");
        do {
            m_clock.Pass(100);
        } while (GetScreen()["keys"][0]["label"] != "Measure");  // by then the prism counts, with its pictures
    }
    EXPECT_EQ(GetTitle(), "Prism 3");
    // Two prisms are enough here, as their points have heights and the heights differ.
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), RESULTS);
    EXPECT_EQ(GetText(1), "1007.000");
}

/// As the map of the results offers.
TEST_F(PlacewiseTest, KnownPointsThatAreCorrectedAfterwardsCount)
{
    // Looks the point up at each use, since a point may be deleted and created again under the
    // same name.
    const auto find = [](const char* id) {
        return ODM::DbTechnicalPointC::Find(GetControlJob(), id, SDI::PositionC::CCF_Control);
    };
    const auto typeEasting = [&](double easting) {
        SDI::PositionC position = find("T1")->GetPosition();
        position.SetEasting(easting);
        find("T1")->SetPosition(position);
    };
    // T1 is 5 cm wrong in the job while its prism is right, so the first result has to be off.
    typeEasting(1040.05);
    SearchAll();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Wait();
    EXPECT_NE(GetText(1), "1007.000");
    typeEasting(1040.0);
    // Going to another page and back is enough for the corrected point to count; no prism is
    // measured again.
    Act(R"([["Tab", 4], ["Tab", 0]])");
    EXPECT_EQ(GetText(1), "1007.000");

    find("S2")->Delete();
    // Deleted and created again, T2 is another record with the same name. The stored station must
    // find the new one.
    find("T2")->Delete();
    AddKnownPoint("T2", 985, 1051, 103.4);
    // The known points have changed since the result was shown, so the first press computes and
    // shows it, and the second one stores.
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), RESULTS) << "he sees the new station first";
    Act(R"([["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    ExpectStation("ST1", 1007, 995);
    const auto copy = ODM::DbTechnicalPointC::Find(GetJob(), "T2", SDI::PositionC::CCF_Control);
    EXPECT_EQ(copy->GetPosition().GetEasting(), 985.0);
}

TEST_F(PlacewiseTest, APrismWhosePointIsTypedAnewNeedNotBeMeasuredAgain)
{
    // Turns to the page with the targets before it counts them, so the screen is on that page
    // afterwards.
    const auto countTargets = [this] {
        Act(R"([["Tab", 3]])");
        return GetCtrl("#0")["rows"].size();
    };
    SearchAll();
    Wait();
    ODM::DbTechnicalPointC::Find(GetControlJob(), "T2", SDI::PositionC::CCF_Control)->Delete();
    EXPECT_EQ(countTargets(), 3U);
    Act(R"([["Key", 4]])");
    AddKnownPoint("T2", 985, 1051, 103.4);
    // Nothing was measured in between. The prism of T2 must have been kept while its point was
    // missing, and count again now.
    Act(R"([["Key", 4]])");
    EXPECT_EQ(countTargets(), 4U);
}

/// Whoever looks what they do without the measured ones has these again afterwards.
TEST_F(PlacewiseTest, OtherPointsCountOnTheResultsAtOnce)
{
    const auto measured = ODM::DbTechnicalPointC::Find(GetControlJob(), "S2", SDI::PositionC::CCF_Control);
    SDI::PositionC position = measured->GetPosition();
    // As a measured point, 2 cm away from its prism, S2 spoils the result a little and can be left
    // out by a setting.
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetEasting(position.GetEasting() + 0.02);
    measured->SetPosition(position);
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "T3", "S2"}) {
        MeasurePrism(id, "0");
    }
    Act(R"([["Key", 4]])");
    const std::string withAll = GetText(1);
    EXPECT_NE(withAll, "1007.000");
    // Sets the scale on the second page and returns to the first.
    const auto typeScale = [](const char* ppm) {
        Act(R"([["Tab", 1], ["Focus", 8], ["Key", 3], ["Enter", 1, ")" + std::string(ppm) +
            R"("], ["Key", 0], ["Tab", 0]])");
    };
    typeScale("300");
    GUI::ScreenC::Instance()->SetAnswerAll(true);  // one fits no control point
    // Control 2 of the settings leaves the measured points out. The prism at S2 then has no point,
    // and the other three give the exact station.
    Act(R"([["Key", 6], ["Toggle", 2], ["Key", 0]])");
    typeScale("0");
    EXPECT_EQ(GetText(1), "1007.000");
    Act(R"([["Key", 4], ["Key", 4]])");  // as if there were another prism
    EXPECT_EQ(GetText(1), "1007.000");
    Act(R"([["Key", 6], ["Toggle", 2], ["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(GetTitle(), RESULTS);
    // Compared with the text from the beginning: only if S2 counts again exactly as before are the
    // two equal.
    EXPECT_EQ(GetText(1), withAll);
}

TEST_F(PlacewiseTest, HeightsThatAreTypedAfterwardsCount)
{
    // Changes the known point of each of the four prisms in the control job and stores it back.
    const auto forEach = [](const auto& change) {
        for (const char* id : {"T1", "T2", "T3", "S2"}) {
            const auto point = ODM::DbTechnicalPointC::Find(GetControlJob(), id, SDI::PositionC::CCF_Control);
            SDI::PositionC position = point->GetPosition();
            change(id, position);
            point->SetPosition(position);
        }
    };
    std::map<std::string, double> heights;
    forEach([&](const char* id, SDI::PositionC& position) {
        // Kept by name, so that each point gets its own height back later.
        heights[id] = position.GetHeight();
        position.SetHeight(GMP::UNDEFINED, SDI::CrsC::HK_None);
    });
    SearchAll();
    Wait();
    EXPECT_EQ(GetText(3), "");
    forEach(
        [&](const char* id, SDI::PositionC& position) { position.SetHeight(heights[id], SDI::CrsC::HK_Orthometric); });
    Act(R"([["Tab", 4], ["Tab", 0]])");
    EXPECT_EQ(GetText(3), "100.000");
}

TEST_F(PlacewiseTest, AHeightThatIsTypedBeforeTheNextPrismCounts)
{
    const auto setHeight = [](double height, int kind) {
        const auto point = ODM::DbTechnicalPointC::Find(GetControlJob(), "T1", SDI::PositionC::CCF_Control);
        SDI::PositionC position = point->GetPosition();
        position.SetHeight(height, kind);
        point->SetPosition(position);
    };
    const auto getUsage = [this] {
        Act(R"([["Tab", 3]])");
        const auto rows = GetCtrl("#0")["rows"];
        const auto row = std::ranges::find_if(rows, [](const auto& each) { return each["cells"][0] == "T1"; });
        return (*row)["cells"][1];
    };
    // With no height kind the value 0.0 is not a height, and T1 has to count in plan only.
    setHeight(0.0, SDI::CrsC::HK_None);
    SearchAll();
    Wait();
    EXPECT_EQ(getUsage(), "2D");
    Act(R"([["Key", 4]])");
    // Typed while the application waits for the next prism. Going back to the results must bring
    // T1 up to 3D without measuring it again.
    setHeight(101.2, SDI::CrsC::HK_Orthometric);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(getUsage(), "3D");
}

/// What an earlier station saw there says where the prism was then.
TEST_F(PlacewiseTest, ADeletedPointIsNotReplacedByASightOfIt)
{
    for (int station = 0; station < 2; ++station) {
        SearchAll();
        Wait();
        // Only the first station is stored. Its job then serves as control job for the second, and
        // holds each target as control point and as measured.
        if (station == 0) {
            GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
            Act(R"([["Key", 0]])");
            m_world.SetUpStation("");
            ABL::AppSystemInfoC::Instance()->ActivateJob(nullptr, ABL::AppSystemInfoC::eNone,
                                                         ABL::AppSystemInfoC::JM_DataJob);
        }
    }
    ODM::DbTechnicalPointC::Find(GetJob(), "T1", SDI::PositionC::CCF_Control)->Delete();
    Act(R"([["Tab", 3]])");
    // A measured T1 is still in the job. If it took the place of the deleted point, there would be
    // four rows.
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 3U);
}

TEST_F(PlacewiseTest, APrismMeasuredAgainHasItsNewHeight)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* height : {"1.5", "0.1", "0"}) {  // forgotten, mistyped, right
        MeasurePrism("T1", height);
        MeasurePrism("T2", height);
        // The number stays at three in each round, so a prism measured again replaces its earlier
        // measurement. The height below is right only if the last reflector height counts.
        EXPECT_EQ(GetTitle(), "Prism 3");
    }
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), RESULTS);
    EXPECT_EQ(GetText(3), "100.000");
}

/// Its constant is in the distance: centimetres for some.
TEST_F(PlacewiseTest, APrismMeasuredAgainHasItsNewType)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0], ["Choose", 388, "Mini prism"]])");
    MeasurePrism("T1", "0");
    Act(R"([["Choose", 388, "Round prism"]])");
    MeasurePrism("T1", "0");
    MeasurePrism("T2", "0");
    // Three measurements but two prisms: the second one to T1 replaces the first, although the
    // type differs.
    EXPECT_EQ(GetTitle(), "Prism 3");
    Act(R"([["Key", 4]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    const auto target = ODM::DbTechnicalPointC::Find(GetJob(), "T1", SDI::PositionC::CCF_Measured);
    ASSERT_FALSE(target.IsNull());
    // The constant of the round prism. The stored measurement must not keep that of the mini
    // prism.
    EXPECT_EQ(target->GetMeasurement()->GetMeasData().GetReflectorConstant(), 0.0);
}

/// Told that it fits no point, the user puts it right.
TEST_F(PlacewiseTest, APrismThatStoodBesideItsPointIsMeasuredAgain)
{
    m_world.PlacePrism("T2", 985.12, 1051, 103.4);
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "T3", "S2"}) {
        MeasurePrism(id, "0");
    }
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 4], ["Tab", 3]])");
    // T2 stands 12 cm beside its point and is left out of the computation.
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 3U);
    Act(R"([["Key", 4]])");
    m_world.PlacePrism("T2", 985, 1051, 103.4);
    MeasurePrism("T2", "0");
    // A prism 8 cm beside T3, which was measured well before. The new sight must neither push out
    // the good one nor become a further target.
    m_world.PlacePrism("Beside T3", 962.08, 974, 99.1);
    MeasurePrism("Beside T3", "0");
    EXPECT_EQ(GetTitle(), "Prism 5") << "none is lost, and none counts twice";
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(1), "1007.000") << "T3 fitted";
    Act(R"([["Tab", 3]])");
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 4U);
}

TEST_F(PlacewiseTest, PrismsMeasuredByHandOutlastAPowerCut)
{
    // Only 5 m from the station, at (3, 4). A small turn of the instrument hardly moves it, which
    // makes it the hardest prism to judge by.
    AddKnownPrism("Near", 1010, 999, 100.6);
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "Near"}) {
        MeasurePrism(id, "0");
    }
    // Reads what the application has on disk about the measured prisms. Storing it again after the
    // application has ended puts back the state that a power cut would leave.
    CPI::ConfigSetArchiveC onDisk(APP_ID, 101);
    EXPECT_TRUE(onDisk.Load());
    const struct {
        const char* m_szName;
        double m_dMoved, m_dTwisted;
        const char* m_szTitle;
    } cases[] = {
        {"where it stood", 0.0, 0.0, "Prism 4"},
        {"carried", 0.1, 0.0, "Prism 2"},
        {"twisted by the new battery: the near prism moves by 6 mm only", 0.0, 0.0012, "Prism 2"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        End();
        // Has to come after the end, or the application could write over it.
        EXPECT_TRUE(onDisk.Store());
        m_world.PlaceStation(1007 + c.m_dMoved, 995, 100, 1.55, 1.1 + c.m_dTwisted);
        m_world.SetUpStation("");
        StartSetup();
        Act(R"([["Key", 0]])");
        // S2 is not among the three remembered prisms, so it can't show whether the instrument
        // still stands as before.
        MeasurePrism("S2", "0");
        EXPECT_EQ(GetTitle(), "Prism 2") << "nothing tells yet where the instrument stands";
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        ActRefused(R"([["Escape"]])");  // the prism is taken back
        MeasurePrism("Near", "0");
        EXPECT_EQ(GetTitle(), c.m_szTitle);
        MeasurePrism("S2", "0");
        Act(R"([["Key", 4]])");
        EXPECT_NEAR(std::stod(GetText(1)), 1007 + c.m_dMoved, 1e-4);
        EXPECT_EQ(GetText(3), "100.000");
    }
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 0]])");
    StartSetup();
    Act(R"([["Key", 0]])");
    MeasurePrism("Near", "0");
    // Nothing was put back on disk this time. The stored station has made the remembered prisms
    // void.
    EXPECT_EQ(GetTitle(), "Prism 2") << "a station was set up meanwhile";
}

TEST_F(PlacewiseTest, PrismsOfAStoredStationLeaveItsPictures)
{
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"T1", "T2", "T3"}) {
        MeasurePrism(id, "0");
    }
    Act(R"([["Key", 4]])");
    m_world.Connect(SIM::SE_Opt, false);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    // With the cable out the station is written to the job but can't reach the instrument, so the
    // application stays open with its prisms still on disk.
    Act(R"([["Key", 0]])");  // stored, and not in force yet
    const auto countPictures = [] { return ODM::DbImgImageExtentC(GetJob()).Count(); };
    EXPECT_EQ(countPictures(), 6);
    CPI::ConfigSetArchiveC onDisk(APP_ID, 101);
    EXPECT_TRUE(onDisk.Load());
    End();
    EXPECT_TRUE(onDisk.Store());  // as if the battery had fallen out before
    m_world.Connect(SIM::SE_Opt);
    StartSetup();
    Act(R"([["Key", 0]])");
    MeasurePrism("T1", "0");
    // The remembered prisms are taken over, as T1 is where it was.
    EXPECT_EQ(GetTitle(), "Prism 4");
    End();
    // Leaving throws away the pictures of an unfinished setup, but these six belong to the stored
    // station and have to stay.
    EXPECT_EQ(countPictures(), 6);
}

TEST_F(PlacewiseTest, WhatIsChosenAfterTheCableWasOutIsStoredToo)
{
    SearchAll();
    Wait();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    m_world.Connect(SIM::SE_Opt, false);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), RESULTS) << "stored, and not in force yet";
    m_world.Connect(SIM::SE_Opt);
    // The height is switched off after the station was already stored. Pressing the key again must
    // store what is shown now, under a new name, and not just put the first station in force.
    Act(R"([["Toggle", 5], ["Key", 0]])");
    constexpr int withoutHeight = 2;
    ExpectStation("ST1_1", 1007, 995, withoutHeight);
    const auto stored = ODM::DbTechnicalPointC::Find(GetJob(), "ST1_1", SDI::PositionC::CCF_Reference);
    ASSERT_FALSE(stored.IsNull());
    EXPECT_EQ(stored->GetPosition().GetNumOfDimensions(), withoutHeight);
}

// The reflector height is not on the map page, so its control reads as missing until the question
// brings the page with it to the front.
TEST_F(PlacewiseTest, TheMapGivesWayToWhatTheUserIsAsked)
{
    SearchAll();
    Act(R"([["Toggle", 24], ["Tab", 1]])");  // each prism has its own reflector after all
    for (int second = 0; second < 60 && GetText(321) == "missing"; ++second) {
        m_clock.Pass(1000);
    }
    EXPECT_EQ(GetText(321), "0.000");
}

TEST_F(PlacewiseTest, NoSettingsWhileTheInstrumentGoesOnByItself)
{
    m_world.SetSpinUp(0.1);
    m_world.AimAt("T1");
    m_world.TurnBy(0.05, 0.0);  // for a prism that is skipped
    SearchAll();
    for (int i = 0; i < 1200 && GetTitle() != RESULTS; ++i) {
        // Looks every tenth of a second, so that the key can't appear for a moment between two
        // steps of the search.
        EXPECT_EQ(GetKeyLabel(GUI::SHIFT_F1), "") << GetTitle();
        m_clock.Pass(100);
    }
    EXPECT_EQ(GetKeyLabel(GUI::SHIFT_F1), "Settings");
}

TEST_F(PlacewiseTest, TheFirstPrismFoundTwiceAtTheBeginningIsNotTheEnd)
{
    // About 5 degrees clockwise from T1 and 7 m nearer, so it comes next when the search goes on
    // from there.
    AddKnownPrism("Beside T1", 1034.8, 1006.4, 100.7);
    m_world.SetSpinUp(0.157);
    m_world.AimAt("T1");
    // Starts a hair before T1, so that the search meets this prism twice right at the beginning.
    // If that were taken for a full round, the others would be missing from the five rows.
    m_world.TurnBy(-0.00001, 0.0);
    SearchAll();
    Wait();
    Act(R"([["Tab", 3]])");
    EXPECT_EQ(GetCtrl("#0")["rows"].size(), 5U);
}

TEST_F(PlacewiseTest, StoppedOnTheWayPastAPrismItAsksHowToGoOn)
{
    m_world.SetSpinUp(0.1);
    m_world.AimAt("T1");
    m_world.TurnBy(0.05, 0.0);
    SearchAll();
    // Steps of 10 ms, since the instrument shows this screen for a short time only and the Escape
    // has to fall into it.
    for (int i = 0; i < 1200 && GetTitle() != "Telescope"; ++i) {
        m_clock.Pass(10);
    }
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(RETRY);
    Act(R"([["Escape"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8003});
    Wait();
    EXPECT_EQ(GetText(1), "1007.000");
}

TEST_F(PlacewiseTest, AnInstrumentThatFallsSilentIsTold)
{
    SearchAll();
    // Stops in the middle of the search for the next prism, when the first one is already
    // measured.
    for (int i = 0; i < 600 && GetTitle() != "Prism search"; ++i) {
        m_clock.Pass(100);
    }
    m_world.Connect(SIM::SE_Opt, false);
    TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(MANUAL);
    m_clock.Pass(60000);
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8003});
    m_world.Connect(SIM::SE_Opt);
    // The first prism is kept, and the user goes on by hand with the second.
    EXPECT_EQ(GetTitle(), "Prism 2");
    EXPECT_NE(GetScreen()["text"], "");  // what to do now
}

TEST_F(PlacewiseTest, AmongManyPointsItAsksWhereAStrangersPrismLeavesTwo)
{
    for (int i = 0; i < 15; ++i) {
        // Fills the job with 15 more points that have no prism. For i = 3 the remainders are 21,
        // 23 and 1, which gives (991, 998, 100). Among so many, two prisms that fit can do so by
        // chance.
        AddKnownPoint(("P" + std::to_string(i)).c_str(), 970 + 37 * i % 90, 975 + 61 * i % 80, 99 + 7 * i % 5);
    }
    m_world.PlacePrism("Not ours", 1010, 1005, 100.3);
    StartSetup();
    Act(R"([["Toggle", 2], ["Key", 0]])");
    for (const char* id : {"Not ours", "T1", "T2"}) {
        MeasurePrism(id, "0");
    }
    TakeMessages();
    // The question is whether the doubtful place is right. No leads back to measuring, with the
    // three prisms kept; the second time it is confirmed, and then the stranger's prism is
    // reported.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Prism 4");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Key", 4]])");
    EXPECT_EQ(GetText(1), "1007.000");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8007, 8007, 8006}));
}

TEST_F(PlacewiseTest, WhenNothingTellsWhereItStands)
{
    int way = 0;
    for (const char* id : {"T1", "T2", "T3", "S2"}) {
        ++way;
        // The counter makes each call differ, as prisms that were all carried alike would keep
        // their distances and could still be matched.
        m_world.Carry(id, 3.0, way, 0.4 * way);
    }
    SearchAll();
    GUI::ScreenC::Instance()->AnswerNext(2);
    Wait("Prism 5");
    // Another minute must change nothing: the application rests at the next prism and doesn't
    // bring the same message again.
    m_clock.Pass(60000);
    EXPECT_EQ(GetTitle(), "Prism 5");
    const auto messages = TakeMessages();
    EXPECT_EQ(std::ranges::count(messages, 8004U), 1);
}

}  // namespace
}  // namespace PWZ
