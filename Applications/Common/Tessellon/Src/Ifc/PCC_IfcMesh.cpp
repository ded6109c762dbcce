/*
 * Turns the indexed triangles of an element into faces with ready-made edges and products, and
 * answers distance, nearest-face and section queries on them. Create fills m_faces and a box tree
 * whose box numbers are positions in m_faces, so it has to come before the queries. Project takes
 * the distance from the nearest face and the sign from the number of faces above the point, while
 * CreateSection goes through the faces without the tree.
 */
#include "PCC_IfcMesh.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "IfcObject.h"
#include "PCC_PlaneCut.h"
#include "PCC_Profiles.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace PCC {

namespace {

// Compare and GetProjection share this list, so that scalars are read back as the fields they were
// written from.
constexpr std::initializer_list<int> FIELDS = {ProjectionData::S_Distance, ProjectionData::S_ProjectionX,
                                               ProjectionData::S_ProjectionY, ProjectionData::S_ProjectionZ};

}  // namespace

bool IfcMesh::Create(IfcElementApiI* ifcElement)
{
    if (!VERIFY(ifcElement != nullptr)) {
        return false;
    }
    const std::vector<IfcPointT>& vertices = ifcElement->GetVertices();
    const std::vector<unsigned>& faces = ifcElement->GetFaces();
    // vertexAt doesn't check its index, so one bad index refuses the whole element before anything
    // is stored. An element without faces passes here and gives false at the end.
    if (!VERIFY(faces.size() % 3 == 0) ||
        std::ranges::any_of(faces, [&](unsigned index) { return index >= vertices.size(); })) {
        return false;
    }
    const auto vertexAt = [&vertices](unsigned index) {
        const IfcPointT& vertex = vertices[index];
        return Point{vertex[0], vertex[1], vertex[2]};
    };
    // Faces are appended while the tree is made anew: a second call would leave the box numbers
    // out of step with m_faces.
    m_faces.reserve(faces.size() / 3);
    std::vector<BoxTree::BoxT> boxes(faces.size() / 3);
    for (std::size_t i = 0; i < faces.size(); i += 3) {
        // The element's faces run clockwise seen from outside, these anticlockwise.
        IfcMeshFace face{};
        for (std::size_t corner = 0; corner < 3; ++corner) {
            // Taking the three backwards turns the face round: 4, 7, 9 is stored as 9, 7, 4.
            face.m_indices[corner] = static_cast<int>(faces[i + 2 - corner]);
            face.m_corners[corner] = vertexAt(faces[i + 2 - corner]);
            boxes[i / 3].Add(face.m_corners[corner]);
        }
        face.m_edge0 = face.m_corners[1].Subtract(face.m_corners[0]);
        face.m_edge1 = face.m_corners[2].Subtract(face.m_corners[0]);
        face.m_dA00 = DotProduct(face.m_edge0, face.m_edge0);
        face.m_dA01 = DotProduct(face.m_edge0, face.m_edge1);
        face.m_dA11 = DotProduct(face.m_edge1, face.m_edge1);
        m_faces.push_back(face);
    }
    m_tree = BoxTree(boxes);
    return !m_faces.empty();
}

// Sorts the point into one of seven regions: three corners, three edges and the inside. The
// products seen from the second and third corner are the first two less the stored edge products,
// so only two have to be worked out for a point.
Point IfcMeshFace::GetClosestPoint(const Point& point) const
{
    const Point& corner = m_corners[0];
    const Point toPoint = point.Subtract(corner);
    // The point's way along both edges, seen from each corner.
    const double along0 = DotProduct(m_edge0, toPoint);
    const double along1 = DotProduct(m_edge1, toPoint);
    if (along0 <= 0.0 && along1 <= 0.0) {
        return corner;
    }
    const double fromSecond0 = along0 - m_dA00;
    const double fromSecond1 = along1 - m_dA01;
    if (fromSecond0 >= 0.0 && fromSecond1 <= fromSecond0) {
        return m_corners[1];
    }
    const double besideEdge0 = along0 * fromSecond1 - fromSecond0 * along1;
    // With corners (0, 0, 0), (4, 0, 0), (0, 4, 0) and the point (1, -1, 0), along0 is 4 and
    // besideEdge0 is -64. The closest point is then 4 / 16 along the edge, at (1, 0, 0).
    if (besideEdge0 <= 0.0 && along0 >= 0.0 && fromSecond0 <= 0.0) {
        return corner.MoveAlong(m_edge0, along0 / m_dA00);
    }
    const double fromThird0 = along0 - m_dA01;
    const double fromThird1 = along1 - m_dA11;
    if (fromThird1 >= 0.0 && fromThird0 <= fromThird1) {
        return m_corners[2];
    }
    const double besideEdge1 = fromThird0 * along1 - along0 * fromThird1;
    if (besideEdge1 <= 0.0 && along1 >= 0.0 && fromThird1 <= 0.0) {
        return corner.MoveAlong(m_edge1, along1 / m_dA11);
    }
    const double besideEdge2 = fromSecond0 * fromThird1 - fromThird0 * fromSecond1;
    const double towardsThird = fromSecond1 - fromSecond0;
    const double towardsSecond = fromThird0 - fromThird1;
    if (besideEdge2 <= 0.0 && towardsThird >= 0.0 && towardsSecond >= 0.0) {
        const Point edge2 = m_corners[2].Subtract(m_corners[1]);
        return m_corners[1].MoveAlong(edge2, towardsThird / (towardsThird + towardsSecond));
    }
    // Each product weighs the corner opposite its edge. With the same corners and the point (1, 1,
    // 5) they are 64, 64 and 128, so a quarter of each edge leads to (1, 1, 0).
    const double sum = besideEdge0 + besideEdge1 + besideEdge2;
    return corner.MoveAlong(m_edge0, besideEdge1 / sum).MoveAlong(m_edge1, besideEdge0 / sum);
}

