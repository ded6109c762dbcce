#pragma once

#include "GMP_RefCountPtr.h"
#include "PCC_Reference.h"

#include <vector>

namespace GMP {
class Polyline3DC;
}

namespace PCC {

/// A chain of straight segments. Distances are positive to the right of the nearest one, seen from above.
class Polyline3D : public ReferenceI {
public:
    Polyline3D() = default;
    explicit Polyline3D(std::vector<Point> vertices) : m_vertices(std::move(vertices)) {}

    const std::vector<Point>& GetVertices() const { return m_vertices; }
    /// For the map; never null.
    GMP::RefCountPtrC<GMP::Polyline3DC> ToHostPolyline() const;

    ProjectionData Project(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    void WriteXml(IO::XmlStreamWriterC& writer) override;

private:
    std::vector<Point> m_vertices;
};

}  // namespace PCC
