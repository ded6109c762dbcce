#pragma once

#include "GMP_Line.h"
#include "GMP_RefCountPtr.h"
#include "GMP_Segment.h"

namespace GMP {
class CircularArcC;
}

namespace GTK {

using SegmentPtrT = GMP::RefCountPtrC<const GMP::SegmentC>;

inline bool IsLine(const GMP::SegmentC& segment)
{
    return segment.GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment;
}

/// Null for another kind of element.
const GMP::CircularArcC* GetArc(const GMP::SegmentC& segment);

/// The same element between other ends: an arc stays around its centre. Null when it does not fit there.
SegmentPtrT MakeBetween(const GMP::SegmentC& segment, const GMP::Point3DC& from, const GMP::Point3DC& to);
SegmentPtrT MakeReversed(const GMP::SegmentC& segment);  ///< of a straight or an arc, else null

GMP::Point3DC GetPointInBearing(const GMP::Point3DC& from, double bearing, double distance);

/// The straight that leaves the element in its direction: a straight itself, else 1 m up to its end or from its start.
GMP::LineC MakeTangent(const GMP::SegmentC& segment, bool atStart);

/// False at a corner. Where the ends of an arc are rounded to millimetres its direction is a little off; that is none,
/// unless the offset shows it.
bool IsSmoothJoint(const GMP::SegmentC& before, const GMP::SegmentC& after, double offset = 0.0);

}  // namespace GTK
