/*
 * Adapts the road loader to tunnels by overriding how a layer is loaded and how the layer object
 * is created.
 */
#pragma once

#include "WP_RoadLoader.h"

namespace WPT {

/// Reads tunnels.
class TunnelLoaderC : public WP::RoadLoaderC {
public:
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& layer, const char* path,
                                             bool withLines) const override;

protected:
    RCL::LayerC* CreateLayer() const override;
};

}  // namespace WPT
