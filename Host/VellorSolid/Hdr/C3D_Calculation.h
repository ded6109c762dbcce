#pragma once

#include "API_Export.h"
#include "C3D_MeshSettings.h"
#include "C3D_Point3D.h"

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

namespace C3D {

class ProgressStateC;
class SurfaceC;

/// Works on the surfaces handed in and keeps none.
class VELLOR_EXPORT CalculationI {
public:
    enum ResultT {
        CR_Ok = 0,
        CR_OutOfMemory = 23,
        CR_Interrupted = 24,
        CR_Failed = 25,
        CR_PointsTooFarApart = 26,
        CR_NotWritten = 27,  ///< the medium refused the file
    };
    enum FormatT { MF_Dxf = 2, MF_Stl = 3 };

    static std::unique_ptr<CalculationI> Create();
    virtual ~CalculationI() = default;

    // Fill the whole record, the last one all but pointLimit.
    virtual void GetDefaultFilterSettings(FilterSettingsT& settings) = 0;
    virtual void GetDefaultMeshSettings(MeshSettingsT& settings) = 0;
    virtual void GetSecondMeshSettings(MeshSettingsT& settings) = 0;

    /// One mesh from all clouds. After a failure there is no mesh.
    virtual unsigned Mesh(SurfaceC& surface, const MeshSettingsT& settings, const FilterSettingsT& filter,
                          ProgressStateC* progress) = 0;
    /// What the user can do; false when there is nothing to say.
    virtual bool GetResultText(unsigned result, std::wstring& text) = 0;

    /// Replaces the mesh by that of a file. Triangles without area are dropped and counted.
    virtual unsigned ImportMesh(int format, const char* path, SurfaceC& surface, unsigned& errors,
                                ProgressStateC* progress) = 0;
    /// DXF of 3DFACE entities, at most 234 bytes for each and 51,200 more. Replaces the file when it is whole.
    virtual unsigned ExportMesh(int format, const char* path, const SurfaceC& surface) = 0;

    /// After a run or an import: makes all triangles of a piece face one way, up for terrain, outwards for bodies and
    /// tubes, south or west for walls made from points, and prepares the search. After a failure there is no mesh.
    virtual unsigned FinishMesh(SurfaceC& surface, ProgressStateC* progress = nullptr) = 0;
    /// Nearest point of the mesh in space and its triangle; not 0 without a mesh. From any thread.
    virtual int ProjectPoint(SurfaceC& surface, const Point3DT& point, Point3DT& foot, int& triangle) = 0;
    /// Where edges meet the endless plane through the three points, each edge and each vertex once, in any order. Not 0
    /// for points on one line.
    virtual int CutWithPlane(SurfaceC& surface, const Point3DT& a, const Point3DT& b, const Point3DT& c,
                             std::vector<Point3DT>& points) = 0;

    virtual void Reset() = 0;  ///< frees working memory
    virtual std::size_t GetPeakMemory() const = 0;
};

}  // namespace C3D
