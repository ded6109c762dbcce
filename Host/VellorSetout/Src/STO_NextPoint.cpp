#include "STO_NextPoint.h"

#include "ABL_PointMean.h"
#include "CVT_Converter.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "STO_Grid.h"

#include <algorithm>
#include <limits>

namespace STO {
namespace {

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

std::vector<ODM::DbTechnicalPointC::PurposeT> GetNextPurposes(const ODM::DbDatabaseC* job,
                                                              const ODM::DbTechnicalPointRefC& target)
{
    using PointT = ODM::DbTechnicalPointC;
    const auto purpose = target.IsInDB() ? target->GetPurpose() : PointT::PU_Known;
    const bool isMeasured = purpose == PointT::PU_Point || purpose == PointT::PU_Mean;
    return isMeasured ? std::vector{PointT::PU_Known, PointT::PU_Point, PointT::PU_Mean} : ABL::GetGivenPurposes(job);
}

bool IsNext(const ODM::DbTechnicalPointRefC& point, const ODM::DbTechnicalPointRefC& target)
{
    const auto purpose = point->GetPurpose();
    const bool isPoint = std::ranges::count(GetNextPurposes(point.GetDatabase(), target), purpose) > 0;
    const bool isColumn = purpose == ODM::DbTechnicalPointC::PU_Known && !ABL::IsGiven(point);
    // A road's pegs are points of their own.
    return isPoint && !isColumn && point->GetPosition().GetCoordinateSourcePos() != SDI::PositionC::CSRC_StakedOut &&
           ABL::FindPlace(point->GetAbstractPoint()) == point;
}

bool FindNearest(ODM::DbDatabaseC* job, const SDI::PositionC& position, unsigned withoutFlags,
                 const ODM::DbTechnicalPointRefC& target, ODM::DbTechnicalPointRefC& point)
{
    const ODM::DbTechPointPurposeFilterC ofPoints(GetNextPurposes(job, target));
    const SDI::PositionC grid = ToGrid(position);
    double nearest = std::numeric_limits<double>::infinity();
    for (const SDI::PositionC& place : {grid, ToWgs84(grid)}) {
        const ODM::DbTechPointPositionFilterC around(place);
        if (job == nullptr || !around.IsValid()) {
            continue;
        }
        const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
        const ODM::DbTechPointFlagFilterC flags(0, withoutFlags);
        ODM::DbTechnicalPointFilterListC filters;
        filters.Add(&ofPoints);  // a watched prism has a hundred thousand rounds on one spot
        filters.Add(&notDeleted);
        filters.Add(&flags);
        filters.Add(&around);
        auto found = ODM::DbTechnicalPointExtentC(job).Query(&filters, {0, ODM::DbSortCriterionC::SC_Distance});
        while (!found.IsAtEnd() && !IsNext(found.Get(), target)) {
            found.Next();
        }
        const double distance =
            found.IsAtEnd() ? GMP::UNDEFINED : GetPlanDistance(grid, ToGrid(found.Get()->GetPosition()));
        if (distance < nearest) {
            nearest = distance;
            point = found.Get();
        }
    }
    return nearest < std::numeric_limits<double>::infinity();
}

}  // namespace STO
