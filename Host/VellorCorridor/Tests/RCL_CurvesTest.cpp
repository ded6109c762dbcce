// Positions on curves against their definition, integrated in small steps, and back from beside the curve.

#include "GMP_CircularArc.h"
#include "GMP_TransitionCurve.h"
#include "RCL_TestDesign.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

using namespace RCL;
using GMP::GeometryBaseC;

// Direction in radians, counterclockwise from the x axis.
struct PlaceT {
    double x, y, direction;
};

/// From the origin northwards; curvature positive to the right. The step is so small that its error stays below 1e-8 m.
std::vector<PlaceT> Integrate(double length, int parts, const std::function<double(double)>& getCurvature)
{
    // Steps between two places that are kept; the result has one place more than parts, as it
    // includes the start.
    constexpr int stepsInPart = 4000;
    // Long double, because the rounding of many thousand additions would otherwise add up.
    const long double step = static_cast<long double>(length) / (parts * stepsInPart);
    long double x = 0.0L, y = 0.0L, bearing = 0.0L;
    std::vector<PlaceT> places{{0.0, 0.0, M_PI / 2.0}};
    for (int i = 0; i < parts; ++i) {
        for (int j = 0; j < stepsInPart; ++j) {
            // Multiplied out from the start instead of summed, so that the position along the
            // curve gathers no rounding error.
            const long double from = (static_cast<long double>(i) * stepsInPart + j) * step;
            // Curvature from the middle of the step, and below the bearing after half the turn:
            // the errors of both halves of a step largely cancel out.
            const long double turn = getCurvature(static_cast<double>(from + step / 2.0L)) * step;
            x += step * std::sin(bearing + turn / 2.0L);
            y += step * std::cos(bearing + turn / 2.0L);
            bearing += turn;
        }
        // The bearing runs clockwise from north, the direction counterclockwise from the x axis,
        // hence π/2 minus the bearing.
        places.push_back({static_cast<double>(x), static_cast<double>(y), static_cast<double>(M_PI / 2.0 - bearing)});
    }
    return places;
}

// Compares the line with places at equal distances, the first at 0 and the last at the full
// length. Every place is checked forwards from its distance, then backwards from points beside it.
void CheckLine(const StringlineC& line, double length, const std::vector<PlaceT>& places)
{
    constexpr double tolerance = 1e-6;
    const auto parts = static_cast<double>(places.size() - 1);
    for (std::size_t i = 0; i < places.size(); ++i) {
        const PlaceT& place = places[i];
        const double distance = length * static_cast<double>(i) / parts;
        SCOPED_TRACE(distance);
        const auto point = line.ComputePoint(distance);
        ASSERT_TRUE(point);
        EXPECT_NEAR(point->GetPoint().GetX(), place.x, tolerance);
        EXPECT_NEAR(point->GetPoint().GetY(), place.y, tolerance);
        // The sine makes directions a full turn apart equal, such as -π/2 and 3π/2.
        EXPECT_NEAR(std::sin(point->GetDirection(ALN_Horizontal).GetDbl() - place.direction), 0.0, 1e-5);

        // Positive offsets lie to the right. The smallest radius among the callers is 40, so 30
        // stays short of the centre, where the foot would no longer be clear.
        for (const double offset : {-30.0, -0.001, 0.0, 12.0}) {
            CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
            CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
            line.Project(
                {place.x + offset * std::sin(place.direction), place.y - offset * std::cos(place.direction), 0}, infos,
                results);
            GMP::RefCountPtrC<Project3DResultC> foot;
            // The first result has to be the foot that the point was set off from.
            ASSERT_TRUE(results.GetItem(0, foot));
            EXPECT_NEAR(foot->GetDistance2D().GetDbl(), distance, tolerance);
            EXPECT_NEAR(foot->GetOffset(0).GetDbl(), offset, tolerance);
        }
    }
}

// One transition with the radii at its ends; both are given without sign, as each case runs to the
// right and to the left.
struct CurveCaseT {
    const char* m_szName;
    GeometryBaseC::TypeT m_type;
    double m_dStartRadius;  ///< 0 = straight
    double m_dEndRadius;
    double m_dLength;
    // Expected at the end of the line, where the transition is complete.
    int m_iElementType;
};

