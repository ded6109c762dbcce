/*
 * Stores the projection of a point as a result record in the job. The accessor collects the values
 * by key, WriteResultRecord puts them into a new record that belongs to both container and point,
 * and StoreResultRecord first provides a container if there is none in the database.
 */
#include "PCC_DbPointResultAccessor.h"

#include "ABL_AppConfigModel.h"
#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "ODM_DbPointResult.h"
#include "PCC_ProjectionData.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

ODM::DbApplicationRefC CreateResultsContainer(ODM::DbDatabaseC* job)
{
    constexpr int ownResults = 1;

    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    const auto created = ODM::DbApplicationC::Create(job, "TessellonResults", ownResults, AT_AppId);
    created->SetCreationTime(GMAT::Now());
    created->SetVersion(version.GetNumber());
    return created;
}

}  // namespace

// The distance and the projected point are written in any case, the other values only when they
// are defined.
void DbPointResultAccessor::SetProjection(const ProjectionData& projection)
{
    Trace("DbPointResultAccessor::SetProjection");
    if (!VERIFY(projection.IsValid())) {
        return;
    }
    SetValue("Distance", projection.Distance);
    SetValue("ProjectionX", projection.ProjectionX);
    SetValue("ProjectionY", projection.ProjectionY);
    SetValue("ProjectionZ", projection.ProjectionZ);

    const std::pair<const char*, double> optional[] = {
        {"DistAlongLine", projection.DistAlongLine},
        {"DistA", projection.DistA},
        {"DistB", projection.DistB},
        {"DistC", projection.DistC},
        {"Chainage", projection.Chainage},
        {"OffsetHz", projection.OffsetHz},
        {"OffsetVt", projection.OffsetVt},
    };
    // A key that is left out says that the value is unknown, which a stored zero could not: a
    // chainage of 0.0 is written, an undefined one is not.
    for (const auto& [key, value] : optional) {
        if (!IsUndefined(value)) {
            SetValue(key, value);
        }
    }
}

void WriteResultRecord(const ODM::DbApplicationRefC& container, const ProjectionData& projection,
                       const ODM::DbTechnicalPointRefC& point)
{
    DbPointResultAccessor accessor;
    accessor.SetProjection(projection);
    // Taken once, so that the record and its container bear exactly the same time.
    const double now = GMAT::Now();
    const auto result = ODM::DbPointResultC::Create(point.GetDatabase(), "Projection", container, point);
    result->SetTimeStamp(now);
    result->SetGenericResult(*accessor.GetResult());
    container->SetTimeStamp(now);
}

void StoreResultRecord(ODM::DbApplicationRefC& container, const ProjectionData& projection,
                       const ODM::DbTechnicalPointRefC& point)
{
    if (!container.IsInDB()) {
        // The caller's reference is replaced too, so the next call with it finds the container in
        // the database and makes no second one.
        container = CreateResultsContainer(point.GetDatabase());
    }
    WriteResultRecord(container, projection, point);
}

}  // namespace PCC
