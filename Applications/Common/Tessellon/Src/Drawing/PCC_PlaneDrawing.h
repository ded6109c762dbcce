#pragma once

namespace PCC {

class Canvas;
class PlanePrimitive;
struct Point;

// What the drawers of planes share.

/// Marks the points that the plane has; true when it has as many as it needs.
bool MarkPoints(Canvas& canvas, const PlanePrimitive& plane, unsigned needed);
/// An arrow to the side of positive distances, as the user counts them.
void DrawNormal(Canvas& canvas, const PlanePrimitive& plane, const Point& from, double length);

}  // namespace PCC
