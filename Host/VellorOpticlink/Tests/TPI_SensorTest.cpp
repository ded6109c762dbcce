/*
 * Drives the sensor against the simulated world with a manual clock, so that orders end when a
 * test lets time pass. The fixture collects two streams: pairs of order and error from the result
 * subject, and the handles of measured distances from subject 2. Tests place targets in the world,
 * start an order, pass time, and then check what was told or what is stored under a handle. The
 * sensor and the world outlive a single test, so the fixture resets the world at the start and
 * cancels what is left at the end.
 */
#include "CPI_Sensor.h"
#include "GMAT_Constants.h"
#include "OBS_Observer.h"
#include "SIM_World.h"
#include "TPI_Borrowed.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"
#include "TST_ManualClock.h"
#include "TST_TempFolder.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

namespace {

constexpr double PI = GMAT::PI;

class SensorTest : public testing::Test {
protected:
    SensorTest()
    {
        // The sensor notices the reset when it next follows the world, and then drops readings and
        // settings left by the former test.
        m_world.Reset();
        m_results.Attach(m_sensor.GetResultSubject());
        m_distances.Attach(m_sensor.GetMeasSubject(2));
    }
    // An order still under way would otherwise keep its timer beyond this test.
    ~SensorTest() override { m_sensor.Cancel(); }

    TST::ManualClockC m_clock;
    SIM::WorldC& m_world = SIM::WorldC::Get();
    TPI::SensorC& m_sensor = *TPI::Sensor();
    // This and m_handles are declared before the observers that write to them, so they are
    // destroyed after them.
    std::vector<std::pair<int, int>> m_told;
    std::vector<int> m_handles;
    OBS::ObserverC m_results{[this](int order, int error) { m_told.emplace_back(order, error); }};
    OBS::ObserverC m_distances{[this](int handle, int) { m_handles.push_back(handle); }};
};

// The prism is 30 m east and 40 m north of the station, so hz is atan2(3, 4), with half a circle
// more in face 2. The position is that of the point below the reflector: 403 less the height of
// 1.5 gives 401.5. Both faces have to give the same point.
TEST_F(SensorTest, PointsComeOutWhereThePrismStands)
{
    m_world.PlaceStation(600000, 5200000, 400, 1.625, 0.7);
    m_world.SetUpStation("S1");
    m_world.PlacePrism("T1", 600030, 5200040, 403);
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get());
    config.SetReflectorHeight(1.5F, 3);
    ASSERT_TRUE(config.Activate());

    for (const int face : {1, 2}) {
        SCOPED_TRACE(face);
        m_handles.clear();
        m_world.AimAt("T1", face);
        ASSERT_TRUE(m_sensor.StartDist());
        m_clock.Pass(1500);
        ASSERT_EQ(m_handles.size(), 1U);
        SDI::PositionC position;
        ASSERT_TRUE(m_sensor.GetPosition(static_cast<unsigned short>(m_handles[0]), position));
        EXPECT_NEAR(position.GetEasting(), 600030, 1e-8);
        EXPECT_NEAR(position.GetNorthing(), 5200040, 1e-8);
        EXPECT_NEAR(position.GetHeight(), 401.5, 1e-8);
        SDI::OPTMeasDataC data;
        ASSERT_TRUE(m_sensor.GetMeasurement(static_cast<unsigned short>(m_handles[0]), data));
        EXPECT_NEAR(data.GetHz(), std::atan2(3, 4) + (face == 2 ? PI : 0), 1e-12);
        EXPECT_EQ(data.GetFaceKind(), face);
        EXPECT_EQ(m_sensor.GetFace(), face);
    }
}

