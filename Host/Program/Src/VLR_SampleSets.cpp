/*
 * Stores two monitoring sets in a job: one of all targets with a pause of ten minutes, and one of
 * the known points for setting up the station. Both are built by one function that makes an
 * application record with common settings and, for each point name, a result with its place; the
 * caller then changes the settings in which the sets differ. The named points have to be in the
 * job before that, so the entry function checks the known ones and adds the remaining one itself.
 */
#include "VLR_SampleSets.h"

#include "ODM_DbApplication.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"
#include "SDI_Position.h"
#include "VLR_SampleSite.h"

#include <algorithm>
#include <string>
#include <vector>

namespace VLR {
namespace {

constexpr int METRES = 1;
constexpr const wchar_t* REFLECTOR = L"ROUND";

struct SetT {
    const wchar_t* m_szApplication;
    const char* m_szRole;
    const char* m_szRecord;
    const wchar_t* m_szName;
    std::vector<const wchar_t*> m_points;
};

void AddPosition(ODM::DbDatabaseC* job, const SetT& set, const ODM::DbApplicationRefC& owner,
                 const ODM::DbTechnicalPointRefC& point)
{
    const SDI::PositionC position = point->GetPosition();
    const auto stored = ODM::DbPointResultC::Create(job, set.m_szRole, owner, point);
    ODM::DbGenericResultC& fields = *stored->GetGenericResult();
    fields.SetTypeName("FarwatchPoint");
    fields.SetField("Name", point->GetName());
    fields.SetField("ReflectorName", REFLECTOR);
    // The same place goes in twice, so the fields that begin with Last start out equal to the
    // others.
    for (const std::string last : {"", "Last"}) {
        fields.SetField((last + "E").c_str(), ODM::DbVariantC(position.GetEasting(), METRES));
        fields.SetField((last + "N").c_str(), ODM::DbVariantC(position.GetNorthing(), METRES));
        fields.SetField((last + "H").c_str(), ODM::DbVariantC(position.GetHeight(), METRES));
    }
}

ODM::DbApplicationRefC AddSet(ODM::DbDatabaseC* job, const SetT& set)
{
    const auto owner = ODM::DbApplicationC::Create(job, set.m_szApplication, ODM::DbApplicationC::RK_TotalStation,
                                                   ODM::DbApplicationC::AT_Farwatch);
    owner->SetFlags(1);  // has point results
    ODM::DbGenericResultC& fields = *owner->GetGenericResult();
    fields.SetTypeName(set.m_szRecord);
    fields.SetField("Name", set.m_szName);
    // Has to match the positions added below, one for each name.
    fields.SetField("PtsCount", static_cast<unsigned short>(set.m_points.size()));
    fields.SetField("ShowMeasErrors", true);
    fields.SetField("MeasErrTimeout", short(5));
    fields.SetField("StoreMeasPoint", true);
    fields.SetField("PositToLast", true);
    fields.SetField("UseTwoFaces", false);
    fields.SetField("DfltReflector", REFLECTOR);
    for (const wchar_t* id : set.m_points) {
        // AddPosition reads the point's place at once, so each name has to exist in the job.
        AddPosition(job, set, owner, ODM::DbTechnicalPointC::Find(job, id));
    }
    return owner;
}

}  // namespace

void AddMonitoringSets(ODM::DbDatabaseC* job)
{
    const auto isMissing = [job](const wchar_t* id) { return ODM::DbTechnicalPointC::Find(job, id).IsNull(); };
    const std::vector<const wchar_t*> targets = {L"T1", L"T2", L"T3"};
    // Checked before anything is stored: one missing target leaves the job as it was.
    if (std::ranges::any_of(targets, isMissing)) {
        return;
    }
    // AddPoints makes a new point without looking for an old one, so the search is done here; and
    // the point has to be there before the first set names it.
    if (isMissing(L"Zenith")) {
        constexpr SitePointT zenith[] = {{"Zenith", 1000.012, 999.991, 131.500, "TARGET"}};
        AddPoints(job, zenith);
    }
    constexpr int tenMinutes = 600;
    const auto site = AddSet(job, {L"TM_Set", "TM_SetPos", "FarwatchSet", L"Site", {L"T1", L"T2", L"T3", L"Zenith"}});
    site->GetGenericResult()->SetField("SleepOn", true);
    site->GetGenericResult()->SetField("SleepSeconds", tenMinutes);
    const auto station = AddSet(job, {L"TM_Placewise", "TM_PlacewisePos", "ResectionSet", L"Station", targets});
    // Until the station is computed, the targets would get places that are as wrong as the old station.
    station->GetGenericResult()->SetField("StoreMeasPoint", false);
    station->GetGenericResult()->SetField("CalcScale", false);
}

}  // namespace VLR
