/*
 * Computes centre, axes and outline of a column from a few measured points. ComputeFromCorners
 * sorts the points, joins repeated ones and hands two, three or four corners to the matching
 * Complete function, which fills in the section and returns its estimates of the centre. Their
 * mean becomes the centre, their spread the statistics. No estimate, or an empty point among them,
 * means that no centre was found. ComputeFromFlanges goes straight from two side middles to the
 * section.
 */
#include "GRD_Section.h"

#include "API_Log.h"
#include "GRD_AppId.h"
#include "MAT_Statistics.h"

#include <algorithm>
#include <tuple>

namespace GRD {
namespace {

/// Below this quality a triangle counts as three points on a line.
constexpr double FLAT_TRIANGLE = 0.1;
/// No column is as thin, and who measures a corner again comes nearer to it.
constexpr double SAME_CORNER = 0.015;

/// Horizontal direction or distance.
struct VectorT {
    double m_dX;
    double m_dY;

    VectorT TurnClockwise() const { return {m_dY, -m_dX}; }
    VectorT operator*(double factor) const { return {m_dX * factor, m_dY * factor}; }
};

VectorT GetVector(const Point& from, const Point& to)
{
    return {to.GetX() - from.GetX(), to.GetY() - from.GetY()};
}

Point Move(const Point& point, const VectorT& by, double height)
{
    return {point.GetX() + by.m_dX, point.GetY() + by.m_dY, height};
}

/// A corner that was measured twice counts once, at its mean.
std::vector<Point> JoinRepeated(const std::vector<Point>& points)
{
    std::vector<std::vector<Point>> corners;
    for (const Point& point : points) {
        // Each point is compared with the first of a group, not with its mean, so a chain of close
        // points can't make a group drift. It also means that the order of the points matters.
        const auto same = std::ranges::find_if(
            corners, [&point](const auto& corner) { return corner.front().Distance2DTo(point) < SAME_CORNER; });
        if (same != corners.end()) {
            same->push_back(point);
        } else {
            corners.push_back({point});
        }
    }
    std::vector<Point> means;
    for (auto& corner : corners) {
        means.push_back(PointCollection(corner).CalculateCentroid());
    }
    return means;
}

/// All points with the same distance from both.
Line GetBisector(const Point& a, const Point& b)
{
    const Point middle = Line(a, b).MidPoint();
    return {Move(middle, {}, GMP::UNDEFINED), Move(middle, GetVector(a, b).TurnClockwise(), GMP::UNDEFINED)};
}

using EstimatesT = std::vector<Point>;

/// Two opposite corners, or the two of one face: the column stands where its centre is nearest to the design.
EstimatesT CompleteTwo(SectionT& section, const Point& design)
{
    constexpr double flattest = 0.2;  // depth of a column whose face is 1 wide

    const Point a = section.m_corners[0];
    const Point b = section.m_corners[1];
    const Point middle = Line(a, b).MidPoint();
    section.m_bAssumed = true;
    // Without a design nothing tells a diagonal from a face. The middle is the only estimate, and
    // m_corners, subtype and axes stay as they are.
    if (design.IsEmpty()) {
        return {middle};
    }
    VectorT across = GetVector(a, b).TurnClockwise();
    if (Line(a, b).PointPosition(design) < 0) {
        across = across * -1.0;
    }
    const Point behindFace = Move(middle, across * 0.5, middle.GetZ());
    // With a = (0, 0), b = (0.4, 0) and across = (0, -0.4), the candidates are (0.2, 0) and (0.2,
    // -0.2). A design at (0.2, -0.05) is 0.05 and 0.15 away, so a-b is a diagonal; one at (0.2,
    // -0.19) makes it a face. A tie goes to the diagonal.
    if (middle.Distance2DTo(design) <= behindFace.Distance2DTo(design)) {
        section.m_eSubType = MST_Corners2D;
        // Even the flattest column has its centre a tenth of the face width behind the face. A
        // design no farther than that from the middle leaves only the diagonal: with 0.4 between
        // the corners the limit is 0.04.
        section.m_bAssumed = middle.Distance2DTo(design) > flattest / 2.0 * a.Distance2DTo(b);
        section.m_corners = {a, Move(middle, across * 0.5, a.GetZ()), b, Move(middle, across * -0.5, b.GetZ())};
        return {middle};
    }
    section.m_eSubType = MST_Corners2F;
    section.m_corners = {a, b, Move(b, across, b.GetZ()), Move(a, across, a.GetZ())};
    // As m_axisA is set here, ComputeFromCorners skips SetAxes, and the axis starts at the
    // measured face.
    section.m_axisA = {middle, Move(middle, across, a.GetZ())};
    return {behindFace};
}

/// The corner between the two others is the one opposite the longest side.
EstimatesT CompleteThree(SectionT& section)
{
    const Triangle triangle(section.m_corners[0], section.m_corners[1], section.m_corners[2]);
    // With corners almost in line the bisectors are nearly parallel and would meet far away. The
    // empty result makes ComputeFromCorners return a section without a centre.
    if (triangle.CalcCQ() < FLAT_TRIANGLE) {
        section.m_corners.clear();
        return {};
    }
    section.m_eSubType = MST_Corners3;
    int between = 0;
    for (int i = 1; i < 3; ++i) {
        between = triangle.GetSide(i) > triangle.GetSide(between) ? i : between;
    }
    const Point& u = triangle.GetVertex(between == 0 ? 1 : 0);
    const Point& v = triangle.GetVertex(between == 2 ? 1 : 2);
    const Point& w = triangle.GetVertex(between);
    // Completes the parallelogram: w = (0, 0), u = (0.4, 0) and v = (0, 0.3) give (0.4, 0.3). The
    // new corner stands last, out of order, until SetAxes sorts them.
    section.m_corners.push_back(
        {u.GetX() + (v.GetX() - w.GetX()), u.GetY() + (v.GetY() - w.GetY()), u.GetZ() + (v.GetZ() - w.GetZ())});
    // With a right angle both are the same; how far they lie apart shows how far it is off.
    return {Line(u, v).MidPoint(), GetBisector(w, v).Intersect(GetBisector(u, w))};
}

EstimatesT CompleteFour(SectionT& section)
{
    section.m_eSubType = MST_Corners4;
    PointCollection corners(section.m_corners);
    const Point centroid = corners.CalculateCentroid();
    // Clockwise order puts opposite corners two places apart, so 0-2 and 1-3 are the diagonals.
    // They are read from section.m_corners, hence the sort has to work on that vector and not on a
    // copy.
    corners.SortClockwise(centroid);
    const auto& sorted = section.m_corners;
    return {centroid, Line(sorted[0], sorted[2]).Intersect(Line(sorted[1], sorted[3]))};
}

void SetAxes(SectionT& section)
{
    std::vector<Point>& corners = section.m_corners;
    // Needs four corners and a centre that is already set. Once sorted, neighbours share a side,
    // which the index pairs below rely on.
    PointCollection(corners).SortClockwise(section.m_center);
    const auto getMiddle = [&corners](std::size_t a, std::size_t b) { return Line(corners[a], corners[b]).MidPoint(); };
    section.m_axisA = {getMiddle(0, 1), getMiddle(2, 3)};
    section.m_axisB = {getMiddle(0, 3), getMiddle(2, 1)};
}

/// Of those points that have one.
double GetMeanHeight(MeanValue& statistics, const std::vector<Point>& points)
{
    std::vector<double> heights;
    for (const Point& point : points) {
        if (point.Is3D()) {
            heights.push_back(point.GetZ());
        }
    }
    if (CalculateStatistics(statistics, heights, "Height")) {
        return statistics.Mean;
    }
    // A single height is the result itself, without statistics; with none the height is undefined.
    return heights.empty() ? GMP::UNDEFINED : heights.front();
}

}  // namespace

bool CalculateStatistics(MeanValue& out, const std::vector<double>& values, const char* name)
{
    if (values.size() < 2) {
        return false;
    }
    API::Log(LOG, 3, "Statistics %s:", name);
    const std::vector<double> weights(values.size(), 1.0);
    const std::vector<double> errors(values.size(), 0.0);
    double mean = 0.0, sdMean = 0.0, sdSingle = 0.0;
    if (MAT::WeightedMean(static_cast<int>(values.size()), values.data(), weights.data(), errors.data(), mean, sdMean,
                          sdSingle) != 0) {
        return false;
    }
    out = {mean, sdMean};
    API::Log(LOG, 3, " mean: %.3f", mean);
    API::Log(LOG, 3, " stdDevOfAny: %f", sdSingle);
    API::Log(LOG, 3, " stdDev: %f", sdMean);
    return true;
}

std::vector<Point> GetPossibleCenters(const std::vector<Point>& points)
{
    const std::vector<Point> corners = JoinRepeated(points);
    if (corners.size() != 2) {
        return {};
    }
    const Point middle = Line(corners[0], corners[1]).MidPoint();
    const VectorT half = GetVector(corners[0], corners[1]).TurnClockwise() * 0.5;
    return {middle, Move(middle, half, middle.GetZ()), Move(middle, half * -1.0, middle.GetZ())};
}

bool IsOwnDesign(const Point& design, const Point& center)
{
    constexpr double samePlace = 0.03;  // hardly a column stands farther from its design, and no bolt nearer to a face
    return design.Distance2DTo(center) < samePlace;
}

SectionT ComputeFromCorners(std::vector<Point> points, const Point& designCenter)
{
    SectionT section;
    // The limit applies to the measurements before repeated ones are joined. From here on there
    // are one to four corners, so the last case below is exactly four.
    if (points.empty() || points.size() > 4) {
        return section;
    }
    // In one order from here on, or rounding would tell which corner was measured first.
    std::ranges::sort(points, {}, [](const Point& point) { return std::tuple(point.GetX(), point.GetY()); });
    const std::vector<Point> corners = JoinRepeated(points);
    if (corners.size() == 1) {
        section.m_eSubType = MST_CornersIncomplete;
        section.m_center = corners.front();
        section.m_center.SetZ(GetMeanHeight(section.m_statHt, points));
        return section;
    }
    section.m_corners = corners;
    EstimatesT estimates = corners.size() == 2   ? CompleteTwo(section, designCenter)
                           : corners.size() == 3 ? CompleteThree(section)
                                                 : CompleteFour(section);
    // none_of is also true for an empty list, so that has to be tested separately.
    const bool isPlaced = !estimates.empty() && std::ranges::none_of(estimates, &Point::IsEmpty);
    if (!isPlaced) {
        section.m_corners.clear();
        return section;
    }
    // Corners (0, 0), (0.4, 0) and (0.02, 0.3) give the estimates (0.21, 0.15) and about (0.2,
    // 0.137), hence a centre near (0.205, 0.144). Its height is then replaced, because intersected
    // bisectors have none.
    section.m_center = PointCollection(estimates).CalculateCentroid();
    section.m_center.SetZ(GetMeanHeight(section.m_statHt, points));
    std::vector<double> x, y;
    for (const Point& estimate : estimates) {
        x.push_back(estimate.GetX());
        y.push_back(estimate.GetY());
    }
    CalculateStatistics(section.m_statX, x, "Easting");
    CalculateStatistics(section.m_statY, y, "Northing");
    if (section.m_axisA.IsEmpty() && section.m_corners.size() == 4) {
        SetAxes(section);
    }
    section.m_bComplete = true;
    return section;
}

SectionT ComputeFromFlanges(const Point& first, const Point& second)
{
    SectionT section;
    if (first.IsEmpty() || second.IsEmpty()) {
        section.m_center = first;
        return section;
    }
    section.m_center = Line(first, second).MidPoint();
    section.m_center.SetZ(GetMeanHeight(section.m_statHt, {first, second}));
    // Points this close give no direction for the axes, so only the centre is kept.
    if (first.Distance2DTo(second) < SAME_CORNER) {
        return section;
    }
    section.m_axisA = {first, second};
    // The width is taken to equal the depth. From (0, 0) to (0, 0.4) half is (0.2, 0), so m_axisB
    // runs from (0.2, 0.2) to (-0.2, 0.2), and the corners lie 0.2 to either side of both points.
    const VectorT half = GetVector(first, second).TurnClockwise() * 0.5;
    const double height = section.m_center.GetZ();
    section.m_axisB = {Move(section.m_center, half, height), Move(section.m_center, half * -1.0, height)};
    section.m_corners = {Move(first, half * -1.0, first.GetZ()), Move(first, half, first.GetZ()),
                         Move(second, half, height), Move(second, half * -1.0, height)};
    section.m_bComplete = true;
    return section;
}

}  // namespace GRD
