/*
 * Describes a road by the curvature of its elements and gets each place by numerical integration,
 * so tests have coordinates that don't come from the geometry classes they check. KnownRoadC walks
 * its elements from the start and carries the direction from one into the next. Two functions make
 * such roads, one by chance and one with fixed figures. MakeDesign then builds the stringline for
 * the application: it takes the ends of the elements from the known road and leaves the curve
 * between them to GMP. Its profile is one straight grade, which suits roads from MakeRandomRoad
 * but not the rounded heights of MakeSampleRoad.
 */
#pragma once

#include "GMP_CircularArc.h"
#include "GMP_TransitionCurve.h"
#include "WP_SetoutTest.h"

#include <functional>
#include <numbers>
#include <random>

namespace RDT {

/// A road whose places are known without any projection: its directions are summed up from its curvatures.
class KnownRoadC {
public:
    // Curvature runs evenly from m_dFrom to m_dTo: two equal values make an arc, or a straight at
    // 0, and different ones a clothoid. The length must not be 0, as the bearing is divided by it.
    struct ElementT {
        double m_dLength;
        double m_dFrom;  ///< curvature, positive to the right
        double m_dTo;
    };
    // x is east and y is north. The bearing is in radians, clockwise from north, and isn't brought
    // back below a full turn.
    struct PlaceT {
        double x, y, z;
        double m_dDirection;  ///< bearing
    };

    /// @param height over the distance
    KnownRoadC(double x, double y, double bearing, std::vector<ElementT> elements, std::function<double(double)> height)
        : m_elements(std::move(elements)), m_height(std::move(height)), m_start{x, y, m_height(0.0), bearing}
    {
    }

    double GetLength() const
    {
        double length = 0.0;
        for (const ElementT& element : m_elements) {
            length += element.m_dLength;
        }
        return length;
    }
    const std::vector<ElementT>& GetElements() const { return m_elements; }
    PlaceT GetStart() const { return m_start; }

    // Spends the distance element by element: 350 m on the sample road take 300 m of the straight,
    // 50 m of the clothoid and 0 of the rest. Beyond the end x and y stay at the end while the
    // height still follows the distance. The distance must not be negative.
    PlaceT GetPlace(double distance) const
    {
        PlaceT place = m_start;
        double left = distance;
        for (const ElementT& element : m_elements) {
            const double along = std::min(left, element.m_dLength);
            Go(element, along, place);
            left -= along;
        }
        place.z = m_height(distance);
        return place;
    }

    /// Right of the axis, at right angles to it.
    GMP::Point3DC GetPoint(double distance, double offset, double above = 0.0) const
    {
        const PlaceT place = GetPlace(distance);
        // With bearing b the unit vector to the right is (cos b, -sin b): going north, b = 0, it
        // points east.
        return {place.x + offset * std::cos(place.m_dDirection), place.y - offset * std::sin(place.m_dDirection),
                place.z + above};
    }

private:
    /// Gauss' rule with five places, on pieces of a few metres.
    static void Go(const ElementT& element, double along, PlaceT& place)
    {
        static constexpr double places[] = {-0.9061798459386640, -0.5384693101056831, 0.0, 0.5384693101056831,
                                            0.9061798459386640};
        static constexpr double weights[] = {0.2369268850561891, 0.4786286704993665, 0.5688888888888889,
                                             0.4786286704993665, 0.2369268850561891};
        // Kept apart because getBearing counts from the start of the element; the direction in
        // place is replaced after the last piece.
        const double begin = place.m_dDirection;
        const auto getBearing = [&](double s) {
            // The integral of the curvature. At the end of 80 m from 0 to 1/300 the road has
            // turned by 80 / 600 = 0.133 rad.
            return begin + element.m_dFrom * s + (element.m_dTo - element.m_dFrom) * s * s / (2.0 * element.m_dLength);
        };
        // At least one piece, so a length of 0 divides by 1 and adds nothing. 25 m give 3 pieces
        // of 8.33 m.
        const int pieces = 1 + static_cast<int>(along / 10.0);
        const double half = along / pieces / 2.0;
        for (int piece = 0; piece < pieces; ++piece) {
            for (int i = 0; i < 5; ++i) {
                // half * (2 * piece + 1) is the middle of the piece. The weights add up to 2, so
                // weight times half adds up to its length.
                const double bearing = getBearing(half * (2 * piece + 1 + places[i]));
                place.x += weights[i] * half * std::sin(bearing);
                place.y += weights[i] * half * std::cos(bearing);
            }
        }
        place.m_dDirection = getBearing(along);
    }

