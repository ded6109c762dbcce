/*
 * Checks where design points stand on a line and its parallels, how the manager steps from one to
 * the next, and how the calculator projects measured points near them. The manager gets the line,
 * an offset, a regular distance and masks of the wanted types. Asking for a neighbour with true
 * moves the current point and with false just looks, so the order of calls in a test matters.
 * Positive offsets lie to the right: on a line to the east, at negative y.
 */
#include "GMP_Parabola2.h"
#include "GTK_BasePointCalculator.h"
#include "GTK_DesignPointsManager.h"
#include "GTK_Reference3D.h"
#include "GTK_TestLine.h"
#include "OBS_Observer.h"
#include "TST_ExpectedReport.h"

#include <iomanip>
#include <sstream>

namespace {

using namespace GTK;
using GMP::Point3DC;

constexpr unsigned ALL = 0xFFFFFFFF;
// Leaves out the regular points and those outside, so that corners, arc points and ends remain.
constexpr unsigned KEYS = ALL & ~(DPT_Outside | DPT_OnLine | DPT_OnArc);

// The extensions are updated after the last segment; whoever adds another one has to do so again.
// EXPECT_EQ is used because ASSERT_EQ can't stand in a function that returns a value.
GtkReference2DC MakeLine(const std::vector<Point3DC>& vertices, unsigned type = RT_Line2D)
{
    GtkReference2DC line(type);
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        EXPECT_EQ(line.AddSegment(GMP::LineC(vertices[i - 1], vertices[i])), 0);
    }
    line.UpdateExtensions();
    return line;
}

const char* GetName(const GtkDesignPointC& point)
{
    switch (point.m_eType) {
        case DPT_BOP:
            return "BOP";
        case DPT_EOP:
            return "EOP";
        case DPT_PC:
            return "PC";
        case DPT_PT:
            return "PT";
        case DPT_RP:
            return "RP";
        case DPT_MC:
            return "MC";
        case DPT_APB:
            return "APB";
        case DPT_APF:
            return "APF";
        case DPT_BPB:
            return "BPB";
        case DPT_BPF:
            return "BPF";
        case DPT_PTF:
            return "PTF";
        case DPT_PCB:
            return "PCB";
        case DPT_BOP_BPF:
            return "BOP_BPF";
        case DPT_EOP_BPB:
            return "EOP_BPB";
        case DPT_OnLine:
            return "line";
        case DPT_Outside:
            return "outside";
        default:
            // A type without a name here shows up as "?" in the list and fails the comparison.
            return "?";
    }
}

/// All points from the begin on, as in "BOP 0 0/0, ".
std::string List(GtkDesignPointsManagerC& points)
{
    std::ostringstream list;
    // Four significant digits, enough for values like 17.85.
    list << std::setprecision(4);
    // Adding 0.0 turns a negative zero into a plain one; otherwise -0.001 would be printed as
    // "-0".
    const auto round = [](double value) { return std::round(value * 100.0) / 100.0 + 0.0; };
    const GtkDesignPointC* last = nullptr;
    GtkDesignPointC point = points.GetBeginPoint(true);
    for (int i = 0; i < 100; ++i) {
        list << GetName(point) << " " << round(point.m_dChainage) << " " << round(point.m_oGmpPoint.GetX()) << "/"
             << round(point.m_oGmpPoint.GetY()) << ", ";
        // Looks ahead without moving. At the end the next point is the current one again, which
        // ends the loop. Type and chainage must both agree, since different points can share a
        // chainage, as PC and RP do at 10. The limit of 100 stops a walk that doesn't end.
        last = &points.GetNextPoint(false);
        if (last->m_eType == point.m_eType && last->m_dChainage == point.m_dChainage) {
            break;
        }
        point = points.GetNextPoint(true);
    }
    return list.str();
}

