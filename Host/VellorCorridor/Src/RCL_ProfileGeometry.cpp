/*
 * Turns a profile curve into a sorted list of plain elements and computes height, grade and
 * curvature from them. In the curve x is the distance along the line and y the height. The
 * constructor sends each segment through the Add methods, which drop or join elements so that the
 * list runs forward without overlaps. GetHeight then searches the list for the right element, and
 * GetHeightOn evaluates it or goes on in a straight line past either end.
 */
#include "RCL_ProfileGeometry.h"

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "GMP_Parabola2.h"

#include <algorithm>

namespace RCL {
namespace {

// In metres of distance: elements that miss each other by no more than this are joined, while a
// wider miss is an overlap or a real gap.
constexpr double SHORTEST_GAP = 0.001;

}  // namespace

ProfileGeometryC::ProfileGeometryC(const GMP::PolycurveC& profile)
{
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; profile.GetSegment(i, segment) == S_OK; ++i) {
        Add(*segment);
    }
}

void ProfileGeometryC::Add(const GMP::SegmentC& segment)
{
    if (segment.IsEmpty()) {
        return;
    }
    const GMP::Point3DC& from = *segment.GetFromPoint();
    const GMP::Point3DC& to = *segment.GetToPoint();
    if (const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(&segment)) {
        // One round more than there are points, since n points between the two ends make n + 1
        // straights.
        for (unsigned i = 0; i <= curve->GetPointCount(); ++i) {
            AddStraight(curve->GetVertex(i), curve->GetVertex(i + 1), ET_Multipoint);
        }
    } else if (const auto* parabola = dynamic_cast<const GMP::Parabola2C*>(&segment)) {
        const double length = to.GetX() - from.GetX();
        // The chord's grade is the grade halfway along, so half the change is taken off to get the
        // one at the start. From 400 to 620 with a fall of 0.55 and parameter -4000: -0.0025 + 220
        // * 0.00025 / 2 = 0.025.
        const double bend = 1.0 / parabola->GetParameter();
        Add({from.GetX(), to.GetX(), from.GetY(), to.GetY(), (to.GetY() - from.GetY()) / length - length * bend / 2.0,
             bend, 0.0, 0.0, parabola->GetParameter(), ET_Parabola, 0});
    } else if (const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment)) {
        const GMP::Point3DC centre = arc->GetCenter();
        // The radius changes its sign because a sag counts as positive here; GetHeightOn chooses
        // the lower or upper half of the circle by it. Start grade and bend stay 0, as a circle is
        // computed from its centre.
        Add({from.GetX(), to.GetX(), from.GetY(), to.GetY(), 0.0, 0.0, centre.GetX(), centre.GetY(), -arc->GetRadius(),
             ET_Circle, 0});
    } else {
        AddStraight(from, to, ET_Straight);
    }
}

void ProfileGeometryC::AddStraight(const GMP::Point3DC& from, const GMP::Point3DC& to, int type)
{
    Add({from.GetX(), to.GetX(), from.GetY(), to.GetY(), (to.GetY() - from.GetY()) / (to.GetX() - from.GetX()), 0.0,
         0.0, 0.0, GMP::UNDEFINED, type, 0});
}

// Keeps the starts in rising order, which the search in GetHeight needs.
void ProfileGeometryC::Add(ElementT element)
{
    if (!m_elements.empty()) {
        const ElementT& last = m_elements.back();
        if (element.start < last.end - SHORTEST_GAP) {
            return;
        }
        // The part number grows with each real gap, so elements with the same number hang
        // together.
        element.part = last.part;
        if (element.start > last.end + SHORTEST_GAP) {
            ++element.part;
        } else {
            // Closes a tiny gap or overlap by moving the start to the last end, and the height
            // along the grade with it. With an end at 100 and a start at 100.0005 the start goes
            // back by 0.0005.
            element.startHeight += element.startGrade * (last.end - element.start);
            element.start = last.end;
        }
    }
    // Drops what has no length and also what runs backward, where the difference is negative.
    if (element.end - element.start > END_TOLERANCE) {
        m_elements.push_back(element);
    }
}

