/*
 * Gives the configuration sensor kind 2 and makes the model its own position source, so that the
 * standpoint is asked of the same object.
 */
#include "STO_OptStakeoutModel.h"

namespace STO::OPT {

OptConfigModelC::OptConfigModelC()
{
    constexpr int totalStation = 2;
    SetSensorKind(totalStation);
}

OptConfigModelC::~OptConfigModelC() = default;

OptStakeoutModelC::OptStakeoutModelC(OptConfigModelC* config)
    : StakeoutModelC(config != nullptr ? config : new OptConfigModelC)
{
    SetPositionSource(this);
}

OptStakeoutModelC::~OptStakeoutModelC() = default;

}  // namespace STO::OPT
