/*
 * Draws the cross section that a layer calculates from its own state; the projection and the point
 * passed in aren't used.
 */
#include "PCC_RoadLayerDrawer.h"

#include "GSV_AppDataManager.h"

namespace PCC {

void RoadLayerDrawer::Draw(const ProjectionData&, const Point&)
{
    if (!IsReady() || !VERIFY(!m_pReference->GetLayer().IsNull())) {
        return;
    }
    if (const auto section = m_pReference->CalculateCrossSection(); !section.IsNull()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*section);
    }
}

}  // namespace PCC
