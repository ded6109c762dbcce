/*
 * Turns polylines, indexed curves, trimmed curves, composite curves and whole conics into lists of
 * corners. The constructor picks the runs of indexed curves out of the text, and GetIndexed later
 * finds them by entity number. GetCorners chooses by the kind of curve and calls itself for the
 * parts of a composite; circles, ellipses and trimmed lines go through a common basis, and round
 * pieces end in AddArc. Coordinates stay in the unit of the file. The factors from SetUnits affect
 * how finely arcs are divided, when ends count as joined and how trim angles are read, so they
 * have to be set before curves are asked for.
 */
#include "IfcCurves.h"

#include "IfcPlacement.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <string_view>

#include <ifcpp/IFC4/include/IfcAxis2Placement.h>
#include <ifcpp/IFC4/include/IfcBoolean.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcCartesianPointList2D.h>
#include <ifcpp/IFC4/include/IfcCartesianPointList3D.h>
#include <ifcpp/IFC4/include/IfcCircle.h>
#include <ifcpp/IFC4/include/IfcCompositeCurve.h>
#include <ifcpp/IFC4/include/IfcCompositeCurveSegment.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcEllipse.h>
#include <ifcpp/IFC4/include/IfcIndexedPolyCurve.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcLine.h>
#include <ifcpp/IFC4/include/IfcParameterValue.h>
#include <ifcpp/IFC4/include/IfcPolyline.h>
#include <ifcpp/IFC4/include/IfcPositiveLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcTrimmedCurve.h>
#include <ifcpp/IFC4/include/IfcVector.h>

namespace {

constexpr double FULL_CIRCLE = 2.0 * std::numbers::pi;

IfcPointT Scale(const IfcPointT& a, double factor)
{
    return {a[0] * factor, a[1] * factor, a[2] * factor};
}

IfcPointT Add(const IfcPointT& a, const IfcPointT& b)
{
    return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}

double GetDistance(const IfcPointT& a, const IfcPointT& b)
{
    return std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]);
}

template <class ListT>
IfcCurvesC::CornersT ReadList(const ListT& list)
{
    IfcCurvesC::CornersT points;
    for (const auto& coordinates : list.m_CoordList) {
        IfcPointT& point = points.emplace_back();
        // Points of a plane list have two coordinates, so their third one stays zero.
        for (std::size_t i = 0; i < std::min(point.size(), coordinates.size()); ++i) {
            point[i] = coordinates[i] != nullptr ? coordinates[i]->m_value : 0.0;
        }
    }
    return points;
}

/// A circle, an ellipse or a line: a point for each parameter.
struct BasisT {
    IfcPointT m_origin{};
    IfcPointT m_x{};
    IfcPointT m_y{};
    bool m_bLine = false;

    // Dividing by the squared axis gives multiples of that axis. For an ellipse this yields its
    // parameter, not the plain angle: with half axes 4 and 2, the point (2.83, 1.41) gives 0.707
    // for both and so 45 degrees, though it is seen at about 27.
    double FindParameter(const IfcPointT& point) const
    {
        const IfcPointT from = Subtract(point, m_origin);
        const double x = Dot(from, m_x) / Dot(m_x, m_x);
        return m_bLine ? x : std::atan2(Dot(from, m_y) / Dot(m_y, m_y), x);
    }
    // For lines, as it leaves out the second axis.
    IfcPointT GetPointAt(double parameter) const { return Add(m_origin, Scale(m_x, parameter)); }
};

