/*
 * Keeps results for a technical point, each in two rows with the same id. The object row has the
 * role as its name and the point as its owner, the row in point_result has application, time and
 * flags. Create writes both in one step.
 */
#include "ODM_DbPointResult.h"

#include "GMAT_DateTime.h"
#include "ODM_DbRecord.h"

namespace ODM {

DbPointResultRefC DbPointResultC::Create(DbDatabaseC* job, const char* role, const DbApplicationC& application,
                                         const DbTechnicalPointC& point)
{
    // Tested before anything is written. Ids count within one job, so the id of an application
    // from elsewhere would mean some other record here.
    if (application.IsNull() || application.GetDatabase() != job) {
        throw DbErrorC(DbErrorC::DE_General, "a result needs an application record of its job");
    }
    DbStepC step;
    const unsigned id = InsertRecord(job, DK_PointResult, StringC(role), point);
    // There are no column names, so the values have to follow the order of the table: id,
    // application, time and flags, which start as 0.
    job->GetStore().Write("INSERT INTO point_result VALUES(?, ?, ?, 0)", id, application.GetUniqueId(), GMAT::Now());
    step.Commit();
    return {job, id};
}

const char* DbPointResultC::GetRoleName() const
{
    // The text is kept in the object so that the pointer stays good after the return. The next
    // call on the same object makes it invalid.
    m_strRole = GetName().ToUtf8();
    return m_strRole.c_str();
}

void DbPointResultC::SetRoleName(const char* role)
{
    SetName(role);
}

DbApplicationRefC DbPointResultC::GetApplication() const
{
    // An application that was deleted is not found, although its id may still be in the row.
    return {GetDatabase(),
            ReadId(*this, "SELECT o.id FROM point_result r JOIN object o ON o.id = r.application WHERE r.id = ?")};
}

void DbPointResultC::SetApplication(const DbApplicationC& application)
{
    WriteRecord(*this, "UPDATE point_result SET application = ? WHERE id = ?", ToId(application, GetDatabase()));
}

DbTechnicalPointRefC DbPointResultC::GetTechnicalPoint() const
{
    return {GetDatabase(), ReadId(*this, "SELECT owner FROM object WHERE id = ?")};
}

void DbPointResultC::SetTechnicalPoint(const DbTechnicalPointC& point)
{
    // Moves the result to another point. Application, time and flags are in the other row and
    // stay.
    WriteRecord(*this, "UPDATE object SET owner = ? WHERE id = ?", ToId(point, GetDatabase()));
}

double DbPointResultC::GetTimeStamp() const
{
    // This is the result's own time, which sorting by time uses too, and not the time of the
    // point.
    return ReadReal(*this, "SELECT time FROM point_result WHERE id = ?");
}

void DbPointResultC::SetTimeStamp(double time)
{
    WriteRecord(*this, "UPDATE point_result SET time = ? WHERE id = ?", time);
}

}  // namespace ODM
