/*
 * Draws the outlines of a set of profiles one after another; the projected point has no influence,
 * so Draw runs DrawSurface.
 */
#include "PCC_ProfilesDrawer.h"

#include "GSV_AppDataManager.h"

namespace PCC {

void ProfilesDrawer::Draw(const ProjectionData&, const Point&)
{
    DrawSurface();
}

void ProfilesDrawer::DrawSurface()
{
    if (IsReady()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        for (const auto& polyline : m_pReference->BuildPolylines()) {
            m_canvas->DrawPolyline(*polyline);
        }
    }
}

}  // namespace PCC
