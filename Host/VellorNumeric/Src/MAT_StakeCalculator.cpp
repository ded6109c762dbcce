/*
 * Guides a user from the current point to a stake point: distance, parts ahead and to the right,
 * and turn, relative to a selectable view direction. The setters only store values until both the
 * current and the stake point have been given anew; then SetPoint follows the movement, computes
 * and notifies the listeners. Other settings thus take effect with the next pair of points. The
 * tolerance checks read the stored deltas where there are some, and otherwise the last result, the
 * set differences or the points themselves.
 */
#include "MAT_StakeCalculator.h"

#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Sun.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace MAT {

namespace {

/// Undefined for points at the same place and without plan coordinates.
double GetBearing(const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    const double dx = to.GetX() - from.GetX();
    const double dy = to.GetY() - from.GetY();
    return std::hypot(dx, dy) > 0.0 ? std::atan2(dx, dy) : GMP::UNDEFINED;
}

// Gets the tangent from two places on the curve rather than from the segment itself. On a segment
// running north, the place to the right has bearing π/2 from the foot, which gives 0.
double GetTangentBearing(const GMP::SegmentC& segment, const GMP::Point3DC& point)
{
    GMP::Point3DC foot;
    double along = 0.0;
    double offset = 0.0;
    if (segment.ProjectPoint(point, GMP::CurveC::eProjAlongCurve, foot, GMP::CurveC::eExtendEmbedded, along, offset) !=
        0) {
        return GMP::UNDEFINED;
    }
    // A place one metre to the right of the foot lies at right angles to the tangent.
    GMP::Point3DC right;
    if (segment.ComputePointAlongCurve(along, 1.0, right, GMP::CurveC::eProjAlongCurve, GMP::CurveC::eExtendEmbedded) !=
        0) {
        return GMP::UNDEFINED;
    }
    return GetBearing(foot, right) - GMAT::PI / 2.0;
}

double GetSunBearing(const GMP::Point3DC& point)
{
    SDI::PositionC position;
    position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    // The coordinate point takes the northing first, hence Y before X.
    position.SetCoordinates(SDI::CoordinatePointC(point.GetY(), point.GetX(), GMP::UNDEFINED));
    double azimuth = 0.0;
    double convergence = 0.0;
    // Subtracting the convergence turns the azimuth from true north into a bearing in the grid,
    // which the other bearings here use.
    return SunAzimuth(position, azimuth) == 0 && MeridianConvergence(position, convergence) == 0 ? azimuth - convergence
                                                                                                 : GMP::UNDEFINED;
}

}  // namespace

void StakeCalculatorC::SetHorizontalTolerance(int mode, double a, double b)
{
    m_horizontalTolerance = {mode, a, b};
}

void StakeCalculatorC::SetVerticalTolerance(int mode, double lower, double upper)
{
    m_verticalTolerance = {mode, lower, upper};
}

void StakeCalculatorC::SetDifferences(double along, double across)
{
    m_dAlong = along;
    m_dAcross = across;
}

bool StakeCalculatorC::IsWithinHorizontalTolerance() const
{
    const auto& [mode, first, second] = m_horizontalTolerance;
    double northing = 0.0;
    double easting = 0.0;
    // Both deltas are needed; with only one of them the check falls back to the computed or set
    // values.
    const bool hasDeltas = m_deltas.GetDeltaNorthing(northing) && m_deltas.GetDeltaEasting(easting);
    if (mode == 1) {
        return (hasDeltas ? m_deltas.GetDistance() : m_result.goDistance.value) <= first;
    }
    if (mode == 2) {
        // The first limit applies to easting or along, the second to northing or across. Undefined
        // values compare false and so count as outside.
        return std::abs(hasDeltas ? easting : m_dAlong) <= first &&
               std::abs(hasDeltas ? northing : m_dAcross) <= second;
    }
    return false;
}

bool StakeCalculatorC::IsWithinVerticalTolerance() const
{
    const auto& [mode, first, second] = m_verticalTolerance;
    double difference = 0.0;
    if (!m_deltas.GetDeltaHeight(difference)) {
        difference = m_stake.m_point.GetZ() - m_current.m_point.GetZ();
    }
    // The limits may come in either order: 0.02 and -0.03 become -0.03 to 0.02, and a difference
    // of -0.01 is inside.
    const auto [lower, upper] = first > second ? std::pair(second, first) : std::pair(first, second);
    // Undefined limits are open; an undefined difference is never inside.
    return mode == 1 && !GMP::IsNAN(difference) && !(difference < lower) && !(difference > upper);
}

std::pair<double, double> StakeCalculatorC::GetHorizontalLimits() const
{
    const auto& [mode, first, second] = m_horizontalTolerance;
    return mode == 0 ? std::pair(GMP::UNDEFINED, GMP::UNDEFINED) : std::pair(first, mode == 2 ? second : first);
}

