#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbImgImageInstanceRefC;

/// Links a picture to a point, line or area.
class VELLOR_EXPORT DbImgImageInstanceC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum OwnerTypeT { IOT_NONE = 0, IOT_POINT = 1, IOT_FEATURE = 2 };

    /// The owner may be null.
    static DbImgImageInstanceRefC Create(const DbImgImageC& image, const DbObjectC& owner, int = 1);

    DbImgImageRefC GetImage() const;
    unsigned GetOwnerId() const;
    int GetOwnerKind() const;
};

class VELLOR_EXPORT DbImgImageInstanceRefC : public DbRefT<DbImgImageInstanceC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbImgImageInstanceIteratorC : public DbIteratorT<DbImgImageInstanceRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbImgImageInstanceExtentC
    : public DbExtentT<DbImgImageInstanceRefC, DbImgImageInstanceIteratorC, DK_ImageInstance> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