TEST(Curves, TransitionsFollowTheirDefinition)
{
    const CurveCaseT cases[] = {
        {"clothoid in", GeometryBaseC::GT_Clothoid, 0, 300, 100, ET_ClothoidIn},
        {"clothoid out", GeometryBaseC::GT_Clothoid, 80, 0, 60, ET_ClothoidOut},
        {"clothoid between arcs", GeometryBaseC::GT_Clothoid, 500, 120, 80, ET_PartClothoidIn},
        {"clothoid that opens", GeometryBaseC::GT_Clothoid, 120, 500, 80, ET_PartClothoidOut},
        {"tight clothoid of a ramp", GeometryBaseC::GT_Clothoid, 0, 40, 70, ET_ClothoidIn},
        {"Bloss in", GeometryBaseC::GT_Bloss, 0, 400, 120, ET_BlossIn},
        {"Bloss out", GeometryBaseC::GT_Bloss, 250, 0, 90, ET_BlossOut},
        {"Bloss between arcs", GeometryBaseC::GT_Bloss, 700, 300, 110, ET_PartBlossIn},
    };
    for (const CurveCaseT& c : cases) {
        for (const bool clockwise : {true, false}) {
            SCOPED_TRACE(std::string(c.m_szName) + (clockwise ? " right" : " left"));
            const auto getBend = [](double radius) { return radius > 0.0 ? 1.0 / radius : 0.0; };
            // Seven parts give eight places to compare, both ends included.
            const auto places = Integrate(c.m_dLength, 7, [&](double along) {
                double share = along / c.m_dLength;
                if (c.m_type == GeometryBaseC::GT_Bloss) {
                    // Bloss eases the share in and out: a quarter of the way along it is 3 / 16 -
                    // 2 / 64 = 0.15625, halfway it is 0.5 again. A clothoid keeps the even share.
                    share = 3 * share * share - 2 * share * share * share;
                }
                // Curvature is blended, not the radius: halfway between radius 500 and 120 it is
                // (0.002 + 0.00833) / 2, a radius of about 193.5 and not 310.
                const double bend = getBend(c.m_dStartRadius) * (1 - share) + getBend(c.m_dEndRadius) * share;
                return clockwise ? bend : -bend;
            });
            GMP::TransitionCurveC curve(c.m_type);
            // The table writes a straight end as 0, while the curve is given an undefined radius
            // for it.
            const auto toRadius = [](double radius) { return radius > 0.0 ? radius : GMP::UNDEFINED; };
            // The end point comes from the integration, so the curve is created between ends that
            // fit its definition.
            ASSERT_EQ(curve.Create({0, 0, 0}, {places.back().x, places.back().y, 0}, toRadius(c.m_dStartRadius),
                                   toRadius(c.m_dEndRadius), c.m_dLength, clockwise, 0.001),
                      S_OK);
            GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
            polyline->AddSegment(curve);
            const auto line = MakeLine(polyline);
            CheckLine(*line, c.m_dLength, places);

            const auto end = line->ComputePoint(c.m_dLength);
            EXPECT_EQ(end->GetElementType(), c.m_iElementType);
            // A transition that ends in a straight must report no radius there, rather than 0.
            EXPECT_EQ(end->GetRadius().IsValid(), c.m_dEndRadius > 0.0);
            if (c.m_dEndRadius > 0.0) {
                // The sign tells the side: positive to the right.
                EXPECT_NEAR(end->GetRadius().GetDbl(), clockwise ? c.m_dEndRadius : -c.m_dEndRadius, 1e-6);
            }
        }
    }
}

// Feet lie close together here, so the expected one need not be the first result. The test
// therefore looks through all of them instead of using CheckLine.
TEST(Curves, PointsNearTheCentreOfATransitionHaveAllTheirFeet)
{
    // Into a radius of 5 m. From near the centre the curve comes nearer and leaves again within a metre.
    const double length = 10.0;
    // Grows evenly from 0 to 1/5, so the radius at a distance s is 50 / s.
    const auto getCurvature = [=](double along) { return along / length / 5.0; };
    const auto places = Integrate(length, 40, getCurvature);
    GMP::TransitionCurveC curve;
    ASSERT_EQ(curve.Create({0, 0, 0}, {places.back().x, places.back().y, 0}, GMP::UNDEFINED, 5.0, length, true), S_OK);
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    polyline->AddSegment(curve);
    const auto line = MakeLine(polyline);
    // Starts at 1 because the curvature at 0 is none and the offset would be infinite. The 40 must
    // match the parts of the integration, or places and distances drift apart.
    for (std::size_t i = 1; i < 40; ++i) {
        const double distance = length * static_cast<double>(i) / 40.0;
        // Just short of the centre of curvature: at distance 5 the radius is 10 and the offset
        // 9.8.
        const double offset = 0.98 / getCurvature(distance);
        const PlaceT& place = places[i];
        CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
        CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
        line->Project({place.x + offset * std::sin(place.direction), place.y - offset * std::cos(place.direction), 0},
                      infos, results);
        // Begins with a value that fails the check below when there are no results.
        double nearest = length;
        GMP::RefCountPtrC<Project3DResultC> foot;
        for (unsigned j = 0; results.GetItem(j, foot); ++j) {
            nearest = std::min(nearest, std::abs(foot->GetDistance2D().GetDbl() - distance));
        }
        EXPECT_NEAR(nearest, 0.0, 1e-5) << distance;
    }
}

