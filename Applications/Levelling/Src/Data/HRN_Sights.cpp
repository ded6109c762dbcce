#include "HRN_Sights.h"

namespace HRN {

void ForEachSight(const ODM::DbApplicationRefC& line, const std::function<void(const SightT& sight)>& visit)
{
    const ODM::DbOPTMeasurementExtentC measurements(line->GetDatabase());
    for (auto result = line->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
        SightT sight;
        sight.m_result = result.Get();
        sight.m_role = sight.m_result->GetRoleName();
        sight.m_point = sight.m_result->GetTechnicalPoint();
        if (sight.m_point.IsNull()) {
            continue;
        }
        sight.m_values.Attach(*sight.m_result);
        sight.m_measurement = measurements.Find(sight.m_values.GetF1MeasId(0));
        if (!sight.m_measurement.IsNull()) {
            sight.m_station = sight.m_measurement->GetStationPoint();
        }
        if (sight.m_station.IsNull()) {
            sight.m_station = sight.m_point;
        }
        visit(sight);
    }
}

}  // namespace HRN
