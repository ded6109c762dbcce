/*
 * Defines two constant objects for the total station's item controller, bound to SK_Opt and 8002,
 * with names private to this source.
 */
#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "TLY_Config.h"
#include "TLY_ControllerFactory.h"
#include "TLY_OptSurvey.h"
#include "TLY_SensorFactory.h"

namespace TLY::OPT {
namespace {

const SensorFactoryC<ControllerFactoryI, ControllerFactoryContainerC, OptSurveyControllerC, ABL::SystemStateC::SK_Opt>
    factory;
const ABL::ControllerFactoryC<OptSurveyControllerC, 8002> hostFactory;

}  // namespace
}  // namespace TLY::OPT
