#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_PlaneHz.h"

namespace PCC {

/// Three arrows at the plane's point: east, north, and to the positive side.
class PlaneHzDrawer : public CanvasDrawerT<PlaneHz> {
public:
    void DrawSurface() override;
};

}  // namespace PCC
