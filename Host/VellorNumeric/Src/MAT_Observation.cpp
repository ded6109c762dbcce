#include "MAT_Observation.h"

#include "GMAT_Angle.h"
#include "MAT_Angle.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <cmath>

namespace MAT {

namespace {

using SDI::CrsC;

constexpr int MAX_TARGETS = 10;

enum ValidityT : unsigned { VA_Hz = 1, VA_V = 2, VA_SlopeDistance = 4 };

bool Has(const SDI::OPTMeasDataC& measurement, unsigned validity)
{
    return (measurement.GetValidity() & validity) == validity;
}

bool HasDistance(const SDI::OPTMeasDataC& measurement)
{
    return Has(measurement, VA_V | VA_SlopeDistance) && measurement.GetSlopeDistance() > 0.0;
}

/// A position that says nothing of itself is in the job's grid.
bool IsInGrid(const CrsC& crs)
{
    return crs.GetSystemKind() == 0 || (crs.GetSystemKind() == CrsC::CS_Grid && crs.GetDatumKind() == CrsC::GD_Local);
}

}  // namespace

int ReadPlanObservations(const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n, bool needDistances,
                         std::vector<ObservationT>& observations)
{
    if (n < 1 || n > MAX_TARGETS) {
        return MAT_DataMissing;
    }
    for (int i = 0; i < n; ++i) {
        const SDI::OPTMeasDataC& measurement = measurements[i];
        if (known[i].GetNumOfDimensions() < 2 || !Has(measurement, VA_Hz) ||
            (needDistances && !HasDistance(measurement))) {
            return MAT_DataMissing;
        }
        if (!IsInGrid(known[i].GetCRS())) {
            return MAT_NotConvertible;
        }
        ObservationT observation;
        observation.m_dHz = measurement.GetHz();
        observation.m_dEasting = known[i].GetEasting() - known[0].GetEasting();
        observation.m_dNorthing = known[i].GetNorthing() - known[0].GetNorthing();
        double v = measurement.GetV();
        if (Has(measurement, VA_V) && v > GMAT::PI) {
            ConvertFace(observation.m_dHz, v);
        }
        if (HasDistance(measurement)) {
            observation.m_dDistance = measurement.GetSlopeDistance() * std::sin(v);
        }
        observations.push_back(observation);
    }
    return 0;
}

int ReadHeightObservations(const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n,
                           double instrumentHeight, std::vector<ObservationT>& observations)
{
    if (n < 1 || n > MAX_TARGETS) {
        return MAT_DataMissing;
    }
    for (int i = 0; i < n; ++i) {
        const SDI::OPTMeasDataC& measurement = measurements[i];
        const bool hasHeight = known[i].GetNumOfDimensions() % 2 == 1;
        if (!hasHeight || !HasDistance(measurement)) {
            return MAT_DataMissing;
        }
        if (!IsInGrid(known[i].GetCRS()) && known[i].GetCRS().GetSystemKind() != CrsC::CS_Vertical) {
            return MAT_NotConvertible;
        }
        ObservationT observation;
        observation.m_dSlopeDistance = measurement.GetSlopeDistance();
        observation.m_dRise = instrumentHeight + measurement.GetSlopeDistance() * std::cos(measurement.GetV()) -
                              measurement.GetReflectorHeight();
        observation.m_dHeight = known[i].GetHeight();
        observations.push_back(observation);
    }
    return 0;
}

}  // namespace MAT
