#pragma once

#include "C3D_Point3D.h"

#include <vector>

namespace C3D {

class StageC;

/// Drops points off the plane of their neighbours by more than so many standard deviations of these. Sets with fewer
/// points than neighbours stay whole.
/// `beside` are further ones that only serve as neighbours.
void DropOutliers(std::vector<Point3DT>& points, unsigned neighbours, double deviations, const StageC& stage,
                  std::vector<Point3DT> beside = {});

/// Moves each point onto the plane of its neighbours.
void EvenOutNoise(std::vector<Point3DT>& points, const StageC& stage);

}  // namespace C3D
