/*
 * Shows a plane through three points as the triangle between them, with its normal at the
 * centroid. Points are marked while some are still missing; triangle and arrow wait until there
 * are three.
 */
#include "PCC_PlaneDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_PlaneDrawing.h"

namespace PCC {

void PlaneDrawer::DrawSurface()
{
    if (!CanDrawPrimitive() || !MarkPoints(*m_canvas, *m_pReference, 3)) {
        return;
    }
    const Point& a = m_pReference->GetPoints()[0].m_point;
    const Point& b = m_pReference->GetPoints()[1].m_point;
    const Point& c = m_pReference->GetPoints()[2].m_point;
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    m_canvas->AddFreeLine(a.ToSensorPoint(), b.ToSensorPoint());
    m_canvas->AddFreeLine(a.ToSensorPoint(), c.ToSensorPoint());
    m_canvas->AddFreeLine(b.ToSensorPoint(), c.ToSensorPoint());

    // Edges of 3, 4 and 5 give an arrow of 4.
    const double meanEdge = (a.DistanceTo(b) + a.DistanceTo(c) + b.DistanceTo(c)) / 3.0;
    DrawNormal(*m_canvas, *m_pReference, ComputeCentroid({a, b, c}), meanEdge);
}

}  // namespace PCC
