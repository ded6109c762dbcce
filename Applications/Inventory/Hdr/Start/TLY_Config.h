#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"

namespace TLY {

/// Settings of a sensor: so far what the host keeps for each application, nothing of the inventory's own.
class VELLOR_EXPORT ConfigModelC : public ABL::AppConfigModelC {};

/// Made by each sensor with a model that has the stored settings.
class VELLOR_EXPORT ConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// @param sensorKind of ABL::SystemStateC
    explicit ConfigControllerC(int sensorKind);

    ConfigModelC* GetModel() const;
};

}  // namespace TLY
