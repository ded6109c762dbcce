/*
 * Marks a plane's points and draws its normal, for the drawers of several kinds of plane.
 */
#include "PCC_PlaneDrawing.h"

#include "GSV_AppDataManager.h"
#include "PCC_Canvas.h"
#include "PCC_PlanePrimitive.h"

namespace PCC {

bool MarkPoints(Canvas& canvas, const PlanePrimitive& plane, unsigned needed)
{
    for (const NamedPoint& point : plane.GetPoints()) {
        canvas.m_pDM->AddSymbol(point.m_point.ToSensorPoint(), GSV::SYM_NewPoint);
    }
    // An exact match, because callers index the points by number once this is true.
    return plane.GetPoints().size() == needed;
}

void DrawNormal(Canvas& canvas, const PlanePrimitive& plane, const Point& from, double length)
{
    if (const auto& normal = plane.GetNormal()) {
        // An inverted sign turns the arrow round: a length of 5 becomes -5.
        const Point to = from.MoveAlong(*normal, plane.IsSignInverted() ? -length : length);
        canvas.m_Prop = {GSV::LS_Dotted, DESIGN_COLOUR};
        canvas.AddFreeArrow(from.ToSensorPoint(), to.ToSensorPoint());
    }
}

}  // namespace PCC
