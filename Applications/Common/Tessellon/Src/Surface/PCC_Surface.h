#pragma once

#include "C3D_Point3D.h"
#include "PCC_MeshingParameters.h"
#include "PCC_PlaneCut.h"
#include "PCC_Reference.h"
#include "PCC_VellorSolid.h"

#include <memory>
#include <optional>
#include <vector>

namespace C3D {
class ProgressStateC;
class SurfaceC;
}  // namespace C3D

namespace PCC {

class MeshCutter;
class Triangle;

struct MeshInfo {
    unsigned VerticesCount = 0;   ///< before meshing the number of points
    unsigned TrianglesCount = 0;  ///< 0 while there is no mesh
};

/// A design that is a triangle mesh, made from points or read from a file. Deviations are positive on the side to which
/// the triangles face. While a triangle is picked, that one answers in place of the mesh.
class Surface : public ReferenceI {
public:
    enum FileKindT { FK_Stl = 1, FK_Msh = 2, FK_Dxf = 3 };

    Surface();
    ~Surface() override;

    // Points. They wait in the surface until there are enough for a cloud.
    void AddPoint(double x, double y, double z);
    void AddImportedPoints();  ///< after the last AddPoint
    bool AddPointsFromScan(const StringC& path, ProgressCounter* progress = nullptr);
    /// Those that wait are not counted.
    unsigned GetPointCount() const;

    /// Takes in the points that wait.
    const MeshInfo& GetMeshInfo();
    /// Lets the surface be meshed once more.
    void ResetMeshInfo();
    /// Drops clouds, mesh and picked triangle.
    void ResetSurfaceEx();
    void Clear();

    const MeshingParameters& GetMeshingParameters() const { return m_parameters; }
    void SetMeshingParameters(const MeshingParameters& parameters) { m_parameters = parameters; }
    /// Lowers the method when the surface has too many points for it.
    void SelectMeshStrategy(bool showMessage, MeshingParameters& parameters) const;
    /// True when there are triangles. A surface is meshed once; ResetMeshInfo or Clear come before the next run.
    bool CreateMesh(C3D::ProgressStateC* progress);
    bool CreateMeshFromFile(C3D::ProgressStateC* progress, const StringC& path, int fileKind);
    C3dResult GetMeshResult() const { return m_result; }
    /// After the mesh of a terrain: what lies above is positive. The walls of a deep pit would make it a vessel, and
    /// that has its positive side outside.
    void FaceUp();
    Point GetNormal(int triangle) const;  ///< to the positive side, unit length
    /// Whether an open mesh was taken for a vessel: that a pit is one, nobody would guess.
    bool IsPositiveOutside() const;

    ProjectionData Project(const Point& point) override;
    std::vector<ProjectionData> ProjectAll(const std::vector<Point>& points) override;
    std::vector<ProjectionData> ProjectScan(const std::vector<Point>& points) override;
    Point FindNormal(const Point& point) override;
    void Compare(PointCloudI* cloud, const ProjectionData& projection) override;
    ProjectionData GetProjection(const PointCloudI& cloud, unsigned pointIndex) override;
    std::vector<Point> GetPlaces() const override;
    bool CanBeCut() const override { return true; }
    void WriteXml(IO::XmlStreamWriterC& writer) override;
    /// The outlines in the plane through the point, a Profiles. The plane has no end, whatever the size.
    std::shared_ptr<ReferenceI> CreateSection(const Point& point, const Point& normal, double size) override;

    /// Where a plane meets the mesh: lines as the triangles touch, closed ones with their first point again at the end.
    PlaneCut CutWithPlane(const Point& point, const Point& normal);
    /// What is cut from now on has no triangles that span gaps far beyond the spacing of the points. Until the next
    /// mesh.
    void OpenGaps();
    /// Appends the corners of all triangles.
    bool CollectTriangles(std::vector<std::vector<GMP::Point3DC>>& triangles) const;
    /// The border lines of the mesh.
    bool GetContours(std::vector<std::vector<GMP::Point3DC>>& contours) const;

    /// Lets one triangle of the mesh stand in for it; -1 brings the mesh back.
    bool CreateTriangle(int index);
    Triangle* GetPickedTriangle() const { return m_pPicked.get(); }
    int GetPickedIndex() const { return m_pPicked != nullptr ? m_iPicked : -1; }
    /// The triangle that held the last projected point, -1 for none.
    int GetProjectionTriangle() const { return m_iProjectionTriangle; }

    std::shared_ptr<C3D::SurfaceC> GetSurfaceEx() const { return m_pSurface; }

private:
    ProjectionData ProjectOnMesh(const Point& point, int& triangle) const;
    template <class UseT>
    void ProjectEach(const std::vector<Point>& points, UseT use);
    struct BeyondT {
        Point m_normal;    ///< of the plane in which the mesh would go on
        double m_dBefore;  ///< that plane
        double m_dBeside;  ///< the border
    };
    std::optional<BeyondT> FindBeyond(const Point& point, const ProjectionData& nearest, int triangle) const;
    static ProjectionData ProjectOnPlane(const Point& point, const BeyondT& beyond);
    ProjectionData IgnoreBorder(const Point& point, const ProjectionData& nearest, int triangle) const;
    static bool IsClose(const ProjectionData& nearest);
    ProjectionData IncludeRim(const Point& point, const ProjectionData& nearest, int triangle) const;
    void ForgetMesh();
    bool AddPointsToSurface();
    void TakeMesh(C3D::CalculationI& c3D);

    MeshingParameters m_parameters;
    SurfaceBusiness m_business;
    std::shared_ptr<C3D::SurfaceC> m_pSurface;
    MeshInfo m_meshInfo;
    std::vector<C3D::Point3DT> m_pending;
    C3dResult m_result;
    bool m_bTurned = false;  ///< positive is where the triangles don't face
    int m_iProjectionTriangle = -1;
    std::unique_ptr<Triangle> m_pPicked;
    int m_iPicked = -1;
    std::unique_ptr<const MeshCutter> m_pCutter;  ///< made when the mesh is first cut
};

}  // namespace PCC
