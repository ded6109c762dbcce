#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_IfcHollowProfile.h"

namespace PCC {

/// As a profile, outside and inside.
class HollowProfileDrawer : public CanvasDrawerT<IfcHollowProfile> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
