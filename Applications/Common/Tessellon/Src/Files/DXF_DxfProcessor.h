#pragma once

namespace DXF {

class ArcC;
class LineC;
class ParserDataC;
class PointC;
class PolylineC;

/// Receives the entities of a drawing. Everything handed over is valid during the call only.
class DxfProcessorI {
public:
    virtual ~DxfProcessorI() = default;

    /// Asked when an entity starts; false passes over it.
    virtual bool BeginEntity(const ParserDataC&) { return true; }
    virtual void ProcessPoint(const PointC&) {}
    virtual void ProcessLine(const LineC&) {}
    virtual void ProcessArc(const ArcC&) {}
    virtual void ProcessPolyline(const PolylineC&) {}
    /// A 3DFACE or a face of a mesh. A 3DFACE that is not handled comes again as a closed polyline.
    virtual bool Process3DFace(const PointC&, const PointC&, const PointC&, const PointC&) { return false; }
    virtual void ProcessLayer(const char*) {}
};

}  // namespace DXF
