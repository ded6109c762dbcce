/*
 * Ties a point id to the technical points and code instances stored under it. The id is a record
 * of its own, and both extents are looked up by its record id, the points by their point and the
 * code instances by their owner.
 */
#include "ODM_DbAbstractPoint.h"

#include "ODM_DbCodeInstance.h"
#include "ODM_DbRecord.h"
#include "ODM_DbTechnicalPoint.h"

namespace ODM {

DbAbstractPointRefC DbAbstractPointC::Find(DbDatabaseC* job, const StringC& pointId)
{
    return {job, FindRecord(job, DK_PointId, pointId)};
}

DbAbstractPointRefC DbAbstractPointC::Create(DbDatabaseC* job, const StringC& pointId)
{
    return {job, InsertRecord(job, DK_PointId, pointId)};
}

DbTechnicalPointExtentC DbAbstractPointC::GetTechnicalPoints() const
{
    return {GetDatabase(), DbExtentC::ES_Point, GetUniqueId()};
}

DbCodeInstanceExtentC DbAbstractPointC::GetCodeInstances() const
{
    return {GetDatabase(), DbExtentC::ES_Owner, GetUniqueId()};
}

void DbAbstractPointC::Delete()
{
    DbStepC step;
    // Goes first, while the record whose id selects the points still exists.
    WriteRecord(*this, "DELETE FROM object WHERE id IN (SELECT id FROM technical_point WHERE point = ?)");
    DbObjectC::Delete();
    step.Commit();
}

}  // namespace ODM
