#pragma once

#include "API_Export.h"
#include "TLY_SensorFactories.h"

namespace DCW {

class ConfigControllerC;
class ConfigModelC;
class PipelineModelC;

class VELLOR_EXPORT ControllerFactoryI : public TLY::SensorFactoryI<PipelineModelC, ConfigModelC, ConfigControllerC> {};

/// The sensors that are there, one for the whole program.
class VELLOR_EXPORT ControllerFactoryContainerC : public TLY::SensorFactoriesC<ControllerFactoryI> {
public:
    static ControllerFactoryContainerC* Instance();

private:
    ControllerFactoryContainerC() = default;
};

}  // namespace DCW
