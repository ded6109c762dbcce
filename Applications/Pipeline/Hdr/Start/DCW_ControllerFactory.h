#pragma once

#include "API_Export.h"
#include "TLY_SensorFactories.h"

namespace GUI {
class ControllerC;
}

namespace DCW {

class ConfigControllerC;
class ConfigModelC;
class PipelineModelC;

/// What a sensor's plug-in offers. Its one object registers itself when the plug-in is loaded, and its destructor has
/// to take it out again.
class VELLOR_EXPORT ControllerFactoryI {
public:
    virtual ~ControllerFactoryI() = default;

    // New ones, the caller's.
    virtual ConfigControllerC* CreateConfigController() = 0;
    virtual GUI::ControllerC* CreateSurveyController(PipelineModelC* model, ConfigModelC* config) = 0;
};

/// The sensors that are there, one for the whole program.
class VELLOR_EXPORT ControllerFactoryContainerC : public TLY::SensorFactoriesC<ControllerFactoryI> {
public:
    static ControllerFactoryContainerC* Instance();

private:
    ControllerFactoryContainerC() = default;
};

}  // namespace DCW
