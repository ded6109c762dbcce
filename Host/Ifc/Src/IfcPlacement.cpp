/*
 * Turns points, directions and axis placements of the file into plain arrays and 4x4 matrices.
 * Matrices act on column vectors, with the axes in columns 0 to 2 and the origin in column 3.
 * Missing parts get defaults, so a placement can always be built. The factor for metres applies to
 * coordinates, never to directions.
 */
#include "IfcPlacement.h"

#include <algorithm>
#include <cmath>

#include <ifcpp/IFC4/include/IfcAxis2Placement2D.h>
#include <ifcpp/IFC4/include/IfcAxis2Placement3D.h>
#include <ifcpp/IFC4/include/IfcCartesianPoint.h>
#include <ifcpp/IFC4/include/IfcDirection.h>
#include <ifcpp/IFC4/include/IfcLengthMeasure.h>
#include <ifcpp/IFC4/include/IfcReal.h>

namespace {

// Missing or null values become 0 and those after the third are ignored: (2000, 500) with factor
// 0.001 gives (2, 0.5, 0).
template <class ValueT>
IfcPointT ToPoint(const std::vector<std::shared_ptr<ValueT>>& values, double factor)
{
    IfcPointT point{};
    for (std::size_t i = 0; i < std::min(point.size(), values.size()); ++i) {
        point[i] = values[i] != nullptr ? values[i]->m_value * factor : 0.0;
    }
    return point;
}

}  // namespace

// The right matrix acts first: a * b applied to a point is a applied to the result of b.
IfcMatrixT operator*(const IfcMatrixT& a, const IfcMatrixT& b)
{
    IfcMatrixT product{};
    for (std::size_t row = 0; row < 4; ++row) {
        for (std::size_t column = 0; column < 4; ++column) {
            for (std::size_t k = 0; k < 4; ++k) {
                product[row][column] += a[row][k] * b[k][column];
            }
        }
    }
    return product;
}

// Adds the origin from column 3, so it suits points and not directions.
IfcPointT Apply(const IfcMatrixT& matrix, const IfcPointT& point)
{
    IfcPointT moved{};
    for (std::size_t row = 0; row < 3; ++row) {
        moved[row] = matrix[row][0] * point[0] + matrix[row][1] * point[1] + matrix[row][2] * point[2] + matrix[row][3];
    }
    return moved;
}

IfcPointT Subtract(const IfcPointT& a, const IfcPointT& b)
{
    return {a[0] - b[0], a[1] - b[1], a[2] - b[2]};
}

IfcPointT Cross(const IfcPointT& a, const IfcPointT& b)
{
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

double Dot(const IfcPointT& a, const IfcPointT& b)
{
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

// A zero vector comes back unchanged, which avoids a division by zero.
IfcPointT Normalise(const IfcPointT& a)
{
    const double length = std::hypot(a[0], a[1], a[2]);
    return length > 0.0 ? IfcPointT{a[0] / length, a[1] / length, a[2] / length} : a;
}

IfcPointT GetPoint(const std::shared_ptr<IfcCartesianPoint>& point, double metres)
{
    return point != nullptr ? ToPoint(point->m_Coordinates, metres) : IfcPointT{};
}

// The fallback is returned as given, so it should already have length 1.
IfcPointT GetDirection(const std::shared_ptr<IfcDirection>& direction, const IfcPointT& otherwise)
{
    return direction != nullptr ? Normalise(ToPoint(direction->m_DirectionRatios, 1.0)) : otherwise;
}

IfcMatrixT GetPlacement(const std::shared_ptr<IfcAxis2Placement>& place, double metres)
{
    IfcPointT origin{};
    IfcPointT x = {1, 0, 0};
    IfcPointT z = {0, 0, 1};
    if (const auto inPlane = std::dynamic_pointer_cast<IfcAxis2Placement2D>(place)) {
        origin = GetPoint(inPlane->m_Location, metres);
        x = GetDirection(inPlane->m_RefDirection, x);
    } else if (const auto inSpace = std::dynamic_pointer_cast<IfcAxis2Placement3D>(place)) {
        origin = GetPoint(inSpace->m_Location, metres);
        x = GetDirection(inSpace->m_RefDirection, x);
        z = GetDirection(inSpace->m_Axis, z);
    }
    // The given x needn't be square to z, so y is taken from both and x is then rebuilt. With z =
    // (0,0,1) and x = (0.6,0,0.8), y becomes (0,1,0) and x becomes (1,0,0).
    const IfcPointT y = Normalise(Cross(z, x));
    x = Cross(y, z);
    return {
        {{x[0], y[0], z[0], origin[0]}, {x[1], y[1], z[1], origin[1]}, {x[2], y[2], z[2], origin[2]}, {0, 0, 0, 1}}};
}
