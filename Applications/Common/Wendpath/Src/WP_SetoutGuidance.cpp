/*
 * Works out the values that lead a user from the measured point to the defined one. It first
 * settles a reference bearing, which goes into MVI_Bul7, then takes the way to the target in plan
 * and splits it into a part along that bearing and a part across it. With the station as
 * reference, the split is made along the lines of sight from the station instead, and the method
 * returns early. Input and results both live in the model's data blocks, so a value not written in
 * one call is still there in the next.
 */
#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "MAT_Angle.h"
#include "MAT_Sun.h"
#include "SDI_Position.h"
#include "WP_ApiGeneralRoutines.h"
#include "WP_ConfigContainer.h"
#include "WP_GeneralRoutines.h"
#include "WP_ModelManager.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"

#include <cmath>
#include <numbers>

namespace WP {

namespace {

using std::numbers::pi;
using C = RoadConfigModelC;

/// Way from one point to another in plan.
struct WayT {
    RCL::DoubleC m_distance;
    RCL::DoubleC m_bearing;  ///< undefined without distance

    WayT(const GMP::Point3DC& from, const GMP::Point3DC& to)
    {
        double direction = GMP::UNDEFINED;
        m_distance = WP_RectToPolar(from.GetX(), from.GetY(), to.GetX(), to.GetY(), &direction, nullptr);
        if (m_distance > 0.0) {
            m_bearing = GMAT::BearingFromDirection(direction);
        }
    }
};

/// [-π, π]
RCL::DoubleC ReduceTurn(const RCL::DoubleC& turn)
{
    // A difference of two bearings can pass the half circle: 350° less 10° gives 340°, which
    // becomes -20°, the shorter way round. An invalid turn skips the adjustment.
    double angle = turn.GetDbl();
    if (turn.IsValid()) {
        VERIFY(MAT::AdjustAngle(angle, -pi, pi));
    }
    return angle;
}

// The azimuth counts from true north but the result has to count from grid north, so the meridian
// convergence is taken off: an azimuth of 120° at a convergence of 2° gives 118°. The coordinates
// go in as northing, easting, height, which is not the order of the point.
RCL::DoubleC GetSunBearing(const GMP::Point3DC& place)
{
    SDI::PositionC position;
    position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
    position.SetCoordinates({place.GetY(), place.GetX(), place.GetZ()});
    double azimuth = 0.0;
    double convergence = 0.0;
    if (MAT::SunAzimuth(position, azimuth) != 0 || MAT::MeridianConvergence(position, convergence) != 0) {
        return {};  // better no guidance than one by north that says sun
    }
    return azimuth - convergence;
}

// Splits a way by its turn from a reference line: 10 m at a turn of 30° gives 8.66 m along and 5 m
// across. A negative turn makes the across part negative, a turn beyond 90° to either side the
// along part.
struct RelativeT {
    RCL::DoubleC m_along;
    RCL::DoubleC m_across;

    RelativeT(const RCL::DoubleC& distance, const RCL::DoubleC& turn)
        : m_along(distance.GetDbl() * std::cos(turn.GetDbl())), m_across(distance.GetDbl() * std::sin(turn.GetDbl()))
    {
    }
};

}  // namespace

void SetoutModelC::CalcGuidanceValues()
{
    const GMP::Point3DC point = GetPt3D(MVI_ActPnt);
    const GMP::Point3DC defined(GetDouble(MVI_DefEst).GetDbl(), GetDouble(MVI_DefNor).GetDbl(),
                                GetDouble(MVI_DefHgt).GetDbl());
    // The results are cleared so that those of the last call don't stay on display. This also
    // drops the direction that the arrow case would otherwise carry on.
    if (point.IsEmpty() || defined.IsEmpty()) {
        for (const int item : {MVI_Bul7, MVI_Bul10, MVI_Bul9, MVI_ActDstPntDefPnt, MVI_ActDirPntDefPnt, MVI_Bul8,
                               MVI_Bul3, MVI_Bul4, MVI_Bul5, MVI_Bul1, MVI_BulHz}) {
            InitValue(item);
        }
        return;
    }
    const auto* road = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    const C* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(road != nullptr) || !VERIFY(settings != nullptr)) {
        return;
    }
    short kind = C::ORIENTATE_North;
    // Each kind of sensor has a setting of its own, so a change of sensor can change the reference
    // from one call to the next.
    VERIFY(settings->GetItemVal(IsGpsSensorActive() ? C::MI_nGPSOrientateType : C::MI_nOPTOrientateType, kind));

