#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_ReferenceComposite.h"

namespace PCC {

/// Lets the drawers of the children draw: of the one that a point was projected on, or of all.
class ReferenceCompositeDrawer : public CanvasDrawerT<ReferenceComposite> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
