#pragma once

#include "API_Export.h"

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

/// The sensors that are there, one for the whole program. Null is no sensor.
class VELLOR_EXPORT ControllerFactoryContainerC {
public:
    static ControllerFactoryContainerC* Instance();

    void RegisterOptFactory(ControllerFactoryI* factory) { m_pOptFactory = factory; }
    void RegisterGpsFactory(ControllerFactoryI* factory) { m_pGpsFactory = factory; }
    ControllerFactoryI* GetOptFactory() const { return m_pOptFactory; }
    ControllerFactoryI* GetGpsFactory() const { return m_pGpsFactory; }
    void Withdraw(const ControllerFactoryI* factory);  ///< unless another one has taken its place

private:
    ControllerFactoryContainerC() = default;

    ControllerFactoryI* m_pOptFactory = nullptr;
    ControllerFactoryI* m_pGpsFactory = nullptr;
};

}  // namespace DCW
