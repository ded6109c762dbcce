/*
 * Tests the application at two levels. The first group calls the calculating functions directly
 * with small tables of cases. The second runs the whole application against a simulated
 * instrument, job and screen: a test presses keys with Act, lets simulated time go by with
 * m_clock.Pass, and then reads the screen, the job or the log file. Nothing happens between two
 * calls of Pass, so the time given must cover the measurements a test expects. Settings are mostly
 * changed directly in the running model, past the settings screen.
 */
#include "ABL_AppSystemInfo.h"
#include "API_Export.h"
#include "CVT_Projection.h"
#include "GMAT_DateTime.h"
#include "GUI_ExitCode.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "ODM_DbApplication.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbJob.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbProjection.h"
#include "ODM_DbTransformationSet.h"
#include "PBR_Application.h"
#include "PBR_Deviation.h"
#include "PBR_Models.h"
#include "PBR_Records.h"
#include "PBR_ResultLog.h"
#include "PBR_SessionGuard.h"
#include "PBR_Tokens.h"
#include "PBR_VerticalPlumb.h"
#include "PBR_VerticalPlumbGui.h"
#include "SDI_OPTSetupData.h"
#include "TPI_MeasError.h"
#include "TPI_Sensor.h"
#include "TST_Medium.h"
#include "TST_Screen.h"
#include "UTL_UtilitySettings.h"

#include <sys/statvfs.h>
#include <fstream>
#include <numbers>

namespace {
constexpr unsigned long long PLENTY = 1ULL << 40;
// What statvfs below reports as free. A test that lowers it has to put PLENTY back, as the value
// outlives the test.
unsigned long long g_uFreeBytes = PLENTY;
}  // namespace

/// Takes the place of the C library's in this program.
extern "C" VELLOR_EXPORT int statvfs(const char*, struct statvfs* space) noexcept
{
    *space = {};
    // With blocks of one byte, the number of blocks is the number of bytes.
    space->f_frsize = 1;
    space->f_bavail = g_uFreeBytes;
    return 0;
}

namespace PBR {
namespace {

// Near the zenith a telescope can have changed face without the sensor saying so. The sign of it
// is a horizontal direction about half a turn away while both measurements claim the same face.
TEST(PlumbrightDeviationTest, TellsFacesApartAtTheZenith)
{
    struct CaseT {
        int m_iFace1, m_iFace2;
        double m_dHz1, m_dHz2;
        bool m_bCorrected;
    };
    // The second case differs by 2.9, near enough to half a turn. In the third, 0.05 and 6.25 look
    // far apart but are only about 0.08 from each other across the full circle. The last three
    // keep their face: the faces differ already, the face is not known, or the difference is
    // merely a quarter turn.
    for (const CaseT& c : {CaseT{1, 1, 0.1, 0.1 + std::numbers::pi, true}, CaseT{2, 2, 0.1, 3.0, true},
                           CaseT{1, 1, 0.05, 6.25, false},  // on both sides of north
                           CaseT{1, 2, 0.1, 3.2, false}, CaseT{0, 0, 0.1, 3.2, false}, CaseT{1, 1, 0.1, 1.6, false}}) {
        SDI::OPTMeasDataC first, second;
        first.SetFaceKind(c.m_iFace1);
        first.SetHz(c.m_dHz1);
        second.SetFaceKind(c.m_iFace2);
        second.SetHz(c.m_dHz2);
        EXPECT_EQ(CorrectSecondFace(first, second), c.m_bCorrected) << c.m_dHz1 << " " << c.m_dHz2;
        // 3 minus the face gives the other one: 1 becomes 2, and 2 becomes 1.
        EXPECT_EQ(second.GetFaceKind(), c.m_bCorrected ? 3 - c.m_iFace2 : c.m_iFace2);
    }
}

// The reference id has 18 characters. Without an affix (1) it stays whole; with a prefix (2) or a
// suffix (3) it is cut to 13, so that the three of the affix survive and the sum is 16.
TEST(PlumbrightDeviationTest, MakesPointIdsOfSixteenCharacters)
{
    EXPECT_EQ(MakePointId("REF-ABCDEFGHIJKLMN", 1, "PBR"), StringC("REF-ABCDEFGHIJKLMN"));
    EXPECT_EQ(MakePointId("REF-ABCDEFGHIJKLMN", 2, "PBR"), StringC("PBRREF-ABCDEFGHI"));
    EXPECT_EQ(MakePointId("REF-ABCDEFGHIJKLMN", 3, "PBR"), StringC("REF-ABCDEFGHIPBR"));
}

// Checks the direction from the instrument's axis, at 100 + 1.5 = 101.5 m, to a target. The
// horizontal angle is the azimuth less the station's orientation of 0.25.
TEST(PlumbrightDeviationTest, FindsTheWayToTheTarget)
{
    constexpr double PI = std::numbers::pi;
    SDI::PositionC place;
    place.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, 1, 2));
    place.SetCoordinates({2000.0, 1000.0, 100.0});
    SDI::OPTSetupDataC station;
    station.SetStationPosition(place);
    station.SetInstrumentHeight(1.5F);
    station.SetDeltaAzimuthCorrection(0.25);
    const struct {
        const char* m_szName;
        double m_dEast, m_dNorth, m_dHeight;
        std::optional<DirectionT> m_expected;
        double m_dScale = 1.0;
    } cases[] = {
        {"level, to the east", 1010.0, 2000.0, 101.5, DirectionT{PI / 2.0 - 0.25, PI / 2.0}},
        {"as high as far, to the south", 1000.0, 1990.0, 111.5, DirectionT{PI - 0.25, PI / 4.0}},
        {"1 mm for each metre shorter in the grid", 1009.99, 2000.0, 111.5, DirectionT{PI / 2.0 - 0.25, PI / 4.0},
         0.999},
        {"no height", 1010.0, 2000.0, GMP::UNDEFINED, DirectionT{PI / 2.0 - 0.25, std::nullopt}},
        {"right above", 1000.0, 2000.0, 130.0, ZENITH},
        {"right below", 1000.0, 2000.0, 70.0, std::nullopt},
        {"nowhere", GMP::UNDEFINED, GMP::UNDEFINED, 130.0, std::nullopt},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        SDI::PositionC target = place;
        // The table lists east before north for reading; positions take north first.
        target.SetCoordinates({c.m_dNorth, c.m_dEast, c.m_dHeight});
        const auto found = FindDirection(station, target, c.m_dScale);
        ASSERT_EQ(found.has_value(), c.m_expected.has_value());
        if (found) {
            // Asked separately, as value_or below would let a missing angle pass for one of zero.
            ASSERT_EQ(found->m_hz.has_value(), c.m_expected->m_hz.has_value());
            ASSERT_EQ(found->m_v.has_value(), c.m_expected->m_v.has_value());
            EXPECT_NEAR(found->m_hz.value_or(0.0), c.m_expected->m_hz.value_or(0.0), 1e-9);
            EXPECT_NEAR(found->m_v.value_or(0.0), c.m_expected->m_v.value_or(0.0), 1e-9);
        }
    }
}

