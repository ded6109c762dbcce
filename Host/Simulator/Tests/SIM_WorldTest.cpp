#include "SIM_World.h"
#include "TST_ManualClock.h"

#include <gtest/gtest.h>

#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>

namespace {

constexpr double PI = std::numbers::pi;

class WorldTest : public testing::Test {
protected:
    WorldTest() { m_world.Reset(); }

    int Measure(SIM::ReadingT& reading, int mode = SIM::WorldC::DM_TargetRecognition)
    {
        m_world.Start(SIM::WorldC::OR_Distance, 0, 0, mode);
        return m_world.Finish(reading);
    }
    int Measure(int mode = SIM::WorldC::DM_TargetRecognition)
    {
        SIM::ReadingT reading;
        return Measure(reading, mode);
    }

    TST::ManualClockC m_clock;
    SIM::WorldC& m_world = SIM::WorldC::Get();
};

TEST_F(WorldTest, MeasuresAPrismWhereItStands)
{
    m_world.PlaceStation(600000, 5200000, 400, 1.6, 0.5);
    m_world.PlacePrism("T1", 600030, 5200040, 413.6);
    m_world.Aim(std::atan2(3, 4) + 0.01, 1.32);
    SIM::ReadingT reading;
    ASSERT_EQ(Measure(reading), 0);
    EXPECT_NEAR(reading.distance, std::sqrt(2500 + 144), 1e-9);
    EXPECT_NEAR(reading.hz, std::atan2(3, 4) - 0.5, 1e-12);
    EXPECT_NEAR(reading.v, std::atan2(50, 12), 1e-12);
    double height = 0;
    ASSERT_EQ(m_world.MeasureHeight(height), 0);
    EXPECT_EQ(height, 1.6);
}

TEST_F(WorldTest, FacesDifferByTheAxisErrorsAlone)
{
    m_world.PlacePrism("T1", 1050, 1000, 130);
    m_world.SetAxisErrors(0.0002, 0.0001, 0.00005);
    SIM::ReadingT first, second;
    m_world.AimAt("T1", 1);
    ASSERT_EQ(Measure(first), 0);
    m_world.AimAt("T1", 2);
    ASSERT_EQ(Measure(second), 0);
    EXPECT_GT(second.v, PI);
    EXPECT_NEAR((first.hz + second.hz - PI) / 2, PI / 2, 1e-12);
    EXPECT_NEAR((first.v + 2 * PI - second.v) / 2, std::atan2(50, 28.5), 1e-12);
    EXPECT_GT(std::abs(first.hz - PI / 2), 0.0002);

    // Sent to what the circles read, the telescope reads just that.
    m_world.Start(SIM::WorldC::OR_Turn, first.hz, first.v);
    SIM::ReadingT turned;
    m_world.Finish(turned);
    EXPECT_NEAR(turned.hz, first.hz, 1e-12);
    EXPECT_NEAR(turned.v, first.v, 1e-12);
}

TEST_F(WorldTest, BringsAboutItsErrors)
{
    using SIM::WorldC;
    EXPECT_EQ(Measure(), 18);
    EXPECT_EQ(Measure(0), 7);
    m_world.PlacePrism("far", 1000, 4600, 101.5);
    EXPECT_EQ(Measure(), 4);
    m_world.PlacePrism("far", 1000, 1000.3, 101.5);
    EXPECT_EQ(Measure(), 30);
    m_world.PlacePrism("far", 1000, 1020, 101.5);
    EXPECT_EQ(Measure(), 0);
    m_world.SetTilt(0.002, 0);
    EXPECT_EQ(Measure(), 15);
    m_world.SetTilt(0, 0);

    const int tracking = WorldC::DM_TargetRecognition | WorldC::DM_Tracking;
    EXPECT_EQ(Measure(tracking), 0);
    m_world.HidePrism("far");
    EXPECT_EQ(Measure(tracking), 21);
    m_world.HidePrism("far", false);
    EXPECT_EQ(Measure(tracking), 22);
    EXPECT_EQ(Measure(tracking), 0);

    m_world.Fail(13, 2, "far");
    EXPECT_EQ(Measure(), 13);
    EXPECT_EQ(Measure(), 13);
    EXPECT_EQ(Measure(), 0);
    m_world.Start(WorldC::OR_Search, 0, 0, 1);
    m_world.Interrupt();
    SIM::ReadingT reading;
    EXPECT_EQ(m_world.Finish(reading), 2);
    m_world.Refuse("Setup.Get");
    EXPECT_TRUE(m_world.IsRefused("Setup.Get"));
    EXPECT_FALSE(m_world.IsRefused("Setup.Get"));
}

TEST_F(WorldTest, LetsGoOfWhatItTracksWhenItIsAimedAnew)
{
    const int tracking = SIM::WorldC::DM_TargetRecognition | SIM::WorldC::DM_Tracking;
    m_world.PlacePrism("north", 1000, 1010, 101.5);
    m_world.PlacePrism("east", 1020, 1000, 101.5);
    m_world.AimAt("north");
    SIM::ReadingT reading;
    ASSERT_EQ(Measure(reading, tracking), 0);
    EXPECT_NEAR(reading.distance, 10, 1e-9);
    m_world.AimAt("east");
    ASSERT_EQ(Measure(reading, tracking), 0);
    EXPECT_NEAR(reading.distance, 20, 1e-9);
    m_world.TurnBy(-PI / 2, 0);
    ASSERT_EQ(Measure(reading, tracking), 0);
    EXPECT_NEAR(reading.distance, 10, 1e-9);
}

TEST_F(WorldTest, SearchesRoundTheHorizon)
{
    m_world.PlacePrism("north", 1000, 1050, 120);
    m_world.PlacePrism("east", 1050, 1000, 90);
    m_world.PlacePrism("west", 950, 1000, 101.5);
    m_world.AimAt("north");
    const double seconds = m_world.Start(SIM::WorldC::OR_Search, 0, 0, 1);
    EXPECT_NEAR(seconds, 1.5, 1e-9) << "a quarter turn";
    m_clock.Pass(750);
    EXPECT_NEAR(m_world.Read().hz, PI / 4, 1e-6) << "half way";
    SIM::ReadingT reading;
    ASSERT_EQ(m_world.Finish(reading), 0);
    EXPECT_NEAR(reading.hz, PI / 2, 1e-12);
    m_world.Start(SIM::WorldC::OR_Search, 0, 0, 2);
    ASSERT_EQ(m_world.Finish(reading), 0);
    EXPECT_NEAR(std::remainder(reading.hz, 2 * PI), 0, 1e-12);
    m_world.RemovePrisms();
    m_world.Start(SIM::WorldC::OR_Search, 0, 0, 1);
    EXPECT_EQ(m_world.Finish(reading), 19);
}

TEST_F(WorldTest, ASearchEndsOnThePrismThatItFindsWhileSpinningUp)
{
    constexpr double gon = PI / 200;
    m_world.PlacePrism("north", 1000, 1050, 101.5);
    m_world.PlacePrism("east", 1050, 1000, 101.5);
    m_world.PlacePrism("steep", 1010, 1010, 120);  // 58 gon above the horizon, on the way to the east
    m_world.SetSpinUp(10 * gon);
    m_world.Aim(5 * gon, PI / 2);
    SIM::ReadingT reading;
    m_world.Start(SIM::WorldC::OR_Search, 0, 0, 1);
    ASSERT_EQ(m_world.Finish(reading), 0);
    EXPECT_NEAR(std::remainder(reading.hz, 2 * PI), 0, 1e-12);
    EXPECT_EQ(Measure(), 0);

    m_world.Start(SIM::WorldC::OR_Search, 0, 0, 1);
    ASSERT_EQ(m_world.Finish(reading), 0);
    EXPECT_NEAR(reading.hz, PI / 2, 1e-12);
}

TEST_F(WorldTest, MovesWithTheClockAndHitsWalls)
{
    m_world.PlacePrism("T1", 1000, 1010, 101.5);
    m_world.MovePrism("T1", 1000, 1030, 101.5, 10);
    m_clock.Pass(5000);
    SIM::ReadingT reading;
    ASSERT_EQ(Measure(reading), 0);
    EXPECT_NEAR(reading.distance, 20, 1e-9);

    m_world.SetRoom(990, 990, 99, 20, 30, 5);
    m_world.Aim(PI, PI / 2);
    ASSERT_EQ(Measure(reading, SIM::WorldC::DM_Reflectorless), 0);
    EXPECT_NEAR(reading.distance, 10, 1e-9);
    for (const SIM::ScanPointT& point : m_world.Scan()) {
        const double wall = std::min({std::abs(point.x - 990), std::abs(point.x - 1010), std::abs(point.y - 990),
                                      std::abs(point.y - 1020), std::abs(point.z - 99), std::abs(point.z - 104)});
        ASSERT_LT(wall, 1e-9);
    }
}

TEST_F(WorldTest, WhatIsScannedCanBeMeasuredWithoutAPrism)
{
    m_world.PlaceStation(1000, 1000, 100, 1.5);
    std::vector<SIM::ScanPointT> wall;  // seen askew
    for (int i = 0; i <= 200; ++i) {
        wall.push_back({1010 + i * 0.05, 1010, 101.5, 1, 1, 1, 1});
    }
    m_world.SetScan(wall);
    m_world.Aim(std::atan2(15.01, 10), PI / 2);
    EXPECT_NE(Measure(), 0);
    SIM::ReadingT reading;
    ASSERT_EQ(Measure(reading, SIM::WorldC::DM_Reflectorless), 0);
    EXPECT_NEAR(reading.distance * std::cos(reading.hz), 10, 1e-9);
    EXPECT_NEAR(reading.distance * std::sin(reading.hz), 15, 1e-9);
    m_world.Aim(0, PI / 2);
    EXPECT_NE(Measure(SIM::WorldC::DM_Reflectorless), 0) << "beside the wall";
}

TEST_F(WorldTest, RefusesWrongCallsWithAReason)
{
    std::string error;
    EXPECT_TRUE(m_world.Run(R"([["PlacePrism", "T1", 1050, 2080, 110], ["Fail", 3], ["SetScan", [[1, 2, 3]]]])", error))
        << error;
    struct CaseT {
        const char *m_szCalls, *m_szReason;
    };
    const CaseT cases[] = {
        {"[", "no JSON list"},
        {R"([["PlacePrisms"]])", "There is no call \"PlacePrisms\""},
        {R"([["AimAt", "T9"]])", "There is no prism \"T9\""},
        {R"([["PlacePrism", "T2", 1050]])", "takes 4 to 5 arguments, not 2"},
        {R"([["PlacePrism", "T2", "east", 2080, 110]])", "Argument 2 of PlacePrism"},
        {R"([["HidePrism", "T1", 1]])", "Argument 2 of HidePrism"},
        {R"(["Reset"])", "A call is a list"},
    };
    for (const CaseT& c : cases) {
        error.clear();
        EXPECT_FALSE(m_world.Run(c.m_szCalls, error));
        EXPECT_NE(error.find(c.m_szReason), std::string::npos) << error;
    }
    EXPECT_EQ(m_world.Describe().find("T2"), std::string::npos);
}

TEST_F(WorldTest, CarriesWhatBelongsTogether)
{
    std::string error;
    ASSERT_TRUE(m_world.Run(R"([["PlaceRover", 1010, 1005, 100], ["PlacePrism", "Rod", 1010.03, 1005, 102],
        ["PlacePrism", "Staff/low", 1020, 1010, 101], ["PlacePrism", "Staff/high", 1020.2, 1010, 102],
        ["PlacePrism", "Staff2", 1020, 1010, 101], ["MovePrism", "Staff2", 1020, 1010, 100, 100],
        ["Carry", "rover", 0.001, -1], ["Carry", "Staff", 5, 0, 0.5], ["Carry", "Staff2", 1, 0, 0],
        ["Carry", "station", -1, 0, 0]])",
                            error))
        << error;
    m_clock.Pass(50000);
    const auto site = nlohmann::json::parse(m_world.Describe());
    const std::vector<std::array<double, 3>> expected = {
        {1010.031, 1004, 102}, {1025, 1010, 101.5}, {1025.2, 1010, 102.5}, {1021, 1010, 100.5}};
    for (std::size_t i = 0; i < expected.size(); ++i) {
        SCOPED_TRACE(site["prisms"][i]["name"]);
        EXPECT_NEAR(site["prisms"][i]["e"], expected[i][0], 1e-9);
        EXPECT_NEAR(site["prisms"][i]["n"], expected[i][1], 1e-9);
        EXPECT_NEAR(site["prisms"][i]["h"], expected[i][2], 1e-9);
    }
    EXPECT_NEAR(site["rover"]["n"], 1004, 1e-9);
    EXPECT_NEAR(site["station"]["e"], 999, 1e-9);
}

