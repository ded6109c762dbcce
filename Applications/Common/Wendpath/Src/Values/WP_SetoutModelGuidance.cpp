/*
 * Works out how the user gets from the actual point to the defined point. CalcGuidanceValues()
 * first fixes the bearing that guidance counts from, then the way to the defined point and the
 * difference of the two bearings. From these it derives the distances ahead and to the side, seen
 * from the instrument or from the user according to the orientation setting. Angles are in
 * radians, and results go back into the model as items.
 */
#include "API_Assert.h"
#include "GMAT_Angle.h"
#include "MAT_Angle.h"
#include "MAT_Sun.h"
#include "SDI_Position.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_Polar.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"
#include "WP_TimeOfDay.h"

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
    double angle = turn.GetDbl();
    if (turn.IsValid()) {
        VERIFY(MAT::AdjustAngle(angle, -pi, pi));
    }
    return angle;
}

RCL::DoubleC GetSunBearing(const GMP::Point3DC& place)
{
    SDI::PositionC position;
    position.SetCRS({SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric});
    // Northing comes first here, whereas the point holds the easting as X.
    position.SetCoordinates({place.GetY(), place.GetX(), place.GetZ()});
    double azimuth = 0.0;
    double convergence = 0.0;
    if (MAT::SunAzimuth(position, azimuth) != 0 || MAT::MeridianConvergence(position, convergence) != 0) {
        return {};  // better no guidance than one by north that says sun
    }
    // The azimuth counts from true north and the bearing from grid north; an azimuth of 180° with
    // a convergence of 2° gives 178°.
    return azimuth - convergence;
}

// Splits a distance into parts along and across a direction. For 10 m and a turn of 30° they are
// 8.66 m and 5 m; a negative turn gives a negative part across.
struct RelativeT {
    RCL::DoubleC m_along;
    RCL::DoubleC m_across;

    RelativeT(const RCL::DoubleC& distance, const RCL::DoubleC& turn)
        : m_along(distance.GetDbl() * std::cos(turn.GetDbl())), m_across(distance.GetDbl() * std::sin(turn.GetDbl()))
    {
    }
};

/// Bearing that the guidance counts from.
void Orientate(SetoutModelC& model, const C& settings, const GMP::Point3DC& station, const GMP::Point3DC& defined)
{
    const GMP::Point3DC point = model.GetPt3D(MVI_ActPnt);
    switch (settings.GetOrientation()) {
        case ORIENTATE_North:
            model.SetDouble(MVI_Bul7, 0.0);
            break;
        case ORIENTATE_Sun:
            model.SetDouble(MVI_Bul7, GetSunBearing(point));
            break;
        case ORIENTATE_LastPoint:
        case ORIENTATE_DesignPoint:
        case ORIENTATE_Point: {
            // No height is needed, as the bearing comes from the plan coordinates.
            const GMP::Point3DC known(model.GetDouble(MVI_KnwEst).GetDbl(), model.GetDouble(MVI_KnwNor).GetDbl(),
                                      GMP::UNDEFINED);
            model.SetStr(MVI_Bul12, settings.GetOrientationPointName());
            model.SetDouble(MVI_Bul7, WayT(point, known).m_bearing);
            break;
        }
        case ORIENTATE_Arrow: {
            // The last direction stays near the point and while the user stands: a small step says nothing.
            constexpr double near = 0.5;
            constexpr double walking = 0.1;
            const WayT walked(model.GetPt3D(MVI_PrvPnt), point);
            const double time =
                DelayedForXSeconds(model.GetDouble(MVI_ActPntTime).GetDbl(), model.GetDouble(MVI_PrvPntTime).GetDbl());
            // Both conditions must hold or the old bearing stays: the target is more than 0.5
            // away, and the step is longer than 0.1 times the elapsed time. After a time of 2 the
            // step must exceed 0.2.
            if (WayT(point, defined).m_distance > near && walked.m_distance > time * walking) {
                model.SetDouble(MVI_Bul7, walked.m_bearing);
            }
            break;
        }
        case ORIENTATE_Station:
            model.SetDouble(MVI_Bul7,
                            (model.IsOrientationReverse() ? WayT(station, defined) : WayT(defined, station)).m_bearing);
            break;
        case ORIENTATE_Alignment: {
            // A negative increment means that the user works against the alignment, so the bearing
            // is turned by half a circle. A tangent of 300° becomes 480° and is brought back to
            // 120°.
            const double turned = model.GetDouble(MVI_DefStaInc) < 0.0 ? pi : 0.0;
            const RCL::DoubleC bearing = model.GetDouble(MVI_ActTngCtl) + turned;
            model.SetDouble(MVI_Bul7, bearing > 2.0 * pi ? bearing - 2.0 * pi : bearing);
            break;
        }
        default:
            break;
    }
}