// Has its own loop, as its places are evenly spaced along the tangent and not along the curve, and
// their directions are not worked out.
TEST(Curves, CubicParabolaFollowsItsDefinition)
{
    // y = x³ / 6RT off the tangent; the curve's own length comes from small chords.
    constexpr double radius = 300.0, tangent = 90.0;
    // At the end of the tangent this is 729000 / 162000 = 4.5.
    const auto getRise = [](double x) { return x * x * x / (6 * radius * tangent); };
    std::vector<PlaceT> places;
    std::vector<double> distances;
    double length = 0.0;
    constexpr int steps = 90000;
    for (int i = 0; i <= steps; ++i) {
        const double x = tangent * i / steps;
        if (i > 0) {
            length += std::hypot(tangent / steps, getRise(x) - getRise(tangent * (i - 1) / steps));
        }
        // Keeps every 15000th step: seven places, at x = 0, 15 and so on up to 90, each with the
        // curve length up to there.
        if (i % (steps / 6) == 0) {
            places.push_back({x, getRise(x), 0});
            distances.push_back(length);
        }
    }
    GMP::TransitionCurveC in(GeometryBaseC::GT_CubicParabola), out(GeometryBaseC::GT_CubicParabola);
    const GMP::Point3DC start(0, 0, 0), end(places.back().x, places.back().y, 0);
    // Leaves the x axis towards positive y, which is a turn to the left, so not clockwise.
    ASSERT_EQ(in.Create(start, end, GMP::UNDEFINED, radius, length, false, 0.001), S_OK);
    // The same curve travelled back: ends and radii change places, and the left turn becomes a
    // right one.
    ASSERT_EQ(out.Create(end, start, radius, GMP::UNDEFINED, length, true, 0.001), S_OK);
    for (const auto* curve : {&in, &out}) {
        GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
        polyline->AddSegment(*curve);
        const auto line = MakeLine(polyline);
        for (std::size_t i = 0; i < places.size(); ++i) {
            // Distances were summed from the tangent's start, where the way out ends; there the
            // first place lies at the full length.
            const double distance = curve == &in ? distances[i] : length - distances[i];
            const auto point = line->ComputePoint(distance);
            EXPECT_NEAR(point->GetPoint().GetX(), places[i].x, 1e-6);
            EXPECT_NEAR(point->GetPoint().GetY(), places[i].y, 1e-6);
            CollectionC<GMP::RefCountPtrC<Polyline3DInfoI>> infos;
            CollectionC<GMP::RefCountPtrC<Project3DResultC>> results;
            // Back from the point just computed, which must return the same distance and no
            // offset.
            line->Project(point->GetPoint(), infos, results);
            GMP::RefCountPtrC<Project3DResultC> foot;
            ASSERT_TRUE(results.GetItem(0, foot));
            EXPECT_NEAR(foot->GetDistance2D().GetDbl(), distance, 1e-6);
            EXPECT_NEAR(foot->GetOffset(0).GetDbl(), 0.0, 1e-6);
        }
    }
}

TEST(Curves, ArcOfMoreThanHalfATurn)
{
    const double length = 100 * 4.0;
    // 400 along a radius of 100 is a turn of 4 radians, more than π, so the ends alone would also
    // fit the shorter arc on the other side of the chord.
    const auto places = Integrate(length, 9, [](double) { return 1 / 100.0; });
    GMP::CircularArcC arc;
    // Starting northwards and turning right puts the centre at (100, 0); the end is then near
    // (165.4, -75.7).
    ASSERT_EQ(arc.Create({0, 0, 0}, {places.back().x, places.back().y, 0}, {100, 0, 0}, true), S_OK);
    GMP::RefCountPtrC<GMP::PolycurveC> polyline(new GMP::Polyline3DC);
    polyline->AddSegment(arc);
    CheckLine(*MakeLine(polyline), length, places);
}

}  // namespace