// The prism is 100 m east of the instrument and 100 m above its axis at 401.6. At -400 ppm the 100
// m in plan become 99.96 in each case. The height loses those 4 cm just for the atmosphere, which
// acts on the distance itself: 401.6 + 99.96 = 501.56. The other parts act through the plan scale.
TEST_F(SensorTest, TheScaleOfAGridLeavesHeightsAsTheyAre)
{
    using CorrectionT = SDI::OPTCorrectionC;
    m_world.PlaceStation(600000, 5200000, 400, 1.6, 0.7);
    m_world.SetUpStation("S1");
    m_world.PlacePrism("T1", 600100, 5200000, 501.6);  // at 45 degrees
    m_world.AimAt("T1");
    const struct {
        int m_iPart;
        double m_dHeight;
    } cases[] = {{CorrectionT::PPM_Individual, 501.6},
                 {CorrectionT::PPM_Projection, 501.6},
                 {CorrectionT::PPM_HeightReduction, 501.6},
                 {CorrectionT::PPM_Atmosphere, 501.56}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_iPart);
        TPI::CorrectionC correction;
        ASSERT_TRUE(correction.Get());
        for (int part = 0; part < 4; ++part) {
            // Sets one part and clears the other three, since the correction of the former case is
            // still in force.
            correction.SetPpm(part, part == c.m_iPart ? -400.0 : 0.0);
        }
        ASSERT_TRUE(correction.Activate());
        m_handles.clear();
        m_sensor.StartDist();
        m_clock.Pass(1500);
        ASSERT_EQ(m_handles.size(), 1U);
        SDI::PositionC position;
        ASSERT_TRUE(m_sensor.GetPosition(static_cast<unsigned short>(m_handles[0]), position));
        EXPECT_NEAR(position.GetEasting(), 600099.96, 1e-6);
        EXPECT_NEAR(position.GetHeight(), c.m_dHeight, 1e-6);
    }
}

// There is no station at first, so "before" stays empty, and activating it has to take the assumed
// station away again. The assumed one has coordinates but no name, which is enough for GiveBack to
// mark it as set.
TEST_F(SensorTest, WhatWasInForceBeforeAnAssumedStationComesBack)
{
    TPI::InstrumentSetupC before;
    ASSERT_FALSE(before.Get());
    SDI::PositionC origin;
    origin.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    origin.SetCoordinates({0, 0, 0});
    TPI::InstrumentSetupC assumed;
    assumed.SetStationPosition(origin);
    ASSERT_TRUE(assumed.Activate());
    EXPECT_TRUE(TPI::InstrumentSetupC().Get()) << "measures, though it has no name";
    ASSERT_TRUE(before.Activate());
    EXPECT_FALSE(TPI::InstrumentSetupC().Get());
}

// The 100 ppm and the 20 ppm of the atmosphere add up to 120, which makes 12 mm on 100 m. The
// setup typed in has a name but no coordinates and counts as set all the same.
TEST_F(SensorTest, CorrectsDistancesAndKeepsASetupTypedIn)
{
    m_world.PlacePrism("T1", 1000, 1100, 101.5);
    m_world.AimAt("T1");
    TPI::CorrectionC correction;
    ASSERT_TRUE(correction.Get());
    EXPECT_TRUE(correction.IsRefractionOn());
    correction.SetPpm(100.0F);
    correction.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, 20.0);
    ASSERT_TRUE(correction.Activate());

    TPI::InstrumentSetupC setup;
    EXPECT_FALSE(setup.Get());
    setup.SetStationId(L"S7");
    setup.SetInstrumentHeight(1.7F);
    ASSERT_TRUE(setup.Activate());
    TPI::InstrumentSetupC again;
    ASSERT_TRUE(again.Get());
    EXPECT_EQ(again.GetInstrumentHeight(), 1.7F);

    m_sensor.StartDist();
    m_clock.Pass(1000);
    SDI::OPTMeasDataC data;
    ASSERT_TRUE(!m_handles.empty() && m_sensor.GetMeasurement(static_cast<unsigned short>(m_handles[0]), data));
    EXPECT_NEAR(data.GetSlopeDistance(), 100.012, 1e-9);
}

