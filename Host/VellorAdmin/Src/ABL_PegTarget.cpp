/*
 * Ties a staked peg to the design point it was set out for, through fields in the peg's stakeout
 * result. The target is read back from these fields and looked up again, first by job creation
 * time and record id, otherwise by point id and place. The flag FL_Staked of the design points
 * follows the pegs: releasing a peg clears it unless another peg has the same target, and renewing
 * a peg releases the former target, flags the new one and then rewrites the fields. Distances are
 * compared in plan, within BESIDE_IT.
 */
#include "ABL_PegTarget.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRecords.h"
#include "API_Log.h"
#include "GMP_Undefined.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbJob.h"
#include "ODM_DbPointResult.h"

#include <algorithm>

namespace ABL {
namespace {

using PointT = ODM::DbTechnicalPointC;

constexpr char JOB_TIME[] = "TargetJobTime";
constexpr char RECORD[] = "TargetRecordId";
constexpr char POINT_ID[] = "Target";
constexpr char EAST[] = "DeltaEasting";
constexpr char NORTH[] = "DeltaNorthing";
constexpr char HEIGHT[] = "DeltaHeight";

/// Null for other records.
ODM::DbPointResultRefC FindStakeout(const ODM::DbTechnicalPointRefC& peg)
{
    // A result counts as a stakeout only with both plan deltas, since the place of the design is
    // worked out from them.
    if (!peg.IsNull() && peg->GetPurpose() == PointT::PU_Peg) {
        for (auto result = peg->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
            ODM::DbVariantC east, north;
            const ODM::DbPointResultRefC record = result.Get();
            if (record->GetGenericResult()->GetField(EAST, east) &&
                record->GetGenericResult()->GetField(NORTH, north)) {
                return record;
            }
        }
    }
    return {};
}

double GetJobTime(const ODM::DbDatabaseC* job)
{
    // The creation time stands for the identity of the job; it is what the field TargetJobTime
    // holds.
    return job != nullptr ? job->GetJob()->GetCreationTime() : 0.0;
}

/// The record of the design; null in other jobs, and once it is deleted.
ODM::DbTechnicalPointRefC FindDesign(ODM::DbDatabaseC* job, const PegTargetT& target)
{
    // A record id means something only in the job it was taken from. With another creation time id
    // 0 is used instead, so that a record of this job with the same number is not mistaken for the
    // design.
    const ODM::DbTechnicalPointRefC record(job, GetJobTime(job) == target.m_dJobTime ? target.m_uRecord : 0);
    return record.IsInDB() ? record : ODM::DbTechnicalPointRefC();
}

/// Its records in this job and in the control job.
RecordsT FindPoints(ODM::DbDatabaseC* job, const PegTargetT& target)
{
    RecordsT points;
    // The control job comes last, and RenewPegTarget relies on this when it takes the last point.
    // If both are the same database, its points are listed twice, which does no harm when a flag
    // is set.
    for (ODM::DbDatabaseC* const design :
         {job, AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_DataJob)}) {
        const auto record = FindDesign(design, target);  // it may have another id by now
        // The record leads to the id it has at present; only without it is the id noted at staking
        // used.
        const auto id =
            record.IsNull() ? ODM::DbAbstractPointC::Find(design, target.m_strId) : record->GetAbstractPoint();
        const auto records = FindRecords(id, GetDesignPurposes());
        // An id can belong to several design records, so only the same record or one beside the
        // target is kept.
        std::ranges::copy_if(records, std::back_inserter(points), [&target](const auto& record) {
            return target.IsSamePoint({record, target.m_strId, InGrid(record->GetPosition())});
        });
    }
    return points;
}

/// The design may lie on a card that is out, which keeps nobody from correcting the pegs of this job.
void SetStaked(const RecordsT& points, const ODM::DbDatabaseC* job, bool isStaked)
{
    for (const auto& point : points) {
        try {
            // The flag is passed either as the one to set or as the one to clear, and other flags
            // are left out of both.
            point->SetFlags(isStaked ? PointT::FL_Staked : 0, isStaked ? 0 : PointT::FL_Staked);
        } catch (const ODM::DbErrorC& error) {
            // A failure in the job of the peg goes on to the caller; one in the control job is
            // only logged, and the next point is tried.
            if (point.GetDatabase() == job) {
                throw;
            }
            API::Log(nullptr, 6, "Point %s of the design stays as it was: %s", point->GetName(), error.what());
        }
    }
}

}  // namespace

PegTargetT::PegTargetT(const ODM::DbTechnicalPointRefC& point, const StringC& id, const SDI::PositionC& place)
    : m_dJobTime(GetJobTime(point.GetDatabase())), m_uRecord(point.GetUniqueId()), m_strId(id), m_place(place)
{
}

bool PegTargetT::IsSamePoint(const PegTargetT& other) const
{
    // Record id 0 stands for no record and matches nothing, so such a target is compared by its
    // place alone.
    return (m_uRecord != 0 && m_uRecord == other.m_uRecord && m_dJobTime == other.m_dJobTime) ||
           GetPlanDistance(m_place, other.m_place) <= BESIDE_IT;
}

