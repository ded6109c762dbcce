/*
 * Turns what a DXF entity says about its place, shape and colour into world points, arcs and RGB
 * values. ExtrusionC::Transform leads from an entity's own coordinate system to the world; PointC
 * and InsertC call it as their last step, ArcC::Create for each point it computes. So m_Extrusion
 * has to be set before a world point or such an arc is asked for. Colour numbers, an entity's own
 * or its layer's, are looked up in a fixed table.
 */
#include "DXF_DxfEntities.h"

#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMAT_Vector.h"
#include "MAT_Angle.h"

#include <cmath>

namespace DXF {
namespace {

constexpr double CIRCLE = 2.0 * GMAT::PI;

GMAT::Vector3C Cross(const GMAT::Vector3C& a, const GMAT::Vector3C& b)
{
    return {a.GetY() * b.GetZ() - a.GetZ() * b.GetY(), a.GetZ() * b.GetX() - a.GetX() * b.GetZ(),
            a.GetX() * b.GetY() - a.GetY() * b.GetX()};
}

struct ColorT {
    int m_iNumber;
    unsigned m_uRed, m_uGreen, m_uBlue;
};

// GetRGB wants an exact match, so a number without an entry, such as 7, has no colour. No entry is
// black, which keeps 0 free to mean none.
constexpr ColorT colors[] = {
    // from red to yellow
    {1, 255, 0, 0},
    {10, 255, 32, 0},
    {20, 255, 64, 0},
    {30, 255, 96, 0},
    {40, 255, 128, 0},
    {41, 255, 160, 0},
    {51, 255, 192, 0},
    {50, 255, 224, 0},
    {2, 255, 255, 0},
    // to green
    {61, 223, 255, 0},
    {60, 191, 255, 0},
    {71, 159, 255, 0},
    {70, 127, 255, 0},
    {81, 95, 255, 0},
    {80, 63, 255, 0},
    {91, 31, 255, 0},
    {90, 0, 255, 0},
    // to cyan
    {101, 0, 255, 32},
    {100, 0, 255, 64},
    {110, 0, 255, 96},
    {121, 0, 255, 128},
    {120, 0, 255, 160},
    {130, 0, 255, 192},
    {131, 0, 255, 224},
    {4, 0, 255, 255},
    // to blue
    {141, 0, 223, 255},
    {140, 0, 191, 255},
    {151, 0, 159, 255},
    {150, 0, 127, 255},
    {161, 0, 95, 255},
    {160, 0, 63, 255},
    {162, 0, 31, 255},
    {5, 0, 0, 255},
    // to magenta
    {170, 32, 0, 255},
    {180, 64, 0, 255},
    {190, 96, 0, 255},
    {191, 128, 0, 255},
    {200, 160, 0, 255},
    {201, 192, 0, 255},
    {6, 224, 0, 255},
    // greys
    {251, 32, 32, 32},
    {252, 96, 96, 96},
    {253, 128, 128, 128},
    {254, 160, 160, 160},
    {255, 192, 192, 192},
};

}  // namespace

void ExtrusionC::Transform(GMP::Point3DC& point) const
{
    // A direction without length, as faulty files have it, says nothing.
    if (m_X == 0.0 && m_Y == 0.0 && (m_Z == 1.0 || m_Z == 0.0)) {
        return;
    }
    // The format fixes the two other axes by the normal alone, with this limit.
    constexpr double nearlyVertical = 1.0 / 64.0;
    const GMAT::Vector3C normal(m_X, m_Y, m_Z);
    const bool isNearlyVertical = std::abs(m_X) < nearlyVertical && std::abs(m_Y) < nearlyVertical;
    // Near the vertical, Z would be almost parallel to the normal and the product almost zero, so
    // Y takes its place. The normal (0, 0, -1) gives the axes (-1, 0, 0) and (0, 1, 0), and the
    // point (2, 3, 5) becomes (-2, 3, -5).
    GMAT::Vector3C axisX = Cross(isNearlyVertical ? GMAT::Vector3C(0, 1, 0) : GMAT::Vector3C(0, 0, 1), normal);
    axisX.Normalise();
    GMAT::Vector3C axisY = Cross(normal, axisX);
    axisY.Normalise();

    const bool hasHeight = !GMP::IsNAN(point.GetZ());
    // A missing height counts as 0 here, or it would spoil X and Y as well.
    const GMAT::Vector3C world =
        axisX * point.GetX() + axisY * point.GetY() + normal * (hasHeight ? point.GetZ() : 0.0);
    point.SetX(world.GetX());
    point.SetY(world.GetY());
    if (hasHeight) {
        point.SetZ(world.GetZ());
    }
}

void PointC::Clear()
{
    GMP::Point3DC::Clear();
    m_Bulge = 0.0;
    m_Extrusion = ExtrusionC();
    m_WorldPoint.Clear();
}

const GMP::Point3DC& PointC::GetWorldPoint()
{
    // The result is kept: a later change of position or m_Extrusion has no effect until Clear.
    if (m_WorldPoint.IsEmpty()) {
        m_WorldPoint = *this;
        m_Extrusion.Transform(m_WorldPoint);
    }
    return m_WorldPoint;
}

void VertexC::Clear()
{
    PointC::Clear();
    m_Index = {};
}

int VertexC::GetIndex(unsigned number) const
{
    return VERIFY(number <= 4) && number > 0 ? m_Index[number - 1] : 0;
}

GMP::RefCountPtrC<GMP::Point3DC> InsertC::GetInsertionPoint() const
{
    return new GMP::Point3DC(m_X, m_Y, m_Z);
}

void InsertC::Transform(GMP::Point3DC& point) const
{
    // The order counts: base point off, scale, rotate, move, then extrude. With base (1, 0, 0),
    // scale 2, a quarter turn and insertion at (10, 5, 0), the point (3, 0, 0) becomes (4, 0, 0)
    // and then (10, 9, 0).
    const double x = (point.GetX() - m_BasePoint.GetX()) * m_ScaleX;
    const double y = (point.GetY() - m_BasePoint.GetY()) * m_ScaleY;
    const double z = (point.GetZ() - m_BasePoint.GetZ()) * m_ScaleZ;
    const double sine = std::sin(m_Rotation);
    const double cosine = std::cos(m_Rotation);
    point.SetX(m_X + x * cosine - y * sine);
    point.SetY(m_Y + x * sine + y * cosine);
    point.SetZ(m_Z + z);
    m_Extrusion.Transform(point);
}

HRESULT ArcC::Create(const GMP::Point3DC& centre, double radius, double start, double end)
{
    if (!MAT::AdjustAngle(start, 0.0, CIRCLE) || !MAT::AdjustAngle(end, 0.0, CIRCLE)) {
        return E_UNEXPECTED;
    }
    double middle = (start + end) / 2.0;
    // The arc passes through angle 0, where the mean lies opposite: 350 and 10 degrees give 180,
    // and half a turn less gives 0.
    if (end < start) {
        middle -= GMAT::PI;
    }
    if (m_Extrusion.m_Z < 0.0) {
        middle += GMAT::PI;
    }
    const auto pointAt = [&](double angle) {
        GMP::Point3DC point(centre.GetX() + radius * std::cos(angle), centre.GetY() + radius * std::sin(angle),
                            centre.GetZ());
        m_Extrusion.Transform(point);
        return point;
    };
    const GMP::Point3DC first = pointAt(start);
    if (end - start > CIRCLE - 1e-9) {
        // Three points of which two are one make no circle.
        GMP::Point3DC worldCentre = centre;
        m_Extrusion.Transform(worldCentre);
        return GMP::CircularArcC::Create(first, first, worldCentre, false);
    }
    return GMP::CircularArcC::Create(first, pointAt(middle), pointAt(end));
}

HRESULT ArcC::CreateFromBulge(const GMP::Point3DC& start, const GMP::Point3DC& end, double bulge)
{
    double direction = 0.0;
    double chord = 0.0;
    ComputeAngle(start, end, &direction, &chord);
    // The arc's middle lies half a chord along and bulge times half a chord to the right. From (0,
    // 0) to (2, 0) with bulge 1 the angle is -45 degrees, the distance √2 and the middle (1, -1),
    // which makes an anticlockwise half circle.
    const double angle = direction - std::atan(bulge);
    const double distance = std::hypot(chord / 2.0, chord / 2.0 * bulge);
    const GMP::Point3DC middle(start.GetX() + distance * std::cos(angle), start.GetY() + distance * std::sin(angle),
                               GMP::UNDEFINED);
    return GMP::CircularArcC::Create(start, middle, end);
}

void ArcC::ComputeAngle(const GMP::Point3DC& from, const GMP::Point3DC& to, double* angle, double* distance)
{
    const double dx = to.GetX() - from.GetX();
    const double dy = to.GetY() - from.GetY();
    if (angle != nullptr) {
        // atan2 gives -π to π; a negative angle goes up by a full turn, so -π/2 becomes 3π/2.
        const double direction = dx == 0.0 && dy == 0.0 ? GMP::UNDEFINED : std::atan2(dy, dx);
        *angle = direction < 0.0 ? direction + CIRCLE : direction;
    }
    if (distance != nullptr) {
        *distance = std::hypot(dx, dy);
    }
}

void PolylineC::Clear()
{
    GMP::Polyline2DC::Clear();
    m_nFlags = 0;
}

bool LayersC::GetLayerColor(const std::string& name, short& color) const
{
    color = 0;
    for (const LayerT& layer : m_Layers) {
        if (layer.m_szName == name) {
            color = layer.m_nColor;
            return true;
        }
    }
    return false;
}

unsigned LayersC::GetRGB(short color, const std::string& layer) const
{
    int number = std::abs(color);
    // Both numbers take the layer's colour. An unknown layer leaves 0, which has no entry in the
    // table either.
    if (number == 0 || number == 256) {
        short layerColor = 0;
        GetLayerColor(layer, layerColor);
        number = layerColor;  // negative when the layer is off: nothing is seen
    }
    for (const ColorT& entry : colors) {
        if (entry.m_iNumber == number) {
            return entry.m_uRed | entry.m_uGreen << 8 | entry.m_uBlue << 16;
        }
    }
    return 0;
}

}  // namespace DXF