// Counts four failures in a row. With a known prism the third leads to a turn towards it and the
// fourth gives up; without one there is nowhere to turn, so the third gives up already.
TEST(PlumbrightIntervalTest, TriesTwiceMoreAndTurnsToThePrismOnce)
{
    using IntervalT = IntervalMeasuring;
    IntervalT interval([] {});
    const auto failFourTimes = [&interval](bool isPrismKnown) {
        // Starts the count anew, so that the second round does not go on from the first one's
        // failures.
        interval.ClearFailures();
        std::vector<IntervalT::StepT> steps;
        for (int i = 0; i < 4; ++i) {
            steps.push_back(interval.CountFailure(isPrismKnown));
        }
        return steps;
    };
    using StepsT = std::vector<IntervalT::StepT>;
    EXPECT_EQ(failFourTimes(true), (StepsT{IntervalT::ST_MeasureAgain, IntervalT::ST_MeasureAgain,
                                           IntervalT::ST_TurnToPrism, IntervalT::ST_GiveUp}));
    EXPECT_EQ(failFourTimes(false), (StepsT{IntervalT::ST_MeasureAgain, IntervalT::ST_MeasureAgain,
                                            IntervalT::ST_GiveUp, IntervalT::ST_GiveUp}));
}

// Checks units, rounding and the order of the columns. The deviation is prism minus reference:
// 0.25 east, 0.5 north and -0.125 in height.
TEST(PlumbrightDeviationTest, WritesRowsThatASpreadsheetReads)
{
    SDI::PositionC reference, prism;
    reference.SetCoordinates({1999.5, 1000.0, 130.0});
    prism.SetCoordinates({2000.0, 1000.25, 129.875});
    SDI::OPTMeasDataC angles;
    // Angles are written in gon, where PI is 200: PI / 2 gives 100 and PI / 200 gives 1.
    angles.SetHz(std::numbers::pi / 2.0);
    angles.SetV(std::numbers::pi / 200.0);
    angles.SetSlopeDistance(28.50049);
    angles.SetFaceKind(SDI::OPTMeasDataC::FK_Face2);
    angles.SetCrossInclination(-std::numbers::pi / 2e5);
    PrismCalcResult result(angles, prism, reference);
    result.m_angles.SetTime(GMAT::ComposeDateTime(2026, 3, 7, 9, 5, 4.25));
    EXPECT_EQ(
        FormatRow("STATION-WITH-A-LONG-ID", "P1", result, std::numbers::pi / 2e4),
        StringC("STATION-WITH-A-L,P1,0.250000,0.500000,-0.125000,Face2,100.00000,1.00000,28.5005,-0.00100,0.00000,"
                "0.01000,07/03/2026,09:05:04.2"));

    // An unknown height leaves its field empty, and the comma stays, so the columns behind it do
    // not shift.
    reference.SetCoordinates({1999.5, 1000.0, GMP::UNDEFINED});
    const StringC row = FormatRow("S", "P1", PrismCalcResult(angles, prism, reference), 0.0);
    EXPECT_TRUE(row.BeginsWith(L"S,P1,0.250000,0.500000,,Face2,")) << row.ToUtf8();
}

/// The instrument stands 30 m below a prism that hangs 3 mm east and 2 mm south of the plumb line.
class PlumbrightTest : public TST::ScreenTestC {
protected:
    PlumbrightTest()
    {
        SIM::WorldC& world = SIM::WorldC::Get();
        // The simulated instrument takes no time of its own here; tests that look at what happens
        // in between set other times.
        world.SetTimes(0.0, 0.0, 0.0);
        world.PlaceStation(1000.0, 2000.0, 100.0, 1.5);
        world.SetUpStation("S1");
        // East 3 mm and north -2 mm from the station at 1000 and 2000, which are the offsets that
        // the tests expect.
        world.PlacePrism("Line", 1000.003, 1999.998, 130.0);
        world.AimAt("Line");
    }

    static Application* Start() { return ScreenTestC::Start(new Application, AT_AppId); }

    /// What the target shows.
    static nlohmann::json GetTarget() { return GetScreen()["ctrls"][0]["properties"]; }