// In the pairs, (3, 19) is a search that found no prism and (2, 24) a turn that did not reach its
// position.
TEST_F(SensorTest, TellsEachOrderOnceAndNeverInsideTheCall)
{
    m_sensor.Turn(1.0, 1.2, 0);
    EXPECT_TRUE(m_told.empty());
    m_sensor.Search(1);  // replaces the turn, whose end is not told
    m_clock.Pass(10000);
    ASSERT_EQ(m_told.size(), 1U);
    EXPECT_EQ(m_told[0], std::pair(3, 19));

    m_told.clear();
    // With these times the half turn takes longer than the limit of 30 s, so it is cut off there;
    // 31000 ms is just past that.
    m_world.SetTimes(1, 0.1, 100);
    m_sensor.Turn(PI, PI / 2, 0);
    m_clock.Pass(31000);
    EXPECT_EQ(m_told, (std::vector{std::pair(2, 24)})) << "a turn that takes too long ends all the same";
    m_world.SetTimes(1, 0.1, 3);

    m_told.clear();
    // The v of 1.1 is a face 1 angle, so Turn converts it to reach face 2. GetAngles converts back
    // and shows 0.5 again.
    m_sensor.Turn(0.5, 1.1, 2);
    m_clock.Pass(5000);
    SDI::OPTMeasDataC angles;
    m_sensor.GetAngles(angles);
    EXPECT_NEAR(angles.GetHz(), 0.5, 1e-12);
    EXPECT_EQ(m_sensor.GetFace(), 2);
    // The telescope is still in face 2 from the turn before, so Turn adds PI to hz and leaves v
    // negative. Read back as face 1 angles, the direction is 1.0 again.
    m_sensor.Turn(1.0, -1.0, 1);
    m_clock.Pass(5000);
    m_sensor.GetAngles(angles);
    EXPECT_NEAR(angles.GetHz(), 1.0, 1e-12) << "towards it, though in the face where it stands";
    m_world.Refuse("Turn");
    EXPECT_FALSE(m_sensor.Turn(0, 1, 0));
}

// At 100 m, 2 mm beside the plumb line is 0.00002 rad, less than the index error of 0.00005, so
// the circle can read beyond the zenith. GetAngles has to return a v that is not negative here, or
// Turn would take its branch for such angles and keep the face.
TEST_F(SensorTest, ChangesTheFaceRightBelowAPrism)
{
    m_world.SetUpStation("S1");
    for (const double index : {-5e-5, 0.0, 5e-5}) {
        for (const double east : {1000.0, 1000.002}) {  // less from the plumb line than the index error
            for (const int face : {1, 2}) {
                SCOPED_TRACE(testing::Message() << index << " " << east << " " << face);
                m_world.SetAxisErrors(0, index, 0);
                m_world.PlacePrism("Line", east, 1000, 201.5);
                m_world.AimAt("Line", face);
                SDI::OPTMeasDataC angles;
                ASSERT_TRUE(m_sensor.GetAngles(angles));
                // The other face is 3 - face: 2 for 1, and 1 for 2.
                ASSERT_TRUE(m_sensor.Turn(angles.GetHz(), angles.GetV(), 3 - face));
                m_clock.Pass(5000);
                m_handles.clear();
                m_sensor.StartDist();
                m_clock.Pass(1500);
                SDI::OPTMeasDataC data;
                ASSERT_TRUE(!m_handles.empty() &&
                            m_sensor.GetMeasurement(static_cast<unsigned short>(m_handles[0]), data));
                EXPECT_EQ(data.GetFaceKind(), 3 - face);
            }
        }
    }
}

// Tracking gives a distance every 100 ms, hence 10 in 1000 ms. Once the prism is hidden the last
// result is (1, 21), a loss of lock, but the order goes on repeating until ResetDist cancels it.
// Cancelling is not told either, so the count stays the same.
TEST_F(SensorTest, TracksUntilItIsStopped)
{
    m_world.PlacePrism("T1", 1000, 1050, 101.5);
    m_world.AimAt("T1");
    TPI::MeasDataC config;
    config.Get();
    config.SetEdmModeTracking();
    config.Activate();
    m_sensor.StartDist();
    EXPECT_TRUE(m_sensor.IsTracking());
    m_clock.Pass(1000);
    EXPECT_EQ(m_handles.size(), 10U);
    m_world.HidePrism("T1");
    m_clock.Pass(100);
    EXPECT_EQ(m_told.back(), std::pair(1, 21));
    m_sensor.ResetDist();
    const std::size_t count = m_told.size();
    m_clock.Pass(1000);
    EXPECT_EQ(m_told.size(), count);
}

// No time passes between the first two calls, so they share a handle. After 150 ms the 100 ms
// limit is over, and the call itself takes a new reading. Without a connection the handle is 0.
TEST_F(SensorTest, ReadsNewAnglesWithoutTheEventLoop)
{
    const unsigned short first = m_sensor.GetMeasHandleLast();
    EXPECT_NE(first, 0);
    EXPECT_EQ(m_sensor.GetMeasHandleLast(), first);
    m_clock.Pass(150);
    EXPECT_NE(m_sensor.GetMeasHandleLast(), first);
    m_world.Connect(SIM::SE_Opt, false);
    EXPECT_EQ(m_sensor.GetMeasHandleLast(), 0);
}