TEST(DesignPoints, StandAtCorners)
{
    struct CaseT {
        double m_dOffset;
        bool m_bForward;
        const char* m_szPoints;
    };
    // East, then south.
    const CaseT cases[] = {
        {0.0, false, "BOP 0 0/0, APB 10 10/0, EOP 20 10/-10, "},
        {0.0, true, "BOP 0 0/0, APF 10 10/0, EOP 20 10/-10, "},
        {2.0, false, "BOP 0 0/-2, BPB 8 8/-2, EOP 20 8/-10, "},
        {2.0, true, "BOP 0 0/-2, BPF 12 8/-2, EOP 20 8/-10, "},
        {-2.0, false, "BOP 0 0/2, APB 10 10/2, BPB 12 12/2, APF 10 12/0, EOP 20 12/-10, "},
    };
    // At offset 2 the parallels meet inside the corner, at 8/-2. That is chainage 8 on the first
    // straight and 10 + 2 = 12 on the second, and the flag for forward picks one. At offset -2 a
    // gap opens outside: the first parallel ends at 10/2, the second begins at 12/0, and their
    // extensions meet at 12/2, which counts as 12. The points thus come in the order of the walk,
    // not of their chainages.
    GtkReference2DC line = MakeLine({{0, 0, 0}, {10, 0, 0}, {10, -10, 0}});
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_dOffset);
        GtkDesignPointsManagerC points(&line, c.m_dOffset, 1000.0, KEYS, 0, false, 1.0, 1.0, c.m_bForward);
        EXPECT_EQ(List(points), c.m_szPoints);
    }
    // Runs north first and so clockwise, with positive offsets inside. The parallel square begins
    // at chainage 1 and ends at 39, both times at 1/1.
    GtkReference2DC square = MakeLine({{0, 0, 0}, {0, 10, 0}, {10, 10, 0}, {10, 0, 0}, {0, 0, 0}}, RT_Area2D);
    GtkDesignPointsManagerC inside(&square, 1.0, 1000.0, KEYS, 0);
    EXPECT_EQ(List(inside), "BOP_BPF 1 1/1, BPB 9 1/9, BPB 19 9/9, BPB 29 9/1, EOP_BPB 39 1/1, ");
    GtkDesignPointsManagerC outside(&square, -1.0, 1000.0, DPT_BOP_BPF | DPT_EOP_BPB | DPT_APB, 0);
    EXPECT_EQ(outside.GetEndPoint(true).m_eType, DPT_EOP_BPB);
    // Reads the point to which GetEndPoint has just moved.
    EXPECT_NEAR(outside.GetCurrentPoint().m_oGmpPoint.GetY(), -1.0, 1e-9);
}

TEST(DesignPoints, StandOnArcs)
{
    PenC pen(0.0, 0.0, 0.0);
    pen.DrawStraight(10.0);
    // A quarter of a circle with radius 10. Its middle lies at 10 + 2.5 * pi = 17.85 and its end
    // at 25.71.
    pen.DrawArc(10.0, 5.0 * M_PI);
    pen.DrawStraight(10.0);
    GtkReference2DC line(RT_Line2D);
    ASSERT_EQ(line.BuildFromPolyline(&pen.GetCurve(), nullptr), 0);
    GtkDesignPointsManagerC points(&line, 0.0, 1000.0, KEYS, 0);
    EXPECT_EQ(List(points),
              "BOP 0 0/0, PC 10 10/0, RP 10 10/-10, MC 17.85 17.07/-2.93, PT 25.71 20/-10, EOP 35.71 20/-20, ");
    // More than the radius of 10, so the parallel lies beyond the centre. The points of the two
    // straights remain, at x = 20 - 12 = 8 for the second.
    points.UpdateOffset(12.0);
    EXPECT_EQ(List(points), "BOP 0 0/-12, PCB 10 10/-12, RP 10 10/-10, PTF 25.71 8/-10, EOP 35.71 8/-20, ")
        << "the middle has no point behind the centre";
    points.SetCurrentChainage(10.0);
    // PCB and RP both stand at chainage 10, and the step leads from the first to the second.
    points.GetNextPoint(true);
    EXPECT_EQ(points.GetOffset(), 10.0) << "that of the centre";
}

