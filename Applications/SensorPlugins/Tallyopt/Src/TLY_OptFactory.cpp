#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "TLY_Config.h"
#include "TLY_ControllerFactory.h"
#include "TLY_OptSurvey.h"

namespace TLY::OPT {
namespace {

/// Makes the total station known to the application as soon as this library is loaded.
class ControllerFactoryC : public ControllerFactoryI {
public:
    ControllerFactoryC() { ControllerFactoryContainerC::Instance()->RegisterOptFactory(this); }
    ~ControllerFactoryC() override { ControllerFactoryContainerC::Instance()->Withdraw(this); }

    ConfigControllerC* CreateConfigController() override { return new ConfigControllerC(ABL::SystemStateC::SK_Opt); }
    GUI::ControllerC* CreateSurveyController(InventoryModelC* model, ConfigModelC* config) override
    {
        return new OptSurveyControllerC(model, config);
    }
};

const ControllerFactoryC factory;
const ABL::ControllerFactoryC<OptSurveyControllerC, 8002> hostFactory;

}  // namespace
}  // namespace TLY::OPT
