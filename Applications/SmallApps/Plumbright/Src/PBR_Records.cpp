/*
 * Ties stored points to their reference in the measurement job. One application record holds the
 * name and coordinates of the reference, and each point stored through StorePoint gets a result
 * record with its three offsets, linked to that application record. GetReferenceRecord looks for a
 * record with the same reference before it creates one, so that measuring again over a known point
 * adds no second copy.
 */
#include "PBR_Records.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "GMP_Undefined.h"
#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "PBR_Tokens.h"
#include "TBL_MeasResults.h"

namespace PBR {

void DbReferenceAccessor::Set(const StringC& id, const CoordinatesT& reference)
{
    SetValue("RefName", id);
    SetValue("RefX", reference.x);
    SetValue("RefY", reference.y);
    SetValue("RefZ", reference.z);
}

// The comparison is exact, so a reference moved by 0.001 counts as another one. NaN is not equal
// to itself and needs its own test: without it, a reference that has no height would not be found
// again and would get a new record each time.
bool DbReferenceAccessor::Has(const StringC& id, const CoordinatesT& reference) const
{
    const auto isEqual = [this](const char* key, double value) {
        const double stored = GetRealValue(key);
        return stored == value || (GMP::IsNAN(stored) && GMP::IsNAN(value));
    };
    return GetTextValue("RefName") == id && isEqual("RefX", reference.x) && isEqual("RefY", reference.y) &&
           isEqual("RefZ", reference.z);
}

void DbOffsetAccessor::Set(double dX, double dY, double dZ)
{
    SetValue("OffsetX", dX);
    SetValue("OffsetY", dY);
    SetValue("OffsetZ", dZ);
}

ODM::DbApplicationRefC GetReferenceRecord(const StringC& id, const SDI::PositionC& position)
{
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    const CoordinatesT reference = ConvertPosition(position);
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    ODM::DbApplicationRefC record;
    const bool isThere = job != nullptr && ODM::StoreWhole(job, "GetReferenceRecord", [&] {
                             DbReferenceAccessor accessor;
                             for (auto known = ODM::DbApplicationExtentC(job).Query(); !known.IsAtEnd(); known.Next()) {
                                 record = known.Get();
                                 // Records of other applications, or of another kind, need not
                                 // have the reference values, so they are passed over before the
                                 // accessor is attached.
                                 if (record->GetApplType() == AT_AppId &&
                                     record->GetKind() == ODM::DbApplicationC::RK_TotalStation) {
                                     accessor.Attach(*record);
                                     if (accessor.Has(id, reference)) {
                                         // Leaves the lambda with record at the match, which skips
                                         // the creation below.
                                         return;
                                     }
                                 }
                             }
                             record = ODM::DbApplicationC::Create(job, L"Plumbright",
                                                                  ODM::DbApplicationC::RK_TotalStation, AT_AppId);
                             record->SetVersion(version.GetNumber());
                             accessor.Attach(*record);
                             accessor.Set(id, reference);
                         });
    // When StoreWhole fails, record may already point to one that was merely looked at or is half
    // filled, hence the empty reference. Store takes that as a refusal.
    return isThere ? record : ODM::DbApplicationRefC();
}

bool StorePoint(TBL::MeasResultsC& results, const PrismCalcResult& result)
{
    // The offsets are written in the callback because the point they belong to exists by then. An
    // application must have been set in the results before, as it is dereferenced here; Store sees
    // to that.
    return results.StoreWith([&](const ODM::DbTechnicalPointRefC& stored) {
        DbOffsetAccessor accessor;
        const auto offsets = ODM::DbPointResultC::Create(stored.GetDatabase(), accessor.GetAccessorName(),
                                                         *results.GetApplication(), *stored);
        accessor.Attach(*offsets);
        accessor.Set(result.m_dX, result.m_dY, result.m_dZ);
        return true;
    });
}

}  // namespace PBR
