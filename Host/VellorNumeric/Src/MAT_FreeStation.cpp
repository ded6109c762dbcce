/*
 * Computes place, orientation and scale of a station from directions and distances to known
 * points. For a free station, a scan over all orientations supplies rough starts; a station that
 * stays needs one start, from the mean orientation. Gauss-Newton refines each start, equal results
 * are merged, and the best one or two are kept. Robust reweighting, if asked for, follows only
 * then, just before the results are written. All of this runs in coordinates relative to the first
 * known point, which is handed over again when the station is written.
 */
#include "GMAT_Constants.h"
#include "MAT_NormalEquations.h"
#include "MAT_PlanSolution.h"
#include "MAT_Weighting.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

namespace MAT {

namespace {

// The order is shared by `m_held`, the rows of the equations and their solution; changing it means
// changing every row written out below.
enum UnknownT { UN_Easting, UN_Northing, UN_Turn, UN_Scale };

// Factors on top of the accuracy of an observation: 1 leaves it at full weight, and the robust
// rounds lower it.
struct WeightsT {
    double m_dDirection = 1.0;
    double m_dDistance = 1.0;
};

struct CandidateT {
    PlanSolutionT m_solution;
    // In square metres from `SolveForTurn`, but in units of the observations' own variance from
    // `Refine`, so the two must not be compared.
    double m_dSquareSum = 0.0;
    // One entry for each observation, in the same order. `Refine` reads them by index, so they
    // must be filled before it is called; the scan leaves them empty.
    std::vector<WeightsT> m_weights;
};

bool HasDistance(const ObservationT& observation)
{
    return !GMP::IsNAN(observation.m_dDistance);
}

double GetLength(const ObservationT& observation, const PlanSolutionT& solution)
{
    // Length between the coordinates, without the scale; a measured distance compares with this
    // divided by the scale.
    return std::hypot(observation.m_dEasting - solution.m_dEasting, observation.m_dNorthing - solution.m_dNorthing);
}

class FreeStationC {
public:
    FreeStationC(std::vector<ObservationT> observations, int flags)
        : m_observations(std::move(observations)),
          m_held{(flags & SF_Position) == 0, (flags & SF_Position) == 0, false, (flags & SF_Scale) == 0}
    {
    }

    const std::vector<ObservationT>& GetObservations() const { return m_observations; }
    bool IsHeld(UnknownT unknown) const { return m_held[unknown]; }

    /// What is unknown, and no more observations than that.
    int GetRedundancy() const
    {
        // Each observation counts once for its direction and once more if it has a distance. Three
        // targets, two of them with distances, give 5; less easting, northing and turn, 2 remain.
        const auto distances = std::count_if(m_observations.begin(), m_observations.end(), HasDistance);
        return static_cast<int>(m_observations.size() + distances - std::count(m_held.begin(), m_held.end(), false));
    }

    /// Places to start from, one near each solution; the old station may be anywhere.
    std::vector<PlanSolutionT> FindStarts() const;
    /// Orientation for a station that stays where it is.
    PlanSolutionT GetStartAt(double easting, double northing) const;

    /// By Gauss-Newton: each row has the derivatives by easting, northing, turn and scale. MAT_OneSolution, or why
    /// there is none.
    int Refine(CandidateT& candidate) const;
    // Expects a candidate that `Refine` has already brought to a solution, since the first weights
    // come from its residuals.
    void RefineRobustly(CandidateT& candidate) const;

private:
    /// For a given orientation the rest is linear. The square sum tells how well the orientation fits.
    std::optional<CandidateT> SolveForTurn(double turn) const;

