/*
 * Draws a cylinder as circles of one radius. Draw puts the circle at the projected distance into
 * the selected layer, provided the distance lies between 0 and the axis length; DrawSurface leaves
 * the checks of axis and radius to DrawTube.
 */
#include "PCC_CylinderDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_BodyDrawing.h"

namespace PCC {

void CylinderDrawer::Draw(const ProjectionData& projection, const Point&)
{
    const double along = projection.DistAlongLine;
    if (IsReady() && IsOnAxis(*m_pReference, along)) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*BuildCirclePolyline(m_pReference->GetPointAt(along), m_pReference->m_direction,
                                                    m_pReference->GetRadius()));
    }
}

void CylinderDrawer::DrawSurface()
{
    if (CanDrawPrimitive()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        DrawTube(*m_canvas, *m_pReference, m_pReference->GetRadius());
    }
}

}  // namespace PCC
