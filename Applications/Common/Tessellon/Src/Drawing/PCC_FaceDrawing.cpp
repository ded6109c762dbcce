/*
 * Draws triangles into the selected layer, alone or with a copy shifted along the normal.
 * GetProjectionOffset turns the signed distance from the options into a vector, which
 * DrawMovedFace adds to each corner.
 */
#include "PCC_FaceDrawing.h"

#include "GMP_Line.h"
#include "GSV_AppDataManager.h"
#include "PCC_Canvas.h"
#include "PCC_Polyline3D.h"

#include <cmath>

namespace PCC {

void DrawFace(Canvas& canvas, const FaceT& face)
{
    canvas.m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    canvas.DrawPolyline(*Polyline3D({face[0], face[1], face[2], face[0]}).ToHostPolyline());
}

std::optional<Point> GetProjectionOffset(const Canvas& canvas, const FaceT& face, bool isSignInverted)
{
    constexpr double smallest = 1e-4;

    const double offset = canvas.m_Options.ProjectionOffset;
    Point normal = CrossProduct(face[1].Subtract(face[0]), face[2].Subtract(face[0]));
    if (std::abs(offset) <= smallest || !(normal.Normalize() > 0.0)) {
        return std::nullopt;
    }
    // For the corners (0,0,0), (1,0,0), (0,1,0) the normal is (0,0,1); an offset of 0.05 gives
    // (0,0,0.05), or (0,0,-0.05) when inverted.
    return Point().MoveAlong(normal, isSignInverted ? -offset : offset);
}

void DrawMovedFace(Canvas& canvas, const FaceT& face, const Point& offset)
{
    FaceT moved = face;
    for (Point& corner : moved) {
        corner = corner.MoveAlong(offset, 1.0);
    }
    DrawFace(canvas, moved);
    // DrawFace sets the whole pen, so the style of the three joining lines has to come after it.
    canvas.m_Prop.LineStyle = GSV::LS_DashDotted;
    for (std::size_t i = 0; i < face.size(); ++i) {
        canvas.DrawSegment(GMP::LineC(moved[i].ToGmpPoint(), face[i].ToGmpPoint()));
    }
}

}  // namespace PCC
