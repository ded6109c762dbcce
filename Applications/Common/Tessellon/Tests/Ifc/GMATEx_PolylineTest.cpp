/*
 * Checks closed outlines made of lines and arcs: the signed distance from a point, the place it
 * projects to, the rounding of corners, and the refusal of unusable input. Corner lists go through
 * MakeOutline, which closes them before the outline is built. Small cases carry results worked out
 * by hand, while the sharp and rounded shapes are compared over a grid with MeasureByHand, which
 * shares no code with Project.
 */
#include "GMATEx_Polyline.h"
#include "TST_ExpectedReport.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>
#include <limits>

namespace {

using GMAT::Vector2C;
using OutlineT = GMATEx::PolylineTempl<double>;

/// The corners, without repeating the first.
std::unique_ptr<OutlineT> MakeOutline(std::vector<Vector2C> corners, const std::vector<int>& nodes = {},
                                      const std::vector<double>& radii = {})
{
    // The closing copy counts as a point of its own, so n corners arrive as n + 1 points. The list
    // must not be empty, and radii needs one entry per node.
    corners.push_back(Vector2C(corners.front()));
    return PCC::CreateOutlinePolyline(corners, static_cast<int>(nodes.size()), nodes.data(), radii.data());
}

TEST(Outline, IsNegativeInside)
{
    const auto square = MakeOutline({{0, 0}, {1, 0}, {1, 1}, {0, 1}});
    struct CaseT {
        Vector2C m_point, m_nearest;
        double m_dDistance;
    };
    // From (4, 5) the corner (1, 1) is 3 and 4 away, hence 5. (0.25, 0.25) is equally near the
    // bottom and the left edge; the closing edge on the left wins.
    const CaseT cases[] = {
        {{0.5, 0.25}, {0.5, 0}, -0.25},      {{0.5, -1}, {0.5, 0}, 1}, {{0.5, 0}, {0.5, 0}, 0}, {{4, 5}, {1, 1}, 5},
        {{0.25, 0.25}, {0, 0.25}, -0.25},  // of equally near edges the last
        {{70000.5, 0.5}, {1, 0.5}, 69999.5},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.m_point.GetX() << " " << c.m_point.GetY());
        const auto found = square->Project(c.m_point);
        EXPECT_NEAR(found.m_dDistance, c.m_dDistance, 1e-9);
        EXPECT_LT(found.m_point.GetDistance(c.m_nearest), 1e-9);
    }
}

TEST(Outline, RoundsCorners)
{
    const auto plate = MakeOutline({{0, 0}, {2, 0}, {2, 1}, {0, 1}}, {0, 1, 2, 3}, {-0.2, -0.2, -0.2, -0.2});
    // Four arcs and four straight pieces. The first corner's arc comes first, so the outline
    // starts at (0, 0.2) and not at (0, 0).
    ASSERT_EQ(plate->GetSegmentCount(), 8u);
    const auto& first = plate->GetSegment(0);
    EXPECT_LT(first.m_start.GetDistance({0, 0.2}), 1e-12);
    EXPECT_LT(first.m_end.GetDistance({0.2, 0}), 1e-12);
    EXPECT_LT(first.m_centre.GetDistance({0.2, 0.2}), 1e-12);
    EXPECT_LT(plate->GetSegment(7).m_end.GetDistance(first.m_start), 1e-12);

    // A radius of 0.0009 leaves the corner sharp, one of 0.001 already adds an arc.
    EXPECT_EQ(MakeOutline({{0, 0}, {2, 0}, {2, 1}}, {1}, {-0.0009})->GetSegmentCount(), 3u);
    EXPECT_EQ(MakeOutline({{0, 0}, {2, 0}, {2, 1}}, {1}, {-0.001})->GetSegmentCount(), 4u);
}

/// Distance by comparing with many places of the outline; sign by counting crossings.
double MeasureByHand(const std::vector<Vector2C>& polygon, const Vector2C& point)
{
    double nearest = std::numeric_limits<double>::max();
    bool isInside = false;
    for (size_t i = 0; i < polygon.size(); ++i) {
        const Vector2C& a = polygon[i];
        const Vector2C& b = polygon[(i + 1) % polygon.size()];
        // Samples lie at most 0.004 apart, so one is within 0.002 of the true nearest place; hence
        // the tolerance in ExpectDistances.
        const double steps = std::ceil(a.GetDistance(b) / 0.004);
        for (double k = 0; k <= steps; ++k) {
            nearest = std::min(nearest, point.GetDistance(a + (b - a) * (k / steps)));
        }
        // An end at exactly the point's height counts as below, so a shared corner isn't counted
        // twice. Level edges never cross, which keeps the divisor below from being zero.
        const bool crosses = (a.GetY() > point.GetY()) != (b.GetY() > point.GetY());
        if (crosses &&
            point.GetX() < a.GetX() + (b.GetX() - a.GetX()) * (point.GetY() - a.GetY()) / (b.GetY() - a.GetY())) {
            isInside = !isInside;
        }
    }
    return isInside ? -nearest : nearest;
}

void ExpectDistances(const OutlineT& outline, const std::vector<Vector2C>& polygon)
{
    // The odd starts keep the grid off edges at whole coordinates, where the sign would hang on
    // rounding.
    for (double x = -0.97; x < 4.0; x += 0.1) {
        for (double y = -0.96; y < 3.0; y += 0.1) {
            EXPECT_NEAR(outline.Project({x, y}).m_dDistance, MeasureByHand(polygon, {x, y}), 0.002) << x << " " << y;
        }
    }
}

TEST(Outline, KnowsItsInsideAtSharpCorners)
{
    const std::vector<Vector2C> wedge{{0, 0}, {3, 0}, {0.2, 0.8}};
    ExpectDistances(*MakeOutline(wedge), wedge);
}

TEST(Outline, KnowsItsInsideAtRoundedCorners)
{
    // An angle with a fillet of 0.5 in its inner corner (1, 1) and a rounded outer corner (3, 0).
    const auto angle = MakeOutline({{0, 0}, {3, 0}, {3, 1}, {1, 1}, {1, 2}, {0, 2}}, {1, 3}, {-0.5, 0.5});
    std::vector<Vector2C> polygon{{0, 0}};
    constexpr double degree = 0.017453292519943295;
    // Chords of 2 degrees leave the arc by 0.5 * (1 - cos 1°), about 0.00008.
    for (int i = 270; i <= 360; i += 2) {
        polygon.push_back({2.5 + 0.5 * std::cos(i * degree), 0.5 + 0.5 * std::sin(i * degree)});
    }
    polygon.push_back({3, 1});
    for (int i = 270; i >= 180; i -= 2) {
        polygon.push_back({1.5 + 0.5 * std::cos(i * degree), 1.5 + 0.5 * std::sin(i * degree)});
    }
    polygon.push_back({1, 2});
    polygon.push_back({0, 2});
    ExpectDistances(*angle, polygon);
}

TEST(Outline, RefusesWhatIsNone)
{
    {
        const TST::ExpectedReportC report("vecPoints.size() > 2");
        EXPECT_EQ(MakeOutline({{0, 0}}), nullptr);
    }
    {
        // Three corners make four points, so node 3 is the closing copy, which can't be rounded.
        const TST::ExpectedReportC report("position + 1 < count");
        EXPECT_EQ(MakeOutline({{0, 0}, {1, 0}, {1, 1}}, {3}, {0.1}), nullptr);
    }
    const TST::ExpectedReportC report("> 1e-12");
    EXPECT_NE(MakeOutline({{0, 0}, {1, 0}, {1, 0}, {1, 1}}), nullptr);
}

}  // namespace