std::optional<BasisT> GetBasis(const std::shared_ptr<IfcCurve>& curve)
{
    if (const auto line = std::dynamic_pointer_cast<IfcLine>(curve)) {
        const auto& vector = line->m_Dir;
        if (vector == nullptr || vector->m_Magnitude == nullptr) {
            return std::nullopt;
        }
        const IfcPointT direction = GetDirection(vector->m_Orientation, {});
        return BasisT{GetPoint(line->m_Pnt, 1.0), Scale(direction, vector->m_Magnitude->m_value), {}, true};
    }
    // They stay zero for another kind of curve or a missing radius, and the check below then
    // refuses it.
    double radii[2] = {0.0, 0.0};
    if (const auto circle = std::dynamic_pointer_cast<IfcCircle>(curve); circle != nullptr && circle->m_Radius) {
        radii[0] = radii[1] = circle->m_Radius->m_value;
    } else if (const auto ellipse = std::dynamic_pointer_cast<IfcEllipse>(curve);
               ellipse != nullptr && ellipse->m_SemiAxis1 && ellipse->m_SemiAxis2) {
        radii[0] = ellipse->m_SemiAxis1->m_value;
        radii[1] = ellipse->m_SemiAxis2->m_value;
    }
    if (!(radii[0] > 0.0 && radii[1] > 0.0)) {
        return std::nullopt;
    }
    // The cast needs no check: positive radii come only from a circle or an ellipse, and both are
    // conics.
    const IfcMatrixT place = GetPlacement(std::static_pointer_cast<IfcConic>(curve)->m_Position, 1.0);
    const auto column = [&place](std::size_t i) { return IfcPointT{place[0][i], place[1][i], place[2][i]}; };
    return BasisT{column(3), Scale(column(0), radii[0]), Scale(column(1), radii[1])};
}

}  // namespace

// From "#12=IFCINDEXEDPOLYCURVE(#11,(IFCLINEINDEX((1,2)),IFCARCINDEX((2,3,4))),.F.);" it keeps two
// runs under 12: a line through 1 and 2, and an arc through 2, 3 and 4. A curve without such runs
// gets no entry, which GetIndexed takes as straight lines through its points in order.
IfcCurvesC::IfcCurvesC(const std::string& text)
{
    constexpr std::string_view keyword = "IFCINDEXEDPOLYCURVE";
    for (std::size_t place = text.find(keyword); place != std::string::npos; place = text.find(keyword, place + 1)) {
        int id = 0;
        const std::size_t number = text.rfind('#', place) + 1;
        std::from_chars(text.data() + number, text.data() + place, id);
        std::string entity = text.substr(place, text.find(';', place) - place);
        // An entity may be broken over several lines, and the search and the number reading below
        // expect no gaps.
        std::erase_if(entity, [](unsigned char letter) { return std::isspace(letter); });

        constexpr std::string_view index = "INDEX((";
        for (std::size_t at = entity.find(index); at != std::string::npos; at = entity.find(index, at + 1)) {
            RunT run{entity.compare(at - 3, 3, "ARC") == 0, {}};
            const char* next = entity.data() + at + index.size();
            const char* const end = entity.data() + entity.size();
            // Ends at the closing bracket, where no number can be read.
            for (std::size_t point = 0; std::from_chars(next, end, point).ec == std::errc();) {
                run.m_points.push_back(point);
                next = std::find_if_not(next, end, [](unsigned char letter) { return std::isdigit(letter); });
                next += next < end && *next == ',' ? 1 : 0;
            }
            m_runs[id].push_back(std::move(run));
        }
    }
}

void IfcCurvesC::SetUnits(double metres, double radians)
{
    m_dMetres = metres;
    m_dRadians = radians;
}

// A chord of a circle divided into n parts lies at most r * (1 - cos(pi / n)) beside it; this is
// solved for n. A radius of 0.1 m gives 3.1416 / 0.0707 = 44.4, so 45 corners. For a tiny or zero
// radius the inner limit keeps acos within its range and the result becomes 12. For a huge one the
// quotient may get infinite, and the upper limit keeps the cast to int valid.
int IfcCurvesC::CountCorners(double radius)
{
    constexpr double beside = 0.00025;  // pipes bend besides
    constexpr double fewest = 12.0;
    constexpr double most = 5000.0;
    return static_cast<int>(
        std::clamp(std::ceil(std::numbers::pi / std::acos(1.0 - std::min(beside / radius, 1.0))), fewest, most));
}

// Writes both ends, so a caller that already has the first corner must remove one of the two. A
// negative sweep runs the other way. A quarter of a circle of 0.1 m gets 45 / 4, rounded up to 12
// steps, and so 13 corners.
void IfcCurvesC::AddArc(CornersT& corners, const IfcPointT& centre, const IfcPointT& x, const IfcPointT& y, double from,
                        double sweep) const
{
    const double radius = std::sqrt(std::max(Dot(x, x), Dot(y, y))) * m_dMetres;
    const int count = static_cast<int>(std::ceil(CountCorners(radius) * std::abs(sweep) / FULL_CIRCLE));
    for (int i = 0; i <= count; ++i) {
        // Without a sweep there are no steps, and the limit avoids dividing zero by zero.
        const double angle = from + sweep * i / std::max(count, 1);
        corners.push_back(Add(centre, Add(Scale(x, std::cos(angle)), Scale(y, std::sin(angle)))));
    }
}

