#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "TLY_Config.h"
#include "TLY_ControllerFactory.h"
#include "TLY_GpsSurvey.h"

namespace TLY::GPS {
namespace {

/// Makes the receiver known to the application as soon as this library is loaded.
class ControllerFactoryC : public ControllerFactoryI {
public:
    ControllerFactoryC() { ControllerFactoryContainerC::Instance()->RegisterGpsFactory(this); }
    ~ControllerFactoryC() override { ControllerFactoryContainerC::Instance()->Withdraw(this); }

    ConfigControllerC* CreateConfigController() override { return new ConfigControllerC(ABL::SystemStateC::SK_Gnss); }
    GUI::ControllerC* CreateSurveyController(InventoryModelC* model, ConfigModelC* config) override
    {
        return new GpsSurveyControllerC(model, config);
    }
};

const ControllerFactoryC factory;
const ABL::ControllerFactoryC<GpsSurveyControllerC, 8001> hostFactory;

}  // namespace
}  // namespace TLY::GPS
