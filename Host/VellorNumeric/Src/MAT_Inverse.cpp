/*
 * Converts between positions and polar elements in the local grid: Inverse gets angles and
 * distances from two positions, Polar gets a position from a measurement, and OffsetTarget shifts
 * a target relative to the line of sight. They convert copies through BringToGrid before
 * computing, so the caller's input positions are not changed by the conversion. OffsetTarget takes
 * its direction from Inverse. The codes tell whether a result has a height or only plan
 * coordinates.
 */
#include "MAT_Inverse.h"

#include "ABL_GridConverter.h"
#include "MAT_Angle.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <cmath>

namespace MAT {

namespace {

bool HasPlan(const SDI::PositionC& position)
{
    return position.GetNumOfDimensions() >= 2;
}

// One dimension is a height alone, two are plan alone and three are both, so an odd count means
// that there is a height.
bool HasHeight(const SDI::PositionC& position)
{
    return position.GetNumOfDimensions() % 2 == 1;
}

/// What Inverse and Polar compute with. 0, or the code to answer.
int BringToGrid(SDI::PositionC& position)
{
    if (!HasPlan(position)) {
        return MAT_DataMissing;
    }
    return ABL::GridConverterC().ToLocalGrid(position) ? 0 : MAT_NotConvertible;
}

}  // namespace

double InverseC::GetDistance(int kind) const
{
    return kind == DK_Slope ? slopeDistance : horizontalDistance;
}

int Inverse(InverseC& result, const SDI::PositionC& from, const SDI::PositionC& to, double azimuthCorrection,
            double instrumentHeight, double reflectorHeight, double planScale)
{
    // Reset first, so that after an early return no values of an earlier call remain.
    result = InverseC();
    SDI::PositionC station = from;
    SDI::PositionC target = to;
    for (SDI::PositionC* position : {&station, &target}) {
        if (const int code = BringToGrid(*position); code != 0) {
            return code;
        }
    }
    const double dE = target.GetEasting() - station.GetEasting();
    const double dN = target.GetNorthing() - station.GetNorthing();
    const bool isSamePlace = dE == 0.0 && dN == 0.0;
    const bool hasHeights = HasHeight(station) && HasHeight(target);

    result.horizontalDistance = std::hypot(dE, dN);
    // Without a direction the angles keep their initial values, but the distances and the height
    // difference are still filled in.
    if (!isSamePlace) {
        result.azimuth = std::atan2(dE, dN);
        result.hz = result.azimuth - azimuthCorrection;
        AdjustAngle(result.azimuth);
        AdjustAngle(result.hz);
    }
    if (hasHeights) {
        result.heightDifference = target.GetHeight() - station.GetHeight();
        // From the instrument to the reflector, not between the ground points. With horizontal
        // distance 30, height difference 41.5, instrument height 1.5, reflector height 0 and scale
        // 1, the rise is 40, the slope distance 50 and v = atan2(30, 40), counted from the zenith.
        const double rise = result.heightDifference + reflectorHeight - instrumentHeight;
        result.slopeDistance = std::hypot(result.horizontalDistance, rise * planScale);
        if (!isSamePlace) {
            result.v = std::atan2(result.horizontalDistance, rise * planScale);
        }
    }
    if (isSamePlace) {
        return MAT_SamePlace;
    }
    return hasHeights ? MAT_3DSolution : MAT_2DSolution;
}

int Polar(const SDI::PositionC& station, const SDI::OPTMeasDataC& measurement, SDI::PositionC& out,
          double azimuthCorrection, double instrumentHeight)
{
    constexpr unsigned needed =
        SDI::OPTMeasDataC::VF_Hz | SDI::OPTMeasDataC::VF_V | SDI::OPTMeasDataC::VF_SlopeDistance;

    SDI::PositionC base = station;
    if (const int code = BringToGrid(base); code != 0) {
        return code;
    }
    if ((measurement.GetValidity() & needed) != needed) {
        return MAT_DataMissing;
    }
    const double azimuth = measurement.GetHz() + azimuthCorrection;
    // In face 2, V is beyond π and the sine negative; with Hz half a turn off, the point still
    // falls on the same side as in face 1.
    const double distance = measurement.GetSlopeDistance() * std::sin(measurement.GetV());
    const double height =
        HasHeight(base) ? base.GetHeight() + instrumentHeight + measurement.GetRise() - measurement.GetReflectorHeight()
                        : GMP::UNDEFINED;

    out.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    out.SetCoordinates(SDI::CoordinatePointC(base.GetNorthing() + distance * std::cos(azimuth),
                                             base.GetEasting() + distance * std::sin(azimuth), height));
    return HasHeight(base) ? MAT_3DSolution : MAT_2DSolution;
}

int OffsetTarget(const SDI::PositionC& in, double along, double across, double up, const SDI::OPTSetupDataC& station,
                 SDI::PositionC& out)
{
    if (in.IsEmpty()) {
        return MAT_DataMissing;
    }
    SDI::PositionC moved = in;
    // The station and a conversion are needed only for a shift in plan. With `up` alone the
    // position stays in its own reference system.
    if (along != 0.0 || across != 0.0) {
        InverseC sight;
        const int code =
            BringToGrid(moved) != 0 ? MAT_DataMissing : Inverse(sight, station.GetStationPosition(), moved);
        // A two-dimensional result is enough, since only the azimuth is used. A target at the
        // station's place gives no direction and is refused.
        if (code != MAT_2DSolution && code != MAT_3DSolution) {
            return MAT_DataMissing;
        }
        const double s = std::sin(sight.azimuth);
        const double c = std::cos(sight.azimuth);
        // Positive `across` is to the right as seen from the station. Looking east, along 2 and
        // across 1 change the northing by -1 and the easting by +2.
        moved.SetNorthing(moved.GetNorthing() + along * c - across * s);
        moved.SetEasting(moved.GetEasting() + along * s + across * c);
    }
    // Without a height, `up` is dropped and the call still succeeds.
    if (HasHeight(moved)) {
        moved.SetHeight(moved.GetHeight() + up);
    }
    out = moved;
    return 0;
}

}  // namespace MAT
