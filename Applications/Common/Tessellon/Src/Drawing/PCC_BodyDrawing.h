#pragma once

#include "GMP_Polycurve.h"
#include "GMP_RefCountPtr.h"

namespace PCC {

class Canvas;
struct ExtrudableI;

// What the drawers of extruded references share. All lines are free items with the pen.

using OutlineT = GMP::RefCountPtrC<GMP::Polyline3DC>;

/// Lines between two circles join each so many-th corner.
inline constexpr unsigned CIRCLE_STEP = 10;

/// False, and reported, for what was projected beyond an end: there is no outline.
bool IsOnAxis(const ExtrudableI& axis, double along);

void JoinOutlines(Canvas& canvas, const OutlineT& from, const OutlineT& to, unsigned step);
/// Both outlines and the lines between them.
void DrawBody(Canvas& canvas, const OutlineT& from, const OutlineT& to, unsigned step);
/// Nothing for an axis that isn't complete, or a radius of a millimetre.
void DrawTube(Canvas& canvas, const ExtrudableI& axis, double radius);

}  // namespace PCC
