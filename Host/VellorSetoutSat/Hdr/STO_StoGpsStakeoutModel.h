#pragma once

#include "API_Export.h"
#include "GBL_SurveyModel.h"
#include "STO_ConfigModel.h"
#include "STO_StakeoutModel.h"

namespace STO::GPS {

class VELLOR_EXPORT StoGpsConfigModelC : public ConfigModelC {
public:
    StoGpsConfigModelC();
    ~StoGpsConfigModelC() override;
};

/// One for the whole application. GetCurrentPosition is in WGS84; the calculator has the position in the job's grid.
class VELLOR_EXPORT StoGpsStakeoutModelC : public StakeoutModelC, public GBL::SurveyModelC {
public:
    explicit StoGpsStakeoutModelC(StoGpsConfigModelC* config);
    ~StoGpsStakeoutModelC() override;
};

}  // namespace STO::GPS
