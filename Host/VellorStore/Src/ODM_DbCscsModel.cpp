/*
 * Finds or creates a CSCS model by name and returns it as a handle of job and id.
 */
#include "ODM_DbCscsModel.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbCscsModelRefC DbCscsModelC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_CscsModel, name)};
}

DbCscsModelRefC DbCscsModelC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_CscsModel, name)};
}

}  // namespace ODM
