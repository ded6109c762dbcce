#pragma once

#include "PCC_BoxTree.h"
#include "PCC_Reference.h"

#include <vector>

class IfcElementApiI;

namespace PCC {

struct IfcMeshFace {
    int m_indices[3];    ///< of the element's vertices
    Point m_corners[3];  ///< anticlockwise seen from outside
    Point m_edge0;       ///< from the first corner to the second
    Point m_edge1;       ///< and to the third
    double m_dA00;       ///< products of the edges
    double m_dA01;
    double m_dA11;

    Point GetClosestPoint(const Point& point) const;
    /// Does the way straight up from the point lead through the face?
    bool IsAbove(const Point& point) const;
};

/// The triangulated body of an element of the building model. Distances are negative inside it.
class IfcMesh : public ReferenceI {
public:
    /// Id of the element in the building model.
    int GetIfcObjectId() const { return m_iIfcObjectId; }
    void SetIfcObjectId(int id) { m_iIfcObjectId = id; }

    /// Once; false when the element has no triangles or damaged ones.
    bool Create(IfcElementApiI* ifcElement);

    // The face nearest to a point. False, and nothing changed, for a mesh without faces.
    bool GetNearestFaceIndices(const Point& point, int& i0, int& i1, int& i2) const;
    bool GetNearestFaceVertices(const Point& point, Point& p0, Point& p1, Point& p2) const;

    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    bool CanBeCut() const override { return true; }
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    /// The outlines of the cut, a Profiles. The plane has no end, whatever the size.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

private:
    const IfcMeshFace* FindNearestFace(const Point& point, Point& closest) const;

    std::vector<IfcMeshFace> m_faces;
    BoxTree m_tree;  ///< of the boxes around them
    int m_iIfcObjectId = -1;
};

}  // namespace PCC
