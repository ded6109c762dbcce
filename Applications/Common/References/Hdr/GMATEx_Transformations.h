#pragma once

#include "GMAT_Transformation4.h"
#include "GMAT_Vector.h"
#include "PCC_Point.h"

#include <vector>

namespace GMATEx {

// To length 1; give the former length. What is not longer than 1e-10 takes a fixed direction that no real axis has.
inline double Normalize(PCC::Point& vector)
{
    return vector.Normalize();
}
inline double Normalize(GMAT::Vector2C& vector)
{
    return vector.Normalise();
}

// Both give the smallest length that they met: vectors near 0 or near one plane were not fit for a basis. Nothing
// happens, and the answer is 0, for another number of vectors.

/// Makes one to three vectors square to each other and 1 long. The first keeps its direction.
double Orthonormalize(std::vector<PCC::Point>& basis);
/// Completes one or two vectors to a basis of three.
double ComputeOrthogonalComplement(std::vector<PCC::Point>& basis);

/// Into the frame with the origin at the eye, z towards the target and x across the up direction.
GMAT::Transformation4C MakeLocalFrame(const PCC::Point& target, const PCC::Point& eye, const PCC::Point& up);
/// Exchanges the second and the third coordinate.
GMAT::Transformation4C SwapYZ();
/// Does the right one first.
GMAT::Transformation4C Multiply(const GMAT::Transformation4C& left, const GMAT::Transformation4C& right);
PCC::Point TransformPoint(const GMAT::Transformation4C& transformation, const PCC::Point& point);

}  // namespace GMATEx