// Needs a corner in the list already, as the arc starts there.
void IfcCurvesC::AddArcThrough(CornersT& corners, const IfcPointT& middle, const IfcPointT& end) const
{
    const IfcPointT start = corners.back();
    const IfcPointT u = Subtract(middle, start);
    const IfcPointT v = Subtract(end, start);
    const IfcPointT normal = Cross(u, v);
    const double square = Dot(normal, normal);
    constexpr double straight = 1e-12;
    // Compares the squared sine of the angle between both chords, so it doesn't depend on size.
    // Points nearly in one line, or falling together, have no usable centre and just get a
    // straight line to the end.
    if (square > straight * Dot(u, u) * Dot(v, v)) {
        // The centre of the circle through three points, seen from the start. For (0, 0), (1, 1)
        // and (2, 0) it gives (1, 0).
        const IfcPointT toCentre =
            Scale(Add(Scale(Cross(normal, u), Dot(v, v)), Scale(Cross(v, normal), Dot(u, u))), 1.0 / (2.0 * square));
        const IfcPointT centre = Add(start, toCentre);
        const IfcPointT x = Scale(toCentre, -1.0);
        // The normal comes from the order start, middle, end, so growing angles pass the middle
        // before the end. That is why the sweep has to be positive below.
        const IfcPointT y = Cross(Normalise(normal), x);
        const IfcPointT last = Subtract(end, centre);
        const double angle = std::atan2(Dot(last, y), Dot(last, x));
        // AddArc writes the start again. Its last corner is removed as well, so that the exact end
        // from the file takes its place without rounding errors.
        corners.pop_back();
        AddArc(corners, centre, x, y, 0.0, angle > 0.0 ? angle : angle + FULL_CIRCLE);
        corners.pop_back();
    }
    corners.push_back(end);
}

std::optional<IfcCurvesC::CornersT> IfcCurvesC::GetIndexed(const IfcIndexedPolyCurve& curve) const
{
    CornersT points;
    if (const auto inPlane = std::dynamic_pointer_cast<IfcCartesianPointList2D>(curve.m_Points)) {
        points = ReadList(*inPlane);
    } else if (const auto inSpace = std::dynamic_pointer_cast<IfcCartesianPointList3D>(curve.m_Points)) {
        points = ReadList(*inSpace);
    }
    const auto runs = m_runs.find(curve.m_entity_id);
    if (runs == m_runs.end()) {
        return points;
    }
    CornersT corners;
    for (const RunT& run : runs->second) {
        const auto& indices = run.m_points;
        // Indices count from 1, so 0 is as wrong as one beyond the list. A single bad run refuses
        // the whole curve.
        if (indices.size() < 2 || (run.m_bArc && indices.size() != 3) ||
            std::ranges::any_of(indices, [&](std::size_t i) { return i < 1 || i > points.size(); })) {
            return std::nullopt;
        }
        // Later runs are taken to start where the one before ended, so their first index is not
        // added again.
        if (corners.empty()) {
            corners.push_back(points[indices[0] - 1]);
        }
        if (run.m_bArc) {
            AddArcThrough(corners, points[indices[1] - 1], points[indices[2] - 1]);
        } else {
            for (std::size_t i = 1; i < indices.size(); ++i) {
                corners.push_back(points[indices[i] - 1]);
            }
        }
    }
    return corners;
}

