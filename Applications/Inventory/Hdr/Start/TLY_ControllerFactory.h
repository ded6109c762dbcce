#pragma once

#include "API_Export.h"
#include "TLY_SensorFactories.h"

namespace TLY {

class ConfigControllerC;
class ConfigModelC;
class InventoryModelC;

class VELLOR_EXPORT ControllerFactoryI : public SensorFactoryI<InventoryModelC, ConfigModelC, ConfigControllerC> {};

/// The sensors that are there, one for the whole program.
class VELLOR_EXPORT ControllerFactoryContainerC : public SensorFactoriesC<ControllerFactoryI> {
public:
    static ControllerFactoryContainerC* Instance();

private:
    ControllerFactoryContainerC() = default;
};

}  // namespace TLY
