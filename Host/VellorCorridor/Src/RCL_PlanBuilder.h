/*
 * Builds a plan alignment from straights, arcs and clothoids by keeping the current end point,
 * direction and distance and moving them on with each element. The three adding methods differ
 * just in the curvatures they pass to Add, which finds the new end by integration and appends the
 * matching segment as its own path. The order of the calls is therefore the order along the line,
 * and each element begins with the direction in which the last one ended.
 */
#pragma once

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"

#include <cmath>
#include <vector>

namespace RCL {

/// Sets the elements of an alignment one behind the other, each a path of its own. Curvatures are positive to the
/// right.
class PlanBuilderC {
public:
    // The direction is in radians, anticlockwise from the x axis, as the cosine drives x and the
    // sine drives y.
    PlanBuilderC(double x, double y, double direction) : m_dX(x), m_dY(y), m_dDirection(direction) {}

    void AddStraight(double length) { Add(length, 0.0, 0.0); }
    void AddArc(double length, double curvature) { Add(length, curvature, curvature); }
    void AddClothoid(double length, double from, double to) { Add(length, from, to); }

    const GMP::Polyline3DC& GetLine() const { return m_line; }
    /// Distance at which each element starts.
    const std::vector<double>& GetStarts() const { return m_starts; }

private:
    // The length must not be 0, since the direction divides by it.
    void Add(double length, double from, double to)
    {
        const GMP::Point3DC start(m_dX, m_dY, GMP::UNDEFINED);
        // Simpson's rule over the direction.
        constexpr int steps = 400;
        // Curvature grows evenly from one end to the other, so the direction changes by the mean
        // curvature times the length. A right turn lowers it: 80 m from 0 to 1/300 take off 80/600
        // = 0.133 rad.
        const double begin = m_dDirection;
        const auto getDirection = [=](double along) {
            return begin - from * along - (to - from) * along * along / (2.0 * length);
        };
        double x = 0.0, y = 0.0;
        for (int i = 0; i <= steps; ++i) {
            // Weights run 1, 4, 2, 4 ... 4, 1, which needs an even number of steps. For 400 steps
            // they add up to 1200, the 3 * steps divided by below, so a straight comes out at
            // exactly its length.
            const double weight = i == 0 || i == steps ? 1.0 : i % 2 == 1 ? 4.0 : 2.0;
            x += weight * std::cos(getDirection(length * i / steps));
            y += weight * std::sin(getDirection(length * i / steps));
        }
        m_dX += x * length / (3.0 * steps);
        m_dY += y * length / (3.0 * steps);
        m_dDirection = getDirection(length);
        const GMP::Point3DC end(m_dX, m_dY, GMP::UNDEFINED);

        GMP::PathC path;
        if (from == to && from == 0.0) {
            path.AddSegment(GMP::LineC(start, end));
        } else if (from == to) {
            GMP::CircularArcC arc;
            arc.Create(start, end, 1.0 / from, from > 0.0);
            path.AddSegment(arc);
        } else {
            // The straight end of a clothoid has no radius. Radii go in without a sign; the side
            // of the turn is told by the last argument, and the sum of the curvatures gives it
            // even when one of them is 0.
            const auto getRadius = [](double bend) { return bend == 0.0 ? GMP::UNDEFINED : 1.0 / std::abs(bend); };
            GMP::TransitionCurveC clothoid;
            clothoid.Create(start, end, getRadius(from), getRadius(to), length, from + to > 0.0);
            path.AddSegment(clothoid);
        }
        m_line.AddPath(path);
        // Stored before the distance grows, so the first element starts at 0.
        m_starts.push_back(m_dDistance);
        m_dDistance += length;
    }

    double m_dX;
    double m_dY;
    double m_dDirection;
    double m_dDistance = 0.0;
    GMP::Polyline3DC m_line;
    std::vector<double> m_starts;
};

}  // namespace RCL