TEST(DesignPoints, StandWhereATransitionCurveEnds)
{
    PenC pen(0.0, 0.0, 0.0);
    pen.DrawStraight(10.0);
    // Leads from straight to radius 100 within 20 m. The arc begins at 10 + 20 = 30, and there the
    // PC is expected, not where the clothoid begins.
    pen.DrawClothoid(0.0, 0.01, 20.0);
    pen.DrawArc(100.0, 30.0);
    GtkReference2DC line(RT_Line2D);
    ASSERT_EQ(line.BuildFromPolyline(&pen.GetCurve(), nullptr), 0);
    GtkDesignPointsManagerC points(&line, 2.0, 1000.0, DPT_BOP | DPT_PC | DPT_EOP, 0);
    EXPECT_NEAR(points.GetNextPoint(true).m_dChainage, 30.0, 1e-6);
    EXPECT_EQ(points.GetCurrentPoint().m_eType, DPT_PC);
    EXPECT_EQ(line.CreateOffsetLine(0.0), 0);
    // Must exist before the call that reports. At offset 0 nothing has to be shifted, so the call
    // above succeeds even with a clothoid.
    const TST::ExpectedReportC notOffset("HasOnlyLinesAndArcs");
    EXPECT_EQ(line.CreateOffsetLine(2.0), 1);
}

TEST(DesignPoints, ComeAtRegularDistances)
{
    GtkReference2DC line = MakeLine({{0, 0, 0}, {1000, 0, 0}});
    GtkDesignPointsManagerC points(&line, 0.0, 1.0, ALL, 0);
    int notified = 0;
    OBS::ObserverC observer([&](int, int) { ++notified; });
    points.SetCurrentChainage(100.5);
    // Attached after the first positioning, so that just the steps below are counted; looking at
    // neighbours must not notify.
    observer.Attach(points.GetNewCurrentPointSubject());
    EXPECT_EQ(points.GetPreviousPoint(false).m_dChainage, 100.0);
    EXPECT_EQ(points.GetNextPoint(false).m_dChainage, 101.0);
    EXPECT_EQ(notified, 0);
    // The first step goes from 100.5 to 101, the other 299 to 400.
    for (int i = 0; i < 300; ++i) {
        points.GetNextPoint(true);
    }
    EXPECT_EQ(points.GetCurrentPoint().m_dChainage, 400.0) << "far beyond what is computed at once";
    EXPECT_EQ(notified, 300);
    // 403 steps back from 400 pass the begin and end at -3: regular points go on outside the line.
    for (int i = 0; i < 403; ++i) {
        points.GetPreviousPoint(true);
    }
    EXPECT_EQ(points.GetCurrentPoint().m_dChainage, -3.0);
    EXPECT_EQ(points.GetCurrentPoint().m_eType, DPT_Outside);
    points.SetCurrentChainage(-3.2);
    // Rounds down and not towards zero: -3.2 lies between -4 and -3.
    EXPECT_EQ(points.GetPreviousPoint(false).m_dChainage, -4.0);
    EXPECT_EQ(points.GetNextPoint(false).m_dChainage, -3.0);
    points.UpdateIncrement(20.0, false, 1.0, 1.0);
    points.SetCurrentChainage(0.0);
    EXPECT_EQ(points.GetCurrentPoint().m_eType, DPT_BOP) << "it takes the place of the regular point";
    EXPECT_EQ(points.GetNextPoint(true).m_dChainage, 20.0);

    PenC pen(0.0, 0.0, 0.0);
    pen.DrawStraight(100.0);
    pen.DrawArc(50.0, 30.0);
    GtkReference2DC bend(RT_Line2D);
    bend.BuildFromPolyline(&pen.GetCurve(), nullptr);
    // The arc's radius of 50 is below the 60 given here, so 5 m takes the place of 20 m on it. The
    // arc begins at 100, yet the walk goes from 80 to 105 and back, as the mask holds no PC.
    GtkDesignPointsManagerC closer(&bend, 0.0, 20.0, DPT_OnLine | DPT_OnArc, 0, true, 60.0, 5.0);
    closer.SetCurrentChainage(80.0);
    EXPECT_EQ(closer.GetNextPoint(true).m_dChainage, 105.0);
    EXPECT_EQ(closer.GetPreviousPoint(true).m_dChainage, 80.0);
}

