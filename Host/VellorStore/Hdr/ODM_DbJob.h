#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbTransformationSetC;
class DbTransformationSetRefC;

/// The job's own record.
class VELLOR_EXPORT DbJobC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    enum SubKindT { SK_Road = 1, SK_Rail = 2, SK_Tunnel = 3, SK_Survey = 4 };
    static constexpr int MAX_JOB_NAME_SIZE = 32;

    StringC GetCreator() const { return GetTextValue(".Creator"); }
    void SetCreator(const StringC& creator) { SetValue(".Creator", creator); }
    StringC GetComment() const { return GetTextValue(".Comment"); }
    void SetComment(const StringC& comment) { SetValue(".Comment", comment); }
    StringC GetClient() const { return GetTextValue(".Client"); }
    void SetClient(const StringC& client) { SetValue(".Client", client); }
    StringC GetFieldParty() const { return GetTextValue(".FieldParty"); }
    void SetFieldParty(const StringC& fieldParty) { SetValue(".FieldParty", fieldParty); }
    StringC GetStreet() const { return GetTextValue(".Street"); }
    void SetStreet(const StringC& street) { SetValue(".Street", street); }
    StringC GetMapReference() const { return GetTextValue(".MapReference"); }
    void SetMapReference(const StringC& mapReference) { SetValue(".MapReference", mapReference); }
    int GetSubKind() const;
    void SetSubKind(int subKind);

    double GetCreationTime() const { return GetRealValue(".CreationTime"); }
    double GetModificationTime() const;
    /// Bytes on disk.
    unsigned GetSize() const;

    /// 1 the time zone, 2 the leap seconds are known.
    unsigned GetValidity() const;
    /// Hours.
    double GetTimeZone() const { return GetRealValue(".TimeZone"); }
    void SetTimeZone(double hours) { SetValue(".TimeZone", hours); }

    /// GPS minus UTC.
    signed char GetLeapSeconds() const;
    void SetLeapSeconds(signed char seconds) { SetValue(".LeapSeconds", seconds); }

    /// Of all grid positions; false without any.
    bool GetExtent(double& northMin, double& eastMin, double& northMax, double& eastMax) const;
    /// 1 "Images", 2 "Scans".
    StringC GetFolderName(int kind) const;

    /// Null when the job has none.
    DbTransformationSetRefC GetCoordinateSystem() const;
    void SetCoordinateSystem(const DbTransformationSetC& system);

    /// The job's name; empty while it has no code.
    StringC GetCodelistName() const;

    /// Text of the point lists; empty in a new job.
    StringC GetPointFilter() const { return GetTextValue(".PointFilter"); }
    void SetPointFilter(const StringC& filter) { SetValue(".PointFilter", filter); }
};

class VELLOR_EXPORT DbJobRefC : public DbRefT<DbJobC> {
public:
    using DbRefT::DbRefT;
};

}  // namespace ODM
