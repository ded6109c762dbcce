#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbExtent.h"
#include "ODM_DbObject.h"

namespace ODM {

class DbApplicationRefC;
class DbInstrumentC;
class DbInstrumentRefC;
class DbOPTInstrumentSetupC;
class DbOPTInstrumentSetupRefC;
class DbPointResultExtentC;

/// An application's record in a job: a run, a settings record, a monitoring set, a levelling line, a station setup.
/// Points and results refer to it; they stay, with no application, when it is deleted.
class VELLOR_EXPORT DbApplicationC : public DbObjectC {
public:
    using DbObjectC::DbObjectC;

    /// What was measured with for the record. Jobs hold these values: do not change them.
    enum KindT {
        RK_OwnResults = 1,  ///< nothing: settings and results of the application itself
        RK_TotalStation = 2,
        RK_Gnss = 3
    };
    /// Whose record it is, of those that others ask for. Jobs hold these values: do not change them.
    enum ApplTypeT {
        AT_StructuralSteel = 10005,  ///< Girderon, when it asks for jobs
        AT_Wendpath = 10040,
        AT_GpsHiddenPoint = 10061,
        AT_FreeStation = 10073,
        AT_Helmert = 10074,  ///< a free station by Helmert transformation
        AT_Tunneling = 10130,
        AT_OptHiddenPoint = 10162,
        AT_Plumbright = 15018,
        AT_Farwatch = 15030,
        AT_Quarrant = 15036,
        AT_Girderon = 15041,
        AT_Heightrun = 16007,
        AT_Inventory = 16020,
        AT_Pipeline = 16021
    };
    /// Whose measurements belong to a run: rounds, plumb lines, sights for a station.
    static constexpr ApplTypeT RUNS[] = {AT_Farwatch, AT_Plumbright, AT_FreeStation, AT_Helmert};

    // What applications call records, fields and notes that others look for. Jobs hold these texts: do not change them.
    static constexpr char SET_NAME[] = "Name";               ///< the field that has what the user calls a set
    static constexpr char LINE_NAME[] = "#LineID";           ///< the same of a levelling line
    static constexpr char LINE_START[] = "_FirstBacksight";  ///< the field that has the point where it begins
    static constexpr char BACKSIGHT[] = "Backsight";         ///< and what its sights are called
    static constexpr char FORESIGHT[] = "Foresight";
    static constexpr char INTERMEDIATE_SIGHT[] = "Intermediate";
    static constexpr char MONITORING_RESULTS[] = "TM_Results";  ///< places that Farwatch gives out as known points
    // Of what was stored at the place of another point without being measured itself, such as more signs on a pole.
    static constexpr char OPT_HIDDEN_POINT[] = "OPT HiddenPoint";
    static constexpr char GPS_HIDDEN_POINT[] = "GPS HiddenPoint";
    static constexpr char HIDDEN_POINT_BASE[] = "_Aux_Point";  ///< the field of its result that has the other point
    static constexpr wchar_t ITEM_ID_MARK[] = L"@TLY@";        ///< stands before an item id, in the third note
    /// The result of a point that was computed from others, which are its fields: a column's centre from its corners.
    static constexpr char COMPUTED_POINT[] = "ColCenterMeas";

    /// Longer names are kept whole.
    static constexpr int MAX_APPLICATION_ID_SIZE = 32;

    /// Always a new one. Kind is a KindT, type an ApplTypeT or the id of another application.
    static DbApplicationRefC Create(DbDatabaseC* job, const StringC& name, int kind, int type);
    /// The first stored; type 0 is any.
    static DbApplicationRefC Find(DbDatabaseC* job, const StringC& name, int type = 0);

    int GetKind() const { return GetIntegerValue(".Kind"); }
    int GetApplType() const { return GetIntegerValue(".ApplType"); }
    /// SDI::VersionC::GetNumber().
    unsigned GetVersion() const { return GetUnsignedValue(".Version"); }
    void SetVersion(unsigned version) { SetValue(".Version", version); }
    double GetCreationTime() const { return GetRealValue(".CreationTime"); }
    void SetCreationTime(double time) { SetValue(".CreationTime", time); }
    /// Of the last change.
    double GetTimeStamp() const { return GetRealValue(".TimeStamp"); }
    void SetTimeStamp(double time) { SetValue(".TimeStamp", time); }
    DbInstrumentRefC GetInstrument() const;
    void SetInstrument(const DbInstrumentC& instrument);
    DbOPTInstrumentSetupRefC GetSetup() const;
    void SetSetup(const DbOPTInstrumentSetupC& setup);

    bool HasPointResults() const { return (GetFlags() & 1) != 0; }
    /// In the order of storing.
    DbPointResultExtentC GetPointResults() const;
};

class VELLOR_EXPORT DbApplicationRefC : public DbRefT<DbApplicationC> {
public:
    using DbRefT::DbRefT;
};

class VELLOR_EXPORT DbApplicationIteratorC : public DbIteratorT<DbApplicationRefC> {
public:
    using DbIteratorT::DbIteratorT;
};

class VELLOR_EXPORT DbApplicationExtentC : public DbExtentT<DbApplicationRefC, DbApplicationIteratorC, DK_Application> {
public:
    using DbExtentT::DbExtentT;
};

}  // namespace ODM
