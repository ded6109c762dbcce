/*
 * Highlights the mesh face nearest to the measured point and, if the options ask for it, a line
 * along the face's normal.
 */
#include "PCC_IfcMeshDrawer.h"

#include "PCC_FaceDrawing.h"

namespace PCC {

void IfcMeshDrawer::Draw(const ProjectionData&, const Point& measured)
{
    if (!IsReady() || !VERIFY(m_canvas->GetLayerSelected() != nullptr)) {
        return;
    }
    FaceT face;
    if (!m_pReference->GetNearestFaceVertices(measured, face[0], face[1], face[2])) {
        return;
    }
    DrawFace(*m_canvas, face);
    // Read right after DrawFace, since the normal drawn later may become the current item.
    const int nearestFace = m_canvas->GetLayerSelected()->CurrentItemId();
    if (m_canvas->m_Options.ShowMeshFacesNormals) {
        const Point centre = ComputeCentroid({face.begin(), face.end()});
        // The order of the corners decides the side: (0,0,0), (1,0,0), (0,1,0) gives (0,0,1).
        Point normal = CrossProduct(face[1].Subtract(face[0]), face[2].Subtract(face[0]));
        normal.Normalize();
        const Point tip = centre.MoveAlong(normal, 2.0 * m_canvas->m_Options.NormalsSize);
        m_canvas->m_Prop.Color = NORMAL_COLOUR;
        m_canvas->DrawLineAnew({centre.ToSensorPoint(), tip.ToSensorPoint()});
    }
    m_canvas->SelectItem(nearestFace);
}

}  // namespace PCC
