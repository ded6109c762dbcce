/*
 * Loads a layer through the base class and, if it is a tunnel layer, adds its profile attributes
 * and superelevations.
 */
#include "WPT_TunnelLoader.h"

#include "API_Log.h"
#include "ODM_DbError.h"
#include "WPT_TunnelLayer.h"

namespace WPT {

GMP::RefCountPtrC<RCL::LayerC> TunnelLoaderC::LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& feature,
                                                        const char* path, bool withLines) const
{
    auto layer = RoadLoaderC::LoadLayer(job, feature, path, withLines);
    const auto tunnel = layer.Cast<TunnelLayerC>();
    // A null layer or one of another type is returned as it came.
    if (!tunnel.IsNull()) {
        try {
            tunnel->ReadProfileAttributes(feature);
            // LoadSuperElevations asserts a centreline, so a layer without one goes without
            // superelevations.
            if (!tunnel->GetCentreline().IsNull()) {
                tunnel->LoadSuperElevations(job);
            }
        } catch (const ODM::DbErrorC& error) {
            API::Log(nullptr, 6, "Tunnel %u can't be read: %s", feature.GetUniqueId(), error.what());
            return {};  // its profiles might stand wrong
        }
    }
    return layer;
}

RCL::LayerC* TunnelLoaderC::CreateLayer() const
{
    return new TunnelLayerC;
}

}  // namespace WPT
