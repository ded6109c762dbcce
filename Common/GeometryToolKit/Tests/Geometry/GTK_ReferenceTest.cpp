/*
 * Checks how GtkReference2DC and GtkReference3DC turn a chainage and offset into a point and back,
 * and how they take parallels, edits, comparisons and heights. Smooth lines are drawn with PenC
 * and handed to BuildFromPolyline, while lines with corners are put together from vertices by
 * MakeLine. Offsets count positive to the right of the direction of travel. Methods that return a
 * code report success as 0, and several tests check after a refusal that the line stayed as it
 * was.
 */
#include "GMP_Parabola2.h"
#include "GMP_Vector.h"
#include "GTK_Reference3D.h"
#include "GTK_TestLine.h"
#include "TST_ExpectedReport.h"

namespace {

using GMP::Point3DC;
using GTK::GtkReference2DC;
using GTK::GtkReference3DC;
using GTK::PenC;

constexpr double QUARTER = 5.0 * M_PI;  // of a circle with radius 10

/// 100 m east, a quarter to the right with radius 10, 20 m south; from chainage 1000.
GtkReference2DC MakeBend()
{
    // The arc turns about (100, -10), so the line ends at (110, -30), at chainage 1000 + 120 +
    // 15.708 = 1135.708.
    PenC pen(0.0, 0.0, 0.0);
    pen.DrawStraight(100.0);
    pen.DrawArc(10.0, QUARTER);
    pen.DrawStraight(20.0);
    GtkReference2DC line(GTK::RT_Line2D);
    EXPECT_EQ(line.BuildFromPolyline(&pen.GetCurve(), nullptr), 0);
    line.SetStartChainage(1000.0);
    return line;
}

// Four vertices give three segments, fewer than two give none, and a ring repeats its first
// vertex. The extensions are updated once, after the last segment is in.
GtkReference2DC MakeLine(const std::vector<Point3DC>& vertices, unsigned type = GTK::RT_Line2D)
{
    GtkReference2DC line(type);
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        EXPECT_EQ(line.AddSegment(GMP::LineC(vertices[i - 1], vertices[i])), 0);
    }
    line.UpdateExtensions();
    return line;
}

Point3DC At(double x, double y, double z = GMP::UNDEFINED)
{
    return {x, y, z};
}

void ExpectAt(const Point3DC* point, double x, double y)
{
    ASSERT_NE(point, nullptr);
    EXPECT_NEAR(point->GetX(), x, 1e-6);
    EXPECT_NEAR(point->GetY(), y, 1e-6);
}