TEST_F(WorldTest, ComesBackFromItsCalls)
{
    std::string error;
    ASSERT_TRUE(m_world.Run(R"([["PlaceStation", 600000.123, 5200000.456, 400, 1.6, 0.5], ["SetUpStation", "S7"],
        ["PlacePrism", "T1", 600030, 5200040, 413.6, 3], ["MovePrism", "T1", 600031, 5200040, 413.6, 86400],
        ["PlacePrism", "T2", 600010, 5200000, 401], ["HidePrism", "T2"], ["AimAt", "T1", 2], ["SetTilt", 0.001, 0],
        ["SetRoom", 599990, 5199990, 399, 20, 20, 5], ["SetAxisErrors", 0, 0.0001, 0], ["SetInstrumentClock", 5000, 20],
        ["Connect", 1, false], ["SetFeature", 16, false], ["SetBattery", 7], ["PlaceRoverWgs84", 0.8, 0.1, 500],
        ["SetScan", [[1, 2, 3, 4, 5, 6, 7]]], ["SetMeter", 3.5], ["Fail", 3, -1, "T2"], ["Refuse", "Scan", 2]])",
                            error))
        << error;
    m_clock.Pass(3600000);
    const std::string calls = m_world.ToCalls();
    m_world.Reset();
    ASSERT_NE(m_world.ToCalls(), calls);
    ASSERT_TRUE(m_world.Run(calls, error)) << error;
    EXPECT_EQ(m_world.ToCalls(), calls);
    EXPECT_EQ(nlohmann::json::parse(m_world.Describe())["telescope"]["face"], 2);
    m_clock.Pass(82800000);
    EXPECT_NEAR(nlohmann::json::parse(m_world.Describe())["prisms"][0]["e"], 600031, 1e-6);
}

}  // namespace