bool IfcMeshFace::IsAbove(const Point& point) const
{
    // In plan, each point lies in exactly one of two faces beside an edge: what meets the edge itself counts once.
    bool isInside = false;
    for (int i = 0; i < 3; ++i) {
        const Point* low = &m_corners[i];
        const Point* high = &m_corners[(i + 1) % 3];
        // A corner with the point's own y counts as not above it, for both edges that meet there.
        // An edge level in y is skipped, so the division below can't be by zero.
        if ((low->y > point.y) == (high->y > point.y)) {
            continue;
        }
        // Faces on both sides of an edge run along it in opposite directions. Starting from the
        // low end gives both the same x, rounding included, so a point can't slip between them.
        if (low->y > high->y) {
            std::swap(low, high);
        }
        const double x = low->x + (high->x - low->x) * ((point.y - low->y) / (high->y - low->y));
        isInside = isInside != (x > point.x);
    }
    const Point normal = CrossProduct(m_edge0, m_edge1);
    if (!isInside || normal.z == 0.0) {
        return false;
    }
    // The height of the plane over the point: normal (0, 0, 16), a corner at z 5 and a point at z
    // 2 give 48 / 16 = 3. Dividing by normal.z makes it the same whichever way the face looks. A
    // point in the face itself counts as below it.
    return DotProduct(normal, m_corners[0].Subtract(point)) / normal.z >= 0.0;
}

const IfcMeshFace* IfcMesh::FindNearestFace(const Point& point, Point& closest) const
{
    const IfcMeshFace* nearest = nullptr;
    double smallest = std::numeric_limits<double>::max();
    const auto look = [&](unsigned number) {
        const IfcMeshFace* const face = &m_faces[number];
        const Point candidate = face->GetClosestPoint(point);
        const Point way = candidate.Subtract(point);
        const double squared = DotProduct(way, way);
        // Of equal ones the first in the element.
        if (squared < smallest || (squared == smallest && face < nearest)) {
            smallest = squared;
            nearest = face;
            closest = candidate;
        }
    };
    m_tree.VisitNearby(point, look);  // leaves little for the others
    // The bound shrinks while faces are looked at. "<=" keeps a box that may hold an equally near
    // face from earlier in the element. Looking at a face twice changes nothing.
    m_tree.Visit([&](const BoxTree::BoxT& box) { return box.GetSquare(point) <= smallest; }, look);
    return nearest;
}

bool IfcMesh::GetNearestFaceIndices(const Point& point, int& i0, int& i1, int& i2) const
{
    Point closest;
    const IfcMeshFace* const face = FindNearestFace(point, closest);
    if (face == nullptr) {
        return false;
    }
    i0 = face->m_indices[0];
    i1 = face->m_indices[1];
    i2 = face->m_indices[2];
    return true;
}

bool IfcMesh::GetNearestFaceVertices(const Point& point, Point& p0, Point& p1, Point& p2) const
{
    Point closest;
    const IfcMeshFace* const face = FindNearestFace(point, closest);
    if (face == nullptr) {
        return false;
    }
    p0 = face->m_corners[0];
    p1 = face->m_corners[1];
    p2 = face->m_corners[2];
    return true;
}

ProjectionData IfcMesh::Project(const Point& point)
{
    ProjectionData projection;
    Point closest;
    if (FindNearestFace(point, closest) != nullptr) {
        unsigned above = 0;
        m_tree.Visit([&](const BoxTree::BoxT& box) { return box.IsAbove(point); },
                     [&](unsigned number) { above += m_faces[number].IsAbove(point) ? 1 : 0; });
        const double distance = point.DistanceTo(closest);
        // The way up from inside a closed body leaves it once more than it enters. One face above
        // is odd and makes the distance negative; two, as from underneath the body, leave it
        // positive.
        projection.Distance = above % 2 == 1 ? -distance : distance;
        projection.SetProjectedPoint(closest);
    }
    return projection;
}

void IfcMesh::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    AppendScalars(cloud, projection, FIELDS);
}

ProjectionData IfcMesh::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

void IfcMesh::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("IfcMesh").WriteAttribute("triangles", static_cast<int>(m_faces.size())).EndElement();
}

std::shared_ptr<ReferenceI> IfcMesh::CreateSection(const Point& point, const Point& normal, double)
{
    PlaneCut cut(point, normal);
    bool isTouched = false;
    for (const IfcMeshFace& face : m_faces) {
        // AddTriangle stands first so that it runs for each face. The other way round, "||" would
        // skip it after the first hit and the outlines would lack the rest.
        isTouched = cut.AddTriangle({face.m_corners[0], face.m_corners[1], face.m_corners[2]}) || isTouched;
    }
    if (!isTouched) {
        return nullptr;
    }
    auto outlines = std::make_shared<Profiles>();
    outlines->SetNormal(normal);
    for (const PlaneCut::LineT& line : cut.GetLines()) {
        outlines->AddProfile(line);
    }
    return outlines;
}

}  // namespace PCC