    static StringC GetLogPath()
    {
        return IO::Path::Combine(IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Data),
                                 "Plumbright.log");
    }

    static std::vector<std::string> ReadLog()
    {
        std::ifstream file(IO::Path::ToFilesystemPath(GetLogPath()));
        std::vector<std::string> lines;
        for (std::string line; std::getline(file, line);) {
            lines.push_back(line);
        }
        return lines;
    }

    // Counts the stored deviations by their role name, so other point results in the job do not
    // disturb the number.
    static int CountOffsets()
    {
        int count = 0;
        for (auto i = ODM::DbPointResultExtentC(GetJob()).Query(); !i.IsAtEnd(); i.Next()) {
            count += std::string_view(i.Get()->GetRoleName()) == "PBR_Measure" ? 1 : 0;
        }
        return count;
    }
};

// Goes through choosing, measuring, storing and correcting. Act counts the keys from 0: 0 is F1, 1
// is F2, 2 is F3, 4 is F5, 6 is Shift F1 and 11 is Shift F6. On the first screen key 0 confirms
// the reference.
TEST_F(PlumbrightTest, MeasuresFromTheStation)
{
    Application* application = Start();
    Act(R"([["Key", 0]])");  // the station is chosen
    // A target without a deviation reports a huge offset instead of zero, which would mean exactly
    // plumb.
    EXPECT_GT(GetTarget()["offsetX"], 999999.0);
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-9);
    EXPECT_NEAR(GetTarget()["offsetY"], -0.002, 1e-9);
    EXPECT_EQ(GetTarget()["offsetYStr"], "0.002 m");

    // The id of the station with the affix PBR behind it.
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"S1PBR");
    ASSERT_FALSE(point.IsNull());
    DbOffsetAccessor offsets;
    offsets.Attach(*point->GetPointResults().Query().Get());
    ODM::DbVariantC value;
    ASSERT_TRUE(offsets.GetValue("OffsetX", value));
    EXPECT_NEAR(value.GetDoubleVal(), 0.003, 1e-9);
    DbReferenceAccessor reference;
    reference.Attach(*ODM::DbApplicationC::Find(GetJob(), L"Plumbright", AT_AppId));
    ASSERT_TRUE(reference.GetValue("RefZ", value));
    // The reference is the ground point at 100 m, not the instrument's axis at 101.5 m.
    EXPECT_EQ(value.GetDoubleVal(), 100.0);

    // F1 has stored the measurement already, so F3 must not store it a second time.
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetScreen()["info"], "This measurement is stored already. Measure again to store another one.");
    EXPECT_EQ(CountOffsets(), 1);

    // The reflector height that is corrected before the store counts.
    Act(R"([["Key", 1], ["Tab", 2]])");
    m_clock.Pass(1000);
    Act(R"([["Tab", 1]])");
    const std::string measured = GetText(InfoDialog::LN_MeasTime);
    m_clock.Pass(60000);
    Act(R"([["Tab", 2], ["Enter", "#3", "0.5"], ["Tab", 1]])");
    // The reflector height is taken off the prism: 130 - 0.5 - 100 = 29.5. The time below stays
    // that of the measurement, though a minute has gone by.
    EXPECT_EQ(GetText(InfoDialog::LN_DeltaZ), "29.500");
    EXPECT_EQ(GetText(InfoDialog::LN_MeasTime), measured);
    Act(R"([["Tab", 2], ["Enter", "#3", "0.25"], ["Key", 2], ["Tab", 1]])");
    EXPECT_EQ(GetText(InfoDialog::LN_DeltaZ), "29.750");
    Act(R"([["Tab", 2], ["Enter", "#3", "0"], ["Tab", 1]])");
    EXPECT_EQ(GetText(InfoDialog::LN_DeltaZ), "29.750") << "as it is stored";
    Act(R"([["Tab", 0]])");

    // Out of tolerance the user decides.
    auto& settings = application->GetAppModel()->GetConfigModel()->m_settings;
    settings.m_bToleranceCheck = true;
    // The deviation is about 3.6 mm in length. The limit is set a thousandth of a millimetre below
    // it, and further down as much above it, so both sides of the comparison are tried.
    settings.m_dTolerance = std::hypot(0.003, 0.002) - 1e-6;
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Refuse);
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    // Still the two from before: the refused one was not stored.
    EXPECT_EQ(CountOffsets(), 2);
    settings.m_dTolerance += 2e-6;
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(CountOffsets(), 3);
}

// The application needs the prism and its own reflector height of zero. Had the 1.3 m from before
// stayed in force, the height would read 28.700. At the end the former configuration has to be
// back.
TEST_F(PlumbrightTest, MeasuresThePrismWhateverWasMeasuredBefore)
{
    TPI::MeasDataC config;
    config.Get();
    config.SetEDMKind(TPI::MeasDataC::EK_RL);
    config.SetReflectorHeight(1.3F, SDI::OPTMeasDataC::DS_UserSpecified);
    config.Activate();
    Start();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetText(InfoDialog::LN_DeltaZ), "30.000");
    End();
    config.Get();
    EXPECT_EQ(config.GetEDMKind(), TPI::MeasDataC::EK_RL) << "as before";
    EXPECT_EQ(config.GetReflectorHeight(), 1.3F);
}

// With the job file moved away the reference cannot be written when it is chosen. The next
// measurement has to make up for it, or its deviation would have no reference in the job.
TEST_F(PlumbrightTest, OpenedWithoutTheCardItStoresTheReferenceOnceThatIsBack)
{
    Start();
    const std::filesystem::path job = GetJob()->GetPath().ToUtf8();
    const std::filesystem::path away = job.string() + ".away";
    std::filesystem::rename(job, away);
    // Whatever messages the missing file causes are answered, so that none of them holds up the
    // test.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    std::filesystem::rename(away, job);
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(CountOffsets(), 1);
    const auto application = ODM::DbApplicationC::Find(GetJob(), L"Plumbright", AT_AppId);
    ASSERT_FALSE(application.IsNull());
    DbReferenceAccessor reference;
    reference.Attach(*application);
    ODM::DbVariantC height;
    ASSERT_TRUE(reference.GetValue("RefZ", height));
    EXPECT_EQ(height.GetDoubleVal(), 100.0);
}

