#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"
#include "MAT_Result.h"

namespace SDI {
class OPTMeasDataC;
class OPTSetupDataC;
class PositionC;
}  // namespace SDI

namespace MAT {

enum DistanceKindT { DK_Horizontal = 0, DK_Slope = 4 };

/// Where to turn the telescope, and how far it is; undefined where not computed.
class VELLOR_EXPORT InverseC {
public:
    double GetDistance(int kind) const;

    double azimuth = GMP::UNDEFINED;  ///< grid bearing
    double hz = GMP::UNDEFINED;       ///< what the instrument is turned to
    double v = GMP::UNDEFINED;        ///< from the zenith, tilting axis to reflector
    double slopeDistance = GMP::UNDEFINED;
    double horizontalDistance = GMP::UNDEFINED;
    double heightDifference = GMP::UNDEFINED;  ///< between the ground points
};

/// MAT_3DSolution; MAT_2DSolution when a height is missing; MAT_SamePlace: distances are valid, directions are not;
/// MAT_DataMissing without plan coordinates. Who aims gives the scale between ground and grid, OPTMeasDataC's plan
/// scale, or misses by centimetres where it is steep.
VELLOR_EXPORT int Inverse(InverseC& result, const SDI::PositionC& from, const SDI::PositionC& to,
                          double azimuthCorrection = 0.0, double instrumentHeight = 0.0, double reflectorHeight = 0.0,
                          double planScale = 1.0);

/// The way back: sets coordinates and coordinate system of `out`, nothing else. MAT_2DSolution for a station without
/// height.
VELLOR_EXPORT int Polar(const SDI::PositionC& station, const SDI::OPTMeasDataC& measurement, SDI::PositionC& out,
                        double azimuthCorrection, double instrumentHeight);

/// `in` moved along the line of sight (positive: away from the station), across it (positive: right) and up. 0, or
/// MAT_DataMissing.
VELLOR_EXPORT int OffsetTarget(const SDI::PositionC& in, double along, double across, double up,
                               const SDI::OPTSetupDataC& station, SDI::PositionC& out);

}  // namespace MAT
