#pragma once

#include "API_Export.h"
#include "RCL_Collection.h"
#include "RCL_Dtm.h"
#include "RCL_Layer.h"

namespace ODM {
class DbDatabaseC;
}

namespace RCL {

/// Reads designs from a job. All layers and lines come from its virtual creators and loaders, so that a derived loader
/// gets its own classes and settings. What can't be read is logged and left out.
class VELLOR_EXPORT LoaderC {
public:
    virtual ~LoaderC() = default;

    /// A line of a design, or any line of a job.
    virtual GMP::RefCountPtrC<StringlineC> LoadStringline(ODM::DbDatabaseC* job, const char* path,
                                                          const ODM::DbFeatureRefC& feature, unsigned kind) const;
    virtual GMP::RefCountPtrC<LayerC> LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& layer,
                                                const char* path, bool withLines) const;
    // All of the job, in a stable order; they replace the collection's content.
    bool LoadLayers(ODM::DbDatabaseC* job, const char* path, CollectionC<GMP::RefCountPtrC<LayerC>>& layers,
                    bool withLines) const;
    bool LoadDtms(ODM::DbDatabaseC* job, CollectionC<GMP::RefCountPtrC<DtmC>>& dtms) const;

protected:
    virtual LayerC* CreateLayer() const;
    virtual StringlineC* CreateStringline(unsigned kind) const;
    /// Undefined or 0: chainages run along the elements, otherwise along chords of this length.
    virtual DoubleC GetChordLength() const;
};

}  // namespace RCL
