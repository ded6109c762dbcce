// Feet and crossings on winding lines of many vertices, against a look at every vertex and piece.

#include "RCL_TestDesign.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

namespace {

using namespace RCL;

// Fixture with one winding line of 700 vertices, built in SetUp. The tests take random places
// around it and compare Project and Intersect with a plain loop over all pieces, or with each
// other. The random numbers start from a fixed seed in each test, so a failing round can be
// repeated.
class SearchTestC : public testing::Test {
protected:
    void SetUp() override
    {
        double direction = 0.0;
        double x = 600000, y = 5200000;
        for (int i = 0; i < 700; ++i) {
            m_points.emplace_back(x, y, 0.0);
            // Long bends, and sharp corners now and then.
            direction += m_random(-0.1, 0.14) + (i % 90 == 89 ? m_random(-2.5, 2.5) : 0.0);
            // At least 0.2 m, so no piece has length zero. The search over all pieces divides by
            // the squared length and relies on this.
            const double length = m_random(0.2, 4.0);
            x += length * std::cos(direction);
            y += length * std::sin(direction);
        }
        m_pLine = MakeLine(m_points);
        // The line has to end at its last vertices, because the loops in the tests know nothing
        // beyond them.
        m_pLine->UseExtensions(false);
    }

    GMP::Point3DC GetRandomPlace()
    {
        // The cast cuts off the fraction, so 699.9 keeps the index within 0 to 699.
        const GMP::Point3DC& near = m_points[static_cast<std::size_t>(m_random(0, 699.9))];
        // Within braces the values are computed from left to right, so the draws for east and
        // north keep their order.
        return {near.GetX() + m_random(-20, 20), near.GetY() + m_random(-20, 20), 0};
    }

