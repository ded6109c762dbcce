/*
 * Checks the curve classes against places, lengths and directions known from plain geometry or
 * from separate numerical integration. Several tests work at coordinates such as 600000 and
 * 5200000, where rounding shows more than near the origin. Common to them are the rules that
 * offsets count positive to the right of travel and that an undefined value stands for a missing
 * height or a straight end. Small helpers build the polycurves and compare places, so a test
 * mostly consists of its cases.
 */
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Extent.h"
#include "GMP_GeometryRecord.h"
#include "GMP_HeightProfile.h"
#include "GMP_Line.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"
#include "GMP_PointCollection.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GMP_Vector.h"

#include <gtest/gtest.h>

namespace {

using namespace GMP;

constexpr double PI = GMAT::PI;
constexpr double nearly = 1e-7;

// Compares in plan only; a wrong or undefined height goes unnoticed here.
void ExpectPlace(const Point3DC& point, double x, double y, double tolerance = nearly)
{
    EXPECT_NEAR(point.GetX(), x, tolerance);
    EXPECT_NEAR(point.GetY(), y, tolerance);
}

// One curve in its local frame, where an undefined radius means a straight at that end.
struct TransitionCaseT {
    const char* m_szName;
    GeometryBaseC::TypeT m_type;
    double m_dStartRadius, m_dEndRadius, m_dLength;
    double m_dX, m_dY;  ///< of the end, start at the origin, travelling along x, turning left
    // Heading at the end. For a clothoid it is the mean curvature times the length: from 300 to
    // 120 over 60 m that is 60 / 600 + 60 / 240 = 0.35.
    double m_dTurn;
};

// The ends by numerical integration with 40 digits.
const TransitionCaseT transitions[] = {
    {"clothoid from straight", GeometryBaseC::GT_Clothoid, UNDEFINED, 300, 90, 89.797710828008, 4.492773032666, 0.15},
    {"clothoid between radii", GeometryBaseC::GT_Clothoid, 300, 120, 60, 59.020696704840, 8.917006511099, 0.35},
    {"Bloss", GeometryBaseC::GT_Bloss, UNDEFINED, 300, 90, 89.815375674368, 4.043313881295, 0.15},
    {"cubic parabola", GeometryBaseC::GT_CubicParabola, UNDEFINED, 300, 90, 89.799471546463, 4.479969494458,
     std::atan(89.799471546463 / 600.0)},
    {"clothoid to straight", GeometryBaseC::GT_Clothoid, 300, UNDEFINED, 90, 89.460770943228, 8.976878172111, 0.15},
    {"Bloss to straight", GeometryBaseC::GT_Bloss, 300, UNDEFINED, 90, 89.411071096201, 9.423930183350, 0.15},
    {"cubic parabola to straight", GeometryBaseC::GT_CubicParabola, 300, UNDEFINED, 90, 89.473423890206, 8.861243369804,
     0.148563071849794},
};

// Lays every case to the left and to the right, then sends points out from the curve and back to
// it. Whatever ComputePointAlongCurve makes of a length and an offset, ProjectPoint has to turn
// into the same two numbers.
TEST(TransitionCurve, JoinsItsEndsAndFindsFeet)
{
    for (const TransitionCaseT& c : transitions) {
        for (const bool clockwise : {false, true}) {
            SCOPED_TRACE(std::string(c.m_szName) + (clockwise ? ", right" : ", left"));
            // A right turn is the mirror image, so y and the turn change their signs while lengths
            // stay the same.
            const double side = clockwise ? -1.0 : 1.0;
            TransitionCurveC curve(c.m_type);
            const Point3DC from(600000, 5200000, 400);
            const Point3DC to(600000 + c.m_dX, 5200000 + side * c.m_dY, 403);
            ASSERT_EQ(curve.Create(from, to, c.m_dStartRadius, c.m_dEndRadius, c.m_dLength, clockwise), S_OK);
            // Directions may come as nearly a full circle instead of nearly zero; the remainder
            // brings both close to zero.
            EXPECT_NEAR(std::remainder(curve.GetStartDirection(), 2 * PI), 0.0, 1e-9);
            EXPECT_NEAR(std::remainder(curve.GetEndDirection(), 2 * PI), side * c.m_dTurn, 1e-9);

            for (const double along : {0.0, 13.0, 45.0, c.m_dLength}) {
                for (const double offset : {-12.0, 0.0, 7.5}) {
                    Point3DC point, foot;
                    double foundAlong = 0, foundOffset = 0;
                    ASSERT_EQ(curve.ComputePointAlongCurve(along, offset, point), S_OK);
                    // The height climbs evenly with the length from 400 to 403, so half way it is
                    // 401.5.
                    EXPECT_NEAR(point.GetZ(), 400 + 3 * along / c.m_dLength, 1e-9);
                    ASSERT_EQ(curve.ProjectPoint(point, CurveC::eProjAlongCurve, foot, CurveC::eExtendNone, foundAlong,
                                                 foundOffset),
                              S_OK);
                    EXPECT_NEAR(foundAlong, along, 1e-6);
                    EXPECT_NEAR(foundOffset, offset, 1e-6);
                }
            }
            // One metre more of length no longer fits the chord between the same points. The curve
            // held a good shape before, so this also shows that a failed Create leaves nothing of
            // it behind.
            EXPECT_NE(curve.Create(from, to, c.m_dStartRadius, c.m_dEndRadius, c.m_dLength + 1, clockwise), S_OK);
            EXPECT_TRUE(curve.IsEmpty());
        }
    }
    // Made without a type, yet it has to fit the ends of a clothoid, which is therefore the
    // default. Half way y is close to 45³ / (6 * 300 * 90) = 0.5625.
    TransitionCurveC half;
    ASSERT_EQ(half.Create({0, 0, 0}, {89.797710828008, 4.492773032666, 0}, UNDEFINED, 300, 90, false), S_OK);
    Point3DC middle;
    half.ComputePointAlongCurve(45, 0, middle);
    ExpectPlace(middle, 44.993672286974, 0.562443501412);
    // Begins at its sharper end, so its places come from the parabola travelled back.
    TransitionCurveC back(GeometryBaseC::GT_CubicParabola);
    ASSERT_EQ(back.Create({0, 0, 0}, {89.473423890206, 8.861243369804, 0}, 300, UNDEFINED, 90, false), S_OK);
    back.ComputePointAlongCurve(30, 0, middle);
    ExpectPlace(middle, 29.963219233300, 1.303992567061);
    // Such a radius would wind the curve round billions of times; it must be turned down before
    // any integration.
    EXPECT_EQ(half.Create({0, 0, 0}, {50, 0, 0}, UNDEFINED, 1e-9, 50, false), E_UNEXPECTED) << "refused at once";
}

TEST(Curve, OffsetsAreRightOfTravel)
{
    Point3DC point;
    // Heading north-west, right is north-east, so an offset of sqrt(2) from the origin leads to
    // (1, 1).
    const LineC northWest({0, 0, 0}, {-10, 10, 0});
    ASSERT_EQ(northWest.ComputePointAlongCurve(0, std::sqrt(2.0), point), S_OK);
    ExpectPlace(point, 1, 1);

    CircularArcC right;
    ASSERT_EQ(right.Create({0, 0, 0}, {10, 10, 0}, 10, true), S_OK);
    ExpectPlace(right.GetCenter(), 10, 0);
    EXPECT_EQ(right.GetRadius(), 10);
    // The whole circle is 20 PI long, so 5 PI is a quarter and ends at (10, 10). Right of a
    // clockwise arc is its inside, hence 2 m nearer to the centre: (10, 8).
    ASSERT_EQ(right.ComputePointAlongCurve(5 * PI, 2, point), S_OK);
    ExpectPlace(point, 10, 8);
    EXPECT_NEAR(right.GetStartDirection(), PI / 2, 1e-12);
}

TEST(Curve, StaysWithinItsEnds)
{
    const LineC line({0, 0, UNDEFINED}, {10, 0, UNDEFINED});
    Point3DC out;
    double along = 0, offset = 0;
    // 0.15 mm beyond the end still counts as the end and is put exactly there, whereas a whole
    // millimetre is refused.
    EXPECT_EQ(line.ComputePointAlongCurve(10.00015, 0, out), S_OK);
    EXPECT_EQ(out.GetX(), 10);
    EXPECT_NE(line.ComputePointAlongCurve(10.001, 0, out), S_OK);
    // Lengthening the end allows places beyond it, with the height staying undefined if the ends
    // have none.
    EXPECT_EQ(line.ComputePointAlongCurve(12, 0, out, CurveC::eProjAlongCurve, CurveC::eExtendEnd), S_OK);
    EXPECT_TRUE(IsNAN(out.GetZ()));
    // The point lies before the start, and lengthening the end is no help there. It is left of the
    // line, hence the negative offset.
    EXPECT_NE(line.ProjectPoint({-1, 3, 0}, CurveC::eProjAlongCurve, out, CurveC::eExtendEnd, along, offset), S_OK);
    EXPECT_LT(offset, 0) << "a failure still tells the side";
    EXPECT_NE(line.ComputePointAlongCurve(UNDEFINED, 0, out), S_OK);
    ASSERT_EQ(LineC({0, 0, 412.5}, {10, 0, UNDEFINED}).ComputePointAlongCurve(0, 3, out), S_OK);
    EXPECT_EQ(out.GetZ(), 412.5) << "an end keeps its own height";
    // The angle is about -1e-17, and adding a full circle to it rounds to the full circle itself,
    // which is no longer below the limit. It has to come out as zero.
    EXPECT_EQ(LineC({0, 0, 0}, {1, -1e-17, 0}).GetStartDirection(), 0.0) << "below the full circle";
}

TEST(CircularArc, IsMadeInThreeWays)
{
    CircularArcC arc;
    // A half circle whose chord is a hair longer than the diameter.
    EXPECT_EQ(arc.Create({0, 0, 0}, {20.0000001, 0, 0}, 10, false), S_OK);
    EXPECT_NEAR(arc.GetLength(), 10 * PI, 1e-5);
    EXPECT_NE(arc.Create({0, 0, 0}, {21, 0, 0}, 10, false), S_OK);

    // Seen from the centre (10, 0) the arc starts in the west and ends in the north. Anticlockwise
    // that is three quarters of the circle: 0.75 * 20 PI = 15 PI.
    ASSERT_EQ(arc.Create({0, 0, 0}, {10, 10, 0}, Point3DC(10, 0, 0), false), S_OK);
    EXPECT_NEAR(arc.GetLength(), 15 * PI, 1e-9) << "the long way round";
    // The middle point lies on the short way round, so the direction of travel follows from the
    // points.
    ASSERT_EQ(arc.Create({0, 0, 0}, Point3DC(10 - 10 * std::sqrt(0.5), 10 * std::sqrt(0.5), UNDEFINED), {10, 10, 0}),
              S_OK);
    EXPECT_TRUE(arc.IsClockwise());
    ExpectPlace(arc.GetCenter(), 10, 0);
    // Three points in one line have no circle through them.
    EXPECT_NE(arc.Create({0, 0, 0}, Point3DC(1, 1, 0), {2, 2, 0}), S_OK);

    // Equal ends mean a full circle. Without a chord to give a direction, the centre is set one
    // radius to the west.
    ASSERT_EQ(arc.Create({5, 5, 0}, {5, 5, 0}, 3, true), S_OK);
    ExpectPlace(arc.GetCenter(), 2, 5);
    EXPECT_NEAR(arc.GetLength(), 6 * PI, 1e-12);
}

// Works in the profile, where x is the distance and y the height; a negative radius makes a crest.
TEST(Parabola2, FollowsItsGrades)
{
    Parabola2C crest;
    // 2 % up to 2 % down over 200 m.
    ASSERT_EQ(crest.Create({1000, 50, UNDEFINED}, {1200, 50, UNDEFINED}, -5000), S_OK);
    Point3DC top;
    ASSERT_EQ(crest.ComputePointAlongCurve(100, 0, top, CurveC::eProjHorizontal), S_OK);
    // Half way the curve lies 100² / (2 * 5000) = 1 m above its ends, and the tangents meet at
    // twice that, in (1100, 52).
    ExpectPlace(top, 1100, 51);
    EXPECT_NEAR(std::tan(crest.GetStartDirection()), 0.02, 1e-12);
    Point3DC vertex;
    ASSERT_TRUE(crest.GetIntersectionPoint(vertex));
    ExpectPlace(vertex, 1100, 52);
    Point3DC foot;
    double along = 0, offset = 0;
    ASSERT_EQ(crest.ProjectPoint({1050, 52, 0}, CurveC::eProjHorizontal, foot, CurveC::eExtendNone, along, offset),
              S_OK);
    EXPECT_NEAR(along, 50, 1e-9);
    // At 50 m the height is 50 + 50 * 0.02 - 50² / 10000 = 50.75. The offset is curve minus point,
    // so a point above the curve gets a negative one.
    EXPECT_NEAR(offset, 50.75 - 52, 1e-9);
    // Both ends stand at the same distance, which leaves no horizontal length for a parabola.
    EXPECT_NE(crest.Create({1, 0, 0}, {1, 5, 0}, 100), S_OK);
}

TEST(Segment, CrossesEveryOther)
{
    // Its upper end lies exactly on the arc, so a crossing at a segment's very end has to be found
    // as well.
    const LineC line({0, -5, 7}, {0, 5, 7});
    CircularArcC arc;
    arc.Create({-5, 0, 0}, {5, 0, 0}, 5, true);
    CircularArcC other;
    // The right half of the circle around (0, 4). The two full circles meet at x = ±3.2 and y = 25
    // / 8 = 3.125, of which only the right-hand place is on this arc.
    other.Create({0, 0, 0}, {0, 8, 0}, 4, false);
    TransitionCurveC clothoid;
    clothoid.Create({-44, -1, 0}, {-44 + 89.797710828008, -1 + 4.492773032666, 0}, UNDEFINED, 300, 90, false);

    // An alignment in job coordinates: straight, arc, narrower arc, each going on where the one before ends.
    const double east = 2600000.123, north = 1200000.456, bearing = 0.7;
    // Point on a left-hand circle that touches the bearing at the joint. A positive turn leads
    // onward from there, a negative one back to where an arc arriving at the joint begins.
    const auto onCircle = [&](double radius, double turn) {
        return Point3DC(east + radius * (std::sin(bearing + turn) - std::sin(bearing)),
                        north + radius * (std::cos(bearing) - std::cos(bearing + turn)), 0);
    };
    LineC straight;
    straight.Create({east - 5 * std::cos(bearing), north - 5 * std::sin(bearing), 0}, {east, north, 0});
    CircularArcC wide;
    wide.Create({east, north, 0}, onCircle(1000, 0.2), 1000, false);
    CircularArcC narrow;
    narrow.Create(onCircle(300, -0.3), {east, north, 0}, 300, false);

    // With option 4 the arc and the line also meet at (0, -5), which lies on the arc's circle but
    // not on the arc itself. The last four cases only touch at their joint, where rounding could
    // easily yield no point or two; exactly one is wanted, whichever segment asks.
    struct CaseT {
        const SegmentC *m_pFirst, *m_pSecond;
        int m_iOption;
        unsigned m_uCount;
        double m_dX, m_dY;
    };
    const double clothoidAtZero = -1 + 0.5254;  // x³ / (6 · 300 · 90) at 44 m, to the millimetre
    const CaseT cases[] = {
        {&line, &arc, 0, 1, 0, 5},
        {&arc, &line, 4, 2, 0, -5},
        {&arc, &other, 0, 1, std::sqrt(25 - 3.125 * 3.125), 3.125},
        {&line, &clothoid, 0, 1, 0, clothoidAtZero},
        {&clothoid, &line, 0, 1, 0, clothoidAtZero},
        {&straight, &wide, 0, 1, east, north},
        {&wide, &straight, 0, 1, east, north},
        {&narrow, &wide, 0, 1, east, north},
        {&wide, &narrow, 0, 1, east, north},
    };
    for (const CaseT& c : cases) {
        PointCollectionC points;
        EXPECT_EQ(c.m_pFirst->Intersect(*c.m_pSecond, points, c.m_iOption), S_OK);
        ASSERT_EQ(points.GetCount(), c.m_uCount);
        Point3DC point;
        points.GetItem(0, point);
        ExpectPlace(point, c.m_dX, c.m_dY, 1e-3);
    }
    // Parallel lines one metre apart: no point at all.
    PointCollectionC none;
    LineC({1, 0, 0}, {1, 9, 0}).Intersect(line, none);
    EXPECT_EQ(none.GetCount(), 0U);
}

// Closed, since the last arc ends where the first line starts. The one arc object is filled twice,
// which works only if AddSegment keeps a copy.
PolycurveC MakeStadium()
{
    // Two straights of 100 m and two half circles of radius 20, anticlockwise.
    PolycurveC curve;
    CircularArcC arc;
    curve.AddSegment(LineC({600000, 5200000, 0}, {600100, 5200000, 0}));
    arc.Create({600100, 5200000, 0}, {600100, 5200040, 0}, 20, false);
    curve.AddSegment(arc);
    curve.AddSegment(LineC({600100, 5200040, 0}, {600000, 5200040, 0}));
    arc.Create({600000, 5200040, 0}, {600000, 5200000, 0}, 20, false);
    curve.AddSegment(arc);
    return curve;
}

TEST(Polycurve, KnowsLengthAreaAndJoints)
{
    const PolycurveC curve = MakeStadium();
    EXPECT_NEAR(curve.GetLength(), 200 + 40 * PI, 1e-9);
    // The rectangle of 100 x 40 m and two half circles that make up PI * 20² = 400 PI.
    EXPECT_NEAR(curve.GetArea(), 4000 + 400 * PI, 1e-6);
    // Four segments have five ends, but the closing point counts once.
    EXPECT_EQ(curve.GetPointCount(), 4U);

    RefCountPtrC<SegmentC> segment;
    unsigned index = 0;
    double start = 0;
    // A length exactly on a joint belongs to the segment that begins there; the total length has
    // no such successor and belongs to the last.
    ASSERT_EQ(curve.GetSegmentAt(100, segment, &index, &start), S_OK);
    EXPECT_EQ(index, 1U);
    ASSERT_EQ(curve.GetSegmentAt(curve.GetLength(), segment, &index, &start), S_OK);
    EXPECT_EQ(index, 3U);
    EXPECT_NE(curve.GetSegmentAt(curve.GetLength() + 1, segment), S_OK);

    Point3DC foot;
    double along = 0, offset = 0;
    ASSERT_EQ(
        curve.ProjectPoint({600050, 5200038, 0}, CurveC::eProjAlongCurve, foot, CurveC::eExtendNone, along, offset),
        S_OK);
    // The upper straight runs west after 100 + 20 PI metres, and the point lies 2 m to its left,
    // inside the stadium.
    EXPECT_NEAR(along, 100 + 20 * PI + 50, 1e-9);
    EXPECT_NEAR(offset, -2, 1e-9);
}

struct CornerCaseT {
    const char* m_szName;
    double m_dX, m_dY;
    CurveC::ExtendT m_extend;
    double m_dAlong, m_dOffset;  ///< undefined where there is no foot
};

// An undefined length in a case means that ProjectPoint must fail; along and offset are then not
// compared.
void ExpectFeet(const PolycurveC& curve, const std::vector<CornerCaseT>& cases)
{
    for (const CornerCaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        Point3DC foot;
        double along = 0, offset = 0;
        const HRESULT result =
            curve.ProjectPoint({c.m_dX, c.m_dY, UNDEFINED}, CurveC::eProjAlongCurve, foot, c.m_extend, along, offset);
        ASSERT_EQ(result == S_OK, !IsNAN(c.m_dAlong));
        if (result == S_OK) {
            EXPECT_NEAR(along, c.m_dAlong, 1e-9);
            EXPECT_NEAR(offset, c.m_dOffset, 1e-9);
        }
    }
}

// Joins successive points by straight lines; fewer than two points give an empty curve.
PolycurveC MakePolycurve(const std::vector<Point3DC>& points)
{
    PolycurveC curve;
    for (std::size_t i = 1; i < points.size(); ++i) {
        curve.AddSegment(LineC(points[i - 1], points[i]));
    }
    return curve;
}

TEST(Polycurve, HasItsCornersAsFeet)
{
    // The corner cases lie hypot(0.006, 0.008) = 0.010 from a vertex, outside the reach of both
    // sides, so the vertex itself is the foot. Where the line closes, the length has to be 0 and
    // not the full 70. Inside the corner the second side is nearer, 0.01 against 0.02, which gives
    // 20 + 0.02.
    constexpr auto none = CurveC::eExtendNone;
    // Allows feet before the start and behind the end. In the open hook the point (3, 17) lies
    // sqrt(8) beyond the end on the lengthened side, while (-5, -2) gets the negative length -5.
    constexpr auto both = CurveC::eExtendEmbedded;
    // 20 x 15 m, anticlockwise, so outside is right.
    ExpectFeet(MakePolycurve({{0, 0, 0}, {20, 0, 0}, {20, 15, 0}, {0, 15, 0}, {0, 0, 0}}),
               {{"first corner, where the line closes", -0.006, -0.008, both, 0, 0.010},
                {"second", 20.006, -0.008, both, 20, 0.010},
                {"third", 20.006, 15.008, none, 35, 0.010},
                {"fourth", -0.006, 15.008, both, 55, 0.010},
                {"inside a corner", 19.99, 0.02, both, 20.02, -0.010}});
    // East, then back north-west: an open hook.
    ExpectFeet(MakePolycurve({{0, 0, 0}, {10, 0, 0}, {0, 10, 0}}),
               {{"ahead of the sharp corner, left of both", 13, 1, none, 10, std::sqrt(10.0)},
                {"behind the end, where the first side has a foot, too", 3, 17, both,
                 10 + std::sqrt(200.0) + std::sqrt(8.0), std::sqrt(50.0)},
                {"behind the start", -5, -20, none, UNDEFINED, UNDEFINED},
                {"behind the start, lengthened", -5, -2, both, -5, 2}});
    // The lengthened end passes the first side's middle.
    ExpectFeet(MakePolycurve({{0, 0, 0}, {40, 0, 0}, {40, 20, 0}, {20, 20, 0}, {20, 10, 0}}),
               {{"beside the first side", 20.5, -3, both, 20.5, 3}});
}

// Lines of zero length have no direction, so they must serve neither as a foot's side nor as the
// one that is lengthened.
TEST(Polycurve, PassesOverDoubleVertices)
{
    const Point3DC corner(10, 0, 0);
    const Point3DC end(10, 50, 0);
    PolycurveC curve;
    // The second line stands on the corner and the fourth on the end, both without length.
    for (const LineC& line : {LineC({0, 0, 0}, corner), LineC(corner, corner), LineC(corner, end), LineC(end, end)}) {
        ASSERT_EQ(curve.AddSegment(line), S_OK);
    }
    Point3DC point;
    double along = 0, offset = 0;
    ASSERT_EQ(curve.ProjectPoint({13, 0.5, 0}, CurveC::eProjAlongCurve, point, CurveC::eExtendNone, along, offset),
              S_OK);
    EXPECT_NEAR(along, 10.5, 1e-9);
    EXPECT_NEAR(offset, 3, 1e-9);
    ASSERT_EQ(curve.ProjectPoint({8, 55, 0}, CurveC::eProjAlongCurve, point, CurveC::eExtendEnd, along, offset), S_OK);
    // Lengthening has to follow the last line that has a direction: 10 + 50 m and 5 m further
    // north.
    EXPECT_NEAR(along, 65, 1e-9);
    // The total length falls on the empty last line, yet right of travel must still be east.
    ASSERT_EQ(curve.ComputePointAlongCurve(60, 2, point), S_OK);
    ExpectPlace(point, 12, 50);

    RefCountPtrC<SegmentC> segment;
    curve.GetSegment(0, segment);
    // The segment handed out is the curve's own, so clearing it makes the whole curve invalid.
    // Area and projection then have to decline instead of working on with undefined ends.
    segment->Clear();
    EXPECT_FALSE(curve.IsValid());
    EXPECT_EQ(curve.GetArea(), 0);
    EXPECT_EQ(curve.GetPointCount(), 2U);
    EXPECT_NE(curve.ProjectPoint({13, 20, 0}, CurveC::eProjAlongCurve, point, CurveC::eExtendNone, along, offset),
              S_OK);
}

TEST(Geometry, KnowsHowFarItReaches)
{
    // Runs straight up where it is furthest right, 70.9 m from its start.
    TransitionCurveC clothoid;
    // The heading grows to 80 / (2 * 20) = 2 rad and passes a right angle on the way. The largest
    // x therefore lies within the curve, 55.29 against 53.41 at its end, and the extent cannot be
    // taken from the ends alone. In y it climbs to the last, so there the end decides.
    ASSERT_EQ(clothoid.Create({0, 0, 0}, {53.407747851773, 39.904948453017, 5}, UNDEFINED, 20, 80, false), S_OK);
    PolycurveC curve;
    curve.AddSegment(clothoid);
    ExtentC extent;
    ASSERT_EQ(curve.GetExtent(extent), S_OK);
    EXPECT_NEAR(extent.GetMax(0), 55.293002431748, 1e-6);
    EXPECT_NEAR(extent.GetMax(1), 39.904948453017, 1e-6);
    EXPECT_EQ(extent.GetMax(2), 5);
    // Added after the first GetExtent, so an extent kept from then would fail the check below.
    curve.AddSegment(LineC({0, 0, 0}, {60, 0, 0}));
    curve.GetExtent(extent);
    EXPECT_EQ(extent.GetMax(0), 60);
}

TEST(Geometry, MovesWithoutLosingItsShape)
{
    PolycurveC curve = MakeStadium();
    const double length = curve.GetLength();
    // Turns about the point where the stadium starts and closes, which therefore has to stay in
    // place.
    ASSERT_EQ(curve.Rotate(0.3, {600000, 5200000, 0}), S_OK);
    EXPECT_NEAR(curve.GetLength(), length, 1e-6);
    EXPECT_NEAR(curve.GetArea(), 4000 + 400 * PI, 1e-5);
    ExpectPlace(*curve.GetToPoint(), 600000, 5200000);

    // A positive angle turns clockwise: north moves towards east.
    Point3DC up(0, 1, 0);
    up.Rotate(0.3, {0, 0, 0});
    ExpectPlace(up, std::sin(0.3), std::cos(0.3));

    CircularArcC arc;
    arc.Create({0, 0, 0}, {10, 10, 0}, 10, true);
    // Mirrored at the y axis, the arc keeps its radius but changes its sense of rotation.
    ASSERT_EQ(arc.Scale({-1, 1, 1}), S_OK);
    EXPECT_FALSE(arc.IsClockwise());
    ExpectPlace(arc.GetCenter(), -10, 0);
    PolycurveC mixed;
    mixed.AddSegment(LineC({3, 0, 0}, {4, 0, 0}));
    mixed.AddSegment(arc);
    // Stretching x alone would make an ellipse of the arc. The line before it could be stretched,
    // but must stay at 3 as well: either the whole curve moves or nothing does.
    EXPECT_NE(mixed.Scale({2, 1, 1}), S_OK) << "no circle any more";
    EXPECT_EQ(mixed.GetFromPoint()->GetX(), 3);

    // The profile keeps heights as y, so a shift of 2.5 in z has to appear there, 400 becoming
    // 402.5. Clearing the line has to empty its profile, too.
    Polyline3DC lifted;
    lifted.AddSegment(LineC({0, 0, UNDEFINED}, {10, 0, UNDEFINED}));
    lifted.GetProfile()->AddSegment(LineC({0, 400, UNDEFINED}, {10, 401, UNDEFINED}));
    ASSERT_EQ(lifted.Translate({7, 7, 2.5}), S_OK);
    EXPECT_EQ(lifted.GetProfile()->GetFromPoint()->GetY(), 402.5);
    lifted.Clear();
    EXPECT_TRUE(lifted.GetProfile()->IsEmpty());
}

// Without a profile the heights come from the vertices, against the length in plan: 0, 50, 70 and
// 100 m here. The middle line lacks a height at its end and drops out, which leaves a gap from 50
// to 70.
TEST(Geometry, HeightsStandInTheProfileOrInTheVertices)
{
    Polyline3DC measured;
    measured.AddSegment(LineC({0, 0, 400}, {30, 40, 402}));
    measured.AddSegment(LineC({30, 40, 402}, {30, 60, UNDEFINED}));
    measured.AddSegment(LineC({30, 60, 401}, {30, 90, 398}));
    const auto heights = GetHeightProfile(measured);
    ASSERT_EQ(heights->GetSegmentCount(), 2U);
    RefCountPtrC<SegmentC> last;
    heights->GetSegment(1, last);
    EXPECT_EQ(last->GetFromPoint()->GetX(), 70);
    EXPECT_EQ(last->GetFromPoint()->GetY(), 401);
    EXPECT_EQ(last->GetToPoint()->GetX(), 100);
    EXPECT_EQ(last->GetToPoint()->GetY(), 398);

    // Once the line has a profile of its own, that one counts and the vertices are ignored.
    measured.GetProfile()->AddSegment(LineC({0, 500, UNDEFINED}, {100, 510, UNDEFINED}));
    EXPECT_EQ(GetHeightProfile(measured)->GetToPoint()->GetY(), 510);
}

// Stores a line with the awkward values in it: an undefined height, a negative zero, a vertex
// number, a path and a profile. Bytes are compared instead of numbers, because NaN differs from
// itself and -0.0 equals 0.0.
TEST(Geometry, ComesBackBitForBit)
{
    Polyline3DC line;
    Point3DC tied(600000.1, 5200000.2, UNDEFINED);
    tied.SetVertexId(42);
    line.AddSegment(LineC(tied, {600010.3, 5200000.7, -0.0}));
    TransitionCurveC clothoid;
    clothoid.Create({0, 0, 0}, {89.797710828008, -4.492773032666, 0}, UNDEFINED, 300, 90, true);
    PathC path;
    path.AddSegment(clothoid);
    line.AddPath(path);
    line.GetProfile()->AddSegment(LineC({0, 400, UNDEFINED}, {100, 402, UNDEFINED}));

    GeometryRecordC record;
    ASSERT_EQ(line.Store(record), S_OK);
    GeometryRecordC again(0, record.GetBytes());
    const RefCountPtrC<GeometryBaseC> loaded(GeometryBaseC::Create(GeometryBaseC::GT_Polyline3D));
    ASSERT_EQ(loaded->Load(again), S_OK);
    GeometryRecordC second;
    loaded->Store(second);
    EXPECT_EQ(second.GetBytes(), record.GetBytes());
    EXPECT_EQ(loaded.Cast<Polyline3DC>()->GetFromPoint()->GetVertexId(), 42U);

    // Cut anywhere, it is refused and empty, never read beyond its end.
    for (std::size_t length = 0; length < record.GetLength(); length += 7) {
        GeometryRecordC cut(0, record.GetBytes().substr(0, length));
        EXPECT_NE(loaded->Load(cut), S_OK);
        EXPECT_TRUE(loaded->IsEmpty());
    }
}

// Nine points on a half circle of radius 100, 22.5 degrees apart and rising by one each. The curve
// between them may leave the circle a little, but it has to finish exactly on the last point.
TEST(InterpolateCurve, GoesThroughAllPoints)
{
    std::vector<Point3DC> circle, out;
    for (int i = 0; i <= 8; ++i) {
        circle.emplace_back(100 * std::cos(i * PI / 8), 100 * std::sin(i * PI / 8), i);
    }
    ASSERT_TRUE(InterpolateCurve(circle, 0.01, 1000, out));
    for (const Point3DC& point : out) {
        EXPECT_NEAR(std::hypot(point.GetX(), point.GetY()), 100, 1.5);
    }
    EXPECT_EQ(out.back(), circle.back());
    // So fine a curve does not fit the limit of 20, and a single point makes no curve; both are
    // refused.
    EXPECT_FALSE(InterpolateCurve(circle, 1e-6, 20, out));
    EXPECT_FALSE(InterpolateCurve({circle[0]}, 0.01, 20, out));

    // Straight in plan, up and down in height.
    ASSERT_TRUE(InterpolateCurve({{0, 0, 0}, {10, 0, 1}, {20, 0, 0}, {30, 0, 1}}, 0.01, 1000, out));
    // Looking at the plan alone, the four given points would do; more than ten show that the bends
    // in height count.
    EXPECT_GT(out.size(), 10U);

    // Up a kerb: a smooth curve swings there, but not by more than the kerb's height.
    ASSERT_TRUE(InterpolateCurve({{0, 0, 0}, {10, 0, 0}, {10, 0, 0.2}, {20, 0, 0.2}}, 0.01, 1000, out));
    for (const Point3DC& point : out) {
        // Allows -0.2 to 0.4, which is the kerb's height of 0.2 below its foot and above its top.
        EXPECT_NEAR(point.GetZ(), 0.1, 0.3);
    }
}

}  // namespace
