/*
 * Ties a line to a design layer through a record of its own. Create takes both ends, the getters
 * lead back to them, and the extent walks the links of a job.
 */
#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbFeature.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbLayerLinkRefC;

/// A line's place in a design layer.
class VELLOR_EXPORT DbLayerLinkC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    // Separate bits, so a link can carry both: 4 | 8 = 12.
    enum FlagT { LLF_Centreline = 4, LLF_Excluded = 8 };

    // Both arguments have the same type, so swapping them compiles.
    static DbLayerLinkRefC Create(const DbFeatureC& layer, const DbFeatureC& line);

    DbFeatureRefC GetLayer() const;
    DbFeatureRefC GetLine() const;
};

class VELLOR_EXPORT DbLayerLinkRefC : public DbRefT<DbLayerLinkC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbLayerLinkIteratorC : public DbIteratorT<DbLayerLinkRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbLayerLinkExtentC : public DbExtentT<DbLayerLinkRefC, DbLayerLinkIteratorC, DK_LayerLink> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
