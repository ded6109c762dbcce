/*
 * Draws a profile's outline; the projected point has no influence, so Draw does the same as
 * DrawSurface.
 */
#include "PCC_ProfileDrawer.h"

#include "GSV_AppDataManager.h"

namespace PCC {

void ProfileDrawer::Draw(const ProjectionData&, const Point&)
{
    DrawSurface();
}

void ProfileDrawer::DrawSurface()
{
    if (IsReady()) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*m_pReference->GetOutline().ToHostPolyline());
    }
}

}  // namespace PCC