TEST(DesignPoints, TakeRoundedCoordinatesForNoCorner)
{
    // Starts due east, while the straight before it climbs 1 mm in 100 m. So small a bend must
    // count as tangential and give a PC instead of a corner.
    GMP::CircularArcC arc;
    ASSERT_EQ(arc.Create({100, 0.001, 0}, {150, -49.999, 0}, {100, -49.999, 0}, true), S_OK);
    GtkReference2DC line = MakeLine({{0, 0, 0}, {100, 0.001, 0}});
    ASSERT_EQ(line.AddSegment(arc), 0);
    line.UpdateExtensions();
    for (const double offset : {0.0, 3.0}) {
        GtkDesignPointsManagerC points(&line, offset, 1000.0, DPT_PC | DPT_APB | DPT_APF | DPT_BPB, 0);
        EXPECT_EQ(points.GetNextPoint(true).m_eType, DPT_PC) << offset;
        EXPECT_EQ(points.GetNextPoint(false).m_eType, DPT_PC) << "the only one";
    }
    // A point measured 30 degrees round the arc, near a design point of the straight.
    GtkBasePointCalculatorC calculator(&line);
    // The design point lies on the straight, but the measured point belongs to the arc, so the
    // projection may not stick to the segment of the design point.
    EXPECT_TRUE(calculator.SetDesignPoint({90, 0, 0}, DPT_OnLine, 90.0, 0.0));
    Point3DC foot;
    double chainage = 0.0;
    double offset = 0.0;
    // 25 to the side and 25 * sqrt(3) above the centre is 50 away from it, so the point lies on
    // the arc. 30 degrees are 26.18 m, which gives chainage 126.18.
    EXPECT_EQ(calculator.ProjectPointToCurve({125.0, -49.999 + 25.0 * std::sqrt(3.0), 0}, foot, chainage, offset), 0);
    EXPECT_NEAR(chainage, 100.0 + 50.0 * M_PI / 6.0, 1e-6);
    EXPECT_NEAR(offset, 0.0, 1e-6);
}

TEST(DesignPoints, LeaveNoneOutBesideACorner)
{
    // Inside the corner at 10 m the offset lines meet at chainage 8, which is further away than 50 regular points.
    GtkReference2DC line = MakeLine({{0, 0, 0}, {10, 0, 0}, {10, -10, 0}});
    GtkDesignPointsManagerC points(&line, 2.0, 0.02, ALL, 0);
    points.SetCurrentChainage(10.0);
    EXPECT_EQ(points.GetCurrentPoint().m_eType, DPT_BPB);
    EXPECT_NEAR(points.GetCurrentPoint().m_dChainage, 8.0, 1e-9);
    // The neighbours are those of the corner at 10, one step of 0.02 to each side, and not those
    // of the chainage 8 that the point itself carries.
    EXPECT_NEAR(points.GetPreviousPoint(false).m_dChainage, 9.98, 1e-9);
    EXPECT_NEAR(points.GetNextPoint(false).m_dChainage, 10.02, 1e-9);
    // The new distance makes the points be computed again; the current one must not slip to a
    // regular point near chainage 8.
    points.UpdateIncrement(0.5, false, 1.0, 1.0);
    EXPECT_EQ(points.GetCurrentPoint().m_eType, DPT_BPB) << "it stays at its corner";
}

TEST(DesignPoints, KnowTheProfile)
{
    const GMP::RefCountPtrC<GMP::Polyline3DC> curve(new GMP::Polyline3DC);
    curve->AddSegment(GMP::LineC({0, 0, GMP::UNDEFINED}, {300, 0, GMP::UNDEFINED}));
    // 3 % up, a crest of 100 m down to -2 %.
    GMP::Parabola2C crest;
    // From 3 % to -2 % over 100 m is a radius of 100 / -0.05 = -2000. The end lies 100 * (0.03 -
    // 0.02) / 2 = 0.5 m above the begin. In a profile x is the distance along the line and y the
    // height.
    ASSERT_EQ(crest.Create({100, 3, GMP::UNDEFINED}, {200, 3.5, GMP::UNDEFINED}, -2000.0), S_OK);
    curve->GetProfile()->AddSegment(GMP::LineC({0, 0, GMP::UNDEFINED}, {100, 3, GMP::UNDEFINED}));
    curve->GetProfile()->AddSegment(crest);
    curve->GetProfile()->AddSegment(GMP::LineC({200, 3.5, GMP::UNDEFINED}, {300, 1.5, GMP::UNDEFINED}));
    GtkReference3DC line;
    ASSERT_EQ(line.BuildFromPolyline3D(curve.Get(), nullptr), 0);
    line.SetStartChainage(1000.0);
    // The plan gives just its ends, and 10 km is longer than the line, so the points between them
    // come from the profile.
    GtkDesignPointsManagerC points(&line, 0.0, 10000.0, DPT_BOP | DPT_EOP, ALL);
    std::vector<std::pair<double, unsigned>> found;
    points.GetBeginPoint(true);
    // Reads first and steps afterwards, hence the move to the begin before the loop.
    for (int i = 0; i < 5; ++i, points.GetNextPoint(true)) {
        found.emplace_back(points.GetCurrentPoint().m_dChainage, points.GetCurrentPoint().m_eVerticalType);
    }
    // The crest is level where the 3 % are used up, 0.03 * 2000 = 60 m behind its begin at 1100.
    const std::vector<std::pair<double, unsigned>> expected = {
        {1000.0, DPT_BOP}, {1100.0, DPT_PC}, {1160.0, DPT_HighPoint}, {1200.0, DPT_PT}, {1300.0, DPT_EOP}};
    for (std::size_t i = 0; i < expected.size(); ++i) {
        EXPECT_NEAR(found[i].first, expected[i].first, 1e-6);
        EXPECT_EQ(found[i].second, expected[i].second);
    }
}

