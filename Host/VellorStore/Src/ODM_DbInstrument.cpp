/*
 * Adds an instrument record with the given name to a job.
 */
#include "ODM_DbInstrument.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbInstrumentRefC DbInstrumentC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, InsertRecord(job, DK_Instrument, name)};
}

}  // namespace ODM
