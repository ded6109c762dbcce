/*
 * Builds orthonormal bases and 4x4 transformations from points and vectors.
 * ComputeOrthogonalComplement fills a basis up to three vectors and leaves the cleaning to
 * Orthonormalize, whose return value tells how well the input defined the basis.
 */
#include "GMATEx_Transformations.h"

#include "API_Assert.h"

#include <algorithm>
#include <cmath>

namespace GMATEx {

using PCC::Point;

// Works in place and returns the smallest length met before scaling. A value near 0 means that a
// vector was tiny or depended on earlier ones, so callers compare it with a limit.
double Orthonormalize(std::vector<Point>& basis)
{
    if (basis.empty() || basis.size() > 3) {
        return 0.0;
    }
    double quality = basis[0].Normalize();
    for (size_t i = 1; i < basis.size(); ++i) {
        for (size_t j = 0; j < i; ++j) {
            // Subtracts the share along each earlier vector, which already has length 1.
            basis[i] = basis[i].MoveAlong(basis[j], -PCC::DotProduct(basis[i], basis[j]));
        }
        quality = std::min(quality, basis[i].Normalize());
    }
    return quality;
}

double ComputeOrthogonalComplement(std::vector<Point>& basis)
{
    if (basis.empty() || basis.size() > 2) {
        return 0.0;
    }
    if (basis.size() == 1) {
        const Point v = basis[0];
        // Comparing x with y keeps the new vector from being zero unless v is: (0, 0, 1) gives (0,
        // 1, 0), and the cross product then adds (-1, 0, 0).
        basis.push_back(std::abs(v.x) > std::abs(v.y) ? Point{-v.z, 0.0, v.x} : Point{0.0, v.z, -v.y});
    }
    basis.push_back(PCC::CrossProduct(basis[0], basis[1]));
    return Orthonormalize(basis);
}

// The eye becomes the origin and the target lies on the positive z axis. Up must not be parallel
// to the line of sight, or x has no length.
GMAT::Transformation4C MakeLocalFrame(const Point& target, const Point& eye, const Point& up)
{
    Point z = target.Subtract(eye);
    VERIFY(Normalize(z) > 1e-6);
    Point x = PCC::CrossProduct(up, z);
    VERIFY(Normalize(x) > 1e-6);
    const Point y = PCC::CrossProduct(z, x);

    return {x.x, x.y, x.z, -PCC::DotProduct(x, eye),  //
            y.x, y.y, y.z, -PCC::DotProduct(y, eye),  //
            z.x, z.y, z.z, -PCC::DotProduct(z, eye),  //
            0.0, 0.0, 0.0, 1.0};
}

GMAT::Transformation4C SwapYZ()
{
    return {1, 0, 0, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 0, 0, 1};
}

// With translations in the fourth column, as in MakeLocalFrame, the product applies right first,
// then left.
GMAT::Transformation4C Multiply(const GMAT::Transformation4C& left, const GMAT::Transformation4C& right)
{
    double rows[4][4] = {};
    for (int i = 0; i < 4; ++i) {
        for (int j = 0; j < 4; ++j) {
            for (int k = 0; k < 4; ++k) {
                rows[i][j] += left.GetRow(i)[k] * right.GetRow(k)[j];
            }
        }
    }
    return {rows[0], rows[1], rows[2], rows[3]};
}

Point TransformPoint(const GMAT::Transformation4C& transformation, const Point& point)
{
    Point result = point;
    transformation.Transform(result.x, result.y, result.z);
    return result;
}

}  // namespace GMATEx
