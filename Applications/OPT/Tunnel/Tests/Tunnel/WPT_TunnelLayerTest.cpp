// Outlines of all shapes, drawn both ways, as the comparison with a tunnel meets them.

#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_MultipointCurve.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbRoadSuperElevation.h"
#include "RCL_DesignCheck.h"
#include "RCL_SampleDesign.h"
#include "TST_Job.h"
#include "WPT_TunnelBusiness.h"
#include "WPT_TunnelLayer.h"
#include "WP_CrossSection.h"
#include "WP_SetoutModel.h"
#include "WP_TunnelCalc.h"

#include <cmath>

namespace WPT {
namespace {

using namespace WP;

// The constructor, Load and LoadLayer use the same job mode, so profiles, axis and tunnel come
// from one database.
constexpr auto MODE = ABL::AppSystemInfoC::JM_TunnelJob;

// A point of a profile: x runs across the axis, positive to the right, and y upwards from it. The
// height stays undefined, because an outline is flat.
GMP::Point3DC At(double x, double y)
{
    return {x, y, GMP::UNDEFINED};
}

// Goes through the middle point, so the order of from and to decides the sense of rotation. A
// failure is only noted with EXPECT, since the fatal ASSERT macros of GoogleTest need a function
// that returns void.
GMP::CircularArcC MakeArc(const GMP::Point3DC& from, const GMP::Point3DC& middle, const GMP::Point3DC& to)
{
    GMP::CircularArcC arc;
    EXPECT_EQ(arc.Create(from, middle, to), S_OK);
    return arc;
}

/// Profiles of the test's own on the axis of the sample tunnel, which is straight for the first 150 m and falls by
/// 1.5 %.
class TunnelLayerTest : public TST::JobTestC {
protected:
    using OutlineT = GMP::RefCountPtrC<GMP::PolycurveC>;

    // The job has to be active before the sample can be made in it. Tests with profiles of their
    // own need the sample too, because Load looks up its "Tunnel axis" by name.
    TunnelLayerTest()
    {
        EXPECT_TRUE(Activate("Site", MODE));
        m_uSample = RCL::CreateSampleTunnel(GetJob(MODE)).GetUniqueId();
    }

    // The fold over the comma operator adds the segments from left to right, so the order of the
    // arguments is the direction of drawing. Tests that ask for segment or edge 0 rely on it.
    template <class... SegmentsT>
    static OutlineT MakeOutline(const SegmentsT&... segments)
    {
        const OutlineT outline(new GMP::Polyline2DC);
        (outline->AddSegment(segments), ...);
        return outline;
    }

    // Stores a new layer with one linked feature for each pair of chainage and outline and makes
    // it the layer that m_tunnel measures against. A test may call it several times; GetDeviation
    // then answers for the latest one. Callers check the result for null before they go on.
    GMP::RefCountPtrC<TunnelLayerC> Load(const std::vector<std::pair<double, OutlineT>>& profiles)
    {
        ODM::DbDatabaseC* job = GetJob(MODE);
        const auto layer = ODM::DbFeatureC::Create(job, "Lining", {});
        for (const auto& [chainage, outline] : profiles) {
            auto profile = ODM::DbFeatureC::Create(job, "Profile", outline);
            profile.SetChainage(chainage);
            ODM::DbLayerLinkC::Create(layer, profile);
        }
        // A profile knows only its chainage. The axis linked with this flag gives the layer its
        // place in space, so without it the chainages would have nothing to refer to.
        ODM::DbLayerLinkC::Create(layer, ODM::DbFeatureC::Find(job, "Tunnel axis"))
            .SetFlags(ODM::DbLayerLinkC::LLF_Centreline);
        return m_tunnel.LoadLayer(layer.GetUniqueId(), MODE).Cast<TunnelLayerC>();
    }

