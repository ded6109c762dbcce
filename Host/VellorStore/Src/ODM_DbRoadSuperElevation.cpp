/*
 * Stores super elevations of a job, each as a record whose feature, chainage and cross fall are
 * fields, and reads them back. Store adds a new record with each call, and GetAll also lists those
 * that IsValid would refuse, so a caller must ask it itself.
 */
#include "ODM_DbRoadSuperElevation.h"

#include "ODM_DbGenericResult.h"
#include "ODM_DbRecord.h"

namespace ODM {
namespace {

constexpr char FEATURE[] = ".Feature";
constexpr char CHAINAGE[] = ".Chainage";
constexpr char CROSS_FALL[] = ".CrossFall";

}  // namespace

bool DbRoadSuperElevationC::IsValid() const
{
    return !m_feature.IsNull() && !GMP::IsNAN(m_dChainage) && !GMP::IsNAN(m_dCrossFall);
}

std::vector<DbRoadSuperElevationC> DbRoadSuperElevationC::GetAll(DbDatabaseC* job)
{
    std::vector<DbRoadSuperElevationC> all;
    if (job != nullptr) {
        // The index on kind and name only holds rows with a name, so SQLite can use it only with
        // this condition.
        DbStatementC select(job->GetStore(), "SELECT id FROM object WHERE kind = 18 AND name NOT NULL ORDER BY id");
        while (select.Step()) {
            const DbGenericResultC fields(DbObjectC(job, select.GetId()));
            DbVariantC feature;
            DbVariantC chainage;
            DbVariantC crossFall;
            fields.GetField(FEATURE, feature);
            fields.GetField(CHAINAGE, chainage);
            fields.GetField(CROSS_FALL, crossFall);

            DbRoadSuperElevationC elevation;
            // Only a reference was stored, so the feature is looked up in this job again.
            elevation.SetFeature(DbFeatureExtentC(job).Find(feature.GetReferenceVal()));
            elevation.SetChainage(chainage.GetDoubleVal());
            elevation.SetCrossFall(crossFall.GetDoubleVal());
            all.push_back(elevation);
        }
    }
    return all;
}

void DbRoadSuperElevationC::Store(DbDatabaseC* job)
{
    // If a field can't be written, the new row is undone too.
    DbStepC step;
    DbGenericResultC fields(DbObjectC(job, InsertRecord(job, DK_SuperElevation, StringC())));
    fields.SetField(FEATURE, m_feature);
    fields.SetField(CHAINAGE, m_dChainage);
    fields.SetField(CROSS_FALL, m_dCrossFall);
    step.Commit();
}

}  // namespace ODM
