#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Triangle.h"

namespace PCC {

/// The perpendiculars from the projected point to the edges.
class TriangleDrawer : public CanvasDrawerT<Triangle> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
};

}  // namespace PCC
