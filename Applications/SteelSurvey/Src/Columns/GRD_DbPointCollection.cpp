#include "GRD_DbPointCollection.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_ReportDbError.h"
#include "GMP_Point3D.h"
#include "ODM_DbError.h"
#include "SDI_Position.h"

#include <algorithm>

namespace GRD {

ODM::DbTechnicalPointRefC DbPointCollection::RemoveLast()
{
    if (m_points.empty()) {
        return {};
    }
    const ODM::DbTechnicalPointRefC last = m_points.back();
    m_points.pop_back();
    return last;
}

ODM::DbTechnicalPointRefC DbPointCollection::Remove(unsigned id)
{
    const auto found = std::ranges::find(m_points, id, &ODM::DbTechnicalPointRefC::GetUniqueId);
    if (found == m_points.end()) {
        return {};
    }
    const ODM::DbTechnicalPointRefC removed = *found;
    std::erase_if(m_points, [id](const auto& point) { return point.GetUniqueId() == id; });
    return removed;
}

std::vector<Point> DbPointCollection::GetPoints() const
{
    std::vector<Point> places;
    for (const auto& point : m_points) {
        if (const Point place = GetPlace(point); !place.IsEmpty()) {
            places.push_back(place);
        }
    }
    return places;
}

SDI::QualityC DbPointCollection::CalculateCQ() const
{
    constexpr struct {
        unsigned m_uFlag;
        int m_iFirst;
        int m_iLast;
    } groups[] = {{SDI::QualityC::QF_Plan, 0, 2}, {SDI::QualityC::QF_Mixed, 3, 4}, {SDI::QualityC::QF_Height, 5, 5}};

    SDI::QualityC sum;
    try {
        for (const auto& point : m_points) {
            const SDI::QualityC quality = point.IsNull() ? SDI::QualityC() : point->GetPosition().GetQuality();
            for (const auto& group : groups) {
                for (int i = group.m_iFirst; i <= group.m_iLast && (quality.GetFlags() & group.m_uFlag) != 0; ++i) {
                    sum.SetVariance(i, sum.GetVariance(i) + std::abs(quality.GetVariance(i)));
                }
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return {};
    }
    sum.SetFlags(SDI::QualityC::QF_Plan | SDI::QualityC::QF_Mixed | SDI::QualityC::QF_Height);
    return sum;
}

Point GetPlace(const ODM::DbTechnicalPointRefC& point)
{
    GMP::Point3DC place;
    try {
        if (!point.IsNull() && ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(point, place, 1, 0)) {
            return Point(place);
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
    }
    return {};
}

}  // namespace GRD