    std::vector<ElementT> m_elements;
    std::function<double(double)> m_height;
    PlaceT m_start;
};

/// A few hundred metres with straights, arcs to both sides and the clothoids between them.
inline KnownRoadC MakeRandomRoad(std::mt19937& random)
{
    const auto pick = [&random](double from, double to) { return std::uniform_real_distribution(from, to)(random); };
    std::vector<KnownRoadC::ElementT> elements = {{pick(60.0, 150.0), 0.0, 0.0}};
    for (int i = 0; i < 2; ++i) {
        // Radius 150 to 600 m, to the right if positive. The four elements that follow begin with
        // the curvature at which the one before ends, so the road has no kink.
        const double bend = (random() % 2 == 0 ? 1.0 : -1.0) / pick(150.0, 600.0);
        const double clothoid = pick(30.0, 60.0);
        elements.push_back({clothoid, 0.0, bend});
        elements.push_back({pick(30.0, 90.0), bend, bend});
        elements.push_back({clothoid, bend, 0.0});
        elements.push_back({pick(40.0, 120.0), 0.0, 0.0});
    }
    const double start = pick(-50.0, 900.0);
    const double grade = pick(-0.08, 0.08);
    // The height function outlives this call, so it holds copies of start and grade. One grade
    // throughout is what the profile in MakeDesign can follow.
    return {pick(0.0, 700000.0), pick(0.0, 5800000.0), pick(0.0, 2.0 * std::numbers::pi), elements,
            [=](double distance) { return start + grade * distance; }};
}

/// That of RCL::CreateSampleRoad.
inline KnownRoadC MakeSampleRoad(double x = 600000.0, double y = 5200000.0)
{
    // The elements end at 300, 380, 630, 710, 950, 1010, 1190, 1250 and 2000 m: 500 m is in the
    // right bend and 1100 m in the left one.
    const double right = 1.0 / 300.0, left = -1.0 / 200.0;
    return {x,
            y,
            40.0 * std::numbers::pi / 180.0,
            {{300, 0, 0},
             {80, 0, right},
             {250, right, right},
             {80, right, 0},
             {240, 0, 0},
             {60, 0, left},
             {180, left, left},
             {60, left, 0},
             {750, 0, 0}},
            [](double s) {
                // Grades 2.5 %, -3 % and 1 %, with 220 and 160 m to change them.
                const double first = std::clamp(s - 400.0, 0.0, 220.0), second = std::clamp(s - 1200.0, 0.0, 160.0);
                // Over 220 m the square takes 2 * 220 / 8000 = 5.5 % off the grade, 2.5 % becoming
                // -3 %. Past 620 m it stays at its last value and the linear term goes on with the
                // new grade. The second change adds 4 % in the same way.
                return 420.0 + 0.025 * s - first * first / 8000.0 - 0.055 * std::max(0.0, s - 620.0) +
                       second * second / 8000.0 + 0.04 * std::max(0.0, s - 1360.0);
            }};
}

/// The same road as the design has it. Chainage 1000 at the start.
inline GMP::RefCountPtrC<WP::RoadStringlineC> MakeDesign(
    const KnownRoadC& road, const std::vector<RCL::StringlineSourceC::EquationC>& equations)
{
    auto* const line = new GMP::Polyline3DC;
    double distance = 0.0;
    for (const KnownRoadC::ElementT& element : road.GetElements()) {
        const double end = distance + element.m_dLength;
        const GMP::Point3DC from = road.GetPoint(distance, 0.0), to = road.GetPoint(end, 0.0);
        GMP::PathC path;
        // A straight has no radius to divide for, so it gets UNDEFINED. The side is passed
        // separately, hence the absolute value.
        const auto getRadius = [](double bend) { return bend == 0.0 ? GMP::UNDEFINED : 1.0 / std::abs(bend); };
        if (element.m_dFrom != element.m_dTo) {
            GMP::TransitionCurveC clothoid;
            // One end of a clothoid here has curvature 0, so the sum has the sign of the other: 0
            // and -1/200 make a left bend.
            EXPECT_EQ(clothoid.Create(from, to, getRadius(element.m_dFrom), getRadius(element.m_dTo), element.m_dLength,
                                      element.m_dFrom + element.m_dTo > 0.0),
                      S_OK);
            path.AddSegment(clothoid);
        } else if (element.m_dFrom != 0.0) {
            GMP::CircularArcC arc;
            EXPECT_EQ(arc.Create(from, to, 1.0 / element.m_dFrom, element.m_dFrom > 0.0), S_OK);
            path.AddSegment(arc);
        } else {
            path.AddSegment(GMP::LineC(from, to));
        }
        line->AddPath(path);
        distance = end;
    }
    // The profile has the distance as its x and the height as its y.
    line->GetProfile()->AddSegment(
        GMP::LineC({0.0, road.GetPlace(0.0).z, 0.0}, {distance, road.GetPlace(distance).z, 0.0}));
    RCL::StringlineSourceC source;
    source.uniqueId = 1;
    source.startChainage = 1000.0;
    source.polyline = GMP::RefCountPtrC<GMP::PolycurveC>(line);
    source.equations = equations;
    GMP::RefCountPtrC<WP::RoadStringlineC> design(new WP::RoadStringlineC);
    design->Define(source);
    return design;
}

}  // namespace RDT