HeightSpotT ProfileGeometryC::GetHeight(double distance, double tolerance) const
{
    if (m_elements.empty() || GMP::IsNAN(distance)) {
        return {};
    }
    const int count = static_cast<int>(m_elements.size());
    if (distance < m_elements.front().start - tolerance) {
        return GetHeightOn(-1, distance);
    }
    if (distance > m_elements.back().end + tolerance) {
        return GetHeightOn(count, distance);
    }
    const auto next = std::ranges::upper_bound(m_elements, distance, {}, &ElementT::start);
    // The search gives the first element that starts beyond the distance, so the one before it is
    // wanted, and at a joint that is the later of the two. The lower limit 0 serves distances that
    // lie before the first start but within the tolerance.
    const int found = std::max(static_cast<int>(next - m_elements.begin()) - 1, 0);
    const ElementT& element = m_elements[static_cast<std::size_t>(found)];
    // The last element also answers for distances just past its end, where there is no next one to
    // read.
    if (distance <= element.end || found + 1 == count) {
        return GetHeightOn(found, distance);
    }
    HeightSpotT spot;
    // A gap is bridged by a straight: from height 10 at 100 to height 11 at 110 the grade is 0.1,
    // and 105 gets 10.5.
    spot.grade = (next->startHeight - element.endHeight) / (next->start - element.end);
    spot.height = element.endHeight + spot.grade * (distance - element.end);
    spot.status = EXT_InGap;
    spot.type = ET_Gap;
    spot.element = found + 1;
    return spot;
}

// Needs at least one element, as the extensions start from the first or last one.
HeightSpotT ProfileGeometryC::GetHeightOn(int element, double distance) const
{
    const int count = static_cast<int>(m_elements.size());
    if (element < 0 || element >= count) {
        // Goes on with the grade at the end.
        const bool isBefore = element < 0;
        const double end = isBefore ? m_elements.front().start : m_elements.back().end;
        // Calls itself with a valid index, so it goes one level deep; height and grade at the end
        // are then carried on straight.
        HeightSpotT spot = GetHeightOn(isBefore ? 0 : count - 1, end);
        spot.height += spot.grade * (distance - end);
        spot.radius = GMP::UNDEFINED;
        spot.bend = 0.0;
        spot.status = isBefore ? EXT_BeforeStart : EXT_BeyondEnd;
        spot.type = ET_Straight;
        spot.element = isBefore ? -1 : count;
        return spot;
    }
    const ElementT& e = m_elements[static_cast<std::size_t>(element)];
    HeightSpotT spot;
    spot.status = EXT_None;
    spot.type = e.type;
    spot.element = element;
    spot.radius = e.radius;
    if (e.type == ET_Circle) {
        const double dx = distance - e.centreX;
        // The root is cut off at 0, so a distance slightly outside the circle gives no NaN. In a
        // sag the curve lies below the centre, so the rise is negative: radius 5 and dx 3 give
        // rise -4, grade 0.75 and bend 25/64.
        const double rise = std::sqrt(std::max(e.radius * e.radius - dx * dx, 0.0)) * (e.radius > 0.0 ? -1.0 : 1.0);
        spot.height = e.centreY + rise;
        spot.grade = -dx / rise;
        spot.bend = -e.radius * e.radius / (rise * rise * rise);
    } else {
        // Straights have bend 0 and share the parabola's formula. With start grade 0.025 and bend
        // -0.00025 the top is reached after 100 m, 1.25 m higher.
        const double dx = distance - e.start;
        spot.height = e.startHeight + (e.startGrade + e.bend * dx / 2.0) * dx;
        spot.grade = e.startGrade + e.bend * dx;
        spot.bend = e.bend;
    }
    return spot;
}

}  // namespace RCL
