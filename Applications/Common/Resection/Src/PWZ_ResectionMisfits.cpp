#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "MAT_Result.h"
#include "PWZ_Resection.h"

#include <algorithm>
#include <cmath>

namespace PWZ {

/// The position from some of the targets alone; nothing when they fix none.
std::optional<ResectionResults> Resection::SolveWithout(const std::vector<bool>& isOut) const
{
    std::vector<SDI::OPTMeasDataC> measurements;
    std::vector<SDI::PositionC> positions;
    for (std::size_t i = 0; i < isOut.size(); ++i) {
        if (!isOut[i]) {
            measurements.push_back(m_usedMeasurements[i]);
            positions.push_back(m_usedPositions[i]);
        }
    }
    ResectionResults results;
    results.m_station1 = results.m_station2 = m_results.m_station1;
    const bool withScale = m_bComputeScale && positions.size() > 2;  // with one of their own, any two would agree
    const int status = SolveFreeStation(results, measurements, positions, withScale, 0);
    return status == MAT::MAT_OneSolution || status == MAT::MAT_TwoSolutions ? std::optional(results) : std::nullopt;
}

/// One target that was moved pulls the station towards it, until the others seem to be wrong. So those are marked
/// without which the rest agrees.
void Resection::MarkMisfits()
{
    const auto isAgreed = [](const ResectionResults& results) {
        return !results.HasDirectionOutlier() && !results.HasDistanceOutlier();
    };
    const auto getMisfit = [](const ResectionResults& results) {
        double sum = 0.0;
        for (std::size_t i = 0; i < ResectionResults::MAX_TARGETS; ++i) {
            if (IsValueDefined(&results.m_east[i])) {
                sum += std::pow(results.m_east[i], 2) + std::pow(results.m_north[i], 2);
            }
        }
        return sum;
    };
    std::vector<bool> isOut(m_usedPositions.size(), false);
    // A Helmert transformation marks nothing itself.
    ResectionResults best = m_results.IsHelmert() ? SolveWithout(isOut).value_or(m_results) : m_results;
    while (!isAgreed(best) && std::ranges::count(isOut, false) > 2) {
        std::optional<ResectionResults> next;
        std::size_t worst = 0;
        for (std::size_t i = 0; i < isOut.size(); ++i) {
            if (isOut[i]) {
                continue;
            }
            isOut[i] = true;
            const auto results = SolveWithout(isOut);
            isOut[i] = false;
            if (results && (!next || getMisfit(*results) < getMisfit(*next))) {
                next = results;
                worst = i;
            }
        }
        if (!next) {
            return;
        }
        isOut[worst] = true;
        best = *next;
    }
    for (std::size_t i = 0; i < isOut.size(); ++i) {
        m_results.m_direction[i].outlier = m_results.m_distance[i].outlier = 0;
        if (isOut[i]) {
            MarkMisfit(i, best);
        }
    }
    m_results.m_dPullOfOutliers = std::hypot(best.m_station1.GetEasting() - m_results.m_station1.GetEasting(),
                                             best.m_station1.GetNorthing() - m_results.m_station1.GetNorthing());
}

/// Whether direction or distance is wrong, or both, seen from where the others put the station.
void Resection::MarkMisfit(std::size_t target, const ResectionResults& others)
{
    const SDI::OPTMeasDataC& measurement = m_usedMeasurements[target];
    double hz = measurement.GetHz() + others.m_setup1.GetOrientation() - m_setupOld.GetOrientation();
    double v = measurement.GetV();
    if (v > GMAT::PI) {
        MAT::ConvertFace(hz, v);
    }
    const double dE = m_usedPositions[target].GetEasting() - others.m_station1.GetEasting();
    const double dN = m_usedPositions[target].GetNorthing() - others.m_station1.GetNorthing();
    const double length = std::hypot(dE, dN);
    const double across = std::abs(MAT::AngleDifference(hz, std::atan2(dE, dN))) * length;
    const bool hasDistance = (measurement.GetValidity() & SDI::OPTMeasDataC::VF_SlopeDistance) != 0;
    const double along = hasDistance ? std::abs(measurement.GetSlopeDistance() * std::sin(v) - length) : 0.0;
    const double limit = std::min(m_dPositionTolerance, std::max(across, along));
    m_results.m_direction[target].outlier = across >= limit ? 1 : 0;
    m_results.m_distance[target].outlier = along >= limit ? 1 : 0;
}

/// One wrong height draws the mean towards it, until the right ones seem to be wrong. Robust weights show which it is.
void Resection::MarkHeightMisfits(SDI::PositionC station)
{
    ResectionResults::ResidualsT robust = m_results.m_height;
    SolveTransferHeight(station, robust, 1);
    for (std::size_t i = 0; i < robust.size(); ++i) {
        m_results.m_height[i].outlier = robust[i].outlier;
    }
}

}  // namespace PWZ
