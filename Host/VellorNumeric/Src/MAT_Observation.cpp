/*
 * Checks the caller's targets and turns them into observations for the station solvers, one per
 * target in the given order. The plan reader yields face 1 directions, horizontal distances and
 * reduced coordinates; the height reader yields slope distances, rises and heights. Both append to
 * the vector and stop at the first unusable target, so after a code other than 0 the vector may
 * hold a part of the targets.
 */
#include "MAT_Observation.h"

#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <cmath>

namespace MAT {

namespace {

using SDI::CrsC;
using Measurement = SDI::OPTMeasDataC;

constexpr int MAX_TARGETS = 10;

// True only when all the requested bits are set.
bool Has(const Measurement& measurement, unsigned validity)
{
    return (measurement.GetValidity() & validity) == validity;
}

bool HasDistance(const Measurement& measurement)
{
    return Has(measurement, Measurement::VF_V | Measurement::VF_SlopeDistance) && measurement.GetSlopeDistance() > 0.0;
}

/// A position that says nothing of itself is in the job's grid.
bool IsInGrid(const CrsC& crs)
{
    return crs.GetSystemKind() == CrsC::CS_None ||
           (crs.GetSystemKind() == CrsC::CS_Grid && crs.GetDatumKind() == CrsC::GD_Local);
}

}  // namespace

int ReadPlanObservations(const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n, bool needDistances,
                         std::vector<ObservationT>& observations)
{
    if (n < 1 || n > MAX_TARGETS) {
        return MAT_DataMissing;
    }
    for (int i = 0; i < n; ++i) {
        const Measurement& measurement = measurements[i];
        if (known[i].GetNumOfDimensions() < 2 || !Has(measurement, Measurement::VF_Hz) ||
            (needDistances && !HasDistance(measurement))) {
            return MAT_DataMissing;
        }
        if (!IsInGrid(known[i].GetCRS())) {
            return MAT_NotConvertible;
        }
        ObservationT observation;
        observation.m_dHz = measurement.GetHz();
        // The first target becomes (0, 0), so whoever uses the solution must add known[0] again.
        observation.m_dEasting = known[i].GetEasting() - known[0].GetEasting();
        observation.m_dNorthing = known[i].GetNorthing() - known[0].GetNorthing();
        double v = measurement.GetV();
        // A vertical angle beyond π means face 2. Direction and angle are converted together,
        // before the sine is taken, so that the horizontal distance comes out positive.
        if (Has(measurement, Measurement::VF_V) && v > GMAT::PI) {
            ConvertFace(observation.m_dHz, v);
        }
        // Without a distance the field stays undefined, which is how later steps recognise a
        // target with a direction only.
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
        const Measurement& measurement = measurements[i];
        const bool hasHeight = known[i].GetNumOfDimensions() % 2 == 1;
        if (!hasHeight || !HasDistance(measurement)) {
            return MAT_DataMissing;
        }
        // Purely vertical systems are accepted here, because plan coordinates are not used.
        if (!IsInGrid(known[i].GetCRS()) && known[i].GetCRS().GetSystemKind() != CrsC::CS_Vertical) {
            return MAT_NotConvertible;
        }
        ObservationT observation;
        observation.m_dSlopeDistance = measurement.GetSlopeDistance();
        // Instrument height 1.5, measured rise 2.0 and reflector height 1.3 give 2.2 between the
        // ground points.
        observation.m_dRise = instrumentHeight + measurement.GetRise() - measurement.GetReflectorHeight();
        observation.m_dHeight = known[i].GetHeight();
        observations.push_back(observation);
    }
    return 0;
}

}  // namespace MAT
