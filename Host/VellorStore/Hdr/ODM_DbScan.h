#pragma once

#include "API_Export.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

namespace SDI {
class ScanC;
}

namespace ODM {

class DbScanRefC;

/// A scan. Queries give ascending times.
class VELLOR_EXPORT DbScanC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    static DbScanRefC Create(DbDatabaseC* job, const SDI::ScanC& scan);

    /// Folder empty for the job's own, file name without extension.
    SDI::ScanC GetScan() const;
    void SetScan(const SDI::ScanC& scan);
    /// The mark that lists and maps share.
    bool IsSelected() const;
    void SetSelected(bool selected);
};

class VELLOR_EXPORT DbScanRefC : public DbRefT<DbScanC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbScanIteratorC : public DbIteratorT<DbScanRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbScanExtentC : public DbExtentT<DbScanRefC, DbScanIteratorC, DK_Scan> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
