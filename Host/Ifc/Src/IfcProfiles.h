#pragma once

#include "IfcModel.h"

class IfcProduct;

/// What a body is extruded from, when the whole body is one profile, extruded square to its plane, with nothing cut off
/// and no opening. The units are those of the file.
std::optional<IfcProfileC> FindIfcProfile(const IfcProduct& product, const IfcMatrixT& placement, double metres,
                                          double radians);
