#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Surface.h"

namespace PCC {

/// The face that a point is projected on; faces, normals and border of the mesh as the user wants them, and the picked
/// triangle.
class SurfaceDrawer : public CanvasDrawerT<Surface> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;

    /// All faces; pickable ones answer taps.
    void DrawTriangles(bool isPickable);
    /// The triangle of a face drawn last, -1 for any other item.
    int GetTriangleIndex(int itemId) const;

private:
    void DrawFaceNormals();
    void DrawContour();

    int m_iFirstTriangleItem = Canvas::NO_ITEM;  ///< the others follow it
    int m_iPickedTriangleItem = Canvas::NO_ITEM;
};

}  // namespace PCC
