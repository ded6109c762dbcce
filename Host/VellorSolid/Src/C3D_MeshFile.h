#pragma once

#include "C3D_Mesh.h"

#include <string>

namespace C3D {

class StageC;

/// Collects triangles; equal corners become one vertex, relative to the first one.
class MeshCollectorC {
public:
    MeshCollectorC();
    ~MeshCollectorC();

    /// Triangles without area are only counted.
    void Add(const Point3DT corners[3]);
    unsigned GetErrors() const { return m_uErrors; }
    std::shared_ptr<MeshC> Finish();

private:
    struct VerticesT;
    unsigned GetVertex(const Point3DT& corner);

    std::shared_ptr<MeshC> m_pMesh;
    std::unique_ptr<VerticesT> m_pVertices;
    unsigned m_uErrors = 0;
};

// False for files that are missing, damaged or of another kind.
bool ReadDxfMesh(const std::string& path, MeshCollectorC& mesh, const StageC& stage);
bool ReadStlMesh(const std::string& path, MeshCollectorC& mesh, const StageC& stage);

/// Beside the target first, so that a failure leaves the old file.
bool WriteDxfMesh(const std::string& path, const MeshC& mesh);

}  // namespace C3D