// The sides must not depend on the unit: 0.002 m is 0.0066 ft, shown as 0.007.
TEST_F(PlumbrightTest, ShowsTheSameSidesInOtherUnits)
{
    Start();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetTarget()["offsetYStr"], "0.002 m");  // the drawing adds the south
    UTL::UtilitySettingsC::Get().SetDistanceUnit(3);
    const auto target = GetTarget();
    // The unit is a setting of the whole program, so it is put back before anything is checked.
    UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
    EXPECT_EQ(target["offsetYStr"], "0.007 ftUS");
}

// Axis errors move the two faces to opposite sides, so their mean must come close to the true
// offsets. Tried once with F1, which does both faces, and once face by face with F2 and F3.
TEST_F(PlumbrightTest, MeansTwoFaces)
{
    SIM::WorldC::Get().SetAxisErrors(1e-5, 1e-5, 0.0);
    Application* application = Start();
    auto& settings = application->GetAppModel()->GetConfigModel()->m_settings;
    settings.m_bTwoFaces = settings.m_bLog = true;
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");  // both by itself
    m_clock.Pass(5000);
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 2e-5);
    EXPECT_NEAR(GetTarget()["offsetY"], -0.002, 2e-5);
    for (int face = 1; face <= 2; ++face) {  // the user's own pace
        Act(R"([["Key", 1]])");
        m_clock.Pass(1000);
        Act(R"([["Key", 2]])");
        m_clock.Pass(3000);
        // After the first face is kept, the title asks for the second; after the second it is back
        // to normal.
        EXPECT_EQ(GetScreen()["title"], face == 1 ? "Zenith line: second face" : "Zenith line");
        if (face == 1) {
            Act(R"([["Tab", 2], ["Enter", "#3", "0.5"]])");
        }
        Act(R"([["Tab", 1]])");
        // The height typed after the first face must count for both, or the mean would mix two
        // heights.
        EXPECT_EQ(GetText(InfoDialog::LN_DeltaZ), "29.500") << "as the height was put right between the faces";
    }
    Act(R"([["Tab", 0]])");
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 2e-5);
    EXPECT_EQ(CountOffsets(), 2);
    const auto log = ReadLog();
    // The heading and one row for each of the two means; single faces get none.
    ASSERT_EQ(log.size(), 3U);
    EXPECT_NE(log[1].find(",Mean,"), std::string::npos) << log[1];
    EXPECT_NE(log[2].find(",Mean,"), std::string::npos) << log[2];
    EXPECT_TRUE(TST::IsOnMedium(IO::Path::ToFilesystemPath(GetLogPath())));
}

// The deviation of 3.6 mm exceeds the tolerance of 1 mm, so the user is asked. Refusing must keep
// the mean, so that a later F3 can ask again and store it.
TEST_F(PlumbrightTest, AMeanThatWasRefusedCanStillBeStored)
{
    auto& settings = Start()->GetAppModel()->GetConfigModel()->m_settings;
    settings.m_bTwoFaces = settings.m_bToleranceCheck = true;
    settings.m_dTolerance = 0.001;
    Act(R"([["Key", 0]])");
    const auto press = [this](int key) {
        Act(R"([["Key", )" + std::to_string(key) + "]]");
        m_clock.Pass(5000);
    };
    int stored = 0;
    // The same outcome is expected from both ways to a mean: all at once, and each face measured
    // and kept by hand.
    for (const auto& way : {std::vector<int>{GUI::F1}, {GUI::F2, GUI::F3, GUI::F2, GUI::F3}}) {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Refuse);
        std::ranges::for_each(way, press);
        EXPECT_EQ(CountOffsets(), stored);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
        press(GUI::F3);
        EXPECT_EQ(CountOffsets(), ++stored);
    }
}

// The first face waits for a second that will not come once the mode is off. It has to be
// forgotten, and the measurement has to be storable as it is.
TEST_F(PlumbrightTest, OneFaceIsEnoughOnceTwoAreSwitchedOff)
{
    Start()->GetAppModel()->GetConfigModel()->m_settings.m_bTwoFaces = true;
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    m_clock.Pass(3000);
    EXPECT_EQ(GetTitle(), "Zenith line: second face");
    // The flag was set in the model alone, so confirming the settings unchanged brings back one
    // face; ApplyConfig notices the difference and drops the first face.
    Act(R"([["Key", 6], ["Key", 0]])");  // stored is one face
    EXPECT_EQ(GetTitle(), "Zenith line");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountOffsets(), 1);
}

// The first face is kept, the second fails, and the mode is switched off and on again. F3 then has
// no measurement to keep, so the title must not ask for a second face.
TEST_F(PlumbrightTest, ASecondFaceThatFailedIsNoFirstOne)
{
    const auto* application = Start();
    const auto measureInTwoFaces = [&] { application->GetAppModel()->GetConfigModel()->m_settings.m_bTwoFaces = true; };
    const auto press = [this](int key) {
        Act(R"([["Key", )" + std::to_string(key) + "]]");
        m_clock.Pass(3000);
    };
    measureInTwoFaces();
    press(GUI::F1);
    press(GUI::F2);
    press(GUI::F3);
    SIM::WorldC::Get().HidePrism("Line", true);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    press(GUI::F2);
    Act(R"([["Key", 6], ["Key", 0]])");  // stored is one face
    measureInTwoFaces();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    press(GUI::F3);
    EXPECT_EQ(GetTitle(), "Zenith line") << "nothing is measured that a second face could follow";
}

