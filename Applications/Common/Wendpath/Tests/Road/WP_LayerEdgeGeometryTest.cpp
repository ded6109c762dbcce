#include "WP_LayerEdgeGeometry.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

TEST(LayerEdgeGeometry, EdgesOfEveryInclination)
{
    constexpr double undefined = GMP::UNDEFINED;
    constexpr double right = std::numbers::pi / 2.0;
    const double root = std::sqrt(2.0);
    const struct {
        const char* m_szName;
        double m_offsetA, m_heightA, m_offsetB, m_heightB, m_offsetP, m_heightP;
        double m_angle, m_height, m_vertical, m_horizontal, m_perpendicular;
    } cases[] = {
        {"rising 1 in 10, point below", 0, 10, 4, 10.4, 2, 10, std::atan(10.0), 10.2, 0.2, -2, 0.2 / std::sqrt(1.01)},
        {"falling, point above", 0, 10, 4, 6, 2, 9, 3 * right / 2, 8, -1, -1, -1 / root},
        {"level", 0, 10, 4, 10, 1, 9.9, right, 10, 0.1, undefined, 0.1},
        {"upright, point to the right", 3, 10, 3, 12, 4, 11, 0, undefined, undefined, -1, 1},
        {"drawn from right to left", 4, 10.4, 0, 10, 2, 10, std::atan(10.0), 10.2, 0.2, -2, 0.2 / std::sqrt(1.01)},
        {"point without height", 0, 10, 4, 10.4, 2, undefined, std::atan(10.0), 10.2, undefined, undefined, undefined},
        {"node without height", 0, undefined, 4, 10.4, 2, 10, undefined, undefined, undefined, undefined, undefined},
        {"one node twice", 1, 10, 1, 10, 2, 10, undefined, undefined, undefined, undefined, undefined},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_szName);
        const WP::LayerEdgeGeometryC edge(c.m_offsetA, c.m_heightA, c.m_offsetB, c.m_heightB, c.m_offsetP, c.m_heightP);
        const std::pair<RCL::DoubleC, double> results[] = {{edge.GetEdgeAngle(), c.m_angle},
                                                           {edge.GetEdgeHeight(), c.m_height},
                                                           {edge.GetVerticalDifference(), c.m_vertical},
                                                           {edge.GetHorizontalDifference(), c.m_horizontal},
                                                           {edge.GetPerpendicularDistance(), c.m_perpendicular}};
        for (const auto& [result, expected] : results) {
            EXPECT_EQ(result.IsValid(), !GMP::IsNAN(expected));
            if (result.IsValid()) {
                EXPECT_NEAR(result.GetDbl(), expected, 1e-12);
            }
        }
    }
}
