#pragma once

#include "API_Export.h"
#include "RCL_LinePoint.h"

namespace RCL {

/// Crossing of a cutting line with a line; both entries are equal.
class VELLOR_EXPORT Intersect3DResultC : public LinePointC {
public:
    /// Along the cutting line from its base point, negative behind it. On a section line that is the offset.
    DoubleC GetDistance() const { return m_distance; }

private:
    friend class StringlineC;

    DoubleC m_distance;
};

}  // namespace RCL
