#pragma once

#include "API_Export.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"

namespace TPI {

/// Scale and atmosphere corrections.
class VELLOR_EXPORT CorrectionC : public SDI::OPTCorrectionC {
public:
    CorrectionC() = default;
    CorrectionC(const SDI::OPTCorrectionC& correction) : SDI::OPTCorrectionC(correction) {}

    bool Get();
    bool Activate();
    /// As Activate, and an instrument that is silent takes it over once it answers.
    void PutInForce();
};

/// The instrument's errors.
class VELLOR_EXPORT CalibrationC : public SDI::OPTCalibrationC {
public:
    CalibrationC() = default;
    CalibrationC(const SDI::OPTCalibrationC& calibration) : SDI::OPTCalibrationC(calibration) {}

    bool Get();
};

}  // namespace TPI
