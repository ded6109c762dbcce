#pragma once

#include "PCC_Point.h"
#include "PCC_ProjectionData.h"

#include <array>
#include <optional>

namespace PCC {

class Canvas;

// What the drawers of triangles share. All goes into the selected layer.

using FaceT = std::array<Point, 3>;

void DrawFace(Canvas& canvas, const FaceT& face);

/// From the design to the surface that is compared, on the side of the measured point; none when both are the same.
std::optional<Point> GetProjectionOffset(const Canvas& canvas, const ProjectionData& projection, const Point& measured);
/// The face moved by the offset, joined to where it was.
void DrawMovedFace(Canvas& canvas, const FaceT& face, const Point& offset);

}  // namespace PCC
