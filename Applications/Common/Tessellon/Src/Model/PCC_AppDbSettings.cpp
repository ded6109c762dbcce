/*
 * Stores and reads back an application's values in a record of the measurement job, as pairs of
 * key and value. Open finds or creates that record and reads the scan selection; it has to succeed
 * before anything else works. The save methods for primitives pass their keys and values to Save,
 * which goes through Write, and the load methods pass keys and target addresses to Load. The scan
 * selection is written on its own by SaveScanSelection. An accessor is made for each job of work
 * and attached to the record before use.
 */
#include "PCC_AppDbSettings.h"

#include "ABL_AppConfigModel.h"
#include "ABL_JobHelper.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "ODM_StoreWhole.h"
#include "PCC_Tokens.h"

#include <string>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

// Adds to the generic accessor the conventions for points, lengths and lists: what type a value is
// stored with and what a missing key reads as. Needs Attach before the first read or write.
class DbAppSettingsAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "ApplSettings"; }

    void SetPoint(unsigned id, const char* key)
    {
        Trace("DbAppSettingsAccessor::SetPoint\n");
        SetValue(key, id);
    }

    // A missing key reads as 0, the id for no point, so Load treats a point never saved and one
    // saved as 0 alike.
    unsigned GetPoint(const char* key) const
    {
        ODM::DbVariantC value;
        return GetValue(key, value) ? value.GetUIntVal() : 0;
    }

    void SetLength(const char* key, double length)
    {
        Trace("DbAppSettingsAccessor::SetLength\n");
        // Stored together with its unit kind, unlike the plain ids.
        SetValue(key, {length, ODM::DbVariantC::VU_Length});
    }

    double GetLength(const char* key) const
    {
        ODM::DbVariantC value;
        return GetValue(key, value) ? value.GetDoubleVal() : 1.0;
    }

    /// Items of a longer list stay behind; the count tells how many are valid.
    void SetCollection(const char* countKey, const std::string& prefix, const std::vector<unsigned>& ids)
    {
        // The ids 7 and 9 with the prefix RS are stored as RS_0 = 7 and RS_1 = 9 with a count of
        // 2. Saving only 4 afterwards sets RS_0 = 4 and the count to 1; RS_1 remains but is no
        // longer read.
        Trace("DbAppSettingsAccessor::SetCollection\n");
        // The count is an unsigned short, so a list may hold at most 65535 ids.
        SetValue(countKey, static_cast<unsigned short>(ids.size()));
        for (std::size_t i = 0; i < ids.size(); ++i) {
            SetValue(GetItemKey(prefix, i).c_str(), ids[i]);
        }
    }

    // Replaces what is in ids. A missing count means an empty list, and a missing item is skipped,
    // so the result can be shorter than the count.
    void GetCollection(const char* countKey, const std::string& prefix, std::vector<unsigned>& ids) const
    {
        ids.clear();
        ODM::DbVariantC value;
        const std::size_t count = GetValue(countKey, value) ? value.GetUShortVal() : 0;
        for (std::size_t i = 0; i < count; ++i) {
            if (GetValue(GetItemKey(prefix, i).c_str(), value)) {
                ids.push_back(value.GetUIntVal());
            }
        }
    }

private:
    // Writing and reading both build their keys here, which keeps them in step.
    static std::string GetItemKey(const std::string& prefix, std::size_t index)
    {
        return prefix + '_' + std::to_string(index);
    }
};

/// Null when there is none.
ODM::DbApplicationRefC FindRecord(ODM::DbDatabaseC* job)
{
    return ODM::DbApplicationC::Find(job, "SurfaceAnalyserSettings", AT_AppId);
}

// The version is read before the transaction begins. Creating the record and setting its version
// share one commit, so the record does not enter the job without a version.
ODM::DbApplicationRefC CreateRecord(ODM::DbDatabaseC* job)
{
    constexpr int ownResults = 1;

    ABL::VersionC ver;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, ver));
    ODM::DbTransactionC transaction(job);
    transaction.Begin();
    const auto record = ODM::DbApplicationC::Create(job, "SurfaceAnalyserSettings", ownResults, AT_AppId);
    record->SetVersion(ver.GetNumber());
    transaction.Commit();
    return record;
}

}  // namespace

// Everything from the job before is dropped first, so none of it is left when no job can be
// opened. A job without a record gets a new one, whose lists then read as empty.
bool AppDbSettings::Open()
{
    m_ApplicationRef = {};
    m_ReferenceScanIds.clear();
    m_CloudScanIds.clear();
    m_strCloudReference = StringC();
    ABL::JobHelperC helper;
    ODM::DbDatabaseC* job = helper.Open(ABL::JobHelperC::JUT_MeasJob);
    if (job == nullptr) {
        return false;
    }
    try {
        auto record = FindRecord(job);
        if (record.IsNull()) {
            record = CreateRecord(job);
        }
        DbAppSettingsAccessor accessor;
        accessor.Attach(record);
        accessor.GetCollection("RefScansTotal", "RS", m_ReferenceScanIds);
        accessor.GetCollection("CloudScansTotal", "CS", m_CloudScanIds);
        // A job without this key keeps the empty string set above.
        if (ODM::DbVariantC reference; accessor.GetValue("CloudReference", reference)) {
            m_strCloudReference = reference.GetWStringVal();
        }
        // Set only after all reads have worked: a database error leaves it null, and Write and
        // Load then refuse to do anything.
        m_ApplicationRef = record;
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(CHANNEL, 4, "ODM::Error %d %.120s\n", error.GetCode(), error.what());
        ABL::ReportDbError(error);
        return false;
    }
}

