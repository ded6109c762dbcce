// Chainages, elements, heights and gaps of a line, and what bad input gives.

#include "GMP_Parabola2.h"
#include "RCL_TestDesign.h"

#include <gtest/gtest.h>

namespace {

using namespace RCL;

using InfosT = CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>>;
using FeetT = CollectionC<GMP::RefCountPtrC<Project3DResultC>>;

// Hands out the first foot only, so a test that needs a later one, or the count, calls
// StringlineC::Project itself. Use it where a foot is expected: the callers dereference the result
// at once.
GMP::RefCountPtrC<Project3DResultC> Project(const StringlineC& line, const GMP::Point3DC& point)
{
    InfosT infos;
    FeetT feet;
    const unsigned count = line.Project(point, infos, feet);
    // Infos and feet run in parallel, one info for each foot, and the returned count agrees with
    // both.
    EXPECT_EQ(count, feet.GetItemCount());
    EXPECT_EQ(infos.GetItemCount(), feet.GetItemCount());
    GMP::RefCountPtrC<Project3DResultC> foot;
    feet.GetItem(0, foot);
    return foot;
}

/// Each straight is a path of its own.
GMP::RefCountPtrC<GMP::PolycurveC> MakePaths(const std::vector<std::pair<GMP::Point3DC, GMP::Point3DC>>& straights)
{
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    for (const auto& [from, to] : straights) {
        // A path of its own keeps a straight apart from the one before, so that a jump between
        // them stays open as a gap.
        GMP::PathC path;
        path.AddSegment(GMP::LineC(from, to));
        polyline->AddPath(path);
    }
    return polyline;
}

// Checks GetChainage and GetDistance against each other on a line whose chainage jumps. An
// equation is a pair of chainage ahead and chainage back: {700, 800} lies at 800 - 500 = 300 m,
// and {1100, 900} at 300 + (900 - 700) = 500 m, because the second is counted from 700 on.
TEST(Stringline, ChainagesWithEquations)
{
    // 1000 m; at 300 m the chainage jumps from 800 to 700, at 500 m from 900 to 1100.
    StringlineSourceC source;
    source.polyline = MakeOutline({{0, 0, 0}, {0, 1000, 0}});
    source.startChainage = 500;
    // The pair {0, 5000} would lie at 500 + (5000 - 1100) = 4400 m, far beyond the end. It must
    // change nothing: 1010 m still reads 1610 in scope 2.
    source.equations = {{700, 800}, {1100, 900}, {0, 5000}};
    StringlineC line;
    line.Define(source);

    struct CaseT {
        double m_dDistance, m_dChainage;
        unsigned short m_uScope;
    };
    // The shift is added to all chainages, those of the equations included, and must leave
    // distances and scopes as they are. With 1448.91, the place at 250 m reads 2198.91.
    for (const double shift : {0.0, 1448.91}) {
        line.SetChainageShift(shift);
        // Scopes number the stretches between the equations from 0. The place of an equation
        // belongs to the stretch ahead, so 300 m reads 700 in scope 1 and not 800 in scope 0. The
        // extensions count on from the ends: -5 m gives 495.
        for (const CaseT& c : {CaseT{-5, 495, 0},
                               {0, 500, 0},
                               {250, 750, 0},
                               {300, 700, 1},
                               {350, 750, 1},
                               {500, 1100, 2},
                               {1000, 1600, 2},
                               {1010, 1610, 2}}) {
            SCOPED_TRACE(c.m_dDistance);
            ChainageC chainage;
            ASSERT_TRUE(line.GetChainage(chainage, c.m_dDistance));
            EXPECT_NEAR(chainage.GetDbl(), c.m_dChainage + shift, 1e-9);
            EXPECT_EQ(chainage.GetScopeId(), c.m_uScope);
            DoubleC distance;
            // The chainage still carries its scope here, which tells the 750 at 250 m from the 750
            // at 350 m. A bare number gives the first place for both.
            ASSERT_TRUE(line.GetDistance(chainage, distance));
            EXPECT_NEAR(distance.GetDbl(), c.m_dDistance, 1e-9);
            ASSERT_TRUE(line.GetChainage(chainage, distance));
            EXPECT_EQ(chainage.GetScopeId(), c.m_uScope);
        }
        DoubleC distance;
        ASSERT_TRUE(line.GetDistance(750 + shift, distance));  // twice there: the first place
        EXPECT_NEAR(distance.GetDbl(), 250, 1e-9);
        // Scope 1 ends at 900 and scope 2 starts at 1100, so 1000 falls into the jump. GetDistance
        // refuses it, while FindPlace settles for the place of the jump, 500 m.
        EXPECT_FALSE(line.GetDistance(1000 + shift, distance));  // nowhere
        EXPECT_NEAR(line.FindPlace(1000 + shift).GetDbl(), 500, 1e-9);
        EXPECT_NEAR(line.FindPlace(750 + shift).GetDbl(), 250, 1e-9);
        EXPECT_NEAR(line.FindPlace(490 + shift).GetDbl(), -10, 1e-9);
        EXPECT_FALSE(line.FindPlace({}).IsValid());
        CollectionC<GMP::RefCountPtrC<ScopeC>> scopes;
        // 750 lies in the first stretch, 500 to 800, and in the second, 700 to 900. The scopes
        // come in the order of the line, so item 1 is the one with id 1.
        EXPECT_TRUE(line.FindScopes(750 + shift, scopes));
        GMP::RefCountPtrC<ScopeC> second;
        ASSERT_EQ(scopes.GetItemCount(), 2U);
        ASSERT_TRUE(scopes.GetItem(1, second));
        EXPECT_EQ(second->GetId(), 1);
        EXPECT_EQ(second->GetEquationBack().GetDbl(), 800 + shift);
        EXPECT_EQ(second->GetEquationAhead().GetDbl(), 700 + shift);
        EXPECT_EQ(second->GetEnd().GetDbl(), 900 + shift);
        // Finding no scope still counts as success, and the two scopes of the call before must be
        // gone from the collection.
        EXPECT_TRUE(line.FindScopes(1000 + shift, scopes));
        EXPECT_TRUE(scopes.IsEmpty());
    }
    // Without extensions the line stops at its ends: a millimetre beyond 1000 m is already
    // refused.
    line.UseExtensions(false);
    ChainageC chainage;
    EXPECT_FALSE(line.GetChainage(chainage, -5));
    EXPECT_FALSE(line.GetChainage(chainage, 1000.001));
    EXPECT_FALSE(line.GetChainage(chainage, DoubleC()));
    DoubleC distance;
    // The shift of 1448.91 from the last pass still holds, so the line starts at 1948.91 and 510
    // lies before it.
    EXPECT_FALSE(line.GetDistance(510, distance));
}

TEST(Stringline, ChainagesOfTheEndsLieOnTheLine)
{
    const auto line = MakeLine({{0, 0, 0}, {0, 123.456, 0}});
    for (int i = 0; i < 1000; ++i) {
        // Adding the start chainage and the shift and taking them off again rounds, which could
        // put the end a hair beyond 123.456 m or the start below 0. The bounds below therefore
        // have no tolerance, and a thousand shifts up to 3366.63 try many different roundings.
        line->SetChainageShift(i * 3.37);
        ChainageInfoC info;
        ASSERT_TRUE(line->GetChainageInfo(info));
        DoubleC start, end;
        ASSERT_TRUE(line->GetDistance(info.start, start));
        ASSERT_TRUE(line->GetDistance(info.end, end));
        EXPECT_GE(start.GetDbl(), 0.0);
        EXPECT_LE(end.GetDbl(), 123.456);
    }
}

TEST(Stringline, ChainageEquationAtTheStart)
{
    StringlineSourceC source;
    source.polyline = MakeOutline({{0, 0, 0}, {0, 100, 0}});
    source.startChainage = 50;
    // The back chainage of the first equation is the start chainage, so it lies at 0 m and no part
    // of the line reads 50. The second lies at 1040 - 1000 = 40 m, hence 2000 + 10 = 2010 at 50 m.
    source.equations = {{1000, 50}, {2000, 1040}};
    StringlineC line;
    line.Define(source);
    ChainageC chainage;
    // The extension before the start counts back from 1000, too: -5 m reads 995, not 45.
    for (const auto& [distance, expected] : {std::pair(-5.0, 995.0), {0.0, 1000.0}, {30.0, 1030.0}, {50.0, 2010.0}}) {
        ASSERT_TRUE(line.GetChainage(chainage, distance));
        EXPECT_NEAR(chainage.GetDbl(), expected, 1e-9);
    }
    ChainageInfoC info;
    ASSERT_TRUE(line.GetChainageInfo(info));
    EXPECT_EQ(info.start.GetDbl(), 1000);
}

TEST(Stringline, ChainagesAlongChords)
{
    // Half a circle of radius 100 in chords of 20 m: each stands for an arc of 200 asin 0.1 = 20.0334842 m.
    const auto arc = MakeArc({0, 0, 0}, {200, 0, 0}, 100, true);
    StringlineSourceC source;
    source.polyline = arc->GetPolyline();
    // With a chord length the chainage grows by 20 for each 20.0334842 m of arc, while distances
    // remain arc lengths. The whole arc of 314.159 m thus reads about 313.634.
    source.chordLength = 20.0;
    StringlineC line;
    line.Define(source);
    ChainageC chainage;
    ASSERT_TRUE(line.GetChainage(chainage, 20.0334842));
    EXPECT_NEAR(chainage.GetDbl(), 20.0, 1e-7);
    ASSERT_TRUE(line.GetChainage(chainage, 314.1592654));
    EXPECT_NEAR(chainage.GetDbl(), 314.1592654 * 20.0 / 20.0334842, 1e-6);
    DoubleC distance;
    // Chainage 200 stands for ten chords, and so for ten arcs of 20.0334842 m.
    ASSERT_TRUE(line.GetDistance(200.0, distance));
    EXPECT_NEAR(distance.GetDbl(), 200.334842, 1e-6);
}

TEST(Stringline, GapBetweenElements)
{
    // 10 m between the elements count as 12 by their stations.
    StringlineSourceC source;
    source.polyline = MakePaths({{{0, 0, 5}, {0, 100, 5}}, {{0, 110, 5}, {0, 200, 5}}});
    // There is one station for each element, and less the start chainage it gives the distance:
    // the elements start at 0 m and at 162 - 50 = 112 m. The second is 90 m long, which makes a
    // length of 202 m.
    source.elementStations = {50, 162};
    source.startChainage = 50;
    StringlineC line;
    line.Define(source);
    EXPECT_NEAR(line.GetLength(), 202, 1e-9);

    // Distances in the gap are stretched to fit the stations. North 105 is halfway through the 10
    // m, so the foot gets 100 + 5 * 12 / 10 = 106 m.
    const auto inGap = Project(line, {3, 105, 6});
    EXPECT_EQ(inGap->GetExtStatus(0, ALN_Horizontal), EXT_InGap);
    EXPECT_NEAR(inGap->GetDistance2D().GetDbl(), 106, 1e-9);
    EXPECT_NEAR(inGap->GetOffset(0).GetDbl(), 3, 1e-9);
    // Behind the gap metres count as metres again: 112 + (120 - 110) = 122.
    const auto behind = Project(line, {3, 120, 6});
    EXPECT_EQ(behind->GetExtStatus(0, ALN_Horizontal), EXT_None);
    EXPECT_NEAR(behind->GetDistance2D().GetDbl(), 122, 1e-9);

    ChainageC chainage;
    DoubleC distance;
    // A place in the gap has a foot and a distance, but no chainage, and its chainage of 156 leads
    // to no distance. The edge at 112 m belongs to the element behind.
    EXPECT_FALSE(line.GetChainage(chainage, 106));
    EXPECT_FALSE(line.GetDistance(156, distance));
    EXPECT_TRUE(line.GetChainage(chainage, 112));
    EXPECT_NEAR(chainage.GetDbl(), 162, 1e-9);

    // Stepping over the gap, forwards and back.
    GMP::RefCountPtrC<Polyline3DInfoI> info;
    line.ComputePoint(100.0, 0, 0, &info);
    // 100 m is the edge of the gap, so a step to 50 m makes sure that the info stands on the first
    // element.
    line.ComputePoint(50.0, 0, 0, &info);
    const int first = info->GetPartNumber(ALN_Horizontal);
    EXPECT_TRUE(info->IsFirst(ALN_Horizontal));
    // A step from an element into the gap moves the info on to the element at the other side:
    // forwards to the one that starts at 112 m, and backwards, just below 112 m, to the first.
    EXPECT_EQ(line.ComputePoint(100.000001, 0, 0, &info)->GetExtStatus(0, ALN_Horizontal), EXT_InGap);
    EXPECT_GT(info->GetPartNumber(ALN_Horizontal), first);
    EXPECT_NEAR(info->GetElementStart(ALN_Horizontal).GetDbl(), 112, 1e-9);
    EXPECT_EQ(line.ComputePoint(111.999999, 0, 0, &info)->GetExtStatus(0, ALN_Horizontal), EXT_InGap);
    EXPECT_EQ(info->GetPartNumber(ALN_Horizontal), first);

    std::vector<std::vector<double>> parts;
    ASSERT_TRUE(line.GetSampledGeometry(0.01, 0.01, parts));
    // One list of x, y, z triples for each part, with no sample inside the gap. Straights need
    // just their end points, which come out unrounded.
    EXPECT_EQ(parts, (std::vector<std::vector<double>>{{0, 0, 5, 0, 100, 5}, {0, 110, 5, 0, 200, 5}}));
}

TEST(Stringline, InfoStaysOnItsElementAtAJoint)
{
    const auto line = MakeLine({{0, 0, 0}, {0, 100, 0}, {0, 250, 0}, {0, 300, 0}});
    GMP::RefCountPtrC<Polyline3DInfoI> info;
    // Two elements meet at 100 m and both fit. With no info to go by, the later one is taken.
    line->ComputePoint(100.0, 0, 0, &info);
    EXPECT_EQ(info->GetElementStart(ALN_Horizontal).GetDbl(), 100);
    line->ComputePoint(50.0, 0, 0, &info);
    // Coming from 50 m, the info remains on the element before the joint, and below, coming from
    // the other side, on the one behind it. A caller that steps to a joint thus sees no change of
    // element until it has passed it.
    line->ComputePoint(100.0, 0, 0, &info);
    EXPECT_EQ(info->GetElementStart(ALN_Horizontal).GetDbl(), 0);
    line->ComputePoint(100.000001, 0, 0, &info);
    line->ComputePoint(100.0, 0, 0, &info);
    EXPECT_EQ(info->GetElementStart(ALN_Horizontal).GetDbl(), 100);
    EXPECT_FALSE(info->IsLast(ALN_Horizontal));

    line->ComputePoint(-3.0, 0, 0, &info);
    // The extension before the start counts as an element of its own. It ends at 0 m, and its
    // number is one less than that of the first straight.
    const int before = info->GetElementNumber(ALN_Horizontal);
    EXPECT_TRUE(info->IsFirst(ALN_Horizontal));
    EXPECT_EQ(info->GetExtStatus(ALN_Horizontal), EXT_BeforeStart);
    EXPECT_EQ((info->GetElementStart(ALN_Horizontal) + info->GetElementLength(ALN_Horizontal)).GetDbl(), 0);
    line->ComputePoint(0.000001, 0, 0, &info);
    EXPECT_EQ(info->GetElementNumber(ALN_Horizontal), before + 1);

    // The info of another line counts as none.
    const auto other = MakeLine({{0, 0, 0}, {0, 100, 0}, {0, 250, 0}});
    // The info last stood on the first straight of the other line. Were it used here, 100 m would
    // count as the end of that straight and the element start would be 0.
    other->ComputePoint(100.0, 0, 0, &info);
    EXPECT_EQ(info->GetElementStart(ALN_Horizontal).GetDbl(), 100);
    // The straights carry heights but no profile was added, so there is no vertical element: the
    // number is 0 and the start undefined.
    EXPECT_EQ(info->GetElementNumber(ALN_Vertical), 0);
    EXPECT_FALSE(info->GetElementStart(ALN_Vertical).IsValid());
}

/// 400 m northwards; the profile rises by 2 % from 50 m on, has a crest between 100 and 200 m, a gap from 250 to 300 m,
/// and ends at 350 m.
GMP::RefCountPtrC<StringlineC> MakeProfiledLine()
{
    // The plain pointer is there to reach GetProfile; the holder owns the object from the next
    // line on.
    auto* polyline = new GMP::Polyline3DC;
    const GMP::RefCountPtrC<GMP::PolycurveC> holder(polyline);
    // With undefined heights in plan, the profile is the only source of heights. Its points are
    // written as distance, height, 0.
    polyline->AddSegment(GMP::LineC({0, 0, GMP::UNDEFINED}, {0, 400, GMP::UNDEFINED}));
    polyline->GetProfile()->AddSegment(GMP::LineC({50, 10, 0}, {100, 11, 0}));
    GMP::Parabola2C crest;
    // A radius of -2500 over 100 m turns the grade by 100 / 2500 = 4 %, from +2 % to -2 %, so the
    // crest joins both straights without a break. Its top is at 150 m, 11 + 50 * 50 / 5000 = 11.5
    // high.
    crest.Create({100, 11, 0}, {200, 11, 0}, -2500);
    polyline->GetProfile()->AddSegment(crest);
    polyline->GetProfile()->AddSegment(GMP::LineC({200, 11, 0}, {250, 10, 0}));
    polyline->GetProfile()->AddSegment(GMP::LineC({300, 9, 0}, {350, 9, 0}));
    return MakeLine(holder);
}

TEST(Stringline, HeightsFromTheProfile)
{
    const auto line = MakeProfiledLine();
    struct CaseT {
        double m_dDistance, m_dHeight, m_dGrade;
        ExtStatusT m_status;
    };
    // Before its start and beyond its end the profile goes on straight: at 0 m the height is 10 -
    // 50 * 0.02 = 9. Half a millimetre outside still counts as on it. The gap is bridged from
    // height 10 at 250 m to 9 at 300 m, hence 9.5 at 275 m. In the crest, 175 m gives 11 + 1.5 -
    // 75 * 75 / 5000 = 11.375.
    for (const CaseT& c : {CaseT{0, 9, 0.02, EXT_BeforeStart},
                           {49.9995, 9.99999, 0.02, EXT_None},
                           {75, 10.5, 0.02, EXT_None},
                           {150, 11.5, 0, EXT_None},
                           {175, 11.375, -0.01, EXT_None},
                           {225, 10.5, -0.02, EXT_None},
                           {275, 9.5, -0.02, EXT_InGap},
                           {325, 9, 0, EXT_None},
                           {350.0005, 9, 0, EXT_None},
                           {390, 9, 0, EXT_BeyondEnd}}) {
        SCOPED_TRACE(c.m_dDistance);
        const auto point = line->ComputePoint(c.m_dDistance, 2.0, 0.5);
        EXPECT_NEAR(point->GetPoint().GetX(), 2, 1e-12);
        EXPECT_NEAR(point->GetPoint().GetZ(), c.m_dHeight + 0.5, 1e-9);
        EXPECT_NEAR(std::tan(point->GetDirection(ALN_Vertical).GetDbl()), c.m_dGrade, 1e-9);
        EXPECT_EQ(point->GetExtStatus(0, ALN_Vertical), c.m_status);
        EXPECT_EQ(point->GetExtStatus(0, ALN_Horizontal), EXT_None);
    }
    EXPECT_EQ(line->ComputePoint(150)->GetRadius(ALN_Vertical).GetDbl(), -2500);
    EXPECT_EQ(line->ComputePoint(150)->GetDistVertical().GetDbl(), 50);
    EXPECT_FALSE(line->ComputePoint(75)->GetRadius(ALN_Vertical).IsValid());
    // 390 m is still on the line in plan, but beyond the profile, so only the height is lost.
    line->UseExtensions(false);
    EXPECT_TRUE(GMP::IsNAN(line->ComputePoint(390)->GetPoint().GetZ()));
}

TEST(Stringline, FootAtRightAnglesToACrest)
{
    // The nearest place of the profile, found by walking along it.
    const auto line = MakeProfiledLine();
    const GMP::Point3DC point(0, 180, 61);
    double nearest = 1e9, at = 0;
    // The foot must lie at right angles to the profile and not straight below the point. The grade
    // at 180 m is -1.2 %, and nearly 50 m higher up that moves the foot back to about 179.42 m.
    for (double d = 150; d < 200; d += 0.0005) {
        const double height = 11 + 0.02 * (d - 100) - (d - 100) * (d - 100) / 5000;
        if (const double distance = std::hypot(d - 180, height - 61); distance < nearest) {
            nearest = distance;
            at = d;
        }
    }
    const auto foot = Project(*line, point);
    // Index 1 asks for the foot on the profile. The walk finds the place only to its step of 0.5
    // mm, but the distance far better, as it hardly changes near its minimum; hence the two
    // tolerances.
    EXPECT_NEAR(foot->GetDistance2D(1).GetDbl(), at, 0.001);
    EXPECT_NEAR(foot->GetOffset(1).GetDbl(), nearest, 1e-6);
    EXPECT_NEAR(foot->GetPoint(1).GetY(), at, 0.001);
}

TEST(Stringline, FootAboveABreakOfGradeIsTheBreak)
{
    // Up by 3 in 4, then down as steeply. Within the wedge over the top nothing else is as near.
    auto* polyline = new GMP::Polyline3DC;
    const GMP::RefCountPtrC<GMP::PolycurveC> holder(polyline);
    polyline->AddSegment(GMP::LineC({0, 0, GMP::UNDEFINED}, {0, 80, GMP::UNDEFINED}));
    polyline->GetProfile()->AddSegment(GMP::LineC({0, 0, 0}, {40, 30, 0}));
    polyline->GetProfile()->AddSegment(GMP::LineC({40, 30, 0}, {80, 0, 0}));
    const auto line = MakeLine(holder);
    struct CaseT {
        double m_dNorth, m_dHeight, m_dFoot, m_dOffset;
    };
    // The points at 37 and 43 are 3 m beside the top and 4 m above it, on the edges of the wedge,
    // so the foot is still the top and the offset 5. The last two have their foot at 20 m, height
    // 15, inside the first straight; below the profile the offset is negative.
    for (const CaseT& c : {CaseT{40, 36, 40, 6}, {37, 34, 40, 5}, {43, 34, 40, 5}, {17, 19, 20, 5}, {23, 11, 20, -5}}) {
        SCOPED_TRACE(c.m_dNorth);
        const auto foot = Project(*line, {0, c.m_dNorth, c.m_dHeight});
        EXPECT_NEAR(foot->GetDistance2D(1).GetDbl(), c.m_dFoot, 1e-6);
        EXPECT_NEAR(foot->GetOffset(1).GetDbl(), c.m_dOffset, 1e-6);
    }
}

TEST(Stringline, StationsAndTangentPointsOnTheWay)
{
    const auto line = MakeProfiledLine();
    struct CaseT {
        double m_dFrom, m_dReference, m_dIncrement, m_dNext;
    };
    // The next station is beyond the place itself, so 20 gives 30. A place 0.00001 m short of a
    // station counts as on it, one 0.0001 m short does not. The reference moves the grid: from 3
    // in steps of 10, 12 is followed by 13. A negative increment looks backwards.
    for (const CaseT& c : {CaseT{12, 0, 10, 20},
                           {20, 0, 10, 30},
                           {19.99999, 0, 10, 30},
                           {19.9999, 0, 10, 20},
                           {12, 3, 10, 13},
                           {12, 0, -10, 10},
                           {10.00001, 0, -10, 0},
                           {-12, 0, -10, -20}}) {
        SCOPED_TRACE(c.m_dFrom);
        DoubleC distance = c.m_dFrom;
        ASSERT_TRUE(line->GetNextStation(distance, c.m_dReference, c.m_dIncrement));
        EXPECT_NEAR(distance.GetDbl(), c.m_dNext, 1e-9);
    }
    DoubleC distance = 5.0;
    EXPECT_FALSE(line->GetNextStation(distance, 0.0, 0.0));
    EXPECT_FALSE(line->GetNextStation(distance, DoubleC(), 10.0));

    // A tangent point is not its own successor: 100 gives 200, and beyond the last one at 350 m
    // there is none. Both edges of the gap count.
    EXPECT_EQ(line->GetNextVerticalTangent(0, true).GetDbl(), 50);
    EXPECT_EQ(line->GetNextVerticalTangent(100, true).GetDbl(), 200);
    EXPECT_EQ(line->GetNextVerticalTangent(250, true).GetDbl(), 300);
    EXPECT_EQ(line->GetNextVerticalTangent(390, false).GetDbl(), 350);
    EXPECT_FALSE(line->GetNextVerticalTangent(350, true).IsValid());
    // Break points are those of the plan, a single straight here, so the tangent points of the
    // profile do not show up and only the ends at 0 and 400 m are found.
    EXPECT_EQ(line->GetNearestBreakPoint(10, true).GetDbl(), 400);
    EXPECT_EQ(line->GetNearestBreakPoint(10, false).GetDbl(), 0);
    EXPECT_FALSE(line->GetNearestBreakPoint(0, false).IsValid());
}

TEST(Stringline, BadInputGivesNothing)
{
    const StringlineC empty;
    InfosT infos;
    FeetT feet;
    ChainageInfoC info;
    // What a good point left behind goes, too.
    const auto good = MakeLine({{0, 0, 1}, {0, 100, 1}});
    ASSERT_EQ(good->Project({1, 50, 1}, infos, feet), 1U);
    EXPECT_EQ(empty.Project({1, 50, 1}, infos, feet), 0U);
    EXPECT_TRUE(feet.IsEmpty());
    EXPECT_TRUE(infos.IsEmpty());
    EXPECT_TRUE(empty.ComputePoint(5.0).IsNull());
    EXPECT_FALSE(empty.GetChainageInfo(info));
    EXPECT_TRUE(empty.GetStartPoint().IsEmpty());
    good->Project({1, 50, 1}, infos, feet);
    EXPECT_EQ(good->Project({}, infos, feet), 0U);
    EXPECT_TRUE(feet.IsEmpty());
    CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> crossings;
    EXPECT_EQ(good->Intersect(GMP::LineC(), infos, crossings), 0U);
    EXPECT_TRUE(good->ComputePoint(DoubleC()).IsNull());

    // Double vertices, and a line of nothing else.
    EXPECT_NEAR(Project(*MakeLine({{0, 0, 1}, {0, 0, 1}, {0, 40, 1}, {0, 40, 1}, {0, 90, 1}, {0, 90, 1}}), {2, 40, 3})
                    ->GetOffset(0)
                    .GetDbl(),
                2, 1e-12);
    EXPECT_FALSE(MakeLine({{0, 0, 1}, {0, 0, 1}})->GetChainageInfo(info));

    // One vertex without a height: only its neighbourhood has none.
    const auto holed = MakeLine({{0, 0, 1}, {0, 10, 1}, {0, 20, GMP::UNDEFINED}, {0, 30, 1}, {0, 40, 1}});
    EXPECT_EQ(Project(*holed, {1, 5, 2})->GetExtStatus(0, ALN_Vertical), EXT_None);
    const auto hole = Project(*holed, {1, 15, 2});
    EXPECT_EQ(hole->GetExtStatus(0, ALN_Vertical), EXT_InGap);
    EXPECT_TRUE(GMP::IsNAN(hole->GetPoint().GetZ()));
    EXPECT_FALSE(hole->GetOffset(1).IsValid());
    EXPECT_NEAR(hole->GetOffset(0).GetDbl(), 1, 1e-12);
    // The vertex at 10 m also starts the stretch without heights, yet keeps its own height.
    EXPECT_EQ(holed->ComputePoint(10.0)->GetPoint().GetZ(), 1);
    // With no height anywhere the vertical status is invalid, not a gap.
    const auto flat = Project(*MakeLine({{0, 0, GMP::UNDEFINED}, {0, 40, GMP::UNDEFINED}}), {1, 5, 2});
    EXPECT_EQ(flat->GetExtStatus(0, ALN_Vertical), EXT_Invalid);
    EXPECT_FALSE(flat->GetDirection(ALN_Vertical).IsValid());
}

TEST(Stringline, FeetOnTheLineComeFirst)
{
    // An L: the point has a foot on the first leg, and a nearer one on the extension of the second.
    const auto line = MakeLine({{0, 0, 0}, {0, 100, 0}, {50, 100, 0}});
    InfosT infos;
    FeetT feet;
    // On the first leg the foot is at 95 m with offset 70. On the extension of the second it is at
    // 100 + 70 = 170 m and only 5 m away, but it still comes second.
    ASSERT_GE(line->Project({70, 95, 0}, infos, feet), 2U);
    GMP::RefCountPtrC<Project3DResultC> first, second;
    feet.GetItem(0, first);
    feet.GetItem(1, second);
    EXPECT_NEAR(first->GetOffset(0).GetDbl(), 70, 1e-9);
    EXPECT_EQ(second->GetExtStatus(0, ALN_Horizontal), EXT_BeyondEnd);
    EXPECT_NEAR(second->GetDistance2D().GetDbl(), 170, 1e-9);
    line->UseExtensions(false);
    EXPECT_EQ(line->Project({70, 95, 0}, infos, feet), 1U);

    // The outer side of the corner: 3-4-5.
    const auto corner = Project(*line, {-3, 104, 0});
    EXPECT_NEAR(corner->GetOffset(0).GetDbl(), -5, 1e-9);
    EXPECT_NEAR(corner->GetDistance2D().GetDbl(), 100, 1e-9);
}

TEST(Stringline, SamplesStayWithinTheTolerance)
{
    const auto arc = MakeArc({0, 0, 5}, {100, 100, 6}, 100, true);
    for (const double tolerance : {0.5, 0.001}) {
        std::vector<std::vector<double>> parts;
        ASSERT_TRUE(arc->GetSampledGeometry(tolerance, tolerance, parts));
        ASSERT_EQ(parts.size(), 1U);
        const std::vector<double>& places = parts[0];
        // A chord of length c strays from an arc of radius r by about c * c / (8 r), so the
        // longest one allowed is sqrt(8 * 100 * tolerance). For 0.5 that is 20 m, or 8 chords on
        // at most 160 m; three numbers a place and 12 to spare allow fewer than 36. The bound
        // catches needlessly dense samples.
        EXPECT_LT(places.size(), 3 * 160 / std::sqrt(8 * 100 * tolerance) + 12);
        for (std::size_t i = 3; i < places.size(); i += 3) {
            // A chord is farthest from its arc in the middle, so it is enough to test there.
            const GMP::Point3DC middle((places[i] + places[i - 3]) / 2, (places[i + 1] + places[i - 2]) / 2, 0);
            EXPECT_LE(std::abs(Project(*arc, middle)->GetOffset(0).GetDbl()), tolerance * 1.001);
        }
        EXPECT_NEAR(places[places.size() - 3], 100, 1e-6);
        EXPECT_NEAR(places.back(), 6, 1e-6);
    }
}

TEST(Stringline, ProjectionCanBeInvalidated)
{
    auto foot = Project(*MakeLine({{0, 0, 1}, {0, 100, 1}}), {1, 50, 3});
    // Horizontal values go, vertical ones stay: the point counts as empty although its height is
    // still there, and the vertical offset remains 3 - 1 = 2.
    foot->Invalidate(0, ALN_Horizontal);
    EXPECT_TRUE(foot->GetPoint().IsEmpty());
    EXPECT_EQ(foot->GetPoint().GetZ(), 1);
    EXPECT_FALSE(foot->GetOffset(0).IsValid());
    EXPECT_FALSE(foot->GetDistance2D().IsValid());
    EXPECT_TRUE(foot->GetDistance2D(1).IsValid());
    EXPECT_EQ(foot->GetOffset(1).GetDbl(), 2);
    foot->Invalidate(1, ALN_Vertical);
    EXPECT_FALSE(foot->GetOffset(1).IsValid());
}

}  // namespace
