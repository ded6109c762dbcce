/*
 * Sets up the road library for this application. Open registers the configuration and its models
 * with the library's shared containers, and Close empties these again. MethodsC holds the setout
 * methods, and this list decides which setout types are supported.
 */
#include "RDT_Config.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "RDT_LayerMethods.h"
#include "RDT_LineMethod.h"
#include "RDT_RoadModel.h"
#include "RDT_SlopeMethod.h"
#include "RDT_TaskModel.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_OptInformation.h"
#include "WP_RoadConfigController.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutType.h"

namespace RDT {

MethodsC::MethodsC()
{
    for (WP::SetoutMethodI* const method : std::initializer_list<WP::SetoutMethodI*>{
             new LineMethodC(WP::SO_StakeStringline), new LineMethodC(WP::SO_CheckStringline), new SlopeMethodC,
             new StakeLayerMethodC, new CheckLayerMethodC}) {
        VERIFY(AddSetoutMethod(method));
    }
}

void ConfigC::Open()
{
    WP::ConfigContainerC& configs = *WP::ConfigContainerC::Instance();
    WP::ModelManagerC& models = *WP::ModelManagerC::Instance();
    VERIFY(configs.AddConfig(new ConfigC));
    auto* const settings = new WP::RoadConfigModelC;
    VERIFY(models.AddModel(settings, WP::MODEL_RoadConfig));
    // Loads the stored settings once the model is registered.
    settings->LoadConfigData();
    VERIFY(models.AddModel(new TaskModelC, WP::MODEL_ObjectWizard));
    VERIFY(models.AddModel(new RoadModelC, WP::MODEL_Road));
}

void ConfigC::Close()
{
    // Models go before the configuration, the reverse of the order in Open.
    WP::ModelManagerC::Cleanup();
    WP::ConfigContainerC::Cleanup();
    WP::OptInformationC::Cleanup();
}

unsigned ConfigC::GetApplicationId() const
{
    return ODM::DbApplicationC::AT_Wendpath;
}

unsigned ConfigC::GetModelId(ModelKindT kind) const
{
    // Anything but the road configuration falls back to the object wizard's model.
    return kind == MK_RoadConfig ? WP::MODEL_RoadConfig : WP::MODEL_ObjectWizard;
}

GUI::ControllerC* ConfigC::CreateConfigurationController(int options)
{
    return new WP::RoadConfigControllerC(static_cast<unsigned>(options));
}

bool ConfigC::HasSetoutType(int setoutType) const
{
    return m_methods.GetSetoutMethodById(setoutType) != nullptr;
}

}  // namespace RDT
