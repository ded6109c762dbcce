#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_PlaneVt.h"

namespace PCC {

/// An upright square over the plane's points, and an arrow to the positive side.
class PlaneVtDrawer : public CanvasDrawerT<PlaneVt> {
public:
    void DrawSurface() override;
};

}  // namespace PCC
