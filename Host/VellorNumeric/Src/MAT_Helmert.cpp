/*
 * Finds a station's place and orientation from targets with known coordinates by a closed
 * least-squares similarity, or just its height when SF_HeightOnly is set. SolveHelmert reads the
 * targets into observations, SolveSimilarity gets turn, scale and place without iterating, and
 * ComputeVariances linearises around that result to get the variances. Both steps work on one
 * PlanSolutionT, and the second needs what the first filled in. The caller's plan results are
 * written after both have succeeded, so a failure leaves them as they were. Plan coordinates stay
 * relative to the first known point until WriteStation adds it back.
 */
#include "MAT_HeightSolution.h"
#include "MAT_NormalEquations.h"
#include "MAT_PlanSolution.h"
#include "MAT_Weighting.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <cmath>

namespace MAT {

namespace {

struct MeanT {
    double m_dX = 0.0;
    double m_dY = 0.0;
};

/// Similarity of the measured onto the known points, all with the same weight. False when they fix none.
bool SolveSimilarity(const std::vector<ObservationT>& observations, bool withScale, PlanSolutionT& solution)
{
    // A length, so it is squared before it is compared with the sums of squares. A single target
    // has spread 0 and fails here, as do targets that all share one place.
    constexpr double smallestSpread = 0.001;

    // x and y as seen from the station, y in the direction of Hz 0.
    const auto measured = [](const ObservationT& o) {
        return MeanT{o.m_dDistance * std::sin(o.m_dHz), o.m_dDistance * std::cos(o.m_dHz)};
    };
    const double n = static_cast<double>(observations.size());
    MeanT measuredMean;
    MeanT knownMean;
    for (const ObservationT& o : observations) {
        measuredMean.m_dX += measured(o).m_dX / n;
        measuredMean.m_dY += measured(o).m_dY / n;
        knownMean.m_dX += o.m_dEasting / n;
        knownMean.m_dY += o.m_dNorthing / n;
    }
    double along = 0.0;
    double across = 0.0;
    double measuredSpread = 0.0;
    double knownSpread = 0.0;
    for (const ObservationT& o : observations) {
        const double mx = measured(o).m_dX - measuredMean.m_dX;
        const double my = measured(o).m_dY - measuredMean.m_dY;
        const double kx = o.m_dEasting - knownMean.m_dX;
        const double ky = o.m_dNorthing - knownMean.m_dY;
        // Cosine and sine part of the fit: turning the measured vectors by atan2(across, along)
        // brings them closest to the known ones. Vectors from the means keep the unknown station
        // out of these sums.
        along += mx * kx + my * ky;
        across += my * kx - mx * ky;
        measuredSpread += mx * mx + my * my;
        knownSpread += kx * kx + ky * ky;
    }
    if (std::min(measuredSpread, knownSpread) < smallestSpread * smallestSpread) {
        return false;
    }
    // Measured (0, 10) and (10, 0) with reduced known points (0, 0) and (-10, -10) give along 0
    // and across 100, so the turn is π/2. The measured spread is 100, so the scale is 1.
    solution.m_dTurn = std::atan2(across, along);
    solution.m_dScale = withScale ? std::hypot(along, across) / measuredSpread : 1.0;
    const double s = solution.m_dScale * std::sin(solution.m_dTurn);
    const double c = solution.m_dScale * std::cos(solution.m_dTurn);
    // The station is the origin of the measured system, hence the known mean minus the turned and
    // scaled measured mean. In the example above that is -5 - 5 = -10 east and -5 + 5 = 0 north of
    // the first target.
    solution.m_dEasting = knownMean.m_dX - c * measuredMean.m_dX - s * measuredMean.m_dY;
    solution.m_dNorthing = knownMean.m_dY + s * measuredMean.m_dX - c * measuredMean.m_dY;
    return true;
}

bool ComputeVariances(const std::vector<ObservationT>& observations, bool withScale, PlanSolutionT& solution)
{
    constexpr double weight = 1.0 / (SIGMA_POINT * SIGMA_POINT);

    NormalEquationsC normalEquations({false, false, false, !withScale});
    double squareSum = 0.0;
    for (const ObservationT& o : observations) {
        const double x = o.m_dDistance * std::sin(o.m_dHz + solution.m_dTurn);
        const double y = o.m_dDistance * std::cos(o.m_dHz + solution.m_dTurn);
        // Derivatives of the target's computed easting, then northing, by station easting, station
        // northing, turn and scale. The misclosure can be 0 because only the cofactors are read,
        // not the solution.
        normalEquations.Add({1.0, 0.0, solution.m_dScale * y, x}, 0.0, weight);
        normalEquations.Add({0.0, 1.0, -solution.m_dScale * x, y}, 0.0, weight);
        const PlanResidualT residual = GetResidual(o, solution);
        squareSum += weight * (std::pow(residual.m_dEasting, 2) + std::pow(residual.m_dNorthing, 2));
    }
    if (!normalEquations.Solve()) {
        return false;
    }
    const int unknowns = withScale ? 4 : 3;
    // Each target gives two equations: two targets leave 4 - 4 = 0 surplus ones with a free scale
    // and 4 - 3 = 1 with a held one.
    const double factor = GetVarianceFactor(squareSum, 2 * static_cast<int>(observations.size()) - unknowns);
    solution.m_dVarianceEE = factor * normalEquations.GetCofactor(0, 0);
    solution.m_dVarianceNE = factor * normalEquations.GetCofactor(0, 1);
    solution.m_dVarianceNN = factor * normalEquations.GetCofactor(1, 1);
    solution.m_dVarianceTurn = factor * normalEquations.GetCofactor(2, 2);
    return true;
}

}  // namespace

int SolveHelmert(SDI::PositionC& station, SDI::OPTSetupDataC& setup, ResidualValue* direction, ResidualValue* distance,
                 ResidualValue* height, double* east, double* north, double& scale,
                 const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n,
                 const SDI::OPTSetupDataC& oldSetup, int flags, int heightWeighting)
{
    std::vector<ObservationT> observations;
    if ((flags & SF_HeightOnly) != 0) {
        const int code = ReadHeightObservations(measurements, known, n, oldSetup.GetInstrumentHeight(), observations);
        if (code != 0) {
            return code;
        }
        const HeightSolutionT solution = SolveHeight(observations, heightWeighting == 0 ? 1 : 2, false);
        WriteHeight(solution, station);
        for (size_t i = 0; i < observations.size(); ++i) {
            height[i] = {solution.m_residuals[i], 0};
        }
        return MAT_OneSolution;
    }

    if (const int code = ReadPlanObservations(measurements, known, n, true, observations); code != 0) {
        return code;
    }
    const bool withScale = (flags & SF_Scale) != 0;
    PlanSolutionT solution;
    if (!SolveSimilarity(observations, withScale, solution) || !ComputeVariances(observations, withScale, solution)) {
        return MAT_Undetermined;
    }
    WriteStation(solution, known[0], station);
    WriteOrientation(solution, oldSetup, setup);
    WritePointResiduals(observations, solution, east, north);
    // The reader adds one observation per target in the given order, so i is also the index in the
    // caller's arrays.
    for (size_t i = 0; i < observations.size(); ++i) {
        const PlanResidualT residual = GetResidual(observations[i], solution);
        direction[i] = {residual.m_dDirection, 0};
        distance[i] = {residual.m_dDistance, 0};
    }
    scale = solution.m_dScale;
    return MAT_OneSolution;
}

}  // namespace MAT
