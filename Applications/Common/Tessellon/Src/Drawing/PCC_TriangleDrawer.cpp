/*
 * Draws dotted lines from the projected point to its foot on each of the three edges, labelled a,
 * b and c, and from the corners to these feet. If there is an offset, the moved face is drawn too.
 */
#include "PCC_TriangleDrawer.h"

#include "GMP_Line.h"
#include "GSV_AppDataManager.h"
#include "PCC_FaceDrawing.h"

namespace PCC {

void TriangleDrawer::Draw(const ProjectionData& projection, const Point&)
{
    constexpr const char* labels[] = {"a", "b", "c"};

    if (!IsReady()) {
        return;
    }
    const FaceT face{m_pReference->GetVertex(0), m_pReference->GetVertex(1), m_pReference->GetVertex(2)};
    const auto offset = GetProjectionOffset(*m_canvas, face, m_pReference->IsSignInverted());
    if (offset) {
        DrawMovedFace(*m_canvas, face, *offset);
    }
    const Point moved = offset.value_or(Point());
    const Point projected = projection.GetProjectedPoint();
    m_canvas->m_Prop = {GSV::LS_Dotted, DESIGN_COLOUR};
    for (unsigned i = 0; i < 3; ++i) {
        // Feet and corners are moved by the whole offset, while the projected point is used as it
        // comes.
        const auto foot = m_pReference->ProjectOnEdge(projected, i).MoveAlong(moved, 1.0).ToGmpPoint();
        m_canvas->DrawSegment(GMP::LineC(projected.ToGmpPoint(), foot), labels[i]);
        m_canvas->DrawSegment(GMP::LineC(face[i].MoveAlong(moved, 1.0).ToGmpPoint(), foot));
    }
}

}  // namespace PCC
