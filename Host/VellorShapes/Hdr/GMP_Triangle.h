#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"

namespace GMP {

/// Three vertices by value; a default one is invalid.
class VELLOR_EXPORT TriangleC {
public:
    TriangleC() = default;
    TriangleC(const Point3DC& a, const Point3DC& b, const Point3DC& c) : m_vertices{a, b, c}, m_bValid(true) {}

    bool IsValid() const { return m_bValid; }
    bool GetVertices(Point3DC vertices[3]) const;

private:
    Point3DC m_vertices[3];
    bool m_bValid = false;
};

}  // namespace GMP
