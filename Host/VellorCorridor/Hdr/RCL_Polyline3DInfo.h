#pragma once

#include "API_Export.h"
#include "GMP_RefCountPtr.h"
#include "GMP_Segment.h"
#include "RCL_Double.h"
#include "RCL_ExtStatus.h"
#include "RCL_Pooled.h"

namespace RCL {

/// The element of the plan and that of the profile at one position. Beyond the ends of a line it stands on an
/// extension of 1000 km with a number of its own. Without a profile the vertical values are undefined, the numbers 0.
class VELLOR_EXPORT Polyline3DInfoI : public GMP::RefCountC, public PooledC {
public:
    // Plan distances along the line.
    virtual DoubleC GetElementStart(AlignmentT alignment) const = 0;
    virtual DoubleC GetElementLength(AlignmentT alignment) const = 0;
    /// Both numbers rise along the line; the part number changes only across a gap.
    virtual int GetElementNumber(AlignmentT alignment) const = 0;
    virtual int GetPartNumber(AlignmentT alignment) const = 0;
    /// True on the extensions, too.
    virtual bool IsFirst(AlignmentT alignment) const = 0;
    virtual bool IsLast(AlignmentT alignment) const = 0;
    virtual ExtStatusT GetExtStatus(AlignmentT alignment) const = 0;
    /// Of the plan; on an extension the neighbour.
    virtual GMP::RefCountPtrC<GMP::SegmentC> GetGeometry() const = 0;
    /// Start or end of the profile's element: x distance, y height. False without one.
    virtual bool GetVerticalPoint(bool atEnd, GMP::Point3DC& point) const = 0;
};

}  // namespace RCL