// Between the faces the sensor reports that it is ready while the program is still at work. The
// label of F1 must not change back in that time, or the user would take the measurement for
// finished.
TEST_F(PlumbrightTest, ShowsThatItIsBusyBetweenTheFaces)
{
    SIM::WorldC::Get().SetTimes(1.0, 0.0, 3.0);
    Start()->GetAppModel()->GetConfigModel()->m_settings.m_bTwoFaces = true;
    Act(R"([["Key", 0]])");
    const auto getKey = [] { return GetScreen()["keys"][0]["label"].get<std::string>(); };
    const std::string ready = getKey();
    Act(R"([["Key", 0]])");
    // Looks at 0, 1, 2 and 3 s, before the work in both faces can be over.
    for (int second = 0; second < 4; ++second) {
        EXPECT_NE(getKey(), ready) << second;
        m_clock.Pass(1000);
    }
    m_clock.Pass(5000);
    EXPECT_EQ(getKey(), ready);
    EXPECT_EQ(CountOffsets(), 1);
}

// Three things can be missing, each with its own notice: the plan coordinates of the reference,
// the station, and the total station itself.
TEST_F(PlumbrightTest, SaysWhatIsMissing)
{
    const auto getNotice = [] { return GetScreen()["info"].get<std::string>(); };
    const auto benchMark = StorePoint("BM1");
    SDI::PositionC height = benchMark->GetPosition();
    // A bench mark has a height only, and no plumb line can be drawn through that.
    height.SetCoordinates({GMP::UNDEFINED, GMP::UNDEFINED, 412.5});
    benchMark->SetPosition(height);
    Start();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    Act(R"([["Toggle", 2], ["Choose", 3, 0], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{HT_NoPlanCoordinates});
    EXPECT_EQ(GetScreen()["title"], "Reference point");
    End(EC_KEY_ESC);

    SIM::WorldC::Get().Reset();
    Start();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetScreen()["title"], "Reference point");
    EXPECT_NE(getNotice().find("Placewise"), std::string::npos) << getNotice();
    End(EC_KEY_ESC);
    SIM::WorldC::Get().Connect(SIM::SE_Opt, false);
    Start();
    // Without a total station the application does not open at all, where a missing station still
    // lets it show its first screen.
    EXPECT_EQ(GUI::ScreenC::Instance()->GetApplication(), nullptr);
    EXPECT_NE(getNotice().find("needs a total station"), std::string::npos) << getNotice();
}

// An old deviation next to a failed measurement would pass for the new one. It must go both when
// the prism is not found and when the measurement cannot even begin.
TEST_F(PlumbrightTest, ShowsNoOldDeviationAfterAFailure)
{
    Start();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-9);
    SIM::WorldC::Get().HidePrism("Line");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 1]])");
    m_clock.Pass(10'000);
    EXPECT_GT(GetTarget()["offsetX"], 999999.0);
    SIM::WorldC::Get().HidePrism("Line", false);
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-9);
    SIM::WorldC::Get().Connect(SIM::SE_Opt, false);
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_GT(GetTarget()["offsetX"], 999999.0) << "not even begun";
}

// The station is lost after the reference was chosen, so it has to be checked with each
// measurement and not just at the start.
TEST_F(PlumbrightTest, StoresNothingOnceTheStationIsGone)
{
    Start();
    Act(R"([["Key", 0]])");
    SIM::WorldC::Get().SetUpStation("");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(CountOffsets(), 0);
    EXPECT_EQ(GetScreen()["info"], "The instrument has no station. Set it up with Placewise first.");
    // With the station back, the same screen works again without choosing the reference anew.
    SIM::WorldC::Get().SetUpStation("S1");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(CountOffsets(), 1);
}

// The distance was measured but not stored, then the reference was chosen again. F3 must not store
// it against the new choice, even if that is the same point.
TEST_F(PlumbrightTest, StoresNothingThatWasMeasuredForAnotherLine)
{
    Start();
    Act(R"([["Key", 0], ["Key", 1]])");
    m_clock.Pass(1000);
    Act(R"([["Escape"], ["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 2]])");
    m_clock.Pass(1000);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(CountOffsets(), 0);
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountOffsets(), 1);
}

// Two measurements in the same face cancel no axis error, so they must not be taken for a mean.
TEST_F(PlumbrightTest, MeansOnlyTwoFaces)
{
    // Turning takes 4 s, so the interruption after 1 s catches the telescope on its way.
    SIM::WorldC::Get().SetTimes(0.0, 0.0, 4.0);
    Start()->GetAppModel()->GetConfigModel()->m_settings.m_bTwoFaces = true;
    Act(R"([["Key", 0]])");
    const auto measureAndKeep = [this] {
        Act(R"([["Key", 1]])");
        m_clock.Pass(1000);
        Act(R"([["Key", 2]])");
        m_clock.Pass(1000);
    };
    measureAndKeep();
    SIM::WorldC::Get().Interrupt();  // it turned to the other face
    m_clock.Pass(5000);
    SIM::WorldC::Get().AimAt("Line");
    measureAndKeep();
    EXPECT_EQ(CountOffsets(), 0) << "face I again";
    m_clock.Pass(5000);
    // By now the turn has had time to finish, so this is the other face and completes the pair.
    measureAndKeep();
    EXPECT_EQ(CountOffsets(), 1);
}

// An id derived from the reference stays the same for each measurement of that line, while one
// typed by the user counts up from L12 to L13.
TEST_F(PlumbrightTest, NamesPointsAfterTheLineOrAsTheUserDoes)
{
    StorePoint("R7");
    Start();
    Act(R"([["Toggle", 2], ["Choose", 3, 0], ["Key", 0]])");
    const auto measure = [this] {
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
    };
    measure();
    measure();
    const auto countPoints = [](const wchar_t* id) {
        return ODM::DbAbstractPointC::Find(GetJob(), id)->GetTechnicalPoints().Count();
    };
    EXPECT_EQ(countPoints(L"R7PBR"), 2) << "two measurements, and no mean of them";
    EXPECT_EQ(countPoints(L"R7"), 1) << "the reference point";
    // Opens the tools and leaves them again, which must not replace the typed id by the derived
    // one.
    Act(R"([["Tab", 2], ["Enter", 5480, "L12"], ["Key", 11]])");
    Act(R"([["Escape"]])");
    measure();
    measure();
    EXPECT_EQ(countPoints(L"L12"), 1);
    EXPECT_EQ(countPoints(L"L13"), 1);
}

