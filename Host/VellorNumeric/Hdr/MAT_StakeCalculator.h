#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_Point3D.h"
#include "GMP_Segment.h"
#include "GMP_Undefined.h"
#include "MAT_StakeDelta.h"
#include "OBS_Subject.h"

#include <utility>

namespace MAT {

/// Says how to get from the current point to the point to stake, as seen in a chosen direction. One for each map view,
/// which shows its result. Two ways in: points, or ready deviations.
class VELLOR_EXPORT StakeCalculatorC {
public:
    enum NotifyCodeT {
        NC_Computed = 0,  ///< observers may complete the result and then call Refresh
        NC_Show = 1,      ///< for the view that draws the panel
    };
    enum OrientationT {
        OR_AtStation = 0,
        OR_ToStation = 1,
        OR_North = 2,
        OR_Point = 3,
        OR_Alignment = 4,
        OR_Arrow = 5,
        OR_Sun = 6,
    };
    enum ModeT { SM_Plan = 0, SM_Height = 1 };

    struct ValueT {
        double value = GMP::UNDEFINED;
        bool valid = false;
    };
    /// Metres; the turn in radians.
    class ResultC {
    public:
        ValueT chainageDifference;  ///< this, the next and the station are filled in by observers
        ValueT offsetDifference;
        ValueT station;
        ValueT longitudinal;
        ValueT lateral;
        ValueT goInOut;      ///< positive: ahead
        ValueT goLeftRight;  ///< positive: right
        ValueT goDistance;
        ValueT turnLeftRight;  ///< positive: clockwise
        bool noDefinedStation = false;
        bool stationShown = false;
        bool stationPending = false;  ///< until an observer has filled in the station
    };

    StakeCalculatorC() = default;
    StakeCalculatorC(const StakeCalculatorC&) = delete;
    StakeCalculatorC& operator=(const StakeCalculatorC&) = delete;

    OBS::SubjectC* GetSubject() { return &m_subject; }

    int GetOrientation() const { return m_iOrientation; }
    void SetOrientation(int code) { m_iOrientation = code; }
    /// Guidance turned by half a turn.
    bool IsReverse() const { return m_bReverse; }
    void SetReverse(bool on) { m_bReverse = on; }
    /// The panel shows turn and distance in place of the two components.
    bool IsPolar() const { return m_bPolar; }
    void SetPolar(bool on) { m_bPolar = on; }
    /// A bull's-eye within half a metre.
    bool IsNearestHalfMetre() const { return m_bNearestHalfMetre; }
    void SetNearestHalfMetre(bool on) { m_bNearestHalfMetre = on; }
    /// Whether the panel shows anything.
    bool IsEnabled() const { return m_bEnabled; }
    void Enable(bool on = true) { m_bEnabled = on; }
    /// Which deviations the panel shows large.
    int GetMode() const { return m_iMode; }
    void SetMode(int mode) { m_iMode = mode; }

    /// 0 none, 1 radius `a`, 2 `a` along and `b` across, or easting and northing.
    void SetHorizontalTolerance(int mode, double a, double b);
    /// 0 none, 1 limits, in either order; an undefined one is open.
    void SetVerticalTolerance(int mode, double lower, double upper);
    /// What the horizontal tolerance of mode 2 is tested with; 10000.0 = unknown.
    void SetDifferences(double along, double across);

    /// Whether what the panel shows lies within the tolerance; false without a tolerance.
    bool IsWithinHorizontalTolerance() const;
    bool IsWithinVerticalTolerance() const;
    // Of the tolerances, for who shows a value beside them; undefined without a tolerance.
    std::pair<double, double> GetHorizontalLimits() const;
    std::pair<double, double> GetVerticalLimits() const;

    /// Direction for OR_Alignment: the tangent at the foot of the current point.
    void SetReferenceSegment(const GMP::SegmentC& segment, bool valid);
    /// Direction for OR_Point; the instrument's station for OR_AtStation and OR_ToStation.
    void SetOrientationPoint(const GMP::Point3DC& point);

    /// Come in pairs, in either order; the second one computes and notifies.
    void SetCurrentPoint(const GMP::Point3DC& point, bool valid);
    void SetStakePoint(const GMP::Point3DC& point, bool valid);
    ResultC& GetResult() { return m_result; }

    /// Deviations for the panel, which shows those that are set; a new record clears it.
    void SetDistance(double distance) { m_dDistance = distance; }
    double GetDistance() const { return m_dDistance; }
    void SetDeltas(const StakeDeltaC& deltas) { m_deltas = deltas; }
    const StakeDeltaC& GetDeltas() const { return m_deltas; }

    // For a map that turns with the guidance.
    double GetGuidanceBearing() const;  ///< that "ahead" means; undefined without one
    const GMP::Point3DC* GetCurrentPoint() const { return m_current.m_bValid ? &m_current.m_point : nullptr; }
    const GMP::Point3DC* GetStakePoint() const { return m_stake.m_bValid ? &m_stake.m_point : nullptr; }

    /// Shows the present result; computes nothing.
    void Refresh(bool = false);

private:
    static constexpr double UNKNOWN_DIFFERENCE = 10000.0;

    struct ToleranceT {
        int m_iMode = 0;
        double m_dFirst = 0.0;
        double m_dSecond = 0.0;
    };
    struct GivenPointT {
        GMP::Point3DC m_point;
        bool m_bValid = false;
        bool m_bFresh = false;  ///< since the last computation
    };

    void SetPoint(GivenPointT& which, const GMP::Point3DC& point, bool valid);
    void FollowMovement();
    void Compute();
    double GetViewBearing() const;

    OBS::SubjectC m_subject;
    int m_iOrientation = OR_North;
    int m_iMode = SM_Plan;
    bool m_bReverse = false;
    bool m_bPolar = false;
    bool m_bNearestHalfMetre = false;
    bool m_bEnabled = true;
    ToleranceT m_horizontalTolerance;
    ToleranceT m_verticalTolerance;
    double m_dAlong = UNKNOWN_DIFFERENCE;
    double m_dAcross = UNKNOWN_DIFFERENCE;

    GMP::RefCountPtrC<GMP::SegmentC> m_pReferenceSegment;
    GMP::Point3DC m_orientationPoint;
    GivenPointT m_current;
    GivenPointT m_stake;
    GMP::Point3DC m_movementStart;
    double m_dMovementBearing = GMP::UNDEFINED;

    ResultC m_result;
    double m_dDistance = GMP::UNDEFINED;
    StakeDeltaC m_deltas;
};

}  // namespace MAT
