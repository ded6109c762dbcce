/*
 * Holds the single container of controller factories, built at the first call.
 */
#include "DCW_ControllerFactory.h"

namespace DCW {

ControllerFactoryContainerC* ControllerFactoryContainerC::Instance()
{
    static ControllerFactoryContainerC container;
    return &container;
}

}  // namespace DCW
