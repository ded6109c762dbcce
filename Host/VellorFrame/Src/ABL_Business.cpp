/*
 * Makes business objects by number: a factory enters itself in a shared registry when constructed
 * and leaves it when destroyed.
 */
#include "ABL_Business.h"

#include "ABL_BusinessFactory.h"
#include "ABL_Registry.h"

namespace ABL {
namespace {

RegistryT<BusinessFactoryI*>& Factories()
{
    // Not deleted, so that static factories destroyed at program end still find it.
    static auto& registry = *new RegistryT<BusinessFactoryI*>;
    return registry;
}

}  // namespace

BusinessFactoryI::BusinessFactoryI(unsigned id) : m_uId(id)
{
    Factories().Add(static_cast<int>(id), this);
}

BusinessFactoryI::~BusinessFactoryI()
{
    Factories().Remove(static_cast<int>(m_uId), this);
}

std::shared_ptr<BusinessI> CreateBusiness(int id)
{
    BusinessFactoryI* factory = Factories().Find(id);
    return factory != nullptr && factory->IsAvailable() ? factory->CreateShared() : nullptr;
}

}  // namespace ABL
