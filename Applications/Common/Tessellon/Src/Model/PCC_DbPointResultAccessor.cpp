#include "PCC_DbPointResultAccessor.h"

#include "ABL_AppConfigModel.h"
#include "ABL_JobHelper.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTransaction.h"
#include "PCC_ProjectionData.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

/// Runs the function in a transaction on the measurement job.
template <class FunctionT>
void WriteToMeasJob(const char* name, FunctionT write)
{
    ABL::JobHelperC job;
    if (!VERIFY(job.Open(ABL::JobHelperC::JUT_MeasJob) != nullptr)) {
        return;
    }
    ODM::DbTransactionC transaction(job.GetDatabase());
    transaction.Begin();
    try {
        write(job.GetDatabase());
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        API::Log("PCC_Tessellon", 6, "DbError: %d - %.240s", error.GetCode(), error.what());
        transaction.HandleError(error, 1, name, __LINE__);
    }
}

void CreateResultsContainer(ODM::DbApplicationRefC& container)
{
    constexpr int ownResults = 1;

    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    ODM::DbApplicationRefC created;
    WriteToMeasJob("CreateResultsContainer", [&](ODM::DbDatabaseC* job) {
        const double now = GMAT::Now();
        created = ODM::DbApplicationC::Create(job, "TessellonResults", ownResults, AT_AppId);
        created->SetCreationTime(now);
        created->SetTimeStamp(now);
        created->SetVersion(version.GetNumber());
    });
    if (created.IsInDB()) {
        container = created;
    }
}

}  // namespace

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
    WriteToMeasJob("WriteResultRecord", [&](ODM::DbDatabaseC* job) {
        const double now = GMAT::Now();
        const auto result = ODM::DbPointResultC::Create(job, "Projection", container, point);
        result->SetTimeStamp(now);
        result->SetGenericResult(*accessor.GetResult());
        container->SetTimeStamp(now);
    });
}

void StoreResultRecord(ODM::DbApplicationRefC& container, const ProjectionData& projection,
                       const ODM::DbTechnicalPointRefC& point)
{
    if (container.IsNull()) {
        CreateResultsContainer(container);
    }
    WriteResultRecord(container, projection, point);
}

}  // namespace PCC
