#pragma once

#include "ABL_SystemState.h"

namespace GUI {
class ControllerC;
}

namespace TLY {

/// Makes a sensor known to its application as soon as the sensor's plug-in is loaded: one object in each of them.
/// @tparam FactoryT the application's SensorFactoryI
/// @tparam ContainerT the application's SensorFactoriesC
/// @tparam sensorKind of ABL::SystemStateC
template <class FactoryT, class ContainerT, class SurveyT, int sensorKind>
class SensorFactoryC : public FactoryT {
public:
    SensorFactoryC()
    {
        if constexpr (sensorKind == ABL::SystemStateC::SK_Opt) {
            ContainerT::Instance()->RegisterOptFactory(this);
        } else {
            ContainerT::Instance()->RegisterGpsFactory(this);
        }
    }
    ~SensorFactoryC() override { ContainerT::Instance()->Withdraw(this); }

    typename FactoryT::ConfigControllerT* CreateConfigController() override
    {
        return new typename FactoryT::ConfigControllerT(sensorKind);
    }
    GUI::ControllerC* CreateSurveyController(typename FactoryT::ModelT* model,
                                             typename FactoryT::ConfigModelT* config) override
    {
        const bool isOwn = config != nullptr && config->GetSensorKind() == sensorKind;
        return new SurveyT(model, isOwn ? config : nullptr);
    }
};

}  // namespace TLY
