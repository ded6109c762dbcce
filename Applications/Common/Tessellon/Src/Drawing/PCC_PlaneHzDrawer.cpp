/*
 * Shows a plane by arrows from its first point, along x, along y and along the normal.
 */
#include "PCC_PlaneHzDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_PlaneDrawing.h"

namespace PCC {

void PlaneHzDrawer::DrawSurface()
{
    constexpr double axisLength = 10.0;
    constexpr double normalLength = 5.0;

    if (!CanDrawPrimitive() || m_pReference->GetPoints().empty()) {
        return;
    }
    const Point& point = m_pReference->GetPoints().front().m_point;
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    // The axes already carry their length of 10, so the factor 1.0 moves the tip by all of it.
    for (const Point& axis : {Point{axisLength, 0.0, 0.0}, Point{0.0, axisLength, 0.0}}) {
        m_canvas->AddFreeArrow(point.ToSensorPoint(), point.MoveAlong(axis, 1.0).ToSensorPoint());
    }
    DrawNormal(*m_canvas, *m_pReference, point, normalLength);
}

}  // namespace PCC
