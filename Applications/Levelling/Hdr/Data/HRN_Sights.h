#pragma once

#include "HRN_Records.h"
#include "ODM_DbApplication.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"

#include <functional>

namespace HRN {

/// A stored sight of a levelling line.
struct SightT {
    bool IsBacksight() const { return m_role == "Backsight"; }
    bool IsForesight() const { return m_role == "Foresight"; }

    std::string m_role;
    ODM::DbPointResultRefC m_result;
    ODM::DbTechnicalPointRefC m_point;
    ACS::DbPointResultAccessorC m_values;
    ODM::DbOPTMeasurementRefC m_measurement;  ///< the first in face one; may be null
    ODM::DbTechnicalPointRefC m_station;      ///< the sight's own point without a measurement
};

/// Hands over the sights of a line in the order of storing.
void ForEachSight(const ODM::DbApplicationRefC& line, const std::function<void(const SightT& sight)>& visit);

}  // namespace HRN
