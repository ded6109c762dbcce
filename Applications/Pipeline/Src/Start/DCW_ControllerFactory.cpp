#include "DCW_ControllerFactory.h"

namespace DCW {

ControllerFactoryContainerC* ControllerFactoryContainerC::Instance()
{
    static ControllerFactoryContainerC container;
    return &container;
}

void ControllerFactoryContainerC::Withdraw(const ControllerFactoryI* factory)
{
    for (ControllerFactoryI** registered : {&m_pOptFactory, &m_pGpsFactory}) {
        if (*registered == factory) {
            *registered = nullptr;
        }
    }
}

}  // namespace DCW
