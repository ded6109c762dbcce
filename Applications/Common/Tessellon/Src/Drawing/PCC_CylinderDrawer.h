#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Cylinder.h"

namespace PCC {

/// Circle at the projected point; end circles and lines between them.
class CylinderDrawer : public CanvasDrawerT<Cylinder> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
