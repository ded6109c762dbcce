/*
 * Builds a smooth polyline for tests by moving a pen that remembers its position and direction.
 * The Draw methods note the start, let Walk move the pen and add a segment between the two points,
 * so calls must follow the direction of travel. Directions are radians, anticlockwise from the x
 * axis.
 */
#pragma once

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"

#include <gtest/gtest.h>

#include <cmath>

namespace GTK {

/// Draws a line without corners, as a designer does: each element begins where the one before ends.
class PenC {
public:
    PenC(double x, double y, double direction) : m_dX(x), m_dY(y), m_dDirection(direction) {}

    double GetX() const { return m_dX; }
    double GetY() const { return m_dY; }
    const GMP::PolycurveC& GetCurve() const { return *m_pCurve; }
    GMP::RefCountPtrC<GMP::Polyline2DC> GetLine() const { return m_pCurve; }

    void DrawStraight(double length)
    {
        const GMP::Point3DC from = GetPoint();
        Walk(length, 0.0, 0.0);
        Add(GMP::LineC(from, GetPoint()));
    }

    /// Positive to the right, in metres.
    void DrawArc(double radius, double length)
    {
        const GMP::Point3DC from = GetPoint();
        // The centre lies at right angles to the direction, so it has to be found before Walk
        // turns the pen. From (100, 0) heading east, radius 10 gives (100, -10).
        const double side = std::copysign(M_PI / 2.0, -radius);
        const GMP::Point3DC centre(m_dX + std::abs(radius) * std::cos(m_dDirection + side),
                                   m_dY + std::abs(radius) * std::sin(m_dDirection + side), GMP::UNDEFINED);
        Walk(length, -1.0 / radius, -1.0 / radius);
        GMP::CircularArcC arc;
        ASSERT_EQ(arc.Create(from, GetPoint(), centre, radius > 0.0), S_OK);
        Add(arc);
    }

    /// Curvatures are positive to the right.
    void DrawClothoid(double startCurvature, double endCurvature, double length)
    {
        // A straight end has no radius, and curvature 0.01 gives 100. The radii carry no sign; the
        // side is passed separately, once for the whole curve.
        const auto toRadius = [](double curvature) {
            return curvature == 0.0 ? GMP::UNDEFINED : std::abs(1.0 / curvature);
        };
        const GMP::Point3DC from = GetPoint();
        Walk(length, -startCurvature, -endCurvature);
        GMP::TransitionCurveC curve;
        ASSERT_EQ(curve.Create(from, GetPoint(), toRadius(startCurvature), toRadius(endCurvature), length,
                               startCurvature + endCurvature > 0.0),
                  S_OK);
        Add(curve);
    }

private:
    GMP::Point3DC GetPoint() const { return {m_dX, m_dY, GMP::UNDEFINED}; }
    void Add(const GMP::SegmentC& segment) { ASSERT_EQ(m_pCurve->AddSegment(segment), S_OK); }

    /// By Simpson's rule, with the curvature anticlockwise.
    void Walk(double length, double startCurvature, double endCurvature)
    {
        // Must be even, because Simpson's weights run 1, 4, 2, ..., 4, 1. They add up to 1200 = 3
        // * 400, so a straight keeps its exact length.
        constexpr int steps = 400;
        // Integrates a curvature that changes evenly along the way, so the length must not be 0. A
        // quarter with radius 10 to the right turns by 15.708 * -0.1 = -pi / 2.
        const auto getDirection = [&](double along) {
            return m_dDirection + along * startCurvature +
                   along * along / length / 2.0 * (endCurvature - startCurvature);
        };
        double x = 0.0;
        double y = 0.0;
        for (int i = 0; i <= steps; ++i) {
            const double weight = i == 0 || i == steps ? 1.0 : i % 2 == 1 ? 4.0 : 2.0;
            const double direction = getDirection(length * i / steps);
            x += weight * std::cos(direction);
            y += weight * std::sin(direction);
        }
        m_dX += x * length / steps / 3.0;
        m_dY += y * length / steps / 3.0;
        // Has to come last, since getDirection reads m_dDirection as the start direction.
        m_dDirection = getDirection(length);
    }

    GMP::RefCountPtrC<GMP::Polyline2DC> m_pCurve{new GMP::Polyline2DC};
    double m_dX;
    double m_dY;
    double m_dDirection;
};

}  // namespace GTK
