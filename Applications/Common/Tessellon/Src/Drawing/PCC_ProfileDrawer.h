#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_Profile.h"

namespace PCC {

/// The outline, always in the selected layer.
class ProfileDrawer : public CanvasDrawerT<Profile> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
