#pragma once

#include "CVT_Transformation.h"

/// Between the grid of the projection and the grid of the job; all throw ErrorC for kinds that cannot be applied.
namespace CVT {

/// Null = no transformation.
void ToLocalGrid(const TransformationC* transformation, double& northing, double& easting);
void FromLocalGrid(const TransformationC* transformation, double& northing, double& easting);

/// Local height minus height, at a place of the job's grid.
double LocalHeightShift(const TransformationC* transformation, double northing, double easting);

double LocalScale(const TransformationC* transformation);
double LocalAngle(const TransformationC* transformation);

}  // namespace CVT
