#pragma once

#include "API_Export.h"
#include "MAT_StakeCalculator.h"

namespace GSV {

/// The guidance panel beside the map: shows what the calculator holds and marks valid.
class VELLOR_EXPORT NavigationViewManagerC {
public:
    MAT::StakeCalculatorC* GetStakeCalculator() const { return &m_calculator; }

private:
    mutable MAT::StakeCalculatorC m_calculator;
};

}  // namespace GSV
