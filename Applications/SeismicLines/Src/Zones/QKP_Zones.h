#pragma once

#include "API_String.h"
#include "GMP_Extent.h"

#include <array>
#include <optional>
#include <vector>

namespace GSV {
class AppDataManagerC;
}

namespace QKP {

/// East and north in the job's grid.
struct VertexT {
    double m_dX;
    double m_dY;
};

/// Corners of an area; the first one is not repeated at the end.
using RingT = std::vector<VertexT>;

/// True inside; where two areas share a border, each place of it belongs to one of them.
bool IsPointInPolygon(VertexT place, const RingT& ring);
double GetArea(const RingT& ring);  ///< below 0 for a clockwise ring
bool IsClockwise(const RingT& ring);
/// Every side moved outwards by the distance, inwards when negative. Nothing for a ring without area.
std::optional<RingT> OffsetPolygon(const RingT& ring, double distance);

/// An area of the site that nobody may step into.
class ExclusionZoneC {
public:
    enum ShapeT { ZS_Circle = 3, ZS_Rectangle = 4, ZS_Polygon = 5, ZS_Outline = 6 };
    enum RoleT {
        ZR_Ordinary = 1,
        ZR_Parent = 2,  ///< its inner zones follow it
        ZR_Inner = 3,   ///< a hole in the parent before it
    };

    virtual ~ExclusionZoneC() = default;

    virtual ShapeT GetShape() const = 0;
    virtual GMP::ExtentC GetExtent() const = 0;
    /// The border of circles and rectangles is outside.
    virtual bool Contains(VertexT place) const = 0;
    /// Gives the map item's id.
    virtual int Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const = 0;

    /// Name and description in one, for messages and annotations.
    StringC GetText() const { return m_strDescription.IsEmpty() ? m_strName : m_strName + L"_" + m_strDescription; }

    StringC m_strName;
    StringC m_strDescription;
    RoleT m_eRole = ZR_Ordinary;
};

class CircleZoneC : public ExclusionZoneC {
public:
    CircleZoneC(VertexT centre, double radius) : m_centre(centre), m_dRadius(radius) {}

    ShapeT GetShape() const override { return ZS_Circle; }
    GMP::ExtentC GetExtent() const override;
    bool Contains(VertexT place) const override;
    int Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const override;

private:
    VertexT m_centre;
    double m_dRadius;
};

class RectangleZoneC : public ExclusionZoneC {
public:
    explicit RectangleZoneC(const std::array<VertexT, 4>& corners) : m_corners(corners) {}

    ShapeT GetShape() const override { return ZS_Rectangle; }
    GMP::ExtentC GetExtent() const override;
    bool Contains(VertexT place) const override;
    int Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const override;

private:
    std::array<VertexT, 4> m_corners;
};

class PolygonZoneC : public ExclusionZoneC {
public:
    explicit PolygonZoneC(RingT ring) : m_ring(std::move(ring)) {}

    ShapeT GetShape() const override { return ZS_Polygon; }
    GMP::ExtentC GetExtent() const override;
    bool Contains(VertexT place) const override { return IsPointInPolygon(place, m_ring); }
    int Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const override;

protected:
    RingT m_ring;
};

/// An area with whatever lies nearer to it than its buffer.
class BufferedZoneC : public PolygonZoneC {
public:
    BufferedZoneC(const RingT& ring, double buffer) : PolygonZoneC(ring), m_dBuffer(buffer) {}

    GMP::ExtentC GetExtent() const override;
    bool Contains(VertexT place) const override;
    int Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const override;

private:
    double m_dBuffer;
};

/// The outline that a zone had before its buffer; only to be seen.
class InnerPolygonZoneC : public PolygonZoneC {
public:
    using PolygonZoneC::PolygonZoneC;

    ShapeT GetShape() const override { return ZS_Outline; }
    bool Contains(VertexT) const override { return false; }
};

inline constexpr const char* ZONE_COLOUR = "lawngreen";
inline constexpr const char* ENTERED_ZONE_COLOUR = "red";

/// Gives the map item's id.
int DrawZone(GSV::AppDataManagerC& map, const ExclusionZoneC& zone, int flags = 0);

}  // namespace QKP
