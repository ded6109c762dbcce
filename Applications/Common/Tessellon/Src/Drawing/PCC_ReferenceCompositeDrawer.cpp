/*
 * Passes the drawing on to other drawers: for a point to that of the reference named in the
 * projection, for the surface to those of the children in turn.
 */
#include "PCC_ReferenceCompositeDrawer.h"

namespace PCC {

void ReferenceCompositeDrawer::Draw(const ProjectionData& projection, const Point& measured)
{
    if (!IsReady()) {
        return;
    }
    if (const auto drawer = BindDrawer(projection.GetReference(), m_canvas)) {
        drawer->Draw(projection, measured);
    }
}

void ReferenceCompositeDrawer::DrawSurface()
{
    if (!IsReady()) {
        return;
    }
    for (const auto& child : m_pReference->GetChildren()) {
        const auto drawer = BindDrawer(child.get(), m_canvas);
        if (drawer == nullptr) {
            return;
        }
        drawer->DrawSurface();
    }
}

}  // namespace PCC
