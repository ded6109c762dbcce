#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Cone.h"

namespace PCC {

/// Circle at the projected point; end circles, lines between them, and the axis.
class ConeDrawer : public CanvasDrawerT<Cone> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
