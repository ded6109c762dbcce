#include "STO_NextPoint.h"

#include "ABL_PointMean.h"
#include "CVT_Converter.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "ODM_DbTechPointPositionFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "STO_Grid.h"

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

bool IsGiven(const ODM::DbTechnicalPointRefC& point)
{
    using PointT = ODM::DbTechnicalPointC;
    const auto purpose = point->GetPurpose();
    const bool isPoint = purpose == PointT::PU_Known || purpose == PointT::PU_Point || purpose == PointT::PU_Mean;
    // A road's pegs are points of their own.
    return isPoint && point->GetPosition().GetCoordinateSourcePos() != SDI::PositionC::CSRC_StakedOut &&
           ABL::FindPlace(point->GetAbstractPoint()) == point;
}

bool FindNearest(ODM::DbDatabaseC* job, const SDI::PositionC& position, unsigned withoutFlags,
                 ODM::DbTechnicalPointRefC& point)
{
    using PointT = ODM::DbTechnicalPointC;
    const ODM::DbTechPointPurposeFilterC ofPoints({PointT::PU_Known, PointT::PU_Point, PointT::PU_Mean});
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
        if (withoutFlags != 0) {
            filters.Add(&ofPoints);  // a watched prism has a hundred thousand rounds on one spot
        }
        filters.Add(&notDeleted);
        filters.Add(&flags);
        filters.Add(&around);
        auto found = ODM::DbTechnicalPointExtentC(job).Query(&filters, {0, ODM::DbSortCriterionC::SC_Distance});
        while (!found.IsAtEnd() && withoutFlags != 0 && !IsGiven(found.Get())) {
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
