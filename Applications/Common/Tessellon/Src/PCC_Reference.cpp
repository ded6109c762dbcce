/*
 * Defaults for references: a drawer from the start, and no section unless a derived class makes
 * one.
 */
#include "PCC_Reference.h"

#include "PCC_ReferenceDrawer.h"

namespace PCC {

ReferenceI::ReferenceI() : m_pDrawer(std::make_shared<ReferenceDrawer>()) {}

std::shared_ptr<ReferenceI> ReferenceI::CreateSection(const Point&, const Point&, double)
{
    return nullptr;
}

// The drawer is used at once, so it must not be null.
void ReferenceI::SetDrawer(std::shared_ptr<ReferenceDrawer> drawer)
{
    m_pDrawer = std::move(drawer);
    m_pDrawer->SetReference(this);
}

}  // namespace PCC