    // Turns a place relative to the axis into site coordinates: along the bearing of 110 degrees,
    // then at right angles to it, positive to the right. At 100 m the axis stands at 380 - 1.5 =
    // 378.5 m. It follows the sample axis only on its straight part, so distances have to stay
    // below 150 m.
    static GMP::Point3DC GetPoint(double distance, double across, double above)
    {
        const double bearing = 110.0 * GMAT::PI / 180.0;
        return {601000.0 + distance * std::sin(bearing) + across * std::cos(bearing),
                5201000.0 + distance * std::cos(bearing) - across * std::sin(bearing),
                380.0 - 0.015 * distance + above};
    }
    // Negative inside the outline and positive outside. The result may be invalid, which some
    // tests expect, so they ask IsValid before they would read a number.
    RCL::DoubleC GetDeviation(double distance, double across, double above)
    {
        return m_tunnel.CalculateProjection(GetPoint(distance, across, above))->GetDouble(MVI_ActProfileOffset);
    }

    // Keeps the layer loaded last and the result of the latest projection; GetDeviation and the
    // tests that read the setout model share it.
    TunnelBusinessC m_tunnel;
    unsigned m_uSample = 0;
};

TEST_F(TunnelLayerTest, HoldsWhicheverWayTheOutlineWasDrawn)
{
    // A circle of 5 m around the axis, cut off by a floor 3 m below it: an arc of more than half a turn.
    const GMP::Point3DC left = At(-4.0, -3.0), top = At(0.0, 5.0), right = At(4.0, -3.0);
    // A whole circle of 5 m, drawn from its lowest point.
    const auto makeCircle = [](bool clockwise) {
        // Start and end are the same point here, so the three points of MakeArc could not tell the
        // way round. The centre and the flag do.
        GMP::CircularArcC circle;
        EXPECT_EQ(circle.Create(At(0.0, -5.0), At(0.0, -5.0), At(0.0, 0.0), clockwise), S_OK);
        return circle;
    };
    struct CaseT {
        const char* m_szName;
        OutlineT m_outline;
        double m_dFloor;
        bool m_bClockwise;
    };
    // Left over the top to the right is clockwise, and the floor goes back from right to left to
    // close it. The second case swaps both, so the shape stays the same and only the direction
    // differs. The deviations below must therefore not change their sign.
    const CaseT cases[] = {
        {"floor, clockwise", MakeOutline(MakeArc(left, top, right), GMP::LineC(right, left)), -3.0, true},
        {"floor, anticlockwise", MakeOutline(MakeArc(right, top, left), GMP::LineC(left, right)), -3.0, false},
        {"circle, clockwise", MakeOutline(makeCircle(true)), -5.0, true},
        {"circle, anticlockwise", MakeOutline(makeCircle(false)), -5.0, false},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const auto layer = Load({{0.0, c.m_outline}});
        ASSERT_FALSE(layer.IsNull());
        EXPECT_EQ(layer->IsProfileClockwise(), c.m_bClockwise);
        // At the height of the axis the wall is 5 m away, so 4.9 m lies 0.1 m inside, and 5.1 m on
        // the other side 0.1 m outside.
        EXPECT_NEAR(GetDeviation(50.0, 4.9, 0.0).GetDbl(), -0.1, 1e-4);
        EXPECT_NEAR(GetDeviation(60.0, -5.1, 0.0).GetDbl(), 0.1, 1e-4);
        EXPECT_NEAR(GetDeviation(70.0, 0.0, 4.8).GetDbl(), -0.2, 1e-4);
        // A slanting direction: 3.06 and 4.08 are 5.1 times 0.6 and 0.8, so the point is 5.1 m
        // from the centre and 0.1 m outside.
        EXPECT_NEAR(GetDeviation(80.0, 3.06, 4.08).GetDbl(), 0.1, 1e-4);
        // Just below and just above the lowest place, which is the flat floor at -3 or the bottom
        // of the circle at -5. With a floor the nearest element is a line, not the arc.
        EXPECT_NEAR(GetDeviation(90.0, 0.0, c.m_dFloor - 0.1).GetDbl(), 0.1, 1e-4);
        EXPECT_NEAR(GetDeviation(90.0, 0.0, c.m_dFloor + 0.1).GetDbl(), -0.1, 1e-4);
    }
}

TEST_F(TunnelLayerTest, TellsInsideFromOutsideWhereTheOutlineIsOpen)
{
    // No wall on the right.
    const GMP::Point3DC floor = At(3.0, -1.0), foot = At(-4.0, -1.0), shoulder = At(-1.0, 3.0), roof = At(3.0, 4.5);
    // The same three lines in both directions, then again with a line of no length at the free end
    // of the floor. Such a line has no direction, so it cannot say which side is inside, neither
    // as the first element nor as the last one.
    for (const OutlineT& outline :
         {MakeOutline(GMP::LineC(floor, foot), GMP::LineC(foot, shoulder), GMP::LineC(shoulder, roof)),
          MakeOutline(GMP::LineC(roof, shoulder), GMP::LineC(shoulder, foot), GMP::LineC(foot, floor)),
          MakeOutline(GMP::LineC(floor, floor), GMP::LineC(floor, foot), GMP::LineC(foot, shoulder),
                      GMP::LineC(shoulder, roof)),
          MakeOutline(GMP::LineC(roof, shoulder), GMP::LineC(shoulder, foot), GMP::LineC(foot, floor),
                      GMP::LineC(floor, floor))}) {
        const auto layer = Load({{0.0, outline}});
        ASSERT_FALSE(layer.IsNull());
        SCOPED_TRACE(layer->IsProfileClockwise());
        EXPECT_NEAR(GetDeviation(50.0, 0.0, -0.9).GetDbl(), -0.1, 1e-4);
        EXPECT_NEAR(GetDeviation(50.0, 0.0, -1.1).GetDbl(), 0.1, 1e-4);
        // The point is 0.24 m left of the foot and 0.07 m above it, so the foot itself is nearest,
        // at 0.25 m. The floor, drawn out beyond the foot, would have the point above it and thus
        // inside; only the wall shows that it is outside.
        EXPECT_NEAR(GetDeviation(50.0, -4.24, -0.93).GetDbl(), 0.25, 1e-4) << "beside the foot";
        // 0.06 m to the left and 0.08 m up from the shoulder, past the ends of wall and roof
        // alike, so the distance is the 0.1 m to the corner.
        EXPECT_NEAR(GetDeviation(50.0, -1.06, 3.08).GetDbl(), 0.1, 1e-4) << "beside the shoulder";
        // Past the end of the floor and 0.08 m below it. No second element meets there, so the
        // side comes from the floor alone.
        EXPECT_NEAR(GetDeviation(50.0, 3.06, -1.08).GetDbl(), 0.1, 1e-4) << "beyond the free end";
    }
}

/// The number of a point, and the colour that a scan gets there.
TEST_F(TunnelLayerTest, SaysTheSameAsTheColoursBesideAndBelowAnOpenOutline)
{
    const GMP::Point3DC left = At(-4.0, 0.0), shoulder = At(-3.0, 3.0), dent = At(0.0, 2.5), other = At(3.0, 3.0),
                        right = At(4.0, 0.0);
    const auto layer = Load({{0.0, MakeOutline(GMP::LineC(left, shoulder), GMP::LineC(shoulder, dent),
                                               GMP::LineC(dent, other), GMP::LineC(other, right))}});
    ASSERT_FALSE(layer.IsNull());
    // The dent hangs down to 2.5 m and is the nearest place, 0.1 m aside and 2.7 m higher. Both
    // lines that meet there run upwards from it, yet the point below counts as inside.
    EXPECT_NEAR(GetDeviation(50.0, 0.1, -0.2).GetDbl(), -std::hypot(0.1, 2.7), 1e-4);
    const RCL::DesignCheckC colours(*layer);
    // 18 by 11 points, on both sides of the outline, above it and below its free ends. Across goes
    // from -0.45 to 0.25, so no point lies on the middle line, where the left and the right half
    // would be equally near.
    for (double across = -6.05; across < 6.0; across += 0.7) {
        for (double above = -2.05; above < 5.0; above += 0.7) {
            SCOPED_TRACE(testing::Message() << across << " " << above);
            EXPECT_NEAR(GetDeviation(50.0, across, above).GetDbl(),
                        colours.Check(GetPoint(50.0, across, above)).m_deviation.GetDbl(), 1e-4);
        }
    }
}

TEST_F(TunnelLayerTest, FindsTheTopWhereTwoElementsAlmostMeet)
{
    // The second line begins 0.1 mm below the end of the first one, so the outline has a tiny gap
    // at its very top.
    const auto outline =
        MakeOutline(GMP::LineC(At(-4.0, 0.0), At(0.0, 3.0)), GMP::LineC(At(0.0, 2.9999), At(4.0, 0.0)));
    const auto layer = Load({{0.0, outline}});
    ASSERT_FALSE(layer.IsNull());
    // The deviation is dropped; the projection is made for its effect on m_tunnel ahead of the
    // cut.
    GetDeviation(50.0, 0.0, 0.0);
    const GMP::RefCountPtrC<CrossSectionC> section(new CrossSectionC);
    ASSERT_TRUE(layer->CutProfile(50.0, *section));
    RCL::DoubleC top, backArc, forwardArc;
    ASSERT_EQ(TunnelCalcC(section, {}).CalcTopPosition(top, backArc, forwardArc), TunnelCalcC::TR_Ok);
    // Each line has sides of 4 m and 3 m and so a length of 5 m, the second one 0.06 mm less. The
    // top is thus 5 m along the outline with 5 m on either side of it, within the 1 mm allowed.
    EXPECT_NEAR(top.GetDbl(), 5.0, 1e-3);
    EXPECT_NEAR(backArc.GetDbl(), 5.0, 1e-3);
    EXPECT_NEAR(forwardArc.GetDbl(), 5.0, 1e-3);
}

TEST_F(TunnelLayerTest, ChangesEvenlyBetweenArcsOfAllKinds)
{
    // Over a floor 8 m wide; how high the ceiling rises above it at both profiles and half way.
    struct CaseT {
        const char* m_szName;
        double m_dFirst, m_dSecond, m_dBetween;
    };
    // A rise h over the 8 m chord gives a radius of (16 + h * h) / (2 * h). Between two flat arcs
    // the radius changes evenly: 5 and 8.5 make 6.75, hence a rise of 1.31 m and not 1.5 m. Rises
    // of 2 m and 8 m both have a radius of 5 m, so there the radius says nothing and the rise
    // itself goes half way, to 5 m; likewise from -1 to 2, where the arcs bend to opposite sides.
    const CaseT cases[] = {
        // Radii of 5 m, and of 8.5 m over the chord.
        {"two flat ones", 2.0, 1.0, 6.75 - std::sqrt(6.75 * 6.75 - 16.0)},
        {"two of more than half a turn", 8.0, 8.0, 8.0},
        {"from less than half a turn to more", 2.0, 8.0, 5.0},
        {"from a ceiling that hangs down", -1.0, 2.0, 0.5},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const GMP::Point3DC left = At(-4.0, 0.0), right = At(4.0, 0.0);
        const GMP::LineC wallUp(At(-4.0, -3.0), left), wallDown(right, At(4.0, -3.0)),
            floor(At(4.0, -3.0), At(-4.0, -3.0));
        // Walls and floor are the same at both profiles and the ceiling is the second of four
        // elements each time, so what changes in between is the ceiling only.
        const auto makeOutline = [&](double rise) {
            return MakeOutline(wallUp, MakeArc(left, At(0.0, rise), right), wallDown, floor);
        };
        ASSERT_FALSE(Load({{0.0, makeOutline(c.m_dFirst)}, {100.0, makeOutline(c.m_dSecond)}}).IsNull());
        // 1 mm behind the first profile and, below, 1 mm before the second. The steepest case
        // rises 6 m in 100 m, which makes 0.06 mm there, well within the tolerance.
        EXPECT_NEAR(GetDeviation(0.001, 0.0, c.m_dFirst - 0.1).GetDbl(), -0.1, 1e-3);
        EXPECT_NEAR(GetDeviation(50.0, 0.0, c.m_dBetween - 0.1).GetDbl(), -0.1, 1e-4);
        EXPECT_NEAR(GetDeviation(99.999, 0.0, c.m_dSecond - 0.1).GetDbl(), -0.1, 1e-3);
    }
}

TEST_F(TunnelLayerTest, GivesNoDeviationFromACurveThatItDoesNotKnow)
{
    // A kind of segment other than the lines and arcs of the other tests. Loading such a profile
    // succeeds; it is the measuring that has no answer.
    GMP::MultipointCurveC ceiling;
    ASSERT_EQ(ceiling.Create(At(-4.0, 0.0), At(4.0, 0.0)), S_OK);
    ceiling.AddPoint(At(0.0, 3.0));
    ASSERT_FALSE(Load({{0.0, MakeOutline(ceiling, GMP::LineC(At(4.0, 0.0), At(-4.0, 0.0)))}}).IsNull());
    EXPECT_FALSE(GetDeviation(50.0, 0.0, 2.0).IsValid());
}

TEST_F(TunnelLayerTest, GivesNoDeviationWhereAnArcCannotReachItsEnds)
{
    // A ceiling 8 m wide becomes a ridge of 0.5 m radius. Half way that is 0.7 m, over 4.5 m.
    const auto makeOutline = [](const GMP::SegmentC& ceiling) {
        // Both profiles have four elements in the same order, with side lines that reach to
        // wherever the ceiling begins and ends, so ceiling belongs to ceiling although one is a
        // line and the other an arc.
        return MakeOutline(GMP::LineC(At(-4.0, 0.0), *ceiling.GetFromPoint()), ceiling,
                           GMP::LineC(*ceiling.GetToPoint(), At(4.0, 0.0)), GMP::LineC(At(4.0, 0.0), At(-4.0, 0.0)));
    };
    ASSERT_FALSE(Load({{0.0, makeOutline(GMP::LineC(At(-4.0, 3.0), At(4.0, 3.0)))},
                       {100.0, makeOutline(MakeArc(At(-0.5, 3.0), At(0.0, 3.5), At(0.5, 3.0)))}})
                     .IsNull());
    EXPECT_NEAR(GetDeviation(0.0, 0.0, 2.9).GetDbl(), -0.1, 1e-3);
    // An arc of 0.7 m radius spans 1.4 m at most and cannot bridge 4.5 m. The profiles at both
    // ends are sound in themselves, so the deviations at 0 m and 100 m remain valid.
    EXPECT_FALSE(GetDeviation(50.0, 0.0, 2.9).IsValid());
    EXPECT_NEAR(GetDeviation(100.0, 0.0, 3.4).GetDbl(), -0.1, 1e-4);
}

TEST_F(TunnelLayerTest, KeepsASectionOnlyWhereItStillHolds)
{
    const auto layer = m_tunnel.LoadLayer(m_uSample, MODE).Cast<TunnelLayerC>();
    ASSERT_FALSE(layer.IsNull());
    EXPECT_TRUE(GetDeviation(100.0, 0.0, 0.0).IsValid());
    // 4.5 m wide up to 200 m, 6 m from 260 m on.
    CrossSectionC first, second;
    // The first edge begins on the left, where offsets are negative, hence the minus sign. A
    // section that was left empty fails the count of edges and gives 0 instead of reading a null
    // edge.
    const auto getHalfWidth = [&](double chainage, CrossSectionC& section) {
        EXPECT_TRUE(layer->CutProfile(chainage, section));
        GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
        EXPECT_EQ(section.GetEdgeCount(), 4U);
        return section.GetEdge(0, edge) ? -edge->GetFirstNode()->GetOffset().GetDbl() : 0.0;
    };
    EXPECT_EQ(getHalfWidth(100.0, first), 4.5);
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge, sameEdge;
    first.GetEdge(0, edge);
    // The width is the same at 100 m and 150 m, so the section already held in first still
    // applies. The next lines compare the edge objects themselves, because equal numbers would not
    // show that it was kept.
    EXPECT_EQ(getHalfWidth(150.0, first), 4.5);
    first.GetEdge(0, sameEdge);
    EXPECT_EQ(edge, sameEdge) << "not made again";
    // The chainage would still allow the section to be kept, but the caller has emptied it. It has
    // to be filled again.
    first.SetEmpty();
    EXPECT_EQ(getHalfWidth(160.0, first), 4.5);

    // What is cut in between belongs to another section.
    CrossSectionC defined, scaled;
    EXPECT_TRUE(layer->CutDefinedProfile(GMP::LineC({601310.0, 5200850.0, 0.0}, {601300.0, 5200830.0, 0.0}), 350.0,
                                         defined, scaled));
    EXPECT_EQ(getHalfWidth(400.0, first), 6.0);
    // This section was never filled, although first got the same shape just before. What still
    // holds must be judged for the section passed in, not for the chainage alone.
    EXPECT_EQ(getHalfWidth(410.0, second), 6.0);
    // Between the two widths each chainage has its own: 4.5 + 1.5 * 30 / 60 = 5.25 at 230 m, and
    // 4.5 + 1.5 * 45 / 60 = 5.625 at 245 m. Here nothing may be kept.
    EXPECT_EQ(getHalfWidth(230.0, first), 5.25);
    EXPECT_EQ(getHalfWidth(245.0, first), 5.625);
}

TEST_F(TunnelLayerTest, BeginsWithItsFirstProfile)
{
    ASSERT_FALSE(Load({{50.0, MakeOutline(GMP::LineC(At(-4.0, 3.0), At(4.0, 3.0)))}}).IsNull());
    // 0.1 m before the only profile there is no tunnel yet, whereas a tenth of a micrometre less
    // than its chainage still counts as being at it.
    EXPECT_FALSE(GetDeviation(49.9, 0.0, 2.9).IsValid());
    EXPECT_TRUE(GetDeviation(50.0 - 1e-7, 0.0, 2.9).IsValid()) << "rounding";
}

TEST_F(TunnelLayerTest, MovesAllSidesByTheTunnelShift)
{
    // Part of a circle of 5 m around the axis, over a floor 1.4 m above it; they meet at an angle.
    const auto outline =
        MakeOutline(MakeArc(At(-4.8, 1.4), At(0.0, 5.0), At(4.8, 1.4)), GMP::LineC(At(4.8, 1.4), At(-4.8, 1.4)));
    const auto layer = Load({{0.0, outline}});
    ASSERT_FALSE(layer.IsNull());
    EXPECT_TRUE(GetDeviation(100.0, 0.0, 3.0).IsValid());
    CrossSectionC section, scaled;
    ASSERT_TRUE(layer->CutProfile(100.0, section));
    for (const double shift : {0.2, -0.2}) {
        SCOPED_TRACE(shift);
        // Both shifts start from the same unmoved section, so the second does not add to the
        // first.
        ASSERT_TRUE(layer->ScaleSection(section, shift, scaled));
        const auto moved = scaled.GetOutline();
        ASSERT_FALSE(moved.IsNull());
        GMP::RefCountPtrC<GMP::SegmentC> roof, floor;
        moved->GetSegment(0, roof);
        moved->GetSegment(1, floor);
        const GMP::PlaceT top = roof->GetPlace(roof->GetLength() / 2.0);
        EXPECT_NEAR(top.x, 0.0, 1e-6);
        EXPECT_NEAR(top.y, 5.0 + shift, 1e-6);
        // A positive shift widens the tunnel, so the floor goes down while the roof goes up.
        EXPECT_NEAR(floor->GetFromPoint()->GetY(), 1.4 - shift, 1e-6);
        // The corner is where the moved floor cuts the moved circle. For 0.2 that is the root of
        // 5.2 * 5.2 - 1.2 * 1.2, about 5.06 m, and not simply 4.8 + 0.2.
        EXPECT_NEAR(floor->GetFromPoint()->GetX(), std::sqrt(std::pow(5.0 + shift, 2) - std::pow(1.4 - shift, 2)),
                    1e-6);
    }
}

TEST_F(TunnelLayerTest, MovesACornerThatIsThereTwice)
{
    const GMP::Point3DC corners[] = {At(-4.5, -1.2), At(-4.5, 3.0), At(4.5, 3.0), At(4.5, -1.2)};
    const auto layer = Load({{0.0, MakeOutline(GMP::LineC(corners[0], corners[1]), GMP::LineC(corners[1], corners[2]),
                                               GMP::LineC(corners[2], corners[3]), GMP::LineC(corners[3], corners[3]),
                                               GMP::LineC(corners[3], corners[0]))}});
    ASSERT_FALSE(layer.IsNull());
    GetDeviation(100.0, 0.0, 0.0);
    CrossSectionC section, scaled;
    ASSERT_TRUE(layer->CutProfile(100.0, section));
    ASSERT_TRUE(layer->ScaleSection(section, 0.2, scaled));
    // Each side moves outwards by 0.2 m. The line of no length at the lower right corner has no
    // direction to move in, so both its ends must follow the corner, which is why that point
    // stands here twice.
    const GMP::Point3DC moved[] = {At(-4.7, -1.4), At(-4.7, 3.2), At(4.7, 3.2), At(4.7, -1.4), At(4.7, -1.4)};
    ASSERT_EQ(scaled.GetEdgeCount(), 5U);
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    for (unsigned i = 0; scaled.GetEdge(i, edge); ++i) {
        EXPECT_LT(GMP::PlanDistance(edge->GetFirstNode()->GetSectionPoint(), moved[i]), 1e-6) << i;
        // The outline is closed, so the last edge ends at the first corner: for i = 4 the index
        // becomes 0.
        EXPECT_LT(GMP::PlanDistance(edge->GetSecondNode()->GetSectionPoint(), moved[(i + 1) % 5]), 1e-6) << i;
    }
}

TEST_F(TunnelLayerTest, MovesACornerWhereArcsDoNotMeetAnyMore)
{
    // Two vaults of 5 m around centres 9 m apart. 0.6 m further in a pillar remains between them.
    const double height = std::sqrt(4.75);
    // The centres are at -4.5 and 4.5, so the circles meet in the middle at a height of the root
    // of 25 - 4.5 * 4.5 = 4.75, about 2.18 m.
    const GMP::Point3DC left = At(-9.5, 0.0), middle = At(0.0, height), right = At(9.5, 0.0);
    const auto layer = Load({{0.0, MakeOutline(MakeArc(left, At(-4.5, 5.0), middle),
                                               MakeArc(middle, At(4.5, 5.0), right), GMP::LineC(right, left))}});
    ASSERT_FALSE(layer.IsNull());
    GetDeviation(100.0, 0.0, 0.0);
    CrossSectionC section, scaled;
    ASSERT_TRUE(layer->CutProfile(100.0, section));
    ASSERT_TRUE(layer->ScaleSection(section, -0.6, scaled));
    GMP::RefCountPtrC<GMP::SegmentC> vault;
    scaled.GetOutline()->GetSegment(0, vault);
    EXPECT_NEAR(vault->GetToPoint()->GetX(), 0.0, 1e-6);
    // The radii shrink to 4.4 m, less than the 4.5 m from each centre to the middle, so the arcs
    // have no common point. The corner is then where the tangents at the old corner meet after
    // moving in by 0.6 m each: 2.18 - 1.38 gives about 0.80 m.
    EXPECT_NEAR(vault->GetToPoint()->GetY(), height - 0.6 * 5.0 / height, 1e-6);
}

TEST_F(TunnelLayerTest, KeepsTheRotationOfTheSelectedLayerOnly)
{
    ODM::DbDatabaseC* job = GetJob(MODE);
    const auto selected = ODM::DbLayerExtentC(job).Find(m_uSample);
    ODM::DbRoadSuperElevationC lean;
    lean.SetFeature(*selected);
    lean.SetChainage(0.0);
    lean.SetCrossFall(0.1);
    lean.Store(job);
    selected.GetGenericResult()->SetField("_RotateProf", true);
    const auto upright = Load({{0.0, MakeOutline(GMP::LineC(At(-4.0, 0.0), At(4.0, 0.0)))}});
    // Loaded after the upright layer, so that the sample is the selected one while the other can
    // still be cut through its pointer.
    ASSERT_FALSE(m_tunnel.LoadLayer(m_uSample, MODE).IsNull());
    GetDeviation(100.0, 0.0, 0.0);
    const auto getRotation = [this] { return m_tunnel.GetSetoutModel()->GetDouble(MVI_ActProfileRot).GetDbl(); };
    // A cross fall of 0.1 is a slope; the model gives the angle in radians, about 0.0997.
    EXPECT_NEAR(getRotation(), std::atan(0.1), 1e-9);
    CrossSectionC section;
    // The line begins at the axis near 100 m and runs off to its right. Neither this cut nor
    // CutProfile of the other layer may put its own rotation into the setout model.
    upright->CutLayer(GMP::LineC({601094.0, 5200966.0, 0.0}, {601090.0, 5200955.0, 0.0}), 100.0, section);
    EXPECT_EQ(section.GetEdgeCount(), 1U);
    EXPECT_NEAR(getRotation(), std::atan(0.1), 1e-9);
    EXPECT_TRUE(upright->CutProfile(100.0, section));
    EXPECT_NEAR(getRotation(), std::atan(0.1), 1e-9);
}

TEST_F(TunnelLayerTest, TakesThePlaceOnTheAxisWhereAChainageOccursTwice)
{
    // Behind 100 m chainages go on from 40, so that 300 lies at 360 m.
    ODM::DbFeatureC::Find(GetJob(MODE), "Tunnel axis").SetStationEquations({{400000, 1000000, 1}});
    const auto makeBox = [](double halfWidth) {
        const GMP::Point3DC corners[] = {At(-halfWidth, -3.0), At(-halfWidth, 3.0), At(halfWidth, 3.0),
                                         At(halfWidth, -3.0)};
        return MakeOutline(GMP::LineC(corners[0], corners[1]), GMP::LineC(corners[1], corners[2]),
                           GMP::LineC(corners[2], corners[3]), GMP::LineC(corners[3], corners[0]));
    };
    // The half width grows from 4 m to 7.6 m over the 360 m along the axis, not over the 300 of
    // the chainages.
    ASSERT_FALSE(Load({{0.0, makeBox(4.0)}, {300.0, makeBox(7.6)}}).IsNull());
    // 1 cm wider to each side with each metre.
    EXPECT_NEAR(GetDeviation(70.0, 4.6, 0.0).GetDbl(), -0.1, 1e-4);
    // At 130 m the chainage is 40 + 30 = 70, the same as in the line before. The half width there
    // is 5.3 m; taken by chainage it would be 4.7 m, and the point would lie 0.5 m outside.
    EXPECT_NEAR(GetDeviation(130.0, 5.2, 0.0).GetDbl(), -0.1, 1e-4);
    EXPECT_NEAR(m_tunnel.GetSetoutModel()->GetChainage(MVI_ActSta).GetDbl(), 70.0, 1e-4);
}

}  // namespace
}  // namespace WPT
