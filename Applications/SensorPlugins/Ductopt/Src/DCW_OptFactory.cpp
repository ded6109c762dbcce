/*
 * Defines two constant objects for the total station's pipeline controller, bound to SK_Opt and
 * 8102; the unnamed namespace keeps their names private to this source.
 */
#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "DCW_Config.h"
#include "DCW_ConfigModel.h"
#include "DCW_ControllerFactory.h"
#include "DCW_OptSurvey.h"
#include "TLY_SensorFactory.h"

namespace DCW::OPT {
namespace {

const TLY::SensorFactoryC<ControllerFactoryI, ControllerFactoryContainerC, OptSurveyControllerC,
                          ABL::SystemStateC::SK_Opt>
    factory;
const ABL::ControllerFactoryC<OptSurveyControllerC, 8102> hostFactory;

}  // namespace
}  // namespace DCW::OPT
