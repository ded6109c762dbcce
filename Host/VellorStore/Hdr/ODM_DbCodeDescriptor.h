#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

#include <vector>

namespace ODM {

class DbCodeAttributeDescriptorRefC;
class DbCodeDescriptorRefC;

/// A code of the job's code list. A name is unique in its kind and compared exactly.
class VELLOR_EXPORT DbCodeDescriptorC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum KindT { CK_Free = 2, CK_Point = 3, CK_Line = 4, CK_Area = 5 };
    enum LineWorkT { LW_None = 0, LW_Line = 1, LW_Area = 2 };
    enum FlagT { CF_Disabled = 2 };

    /// Null when missing.
    static DbCodeDescriptorRefC Find(DbDatabaseC* job, const StringC& name, int kind = CK_Point);
    /// Both times now.
    static DbCodeDescriptorRefC Create(DbDatabaseC* job, const StringC& name, const DbCodeGroupC& group,
                                       int kind = CK_Point);
    /// One from the list is only looked up.
    static DbCodeDescriptorRefC FindOrCreate(DbDatabaseC* job, const StringC& name, int kind, bool fromList);

    int GetKind() const { return GetIntegerValue(".Kind"); }
    void SetKind(int kind) { SetValue(".Kind", kind); }
    int GetLineWork() const { return GetIntegerValue(".LineWork"); }
    void SetLineWork(int lineWork) { SetValue(".LineWork", lineWork); }
    StringC GetDescription() const { return GetTextValue(".Description"); }
    void SetDescription(const StringC& description) { SetValue(".Description", description); }
    DbCodeGroupRefC GetGroup() const;
    void SetGroup(const DbCodeGroupC& group);
    double GetCreationTime() const { return GetRealValue(".CreationTime"); }
    void SetCreationTime(double time) { SetValue(".CreationTime", time); }
    double GetModificationTime() const { return GetRealValue(".ModificationTime"); }
    void SetModificationTime(double time) { SetValue(".ModificationTime", time); }

    /// In the code's order.
    std::vector<DbCodeAttributeDescriptorRefC> GetAttributeDescriptors() const;
};

class VELLOR_EXPORT DbCodeDescriptorRefC : public DbRefT<DbCodeDescriptorC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbCodeDescriptorIteratorC : public DbIteratorT<DbCodeDescriptorRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbCodeDescriptorExtentC
    : public DbExtentT<DbCodeDescriptorRefC, DbCodeDescriptorIteratorC, DK_Code> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
