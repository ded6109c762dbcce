#pragma once

#include "C3D_Mesh.h"

#include <vector>

namespace C3D {

class StageC;
struct PlaneFitT;

/// Over the plane the points have one height each, more or less: terrain, one side of a wall.
bool IsHeightField(const std::vector<Point3DT>& points, const PlaneFitT& plane, const StageC& stage);

/// A surface without holes over the plane.
std::vector<TriangleT> TriangulateHeightField(const std::vector<Point3DT>& points, const PlaneFitT& plane,
                                              const StageC& stage);

/// Any other surface: around each point the triangles that Delaunay's rule gives in its tangent plane, as far as their
/// corners agree.
std::vector<TriangleT> TriangulateFreeSurface(const std::vector<Point3DT>& points, const StageC& stage);

void DropWideTriangles(const std::vector<Point3DT>& points, std::vector<TriangleT>& triangles, double gap);

}  // namespace C3D