TEST(DesignPoints, TakeMeasuredPointsNearThem)
{
    struct CaseT {
        const char* m_szName;
        TYPE_DesignPointT m_type;
        double m_dChainage;
        Point3DC m_measured;
        TYPE_DesignPointT m_baseType;
        double m_dBase, m_dOffset;
        double m_dLineFrom, m_dLineTo;  ///< x of the extension line, undefined without one
    };
    constexpr double none = GMP::UNDEFINED;
    // East, then south.
    const CaseT cases[] = {
        {"within the first straight", DPT_OnLine, 5.0, {4, 1, 0}, DPT_OnLine, 4.0, -1.0, none, none},
        {"behind its corner", DPT_OnLine, 5.0, {13, 1, 0}, DPT_OnLineExt, 13.0, -1.0, 10.0, 14.0},
        {"before the begin", DPT_BOP, 0.0, {-3, -1, 0}, DPT_Outside, -3.0, 1.0, 0.0, -4.0},
        {"at a corner", DPT_APB, 10.0, {12, 1, 0}, DPT_APB, 12.0, -1.0, 9.0, 13.0},
    };
    GtkReference2DC line = MakeLine({{0, 0, 0}, {10, 0, 0}, {10, -10, 0}});
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        GtkBasePointCalculatorC calculator(&line);
        GtkBasePointCalculatorC copy = calculator;
        // Set on the copy while the results are read from the original: both must share the design
        // point.
        EXPECT_TRUE(copy.SetDesignPoint({0, 0, 0}, c.m_type, c.m_dChainage, 0.0));
        Point3DC foot;
        double chainage = 0.0;
        double offset = 0.0;
        EXPECT_EQ(calculator.ProjectPointToCurve(c.m_measured, foot, chainage, offset), 0);
        EXPECT_NEAR(chainage, c.m_dBase, 1e-9);
        EXPECT_NEAR(offset, c.m_dOffset, 1e-9);
        EXPECT_EQ(calculator.GetBasePoint().m_eType, c.m_baseType);
        GMP::LineC extension;
        // Cases without an extension line hold an undefined x, which is a NaN and has to be tested
        // with IsNAN, as it compares unequal to itself.
        EXPECT_EQ(calculator.GetBasePointExtension(extension), !GMP::IsNAN(c.m_dLineFrom));
        if (!extension.IsEmpty()) {
            EXPECT_NEAR(extension.GetFromPoint()->GetX(), c.m_dLineFrom, 1e-9);
            // The line reaches 1 m past the foot: to 14 for a foot at 13, and to -4 for one at -3
            // before the begin.
            EXPECT_NEAR(extension.GetToPoint()->GetX(), c.m_dLineTo, 1e-9);
        }
    }
    // Where the offset lines meet inside, the point counts 8 m along the first straight.
    GtkBasePointCalculatorC calculator(&line);
    EXPECT_TRUE(calculator.SetDesignPoint({8, -2, 0}, DPT_BPB, 8.0, 2.0));
    EXPECT_TRUE(calculator.SetDesignPoint({8, -2, 0}, DPT_BPF, 12.0, 2.0));
    // The same place is 8 along the first straight and 12 along the second; 11 fits neither and is
    // refused.
    EXPECT_FALSE(calculator.SetDesignPoint({8, -2, 0}, DPT_BPF, 11.0, 2.0));
}

}  // namespace
