/*
 * Draws the same closed outline in two ways: Draw puts it into the selected layer, where a redraw
 * can replace it, and DrawSurface adds it as a free item. The outline depends on the reference
 * alone, so the projection isn't used.
 */
#include "PCC_CircleDrawer.h"

#include "GSV_AppDataManager.h"

namespace PCC {

void CircleDrawer::Draw(const ProjectionData&, const Point&)
{
    if (IsReady()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(
            *BuildCirclePolyline(m_pReference->GetCentre(), m_pReference->GetNormal(), m_pReference->GetRadius()));
    }
}

void CircleDrawer::DrawSurface()
{
    if (IsMapReady()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->AddFreePolyline(
            *BuildCirclePolyline(m_pReference->GetCentre(), m_pReference->GetNormal(), m_pReference->GetRadius()));
    }
}

}  // namespace PCC
