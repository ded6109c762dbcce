/*
 * Finds and creates code groups by name; Create does not look for an existing one first.
 */
#include "ODM_DbCodeGroup.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbCodeGroupRefC DbCodeGroupC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_CodeGroup, name)};
}

DbCodeGroupRefC DbCodeGroupC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, InsertRecord(job, DK_CodeGroup, name)};
}

}  // namespace ODM
