/*
 * Stores applications, the records that point results are grouped by, with their kind, type,
 * times, instrument and setup. Create fills in the fields that Find later searches, and the
 * instrument and setup are kept as references to other records.
 */
#include "ODM_DbApplication.h"

#include "GMAT_DateTime.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbRecord.h"

namespace ODM {

DbApplicationRefC DbApplicationC::Create(DbDatabaseC* job, const StringC& name, int kind, int type)
{
    DbStepC step;
    DbApplicationRefC application(job, InsertRecord(job, DK_Application, name));
    // Read once, so that the creation time and the time stamp of a new application are equal.
    const double now = GMAT::Now();
    application.SetValue(".Kind", kind);
    application.SetValue(".ApplType", type);
    application.SetCreationTime(now);
    application.SetTimeStamp(now);
    step.Commit();
    return application;
}

DbApplicationRefC DbApplicationC::Find(DbDatabaseC* job, const StringC& name, int type)
{
    // Of several matches the lowest id wins. Type 0 fits every stored type, as 0 IN (0, 5) holds,
    // while type 7 finds no application of type 5. The join leaves out records without an
    // .ApplType field, even for type 0.
    return {job, job == nullptr ? 0
                                : static_cast<unsigned>(job->GetStore().GetNumber(
                                      "SELECT min(o.id) FROM object o JOIN field f ON f.object = o.id AND "
                                      "f.key = '.ApplType' WHERE o.kind = 3 AND o.name = ?1 AND ?2 IN (0, f.value)",
                                      name, type))};
}

DbInstrumentRefC DbApplicationC::GetInstrument() const
{
    // The stored id is looked up in this record's own job, so the instrument has to belong to the
    // same one.
    return {GetDatabase(), GetReference(".Instrument")};
}

void DbApplicationC::SetInstrument(const DbInstrumentC& instrument)
{
    SetReference(".Instrument", instrument);
}

DbOPTInstrumentSetupRefC DbApplicationC::GetSetup() const
{
    return {GetDatabase(), GetReference(".Setup")};
}

void DbApplicationC::SetSetup(const DbOPTInstrumentSetupC& setup)
{
    SetReference(".Setup", setup);
}

DbPointResultExtentC DbApplicationC::GetPointResults() const
{
    return {GetDatabase(), DbExtentC::ES_Application, GetUniqueId()};
}

}  // namespace ODM
