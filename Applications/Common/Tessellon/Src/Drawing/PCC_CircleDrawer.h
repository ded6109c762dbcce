#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Circle3D.h"

namespace PCC {

/// The circle, also for a projected point.
class CircleDrawer : public CanvasDrawerT<Circle3D> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
