#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "DCW_Config.h"
#include "DCW_ControllerFactory.h"
#include "DCW_GpsSurvey.h"

namespace DCW::GPS {
namespace {

/// Makes the receiver known to the application as soon as this library is loaded.
class ControllerFactoryC : public ControllerFactoryI {
public:
    ControllerFactoryC() { ControllerFactoryContainerC::Instance()->RegisterGpsFactory(this); }
    ~ControllerFactoryC() override { ControllerFactoryContainerC::Instance()->Withdraw(this); }

    ConfigControllerC* CreateConfigController() override { return new ConfigControllerC(ABL::SystemStateC::SK_Gnss); }
    GUI::ControllerC* CreateSurveyController(PipelineModelC* model, ConfigModelC* config) override
    {
        return new GpsSurveyControllerC(model, config);
    }
};

const ControllerFactoryC factory;
const ABL::ControllerFactoryC<GpsSurveyControllerC, 8101> hostFactory;

}  // namespace
}  // namespace DCW::GPS
