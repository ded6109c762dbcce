#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "DCW_Config.h"
#include "DCW_ControllerFactory.h"
#include "DCW_OptSurvey.h"

namespace DCW::OPT {
namespace {

/// Makes the total station known to the application as soon as this library is loaded.
class ControllerFactoryC : public ControllerFactoryI {
public:
    ControllerFactoryC() { ControllerFactoryContainerC::Instance()->RegisterOptFactory(this); }
    ~ControllerFactoryC() override { ControllerFactoryContainerC::Instance()->Withdraw(this); }

    ConfigControllerC* CreateConfigController() override { return new ConfigControllerC(ABL::SystemStateC::SK_Opt); }
    GUI::ControllerC* CreateSurveyController(PipelineModelC* model, ConfigModelC* config) override
    {
        return new OptSurveyControllerC(model, config);
    }
};

const ControllerFactoryC factory;
const ABL::ControllerFactoryC<OptSurveyControllerC, 8102> hostFactory;

}  // namespace
}  // namespace DCW::OPT
