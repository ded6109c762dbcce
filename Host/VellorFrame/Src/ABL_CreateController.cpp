/*
 * Makes controllers by number: a factory object registers its maker function for as long as it
 * lives, and CreateController calls the one found.
 */
#include "ABL_CreateController.h"

#include "ABL_ControllerFactory.h"
#include "ABL_Registry.h"

namespace ABL {
namespace {

RegistryT<ControllerFactoryBaseC::MakerT>& Makers()
{
    static auto& registry = *new RegistryT<ControllerFactoryBaseC::MakerT>;
    return registry;
}

}  // namespace

ControllerFactoryBaseC::ControllerFactoryBaseC(int id, MakerT make) : m_iId(id), m_pMake(make)
{
    Makers().Add(id, make);
}

ControllerFactoryBaseC::~ControllerFactoryBaseC()
{
    Makers().Remove(m_iId, m_pMake);
}

GUI::ControllerC* CreateController(int id)
{
    const ControllerFactoryBaseC::MakerT make = Makers().Find(id);
    // Null when no maker is found, so callers must check.
    return make != nullptr ? make() : nullptr;
}

}  // namespace ABL
