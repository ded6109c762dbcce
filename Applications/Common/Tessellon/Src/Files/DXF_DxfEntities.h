#pragma once

#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Point3D.h"
#include "GMP_Polycurve.h"
#include "GMP_RefCountPtr.h"

#include <array>
#include <string>
#include <vector>

namespace DXF {

/// What all entities have in common.
class AttributesC {
public:
    virtual ~AttributesC() = default;

    void Clear() { *this = AttributesC(); }
    void SetAttributes(const AttributesC& attributes) { *this = attributes; }

    std::string m_szName;  ///< of the block, for BLOCK and INSERT
    std::string m_szLayer;
    std::string m_szLineType;
    short m_nColor = 0;  ///< 0 by block, 256 by layer, negative on a layer that is switched off
    unsigned m_RGB = 0;  ///< 0x00BBGGRR; 0 = no colour
};

/// Normal of an entity's own coordinate system.
class ExtrusionC {
public:
    virtual ~ExtrusionC() = default;

    /// Into world coordinates. A missing height stays missing.
    void Transform(GMP::Point3DC& point) const;

    double m_X = 0.0;
    double m_Y = 0.0;
    double m_Z = 1.0;
};

class PointC : public GMP::Point3DC, public AttributesC {
public:
    explicit PointC(double bulge = 0.0) : m_Bulge(bulge) {}
    PointC(double x, double y, double z, double bulge = 0.0) : GMP::Point3DC(x, y, z), m_Bulge(bulge) {}

    void Clear() override;  ///< all but the attributes
    void SetPosition(const GMP::Point3DC& position) { GMP::Point3DC::operator=(position); }
    /// Computed at the first call.
    const GMP::Point3DC& GetWorldPoint();

    double m_Bulge;  ///< of the way to the next vertex: tangent of a quarter of the arc's angle, positive to the left
    ExtrusionC m_Extrusion;
    GMP::Point3DC m_WorldPoint;
};

/// Vertex of a polyline, or one face of a polyface mesh.
class VertexC : public PointC {
public:
    VertexC() = default;
    explicit VertexC(const PointC& point) : PointC(point) {}

    void Clear() override;
    /// Number of the vertex at a face's corner 1 to 4: from 1, negative before an invisible edge, 0 = none.
    int GetIndex(unsigned number) const;

    std::array<int, 4> m_Index{};  ///< the format has 16 bits, large meshes have more
};

/// Places the content of a block in the drawing.
class InsertC : public AttributesC {
public:
    void Reset() { *this = InsertC(); }
    /// In the coordinate system of the insertion.
    GMP::RefCountPtrC<GMP::Point3DC> GetInsertionPoint() const;
    void Transform(GMP::Point3DC& point) const;

    double m_X = 0.0;
    double m_Y = 0.0;
    double m_Z = 0.0;
    double m_ScaleX = 1.0;
    double m_ScaleY = 1.0;
    double m_ScaleZ = 1.0;
    double m_Rotation = 0.0;
    ExtrusionC m_Extrusion;
    GMP::Point3DC m_BasePoint{0.0, 0.0, 0.0};  ///< of the block; comes to lie on the insertion point
};

class LineC : public GMP::LineC, public AttributesC {
public:
    using GMP::LineC::LineC;
};

class ArcC : public GMP::CircularArcC, public AttributesC {
public:
    /// Anticlockwise around the extrusion, angles in radians; 0 to 2π is a full circle.
    HRESULT Create(const GMP::Point3DC& centre, double radius, double start, double end);
    HRESULT CreateFromBulge(const GMP::Point3DC& start, const GMP::Point3DC& end, double bulge);

    /// Direction in [0, 2π), undefined between equal points, and distance in plan. Null for what isn't needed.
    static void ComputeAngle(const GMP::Point3DC& from, const GMP::Point3DC& to, double* angle, double* distance);

    ExtrusionC m_Extrusion;
};

class PolylineC : public GMP::Polyline2DC, public AttributesC {
public:
    enum FlagT { PF_Closed = 1, PF_3D = 8, PF_PolyfaceMesh = 64 };

    void Clear() override;  ///< all but the attributes
    bool Has(FlagT flag) const { return (m_nFlags & flag) != 0; }

    int m_nFlags = 0;
};

/// Colours of the drawing's layers.
class LayersC {
public:
    struct LayerT {
        std::string m_szName;
        short m_nColor = 0;
    };

    void AddLayer(const std::string& name, short color) { m_Layers.push_back({name, color}); }
    /// False, and colour 0, for an unknown layer.
    bool GetLayerColor(const std::string& name, short& color) const;
    /// 0x00BBGGRR, 0 for none: not every colour number has one.
    unsigned GetRGB(short color, const std::string& layer) const;

    std::vector<LayerT> m_Layers;
    LayerT m_Current;  ///< the entry of the layer table that is being read
};

}  // namespace DXF
