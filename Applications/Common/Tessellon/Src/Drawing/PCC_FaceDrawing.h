#pragma once

#include "PCC_Point.h"

#include <array>
#include <optional>

namespace PCC {

class Canvas;

// What the drawers of triangles share. All goes into the selected layer.

using FaceT = std::array<Point, 3>;

void DrawFace(Canvas& canvas, const FaceT& face);

/// From the face, anticlockwise seen from its positive side, to the surface that is compared; none when both are the
/// same.
std::optional<Point> GetProjectionOffset(const Canvas& canvas, const FaceT& face, bool isSignInverted);
/// The face moved by the offset, joined to where it was.
void DrawMovedFace(Canvas& canvas, const FaceT& face, const Point& offset);

}  // namespace PCC
