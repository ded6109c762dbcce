#pragma once

#include "API_Export.h"
#include "GMP_Undefined.h"
#include "MAT_Result.h"

namespace SDI {
class OPTCorrectionC;
class OPTMeasDataC;
class OPTSetupDataC;
class PositionC;
}  // namespace SDI

/// Solvers for the place of a total station. At most 10 targets, and every array of results has 10 entries. They
/// answer MAT_OneSolution, MAT_TwoSolutions, or why there is none; then nothing has been written. Residuals are
/// measured − computed, in metres and radians; an entry that was not observed keeps its value.
namespace MAT {

struct ResidualValue {
    double value = GMP::UNDEFINED;
    short outlier = 0;  ///< 0 or 1
};

enum SolveFlagT { SF_Position = 1, SF_Orientation = 2, SF_Scale = 4, SF_HeightOnly = 8 };

/// Least squares on directions and distances. The stations come in with the place, the setups with the orientation in
/// force; without SF_Position the station stays there. The seconds are written for MAT_TwoSolutions only.
VELLOR_EXPORT int SolveFreeStation(SDI::PositionC& station1, SDI::PositionC& station2, SDI::OPTSetupDataC& setup1,
                                   SDI::OPTSetupDataC& setup2, ResidualValue* direction, ResidualValue* distance,
                                   double* east, double* east2, double* north, double* north2, double& scale,
                                   const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n,
                                   const SDI::OPTCorrectionC& correction, const SDI::OPTSetupDataC& oldSetup,
                                   double tolerance, int flags, int robust, int = 1, int = 1);

/// Height of the station's ground point. The plan coordinates of `station` stay, and may be anywhere.
VELLOR_EXPORT int SolveHeightTransfer(SDI::PositionC& station, ResidualValue* height,
                                      const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known,
                                      unsigned short n, const SDI::OPTCorrectionC& correction,
                                      const SDI::OPTSetupDataC& oldSetup, double tolerance, int robust, int = 1,
                                      int = 1);

/// Plan similarity of the measured onto the known points, or with SF_HeightOnly the height alone. `heightWeighting`:
/// 0 by 1/distance, 1 by its square.
VELLOR_EXPORT int SolveHelmert(SDI::PositionC& station, SDI::OPTSetupDataC& setup, ResidualValue* direction,
                               ResidualValue* distance, ResidualValue* height, double* east, double* north,
                               double& scale, const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n,
                               const SDI::OPTSetupDataC& oldSetup, int flags, int heightWeighting);

}  // namespace MAT
