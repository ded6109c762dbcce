#pragma once

#include "IfcFaces.h"

/// What openings leave of a wall, or a roof above it. Nothing when it can't be made right.
std::shared_ptr<IfcMeshT> CutIfcBody(const IfcMeshT& body, const std::vector<std::shared_ptr<IfcMeshT>>& holes);
