#pragma once

#include "RCL_Loader.h"
#include "WP_ElementIdentity.h"
#include "WP_RoadStringline.h"

namespace WP {

/// Reads road designs with the settings of the active road configuration.
class RoadLoaderC : public RCL::LoaderC {
public:
    GMP::RefCountPtrC<RCL::StringlineC> LoadStringline(ODM::DbDatabaseC* job, const char* path,
                                                       const ODM::DbFeatureRefC& feature, unsigned kind) const override;
    GMP::RefCountPtrC<RCL::LayerC> LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& layer, const char* path,
                                             bool withLines) const override;
    /// For lines and slopes of the user's own: a layer with nothing but a line of the data job, if there is one.
    virtual GMP::RefCountPtrC<RCL::LayerC> CreateAditionalLayer();

    // A line of any job, which the identity must name. Null when it can't be read.
    GMP::RefCountPtrC<RoadStringlineC> LoadStringlineFromJob(const ElementIdentityC& id,
                                                             const ODM::DbFeatureRefC& feature) const;
    GMP::RefCountPtrC<RoadStringlineC> LoadStringlineFromJob(const ElementIdentityC& id) const;

protected:
    RCL::LayerC* CreateLayer() const override;
    RCL::StringlineC* CreateStringline(unsigned kind) const override;
    RCL::DoubleC GetChordLength() const override;
    /// The line that the chainages of a layer count on. Invalid when there is none.
    virtual ElementIdentityC DetermineChainageStringlineId(const GMP::RefCountPtrC<RCL::LayerC>& layer) const;
};

/// The job's folder, with a separator at its end.
bool GetJobFilePath(StringC& path, const ODM::DbDatabaseC* job);

}  // namespace WP