    GMP::Point3DC station;
    if (kind == C::ORIENTATE_Station) {
        road->GetStationPoint(station);
    }
    switch (kind) {
        case C::ORIENTATE_North:
            SetDouble(MVI_Bul7, 0.0);
            break;
        case C::ORIENTATE_Sun:
            SetDouble(MVI_Bul7, GetSunBearing(point));
            break;
        case C::ORIENTATE_LastPoint:
        case C::ORIENTATE_DesignPoint:
        case C::ORIENTATE_Point: {
            const int name = kind == C::ORIENTATE_LastPoint     ? C::MI_strLastPoint
                             : kind == C::ORIENTATE_DesignPoint ? C::MI_strDesignPoint
                                                                : C::MI_strOrientatePoint;
            SetStr(MVI_Bul12, settings->GetItemWStr(name));
            // A bearing needs the plan position only, hence no height.
            const GMP::Point3DC known(GetDouble(MVI_KnwEst).GetDbl(), GetDouble(MVI_KnwNor).GetDbl(), GMP::UNDEFINED);
            SetDouble(MVI_Bul7, WayT(point, known).m_bearing);
            break;
        }
        case C::ORIENTATE_Arrow: {
            // The last direction stays near the point and while the user stands: a small step says nothing.
            constexpr double near = 0.5;
            constexpr double walking = 0.1;
            const WayT walked(GetPt3D(MVI_PrvPnt), point);
            const RCL::DoubleC time =
                DelayedForXSeconds(GetDouble(MVI_ActPntTime).GetDbl(), GetDouble(MVI_PrvPntTime).GetDbl());
            // Unless both conditions hold, MVI_Bul7 isn't written and the earlier bearing goes on.
            // With a time of 2, the step has to be longer than 0.2.
            if (WayT(point, defined).m_distance > near && walked.m_distance > time * walking) {
                SetDouble(MVI_Bul7, walked.m_bearing);
            }
            break;
        }
        case C::ORIENTATE_Station:
            SetDouble(MVI_Bul7, (m_bReverse ? WayT(station, defined) : WayT(defined, station)).m_bearing);
            break;
        case C::ORIENTATE_Alignment: {
            const bool back = GetDouble(MVI_DefStaInc) < 0.0;
            // A negative increment turns the tangent round: 270° plus 180° is 450°, brought back
            // to 90°. The differences along and across change sign with it, since ahead and right
            // swap sides too.
            RCL::DoubleC bearing = GetDouble(MVI_ActTngCtl) + (back ? pi : 0.0);
            SetDouble(MVI_Bul7, bearing > 2.0 * pi ? bearing - 2.0 * pi : bearing);
            SetDouble(MVI_Bul10, back ? -GetDouble(MVI_DelSta) : GetDouble(MVI_DelSta));
            SetDouble(MVI_Bul9, back ? -GetDouble(MVI_DelHosPntStk) : GetDouble(MVI_DelHosPntStk));
            break;
        }
        default:
            break;
    }

    const WayT way(point, defined);
    SetDouble(MVI_ActDstPntDefPnt, way.m_distance);
    SetDouble(MVI_ActDirPntDefPnt, way.m_bearing);
    // Not reduced yet, so it may lie outside ±π; the turn taken from it below is reduced.
    SetDouble(MVI_Bul8, way.m_bearing - GetDouble(MVI_Bul7));

    if (kind == C::ORIENTATE_Station) {
        // With the GNSS sensor active the call ends here, after MVI_Bul7, MVI_Bul8 and the way to
        // the target have been written.
        if (!VERIFY(!IsGpsSensorActive())) {
            return;
        }
        const WayT toPoint(station, point);
        const WayT toDefined(station, defined);
        // Positive when the point lies clockwise of the target as seen from the station.
        const RCL::DoubleC turn = ReduceTurn(toPoint.m_bearing - toDefined.m_bearing);
        SetDouble(MVI_Bul3, turn);
        SetDouble(MVI_Bul4, toPoint.m_distance - toDefined.m_distance);
        SetDouble(MVI_Bul5, toDefined.m_bearing);
        const RelativeT target(toDefined.m_distance, turn);
        // Here the target is measured against the line from the station to the point. With the
        // target at 50 m, the point at 48 m and no turn, MVI_Bul4 is -2 and this is 2: the target
        // lies 2 m further out.
        SetDouble(MVI_Bul1, target.m_along - toPoint.m_distance);
        SetDouble(MVI_BulHz, target.m_across);
        const RelativeT self(toPoint.m_distance, turn);
        // The other way round, the point against the line from the station to the target: the same
        // numbers give -2. A point clockwise of the target gets a negative MVI_Bul9.
        SetDouble(MVI_Bul10, self.m_along - toDefined.m_distance);
        SetDouble(MVI_Bul9, -self.m_across);
        return;
    }
    const RCL::DoubleC turn = ReduceTurn(GetDouble(MVI_Bul8));
    const RelativeT target(way.m_distance, turn);
    SetDouble(MVI_Bul4, way.m_distance);
    SetDouble(MVI_Bul5, way.m_bearing);
    SetDouble(MVI_Bul3, turn);
    SetDouble(MVI_Bul1, target.m_along);
    SetDouble(MVI_BulHz, target.m_across);
    // The alignment case has filled these two from its own differences, which must not be
    // overwritten.
    if (kind != C::ORIENTATE_Alignment) {
        const double sign = kind == C::ORIENTATE_North ? -1.0 : 1.0;  // by north the screen shows where the user stands
        // By north, a target 3 m north and 4 m east gives 3 and 4 in MVI_Bul1 and MVI_BulHz, but
        // -3 and -4 here.
        SetDouble(MVI_Bul10, target.m_along * sign);
        SetDouble(MVI_Bul9, target.m_across * sign);
    }
}

}  // namespace WP
