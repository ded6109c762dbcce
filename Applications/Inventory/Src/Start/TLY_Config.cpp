#include "TLY_Config.h"

#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "TLY_Texts.h"

namespace TLY {

ConfigControllerC::ConfigControllerC(int sensorKind) : AppConfigControllerC(TEXTS)
{
    constexpr int title = 3;
    constexpr unsigned version = 1;
    auto* model = new ConfigModelC;
    model->SetApplicationId(TEXTS);
    model->SetConfigurationId(sensorKind == ABL::SystemStateC::SK_Opt ? 1 : 2);
    model->SetVersion(version);
    model->SetSensorKind(sensorKind);
    model->SetTitle(StringC(TEXTS, title));
    VERIFY(SetModel(model) && LoadConfigData());
}

ConfigModelC* ConfigControllerC::GetModel() const
{
    return static_cast<ConfigModelC*>(AppConfigControllerC::GetModel());
}

}  // namespace TLY