TEST(ReferenceLine, TellsWhatKindOfPlaceAChainageIs)
{
    using namespace GTK;
    struct CaseT {
        double m_dChainage, m_dOffset;
        unsigned m_uType;
        double m_dX, m_dY;
    };
    const double halfway = std::sqrt(0.5);
    // A chainage 0.00005 before the start snaps to the start point, while one 0.0002 before it is
    // already outside. At the start of the arc, offset 5 stays short of the centre and offset 12
    // lies beyond it, which turns DPT_PC into DPT_PCB. Halfway round, offset -2 gives radius 12
    // about (100, -10), so x is 100 + 12 * 0.7071 = 108.485.
    const CaseT cases[] = {
        {999.99995, 0.0, DPT_BOP, 0.0, 0.0},
        {999.9998, 0.0, DPT_Outside, -0.0002, 0.0},
        {997.0, 2.0, DPT_Outside, -3.0, -2.0},
        {1050.0, -3.0, DPT_OnLine, 50.0, 3.0},
        {1100.0, 5.0, DPT_PC, 100.0, -5.0},
        {1100.0, 12.0, DPT_PCB, 100.0, -12.0},
        {1100.0 + QUARTER / 2.0, -2.0, DPT_OnArc, 100.0 + 12.0 * halfway, -10.0 + 12.0 * halfway},
        {1100.0 + QUARTER, 1.0, DPT_PT, 109.0, -10.0},
        {1120.0 + QUARTER, 1.0, DPT_EOP, 109.0, -30.0},
        {1123.0 + QUARTER, 0.0, DPT_Outside, 110.0, -33.0},
    };
    GtkReference2DC line = MakeBend();
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_dChainage);
        Point3DC point;
        EXPECT_EQ(line.CalculateDesignPoint(c.m_dChainage, c.m_dOffset, point), 0);
        EXPECT_EQ(line.GetDesignPoint().m_eType, c.m_uType);
        ExpectAt(&point, c.m_dX, c.m_dY);
    }
    Point3DC point;
    EXPECT_NE(line.CalculateDesignPoint(1105.0, 12.0, point), 0) << "behind the centre of the arc";
    EXPECT_EQ(line.GetDesignPoint().m_eError, DPE_CurveOffsetRadius);
    EXPECT_NEAR(line.GetMaximumOffset(), 10.0 - 0.0001, 1e-9);
    EXPECT_EQ(line.GetMinimumOffset(), -2000.0);

    unsigned index = 9;
    double segmentStart = 0.0;
    // Chainage 1100 belongs to two segments and the later one wins; at the end of the line there
    // is no later one, so the last is returned.
    EXPECT_EQ(line.FindSegmentAtChainage(1100.0, index, segmentStart), line.GetSegment(1));
    EXPECT_EQ(index, 1U);
    EXPECT_DOUBLE_EQ(segmentStart, 1100.0);
    EXPECT_EQ(line.FindSegmentAtChainage(999.9, index, segmentStart), nullptr);
    EXPECT_EQ(line.FindSegmentAtChainage(1120.0 + QUARTER, index, segmentStart), line.GetSegment(2));

    const GtkReference2DC copy = line;
    // The stored design point now refers to the begin extension of this line. A copy must refer to
    // its own extension, otherwise the pointer would lead into the source.
    line.CalculateDesignPoint(990.0, 0.0, point);
    const GtkReference2DC outside = line;
    EXPECT_EQ(outside.GetDesignPoint().m_poSegment, &outside.GetBeginExtension());
    line.Clear();
    EXPECT_EQ(copy.GetSegmentCount(), 3U);
}

TEST(ReferenceLine, FindsChainageAndOffset)
{
    struct CaseT {
        const char* m_szName;
        Point3DC m_point;
        double m_dDistance, m_dOffset;
    };
    // Distances leave out the start chainage of 1000. The last point is 5 m past the end and 2 m
    // east of it, which is left when heading south, hence offset -2.
    const CaseT bend[] = {
        {"right of the first straight", At(50.0, -3.0), 50.0, 3.0},
        {"before the start", At(-3.0, 0.5), -3.0, -0.5},
        {"outside the arc", At(100.0 + std::sqrt(72.0), -10.0 + std::sqrt(72.0)), 100.0 + QUARTER / 2.0, -2.0},
        {"behind the end", At(112.0, -35.0), 125.0 + QUARTER, -2.0},
    };
    GtkReference2DC line = MakeBend();
    const auto check = [](GtkReference2DC& reference, const CaseT& c) {
        SCOPED_TRACE(c.m_szName);
        Point3DC foot;
        double distance = 0.0;
        double offset = 0.0;
        EXPECT_EQ(reference.ProjectPoint(c.m_point, foot, distance, offset), 0);
        EXPECT_NEAR(distance, c.m_dDistance, 1e-6);
        EXPECT_NEAR(offset, c.m_dOffset, 1e-6);
        EXPECT_NEAR(reference.GetBasePoint().m_dChainage, reference.GetStartChainage() + distance, 1e-9);
    };
    for (const CaseT& c : bend) {
        check(line, c);
    }

    // The last straight passes by 50 m further north.
    GtkReference2DC corners = MakeLine({At(0, 0), At(100, 0), At(100, 50), At(200, 50)});
    // 3 m east and 4 m south of the corner make 5; the line turns left there, so the outer side is
    // the right one.
    check(corners, {"outer side of a corner", At(103.0, -4.0), 100.0, 5.0});
    check(corners, {"inner side", At(97.0, 1.0), 97.0, -1.0});
    GtkReference2DC zigzag = MakeLine({At(100, 0), At(0, 0), At(100, 5), At(0, 5)});
    // The point lies exactly on the begin extension, while the corner at (100, 5) is 5.83 m away.
    check(zigzag, {"before the start and outside a corner", At(103.0, 0.0), -3.0, 0.0});
    GtkReference2DC back = MakeLine({At(0, 0), At(100, 0), At(100, -50), At(0, -50)});
    check(back, {"before the start, beside the leg that comes back", At(-0.5, -0.1), -0.5, 0.1});
    check(back, {"behind the end", At(-0.5, -49.9), 250.5, 0.1});
    // The begin extension is 30 m away and the end extension only 20 m, so the distance is 250 +
    // 1.
    check(back, {"beside the start, nearer to the end", At(-1.0, -30.0), 251.0, 20.0});
    // 150 degrees to the right: the point is ahead and already right of the first straight.
    GtkReference2DC sharp = MakeLine({At(0, 0), At(100, 0), At(13.3975, -50)});
    // The sign comes from the turn: after a right turn the outer side is the left one, so the
    // offset is -5.
    check(sharp, {"outer side of a sharp turn", At(104.0, -3.0), 100.0, -5.0});
    GtkReference2DC square = MakeLine({At(0, 0), At(0, 10), At(10, 10), At(10, 0), At(0, 0)}, GTK::RT_Area2D);
    // The closing corner lies at distance 0 and at distance 40, and 0 is expected. The ring runs
    // clockwise, so its outside is on the left.
    check(square, {"beside the closing corner", At(-3.0, -4.0), 0.0, -5.0});
}