// Switching to EK_IR from "NONE" picks the round reflector with constant 0, while a reflector
// already chosen stays, with its own constant.
TEST_F(SensorTest, MeasuresToAPrismWithItsOwnConstant)
{
    using ReflectorT = TPI::ReflectorConfigC;
    const struct {
        const wchar_t* before;
        int type;
        double constant;
    } cases[] = {{L"NONE", ReflectorT::RT_Round, 0.0}, {L"ALLROUND", ReflectorT::RT_360, 0.023}};
    for (const auto& [before, type, constant] : cases) {
        TPI::MeasDataC config;
        ASSERT_TRUE(config.SetReflector(before));
        ASSERT_TRUE(config.SetEDMKind(TPI::MeasDataC::EK_IR));
        EXPECT_EQ(config.GetReflectorType(), type);
        EXPECT_NEAR(config.GetReflectorConstant(), constant, 1e-6);
        EXPECT_EQ(config.GetEDMKind(), TPI::MeasDataC::EK_IR);
    }
}

// With "NONE" the height in force is 0, and the 1.5 m is kept apart as the rod height until a
// reflector is chosen again, even a different one.
TEST_F(SensorTest, TheRodWaitsWhileThereIsNoPrism)
{
    TPI::MeasDataC config;
    ASSERT_TRUE(config.SetReflector(L"ALLROUND"));
    config.SetReflectorHeight(1.5F, 3);
    ASSERT_TRUE(config.SetReflector(L"NONE"));
    EXPECT_EQ(config.GetReflectorHeight(), 0.0F);
    const TPI::MeasDataC reflectorless = config;
    for (const wchar_t* const next : {L"ROUND", L"FOIL"}) {
        config = reflectorless;
        ASSERT_TRUE(config.SetReflector(next));
        EXPECT_EQ(config.GetReflectorHeight(), 1.5F);
    }

    // A record of an earlier version ends before the rod, whose height was in force.
    ASSERT_TRUE(config.SetReflector(L"NONE"));
    config.SetReflectorHeight(1.5F, 3);
    config.SetRodReflector({});
    config.SetRodHeight(0.0F);
    std::string former = config.Pack();
    // Cuts the rod's reflector and height off the end of the record, which leaves the shorter
    // layout.
    former.resize(former.size() - sizeof(unsigned) - sizeof(float));
    // The first round reads the short record and has to move the 1.5 m to the rod height. The
    // second reads the record packed from that and has to leave it there.
    for (int start = 0; start < 2; ++start) {
        config = TPI::MeasDataC::Unpack(former);
        EXPECT_EQ(config.GetReflectorHeight(), 0.0F);
        EXPECT_EQ(config.GetRodHeight(), 1.5F);
        former = config.Pack();
    }
    EXPECT_THROW(TPI::MeasDataC::Unpack(std::string(former.size(), '\0')), std::runtime_error);
}

