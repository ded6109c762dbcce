#pragma once

#include "C3D_Mesh.h"

#include <cstdint>
#include <vector>

namespace C3D {

class StageC;

/// Place in a plane, in whole units. Within ±2^27 every decision is exact.
struct PlaceT {
    std::int32_t x, y;
};

/// Delaunay triangles over all places, anticlockwise; of equal places only the first one is used. None for places on
/// one line.
std::vector<TriangleT> TriangulateDelaunay(const std::vector<PlaceT>& places, const StageC& stage);

}  // namespace C3D
