#pragma once

#include "C3D_Point3D.h"

#include <vector>

namespace C3D {

class MeshC;

/// Where an open mesh ends: its outline and the edges of its holes. Changes nothing when asked, so any thread may ask.
class BorderC {
public:
    /// The mesh has to stay as it is.
    explicit BorderC(MeshC& mesh);

    /// Where the mesh faces around a place on the triangle, and where it would if it went on so far. Relative to the
    /// mesh's origin.
    Point3DT GetNormal(const Point3DT& place, unsigned triangle, double distance) const;
    /// Whether the place lies on the border, as exactly as one is measured.
    bool Contains(const Point3DT& place, unsigned triangle, const Point3DT& normal) const;

private:
    bool IsNear(unsigned triangle) const;

    MeshC& m_mesh;
    std::vector<char> m_sides;     ///< of each triangle: a bit for each side on the border
    std::vector<char> m_vertices;  ///< 1 for those on the border
};

}  // namespace C3D
