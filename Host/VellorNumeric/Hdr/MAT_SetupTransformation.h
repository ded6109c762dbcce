#pragma once

#include "API_Export.h"

namespace SDI {
class OPTSetupDataC;
class PositionC;
}  // namespace SDI

namespace MAT {

/// Coordinate correction of a setup, applied to station and target before `Inverse`. Setups are in the grid here, so
/// there is nothing to correct.
class VELLOR_EXPORT SetupTransformationC {
public:
    explicit SetupTransformationC(const SDI::OPTSetupDataC& setup);

    void Apply(SDI::PositionC& position) const;
};

}  // namespace MAT