std::optional<IfcCurvesC::CornersT> IfcCurvesC::GetTrimmed(const IfcTrimmedCurve& curve) const
{
    const std::optional<BasisT> basis = GetBasis(curve.m_BasisCurve);
    if (!basis) {
        return std::nullopt;
    }
    double ends[2];
    int end = 0;
    for (const auto* trims : {&curve.m_Trim1, &curve.m_Trim2}) {
        std::shared_ptr<IfcParameterValue> parameter;
        std::shared_ptr<IfcCartesianPoint> point;
        for (const auto& trim : *trims) {
            // Where a trim gives both a parameter and a point, the parameter wins.
            parameter = parameter != nullptr ? parameter : std::dynamic_pointer_cast<IfcParameterValue>(trim);
            point = point != nullptr ? point : std::dynamic_pointer_cast<IfcCartesianPoint>(trim);
        }
        if (parameter == nullptr && point == nullptr) {
            return std::nullopt;
        }
        // Parameters of a line are multiples of its vector and not angles, so the angle unit must
        // not touch them.
        ends[end++] = parameter != nullptr ? parameter->m_value * (basis->m_bLine ? 1.0 : m_dRadians)
                                           : basis->FindParameter(GetPoint(point, 1.0));
    }
    if (basis->m_bLine) {
        return CornersT{basis->GetPointAt(ends[0]), basis->GetPointAt(ends[1])};
    }
    const bool isForward = curve.m_SenseAgreement == nullptr || curve.m_SenseAgreement->m_value;
    // Brings the sweep into the wanted direction. From 270 to 90 degrees the difference is -180:
    // forward it becomes 180, backward it stays. Equal ends, or 0 and 360, give a full turn and
    // not an empty arc.
    double sweep = std::fmod(ends[1] - ends[0], FULL_CIRCLE);
    constexpr double nothing = 1e-9;
    if (isForward ? sweep < nothing : sweep > -nothing) {
        sweep += isForward ? FULL_CIRCLE : -FULL_CIRCLE;
    }
    CornersT corners;
    AddArc(corners, basis->m_origin, basis->m_x, basis->m_y, ends[0], sweep);
    return corners;
}

std::optional<IfcCurvesC::CornersT> IfcCurvesC::GetCorners(const std::shared_ptr<IfcCurve>& curve, int depth) const
{
    // Composites may contain composites; the limit ends the recursion even if one contains itself.
    constexpr int deepest = 10;
    if (const auto line = std::dynamic_pointer_cast<IfcPolyline>(curve)) {
        CornersT corners;
        std::ranges::transform(line->m_Points, std::back_inserter(corners),
                               [](const auto& point) { return GetPoint(point, 1.0); });
        return corners;
    }
    if (const auto indexed = std::dynamic_pointer_cast<IfcIndexedPolyCurve>(curve)) {
        return GetIndexed(*indexed);
    }
    if (const auto trimmed = std::dynamic_pointer_cast<IfcTrimmedCurve>(curve)) {
        return GetTrimmed(*trimmed);
    }
    if (const auto composite = std::dynamic_pointer_cast<IfcCompositeCurve>(curve)) {
        CornersT corners;
        for (const auto& segment : composite->m_Segments) {
            auto part =
                segment != nullptr && depth < deepest ? GetCorners(segment->m_ParentCurve, depth + 1) : std::nullopt;
            // One part that can't be read refuses the whole curve, as leaving it out would put a
            // straight line in its place.
            if (!part || part->empty()) {
                return std::nullopt;
            }
            // For the first part this flag alone decides the direction, as there is no corner
            // before it to compare with.
            if (segment->m_SameSense != nullptr && !segment->m_SameSense->m_value) {
                std::ranges::reverse(*part);
            }
            // Some programs give the direction wrongly; the next part begins where the last one ends.
            if (!corners.empty() &&
                GetDistance(corners.back(), part->back()) < GetDistance(corners.back(), part->front())) {
                std::ranges::reverse(*part);
            }
            constexpr double samePlace = 1e-5;
            // Measured in metres, whatever the unit of the file. A shared corner is kept once;
            // across a wider gap both stay, and a straight line joins them.
            const bool isJoined =
                !corners.empty() && GetDistance(corners.back(), part->front()) * m_dMetres < samePlace;
            corners.insert(corners.end(), part->begin() + (isJoined ? 1 : 0), part->end());
        }
        return corners;
    }
    // A line without trims has no ends and is refused. A whole conic runs from 0 to a full turn,
    // so its last corner falls on the first.
    if (const auto basis = GetBasis(curve); basis && !basis->m_bLine) {
        CornersT corners;
        AddArc(corners, basis->m_origin, basis->m_x, basis->m_y, 0.0, FULL_CIRCLE);
        return corners;
    }
    return std::nullopt;
}
