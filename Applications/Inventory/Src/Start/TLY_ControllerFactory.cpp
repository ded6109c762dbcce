/*
 * Hands out one container, created on the first call and shared by all callers.
 */
#include "TLY_ControllerFactory.h"

namespace TLY {

ControllerFactoryContainerC* ControllerFactoryContainerC::Instance()
{
    static ControllerFactoryContainerC container;
    return &container;
}

}  // namespace TLY