std::optional<PegTargetT> FindPegTarget(const ODM::DbTechnicalPointRefC& peg)
{
    const ODM::DbPointResultRefC stakeout = FindStakeout(peg);
    if (stakeout.IsNull()) {
        return std::nullopt;
    }
    const auto read = [&stakeout](const char* key) {
        ODM::DbVariantC value;
        stakeout->GetGenericResult()->GetField(key, value);
        return value;
    };
    PegTargetT target;
    target.m_dJobTime = read(JOB_TIME).GetDoubleVal();
    target.m_uRecord = read(RECORD).GetUIntVal();
    target.m_strId = read(POINT_ID).GetWStringVal();
    target.m_place = InGrid(peg->GetPosition());
    // The deltas are peg minus design, so the design is peg minus delta: a peg at easting 100.03
    // with a delta of 0.03 belongs to 100.00. The height is left as that of the peg.
    target.m_place.SetEasting(target.m_place.GetEasting() - read(EAST).GetDoubleVal());
    target.m_place.SetNorthing(target.m_place.GetNorthing() - read(NORTH).GetDoubleVal());
    return target;
}

ODM::DbTechnicalPointRefC FindPointOfPeg(const ODM::DbTechnicalPointRefC& record)
{
    const auto target = FindPegTarget(record);
    // Looks only in the job of the record. A design in the control job is not found here, and the
    // record itself is returned, as it is for anything that is no staked peg.
    const auto point = target ? FindDesign(record.GetDatabase(), *target) : ODM::DbTechnicalPointRefC();
    return point.IsNull() ? record : FindPlaceOfRow(point);
}

void WritePegTarget(ODM::DbGenericResultC& result, const PegTargetT& target, const SDI::PositionC& peg)
{
    const auto write = [&result](const char* key, double value) {
        // A difference that cannot be computed, such as one with a missing height, must not leave
        // the old number in the field.
        if (GMP::IsNAN(value)) {
            result.RemoveField(key);
        } else {
            result.SetField(key, ODM::DbVariantC(value, ODM::DbVariantC::VU_Length));
        }
    };
    result.SetField(POINT_ID, target.m_strId);
    // The sign has to agree with FindPegTarget, which subtracts these deltas again.
    write(EAST, peg.GetEasting() - target.m_place.GetEasting());
    write(NORTH, peg.GetNorthing() - target.m_place.GetNorthing());
    write(HEIGHT, peg.GetHeight() - target.m_place.GetHeight());
    result.SetField(JOB_TIME, ODM::DbVariantC(target.m_dJobTime, ODM::DbVariantC::VU_Date));
    result.SetField(RECORD, target.m_uRecord);
}

void ReleasePegTarget(const ODM::DbTechnicalPointRefC& peg)
{
    const auto target = FindPegTarget(peg);
    if (!target) {
        return;
    }
    // The peg itself still has its target in its fields, so it has to be left out or the flag
    // would never be cleared.
    const auto isAnother = [&](const ODM::DbTechnicalPointRefC& other) {
        const auto its = other == peg ? std::nullopt : FindPegTarget(other);
        return its && its->IsSamePoint(*target);
    };
    if (std::ranges::none_of(
            FindRecords(ODM::DbAbstractPointC::Find(peg.GetDatabase(), target->m_strId), {PointT::PU_Peg}),
            isAnother)) {
        SetStaked(FindPoints(peg.GetDatabase(), *target), peg.GetDatabase(), false);
    }
}

void RenewPegTarget(const ODM::DbTechnicalPointRefC& peg)
{
    const auto former = FindPegTarget(peg);
    if (!former) {
        return;
    }
    const SDI::PositionC place = InGrid(peg->GetPosition());
    const double distance = GetPlanDistance(former->m_place, place);
    PegTargetT target({}, peg->GetName(), place);  // itself, unless a point with this id is nearer than the former one
    RecordsT points = FindPoints(peg.GetDatabase(), target);
    // Only points nearer to the peg than the former target can replace it: at a distance of 0.50,
    // one at 0.20 stays and one at 0.50 goes.
    std::erase_if(points, [&place, distance](const auto& point) {
        return GetPlanDistance(InGrid(point->GetPosition()), place) >= distance;
    });
    if (points.empty() && distance <= BESIDE_IT) {
        return;  // it stands where it should, whatever it is called
    }
    // Has to come before the other two steps. It reads the former target from the fields that
    // WritePegTarget replaces, and it could clear the flag again on points just flagged.
    ReleasePegTarget(peg);
    SetStaked(points, peg.GetDatabase(), true);
    if (!points.empty()) {
        // The last point is one of the control job if there is any. Without points the peg stays
        // its own target, with deltas of zero.
        target = PegTargetT(points.back(), peg->GetName(), InGrid(GetPlace(points.back())));
    }
    WritePegTarget(*FindStakeout(peg)->GetGenericResult(), target, place);
}

}  // namespace ABL
