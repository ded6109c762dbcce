/*
 * Draws the design where deviations count as 0, by moving the outlines of a section within its
 * plane. Each outline is first reduced to its real corners. For each segment a move square to it
 * is then worked out from two probes of the deviation, and neighbouring moved segments are joined
 * where their lines meet. The deviations come from the sections builder command, which serves here
 * only to be asked and isn't executed.
 */
#include "PCC_ShiftedDesign.h"

#include "GMP_MultipointCurve.h"
#include "GMP_Polycurve.h"
#include "PCC_AppModel.h"
#include "PCC_SectionOutlineDrawer.h"
#include "PCC_SectionsBuilderCmd.h"
#include "PCC_SectionsModel.h"

#include <algorithm>
#include <cmath>

namespace PCC {
namespace {

// Relies on a default Point being the origin, as does the empty move that FindMove returns.
Point Scale(const Point& vector, double times)
{
    return Point().MoveAlong(vector, times);
}

/// From the segment to its shifted one, square to it. Only the side is asked on which that lies: a body may end here.
Point FindMove(const Point& start, const Point& end, const Point& normal,
               const std::function<double(const Point&)>& getDeviation)
{
    // The deviation is probed at one and two steps beside the middle, and the straight line
    // through both values is followed to 0. With a design shifted by 0.02, the probes at 0.005 and
    // 0.010 give -0.015 and -0.010; the growth is 1 and the distance 0.005 + 0.015 = 0.02.
    constexpr double step = 0.005;
    constexpr double leastGrowth = 0.1;

    Point aside = CrossProduct(end.Subtract(start), normal);
    aside.Normalize();
    const Point middle = start.MoveAlong(end.Subtract(start), 0.5);
    for (const double side : {1.0, -1.0}) {
        const double near = getDeviation(middle.MoveAlong(aside, side * step));
        const double far = getDeviation(middle.MoveAlong(aside, side * 2.0 * step));
        const double growth = (far - near) / step;
        const double distance = step - near / growth;
        // A flat deviation has no usable zero, and a negative distance means that it lies on the
        // other side. In the example above, that side gives -0.025 and -0.030, a growth of -1 and
        // a distance of -0.02, and is passed over.
        if (!IsUndefined(near) && !IsUndefined(far) && std::abs(growth) > leastGrowth && distance > 0.0) {
            return Scale(aside, side * distance);
        }
    }
    return {};
}

/// Where the shifted lines of two segments meet; both their ends where that is far off.
void AddCorner(const Point& corner, const Point& before, const Point& after, std::vector<Point>& shifted)
{
    constexpr double parallel = 1e-9;
    constexpr double farthest = 3.0;

    // The meeting point is the sum of both moves, each times a factor, whose projection on either
    // move is that move itself. Moves (2, 0) and (0, 3) give a = 4, b = 9, both = 0 and area = 36,
    // so both factors are 1 and the corner moves by (2, 3).
    const double a = DotProduct(before, before), b = DotProduct(after, after), both = DotProduct(before, after);
    const double area = a * b - both * both;
    // Fails for parallel moves and also when one of them is zero, which would otherwise divide by
    // 0.
    if (area > parallel * a * b) {
        const Point toMeeting = Scale(before, b * (a - both) / area).MoveAlong(after, a * (b - both) / area);
        // At a sharp corner the lines meet far out; beyond three times the longer move the corner
        // is cut off with two points instead.
        if (DotProduct(toMeeting, toMeeting) < farthest * farthest * std::max(a, b)) {
            shifted.push_back(corner.MoveAlong(toMeeting, 1.0));
            return;
        }
    }
    shifted.push_back(corner.MoveAlong(before, 1.0));
    if (!IsSamePoint(before, after)) {
        shifted.push_back(corner.MoveAlong(after, 1.0));
    }
}

// Compares directions, not just slopes, so a line that turns back on itself isn't straight.
bool IsStraight(const Point& a, const Point& b, const Point& c)
{
    constexpr double straight = 1e-6;
    Point before = b.Subtract(a), after = c.Subtract(b);
    before.Normalize();
    after.Normalize();
    return before.IsEqual(after, straight);
}

/// The corners of the outline, in the plane of the section.
std::vector<Point> GetCorners(const GMP::PolycurveC& outline, const Section& section)
{
    Point normal = section.m_Normal;
    normal.Normalize();
    std::vector<Point> corners;
    const auto add = [&](const GMP::Point3DC& vertex) {
        const Point point = Point::FromGmpPoint(vertex);
        // Takes away the part along the normal, which must have length 1 for this.
        const Point corner = point.MoveAlong(normal, -DotProduct(point.Subtract(section.m_Center), normal));
        if (!corners.empty() && corners.back().IsEqual(corner, 1e-6)) {
            return;
        }
        if (corners.size() > 1 && IsStraight(corners[corners.size() - 2], corners.back(), corner)) {
            corners.pop_back();
        }
        corners.push_back(corner);
    };
    for (unsigned i = 0; i < outline.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        outline.GetSegment(i, segment);
        if (segment->IsEmpty()) {
            continue;
        }
        // Segments share their ends; the point that comes twice is dropped in add, so no segment
        // of length 0 reaches FindMove.
        add(*segment->GetFromPoint());
        if (const auto curve = segment.Cast<GMP::MultipointCurveC>()) {
            for (unsigned j = 0; j < curve->GetPointCount(); ++j) {
                GMP::Point3DC point;
                curve->GetPoint(j, point);
                add(point);
            }
        }
        add(*segment->GetToPoint());
    }
    // A closed outline may begin within a straight part.
    if (corners.size() > 3 && IsSamePoint(corners.front(), corners.back()) &&
        IsStraight(corners[corners.size() - 2], corners.front(), corners[1])) {
        // For A, B, C, D, A with A on the straight line from D to B, this leaves D, B, C, D: still
        // closed, without A.
        corners.pop_back();
        corners.front() = corners.back();
    }
    return corners;
}

}  // namespace

std::vector<Point> ShiftOutline(const std::vector<Point>& outline, const Point& normal,
                                const std::function<double(const Point&)>& getDeviation)
{
    if (outline.size() < 2) {
        return outline;
    }
    std::vector<Point> moves;
    // moves[i - 1] belongs to the segment from point i - 1 to point i, so a closed square of five
    // points has four moves.
    for (std::size_t i = 1; i < outline.size(); ++i) {
        moves.push_back(FindMove(outline[i - 1], outline[i], normal, getDeviation));
    }
    std::vector<Point> shifted;
    if (IsSamePoint(outline.front(), outline.back())) {
        // In a closed outline the first corner lies between the last segment and the first one.
        AddCorner(outline.front(), moves.back(), moves.front(), shifted);
    } else {
        shifted.push_back(outline.front().MoveAlong(moves.front(), 1.0));
    }
    for (std::size_t i = 1; i < moves.size(); ++i) {
        AddCorner(outline[i], moves[i - 1], moves[i], shifted);
    }
    shifted.push_back(IsSamePoint(outline.front(), outline.back()) ? shifted.front()
                                                                   : outline.back().MoveAlong(moves.back(), 1.0));
    return shifted;
}

std::vector<std::vector<Point>> GetShiftedDesign(AppModel& model, const Section& section)
{
    std::vector<std::vector<Point>> shifted;
    // Without a shift the design itself is the line of deviation 0, and nothing is added.
    if (model.GetProjectionOffset() == 0.0 || section.m_Profile == nullptr) {
        return shifted;
    }
    SectionsBuilderCmd command;
    command.SetModel(&model);
    const auto getDeviation = [&](const Point& point) { return command.GetDeviation(point); };
    for (const auto& outline : GetOutlines(section.m_Profile.get())) {
        shifted.push_back(ShiftOutline(GetCorners(*outline, section), section.m_Normal, getDeviation));
    }
    return shifted;
}

}  // namespace PCC
