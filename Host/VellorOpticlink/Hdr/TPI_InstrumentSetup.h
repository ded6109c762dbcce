#pragma once

#include "API_Export.h"
#include "SDI_OPTSetupData.h"

namespace TPI {

/// The station setup.
class VELLOR_EXPORT InstrumentSetupC : public SDI::OPTSetupDataC {
public:
    static constexpr int MAX_POINT_ID_SIZE = 16;

    InstrumentSetupC() = default;
    InstrumentSetupC(const SDI::OPTSetupDataC& setup) : SDI::OPTSetupDataC(setup) {}

    /// The setup in force; false when there is none, and this is then in ISS_NullState.
    bool Get();
    /// From then on Hz and positions are this station's; with neither id nor position there is no station any more.
    bool Activate();
    /// For whoever had changed it for a while: as Activate, and an instrument that is silent takes it over once it
    /// answers.
    void GiveBack();
};

}  // namespace TPI
