#pragma once

#include "PCC_DxfFileProcessor.h"

#include <memory>
#include <string>

namespace IO {
class StreamWriterC;
}

namespace PCC {

/// Writes all faces of a drawing as triangles, in metres, into a drawing that holds nothing else: what the mesh engine
/// can read.
class DxfModifier : public DxfFileProcessor {
public:
    DxfModifier();
    ~DxfModifier() override;

    void SetOutputFile(const StringC& path);
    /// An ImportResultT; trouble with one of the files is an IO::IOException. Half of the progress is left for the
    /// meshing.
    int WriteTempDxfFaces(ProgressI* progress);

    unsigned m_FaceCount = 0;  ///< triangles written

protected:
    void AddFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3, const DXF::PointC* c4) override;

private:
    void WriteFace(const DXF::PointC& a, const DXF::PointC& b, const DXF::PointC& c);
    void AppendCorner(int number, const DXF::PointC& corner);

    std::unique_ptr<IO::StreamWriterC> m_Writer;
    std::string m_Line;  ///< used again for each face
};

}  // namespace PCC
