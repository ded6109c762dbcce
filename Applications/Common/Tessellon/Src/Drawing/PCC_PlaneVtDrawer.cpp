/*
 * Shows an upright plane through two points: a dotted line joins them, a solid frame stands on the
 * height of the lower one, and the normal starts at the middle of the frame.
 */
#include "PCC_PlaneVtDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_PlaneDrawing.h"

#include <algorithm>

namespace PCC {

void PlaneVtDrawer::DrawSurface()
{
    if (!CanDrawPrimitive() || !MarkPoints(*m_canvas, *m_pReference, 2)) {
        return;
    }
    const Point& first = m_pReference->GetPoints()[0].m_point;
    const Point& second = m_pReference->GetPoints()[1].m_point;
    m_canvas->m_Prop = {GSV::LS_Dotted, DESIGN_COLOUR};
    m_canvas->AddFreeLine(first.ToSensorPoint(), second.ToSensorPoint());

    // Points (0,0,0) and (3,0,4) give a size of 5 and a bottom of 0, so the frame reaches from 0
    // to 5 in z.
    const double size = first.DistanceTo(second);
    const double bottom = std::min(first.z, second.z);
    const Point corners[] = {{first.x, first.y, bottom},
                             {second.x, second.y, bottom},
                             {second.x, second.y, bottom + size},
                             {first.x, first.y, bottom + size}};
    m_canvas->m_Prop.LineStyle = GSV::LS_Solid;
    for (int i = 0; i < 4; ++i) {
        // The modulo closes the frame: after corner 3 comes corner 0.
        m_canvas->AddFreeLine(corners[i].ToSensorPoint(), corners[(i + 1) % 4].ToSensorPoint());
    }
    DrawNormal(*m_canvas, *m_pReference, {(first.x + second.x) / 2.0, (first.y + second.y) / 2.0, bottom + size / 2.0},
               size);
}

}  // namespace PCC