/// Distances grow away from the instrument; right is that of a user who looks at it.
void GuideFromStation(SetoutModelC& model, const GMP::Point3DC& station, const GMP::Point3DC& defined)
{
    const WayT toPoint(station, model.GetPt3D(MVI_ActPnt));
    const WayT toDefined(station, defined);
    // Positive if the point lies clockwise of the defined point as seen from the instrument. The
    // target is then on the right of a user who faces the instrument.
    const RCL::DoubleC turn = ReduceTurn(toPoint.m_bearing - toDefined.m_bearing);
    const RelativeT target(toDefined.m_distance, turn);
    const RelativeT self(toPoint.m_distance, turn);
    model.SetDouble(MVI_Bul3, turn);
    // With the instrument 50 m from the point and 48 m from the target on the same ray, this is 2,
    // MVI_Bul1 is -2 and MVI_Bul10 is 2.
    model.SetDouble(MVI_Bul4, toPoint.m_distance - toDefined.m_distance);
    model.SetDouble(MVI_Bul5, toDefined.m_bearing);
    // Two frames are in use. MVI_Bul1 and MVI_BulHz measure along and across the ray to the actual
    // point, MVI_Bul10 and MVI_Bul9 along and across the ray to the defined point.
    model.SetDouble(MVI_Bul1, target.m_along - toPoint.m_distance);
    model.SetDouble(MVI_BulHz, target.m_across);
    model.SetDouble(MVI_Bul10, self.m_along - toDefined.m_distance);
    model.SetDouble(MVI_Bul9, -self.m_across);
}

// Needs MVI_Bul8 to be up to date, because the turn is taken from it.
void GuideFromPoint(SetoutModelC& model, const WayT& way, short orientation)
{
    const RCL::DoubleC turn = ReduceTurn(model.GetDouble(MVI_Bul8));
    const RelativeT target(way.m_distance, turn);
    model.SetDouble(MVI_Bul3, turn);
    model.SetDouble(MVI_Bul4, way.m_distance);
    model.SetDouble(MVI_Bul5, way.m_bearing);
    model.SetDouble(MVI_Bul1, target.m_along);
    model.SetDouble(MVI_BulHz, target.m_across);
    if (orientation == ORIENTATE_Alignment) {
        const double sign = model.GetDouble(MVI_DefStaInc) < 0.0 ? -1.0 : 1.0;  // the user may walk back
        // Along an alignment the differences in chainage and offset replace the parts of the
        // straight way, so they follow a curved centreline.
        model.SetDouble(MVI_Bul10, model.GetDouble(MVI_DelSta) * sign);
        model.SetDouble(MVI_Bul9, model.GetDouble(MVI_DelHosPntStk) * sign);
    } else {
        const double sign =
            orientation == ORIENTATE_North ? -1.0 : 1.0;  // there the screen shows where the user stands
        // For a target 10 m away and 30° to the right, north gives -8.66 and -5, the other
        // settings 8.66 and 5.
        model.SetDouble(MVI_Bul10, target.m_along * sign);
        model.SetDouble(MVI_Bul9, target.m_across * sign);
    }
}

}  // namespace

// Run this after the actual or defined point has changed, since the results are stored and not
// worked out on reading.
void SetoutModelC::CalcGuidanceValues()
{
    const GMP::Point3DC point = GetPt3D(MVI_ActPnt);
    const GMP::Point3DC defined(GetDouble(MVI_DefEst).GetDbl(), GetDouble(MVI_DefNor).GetDbl(),
                                GetDouble(MVI_DefHgt).GetDbl());
    if (point.IsEmpty() || defined.IsEmpty()) {
        // Old guidance must not remain for a point that is gone. MVI_Bul7 is in the list too, so
        // the arrow loses its last direction.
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
    const short orientation = settings->GetOrientation();
    GMP::Point3DC station;
    if (orientation == ORIENTATE_Station) {
        road->GetStationPoint(station);
    }
    // Must come before MVI_Bul8 is set, which subtracts the bearing written here. With the target
    // at 90° and an orientation of 60°, MVI_Bul8 is 30°.
    Orientate(*this, *settings, station, defined);

    const WayT way(point, defined);
    SetDouble(MVI_ActDstPntDefPnt, way.m_distance);
    SetDouble(MVI_ActDirPntDefPnt, way.m_bearing);
    SetDouble(MVI_Bul8, way.m_bearing - GetDouble(MVI_Bul7));
    if (orientation != ORIENTATE_Station) {
        GuideFromPoint(*this, way, orientation);
    } else if (VERIFY(!IsGpsSensorActive())) {
        GuideFromStation(*this, station, defined);
    }
}

}  // namespace WP
