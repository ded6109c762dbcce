/*
 * Draws a triangulated surface. DrawSurface adds the picked triangle and whatever the options ask
 * for of faces, normals and border; Draw then highlights the face that a point was projected on,
 * or lets a TriangleDrawer show the picked triangle. DrawTriangles keeps the item id of its first
 * face, from which GetTriangleIndex counts to turn an item back into a triangle. This needs
 * consecutive ids, so nothing else may be added to the canvas between the faces.
 */
#include "PCC_SurfaceDrawer.h"

#include "C3D_Surface.h"
#include "GSV_AppDataManager.h"
#include "PCC_FaceDrawing.h"
#include "PCC_Polyline3D.h"
#include "PCC_Triangle.h"
#include "PCC_TriangleDrawer.h"

namespace PCC {

namespace {

constexpr const char* FACE_COLOUR = "#909090";
constexpr const char* FACE_COLOUR_BESIDE_PICKED = "#DFDFDF";
constexpr const char* FACE_COLOUR_TO_PICK = "black";

unsigned GetTriangleCount(const Surface& surface)
{
    unsigned count = 0;
    // A result of 0 means success; a failed call counts as a surface without triangles.
    return surface.GetSurfaceEx()->getNumberTriangles(count) == 0 ? count : 0;
}

// On failure the face keeps what it held before.
bool GetFace(const Surface& surface, int triangle, FaceT& face)
{
    C3D::Point3DT corners[3];
    if (surface.GetSurfaceEx()->getTriangle(triangle, corners) != 0) {
        return false;
    }
    std::ranges::transform(corners, face.begin(), [](const auto& corner) {
        return Point{corner.x, corner.y, corner.z};
    });
    return true;
}

int AddFace(GSV::AppDataManagerC& items, const FaceT& face, const char* colour, int flags = 0)
{
    GSV::CoordPntVecT outline;
    // The first corner comes again at the end to close the outline.
    for (const int corner : {0, 1, 2, 0}) {
        outline.push_back(face[static_cast<std::size_t>(corner)].ToSensorPoint());
    }
    return items.AddLine(outline, GSV::LS_Solid, colour, flags);
}

}  // namespace

void SurfaceDrawer::DrawSurface()
{
    // Forgets the faces of the last drawing, so that GetTriangleIndex answers -1 if none are drawn
    // this time.
    m_iFirstTriangleItem = Canvas::NO_ITEM;
    if (!IsMapReady()) {
        return;
    }
    const CanvasOptions& options = m_canvas->m_Options;
    if (options.ShowMeshFaces) {
        DrawTriangles(false);
    }
    if (options.ShowMeshFacesNormals) {
        DrawFaceNormals();
    }
    if (options.ShowMeshContour) {
        DrawContour();
    }
    // Added after the faces, so that its item doesn't interrupt their ids.
    if (const Triangle* picked = m_pReference->GetPickedTriangle()) {
        const FaceT face{picked->GetVertex(0), picked->GetVertex(1), picked->GetVertex(2)};
        m_iPickedTriangleItem = AddFace(*m_canvas->m_pDM, face, DESIGN_COLOUR);
        if (options.ShowMeshFaces) {
            m_canvas->SelectItem(m_iPickedTriangleItem);
        }
    }
}

void SurfaceDrawer::DrawTriangles(bool isPickable)
{
    if (!IsMapReady()) {
        return;
    }
    // Picking comes first; otherwise a picked triangle turns the faces a lighter grey, against
    // which it stands out.
    const char* colour = isPickable                                     ? FACE_COLOUR_TO_PICK
                         : m_pReference->GetPickedTriangle() != nullptr ? FACE_COLOUR_BESIDE_PICKED
                                                                        : FACE_COLOUR;
    const int count = static_cast<int>(GetTriangleCount(*m_pReference));
    for (int i = 0; i < count; ++i) {
        FaceT face;
        // A face that can't be read still gets an item, since leaving it out would shift the ids
        // of all that follow against their indexes.
        VERIFY(GetFace(*m_pReference, i, face));
        const int id = AddFace(*m_canvas->m_pDM, face, colour, isPickable ? GSV::ADF_Selectable : 0);
        if (i == 0) {
            m_iFirstTriangleItem = id;
        }
    }
}

int SurfaceDrawer::GetTriangleIndex(int itemId) const
{
    if (m_iFirstTriangleItem == Canvas::NO_ITEM || !VERIFY(m_pReference != nullptr)) {
        return -1;
    }
    // With a first item of 100 and 12 triangles, item 105 is triangle 5, while 99 and 112 give -1.
    const int index = itemId - m_iFirstTriangleItem;
    return index >= 0 && index < static_cast<int>(GetTriangleCount(*m_pReference)) ? index : -1;
}

void SurfaceDrawer::DrawFaceNormals()
{
    // An inverted sign flips the lines to the other side: a size of 0.5 becomes -0.5.
    const double length = m_canvas->m_Options.NormalsSize * (m_pReference->IsSignInverted() ? -1.0 : 1.0);
    const int count = static_cast<int>(GetTriangleCount(*m_pReference));
    m_canvas->m_Prop = {GSV::LS_Solid, NORMAL_COLOUR};
    for (int i = 0; i < count; ++i) {
        FaceT face;
        // An unreadable face can be skipped here, as no index is counted from these lines.
        if (VERIFY(GetFace(*m_pReference, i, face))) {
            const Point centre = ComputeCentroid({face.begin(), face.end()});
            m_canvas->AddFreeLine(centre.ToSensorPoint(),
                                  centre.MoveAlong(m_pReference->GetNormal(i), length).ToSensorPoint());
        }
    }
}

void SurfaceDrawer::DrawContour()
{
    std::vector<std::vector<GMP::Point3DC>> contours;
    m_pReference->GetContours(contours);
    m_canvas->m_Prop = {GSV::LS_Solid, DESIGN_COLOUR};
    // One polyline for each contour, so that separate borders aren't joined by a line.
    for (const auto& contour : contours) {
        std::vector<Point> points;
        std::ranges::transform(contour, std::back_inserter(points), Point::FromGmpPoint);
        m_canvas->AddFreePolyline(*Polyline3D(std::move(points)).ToHostPolyline());
    }
}

void SurfaceDrawer::Draw(const ProjectionData& projection, const Point& measured)
{
    if (!IsReady()) {
        return;
    }
    const bool showFaces = m_canvas->m_Options.ShowMeshFaces;
    if (Triangle* picked = m_pReference->GetPickedTriangle()) {
        TriangleDrawer drawer;
        drawer.SetCanvas(m_canvas);
        // TriangleDrawer asks the triangle and not the surface which side is positive, so the sign
        // has to be handed over before it draws.
        picked->SetSignInverted(m_pReference->IsSignInverted());
        drawer.SetReference(picked);
        drawer.Draw(projection, measured);
        if (showFaces) {
            // Makes the picked triangle current again after the drawer's own lines. The id is from
            // the last DrawSurface, which has to run after the triangle was picked.
            m_canvas->SelectItem(m_iPickedTriangleItem);
        }
        return;
    }
    FaceT face;
    // The face is the one that the surface itself remembers from projecting, not one named by the
    // projection argument.
    if (!showFaces || !VERIFY(m_canvas->GetLayerSelected() != nullptr) ||
        !GetFace(*m_pReference, m_pReference->GetProjectionTriangle(), face)) {
        return;
    }
    DrawFace(*m_canvas, face);
    // Noted before the moved copy is drawn, so that the face itself ends up selected and not the
    // copy.
    const int hitFace = m_canvas->GetLayerSelected()->CurrentItemId();
    if (const auto offset = GetProjectionOffset(*m_canvas, face, m_pReference->IsSignInverted())) {
        DrawMovedFace(*m_canvas, face, *offset);
    }
    m_canvas->SelectItem(hitFace);
}

}  // namespace PCC