/// Each row: what is in force, what is lent, what the application and the surveyor make of it, and what is there
/// afterwards.
TEST_F(SensorTest, GivesBackWhatWasLentAndKeepsTheRest)
{
    const TST::TempFolderC folder;
    CPI::Sensor()->SetRoot(StringC(folder.GetPath().string()));
    struct TargetT {
        const wchar_t* m_szReflector;
        float m_fHeight;
    };
    // The first three rows lend the whole target, so what is chosen meanwhile is gone afterwards.
    // The fourth lends the reflectorless state: "NONE" comes back with height 0, but "SMALL" at
    // 1.8 m, chosen meanwhile, replaces "ALLROUND" at 1.5 m on the rod.
    const struct {
        TPI::BorrowedC::SettingT m_lent;
        std::vector<TargetT> m_before, m_meanwhile, m_after;  ///< one chosen after the other
    } cases[] = {
        {TPI::BorrowedC::BS_Target, {{L"ALLROUND", 1.5F}}, {{L"SMALL", 0.1F}}, {{L"ALLROUND", 1.5F}}},
        {TPI::BorrowedC::BS_Target, {{L"ALLROUND", 1.5F}}, {{L"NONE", 0.0F}}, {{L"ALLROUND", 1.5F}}},
        {TPI::BorrowedC::BS_Target,
         {{L"ALLROUND", 1.5F}, {L"NONE", 0.0F}},
         {{L"SMALL", 0.1F}},
         {{L"ALLROUND", 1.5F}, {L"NONE", 0.0F}}},
        {TPI::BorrowedC::BS_Reflectorless,
         {{L"ALLROUND", 1.5F}, {L"NONE", 0.0F}},
         {{L"SMALL", 1.8F}},
         {{L"SMALL", 1.8F}, {L"NONE", 0.0F}}},
    };
    // Works on a copy and chooses one target after the other. Ending with "NONE" leaves the target
    // before it waiting on the rod, so the helper can build the expected state too.
    const auto choose = [](TPI::MeasDataC config, const std::vector<TargetT>& targets) {
        for (const TargetT& target : targets) {
            EXPECT_TRUE(config.SetReflector(target.m_szReflector));
            config.SetReflectorHeight(target.m_fHeight, 3);
        }
        return config;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        choose(TPI::MeasDataC(), c.m_before).PutInForce();
        TPI::BorrowedC lent(c.m_lent);
        lent.Borrow();
        TPI::MeasDataC meanwhile = choose(m_sensor.GetConfig(), c.m_meanwhile);
        // Belongs to neither kind of loan tested here, so GiveBack has to leave it alone.
        ASSERT_TRUE(meanwhile.SetATRMode(TPI::MeasDataC::AM_Lock));
        meanwhile.PutInForce();
        lent.GiveBack();
        const TPI::MeasDataC expected = choose(TPI::MeasDataC(), c.m_after);
        const TPI::MeasDataC found = m_sensor.GetConfig();
        EXPECT_EQ(found.GetReflectorName(), expected.GetReflectorName());
        EXPECT_EQ(found.GetReflectorHeight(), expected.GetReflectorHeight());
        EXPECT_EQ(found.GetRodReflector(), expected.GetRodReflector());
        EXPECT_EQ(found.GetRodHeight(), expected.GetRodHeight());
        EXPECT_EQ(found.GetATRMode(), TPI::MeasDataC::AM_Lock) << "the surveyor's own";
    }
}

// Get already stands on the first reflector, so the loop checks before it moves on. The 8 is the
// number of rows in REFLECTORS and changes with that table.
TEST_F(SensorTest, KnowsItsReflectors)
{
    TPI::ReflectorConfigC reflectors;
    ASSERT_TRUE(reflectors.Get());
    int count = 0;
    do {
        TPI::MeasDataC config;
        EXPECT_TRUE(config.SetReflector(reflectors.GetName().c_str()));
        EXPECT_EQ(config.GetReflectorType(), reflectors.GetType());
        ++count;
    } while (reflectors.Next());
    EXPECT_EQ(count, 8);
    TPI::MeasDataC config;
    EXPECT_FALSE(config.SetReflector(L"unknown"));
    // Both settings below depend on what the instrument can do, so with no capabilities they are
    // refused.
    m_world.SetCapabilities(0);
    EXPECT_FALSE(config.SetATRMode(SDI::OPTMeasDataC::AM_On));
    EXPECT_FALSE(config.SetEDMMode(SDI::OPTMeasDataC::EM_Precise));
}

// The pair (4, 0) is a picture order without error. The file is written when the order ends, so
// its size is checked after time has passed.
TEST_F(SensorTest, TakesPictures)
{
    const TST::TempFolderC folder;
    const auto path = folder.GetPath() / "a.jpg";
    ASSERT_TRUE(m_sensor.TakePicture(CFA::CT_OVC, StringC(path.string())));
    m_clock.Pass(1000);
    EXPECT_EQ(m_told, (std::vector{std::pair(4, 0)}));
    EXPECT_GT(std::filesystem::file_size(path), 100U);
}

// Carrying moves the station in the world by 5 cm but is not a new setup, so FollowWorld takes
// nothing over and the coordinates stay at exactly 1000.
TEST_F(SensorTest, KnowsNotThatItWasCarried)
{
    m_world.PlaceStation(1000, 1000, 100, 1.5);
    m_world.SetUpStation("S1");
    m_world.Carry("station", 0.05, 0, 0);
    EXPECT_EQ(m_sensor.GetSetup().GetStationPosition().GetEasting(), 1000.0);
}

