/*
 * Turns one object of a building model into a reference, from its profile data where they give a
 * body and otherwise from a mesh of its element, and keeps the element's box.
 */
#include "PCC_IfcConverter.h"

#include "API_Assert.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_IfcMesh.h"

namespace PCC {

std::unique_ptr<ReferenceI> IfcConverter::CreateReference(IfcObjectApi& object)
{
    IfcElementApiI* const element = object.GetElement();
    if (element == nullptr) {
        return nullptr;
    }
    std::unique_ptr<ReferenceI> reference;
    if (m_engine.OpenProfileData(&object)) {
        IfcProfileInstanceApiI* const instance = object.GetProfileInstance();
        ProfileDescriptionApiI* const description = instance != nullptr ? instance->GetProfileDescription() : nullptr;
        const bool isConsistent = VERIFY(description != nullptr);
        if (isConsistent) {
            reference = CreateProfileReference(*instance, *description);
        }
        // Data that were opened are released on both paths, so the return for a missing
        // description has to wait until after this call.
        m_engine.ReleaseProfileData(&object);
        // Without a description no mesh is tried either, and the box keeps its former values.
        if (!isConsistent) {
            return nullptr;
        }
    }
    if (reference == nullptr) {
        auto mesh = std::make_unique<IfcMesh>();
        mesh->SetIfcObjectId(object.GetUniqueId());
        if (mesh->Create(element)) {
            reference = std::move(mesh);
        }
    }
    IfcPointT minimum;
    IfcPointT maximum;
    element->GetBoundingBox(minimum, maximum);
    m_boxMinimum = {minimum[0], minimum[1], minimum[2]};
    m_boxMaximum = {maximum[0], maximum[1], maximum[2]};
    return reference;
}

}  // namespace PCC
