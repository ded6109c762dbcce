#pragma once

#include "API_Export.h"
#include "GMP_GeometryBase.h"
#include "GMP_Triangle.h"

#include <vector>

namespace GMP {

/// Triangles of a terrain model, up to several million; filled once.
class VELLOR_EXPORT TerrainModelC : public GeometryBaseC {
public:
    TerrainModelC() = default;
    /// x, y, z of each vertex; three vertex numbers for each triangle.
    TerrainModelC(const std::vector<double>& coordinates, const std::vector<unsigned>& corners);

    unsigned GetTriangleCount() const { return static_cast<unsigned>(m_corners.size() / 3); }
    /// False for a triangle with a missing vertex; callers skip it.
    bool GetTriangle(unsigned index, TriangleC& triangle) const;
    /// Number of the triangle under or over a place; -1 outside the triangles and in holes. Looks at `start` first.
    int FindTriangle(double x, double y, int start = -1) const;
    /// All that a line between two places can meet, and some of their neighbours, in ascending order.
    std::vector<unsigned> FindTrianglesAlong(double x1, double y1, double x2, double y2) const;
    /// On that triangle; false without one.
    bool GetHeight(double x, double y, double& height) const;

    TypeT GetGeometryType() const override { return GT_TerrainModel; }
    bool IsEmpty() const override { return m_corners.empty(); }
    void Clear() override;
    TerrainModelC* Clone() const override { return new TerrainModelC(*this); }
    bool Move(const MovementT& movement) override;
    void AddTo(ExtentC& extent) const override;
    void Write(GeometryRecordC& record) const override;
    bool Read(GeometryRecordC& record) override;

private:
    const double* GetVertex(unsigned corner) const { return &m_coordinates[std::size_t{3} * m_corners[corner]]; }
    bool HasVertices(unsigned triangle) const;
    bool Covers(unsigned triangle, double x, double y) const;
    void BuildIndex();

    std::vector<double> m_coordinates;
    std::vector<unsigned> m_corners;

    // Square cells, each with its triangles.
    double m_dLeft = 0.0;
    double m_dBottom = 0.0;
    double m_dCell = 1.0;
    int m_iColumns = 0;
    int m_iRows = 0;
    std::vector<unsigned> m_cellStarts;
    std::vector<unsigned> m_cellTriangles;
};

}  // namespace GMP
