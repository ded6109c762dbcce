#pragma once

#include "ODM_DbApplication.h"
#include "ODM_DbOPTMeasurement.h"

#include <functional>
#include <optional>
#include <vector>

namespace HRN {

/// A stored sight of a levelling line.
struct SightT {
    bool IsBacksight() const { return m_role == ODM::DbApplicationC::BACKSIGHT; }
    bool IsForesight() const { return m_role == ODM::DbApplicationC::FORESIGHT; }

    std::string m_role;
    ODM::DbTechnicalPointRefC m_point;
    ODM::DbOPTMeasurementRefC m_measurement;  ///< the first in face one; may be null
    ODM::DbTechnicalPointRefC m_station;      ///< of a backsight; else the sight's own point
    std::optional<double> m_heightDifference;

    // Of backsights.
    std::optional<double> m_instrumentElevation;
    std::optional<double> m_stationDistance;
    std::optional<double> m_stationDistanceBalance;
    std::optional<double> m_stationHeightDifference;
    std::optional<double> m_totalDistance;  ///< of the line, with this station
    std::optional<double> m_totalDistanceBalance;
};

/// In the order of storing, until the function answers false.
void VisitSights(const ODM::DbApplicationRefC& line, const std::function<bool(SightT)>& visit);
std::vector<SightT> ReadSights(const ODM::DbApplicationRefC& line);

/// As users read it.
StringC GetRoleText(const SightT& sight);
/// Undefined for a point without a height in the job's grid.
double GetElevation(const ODM::DbTechnicalPointRefC& point);
/// Typed as the screen shows it, it is the known height, which has more digits.
bool IsSameHeight(double known, double typed);

}  // namespace HRN
