#pragma once

#include "API_Export.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <vector>

namespace ODM {

class DbCodeInstanceRefC;

/// A code given to a point id, line or area, or free with a time of its own.
class VELLOR_EXPORT DbCodeInstanceC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum KindT { CI_Point = 1, CI_Free = 2, CI_Line = 3 };

    /// Time now. A null owner makes a free code, a technical point stands for its point id, unless it keeps its own
    /// code.
    static DbCodeInstanceRefC Create(const DbCodeDescriptorC& code, const DbObjectC& owner);
    /// With the values of its attributes.
    DbCodeInstanceRefC CopyTo(const DbObjectC& owner) const;

    DbCodeDescriptorRefC GetCode() const;
    void SetCode(const DbCodeDescriptorC& code);
    double GetTime() const { return GetRealValue(".Time"); }
    void SetTime(double time) { SetValue(".Time", time); }
    int GetKind() const;

    /// In the order of the code's attributes.
    std::vector<DbCodeAttributeInstanceRefC> GetAttributeInstances() const;
    DbCodeAttributeInstanceRefC CreateAttributeInstance(const DbCodeAttributeDescriptorC& attribute,
                                                        const DbVariantC& value);
};

class VELLOR_EXPORT DbCodeInstanceRefC : public DbRefT<DbCodeInstanceC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbCodeInstanceIteratorC : public DbIteratorT<DbCodeInstanceRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

/// On a job: the free codes.
class VELLOR_EXPORT DbCodeInstanceExtentC
    : public DbExtentT<DbCodeInstanceRefC, DbCodeInstanceIteratorC, DK_CodeInstance> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
