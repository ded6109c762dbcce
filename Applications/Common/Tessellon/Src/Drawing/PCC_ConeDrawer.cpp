/*
 * Draws a cone as circles across its axis. Draw shows the one circle at the projected distance
 * along the axis, with the radius the cone has there; a distance beyond an end draws nothing.
 * DrawSurface adds the dotted axis, the end circles and the joining lines as free items.
 */
#include "PCC_ConeDrawer.h"

#include "GSV_AppDataManager.h"
#include "PCC_BodyDrawing.h"

namespace PCC {

void ConeDrawer::Draw(const ProjectionData& projection, const Point&)
{
    const double along = projection.DistAlongLine;
    if (IsReady() && IsOnAxis(*m_pReference, along)) {
        m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
        m_canvas->DrawPolyline(*BuildCirclePolyline(m_pReference->GetPointAt(along), m_pReference->m_direction,
                                                    m_pReference->GetRadiusAt(along)));
    }
}

void ConeDrawer::DrawSurface()
{
    constexpr double smallestRadius = 1e-4;

    if (!CanDrawPrimitive() || !m_pReference->IsValid()) {
        return;
    }
    const Point& start = m_pReference->m_origin;
    const Point end = m_pReference->GetEndPoint();
    m_canvas->m_Prop = {GSV::LS_Dotted, DESIGN_COLOUR};
    m_canvas->AddFreeLine(start.ToSensorPoint(), end.ToSensorPoint());

    m_canvas->m_Prop.LineStyle = GSV::LS_Solid;
    const auto circleA = BuildCirclePolyline(start, m_pReference->m_direction, m_pReference->GetRadiusA());
    const auto circleB = BuildCirclePolyline(end, m_pReference->m_direction, m_pReference->GetRadiusB());
    // An end with a radius of at most 0.0001 counts as a tip and gets no circle. Its outline is
    // still built, because JoinOutlines takes corners from both ends.
    if (m_pReference->GetRadiusA() > smallestRadius) {
        m_canvas->AddFreePolyline(*circleA);
    }
    if (m_pReference->GetRadiusB() > smallestRadius) {
        m_canvas->AddFreePolyline(*circleB);
    }
    JoinOutlines(*m_canvas, circleA, circleB, CIRCLE_STEP);
}

}  // namespace PCC
