/*
 * Finds the drawer that a reference brings along and ties it to the object to draw and to the
 * canvas. An element is first swapped for its geometry, whose drawer is the one that is used.
 */
#include "PCC_CanvasDrawer.h"

#include "PCC_IfcObject.h"

namespace PCC {

ReferenceI* GetDrawnReference(ReferenceI* reference)
{
    // A null reference comes back as null, which BindDrawer then reports.
    const auto* element = dynamic_cast<IfcObject*>(reference);
    return element == nullptr ? reference : element->GetReference().get();
}

std::shared_ptr<CanvasDrawer> BindDrawer(ReferenceI* reference, Canvas* canvas)
{
    ReferenceI* drawn = GetDrawnReference(reference);
    if (!VERIFY(drawn != nullptr)) {
        return nullptr;
    }
    auto drawer = std::dynamic_pointer_cast<CanvasDrawer>(drawn->GetDrawer());
    if (VERIFY(drawer != nullptr)) {
        drawer->SetReference(drawn);
        drawer->SetCanvas(canvas);
    }
    return drawer;
}

}  // namespace PCC
