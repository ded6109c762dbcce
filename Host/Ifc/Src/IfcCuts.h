#pragma once

#include <ifcpp/geometry/Carve/IncludeCarveHeaders.h>
#include <memory>
#include <vector>

using IfcMeshT = carve::mesh::MeshSet<3>;

/// What openings leave of a wall, or a roof above it. Nothing when it can't be made right. Each hole is cut in up to
/// three ways, and each may crash the foreign reader: `once` leaves it at the first.
std::shared_ptr<IfcMeshT> CutIfcBody(std::shared_ptr<IfcMeshT> body,
                                     const std::vector<std::shared_ptr<IfcMeshT>>& holes, bool once);
