// The total station shows where the point is.

#include "RDT_StakeScreenTest.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"

namespace RDT {
namespace {

// Drives the stake screen through lists of calls and checks that the telescope turns to the point
// to be staked, stops on request and switches the laser pointer on only where it should. Act sends
// the calls, m_clock.Pass lets the simulated turn take its time, and the sensor's angles are then
// compared with angles computed here from the road's geometry. Angles must be read after the clock
// has moved on, or a turn would still be under way.
class TurnToPointTest : public StakeScreenTest {
protected:
    TurnToPointTest() { EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt)); }

    void Choose(const std::string& calls)
    {
        Act(R"([["Key", 6], ["Tab", 6]])");
        Act(calls);
        Act(R"([["Key", 0]])");
    }

    static SDI::OPTMeasDataC GetAngles()
    {
        SDI::OPTMeasDataC angles;
        EXPECT_TRUE(TPI::Sensor()->GetAngles(angles));
        return angles;
    }
    /// Of the reflector over the point, seen from the tilting axis.
    static double GetBearing(const GMP::Point3DC& point)
    {
        const double bearing = std::atan2(point.GetX() - 1000.0, point.GetY() - 1000.0);
        // atan2 gives -pi to pi; a point at (999, 1000) yields -pi/2 and becomes 3 pi/2.
        return bearing < 0.0 ? bearing + 2.0 * std::numbers::pi : bearing;
    }
    static double GetZenithAngle(const GMP::Point3DC& point)
    {
        TPI::MeasDataC config;
        EXPECT_TRUE(config.Get());
        // Counted from straight up, so a target level with the axis at 431.5 gives pi/2 and a
        // higher one less.
        return std::atan2(std::hypot(point.GetX() - 1000.0, point.GetY() - 1000.0),
                          point.GetZ() + config.GetReflectorHeight() - 431.5);
    }
};

TEST_F(TurnToPointTest, WhenTheUserWantsIt)
{
    Act(R"([["Item", 1], ["Key", 0], ["Key", 1]])");
    EXPECT_EQ(GetScreen()["info"], "There is no point to turn to yet. Enter its chainage.");

    m_world.Aim(1.0, 1.3);
    Act(R"([["Enter", 6, "10"], ["Enter", 5, "1250"]])");
    m_clock.Pass(5000);
    EXPECT_NEAR(GetAngles().GetHz(), 1.0, 1e-6);  // somebody may look through the telescope
    Act(R"([["Key", 1]])");
    m_clock.Pass(5000);
    EXPECT_NEAR(GetAngles().GetHz(), GetBearing(m_road.GetPoint(250.0, 0.0)), 1e-6);
    EXPECT_NEAR(GetAngles().GetV(), GetZenithAngle(m_road.GetPoint(250.0, 0.0)), 1e-6);

    Choose(R"([["Choose", 35, "2D"]])");
    m_world.Aim(1.0, 1.3);
    Act(R"([["Key", 4], ["Key", 1]])");
    m_clock.Pass(5000);
    EXPECT_NEAR(GetAngles().GetHz(), GetBearing(m_road.GetPoint(260.0, 0.0)), 1e-6);
    // In 2D only the direction is turned to, so V stays as Aim left it.
    EXPECT_NEAR(GetAngles().GetV(), 1.3, 1e-6);

    // The user can stop it.
    m_world.Aim(3.0, 1.3);
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetKeyLabel(0), "Stop");
    Act(R"([["Key", 0]])");
    // Time runs on after the stop, so that a turn that had not ended would show in Hz.
    m_clock.Pass(5000);
    EXPECT_EQ(GetKeyLabel(0), "Measure");
    EXPECT_NEAR(GetAngles().GetHz(), 3.0, 1e-6);

    // On its way to a point that is not to be staked any more it stops.
    Act(R"([["Key", 1], ["Key", 4]])");
    m_clock.Pass(5000);
    EXPECT_NEAR(GetAngles().GetHz(), 3.0, 1e-6);

    // A telescope that follows the rod stays on it.
    const GMP::Point3DC rod = m_road.GetPoint(245.0, 0.0);
    m_world.PlacePrism("Rod", rod.GetX(), rod.GetY(), rod.GetZ());
    m_world.AimAt("Rod");
    Act(R"([["Key", 0]])");
    m_clock.Pass(5000);
    EXPECT_EQ(GetKeyLabel(1), "");
    // Key 4 was pressed twice since 1250, which makes 1270 with steps of 10; the rod at 245 is 25
    // m short of it.
    EXPECT_NEAR(GetArrow("forward"), 25.0, 1e-3);
}

TEST_F(TurnToPointTest, UntilTheBeamMeetsTheGroundThere)
{
    // Level, and 3 m below the road.
    const GMP::Point3DC point = m_road.GetPoint(250.0, 0.0);
    m_world.SetRoom(0.0, 0.0, point.GetZ() - 3.0, 3000.0, 3000.0, 100.0);
    struct CaseT {
        const char* m_szSettings;
        bool m_bThere;
    };
    // Starts one step of 0.1 early, because each case presses Key 4 first: the first one stakes
    // 1250.0.
    Act(R"([["Item", 1], ["Key", 0], ["Enter", 6, "0.1"], ["Enter", 5, "1249.9"]])");
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get());
    config.SetEDMKind(SDI::OPTMeasDataC::EK_RL);
    ASSERT_TRUE(config.Activate());
    // The cases build on each other: the last changes item 37 alone and keeps 3D and the pointer
    // setting. With the ground 3 m below, 2.9 is too little and 3.1 is enough, while 2D ignores
    // the height.
    for (const CaseT& c : {CaseT{R"([["Choose", 35, "2D, measured"], ["Choose", 40, "On at the point"]])", true},
                           {R"([["Choose", 35, "3D, measured"], ["Enter", 37, "2.9"]])", false},
                           {R"([["Enter", 37, "3.1"]])", true}}) {
        SCOPED_TRACE(c.m_szSettings);
        Choose(c.m_szSettings);
        Act(R"([["Key", 4], ["Key", 1]])");
        m_clock.Pass(10000);
        EXPECT_LT(std::hypot(GetArrow("forward"), GetArrow("right")), 0.02);
        EXPECT_EQ(TPI::Sensor()->IsLaserPointerOn(), c.m_bThere);
    }
    // The last case left the pointer on, so this shows that leaving the screen switches it off.
    Act(R"([["Escape"]])");
    EXPECT_FALSE(TPI::Sensor()->IsLaserPointerOn());
}

}  // namespace
}  // namespace RDT
