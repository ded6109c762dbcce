#pragma once

#include "API_String.h"
#include "PCC_Point.h"

namespace PCC {

/// A reference that is built from measured points.
class PrimitiveI {
public:
    virtual ~PrimitiveI() = default;

    virtual void AddPoint(const Point& point, const StringC& name) = 0;
    /// From its points and values; false when they don't define it.
    virtual bool Calculate() = 0;
};

/// A point and the name under which it was measured.
struct NamedPoint {
    Point m_point;
    StringC m_strName;
};

}  // namespace PCC
