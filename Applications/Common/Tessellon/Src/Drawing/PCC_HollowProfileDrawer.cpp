/*
 * Draws a hollow profile as two outlines, inner and outer: Draw shows the cross section at the
 * distance where a point was projected on the axis, DrawSurface the body between both ends.
 */
#include "PCC_HollowProfileDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_BodyDrawing.h"

namespace PCC {

void HollowProfileDrawer::Draw(const ProjectionData& projection, const Point&)
{
    const double along = projection.DistAlongLine;
    // A distance that IsOnAxis refuses leaves nothing drawn, as there is no section to show there.
    if (IsReady() && IsOnAxis(*m_pReference, along)) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*m_pReference->GetInnerOutlinePolyline(along));
        m_canvas->DrawPolyline(*m_pReference->GetOuterOutlinePolyline(along));
    }
}

void HollowProfileDrawer::DrawSurface()
{
    if (!CanDrawPrimitive() || !VERIFY(m_pReference->IsValid())) {
        return;
    }
    const double length = m_pReference->m_length;
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    DrawBody(*m_canvas, m_pReference->GetOuterOutlinePolyline(length), m_pReference->GetOuterOutlinePolyline(0.0), 1);
    DrawBody(*m_canvas, m_pReference->GetInnerOutlinePolyline(length), m_pReference->GetInnerOutlinePolyline(0.0), 1);
}

}  // namespace PCC
