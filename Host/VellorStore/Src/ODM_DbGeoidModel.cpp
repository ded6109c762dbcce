/*
 * Finds or creates a geoid model by name within a job and returns a reference to it.
 */
#include "ODM_DbGeoidModel.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbGeoidModelRefC DbGeoidModelC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_GeoidModel, name)};
}

DbGeoidModelRefC DbGeoidModelC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_GeoidModel, name)};
}

}  // namespace ODM
