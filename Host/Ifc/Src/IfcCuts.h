#pragma once

#include "IfcFaces.h"

/// What openings leave of a wall, or a roof above it. Nothing when it can't be made right. A sheet only gets holes.
std::shared_ptr<IfcMeshT> CutIfcBody(const std::shared_ptr<IfcMeshT>& body,
                                     const std::vector<std::shared_ptr<IfcMeshT>>& holes);
