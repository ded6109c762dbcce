#pragma once

#include <array>
#include <filesystem>

namespace VLR {

using CornerT = std::array<double, 3>;  ///< easting, northing, height

/// A building model (IFC) with four walls; their outer faces stand on the lines between the corners, which go round
/// anticlockwise.
void WriteBuildingModel(const std::filesystem::path& file, const std::array<CornerT, 4>& corners, double height);
/// A drawing (DXF) with the face of one wall.
void WriteWallDrawing(const std::filesystem::path& file, const CornerT& from, const CornerT& to, double height);

}  // namespace VLR
