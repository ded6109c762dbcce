#include "STO_NextPoint.h"

#include "ABL_PointPlace.h"
#include "CVT_Converter.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_ManyPoints.h"
#include "STO_Grid.h"

#include <algorithm>
#include <limits>

namespace STO {
namespace {

using PointT = ODM::DbTechnicalPointC;

const ODM::DbTechPointStatusFilterC VISIBLE(0, PointT::TS_LogDeleted);

/// Bench marks may have a height alone.
bool HasPlan(const ODM::DbTechnicalPointRefC& record)
{
    return record->GetPosition().GetNumOfDimensions() >= 2;
}

bool HasGiven(ODM::DbDatabaseC* job)
{
    const ODM::DbTechPointPurposeFilterC ofGiven(ABL::GetGivenPurposes(job));
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&ofGiven);
    filters.Add(&VISIBLE);
    auto record = ODM::DbTechnicalPointExtentC(job).Query(&filters);
    while (!record.IsAtEnd() && !(HasPlan(record.Get()) && ABL::IsGiven(record.Get()))) {
        record.Next();
    }
    return !record.IsAtEnd();
}

bool IsMeasured(const ODM::DbTechnicalPointRefC& target)
{
    const auto purpose = target->GetPurpose();
    return purpose == PointT::PU_Point || purpose == PointT::PU_Mean;
}

/// Points are found from a place in their own system. Empty when there is none.
SDI::PositionC ToWgs84(SDI::PositionC position)
{
    try {
        const bool isDone = CVT::GetActiveSystem() != nullptr &&
                            CVT::ConverterC().Convert(
                                position, {SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal});
        return isDone ? position : SDI::PositionC();
    } catch (const CVT::ErrorC&) {
        return {};
    }
}

}  // namespace

NextPointsC::NextPointsC(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& target, bool onlyUnstaked)
    : m_pJob(job), m_uWithoutFlags(onlyUnstaked ? PointT::FL_Staked : 0)
{
    if (job != nullptr) {
        const bool withMeasured = target.IsInDB() && HasPlan(target) ? IsMeasured(target) : !HasGiven(job);
        m_purposes = withMeasured ? ABL::GetDesignPurposes() : ABL::GetGivenPurposes(job);
    }
}

std::vector<ODM::DbTechnicalPointRefC> NextPointsC::Read() const
{
    std::vector<ODM::DbTechnicalPointRefC> points;
    if (m_pJob != nullptr) {
        const ODM::DbTechPointPurposeFilterC ofPoints(m_purposes);
        const ODM::DbTechPointFlagFilterC flags(0, m_uWithoutFlags);
        ODM::DbTechnicalPointFilterListC filters;
        filters.Add(&ofPoints);
        filters.Add(&flags);
        for (const unsigned id : ODM::ReadPointIds(m_pJob, filters, {0, ODM::DbSortCriterionC::SC_Time})) {
            points.emplace_back(m_pJob, id);
        }
    }
    return points;
}

bool NextPointsC::Contains(const ODM::DbTechnicalPointRefC& record) const
{
    const auto purpose = record->GetPurpose();
    const bool isColumn = purpose == PointT::PU_Known && !ABL::IsGiven(record);
    // A road's pegs are points of their own.
    return std::ranges::count(m_purposes, purpose) > 0 && (record->GetFlags() & m_uWithoutFlags) == 0 && !isColumn &&
           HasPlan(record) && record->GetPosition().GetCoordinateSourcePos() != SDI::PositionC::CSRC_StakedOut &&
           ABL::FindPlace(record->GetAbstractPoint()) == record;
}

ODM::DbTechnicalPointRefC NextPointsC::FindNearest(const SDI::PositionC& position) const
{
    const ODM::DbTechPointPurposeFilterC ofPoints(m_purposes);
    const ODM::DbTechPointFlagFilterC flags(0, m_uWithoutFlags);
    const SDI::PositionC grid = ToGrid(position);
    ODM::DbTechnicalPointRefC point;
    double nearest = std::numeric_limits<double>::infinity();
    for (const SDI::PositionC& place : {grid, ToWgs84(grid)}) {
        const ODM::DbTechPointPositionFilterC around(place);
        if (m_pJob == nullptr || !around.IsValid()) {
            continue;
        }
        ODM::DbTechnicalPointFilterListC filters;
        filters.Add(&ofPoints);  // a watched prism has a hundred thousand rounds on one spot
        filters.Add(&VISIBLE);
        filters.Add(&flags);
        filters.Add(&around);
        auto found = ODM::DbTechnicalPointExtentC(m_pJob).Query(&filters, {0, ODM::DbSortCriterionC::SC_Distance});
        while (!found.IsAtEnd() && !Contains(found.Get())) {
            found.Next();
        }
        const double distance =
            found.IsAtEnd() ? GMP::UNDEFINED : GetPlanDistance(grid, ToGrid(found.Get()->GetPosition()));
        if (distance < nearest) {
            nearest = distance;
            point = found.Get();
        }
    }
    return point;
}

}  // namespace STO
