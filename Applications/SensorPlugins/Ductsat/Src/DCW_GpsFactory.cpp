/*
 * Defines two constant objects for the receiver's pipeline controller, bound to SK_Gnss and 8101;
 * no code here calls them, they are just constructed.
 */
#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "DCW_Config.h"
#include "DCW_ConfigModel.h"
#include "DCW_ControllerFactory.h"
#include "DCW_GpsSurvey.h"
#include "TLY_SensorFactory.h"

namespace DCW::GPS {
namespace {

const TLY::SensorFactoryC<ControllerFactoryI, ControllerFactoryContainerC, GpsSurveyControllerC,
                          ABL::SystemStateC::SK_Gnss>
    factory;
const ABL::ControllerFactoryC<GpsSurveyControllerC, 8101> hostFactory;

}  // namespace
}  // namespace DCW::GPS
