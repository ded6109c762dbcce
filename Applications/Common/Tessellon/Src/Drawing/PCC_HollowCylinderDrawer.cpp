/*
 * Draws a hollow cylinder as two concentric circles or tubes, one for the bore and one for the
 * outside. Draw shows both circles at the projected distance along the axis, DrawSurface both
 * tubes over its whole length.
 */
#include "PCC_HollowCylinderDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_BodyDrawing.h"

namespace PCC {

void HollowCylinderDrawer::Draw(const ProjectionData& projection, const Point&)
{
    const double along = projection.DistAlongLine;
    if (!IsReady() || !IsOnAxis(*m_pReference, along)) {
        return;
    }
    const Point centre = m_pReference->GetPointAt(along);
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    // Each redraw takes the inner circle first, so each circle finds its own item in the layer
    // again.
    for (const double radius : {m_pReference->GetInnerRadius(), m_pReference->GetRadius()}) {
        m_canvas->DrawPolyline(*BuildCirclePolyline(centre, m_pReference->m_direction, radius));
    }
}

void HollowCylinderDrawer::DrawSurface()
{
    if (CanDrawPrimitive()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        // DrawTube checks each radius by itself, so a bore of 0.001 or less leaves just the outer
        // tube.
        DrawTube(*m_canvas, *m_pReference, m_pReference->GetRadius());
        DrawTube(*m_canvas, *m_pReference, m_pReference->GetInnerRadius());
    }
}

}  // namespace PCC
