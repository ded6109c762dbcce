/*
 * Maps the type of a reference to its drawer and hands the drawers out. AssignDrawer finds the
 * geometry to draw, gives it its drawer and goes down into composites. References of one kind
 * share the same drawer object, so whatever a drawer stores doesn't belong to one reference for
 * good.
 */
#include "PCC_ReferenceDrawerFactory.h"

#include "PCC_CircleDrawer.h"
#include "PCC_CylinderDrawer.h"
#include "PCC_HollowCylinderDrawer.h"
#include "PCC_HollowProfileDrawer.h"
#include "PCC_IfcMeshDrawer.h"
#include "PCC_NullDrawer.h"
#include "PCC_ProfileDefDrawer.h"
#include "PCC_ProfileDrawer.h"
#include "PCC_ProfilesDrawer.h"
#include "PCC_ReferenceCompositeDrawer.h"
#include "PCC_RoadLayer.h"
#include "PCC_RoadLayerDrawer.h"
#include "PCC_SurfaceDrawer.h"
#include "PCC_TunnelLayer.h"

namespace PCC {

ReferenceDrawerFactory::ReferenceDrawerFactory()
    : m_drawers{
          {typeid(HollowCylinder), std::make_shared<HollowCylinderDrawer>()},
          {typeid(Cylinder), std::make_shared<CylinderDrawer>()},
          {typeid(IfcProfile), std::make_shared<ProfileDefDrawer>()},
          {typeid(IfcMesh), std::make_shared<IfcMeshDrawer>()},
          {typeid(Surface), std::make_shared<SurfaceDrawer>()},
          {typeid(IfcHollowProfile), std::make_shared<HollowProfileDrawer>()},
          {typeid(Profile), std::make_shared<ProfileDrawer>()},
          {typeid(Profiles), std::make_shared<ProfilesDrawer>()},
          {typeid(Circle3D), std::make_shared<CircleDrawer>()},
          {typeid(RoadLayer), std::make_shared<RoadLayerDrawer>()},
          {typeid(TunnelLayer), std::make_shared<RoadLayerDrawer>()},
          {typeid(ReferenceComposite), std::make_shared<ReferenceCompositeDrawer>()},
      }
{
}

std::shared_ptr<ReferenceDrawer> ReferenceDrawerFactory::GetDrawer(const ReferenceI& reference) const
{
    // The lookup takes the exact dynamic type: a class derived from one in the map isn't found
    // under its base and gets a NullDrawer. The result is therefore not null for an unknown kind.
    const auto found = m_drawers.find(typeid(reference));
    return found == m_drawers.end() ? std::make_shared<NullDrawer>() : found->second;
}

void AssignDrawer(ReferenceI* reference, const ReferenceDrawerFactory& factory)
{
    ReferenceI* drawn = GetDrawnReference(reference);
    if (VERIFY(drawn != nullptr)) {
        drawn->SetDrawer(factory.GetDrawer(*drawn));
    }
    // A null pointer fails the cast, which ends the recursion. A composite has its own drawer by
    // now, and nested ones are reached through their children.
    if (const auto* composite = dynamic_cast<const ReferenceComposite*>(drawn)) {
        for (const auto& child : composite->GetChildren()) {
            AssignDrawer(child.get(), factory);
        }
    }
}

}  // namespace PCC
