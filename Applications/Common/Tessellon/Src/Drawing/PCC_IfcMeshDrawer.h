#pragma once

#include "PCC_CanvasDrawer.h"
#include "PCC_IfcMesh.h"

namespace PCC {

/// The face nearest to the measured point, and its normal.
class IfcMeshDrawer : public CanvasDrawerT<IfcMesh> {
public:
    void Draw(const ProjectionData& projection, const Point& point) override;
};

}  // namespace PCC
