/*
 * Lays a curve whose curvature passes from one radius to another between two given points, as
 * clothoid, Bloss curve or cubic parabola. The shape is worked out in a local frame that starts at
 * the origin, heads along x and turns left. GetLocalDirection gives the heading there and
 * GetLocalPlace the place; GetPlace then mirrors, turns, scales and shifts it into plan. Create
 * must have succeeded first, as it finds the direction and scale which this needs.
 */
#include "GMP_TransitionCurve.h"

#include "GMAT_Constants.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Movement.h"

#include <algorithm>

namespace GMP {
namespace {

// An undefined radius stands for a straight, so its curvature is zero.
double GetCurvature(double radius)
{
    return IsNAN(radius) ? 0.0 : 1.0 / radius;
}

/// Integral of a smooth function from 0 on, by Gauss's eight places in each part.
template <class FunctionT>
void Integrate(double to, int parts, FunctionT&& add)
{
    constexpr double places[4] = {0.1834346424956498, 0.5255324099163290, 0.7966664774136267, 0.9602898564975363};
    constexpr double weights[4] = {0.3626837833783620, 0.3137066458778873, 0.2223810344533745, 0.1012285362903763};
    // Half the width of a part. For 0 to 8 in four parts it is 1 and the middles are 1, 3, 5, 7.
    const double half = to / parts / 2.0;
    for (int part = 0; part < parts; ++part) {
        const double middle = (2 * part + 1) * half;
        for (int i = 0; i < 4; ++i) {
            add(middle - places[i] * half, weights[i] * half);
            add(middle + places[i] * half, weights[i] * half);
        }
    }
}

}  // namespace

void TransitionCurveC::Clear()
{
    SegmentC::Clear();
    m_dLength = UNDEFINED;
}

/// Heading on the curve itself; the cubic parabola counts by its tangent.
double TransitionCurveC::GetLocalDirection(double along) const
{
    const double start = GetCurvature(m_dStartRadius);
    const double change = GetCurvature(m_dEndRadius) - start;
    // From straight to radius 300 over 90 m, clothoid and Bloss both end at 90 / (2 * 300) = 0.15
    // rad; they differ in between.
    switch (m_type) {
        case GT_CubicParabola: {
            // Here the argument is x on the tangent, not a length on the curve, and it counts from
            // the flatter end whichever way the curve is travelled.
            const double flat = std::min(start, start + change);
            return std::atan(flat * along + std::abs(change) * along * along / (2.0 * m_dTangent));
        }
        case GT_Bloss: {
            const double share = along / m_dLength;
            return start * along + change * m_dLength * share * share * share * (1.0 - share / 2.0);
        }
        default:
            return start * along + change * along * along / (2.0 * m_dLength);
    }
}

// Takes a length on the curve from the flatter end and looks for its x by Newton's method: the
// length grows by 1 / cos(heading) per unit of x, so the missing length times the cosine is the
// next step.
PlaceT TransitionCurveC::GetParabolaPlace(double along) const
{
    const auto getArcLength = [this](double x) {
        double length = 0.0;
        Integrate(x, 4, [&](double at, double weight) { length += weight / std::cos(GetLocalDirection(at)); });
        return length;
    };
    double x = along * m_dTangent / m_dLength;
    for (int round = 0; round < 20; ++round) {
        const double step = (along - getArcLength(x)) * std::cos(GetLocalDirection(x));
        x += step;
        if (std::abs(step) < 1e-12) {
            break;
        }
    }
    const double start = GetCurvature(m_dStartRadius);
    const double end = GetCurvature(m_dEndRadius);
    return {x, std::min(start, end) * x * x / 2.0 + std::abs(end - start) * x * x * x / (6.0 * m_dTangent),
            GetLocalDirection(x)};
}

PlaceT TransitionCurveC::GetLocalPlace(double along) const
{
    const double inside = std::clamp(along, 0.0, m_dLength);
    PlaceT place{0.0, 0.0, 0.0};
    if (m_type == GT_CubicParabola && GetCurvature(m_dEndRadius) >= GetCurvature(m_dStartRadius)) {
        place = GetParabolaPlace(inside);
    } else if (m_type == GT_CubicParabola) {
        // The same curve travelled back.
        const PlaceT start = GetParabolaPlace(m_dLength);
        // Measured from the flatter end, which is the far end of this curve.
        const PlaceT here = GetParabolaPlace(m_dLength - inside);
        const double cosine = std::cos(start.direction);
        const double sine = std::sin(start.direction);
        const double x = start.x - here.x;
        const double y = start.y - here.y;
        // Seen along the tangent at the sharper end. Travelling back turns a left curve into a
        // right one, so y changes its sign to make it turn left again.
        place = {x * cosine + y * sine, x * sine - y * cosine, start.direction - here.direction};
    } else {
        place.direction = GetLocalDirection(inside);
        // One part for each half radian of heading, and one more: 0.15 rad takes a single part, 2
        // rad take five.
        const int parts = 1 + static_cast<int>(std::abs(GetLocalDirection(m_dLength)) / 0.5);
        Integrate(inside, parts, [&](double at, double weight) {
            const double direction = GetLocalDirection(at);
            place.x += weight * std::cos(direction);
            place.y += weight * std::sin(direction);
        });
    }
    // Beyond its ends it goes on along the tangent.
    place.x += (along - inside) * std::cos(place.direction);
    place.y += (along - inside) * std::sin(place.direction);
    return place;
}

HRESULT TransitionCurveC::Create(const Point3DC& from, const Point3DC& to, double startRadius, double endRadius,
                                 double length, bool clockwise, double tolerance)
{
    // Two full turns, which also bounds the number of parts to integrate. A radius of 1e-9 over 50
    // m would turn by 2.5e10 rad.
    constexpr double mostTurn = 4.0 * GMAT::PI;

    Clear();
    const double distance = PlanDistance(from, to);
    // The negated comparisons refuse NaN, whereas an undefined radius passes, being a straight.
    if (!(length > 0.0) || !(distance > 0.0) || startRadius <= 0.0 || endRadius <= 0.0) {
        return E_UNEXPECTED;
    }
    m_dStartRadius = startRadius;
    m_dEndRadius = endRadius;
    m_dLength = length;
    m_bClockwise = clockwise;
    // Needed by GetLocalDirection below; for the parabola also the first guess, shortened in the
    // rounds that follow.
    m_dTangent = length;
    // A wrong radius of some millimetres would take hours to follow round and round.
    if (!(std::abs(GetLocalDirection(length)) < mostTurn)) {
        Clear();
        return E_UNEXPECTED;
    }
    if (m_type == GT_CubicParabola) {
        // The curve, not its tangent, has the given length.
        for (int round = 0; round < 50; ++round) {
            double curve = 0.0;
            Integrate(m_dTangent, 4,
                      [&](double at, double weight) { curve += weight / std::cos(GetLocalDirection(at)); });
            m_dTangent *= length / curve;
        }
    }
    // Length and radii already fix the chord, so the given points can only confirm it within the
    // tolerance.
    const PlaceT end = GetLocalPlace(length);
    const double chord = std::hypot(end.x, end.y);
    if (!(std::abs(chord - distance) <= tolerance)) {
        Clear();
        return E_UNEXPECTED;
    }
    // Direction of the chord in the local frame; taken off its direction in plan, it leaves the
    // heading at the start.
    const double turn = std::atan2(end.y, end.x);
    m_dDirection = std::atan2(to.GetY() - from.GetY(), to.GetX() - from.GetX()) - (clockwise ? -turn : turn);
    // Spreads the tolerated difference over the whole curve, so that it ends exactly on the given
    // point.
    m_dScale = distance / chord;
    m_from = from;
    m_to = to;
    return S_OK;
}

int TransitionCurveC::GetTransitionKind() const
{
    if (IsNAN(m_dStartRadius)) {
        return IsNAN(m_dEndRadius) ? TK_None : TK_FromStraight;
    }
    // Two equal radii come out as TK_ToLarger.
    return IsNAN(m_dEndRadius) ? TK_ToStraight : m_dEndRadius < m_dStartRadius ? TK_ToSmaller : TK_ToLarger;
}

PlaceT TransitionCurveC::GetPlace(double along) const
{
    PlaceT local = GetLocalPlace(along);
    if (m_bClockwise) {
        local.y = -local.y;
        local.direction = -local.direction;
    }
    const double cosine = std::cos(m_dDirection) * m_dScale;
    const double sine = std::sin(m_dDirection) * m_dScale;
    return {m_from.GetX() + local.x * cosine - local.y * sine, m_from.GetY() + local.x * sine + local.y * cosine,
            m_dDirection + local.direction};
}

double TransitionCurveC::FindFoot(double x, double y) const
{
    return FindFootBySteps(x, y);
}

// One chord for each ten degrees of turning, but at least four: 2 rad give 12, 0.15 rad give 4.
int TransitionCurveC::GetChordCount() const
{
    constexpr double tenDegrees = 0.1745;
    return std::max(4, static_cast<int>(std::ceil(std::abs(GetLocalDirection(m_dLength)) / tenDegrees)));
}

// Refuses before anything is changed. An undefined radius stays undefined when scaled, and
// m_dScale stays as it is, being a ratio.
bool TransitionCurveC::Move(const MovementT& movement)
{
    if (!movement.KeepsShape()) {
        return false;
    }
    m_dDirection = movement.Turn(m_dDirection);
    m_bClockwise = m_bClockwise != movement.Mirrors();
    const double scale = movement.GetScale();
    for (double* length : {&m_dStartRadius, &m_dEndRadius, &m_dLength, &m_dTangent}) {
        *length *= scale;
    }
    return SegmentC::Move(movement);
}

void TransitionCurveC::Write(GeometryRecordC& record) const
{
    SegmentC::Write(record);
    for (const double value : {m_dStartRadius, m_dEndRadius, m_dLength, m_dDirection, m_dScale, m_dTangent}) {
        record.WriteValue(value);
    }
    record.WriteValue(m_bClockwise);
}

// Must read in the order in which Write writes. The flag goes through a byte, since a bool may
// hold nothing but 0 or 1.
bool TransitionCurveC::Read(GeometryRecordC& record)
{
    if (!SegmentC::Read(record)) {
        return false;
    }
    for (double* value : {&m_dStartRadius, &m_dEndRadius, &m_dLength, &m_dDirection, &m_dScale, &m_dTangent}) {
        if (!record.ReadValue(*value)) {
            return false;
        }
    }
    unsigned char clockwise = 0;
    if (!record.ReadValue(clockwise)) {
        return false;
    }
    m_bClockwise = clockwise != 0;
    return true;
}

}  // namespace GMP
