#pragma once

#include <array>
#include <string>

namespace VLR {

using CornerT = std::array<double, 3>;  ///< easting, northing, height

/// A building model (IFC) with four walls; their outer faces stand on the lines between the corners, which go round
/// anticlockwise.
std::string MakeBuildingModel(const std::array<CornerT, 4>& corners, double height);
/// A drawing (DXF) with the face of one wall.
std::string MakeWallDrawing(const CornerT& from, const CornerT& to, double height);

}  // namespace VLR