    std::vector<ObservationT> m_observations;
    std::array<bool, NormalEquationsC::MAX_UNKNOWNS> m_held;
};

std::optional<CandidateT> FreeStationC::SolveForTurn(double turn) const
{
    struct EquationT {
        NormalEquationsC::RowT m_row;
        double m_dMisclosure;
    };
    std::vector<EquationT> equations;
    for (const ObservationT& o : m_observations) {
        // Bearing to the target under the trial turn. With s and c fixed, station and scale enter
        // the equations linearly, so no start values are needed.
        const double s = std::sin(o.m_dHz + turn);
        const double c = std::cos(o.m_dHz + turn);
        if (HasDistance(o)) {
            // Station plus scaled distance must give the target. The scale unknown is the
            // deviation from 1, hence the unscaled part on the right: bearing π/2, distance 100
            // and target easting 300 give E + 100x = 200.
            equations.push_back({{1.0, 0.0, 0.0, o.m_dDistance * s}, o.m_dEasting - o.m_dDistance * s});
            equations.push_back({{0.0, 1.0, 0.0, o.m_dDistance * c}, o.m_dNorthing - o.m_dDistance * c});
        } else {  // the station lies on the line that is seen under this bearing
            // The misclosure is then the distance across the line, in metres like the other
            // equations. A line has no sense, so a turn and its opposite fit such directions
            // equally well here.
            equations.push_back({{c, -s, 0.0, 0.0}, o.m_dEasting * c - o.m_dNorthing * s});
        }
    }
    auto held = m_held;
    // The turn is given for this trial, and its column holds only zeros; left free, it would make
    // the equations singular.
    held[UN_Turn] = true;
    NormalEquationsC normalEquations(held);
    for (const EquationT& equation : equations) {
        normalEquations.Add(equation.m_row, equation.m_dMisclosure, 1.0);
    }
    if (!normalEquations.Solve()) {
        return std::nullopt;
    }
    const auto& x = normalEquations.GetSolution();
    CandidateT candidate;
    candidate.m_solution = {
        .m_dEasting = x[UN_Easting], .m_dNorthing = x[UN_Northing], .m_dTurn = turn, .m_dScale = 1.0 + x[UN_Scale]};
    for (const EquationT& equation : equations) {
        double residual = -equation.m_dMisclosure;
        for (size_t i = 0; i < x.size(); ++i) {
            // Row times solution minus misclosure, in metres. All rows count alike, which is
            // enough to compare one trial turn with the next.
            residual += equation.m_row[i] * x[i];
        }
        candidate.m_dSquareSum += residual * residual;
    }
    return candidate;
}

std::vector<PlanSolutionT> FreeStationC::FindStarts() const
{
    // One degree for each step.
    constexpr int steps = 360;

    std::vector<CandidateT> circle;
    for (int i = 0; i < steps; ++i) {
        // A turn without a solution gets an infinite sum, so it keeps its place on the circle but
        // can never be a lowest point.
        circle.push_back(
            SolveForTurn(i * 2.0 * GMAT::PI / steps)
                .value_or(CandidateT{
                    .m_solution = {}, .m_dSquareSum = std::numeric_limits<double>::infinity(), .m_weights = {}}));
    }
    std::vector<PlanSolutionT> starts;
    for (int i = 0; i < steps; ++i) {
        const double here = circle[i].m_dSquareSum;
        // Lowest compared with both neighbours, where the indices wrap round: entry 0 is compared
        // with 359 and 1. Strict on one side only, so two equal neighbours at the bottom yield one
        // lowest point, not two or none.
        const bool isLowest =
            here < circle[(i + steps - 1) % steps].m_dSquareSum && here <= circle[(i + 1) % steps].m_dSquareSum;
        // Two solutions may lie so close together that only their neighbours on the circle lead to one each.
        for (const int beside : {0, steps - 1, 1}) {
            const PlanSolutionT& start = circle[(i + beside) % steps].m_solution;
            // With a free scale, the opposite orientation can fit just as well with a negative
            // scale, which mirrors the targets through the station. Such starts are dropped.
            if (isLowest && start.m_dScale > 0.0) {
                starts.push_back(start);
            }
        }
    }
    return starts;
}

PlanSolutionT FreeStationC::GetStartAt(double easting, double northing) const
{
    // Each target gives its own turn, bearing minus reading. Summing sines and cosines averages
    // them across the zero direction: 359° and 1° give 0°, where a plain mean would give 180°.
    double s = 0.0;
    double c = 0.0;
    for (const ObservationT& o : m_observations) {
        const double turn = std::atan2(o.m_dEasting - easting, o.m_dNorthing - northing) - o.m_dHz;
        s += std::sin(turn);
        c += std::cos(turn);
    }
    return {.m_dEasting = easting, .m_dNorthing = northing, .m_dTurn = std::atan2(s, c)};
}

int FreeStationC::Refine(CandidateT& candidate) const
{
    constexpr int maxSteps = 100;
    constexpr double smallestStep = 1e-7;  // metres; the others in proportion
    constexpr double samePlace = 0.001;

    PlanSolutionT& solution = candidate.m_solution;
    for (int step = 0; step < maxSteps; ++step) {
        NormalEquationsC normalEquations(m_held);
        candidate.m_dSquareSum = 0.0;
        for (size_t i = 0; i < m_observations.size(); ++i) {
            const ObservationT& o = m_observations[i];
            const PlanResidualT residual = GetResidual(o, solution);
            const double dE = o.m_dEasting - solution.m_dEasting;
            const double dN = o.m_dNorthing - solution.m_dNorthing;
            const double length = GetLength(o, solution);
            // The direction row divides by the squared length and would grow without bound here.
            if (length < samePlace) {
                return MAT_Undetermined;  // no direction leads from a place to itself
            }
            const auto add = [&](const NormalEquationsC::RowT& row, double misclosure, double sigma, double factor) {
                // Dividing by the variance makes directions and distances comparable: a misclosure
                // of 0.004 m with a sigma of 0.002 m adds 4 to the square sum.
                const double weight = factor / (sigma * sigma);
                normalEquations.Add(row, misclosure, weight);
                candidate.m_dSquareSum += weight * misclosure * misclosure;
            };
            // Derivatives of the computed direction, bearing minus turn. The signs of the first
            // two follow from moving the station, not the target. The sigma depends on the present
            // length, so the weight changes from step to step.
            add({-dN / (length * length), dE / (length * length), -1.0, 0.0}, residual.m_dDirection,
                GetDirectionSigma(length), candidate.m_weights[i].m_dDirection);
            if (HasDistance(o)) {
                // What the instrument would read from the present place: a length of 999.6 at
                // scale 0.9996 gives 1000. Its derivative by the scale is minus this value divided
                // by the scale.
                const double measured = length / solution.m_dScale;
                add({-dE / length / solution.m_dScale, -dN / length / solution.m_dScale, 0.0,
                     -measured / solution.m_dScale},
                    residual.m_dDistance, GetDistanceSigma(o.m_dDistance), candidate.m_weights[i].m_dDistance);
            }
        }
        if (!normalEquations.Solve()) {
            return MAT_Undetermined;
        }
        const auto& x = normalEquations.GetSolution();
        solution.m_dEasting += x[UN_Easting];
        solution.m_dNorthing += x[UN_Northing];
        solution.m_dTurn += x[UN_Turn];
        solution.m_dScale += x[UN_Scale];
        // Written as a negation so that a scale that is not a number ends the iteration too.
        if (!(solution.m_dScale > 0.0)) {
            return MAT_NoConvergence;
        }
        // Turn and scale have no length of their own; at this reach, a turn step of 2e-10 counts
        // as 2e-7 m and asks for another round.
        const double reach = 1000.0;  // metres at which turn and scale count
        if (std::hypot(x[UN_Easting], x[UN_Northing]) < smallestStep &&
            std::hypot(x[UN_Turn], x[UN_Scale]) * reach < smallestStep) {
            // Square sum and cofactors belong to the place before the last correction, which is
            // below the step limit and makes no practical difference.
            const double factor = GetVarianceFactor(candidate.m_dSquareSum, GetRedundancy());
            solution.m_dVarianceNN = factor * normalEquations.GetCofactor(UN_Northing, UN_Northing);
            solution.m_dVarianceNE = factor * normalEquations.GetCofactor(UN_Northing, UN_Easting);
            solution.m_dVarianceEE = factor * normalEquations.GetCofactor(UN_Easting, UN_Easting);
            solution.m_dVarianceTurn = factor * normalEquations.GetCofactor(UN_Turn, UN_Turn);
            return MAT_OneSolution;
        }
    }
    return MAT_NoConvergence;
}

void FreeStationC::RefineRobustly(CandidateT& candidate) const
{
    constexpr int maxRounds = 50;
    constexpr double smallestMove = 1e-6;

    for (int round = 0; round < maxRounds; ++round) {
        // Works on a copy, because `Refine` changes its candidate even when it fails; the last
        // good solution then stays in force.
        CandidateT next = candidate;
        for (size_t i = 0; i < m_observations.size(); ++i) {
            const ObservationT& o = m_observations[i];
            const PlanResidualT residual = GetResidual(o, candidate.m_solution);
            // The residual is passed in units of its own sigma, so one weight function serves
            // directions and distances.
            next.m_weights[i].m_dDirection =
                GetRobustWeight(residual.m_dDirection / GetDirectionSigma(GetLength(o, candidate.m_solution)));
            if (HasDistance(o)) {
                next.m_weights[i].m_dDistance = GetRobustWeight(residual.m_dDistance / GetDistanceSigma(o.m_dDistance));
            }
        }
        if (Refine(next) != MAT_OneSolution) {
            return;
        }
        // Settled when the place no longer moves in plan. After the last round the candidate is
        // kept as it is, settled or not.
        const double move = std::hypot(next.m_solution.m_dEasting - candidate.m_solution.m_dEasting,
                                       next.m_solution.m_dNorthing - candidate.m_solution.m_dNorthing);
        candidate = next;
        if (move < smallestMove) {
            return;
        }
    }
}

/// The solutions that fit best: one, or two that fit equally well.
int FindSolutions(const FreeStationC& problem, const std::vector<PlanSolutionT>& starts,
                  std::vector<CandidateT>& solutions)
{
    constexpr double samePlace = 0.001;
    constexpr double equalFit = 1.0;  // of square sums: the observations' own noise makes more

    // Stands when there are no starts at all; otherwise the code of the last start that failed is
    // answered, and only if none succeeded.
    int failure = MAT_Undetermined;
    std::vector<CandidateT> found;
    for (const PlanSolutionT& start : starts) {
        CandidateT candidate{start, 0.0, std::vector<WeightsT>(problem.GetObservations().size())};
        const int code = problem.Refine(candidate);
        if (code != MAT_OneSolution) {
            failure = code;
            continue;
        }
        // Neighbouring starts usually run into the same solution. Without this check, one solution
        // found twice would be reported as two.
        const bool isKnown = std::any_of(found.begin(), found.end(), [&](const CandidateT& other) {
            return std::hypot(candidate.m_solution.m_dEasting - other.m_solution.m_dEasting,
                              candidate.m_solution.m_dNorthing - other.m_solution.m_dNorthing) < samePlace;
        });
        if (!isKnown) {
            found.push_back(candidate);
        }
    }
    if (found.empty()) {
        return failure;
    }
    std::stable_sort(found.begin(), found.end(),
                     [](const CandidateT& a, const CandidateT& b) { return a.m_dSquareSum < b.m_dSquareSum; });
    solutions.push_back(found[0]);
    // Sums of 3.2 and 3.9 count as two solutions, 3.2 and 4.5 as one. A third is dropped even if
    // it fits as well.
    if (found.size() > 1 && found[1].m_dSquareSum < found[0].m_dSquareSum + equalFit) {
        solutions.push_back(found[1]);
        return MAT_TwoSolutions;
    }
    return MAT_OneSolution;
}

void WriteResiduals(const FreeStationC& problem, const CandidateT& candidate, double tolerance,
                    ResidualValue* direction, ResidualValue* distance)
{
    // The tolerance is in metres, so a direction is tested by its effect at the target: 0.0001 rad
    // at 200 m is 0.02 m. The entry itself keeps radians. A weight below the rejection limit marks
    // an outlier whatever the tolerance.
    const auto entry = [tolerance](double value, double metres, double weight) {
        return ResidualValue{value, static_cast<short>(std::abs(metres) > tolerance || weight < REJECTED_WEIGHT)};
    };
    for (size_t i = 0; i < problem.GetObservations().size(); ++i) {
        const ObservationT& o = problem.GetObservations()[i];
        const PlanResidualT residual = GetResidual(o, candidate.m_solution);
        const double across = residual.m_dDirection * GetLength(o, candidate.m_solution);
        direction[i] = entry(residual.m_dDirection, across, candidate.m_weights[i].m_dDirection);
        if (HasDistance(o)) {
            distance[i] = entry(residual.m_dDistance, residual.m_dDistance, candidate.m_weights[i].m_dDistance);
        }
    }
}

}  // namespace

// Checks everything before writing, so a failure leaves all outputs as they were. The answer is
// fixed before the robust rounds, which move the solutions but do not change their number.
int SolveFreeStation(SDI::PositionC& station1, SDI::PositionC& station2, SDI::OPTSetupDataC& setup1,
                     SDI::OPTSetupDataC& setup2, ResidualValue* direction, ResidualValue* distance, double* east,
                     double* east2, double* north, double* north2, double& scale, const SDI::OPTMeasDataC* measurements,
                     const SDI::PositionC* known, int n, const SDI::OPTCorrectionC&, const SDI::OPTSetupDataC& oldSetup,
                     double tolerance, int flags, int robust, int, int)
{
    std::vector<ObservationT> observations;
    if (const int code = ReadPlanObservations(measurements, known, n, false, observations); code != 0) {
        return code;
    }
    const FreeStationC problem(std::move(observations), flags);
    const bool isStationSolved = !problem.IsHeld(UN_Easting);
    if (!isStationSolved && station1.GetNumOfDimensions() < 2) {
        return MAT_DataMissing;
    }
    // Zero passes: as many observations as unknowns still fix a solution, only without a check on
    // it.
    if (problem.GetRedundancy() < 0) {
        return MAT_Undetermined;
    }
    std::vector<CandidateT> solutions;
    const int code = FindSolutions(
        problem,
        isStationSolved ? problem.FindStarts()
                        : std::vector{problem.GetStartAt(station1.GetEasting() - known[0].GetEasting(),
                                                         station1.GetNorthing() - known[0].GetNorthing())},
        solutions);
    if (solutions.empty()) {
        return code;
    }
    const auto write = [&](CandidateT& candidate, SDI::PositionC& station, SDI::OPTSetupDataC& setup, double* easting,
                           double* northing) {
        // Must come first: station, orientation and residuals are all taken from the refined
        // candidate, and `WriteResiduals` later reads the weights it leaves behind.
        if (robust != 0) {
            problem.RefineRobustly(candidate);
        }
        if (isStationSolved) {
            WriteStation(candidate.m_solution, known[0], station);
        }
        WriteOrientation(candidate.m_solution, oldSetup, setup);
        WritePointResiduals(problem.GetObservations(), candidate.m_solution, easting, northing);
    };
    write(solutions[0], station1, setup1, east, north);
    if (code == MAT_TwoSolutions) {
        write(solutions[1], station2, setup2, east2, north2);
    }
    // Residuals and scale describe the first solution only, also when there are two.
    WriteResiduals(problem, solutions[0], tolerance, direction, distance);
    scale = solutions[0].m_solution.m_dScale;
    return code;
}

}  // namespace MAT