/// The program keeps the settings whenever it is told of a change.
TEST_F(SensorTest, AStationThatWasLeftIsInDoubtAfterAPowerCutAlsoWhenItWasSetUpByHand)
{
    const TST::TempFolderC folder;
    CPI::Sensor()->SetRoot(StringC(folder.GetPath().string()));
    m_world.SetUpStation("ST1");
    // Following the world makes this a station set up by hand, and the record holds it under
    // byHand as well.
    std::string kept = m_sensor.PackSettings();
    bool isTold = false;
    OBS::ObserverC settings([&isTold](int, int) { isTold = true; });
    settings.Attach(m_sensor.GetSettingsSubject());
    TPI::BorrowedC left(TPI::BorrowedC::BS_StationLeft);
    left.Borrow();
    // The first record dates from before the station was left; a change told during Borrow
    // replaces it.
    if (isTold) {
        kept = m_sensor.PackSettings();
    }

    // Stands for the power cut: the sensor goes back to its defaults and gets its settings from
    // the record, and GiveBackAll then settles what was still borrowed.
    m_world.Reset();
    ASSERT_TRUE(m_sensor.TakeUpSettings(kept));
    CPI::BorrowedC::GiveBackAll();
    EXPECT_EQ(m_sensor.GetSetup().GetStationId(), StringC(L"ST1"));
    EXPECT_TRUE(m_sensor.GetSetup().IsInDoubt());
}

/// As the program keeps it: the settings at the end, then what was borrowed.
TEST_F(SensorTest, AfterAPowerCutItIsSetAsTheSurveyorLeftIt)
{
    const TST::TempFolderC folder;
    CPI::Sensor()->SetRoot(StringC(folder.GetPath().string()));
    m_world.PlaceStation(5000, 3000, 50, 1.55, 0.2);
    m_world.SetUpStation("ST1");
    TPI::InstrumentSetupC station = m_sensor.GetSetup();
    station.SetJobs({L"Site B"});
    ASSERT_TRUE(station.Activate());
    TPI::MeasDataC config = m_sensor.GetConfig();
    config.SetReflectorHeight(1.3F, 3);
    // REFLECTORS has no row of this name, so the right side applies and makes the configuration
    // reflectorless. The 1.3 m then waits as the rod height that is checked at the end.
    ASSERT_TRUE(config.SetReflector(L"Mini360") || config.SetEDMKind(TPI::MeasDataC::EK_RL));
    ASSERT_TRUE(config.Activate());

    // An application with a height and a station of its own; the surveyor turns the recognition off meanwhile.
    TPI::BorrowedC height(TPI::BorrowedC::BS_ReflectorHeight), before(TPI::BorrowedC::BS_Station);
    height.Borrow();
    before.Borrow();
    config.SetReflectorHeight(0.0F, 3);
    config.SetATRMode(TPI::MeasDataC::AM_Off);
    config.SetEDMMode(TPI::MeasDataC::EM_Tracking);
    ASSERT_TRUE(config.Activate());
    // Activating an empty setup clears the station in force, so ST1 can come back at the end just
    // through what was borrowed.
    ASSERT_TRUE(TPI::InstrumentSetupC().Activate());
    EXPECT_EQ(m_sensor.GetSetup().GetSetupStatus(), SDI::OPTSetupDataC::ISS_NullState);

    // Packed while there is no station, the recognition is off and tracking is on. GiveBackAll
    // brings the station back, TakeUpSettings itself turns tracking into standard, and the
    // recognition stays off because it was not borrowed.
    const std::string kept = m_sensor.PackSettings();
    m_world.Reset();
    // A string that is not a valid record is turned down, and the good one can still be taken up
    // after it.
    EXPECT_FALSE(m_sensor.TakeUpSettings("damaged"));
    ASSERT_TRUE(m_sensor.TakeUpSettings(kept));
    CPI::BorrowedC::GiveBackAll();
    EXPECT_EQ(m_sensor.GetConfig().GetRodHeight(), 1.3F) << "it waits for the next prism";
    EXPECT_EQ(m_sensor.GetConfig().GetReflectorType(), config.GetReflectorType());
    EXPECT_EQ(m_sensor.GetConfig().GetATRMode(), TPI::MeasDataC::AM_Off);
    EXPECT_EQ(m_sensor.GetConfig().GetEDMMode(), TPI::MeasDataC::EM_Standard) << "tracking ends with its screen";
    EXPECT_EQ(m_sensor.GetSetup().GetStationId(), StringC(L"ST1"));
    EXPECT_EQ(m_sensor.GetSetup().GetStationPosition().GetEasting(), 5000.0);
    EXPECT_EQ(m_sensor.GetSetup().GetJobs(), std::vector<StringC>{L"Site B"});
}

}  // namespace
