#pragma once

#include "C3D_Point3D.h"

#include <vector>

namespace C3D {

class StageC;
struct PlaneFitT;

struct ThinningT {
    double m_dTolerance;  ///< how far the points of a patch may lie from its plane; from the mesh it may be twice that
    double m_dGap;        ///< the largest one that the mesh will bridge; 0 any
    const PlaneFitT* m_pHeights;  ///< over this plane the points have one height each; null for other surfaces
    unsigned m_uNeighbours;       ///< see DropOutliers, which is done on the way
    double m_dDeviations;
};

/// For scans of many millions of points, whose mesh would take more memory than there is. Where they lie in one plane
/// only the outlines of small patches stay, which cover the same area; edges, steps and whatever is curved keep all.
void ThinPoints(std::vector<Point3DT>& points, const ThinningT& settings, const StageC& stage);

}  // namespace C3D
