/*
 * Gathers points and books the vector's capacity, not its size, as held memory.
 */
#include "C3D_Cloud.h"

namespace C3D {

void CloudC::Append(const std::vector<Point3DT>& points)
{
    m_points.insert(m_points.end(), points.begin(), points.end());
    m_memory.Set(m_points.capacity() * sizeof(Point3DT));
}

}  // namespace C3D
