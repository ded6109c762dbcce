#pragma once

#include "API_Assert.h"
#include "PCC_Canvas.h"
#include "PCC_ReferenceDrawer.h"

#include <memory>

namespace PCC {

/// Draws references on a canvas: the projection of a point into its selected layer, the whole reference as free items.
class CanvasDrawer : public ReferenceDrawer {
public:
    void SetCanvas(Canvas* canvas) { m_canvas = canvas; }

protected:
    Canvas* m_canvas = nullptr;
};

/// A drawer for one kind of reference.
template <class ReferenceT>
class CanvasDrawerT : public CanvasDrawer {
public:
    void SetReference(ReferenceI* reference) override { m_pReference = dynamic_cast<ReferenceT*>(reference); }

protected:
    bool IsReady() const { return VERIFY(m_pReference != nullptr) && VERIFY(m_canvas != nullptr); }
    /// Also for free items.
    bool IsMapReady() const { return IsReady() && VERIFY(m_canvas->m_pDM != nullptr); }
    /// Not when the user doesn't want to see primitives.
    bool CanDrawPrimitive() const { return IsMapReady() && m_canvas->m_Options.ShowPrimitives; }

    ReferenceT* m_pReference = nullptr;
};

/// What stands for a reference on the map: the geometry of an element of the building model, else the reference itself.
ReferenceI* GetDrawnReference(ReferenceI* reference);

/// The reference's own drawer, bound to it and to the canvas. Null, and reported, when it has none that draws there.
std::shared_ptr<CanvasDrawer> BindDrawer(ReferenceI* reference, Canvas* canvas);

}  // namespace PCC
