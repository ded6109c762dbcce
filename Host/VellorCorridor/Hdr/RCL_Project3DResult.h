#pragma once

#include "API_Export.h"
#include "RCL_LinePoint.h"

namespace RCL {

/// Foot of a point on a line.
class VELLOR_EXPORT Project3DResultC : public LinePointC {
public:
    Project3DResultC() = default;                          ///< everything undefined: "no projection"
    explicit Project3DResultC(const LinePointC& position)  ///< offsets undefined
        : LinePointC(position)
    {
    }

    /// Kind 0 in plan, positive to the right; kind 1 at right angles to the inclined line, positive above.
    DoubleC GetOffset(unsigned kind) const { return m_offsets[kind != 0]; }
    void SetOffset(unsigned kind, const DoubleC& offset) { m_offsets[kind != 0] = offset; }

    /// Horizontal: the entry's easting, northing and distance, with entry 0 also direction, radius, type and offset 0.
    /// Vertical: the entry's height, with entry 0 also vertical direction, radius, type and distance, with entry 1
    /// offset 1.
    void Invalidate(unsigned entry, AlignmentT alignment);

private:
    friend class StringlineC;

    DoubleC m_offsets[2];
};

}  // namespace RCL
