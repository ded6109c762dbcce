/*
 * Draws a profile's single outline at the projected distance along its axis or, for the whole
 * body, hands the outlines at both ends to DrawBody. A distance that IsOnAxis refuses draws
 * nothing.
 */
#include "PCC_ProfileDefDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_BodyDrawing.h"

namespace PCC {

void ProfileDefDrawer::Draw(const ProjectionData& projection, const Point&)
{
    const double along = projection.DistAlongLine;
    if (IsReady() && IsOnAxis(*m_pReference, along)) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*m_pReference->GetOutlinePolyline(along));
    }
}

void ProfileDefDrawer::DrawSurface()
{
    if (CanDrawPrimitive()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        DrawBody(*m_canvas, m_pReference->GetOutlinePolyline(m_pReference->m_length),
                 m_pReference->GetOutlinePolyline(0.0), 1);
    }
}

}  // namespace PCC