TEST(ReferenceLine, MakesParallels)
{
    struct CaseT {
        const char* m_szName;
        std::vector<Point3DC> m_vertices;
        double m_dOffset;
        int m_iResult;
        std::vector<Point3DC> m_expected;
    };
    const double slight = 0.004;
    // At a corner the parallels are intersected: with offset 2, y = -2 and x = 8 meet at (8, -2).
    // Beside the leg of 1 m the parallels run at y = -2 and y = 1, so that leg would point north
    // instead of south, and the call returns 4.
    const CaseT cases[] = {
        {"inside of a right turn", {At(0, 0), At(10, 0), At(10, -10)}, 2.0, 0, {At(0, -2), At(8, -2), At(8, -10)}},
        {"outside", {At(0, 0), At(10, 0), At(10, -10)}, -2.0, 0, {At(0, 2), At(12, 2), At(12, -10)}},
        {"no corner", {At(0, 0), At(10, 0), At(30, 0)}, 1.0, 0, {At(0, -1), At(10, -1), At(30, -1)}},
        {"closed",
         {At(0, 0), At(0, 10), At(10, 10), At(10, 0), At(0, 0)},
         1.0,
         0,
         {At(1, 1), At(1, 9), At(9, 9), At(9, 1), At(1, 1)}},
        {"an element would turn round", {At(0, 0), At(10, 0), At(10, -1), At(0, -1)}, 2.0, 4, {}},
        {"nearly straight beside 5 mm", {At(0, 0), At(10, 0), At(10 + 0.005, 0.005 * slight)}, 1.0, 8, {}},
    };
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GtkReference2DC line = MakeLine(c.m_vertices);
        line.SetStartChainage(50.0);
        EXPECT_EQ(line.CreateOffsetLine(c.m_dOffset), c.m_iResult);
        // A refused offset must leave the vertices and the start chainage alone, whereas a
        // successful one sets the start chainage back to 0.
        const auto& expected = c.m_iResult == 0 ? c.m_expected : c.m_vertices;
        ASSERT_EQ(line.GetSegmentCount() + 1, expected.size());
        EXPECT_EQ(line.GetStartChainage(), c.m_iResult == 0 ? 0.0 : 50.0);
        for (unsigned i = 0; i + 1 < expected.size(); ++i) {
            ExpectAt(line.GetSegment(i)->GetFromPoint(), expected[i].GetX(), expected[i].GetY());
            ExpectAt(line.GetSegment(i)->GetToPoint(), expected[i + 1].GetX(), expected[i + 1].GetY());
        }
    }
}

