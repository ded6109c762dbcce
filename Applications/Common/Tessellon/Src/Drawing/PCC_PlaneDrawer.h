#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Plane.h"

namespace PCC {

/// The triangle of the plane's points, and an arrow to the positive side.
class PlaneDrawer : public CanvasDrawerT<Plane> {
public:
    void DrawSurface() override;
};

}  // namespace PCC
