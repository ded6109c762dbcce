#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Profiles.h"

namespace PCC {

/// All outlines, always in the selected layer.
class ProfilesDrawer : public CanvasDrawerT<Profiles> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
