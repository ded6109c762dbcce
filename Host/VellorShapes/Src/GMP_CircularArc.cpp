/*
 * Describes a circular arc by centre, radius, start angle, sweep and sense of turning. The Create
 * variants take two ends with a radius or a centre, or three points on the arc; they check the
 * input first, so a refused call leaves the arc as it was, and then hand over to Set, which
 * derives the angles. Places, feet, chords and areas are computed from these values. Move and Read
 * go through Set as well, so start angle and sweep are neither transformed nor stored themselves.
 */
#include "GMP_CircularArc.h"

#include "GMP_Extent.h"
#include "GMP_FullCircle.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

#include <algorithm>

namespace GMP {
namespace {

constexpr double CIRCLE = 2.0 * GMAT::PI;

}  // namespace

HRESULT CircularArcC::Set(const Point3DC& from, const Point3DC& to, const Point3DC& centre, double radius,
                          bool clockwise)
{
    m_from = from;
    m_to = to;
    m_centre = Point3DC(centre.GetX(), centre.GetY(), UNDEFINED);
    m_dRadius = radius;
    m_bClockwise = clockwise;
    m_dStartAngle = std::atan2(from.GetY() - centre.GetY(), from.GetX() - centre.GetX());
    const double end = std::atan2(to.GetY() - centre.GetY(), to.GetX() - centre.GetX());
    // Measured in the direction of travel. From 90° to 0° the sweep is 90° clockwise, but 270°
    // anticlockwise.
    m_dSweep = ToFullCircle(clockwise ? m_dStartAngle - end : end - m_dStartAngle);
    // Equal ends give a sweep of 0, which here means once round. Only x and y count, and they must
    // match exactly.
    if (from.GetX() == to.GetX() && from.GetY() == to.GetY()) {
        m_dSweep = CIRCLE;
    }
    return S_OK;
}

HRESULT CircularArcC::Create(const Point3DC& from, const Point3DC& to, double radius, bool clockwise)
{
    constexpr double tolerance = 1e-6;

    radius = std::abs(radius);
    const double chord = PlanDistance(from, to);
    // The negated comparison also refuses an undefined radius. The two ends must fit on the
    // circle: a chord of 10 needs a radius of at least 5, less the tolerance.
    if (!(radius > 0.0) || IsNAN(chord) || radius < chord / 2.0 - tolerance) {
        return E_UNEXPECTED;
    }
    m_iDefinition = AD_Radius;
    m_definitionPoint.Clear();
    if (chord == 0.0) {
        // A circle that is copied, point by point, must not jump.
        const bool isThisCircle = m_dSweep == CIRCLE && m_from == from && std::abs(m_dRadius - radius) <= tolerance;
        // One point and a radius do not fix a circle, so a new one gets its centre due west of the
        // point, which makes the start angle 0.
        const Point3DC centre = isThisCircle ? m_centre : Point3DC(from.GetX() - radius, from.GetY(), UNDEFINED);
        return Set(from, to, centre, radius, clockwise);
    }
    // The chord of a half circle may be a hair longer than the diameter.
    radius = std::max(radius, chord / 2.0);
    // Signed distance of the centre from the middle of the chord; the sign puts it on the side
    // that gives the arc of at most half a circle. From (0,0) to (6,0) with radius 5 it is 4 when
    // clockwise, so the centre is (3,-4); anticlockwise it is (3,4).
    const double height = std::sqrt(std::max(radius * radius - chord * chord / 4.0, 0.0)) * (clockwise ? 1.0 : -1.0);
    const double x = (to.GetX() - from.GetX()) / chord;
    const double y = (to.GetY() - from.GetY()) / chord;
    const Point3DC centre((from.GetX() + to.GetX()) / 2.0 + height * y, (from.GetY() + to.GetY()) / 2.0 - height * x,
                          UNDEFINED);
    return Set(from, to, centre, radius, clockwise);
}

HRESULT CircularArcC::Create(const Point3DC& from, const Point3DC& to, const Point3DC& centre, bool clockwise,
                             double tolerance)
{
    const double radius = PlanDistance(from, centre);
    // The start fixes the radius and the end may miss it by the tolerance. Undefined coordinates
    // fail both negated comparisons.
    if (!(radius > 0.0) || !(std::abs(PlanDistance(to, centre) - radius) <= tolerance)) {
        return E_UNEXPECTED;
    }
    m_iDefinition = AD_Centre;
    m_definitionPoint = centre;
    return Set(from, to, centre, radius, clockwise);
}

HRESULT CircularArcC::Create(const Point3DC& from, const Point3DC& middle, const Point3DC& to)
{
    const double ax = middle.GetX() - from.GetX();
    const double ay = middle.GetY() - from.GetY();
    const double bx = to.GetX() - from.GetX();
    const double by = to.GetY() - from.GetY();
    const double cross = ax * by - ay * bx;  // above 0: the way turns left
    // Refuses points that coincide or lie in a line, for which no circle exists. The limit grows
    // with the squared lengths, so it suits small and large figures alike, and undefined
    // coordinates fail too.
    if (!(std::abs(cross) > 1e-12 * std::max({ax * ax + ay * ay, bx * bx + by * by, 1e-12}))) {
        return E_UNEXPECTED;
    }
    const double a = ax * ax + ay * ay;
    const double b = bx * bx + by * by;
    // Centre of the circle through the three points, worked out relative to the first to keep the
    // numbers small. For (0,0), (1,1), (2,0) cross is -2, a is 2 and b is 4, which gives (1,0) and
    // a clockwise arc.
    const Point3DC centre(from.GetX() + (by * a - ay * b) / (2.0 * cross),
                          from.GetY() + (ax * b - bx * a) / (2.0 * cross), UNDEFINED);
    m_iDefinition = AD_Middle;
    m_definitionPoint = middle;
    return Set(from, to, centre, PlanDistance(from, centre), cross < 0.0);
}

PlaceT CircularArcC::GetPlace(double along) const
{
    // Distances below 0 or beyond the length simply go on round the circle. The direction is the
    // tangent, a quarter turn from the radius towards the side of travel.
    const double turn = along / m_dRadius;
    const double angle = m_bClockwise ? m_dStartAngle - turn : m_dStartAngle + turn;
    return {m_centre.GetX() + m_dRadius * std::cos(angle), m_centre.GetY() + m_dRadius * std::sin(angle),
            angle + (m_bClockwise ? -0.5 : 0.5) * GMAT::PI};
}

double CircularArcC::FindFoot(double x, double y) const
{
    if (x == m_centre.GetX() && y == m_centre.GetY()) {
        return 0.0;  // all places are feet
    }
    const double angle = std::atan2(y - m_centre.GetY(), x - m_centre.GetX());
    const double turn = ToFullCircle(m_bClockwise ? m_dStartAngle - angle : angle - m_dStartAngle);
    // Outside the arc it is behind the nearer end.
    const bool isBeforeStart = turn > m_dSweep && CIRCLE - turn < turn - m_dSweep;
    return m_dRadius * (isBeforeStart ? turn - CIRCLE : turn);
}

int CircularArcC::GetChordCount() const
{
    constexpr double tenDegrees = CIRCLE / 36.0;
    // One chord for each ten degrees begun, so 95° gives 10, and at least one for a tiny arc.
    return std::max(1, static_cast<int>(std::ceil(m_dSweep / tenDegrees)));
}

double CircularArcC::GetBulge() const
{
    // Sector less triangle. Beyond half a circle the sine is negative and the triangle is added,
    // so the formula holds for any sweep up to the full circle.
    const double area = m_dRadius * m_dRadius / 2.0 * (m_dSweep - std::sin(m_dSweep));
    return m_bClockwise ? -area : area;
}

bool CircularArcC::Move(const MovementT& movement)
{
    // Unequal scaling would turn the circle into an ellipse, so it is refused before anything is
    // changed.
    if (!movement.KeepsShape()) {
        return false;
    }
    Point3DC from = m_from, to = m_to, centre = m_centre;
    movement.Apply(from);
    movement.Apply(to);
    movement.Apply(centre);
    movement.Apply(m_definitionPoint);
    // A mirroring movement reverses the sense of turning; without the flip the arc would become
    // the rest of its circle.
    Set(from, to, centre, m_dRadius * movement.GetScale(), m_bClockwise != movement.Mirrors());
    return true;
}

void CircularArcC::AddTo(ExtentC& extent) const
{
    m_from.AddTo(extent);
    m_to.AddTo(extent);
    if (IsEmpty()) {
        return;
    }
    // The ends alone miss the part that bulges out. The circle's easternmost, northernmost,
    // westernmost and southernmost points are added if their foot lies within the arc; they carry
    // no height.
    for (int quarter = 0; quarter < 4; ++quarter) {
        const double x = m_centre.GetX() + m_dRadius * (quarter == 0 ? 1.0 : quarter == 2 ? -1.0 : 0.0);
        const double y = m_centre.GetY() + m_dRadius * (quarter == 1 ? 1.0 : quarter == 3 ? -1.0 : 0.0);
        if (const double along = FindFoot(x, y); along >= 0.0 && along <= GetLength()) {
            extent.Add(x, y, UNDEFINED);
        }
    }
}

void CircularArcC::Write(GeometryRecordC& record) const
{
    // The order must match Read, which takes the two ends itself before the centre.
    SegmentC::Write(record);
    m_centre.Write(record);
    record.WriteValue(m_dRadius);
    record.WriteValue(m_bClockwise);
    record.WriteValue(m_iDefinition);
    m_definitionPoint.Write(record);
}

bool CircularArcC::Read(GeometryRecordC& record)
{
    Point3DC from, to, centre;
    double radius = 0.0;
    unsigned char clockwise = 0;
    // A record that ends too early gives false, upon which GeometryBaseC::Load clears the
    // geometry.
    if (!from.Read(record) || !to.Read(record) || !centre.Read(record) || !record.ReadValue(radius) ||
        !record.ReadValue(clockwise) || !record.ReadValue(m_iDefinition) || !m_definitionPoint.Read(record)) {
        return false;
    }
    Set(from, to, centre, radius, clockwise != 0);
    return true;
}

}  // namespace GMP
