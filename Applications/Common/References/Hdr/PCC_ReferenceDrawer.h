#pragma once

#include "PCC_ProjectionData.h"

namespace PCC {

/// Shows references of one kind on the map; this one shows nothing. Several references share a drawer: bind it right
/// before each call.
class ReferenceDrawer {
public:
    virtual ~ReferenceDrawer() = default;

    /// A reference of another kind leaves the drawer without one.
    virtual void SetReference(ReferenceI*) {}
    /// What belongs to the projection of one measured point.
    virtual void Draw(const ProjectionData&, const Point&) {}
    /// The whole reference.
    virtual void DrawSurface() {}
};

}  // namespace PCC