TEST(ReferenceLine, MakesParallelsOfArcs)
{
    const auto shift = [](double radius, double length, double offset, int result) {
        PenC pen(0.0, 0.0, 0.0);
        pen.DrawArc(radius, length);
        GtkReference2DC line(GTK::RT_Line2D);
        line.BuildFromPolyline(&pen.GetCurve(), nullptr);
        EXPECT_EQ(line.CreateOffsetLine(offset), result);
        return line.GetLength();
    };
    // The length follows the radius: offset 9.99 leaves radius 0.01 and length 15 * 0.01 / 10 =
    // 0.015. Offset 10 would leave radius 0 and is refused, while the arc to the left grows to
    // radius 20 and length 30.
    EXPECT_NEAR(shift(10.0, 15.0, 10.0, 2), 15.0, 1e-6);
    EXPECT_NEAR(shift(10.0, 15.0, 9.99, 0), 0.015, 1e-6);
    EXPECT_NEAR(shift(-10.0, 15.0, 10.0, 0), 30.0, 1e-6);
    EXPECT_NEAR(shift(10.0, 45.0, 5.0, 0), 22.5, 1e-6) << "more than half a circle";
    // A straight that ends at an arc at right angles: 3-4-5 triangle at the offset.
    GtkReference2DC line(GTK::RT_Line2D);
    GMP::CircularArcC arc;
    ASSERT_EQ(arc.Create(At(0, 0), At(10, 10), At(10, 0), true), S_OK);
    line.AddSegment(GMP::LineC(At(-20, 0), At(0, 0)));
    line.AddSegment(arc);
    line.UpdateExtensions();
    // The straight moves to y = 6 and the arc grows to radius 16 about (10, 0), so they meet at x
    // = 10 - sqrt(220) = -4.832.
    ASSERT_EQ(line.CreateOffsetLine(-6.0), 0);
    ExpectAt(line.GetSegment(0)->GetToPoint(), 10.0 - std::sqrt(16.0 * 16.0 - 36.0), 6.0);
    ExpectAt(line.GetEndPoint(), 10.0, 16.0);
}

TEST(ReferenceLine, TakesEdits)
{
    const auto make = [] { return MakeLine({At(0, 0), At(10, 0), At(20, 0), At(20, 10)}); };
    GtkReference2DC line = make();
    // With true, the rest of the line is shifted to the gap and turned to go on in line. With
    // false, the far end stays and the next segment is drawn from (10, 0) instead.
    EXPECT_EQ(line.DeleteSegment(1, true), 0);
    ExpectAt(line.GetEndPoint(), 20.0, 0.0);  // turned onto the element before
    line = make();
    EXPECT_EQ(line.DeleteSegment(1, false), 0);
    ExpectAt(line.GetSegment(1)->GetFromPoint(), 10.0, 0.0);
    ExpectAt(line.GetEndPoint(), 20.0, 10.0);
    line = make();
    // The new leg heads north, 90 degrees left of the segment it pushes back, so everything behind
    // it turns by 90 degrees too.
    EXPECT_EQ(line.InsertSegment(GMP::LineC(At(10, 0), At(10, 5)), 1, true), 0);
    ExpectAt(line.GetSegment(2)->GetToPoint(), 10.0, 15.0);
    ExpectAt(line.GetEndPoint(), 0.0, 15.0);
    EXPECT_EQ(line.InsertSegment(GMP::LineC(At(0, 0), At(1, 0)), 4, true), 1);
    EXPECT_EQ(line.UpdateSegment(0, GMP::CircularArcC(), false), 1) << "an arc for a straight";
    EXPECT_EQ(line.GetSegmentCount(), 4U);

    // The next arc stays smooth where the way passes north.
    PenC pen(0.0, 0.0, M_PI / 2.0 + 0.1);
    pen.DrawStraight(10.0);
    pen.DrawArc(50.0, 15.0);
    GtkReference2DC bend(GTK::RT_Line2D);
    bend.BuildFromPolyline(&pen.GetCurve(), nullptr);
    PenC other(0.0, 0.0, M_PI / 2.0 + 0.05);
    other.DrawStraight(10.0);
    GMP::RefCountPtrC<GMP::SegmentC> straight;
    other.GetCurve().GetSegment(0, straight);
    // The end has to stay, so the arc is fitted anew. Its start direction, 0.05 left of north,
    // counts as 2 pi - 0.05 clockwise from north; if the turn across north were taken for nearly a
    // full circle, the length would go far beyond 26.
    EXPECT_EQ(bend.UpdateSegment(0, *straight, false), 0);
    ExpectAt(bend.GetEndPoint(), pen.GetX(), pen.GetY());
    EXPECT_LT(bend.GetLength(), 26.0);
    EXPECT_NEAR(GtkReference2DC::GetSegmentDirection(*bend.GetSegment(1), true), 2.0 * M_PI - 0.05, 1e-6);
    double radius = 0.0;
    bool clockwise = false;
    EXPECT_TRUE(GtkReference2DC::GetSegmentRadius(*bend.GetSegment(1), radius, clockwise, false));
    EXPECT_TRUE(clockwise);
}

