#include "HRN_Sights.h"

#include "HRN_Records.h"

namespace HRN {

std::vector<SightT> ReadSights(const ODM::DbApplicationRefC& line)
{
    std::vector<SightT> sights;
    const ODM::DbOPTMeasurementExtentC measurements(line->GetDatabase());
    for (auto result = line->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
        SightT sight;
        sight.m_result = result.Get();
        sight.m_role = sight.m_result->GetRoleName();
        sight.m_point = sight.m_result->GetTechnicalPoint();
        if (sight.m_point.IsNull()) {
            continue;
        }
        ACS::DbPointResultAccessorC values;
        values.Attach(*sight.m_result);
        sight.m_heightDifference = values.GetHeightDiffAvg();
        sight.m_measurement = measurements.Find(values.GetF1MeasId(0));
        if (sight.IsBacksight()) {
            sight.m_instrumentElevation = values.GetInstrElevation();
            sight.m_stationDistance = values.GetStnDistance();
            sight.m_stationDistanceBalance = values.GetStnDistBalance();
            sight.m_stationHeightDifference = values.GetStnDeltaHeight();
            sight.m_totalDistance = values.GetTotalDistance();
            sight.m_totalDistanceBalance = values.GetDistanceBalance();
            if (!sight.m_measurement.IsNull()) {
                sight.m_station = sight.m_measurement->GetStationPoint();
            }
        }
        if (sight.m_station.IsNull()) {
            sight.m_station = sight.m_point;
        }
        sights.push_back(std::move(sight));
    }
    return sights;
}

}  // namespace HRN