// While averaging, the keys have other meanings: Escape ends it and keeps the mean as the result,
// and F2 clears what was gathered.
TEST_F(PlumbrightTest, AveragesDistances)
{
    SIM::WorldC::Get().SetTimes(1.0, 0.5, 0.0);
    Start();
    Act(R"([["Key", 0]])");
    TPI::MeasDataC config;
    config.Get();
    config.SetEDMMode(TPI::MeasDataC::EM_Averaging);
    config.Activate();
    Act(R"([["Key", 1]])");
    m_clock.Pass(3000);
    EXPECT_GE(GetScreen()["ctrls"][0]["value"], 2.0) << "distances in the mean";
    Act(R"([["Escape"]])");
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-9);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(CountOffsets(), 1);
    Act(R"([["Key", 1]])");
    m_clock.Pass(3000);
    Act(R"([["Key", 1]])");
    EXPECT_GT(GetTarget()["offsetX"], 999999.0) << "cleared";
}

// Follows one automatic run through its troubles. It measures at once and then every 20 s, and
// each success adds one row to the log, so the number of lines tells what happened.
TEST_F(PlumbrightTest, MeasuresByItself)
{
    Application* application = Start();
    auto& settings = application->GetAppModel()->GetConfigModel()->m_settings;
    settings.m_dInterval = 20.0;
    settings.m_bLog = true;
    settings.m_bStoreToJob = false;
    settings.m_bToleranceCheck = true;  // nobody is asked
    settings.m_dTolerance = 0.001;
    Act(R"([["Key", 0]])");
    // Nothing goes into the job here, so an empty point id must not keep the run from starting.
    Act(R"([["Tab", 2], ["Enter", 5480, ""]])");
    Act(R"([["Tab", 0], ["Key", 4]])");
    EXPECT_EQ(GetScreen()["title"], "Zenith line: automatic");
    std::string error;
    // Act reports failure because F1 is hidden while the run is on.
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Key", 0]])", error)) << "it would ask about the tolerance";
    m_clock.Pass(41'000);
    EXPECT_EQ(ReadLog().size(), 4U);  // heading, at once, after 20 s and after 40 s
    EXPECT_EQ(CountOffsets(), 0);

    // The prism is lost: two more attempts, then the telescope turns to where it was last.
    SIM::WorldC::Get().HidePrism("Line");
    // Empties the list of orders, so that a turn found below belongs to the lost prism.
    SIM::WorldC::Get().TakeLog();
    m_clock.Pass(20'000);
    EXPECT_EQ(ReadLog().size(), 4U);
    EXPECT_TRUE(
        std::ranges::any_of(SIM::WorldC::Get().TakeLog(), [](auto& order) { return order.starts_with("turn"); }));
    // A lost prism is no reason for a message, which would wait for somebody to answer it.
    EXPECT_TRUE(GetScreen()["message"].is_null());
    SIM::WorldC::Get().HidePrism("Line", false);
    m_clock.Pass(20'000);
    EXPECT_EQ(ReadLog().size(), 5U);

    SIM::WorldC::Get().Fail(TPI::ME_InclineOutOfRange);
    // The answer comes from a timer, as the message turns up while Pass is still running. It must
    // count down by itself, in case nobody is there.
    OS::EventLoopC::Get().StartTimer(25'000, 0, [] {
        EXPECT_TRUE(GetScreen()["message"]["secondsLeft"].is_number()) << "nobody is there to answer";
        Act(R"([["Answer", 2]])");
    });
    m_clock.Pass(20'000);
    EXPECT_EQ(ReadLog().size(), 6U);

    // A log that was taken away is begun anew.
    std::filesystem::remove_all(IO::Path::ToFilesystemPath(GetLogPath()).parent_path());
    m_clock.Pass(20'000);
    // A new heading and the row of this measurement; the directory had to be created again as
    // well.
    EXPECT_EQ(ReadLog().size(), 2U);

    Act(R"([["Key", 4]])");
    m_clock.Pass(40'000);
    // Two more intervals without a row show that F5 has really stopped the timer.
    EXPECT_EQ(ReadLog().size(), 2U);
}

// Here the way back to the prism leads straight up, where it has no horizontal angle. The
// telescope must still return to it, so that the measurement after the gap succeeds.
TEST_F(PlumbrightTest, FindsThePrismRightAboveAgain)
{
    SIM::WorldC::Get().PlacePrism("Line", 1000.0, 2000.0, 130.0);
    SIM::WorldC::Get().AimAt("Line");
    Start()->GetAppModel()->GetConfigModel()->m_settings.m_dInterval = 20.0;
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 4]])");
    m_clock.Pass(10'000);
    EXPECT_EQ(CountOffsets(), 1);
    SIM::WorldC::Get().HidePrism("Line");
    m_clock.Pass(20'000);
    SIM::WorldC::Get().HidePrism("Line", false);
    m_clock.Pass(20'000);
    // One before the prism was hidden and one after it came back; the attempt in between stored
    // none.
    EXPECT_EQ(CountOffsets(), 2);
}

// The warning must not hold up the run, as it may stand for hours before somebody sees it.
TEST_F(PlumbrightTest, GoesOnWhileItWarnsOfAFullDevice)
{
    Application* application = Start();
    application->GetAppModel()->GetConfigModel()->m_settings.m_dInterval = 20.0;
    application->GetAppModel()->GetConfigModel()->m_settings.m_bLog = true;
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 4]])");
    m_clock.Pass(10'000);
    // One byte less than 50 KB, the least shortage that must bring the warning.
    g_uFreeBytes = 50 * 1024 - 1;
    int storedMeanwhile = 0;
    OS::EventLoopC::Get().StartTimer(45'000, 0, [&storedMeanwhile] {
        EXPECT_EQ(GetScreen()["message"]["number"], 9003);
        storedMeanwhile = CountOffsets();
        Act(R"([["Answer", 2]])");
    });
    m_clock.Pass(50'000);
    g_uFreeBytes = PLENTY;
    // Stored at 0, 20 and 40 s, the last two with the message still on the screen.
    EXPECT_EQ(storedMeanwhile, 3);
    // The heading and the first row: with so little space left the log gets no more, while the job
    // does.
    EXPECT_EQ(ReadLog().size(), 2U);
}

// Ending with EC_KEY_QUIT stands for the power failure. The next start in the same job offers to
// go on, with the reference, the mode and the numbering of before.
TEST_F(PlumbrightTest, GoesOnAfterThePowerFailed)
{
    Application* application = Start();
    Act(R"([["Key", 0]])");
    application->GetAppModel()->GetSurveyModel()->SetPointId(L"N1");
    Act(R"([["Key", 4]])");
    m_clock.Pass(10'000);
    EXPECT_EQ(CountOffsets(), 1);
    End(EC_KEY_QUIT);

    // Twice: what was resumed can be resumed again.
    for (int stored = 2; stored <= 3; ++stored) {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        application = Start();
        EXPECT_EQ(application->GetAppModel()->GetReferenceId(), StringC("S1"));
        m_clock.Pass(10'000);
        EXPECT_EQ(CountOffsets(), stored);
        // The ids go on from N1 to N2 and N3, so no resumed measurement lands on a point that is
        // there already.
        EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), StringC("N" + std::to_string(stored))).IsNull());
        EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-9);
        End(EC_KEY_QUIT);
    }

    // In another job the session waits, and nothing moves the instrument.
    MakeJob("Other");
    ASSERT_TRUE(Activate("Other", ABL::AppSystemInfoC::JM_MeasJob));
    for (const char* key : {"measuring screen", "the same, after a regular end"}) {
        Start();
        EXPECT_TRUE(GetScreen()["message"].is_null());
        Act(R"([["Key", 0]])");
        m_clock.Pass(40'000);
        EXPECT_EQ(CountOffsets(), 0) << key;
        End(EC_KEY_ESC);
    }
    ASSERT_TRUE(Activate("Site", ABL::AppSystemInfoC::JM_MeasJob));

    // Declined: no screen starts to move the instrument by itself later on.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    Start();
    Act(R"([["Key", 0]])");
    m_clock.Pass(40'000);
    // The three from before: after No, nothing is measured even in two intervals.
    EXPECT_EQ(CountOffsets(), 3);
    End(EC_KEY_ESC);
    Start();
    // Once declined, the session is gone and is not offered again.
    EXPECT_TRUE(GetScreen()["message"].is_null());
}

// A height corrected during an automatic run must survive a power failure and also the end of the
// run, where the height of its start could easily come back.
TEST_F(PlumbrightTest, APrismHeightPutRightMeanwhileCountsFromThenOn)
{
    const auto getHeight = [this] {
        Act(R"([["Tab", 1]])");
        return GetText(InfoDialog::LN_DeltaZ);
    };
    // Puts the height in force at the sensor directly, without the page of the application.
    const auto typeHeight = [](float height) {
        TPI::MeasDataC config = TPI::Sensor()->GetConfig();
        config.SetReflectorHeight(height, SDI::OPTMeasDataC::DS_UserSpecified);
        config.PutInForce();
    };
    Start();
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 4]])");
    m_clock.Pass(10'000);
    typeHeight(0.25F);
    End(EC_KEY_QUIT);  // the battery falls out
    EXPECT_EQ(TPI::Sensor()->GetConfig().GetReflectorHeight(), 0.0F) << "the rod's";

    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Start();
    m_clock.Pass(10'000);
    // 30 m less the 0.25 m typed before the failure, though the sensor had gone back to zero at
    // the end.
    EXPECT_EQ(getHeight(), "29.750");
    typeHeight(0.5F);
    Act(R"([["Tab", 0], ["Key", 4]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_EQ(getHeight(), "29.500") << "also after \"Stop\"";
}

// The reference is put together from two entries of one point: the plan position from the typed
// one, the height from the levelled one.
TEST_F(PlumbrightTest, MeasuresFromAPointAndKeepsTheChoice)
{
    // Typed without a height, and levelled.
    const auto typed = StorePoint("R7", GetJob(), SDI::PositionC::CC_Control);
    SDI::PositionC plan = typed->GetPosition(), height = plan;
    plan.SetHeight(GMP::UNDEFINED);
    typed->SetPosition(plan);
    constexpr unsigned levelled = 2;
    height.SetCoordinates({GMP::UNDEFINED, GMP::UNDEFINED, 412.5});
    height.SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbTechnicalPointC::Create(GetJob(), typed->GetAbstractPoint(), height)->SetStatus(levelled, 0);
    Start();
    Act(R"([["Toggle", 2], ["Choose", 3, 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetText(InfoDialog::LN_Reference), "R7");
    EXPECT_EQ(GetText(InfoDialog::LN_ReferenceX), "600000.000");
    EXPECT_EQ(GetText(InfoDialog::LN_ReferenceZ), "412.500");
    End(EC_KEY_ESC);
    Start();
    // The field shows the point of the last session without another choice.
    EXPECT_EQ(GetText(3), "R7");
}

// Each measurement must lead back to the reference it was made from, also when the user changes to
// and fro between them.
TEST_F(PlumbrightTest, EachReferenceHasItsOwnRecord)
{
    const auto getReferences = [] {
        std::string references;
        for (auto i = ODM::DbPointResultExtentC(GetJob()).Query(); !i.IsAtEnd(); i.Next()) {
            DbReferenceAccessor reference;
            reference.Attach(*i.Get()->GetApplication());
            ODM::DbVariantC name;
            reference.GetValue("RefName", name);
            references += StringC(name.GetWStringVal()).ToUtf8() + " ";
        }
        return references;
    };
    const auto measure = [this] {
        Act(R"([["Key", 0]])");
        m_clock.Pass(1000);
    };
    StorePoint("R7");
    Start();
    Act(R"([["Key", 0]])");
    measure();
    Act(R"([["Escape"], ["Toggle", 2], ["Choose", 3, 0], ["Key", 0]])");
    // Choosing a reference stores no deviation for it; one appears with the first measurement.
    EXPECT_EQ(getReferences(), "S1 ") << "nothing was measured from the other one";
    measure();
    End(EC_KEY_ESC);
    Start();
    Act(R"([["Toggle", 1], ["Key", 0]])");
    measure();
    EXPECT_EQ(getReferences(), "S1 R7 S1 ");
    int records = 0;
    for (auto i = ODM::DbApplicationExtentC(GetJob()).Query(); !i.IsAtEnd(); i.Next()) {
        ++records;
    }
    // Three measurements but two records: returning to S1 finds its record again, even after a
    // restart.
    EXPECT_EQ(records, 2);
}

// The reference has latitude, longitude and an ellipsoidal height, so it must be converted into
// the job's grid before it can be compared with the prism.
TEST_F(PlumbrightTest, MeasuresFromAPointOfTheReceiver)
{
    // The job's grid has its origin, at 1000 and 2000, in this place.
    CVT::ProjectionC grid;
    grid.kind = CVT::ProjectionC::PK_TransverseMercator;
    grid.lambda0 = 0.15;
    grid.phi0 = 0.8;
    grid.falseE = 1000.0;
    grid.falseN = 2000.0;
    const auto ellipsoid = ODM::DbEllipsoidC::Create(GetJob(), "WGS84");
    ellipsoid->SetSemiMajorAxis(6378137.0);
    ellipsoid->SetFlattening(1.0 / 298.257223563);
    const auto projection = ODM::DbProjectionC::Create(GetJob(), "Grid");
    projection->SetProjection(grid);
    const auto system = ODM::DbTransformationSetC::Create(GetJob(), "Grid");
    system->SetEllipsoid(ellipsoid);
    system->SetProjection(projection);
    GetJob()->GetJob()->SetCoordinateSystem(system);

    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal));
    // The origin of the projection, in radians with the latitude first. It becomes the false
    // coordinates, north 2000 and east 1000, which is where the station stands.
    position.SetCoordinates({0.8, 0.15, 100.0});
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    ODM::DbTechnicalPointC::Create(GetJob(), ODM::DbAbstractPointC::Create(GetJob(), "GNSS1"), position);
    Start();
    Act(R"([["Toggle", 2], ["Choose", 3, 0]])");
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    EXPECT_NEAR(GetTarget()["offsetX"], 0.003, 1e-6);
    EXPECT_NEAR(GetTarget()["offsetY"], -0.002, 1e-6);
}

// Goes through the settings screen itself. What is not valid keeps the screen open, and what is
// valid must be there after a restart.
TEST_F(PlumbrightTest, KeepsSettingsThatAreValid)
{
    const auto& settings = Start()->GetAppModel()->GetConfigModel()->m_settings;
    std::string error;
    Act(R"([["Key", 6]])");
    EXPECT_EQ(GetScreen()["keys"][6]["label"], "") << "no settings within the settings";
    EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Enter", 1, "99:00:01"], ["Key", 0]])", error));
    // Half an hour, the suffix -Z, and a log that is switched on with a name no file can have.
    Act(R"([["Enter", 1, "0:30:00"], ["Choose", 4, 3], ["Enter", 5, "-Z"], ["Tab", 2], ["Toggle", 1], ["Enter", 2, ".."]])");
    GUI::ScreenC::Instance()->TakeMessages();
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Ok);
    GUI::ScreenC::Instance()->Act(R"([["Key", 0]])", error);
    OS::EventLoopC::Get().ProcessPending();
    const auto messages = GUI::ScreenC::Instance()->TakeMessages();
    ASSERT_FALSE(messages.empty());
    EXPECT_EQ(messages.back().m_uNumber, 1066U);
    Act(R"([["Enter", 2, "Tower.log"], ["Key", 0]])");
    EXPECT_EQ(GetScreen()["title"], "Reference point");
    // 30 minutes as seconds.
    EXPECT_EQ(settings.m_dInterval, 1800.0);
    End(EC_KEY_ESC);

    const auto& stored = Start()->GetAppModel()->GetConfigModel()->m_settings;
    EXPECT_EQ(stored.m_dInterval, 1800.0);
    EXPECT_EQ(stored.m_strLogFile, StringC("Tower.log"));
    EXPECT_TRUE(stored.m_bLog);
    Act(R"([["Key", 6], ["Tab", 2], ["Enter", 2, ""], ["Toggle", 1], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Reference point") << "without a log it needs no name";
    // The emptied name was not taken over, so the former one is there when the log is switched on
    // again.
    EXPECT_EQ(stored.m_strLogFile, StringC("Tower.log"));
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 0]])");
    m_clock.Pass(1000);
    // The suffix from the settings shows up in the id: S1 and -Z.
    EXPECT_FALSE(ODM::DbTechnicalPointC::Find(GetJob(), L"S1-Z").IsNull());
}

}  // namespace
}  // namespace PBR
