/*
 * Sets the sensor kind of the configuration and makes the model its own position source; a null
 * configuration is replaced by a new one.
 */
#include "STO_StoGpsStakeoutModel.h"

namespace STO::GPS {

StoGpsConfigModelC::StoGpsConfigModelC()
{
    constexpr int gnss = 1;
    SetSensorKind(gnss);
}

StoGpsConfigModelC::~StoGpsConfigModelC() = default;

StoGpsStakeoutModelC::StoGpsStakeoutModelC(StoGpsConfigModelC* config)
    : StakeoutModelC(config != nullptr ? config : new StoGpsConfigModelC)
{
    SetPositionSource(this);
}

StoGpsStakeoutModelC::~StoGpsStakeoutModelC() = default;

}  // namespace STO::GPS
