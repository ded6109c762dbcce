#pragma once

#include "DXF_BlockTable.h"
#include "DXF_ParserData.h"

#include <string_view>

namespace DXF {

class DxfProcessorI;

/// Interprets a drawing pair by pair: group code and value, as the caller reads them. Whoever sets a line reader has to
/// read every line through it, because the parser moves it to and fro between a block and the places of its use.
/// Without one, an inserted block is only a point.
class DxfParserC {
public:
    explicit DxfParserC(DxfProcessorI& processor) : m_processor(processor) {}

    /// Once, before the first pair.
    void SetReader(IO::StreamReaderC* reader) { m_blocks.SetReader(reader); }
    void ProcessGroup(int code, const char* sGroupValue);
    const ParserDataC& GetData() const { return m_data; }

    double m_Scale = 1.0;  ///< of coordinates, radii and elevations

private:
    void ProcessRecord(std::string_view value);
    void BeginEntity(std::string_view value);

    void ProcessValue(int code, const char* value);
    bool ReadVertex(int code, const char* value);
    bool ReadPolyline(int code, const char* value);
    bool ReadLwPolyline(int code, const char* value);
    bool ReadInsert(int code, const char* value);
    void ReadBlock(int code, const char* sGroupValue);
    void ReadLayer(int code, const char* value);
    void ReadCommon(int code, const char* value);
    double ReadLength(const char* value) const;
    void ReadCoordinate(int code, const char* value, GMP::Point3DC& point) const;

    void EndEntity();
    void EndPoint();
    void EndLine();
    void EndArc(double start, double end);
    void EndVertex();
    void EndLwVertex();
    void EndSequence();
    void End3DFace();
    void EndInsert();
    void EndLayer();
    void ClearEntity();

    void ResolveColor();
    void ReportPolyline();
    bool BuildPolyline();
    bool AddSegment(VertexC& from, VertexC& to);
    void BuildPolyfaceMesh();

    DxfProcessorI& m_processor;
    ParserDataC m_data;
    BlockTableC m_blocks;
};

}  // namespace DXF
