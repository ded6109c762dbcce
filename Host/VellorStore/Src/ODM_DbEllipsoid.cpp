/*
 * Finds or creates an ellipsoid by name and returns it as a handle of job and id.
 */
#include "ODM_DbEllipsoid.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbEllipsoidRefC DbEllipsoidC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_Ellipsoid, name)};
}

DbEllipsoidRefC DbEllipsoidC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_Ellipsoid, name)};
}

}  // namespace ODM