TEST(ReferenceLine, TellsWhichEditsItWouldTake)
{
    GtkReference2DC profile(GTK::RT_Line2D, true);
    profile.AddSegment(GMP::LineC(At(0, 100), At(10, 101)));
    profile.AddSegment(GMP::LineC(At(10, 101), At(20, 100)));
    // The Can methods only ask, so the vertices checked below must be the same as before.
    EXPECT_EQ(profile.CanMoveSegments({5.0, 0.0, 0.0}, 1), 0);
    EXPECT_EQ(profile.CanRotateSegments(0.1, 1), 0);
    EXPECT_EQ(profile.CanRotateSegments(3.0, 1), 1) << "a profile does not run backwards";
    ExpectAt(profile.GetSegment(1)->GetFromPoint(), 10.0, 101.0);
    ExpectAt(profile.GetEndPoint(), 20.0, 100.0);
    const TST::ExpectedReportC reserved("false");
    EXPECT_EQ(profile.Reserved(0), E_NOTIMPL);
}

TEST(ReferenceLine, GivesItselfBack)
{
    PenC pen(5.0, 5.0, 0.3);
    pen.DrawStraight(10.0);
    pen.DrawArc(20.0, 80.0);  // more than half a circle
    pen.DrawArc(-30.0, 10.0);
    GtkReference2DC line(GTK::RT_Line2D);
    ASSERT_EQ(line.BuildFromPolyline(&pen.GetCurve(), nullptr), 0);
    GMP::Polyline2DC curve;
    EXPECT_EQ(line.ExportGeometry(curve), 0);
    // Equal geometry gives 0 and a line longer than the geometry gives -1. Another kind of
    // geometry, the reversed curve and a longer curve give 1.
    EXPECT_EQ(line.CompareWithGeometry(curve, nullptr), 0);
    EXPECT_EQ(line.CompareWithGeometry(GMP::Area2DC(), nullptr), 1);
    GMP::Polyline2DC reversed;
    EXPECT_EQ(line.ExportReversedGeometry(reversed), 0);
    EXPECT_NEAR(reversed.GetLength(), 100.0, 1e-6);
    EXPECT_EQ(line.CompareWithGeometry(reversed, nullptr), 1);
    pen.DrawStraight(3.0);
    GtkReference2DC longer(GTK::RT_Line2D);
    longer.BuildFromPolyline(&pen.GetCurve(), nullptr);
    EXPECT_EQ(longer.CompareWithGeometry(curve, nullptr), -1);
    EXPECT_EQ(line.CompareWithGeometry(pen.GetCurve(), nullptr), 1);
    pen.DrawClothoid(0.0, 0.01, 10.0);
    longer.BuildFromPolyline(&pen.GetCurve(), nullptr);
    // A clothoid is not reversed, and the curve that the result still holds from before must be
    // gone.
    EXPECT_EQ(longer.ExportReversedGeometry(reversed), 1);
    EXPECT_TRUE(reversed.IsEmpty());
}

