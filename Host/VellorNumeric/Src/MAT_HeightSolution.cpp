/*
 * Finds the height of a station as a weighted mean of what each known target gives for it. The
 * final weights follow the distance; if robust, they are multiplied by factors found beforehand in
 * rounds that weight by accuracy instead. The resulting height and its variance then go into the
 * position, whose plan coordinates stay. `SolveHeightTransfer` runs the whole path and marks
 * outliers.
 */
#include "MAT_HeightSolution.h"

#include "MAT_Weighting.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>

namespace MAT {

namespace {

/// `GetWeight(observation)` times the robust weight counts.
template <class WeightT>
HeightSolutionT GetWeightedMean(const std::vector<ObservationT>& observations, WeightT GetWeight,
                                const std::vector<double>& robustWeights)
{
    double weightSum = 0.0;
    double sum = 0.0;
    double errorSum = 0.0;
    for (size_t i = 0; i < observations.size(); ++i) {
        const ObservationT& o = observations[i];
        const double weight = robustWeights[i] * GetWeight(o);
        weightSum += weight;
        // Known height minus measured rise is the station's height from this target: 105.2 − 5.0 =
        // 100.2.
        sum += weight * (o.m_dHeight - o.m_dRise);
        // Propagates each target's own error. The weights need not be inverse variances, so
        // 1/weightSum would not be the variance of the mean.
        errorSum += std::pow(weight * GetHeightSigma(o.m_dSlopeDistance), 2);
    }
    HeightSolutionT solution{sum / weightSum, 0.0, {}, robustWeights};

    double squareSum = 0.0;
    for (size_t i = 0; i < observations.size(); ++i) {
        const ObservationT& o = observations[i];
        solution.m_residuals.push_back(solution.m_dHeight + o.m_dRise - o.m_dHeight);
        squareSum += robustWeights[i] * std::pow(solution.m_residuals.back() / GetHeightSigma(o.m_dSlopeDistance), 2);
    }
    // Targets with weight 0 still get a residual but give no redundancy: of five with one
    // rejected, 4 − 1 = 3 remains.
    const auto used = observations.size() - std::ranges::count(robustWeights, 0.0);
    solution.m_dVariance =
        errorSum / (weightSum * weightSum) * GetVarianceFactor(squareSum, static_cast<int>(used) - 1);
    return solution;
}

/// Found with the observations' own accuracy: weighted by distance, one near target could outvote all others.
std::vector<double> FindRobustWeights(const std::vector<ObservationT>& observations)
{
    constexpr int maxRounds = 50;
    constexpr double smallestStep = 1e-7;

    std::vector<double> weights(observations.size(), 1.0);
    double before = GMP::UNDEFINED;
    for (int round = 0; round < maxRounds; ++round) {
        const HeightSolutionT solution = GetWeightedMean(
            observations, [](const ObservationT& o) { return std::pow(GetHeightSigma(o.m_dSlopeDistance), -2); },
            weights);
        for (size_t i = 0; i < observations.size(); ++i) {
            // Updated before the test below, so the weights handed back belong to the last height
            // computed.
            weights[i] = GetRobustWeight(solution.m_residuals[i] / GetHeightSigma(observations[i].m_dSlopeDistance));
        }
        if (std::abs(solution.m_dHeight - before) < smallestStep) {
            break;
        }
        before = solution.m_dHeight;
    }
    // Near enough, even a small weight would draw the mean towards a wrong height. Where all contradict each other,
    // none is the wrong one.
    const auto isRejected = [](double weight) { return weight < REJECTED_WEIGHT; };
    if (!std::ranges::all_of(weights, isRejected)) {
        std::ranges::replace_if(weights, isRejected, 0.0);
    }
    return weights;
}

}  // namespace

// With power 2, a target at 10 m outweighs one at 100 m by 100 to 1, with power 1 by 10 to 1.
HeightSolutionT SolveHeight(const std::vector<ObservationT>& observations, int distancePower, bool isRobust)
{
    return GetWeightedMean(
        observations, [distancePower](const ObservationT& o) { return std::pow(o.m_dSlopeDistance, -distancePower); },
        isRobust ? FindRobustWeights(observations) : std::vector<double>(observations.size(), 1.0));
}

void WriteHeight(const HeightSolutionT& solution, SDI::PositionC& station)
{
    station.SetHeight(solution.m_dHeight);
    SDI::QualityC quality = station.GetQuality();
    const double factor = quality.GetFactor();
    for (int i = 0; i < 3; ++i) {
        // Moves the common factor into the plan entries before it is reset to 1; otherwise it
        // would also scale the new height variance. Factor 2 turns 1e-6 into 4e-6.
        quality.SetVariance(i, quality.GetVariance(i) * factor * factor);
    }
    quality.SetFactor(1.0);
    quality.SetVariance(3, 0.0);
    quality.SetVariance(4, 0.0);
    quality.SetVariance(5, solution.m_dVariance);
    quality.SetFlags(quality.GetFlags() | SDI::QualityC::QF_Height);
    station.SetQuality(quality);
}

int SolveHeightTransfer(SDI::PositionC& station, ResidualValue* height, const SDI::OPTMeasDataC* measurements,
                        const SDI::PositionC* known, unsigned short n, const SDI::OPTCorrectionC&,
                        const SDI::OPTSetupDataC& oldSetup, double tolerance, int robust, int, int)
{
    std::vector<ObservationT> observations;
    const int code = ReadHeightObservations(measurements, known, n, oldSetup.GetInstrumentHeight(), observations);
    if (code != 0) {
        return code;
    }
    // The height transfer always weights by the inverse square of the distance.
    const HeightSolutionT solution = SolveHeight(observations, 2, robust != 0);
    WriteHeight(solution, station);
    for (size_t i = 0; i < observations.size(); ++i) {
        const double residual = solution.m_residuals[i];
        // When all targets contradict each other, their small weights are kept, so each is used
        // for the height and still marked here.
        const bool isOutlier = std::abs(residual) > tolerance || solution.m_robustWeights[i] < REJECTED_WEIGHT;
        height[i] = {residual, static_cast<short>(isOutlier)};
    }
    return MAT_OneSolution;
}

}  // namespace MAT
