#pragma once

#include "API_Export.h"
#include "C3D_Memory.h"
#include "C3D_Point3D.h"

#include <vector>

namespace C3D {

/// List of points. A copy is deep.
class VELLOR_EXPORT CloudC {
public:
    void Append(const std::vector<Point3DT>& points);
    unsigned GetPointCount() const { return static_cast<unsigned>(m_points.size()); }
    const std::vector<Point3DT>& GetPoints() const { return m_points; }

    /// Every point becomes a vertex of the mesh. Set before each run.
    void SetFlag(bool allPoints) { m_bAllPoints = allPoints; }
    bool GetFlag() const { return m_bAllPoints; }

private:
    std::vector<Point3DT> m_points;
    HeldMemoryC m_memory;
    bool m_bAllPoints = false;
};

}  // namespace C3D