TEST(ReferenceLine, KnowsGapsAndShortElements)
{
    GMP::Polyline2DC curve;
    curve.AddSegment(GMP::LineC(At(0, 0, 0), At(10, 0, 0)));
    // This piece of 0.00005 is skipped, and the step of 0.0001 between its neighbours is no gap
    // yet. The 0.0003 further down is one, reported under the index of the segment behind it.
    curve.AddSegment(GMP::LineC(At(10, 0, 0), At(10.00005, 0, 0)));
    curve.AddSegment(GMP::LineC(At(10.0001, 0, 0), At(20, 0, 0)));
    GtkReference2DC line(GTK::RT_Line2D);
    EXPECT_EQ(line.BuildFromPolyline(&curve, nullptr), 0);
    EXPECT_EQ(line.GetSegmentCount(), 2U);
    EXPECT_EQ(line.GetSkippedSegmentCount(), 1U);
    EXPECT_FALSE(line.FindGap());
    EXPECT_FALSE(line.Is3DPoints()) << "all at height 0";
    EXPECT_TRUE(line.CheckClosure());
    line.AddSegment(GMP::LineC(At(20.0003, 0), At(0, 0)));
    ASSERT_TRUE(line.FindGap());
    EXPECT_EQ(line.FindGap()->m_nIndex, 2U);
    EXPECT_FALSE(line.CheckClosure());
}

TEST(ReferenceLine, TakesHeightsFromItsVertices)
{
    // The plan lengths are 50 and 20, so from chainage 100 the vertices lie at 100, 150 and 170.
    GtkReference2DC plan = MakeLine({At(0, 0, 10), At(30, 40, 12), At(30, 60, 11)});
    EXPECT_FALSE(plan.Is3DPoints()) << "only lines that were built know";
    GMP::Polyline3DC curve;
    ASSERT_EQ(plan.ExportGeometry(curve), 0);
    GtkReference3DC drawn;
    ASSERT_EQ(drawn.BuildFromPolyline3D(&curve, nullptr), 0);
    plan.BuildFromPolyline(&curve, nullptr);
    plan.SetStartChainage(100.0);
    GtkReference3DC line;
    // The copy brings the start chainage along, while the line built from the polyline is given
    // its own. Both ways must lead to the same heights.
    ASSERT_EQ(line.CopyFrom2D(plan), 0);
    EXPECT_EQ(line.GetGeometryType(), unsigned{GTK::RT_Line3D});
    drawn.SetStartChainage(100.0);
    for (const GtkReference3DC* reference : {&line, &drawn}) {
        double height = 0.0;
        EXPECT_TRUE(reference->GetHeightAtChainage(100.0, 150.0, height));
        EXPECT_NEAR(height, 12.0, 1e-9);
        EXPECT_TRUE(reference->GetHeightAtChainage(100.0, 99.99995, height));
        EXPECT_NEAR(height, 10.0, 1e-9);
        EXPECT_FALSE(reference->GetHeightAtChainage(100.0, 99.9998, height));
        const GMP::SegmentC* segment = nullptr;
        EXPECT_EQ(reference->ClassifyProfileChainage(150.0, segment), GTK::DPT_VPI);
        EXPECT_EQ(reference->ClassifyProfileChainage(160.0, segment), GTK::DPT_OnLine);
        EXPECT_EQ(segment, reference->GetVerticalAlignment()->GetSegment(1));
        EXPECT_EQ(reference->ClassifyProfileChainage(170.0, segment), GTK::DPT_EOP);
        EXPECT_EQ(reference->ClassifyProfileChainage(171.0, segment), GTK::DPT_Undefined);
    }
    GMP::Polyline3DC stored;
    EXPECT_EQ(line.ExportGeometry(stored), 0);
    EXPECT_EQ(line.CompareWithGeometry(stored, nullptr), 0);
    EXPECT_EQ(line.CreateOffsetLine(1.0), 1);
    GMP::Polyline2DC inPlan;
    line.ExportToPolyline(inPlan);
    EXPECT_NEAR(inPlan.GetLength(), 70.0, 1e-9);
}

}  // namespace
