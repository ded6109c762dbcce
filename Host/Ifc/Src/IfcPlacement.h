#pragma once

#include "IfcModel.h"

class IfcAxis2Placement;
class IfcCartesianPoint;
class IfcDirection;

// Where things of the file lie. Lengths are multiplied by `metres`; with 1 they stay in the unit of the file.

constexpr IfcMatrixT IFC_IDENTITY = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}}};

IfcMatrixT operator*(const IfcMatrixT& a, const IfcMatrixT& b);
IfcPointT Apply(const IfcMatrixT& matrix, const IfcPointT& point);
IfcPointT Subtract(const IfcPointT& a, const IfcPointT& b);
IfcPointT Cross(const IfcPointT& a, const IfcPointT& b);
double Dot(const IfcPointT& a, const IfcPointT& b);
IfcPointT Normalise(const IfcPointT& a);

IfcPointT GetPoint(const std::shared_ptr<IfcCartesianPoint>& point, double metres);
IfcPointT GetDirection(const std::shared_ptr<IfcDirection>& direction, const IfcPointT& otherwise);
/// Of two or three dimensions; without one the identity.
IfcMatrixT GetPlacement(const std::shared_ptr<IfcAxis2Placement>& place, double metres);
