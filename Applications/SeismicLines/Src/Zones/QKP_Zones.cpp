/*
 * Holds the plane geometry of the zones: helpers for rings, and for the shapes their boxes,
 * containment tests and drawing. ZoneSetC searches by GetExtent and asks Contains only about the
 * hits, so a box has to enclose every place that Contains accepts. The sense of a ring decides
 * what lies outside it, which is why OffsetPolygon and FindBufferOutline both ask IsClockwise.
 * DrawZone picks colour and flags by shape and leaves the drawing to the zone.
 */
#include "QKP_Zones.h"

#include "GMP_CircularArc.h"
#include "GMP_Polygon.h"
#include "GSV_AppDataManager.h"
#include "QKP_BufferOutline.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace QKP {
namespace {

GMP::ExtentC FindExtent(std::span<const VertexT> corners)
{
    GMP::ExtentC extent;
    for (const VertexT& corner : corners) {
        extent.Add(corner.m_dX, corner.m_dY, GMP::UNDEFINED);
    }
    return extent;
}

int DrawRing(GSV::AppDataManagerC& map, std::span<const VertexT> corners, const char* colour, int flags)
{
    GSV::CoordPntVecT points;
    // One step beyond the last corner returns to the first and closes the line. There must be at
    // least one corner, because of the division by the size.
    for (std::size_t i = 0; i <= corners.size(); ++i) {
        const VertexT& corner = corners[i % corners.size()];
        points.push_back({corner.m_dY, corner.m_dX, GMP::UNDEFINED});
    }
    return map.AddLine(points, GSV::LS_Solid, colour, flags);
}

/// Above 0 when c lies left of the way from a to b.
double GetSide(VertexT a, VertexT b, VertexT c)
{
    // From (0,0) to (10,0) the place (5,3) gives 30, twice the area of the triangle.
    return (b.m_dX - a.m_dX) * (c.m_dY - a.m_dY) - (b.m_dY - a.m_dY) * (c.m_dX - a.m_dX);
}

double GetDistanceToSide(VertexT place, VertexT from, VertexT to)
{
    const VertexT side{to.m_dX - from.m_dX, to.m_dY - from.m_dY};
    const VertexT way{place.m_dX - from.m_dX, place.m_dY - from.m_dY};
    const double square = side.m_dX * side.m_dX + side.m_dY * side.m_dY;
    // The foot is a share of the side and stays between its ends: for the side (0,0) to (10,0) and
    // the place (13,4), 1.3 becomes 1 and the distance 5. A side without length counts as a point.
    const double foot =
        square > 0.0 ? std::clamp((way.m_dX * side.m_dX + way.m_dY * side.m_dY) / square, 0.0, 1.0) : 0.0;
    return std::hypot(way.m_dX - foot * side.m_dX, way.m_dY - foot * side.m_dY);
}

/// A side of a ring that has been moved: a place on it and its direction of length 1.
struct SideT {
    VertexT m_start;
    VertexT m_direction;
};

double Cross(VertexT a, VertexT b)
{
    return a.m_dX * b.m_dY - a.m_dY * b.m_dX;
}

}  // namespace

bool IsPointInPolygon(VertexT place, const RingT& ring)
{
    return GMP::IsInPolygon(place, ring, &VertexT::m_dX, &VertexT::m_dY);
}

double GetArea(const RingT& ring)
{
    // Seen from the first corner: products of full coordinates would lose the last digits.
    double area = 0.0;
    for (std::size_t i = 2; i < ring.size(); ++i) {
        // Triangles that turn clockwise count negative, so what a hollow ring does not cover
        // cancels out.
        area += GetSide(ring[0], ring[i - 1], ring[i]);
    }
    return area / 2.0;
}

bool IsClockwise(const RingT& ring)
{
    // An area of 0 counts as clockwise; fewer than three corners never do.
    return ring.size() >= 3 && GetArea(ring) <= 0.0;
}