// Returns the limits in the order they were set, not sorted as in the check.
std::pair<double, double> StakeCalculatorC::GetVerticalLimits() const
{
    const auto& [mode, first, second] = m_verticalTolerance;
    return mode == 1 ? std::pair(first, second) : std::pair(GMP::UNDEFINED, GMP::UNDEFINED);
}

void StakeCalculatorC::SetReferenceSegment(const GMP::SegmentC& segment, bool valid)
{
    // Kept as a clone, so later changes to the caller's segment have no effect here.
    m_pReferenceSegment = valid ? segment.Clone() : nullptr;
}

void StakeCalculatorC::SetOrientationPoint(const GMP::Point3DC& point)
{
    m_orientationPoint = point;
}

void StakeCalculatorC::SetCurrentPoint(const GMP::Point3DC& point, bool valid)
{
    SetPoint(m_current, point, valid);
}

void StakeCalculatorC::SetStakePoint(const GMP::Point3DC& point, bool valid)
{
    SetPoint(m_stake, point, valid);
}

void StakeCalculatorC::SetPoint(GivenPointT& which, const GMP::Point3DC& point, bool valid)
{
    which = {point, valid && !point.IsEmpty(), true};
    // Setting the same point twice does not compute; the other one must follow. Invalid points
    // count too, so listeners also learn that there is no result.
    if (m_current.m_bFresh && m_stake.m_bFresh) {
        // Cleared before the notification, so that a listener that sets points starts a new pair.
        m_current.m_bFresh = false;
        m_stake.m_bFresh = false;
        // Must precede Compute, which reads the movement bearing when the orientation is OR_Arrow.
        FollowMovement();
        Compute();
        m_subject.Notify(NC_Computed);
    }
}

void StakeCalculatorC::FollowMovement()
{
    constexpr double shortestMovement = 0.1;

    if (!m_current.m_bValid) {
        return;
    }
    if (m_movementStart.IsEmpty()) {
        m_movementStart = m_current.m_point;
    } else if (GMP::PlanDistance(m_movementStart, m_current.m_point) > shortestMovement) {
        // Shorter movements leave the start in place and add up: with steps of 0.04 in one
        // direction, the third reaches 0.12 and renews the bearing.
        m_dMovementBearing = GetBearing(m_movementStart, m_current.m_point);
        m_movementStart = m_current.m_point;
    }
}

double StakeCalculatorC::GetViewBearing() const
{
    const GMP::Point3DC& current = m_current.m_point;
    switch (m_iOrientation) {
        case OR_AtStation:
            // From the orientation point towards the current point; the next two cases look the
            // opposite way.
            return GetBearing(m_orientationPoint, current);
        case OR_ToStation:
        case OR_Point:
            return GetBearing(current, m_orientationPoint);
        case OR_North:
            return 0.0;
        case OR_Alignment:
            return m_pReferenceSegment ? GetTangentBearing(*m_pReferenceSegment, current) : GMP::UNDEFINED;
        case OR_Arrow:
            return m_dMovementBearing;
        case OR_Sun:
            return GetSunBearing(current);
        default:
            return GMP::UNDEFINED;
    }
}

double StakeCalculatorC::GetGuidanceBearing() const
{
    // An undefined bearing stays undefined when π is added.
    return m_current.m_bValid ? GetViewBearing() + (m_bReverse ? GMAT::PI : 0.0) : GMP::UNDEFINED;
}

void StakeCalculatorC::Compute()
{
    m_result = ResultC();
    m_result.stationShown = m_iOrientation == OR_Alignment;
    m_result.stationPending = m_result.stationShown;
    if (!m_current.m_bValid || !m_stake.m_bValid) {
        return;
    }
    const double distance = GMP::PlanDistance(m_current.m_point, m_stake.m_point);
    // Set before the view is known, because the distance needs no direction and remains available
    // without one.
    m_result.goDistance = {distance, true};

    const double view = GetGuidanceBearing();
    if (GMP::IsNAN(view)) {
        return;
    }
    const double bearing = GetBearing(m_current.m_point, m_stake.m_point);
    const bool isThere = GMP::IsNAN(bearing);
    // From (0, 0) to a stake at (3, 4) with view 0, the distance is 5, with 4 ahead and 3 to the
    // right. Negative values mean behind and left; the reverse setting flips both signs.
    m_result.goInOut = {isThere ? 0.0 : distance * std::cos(bearing - view), true};
    m_result.goLeftRight = {isThere ? 0.0 : distance * std::sin(bearing - view), true};
    // At the stake there is no direction to turn to, so the turn stays unset while both offsets
    // are a valid 0.
    if (!isThere) {
        m_result.turnLeftRight = {AngleDifference(bearing, view), true};
    }
    m_result.longitudinal = m_result.goInOut;
    m_result.lateral = m_result.goLeftRight;
}

void StakeCalculatorC::Refresh(bool)
{
    // Asks listeners to show the present result again, without computing.
    m_subject.Notify(NC_Show);
}

}  // namespace MAT
