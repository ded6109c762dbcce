#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_IfcProfile.h"

namespace PCC {

/// The outline at the projected point; the outlines of both ends and the edges between them.
class ProfileDefDrawer : public CanvasDrawerT<IfcProfile> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
    void DrawSurface() override;
};

}  // namespace PCC
