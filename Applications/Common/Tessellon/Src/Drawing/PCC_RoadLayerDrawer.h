#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_WendpathLayer.h"

namespace PCC {

/// Shows the design cross section that a point was compared with, of roads and tunnels.
class RoadLayerDrawer : public CanvasDrawerT<WendpathLayerI> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
};

}  // namespace PCC