std::optional<RingT> OffsetPolygon(const RingT& ring, double distance)
{
    constexpr double straight = 0.0001;  // radians

    // A positive distance moves the sides outwards and a negative one inwards, whatever the sense
    // of the ring.
    const double toTheLeft = IsClockwise(ring) ? distance : -distance;
    std::vector<SideT> sides;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const VertexT &from = ring[i], &to = ring[(i + 1) % ring.size()];
        const double length = std::hypot(to.m_dX - from.m_dX, to.m_dY - from.m_dY);
        if (length > 0.0) {
            const VertexT direction{(to.m_dX - from.m_dX) / length, (to.m_dY - from.m_dY) / length};
            sides.push_back(
                {{from.m_dX - toTheLeft * direction.m_dY, from.m_dY + toTheLeft * direction.m_dX}, direction});
        }
    }

    RingT moved;
    const SideT* side = sides.empty() ? nullptr : &sides.front();
    for (std::size_t i = 1; i <= sides.size(); ++i) {
        const SideT& next = sides[i % sides.size()];
        const double turn = Cross(side->m_direction, next.m_direction);
        if (std::abs(turn) < straight) {
            // The kept side is not advanced, so the next turn is measured against it again and
            // small bends add up.
            continue;  // the two lines meet nowhere, or anywhere
        }
        const VertexT between{next.m_start.m_dX - side->m_start.m_dX, next.m_start.m_dY - side->m_start.m_dY};
        // A counterclockwise square of 10 from (0,0), moved by -2, has its first sides starting at
        // (0,2) and (8,0); along is 8 and the corner (8,2).
        const double along = Cross(between, next.m_direction) / turn;
        moved.push_back(
            {side->m_start.m_dX + along * side->m_direction.m_dX, side->m_start.m_dY + along * side->m_direction.m_dY});
        side = &next;
    }
    return moved.size() >= 3 ? std::optional(std::move(moved)) : std::nullopt;
}

GMP::ExtentC CircleZoneC::GetExtent() const
{
    GMP::ExtentC extent;
    extent.Add(m_centre.m_dX - m_dRadius, m_centre.m_dY - m_dRadius, GMP::UNDEFINED);
    extent.Add(m_centre.m_dX + m_dRadius, m_centre.m_dY + m_dRadius, GMP::UNDEFINED);
    return extent;
}

bool CircleZoneC::Contains(VertexT place) const
{
    // A place on the circle itself is outside, and a radius of 0 contains nothing.
    return std::hypot(place.m_dX - m_centre.m_dX, place.m_dY - m_centre.m_dY) < m_dRadius;
}

int CircleZoneC::Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const
{
    const GMP::Point3DC start(m_centre.m_dX + m_dRadius, m_centre.m_dY, GMP::UNDEFINED);
    GMP::CircularArcC circle;
    circle.Create(start, start, m_dRadius, true);
    return map.AddSegment(circle, GSV::LS_Solid, colour, StringC(), flags);
}

GMP::ExtentC RectangleZoneC::GetExtent() const
{
    return FindExtent(m_corners);
}

bool RectangleZoneC::Contains(VertexT place) const
{
    int left = 0, right = 0;
    for (std::size_t i = 0; i < m_corners.size(); ++i) {
        const double side = GetSide(m_corners[i], m_corners[(i + 1) % m_corners.size()], place);
        left += side > 0.0 ? 1 : 0;
        right += side < 0.0 ? 1 : 0;
    }
    // Either sense of the corners will do. A place on a side gives 0 there, so neither count
    // reaches 4 and it lies outside.
    return left == 4 || right == 4;
}

int RectangleZoneC::Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const
{
    return DrawRing(map, m_corners, colour, flags);
}

GMP::ExtentC PolygonZoneC::GetExtent() const
{
    return FindExtent(m_ring);
}

int PolygonZoneC::Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const
{
    return DrawRing(map, m_ring, colour, flags);
}

GMP::ExtentC BufferedZoneC::GetExtent() const
{
    GMP::ExtentC extent;
    for (const VertexT& corner : m_ring) {
        // Widening at every corner also covers the round corners of the buffer.
        extent.Add(corner.m_dX - m_dBuffer, corner.m_dY - m_dBuffer, GMP::UNDEFINED);
        extent.Add(corner.m_dX + m_dBuffer, corner.m_dY + m_dBuffer, GMP::UNDEFINED);
    }
    return extent;
}

bool BufferedZoneC::Contains(VertexT place) const
{
    if (PolygonZoneC::Contains(place)) {
        return true;
    }
    // Begins with the side that closes the ring; for an empty ring the wrapped index is never
    // used.
    for (std::size_t i = 0, before = m_ring.size() - 1; i < m_ring.size(); before = i++) {
        if (GetDistanceToSide(place, m_ring[before], m_ring[i]) < m_dBuffer) {
            return true;
        }
    }
    return false;
}

int BufferedZoneC::Draw(GSV::AppDataManagerC& map, const char* colour, int flags) const
{
    return DrawRing(map, FindBufferOutline(m_ring, m_dBuffer), colour, flags);
}

int DrawZone(GSV::AppDataManagerC& map, const ExclusionZoneC& zone, int flags)
{
    const bool isOutline = zone.GetShape() == ExclusionZoneC::ZS_Outline;
    // An outline does not get ADF_Selectable here, so that a tap is meant for the zone and not for
    // the line that accompanies it.
    return isOutline ? zone.Draw(map, "yellow", flags) : zone.Draw(map, ZONE_COLOUR, flags | GSV::ADF_Selectable);
}

}  // namespace QKP
