#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_HollowCylinder.h"

namespace PCC {

/// As a cylinder, outside and inside.
class HollowCylinderDrawer : public CanvasDrawerT<HollowCylinder> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
