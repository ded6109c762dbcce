/*
 * Checks on random lines that GtkReference3DC and RCL::StringlineC find the same feet, chainages,
 * offsets and heights. Each of 1000 runs draws a plan, adds a profile of the same length, gives
 * both sides the same polyline and start chainage, and compares them at 20 places. The numbers
 * come from one generator with a fixed seed, so a failing run comes back under its number; one
 * more or one less draw changes all lines after it.
 */
#include "GMP_Parabola2.h"
#include "GTK_Reference3D.h"
#include "GTK_TestLine.h"
#include "RCL_LinePoint.h"
#include "RCL_Stringline.h"

#include <random>

namespace {

using GTK::PenC;

class RandomC {
public:
    double Get(double low, double high) { return std::uniform_real_distribution(low, high)(m_engine); }
    // Gives 0 to count - 1, so count must be at least 1.
    int Choose(int count) { return std::uniform_int_distribution(0, count - 1)(m_engine); }

private:
    std::mt19937 m_engine{20261224};
};

/// Straights, arcs and clothoids that lead from one curvature to the next.
GMP::RefCountPtrC<GMP::Polyline2DC> DrawPlan(RandomC& random)
{
    PenC pen(random.Get(0.0, 600000.0), random.Get(0.0, 5200000.0), random.Get(0.0, 6.28));
    double curvature = 0.0;
    for (int i = 2 + random.Choose(8); i > 0; --i) {
        // One in three is a straight, with curvature 0. The others have a radius of 40 to 900 m
        // and bend to either side.
        const double next =
            random.Choose(3) == 0 ? 0.0 : std::copysign(1.0 / random.Get(40.0, 900.0), random.Get(-1, 1));
        // A change of side goes through curvature 0 with two clothoids: from 1/100 to 0, then from
        // 0 to -1/200.
        if (curvature * next < 0.0) {
            pen.DrawClothoid(curvature, 0.0, random.Get(10.0, 40.0));
            pen.DrawClothoid(0.0, next, random.Get(10.0, 40.0));
        } else if (curvature != next) {
            // Two straights in a row have the same curvature and need no clothoid between them.
            pen.DrawClothoid(curvature, next, random.Get(10.0, 40.0));
        }
        if (next == 0.0) {
            pen.DrawStraight(random.Get(0.5, 200.0));
        } else {
            pen.DrawArc(1.0 / next, random.Get(0.5, 100.0));
        }
        curvature = next;
    }
    return pen.GetLine();
}

/// Grades joined by parabolas, all along the line.
void DrawProfile(RandomC& random, double length, GMP::PolycurveC& profile)
{
    double x = 0.0;
    double y = random.Get(0.0, 800.0);
    double grade = random.Get(-0.08, 0.08);
    for (int parts = 1 + random.Choose(6), i = parts; i > 0; --i) {
        const double half = length / parts / 2.0;
        const GMP::Point3DC start(x, y, GMP::UNDEFINED);
        const GMP::Point3DC middle(x + half, y + half * grade, GMP::UNDEFINED);
        const double next = random.Get(-0.08, 0.08);
        // The parabola rises by the mean of both grades. With half = 50, grade 0.02 and next -0.04
        // it ends 0.5 m below its begin, and its radius is 50 / -0.06 = -833 m, negative for a
        // crest.
        const GMP::Point3DC end(x + 2.0 * half, middle.GetY() + half * (grade + next) / 2.0, GMP::UNDEFINED);
        GMP::Parabola2C parabola;
        ASSERT_EQ(parabola.Create(middle, end, half / (next - grade)), S_OK);
        profile.AddSegment(GMP::LineC(start, middle));
        profile.AddSegment(parabola);
        x = end.GetX();
        y = end.GetY();
        grade = next;
    }
}

TEST(ReferenceLine, AgreesWithRoadDesigns)
{
    RandomC random;
    int compared = 0;
    for (int run = 0; run < 1000; ++run) {
        SCOPED_TRACE(run);
        const auto plan = DrawPlan(random);
        const GMP::RefCountPtrC<GMP::Polyline3DC> line(new GMP::Polyline3DC);
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        for (unsigned i = 0; plan->GetSegment(i, segment) == S_OK; ++i) {
            line->AddSegment(*segment);
        }
        const double length = line->GetLength();
        DrawProfile(random, length, *line->GetProfile());
        const double start = random.Get(-500.0, 20000.0);

        RCL::StringlineSourceC source;
        source.polyline = line;
        source.startChainage = start;
        RCL::StringlineC road;
        road.Define(source);
        GTK::GtkReference3DC reference;
        ASSERT_EQ(reference.BuildFromPolyline3D(line.Get(), nullptr), 0);
        reference.SetStartChainage(start);
        ASSERT_NEAR(reference.GetLength(), length, 1e-6);

        for (int i = 0; i < 20; ++i) {
            const double along = random.Get(0.0, length);
            const double across = random.Get(-60.0, 60.0);
            GMP::Point3DC point;
            ASSERT_EQ(line->ComputePointAlongCurve(along, across, point), S_OK);
            point.SetZ(0.0);
            const auto foot = road.FindFoot(point);
            GMP::Point3DC place;
            double distance = 0.0;
            double offset = 0.0;
            ASSERT_EQ(reference.ProjectPoint(point, place, distance, offset), 0);
            // The foot is the nearest place, so it can't be further away than the place the point
            // was set out from. It may be nearer where the line bends back.
            ASSERT_LE(std::abs(offset), std::abs(across) + 0.0001);
            if (reference.GetBasePoint().m_eType == GTK::DPT_Outside) {
                // A road takes its foot elsewhere also when the point lies just before the start.
                const GMP::Point3DC& end = distance < 0.0 ? *reference.GetStartPoint() : *reference.GetEndPoint();
                ASSERT_LT(GMP::PlanDistance(point, end), std::abs(foot.m_offset.GetDbl()));
            } else {
                ASSERT_NEAR(offset, foot.m_offset.GetDbl(), 0.0001);
                // ProjectPoint counts from the begin of the line, the road from the start
                // chainage.
                ASSERT_NEAR(start + distance, foot.m_chainage.GetDbl(), 0.0001) << "offset " << offset;
                ++compared;
            }

            const auto spot = road.ComputePoint(along);
            ASSERT_FALSE(spot.IsNull());
            double height = 0.0;
            ASSERT_TRUE(reference.GetHeightAtChainage(start, start + along, height));
            ASSERT_NEAR(height, spot->GetPoint().GetZ(), 0.0001);
        }
    }
    // Of 20000 points, few may lie outside; otherwise the comparison above would hardly be made.
    EXPECT_GT(compared, 19000);
}

}  // namespace
