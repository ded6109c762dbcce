#pragma once

#include "IfcFaces.h"

class IfcConnectedFaceSet;

/// From the faces that the file lists, each with its holes. Nothing when they don't close.
std::shared_ptr<IfcMeshT> MakeIfcBrep(const IfcConnectedFaceSet& shell, double metres);