// Runs work on an attached accessor inside one StoreWhole call and sets the record's time stamp
// along with the values. Without a record work is not called and the result is false.
template <class WorkT>
bool AppDbSettings::Write(WorkT work)
{
    if (m_ApplicationRef.IsNull()) {
        return false;
    }
    return ODM::StoreWhole(m_ApplicationRef.GetDatabase(), [&] {
        DbAppSettingsAccessor accessor;
        accessor.Attach(m_ApplicationRef);
        work(accessor);
        m_ApplicationRef->SetTimeStamp(GMAT::Now());
    });
}

void AppDbSettings::Save(ValuesT<unsigned> points, ValuesT<double> lengths)
{
    Write([&](DbAppSettingsAccessor& accessor) {
        for (const auto& [key, id] : points) {
            accessor.SetPoint(id, key);
        }
        for (const auto& [key, length] : lengths) {
            accessor.SetLength(key, length);
        }
    });
}

// All points are read even when one is missing: with ids 12, 0 and 14 the caller gets all three,
// and false. Lengths have no say in the result. Without a record the caller's variables stay
// untouched; after a database error some of them may already be set.
bool AppDbSettings::Load(ValuesT<unsigned*> points, ValuesT<double*> lengths) const
{
    if (m_ApplicationRef.IsNull()) {
        return false;
    }
    try {
        DbAppSettingsAccessor accessor;
        accessor.Attach(m_ApplicationRef);
        bool isComplete = true;
        for (const auto& [key, id] : points) {
            *id = accessor.GetPoint(key);
            isComplete = isComplete && *id != 0;
        }
        for (const auto& [key, length] : lengths) {
            *length = accessor.GetLength(key);
        }
        return isComplete;
    } catch (const ODM::DbErrorC&) {
        return false;  // the accessor has logged it
    }
}

// The key has to be the same in the save and the load method of a primitive. A changed key would
// make values in existing jobs read as missing.
void AppDbSettings::SavePlaneHz(unsigned point)
{
    Save({{"PrimPlaneHzPt", point}});
}

bool AppDbSettings::LoadPlaneHz(unsigned& point) const
{
    return Load({{"PrimPlaneHzPt", &point}});
}

void AppDbSettings::SavePlaneVt(unsigned point1, unsigned point2)
{
    Save({{"PrimPlaneVtPt1", point1}, {"PrimPlaneVtPt2", point2}});
}

bool AppDbSettings::LoadPlaneVt(unsigned& point1, unsigned& point2) const
{
    return Load({{"PrimPlaneVtPt1", &point1}, {"PrimPlaneVtPt2", &point2}});
}

void AppDbSettings::SavePlane(unsigned point1, unsigned point2, unsigned point3)
{
    Save({{"PrimPlanePt1", point1}, {"PrimPlanePt2", point2}, {"PrimPlanePt3", point3}});
}

bool AppDbSettings::LoadPlane(unsigned& point1, unsigned& point2, unsigned& point3) const
{
    return Load({{"PrimPlanePt1", &point1}, {"PrimPlanePt2", &point2}, {"PrimPlanePt3", &point3}});
}

void AppDbSettings::SaveCylinder(unsigned point1, unsigned point2, double radius)
{
    Save({{"PrimCylAxisPt1", point1}, {"PrimCylAxisPt2", point2}}, {{"PrimCylRadius", radius}});
}

// True tells only that both axis points are there; the radius may still be the default of 1.
bool AppDbSettings::LoadCylinder(unsigned& point1, unsigned& point2, double& radius) const
{
    return Load({{"PrimCylAxisPt1", &point1}, {"PrimCylAxisPt2", &point2}}, {{"PrimCylRadius", &radius}});
}

void AppDbSettings::SaveCone(unsigned pointA, unsigned pointB, double radiusA, double radiusB)
{
    Save({{"PrimConeAxisPtA", pointA}, {"PrimConeAxisPtB", pointB}},
         {{"PrimConeRadiusA", radiusA}, {"PrimConeRadiusB", radiusB}});
}

bool AppDbSettings::LoadCone(unsigned& pointA, unsigned& pointB, double& radiusA, double& radiusB) const
{
    return Load({{"PrimConeAxisPtA", &pointA}, {"PrimConeAxisPtB", &pointB}},
                {{"PrimConeRadiusA", &radiusA}, {"PrimConeRadiusB", &radiusB}});
}

void AppDbSettings::SaveAxis(unsigned pointA, unsigned pointB)
{
    Save({{"PrimProfAxisPtA", pointA}, {"PrimProfAxisPtB", pointB}});
}

bool AppDbSettings::LoadAxis(unsigned& pointA, unsigned& pointB) const
{
    return Load({{"PrimProfAxisPtA", &pointA}, {"PrimProfAxisPtB", &pointB}});
}

// Both lists and the reference they belong to go into one Write, so that they are stored together.
// Without a record the check fails and nothing is written.
bool AppDbSettings::SaveScanSelection()
{
    return VERIFY(m_ApplicationRef.IsNull() == false) && Write([this](DbAppSettingsAccessor& accessor) {
               accessor.SetCollection("RefScansTotal", "RS", m_ReferenceScanIds);
               accessor.SetCollection("CloudScansTotal", "CS", m_CloudScanIds);
               accessor.SetValue("CloudReference", m_strCloudReference);
           });
}

}  // namespace PCC
