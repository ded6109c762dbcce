/*
 * Keeps references to measured points and reads their places and qualities from the database when
 * asked, so the results follow later changes to the points. Database errors are reported here and
 * become empty results, which callers have to test for.
 */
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
    // Copied before the erasure, which makes the iterator invalid. All entries with this id go,
    // and the first is returned.
    const ODM::DbTechnicalPointRefC removed = *found;
    std::erase_if(m_points, [id](const auto& point) { return point.GetUniqueId() == id; });
    return removed;
}

std::vector<Point> DbPointCollection::GetPoints() const
{
    std::vector<Point> places;
    for (const auto& point : m_points) {
        // The result can be shorter than size(), so its indexes need not match those of
        // GetDbPoints.
        if (const Point place = GetPlace(point); !place.IsEmpty()) {
            places.push_back(place);
        }
    }
    return places;
}

SDI::QualityC DbPointCollection::CalculateCQ() const
{
    SDI::QualityC sum;
    sum.SetFlags(SDI::QualityC::QF_Plan | SDI::QualityC::QF_Mixed | SDI::QualityC::QF_Height);
    try {
        for (const auto& point : m_points) {
            const SDI::QualityC quality = point.IsNull() ? SDI::QualityC() : point->GetPosition().GetQuality();
            // A flag survives only if all points have it: one point without a height quality takes
            // it from the sum.
            sum.SetFlags(sum.GetFlags() & quality.GetFlags());
            for (int i = 0; i < 6; ++i) {
                // Variances add up, not deviations: deviations of 3 and 4 give 9 + 16 = 25, thus
                // 5. The absolute value keeps negative entries from cancelling others.
                sum.SetVariance(i, sum.GetVariance(i) + std::abs(quality.GetVariance(i)));
            }
        }
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        // No partial sum, which would look better than the points are.
        return {};
    }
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