    struct RandomT {
        std::mt19937 engine{42};
        double operator()(double low, double high) { return std::uniform_real_distribution(low, high)(engine); }
    } m_random;
    std::vector<GMP::Point3DC> m_points;
    GMP::RefCountPtrC<StringlineC> m_pLine;
};

TEST_F(SearchTestC, FindsTheNearestFoot)
{
    for (int round = 0; round < 3000; ++round) {
        const GMP::Point3DC point = GetRandomPlace();
        // Without the ends, where nothing is a foot.
        double nearest = 1e9;
        // Number of the nearest piece, counted from 1. 0 says that the nearest place is an end of
        // the line.
        std::size_t at = 0;
        for (std::size_t i = 1; i < m_points.size(); ++i) {
            const GMP::Point3DC& a = m_points[i - 1];
            const GMP::Point3DC& b = m_points[i];
            const double dx = b.GetX() - a.GetX(), dy = b.GetY() - a.GetY();
            // Share of the piece at which the perpendicular meets it. Clamping to 0 and 1 turns a
            // miss into the nearer vertex, which is how corners come in.
            const double share = std::clamp(
                ((point.GetX() - a.GetX()) * dx + (point.GetY() - a.GetY()) * dy) / (dx * dx + dy * dy), 0.0, 1.0);
            const double distance =
                std::hypot(point.GetX() - a.GetX() - share * dx, point.GetY() - a.GetY() - share * dy);
            if (distance < nearest) {
                nearest = distance;
                at = (i == 1 && share == 0.0) || (i + 1 == m_points.size() && share == 1.0) ? 0 : i;
            }
        }
        if (at == 0) {
            continue;
        }
        CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
        CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
        m_pLine->Project(point, infos, results);
        GMP::RefCountPtrC<Project3DResultC> foot;
        // The nearest foot has to be the first result.
        ASSERT_TRUE(results.GetItem(0, foot)) << round;
        // The sign of the offset only tells the side, so the distance is compared without it.
        EXPECT_NEAR(std::abs(foot->GetOffset(0).GetDbl()), nearest, 1e-6) << round;
        // Offset and direction lead back to the point, at corners, too.
        const GMP::Point3DC back = m_pLine->ComputePoint(foot->GetDistance2D())->GetPoint();
        const double direction = foot->GetDirection(ALN_Horizontal).GetDbl();
        const double offset = foot->GetOffset(0).GetDbl();
        // With the direction counted from east, (sin, -cos) points to the right of travel: heading
        // north gives (1, 0). A positive offset therefore leads to the right. At a corner the
        // direction has to be square to the way to the point and need not be that of either piece.
        EXPECT_NEAR(back.GetX() + offset * std::sin(direction), point.GetX(), 1e-6) << round;
        EXPECT_NEAR(back.GetY() - offset * std::cos(direction), point.GetY(), 1e-6) << round;
    }
}

TEST_F(SearchTestC, FindsAllCrossings)
{
    for (int round = 0; round < 3000; ++round) {
        const GMP::Point3DC base = GetRandomPlace();
        const double direction = m_random(0, 6.28);
        std::vector<double> expected;
        for (std::size_t i = 1; i < m_points.size(); ++i) {
            // Distance from the cut, positive to its right. A piece crosses where the sign
            // changes.
            const auto getSide = [&](const GMP::Point3DC& p) {
                return (p.GetX() - base.GetX()) * std::sin(direction) - (p.GetY() - base.GetY()) * std::cos(direction);
            };
            const double a = getSide(m_points[i - 1]), b = getSide(m_points[i]);
            // A vertex exactly on the cut counts with the negative side, so a line passing through
            // it is counted once, not for both pieces. Different signs also mean that a - b below
            // is not zero.
            if ((a > 0) != (b > 0)) {
                // With a = 3 and b = -1 the crossing is at 3 / 4 of the piece.
                const double share = a / (a - b);
                const auto getAlong = [&](const GMP::Point3DC& p) {
                    return (p.GetX() - base.GetX()) * std::cos(direction) +
                           (p.GetY() - base.GetY()) * std::sin(direction);
                };
                expected.push_back((1 - share) * getAlong(m_points[i - 1]) + share * getAlong(m_points[i]));
            }
        }
        // Intersect gives the crossings nearest to the base first, in front of it or behind it, so
        // the signed distances are sorted by their size.
        std::ranges::sort(expected, {}, [](double distance) { return std::abs(distance); });

        GMP::LineC cut;
        cut.Create(base, direction, 10.0);
        CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
        CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> results;
        ASSERT_EQ(m_pLine->Intersect(cut, infos, results), expected.size()) << round;
        ASSERT_EQ(infos.GetItemCount(), expected.size());
        GMP::RefCountPtrC<Intersect3DResultC> crossing;
        for (unsigned i = 0; results.GetItem(i, crossing); ++i) {
            EXPECT_NEAR(crossing->GetDistance().GetDbl(), expected[i], 1e-5) << round;
        }
    }
}

TEST_F(SearchTestC, SectionLineMeetsItsOwnFootAtExactlyZero)
{
    for (int round = 0; round < 3000; ++round) {
        CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
        CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
        m_pLine->Project(GetRandomPlace(), infos, results);
        GMP::RefCountPtrC<Project3DResultC> foot;
        // Beyond an end or outside a bend at an end there may be no foot, and then there is
        // nothing to cut.
        if (!results.GetItem(0, foot)) {
            continue;
        }
        GMP::LineC section;
        // A quarter turn clockwise from the line's direction: the section runs to the right, and
        // its distances are offsets.
        section.Create(foot->GetPoint(), foot->GetDirection(ALN_Horizontal).GetDbl() - M_PI / 2, 10.0);
        CollectionC<GMP::RefCountPtrC<Intersect3DResultC>> crossings;
        m_pLine->Intersect(section, infos, crossings);
        GMP::RefCountPtrC<Intersect3DResultC> crossing;
        ASSERT_TRUE(crossings.GetItem(0, crossing)) << round;
        // Compared without a tolerance on purpose: the foot is the origin of the section, and even
        // a tiny rest from rounding would fail here.
        EXPECT_EQ(crossing->GetDistance().GetDbl(), 0.0) << round;
    }
}

}  // namespace
