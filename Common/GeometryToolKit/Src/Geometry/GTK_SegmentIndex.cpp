/*
 * Prepares the starts, end tangents and half lengths of a line's elements once, so that many
 * points can be looked up cheaply. Find picks an element by distance, while GetEnds and
 * CanHaveFoot work together to rule out elements for a place before any exact calculation.
 */
#include "GTK_SegmentIndex.h"

#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GTK_ReferenceGeometry.h"

#include <algorithm>
#include <cmath>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

bool HasSector(const GMP::SegmentC& segment)
{
    const auto* arc = GetArc(segment);
    // From a half circle on, the perpendiculars at the two ends no longer enclose the arc. The
    // limit is about 178 degrees, or a length of 311 at radius 100.
    return IsLine(segment) || (arc != nullptr && arc->GetLength() < 0.99 * GMAT::PI * std::abs(arc->GetRadius()));
}

}  // namespace

SegmentIndexC::TangentT::TangentT(const GMP::PlaceT& place)
    : m_dX(place.x), m_dY(place.y), m_dCosine(std::cos(place.direction)), m_dSine(std::sin(place.direction))
{
}

SegmentIndexC::SegmentIndexC(const std::vector<SegmentPtrT>& segments, bool isProfile)
{
    m_starts.reserve(segments.size() + 1);
    m_elements.reserve(segments.size());
    double start = 0.0;
    for (const SegmentPtrT& segment : segments) {
        const double length = segment->GetLength();
        m_starts.push_back(start);
        m_elements.push_back(
            {TangentT(segment->GetPlace(0.0)), TangentT(segment->GetPlace(length)), length / 2.0, HasSector(*segment)});
        const double extent = segment->GetToPoint()->GetX() - segment->GetFromPoint()->GetX();
        VERIFY(!isProfile || extent >= 0.0);
        // A profile counts along x: an element 30 wide and 40 high has length 50 but moves the
        // next start by 30.
        start += isProfile ? extent : length;
    }
    m_starts.push_back(start);
}

// Needs at least one element. With starts 0, 100 and 250, a distance of 50 gives 0, the joint at
// 100 gives 1, and both 250 and 300 give 1, as the search stops before the last start.
unsigned SegmentIndexC::Find(double distance) const
{
    const auto end = std::lower_bound(m_starts.begin() + 1, m_starts.end() - 1, distance - TOLERANCE - 1e-8);
    const auto index = static_cast<unsigned>(end - m_starts.begin()) - 1;
    const bool isAtJoint = std::abs(distance - *end) <= TOLERANCE + 1e-8;
    return isAtJoint && index + 1 < m_elements.size() ? index + 1 : index;
}

SegmentIndexC::EndsT SegmentIndexC::GetEnds(unsigned index, double x, double y) const
{
    const ElementT& element = m_elements[index];
    return {element.m_start.GetAhead(x, y), element.m_end.GetAhead(x, y)};
}

bool SegmentIndexC::CanHaveFoot(unsigned index, const EndsT& ends, double x, double y, double distance) const
{
    const ElementT& element = m_elements[index];
    // A place behind the start or beyond the end has no perpendicular on such an element; the
    // slack keeps places right at a joint.
    if (element.m_bSector && (ends.m_dAheadOfStart < -2.0 * TOLERANCE || ends.m_dAheadOfEnd > 2.0 * TOLERANCE)) {
        return false;
    }
    // No place of an element is further from the middle of its chord than half its length.
    const double fromMiddle = std::hypot(x - (element.m_start.m_dX + element.m_end.m_dX) / 2.0,
                                         y - (element.m_start.m_dY + element.m_end.m_dY) / 2.0);
    // With half length 50 and a place 80 from the middle, nothing is nearer than 30, so a distance
    // of 25 rules the element out.
    return fromMiddle - element.m_dHalfLength < distance;
}

}  // namespace GTK
