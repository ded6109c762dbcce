#pragma once

#include "C3D_Mesh.h"

namespace C3D {

class StageC;

/// Takes vertices away as long as every one that was there stays within the tolerance of the mesh. Boundaries stay.
void SimplifyMesh(std::vector<Point3DT>& vertices, std::vector<TriangleT>& triangles, double tolerance,
                  const StageC& stage);

}  // namespace C3D
