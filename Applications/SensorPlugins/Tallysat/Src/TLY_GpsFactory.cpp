/*
 * Defines two constant objects for the receiver's item controller, bound to SK_Gnss and 8001, with
 * names private to this source.
 */
#include "ABL_ControllerFactory.h"
#include "ABL_SystemState.h"
#include "TLY_Config.h"
#include "TLY_ControllerFactory.h"
#include "TLY_GpsSurvey.h"
#include "TLY_SensorFactory.h"

namespace TLY::GPS {
namespace {

const SensorFactoryC<ControllerFactoryI, ControllerFactoryContainerC, GpsSurveyControllerC, ABL::SystemStateC::SK_Gnss>
    factory;
const ABL::ControllerFactoryC<GpsSurveyControllerC, 8001> hostFactory;

}  // namespace
}  // namespace TLY::GPS
