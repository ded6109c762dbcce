/*
 * Compares observations with a plan solution and writes the solution to the caller's objects.
 * GetResidual works in reduced coordinates, while WriteStation adds the first known point back and
 * WriteOrientation adds the turn to the old orientation.
 */
#include "MAT_PlanSolution.h"

#include "MAT_Angle.h"
#include "SDI_OPTSetupData.h"
#include "SDI_Position.h"

#include <cmath>

namespace MAT {

PlanResidualT GetResidual(const ObservationT& observation, const PlanSolutionT& solution)
{
    const double dE = observation.m_dEasting - solution.m_dEasting;
    const double dN = observation.m_dNorthing - solution.m_dNorthing;
    const double bearing = observation.m_dHz + solution.m_dTurn;
    const double length = solution.m_dScale * observation.m_dDistance;
    return {AngleDifference(bearing, std::atan2(dE, dN)),
            observation.m_dDistance - std::hypot(dE, dN) / solution.m_dScale, length * std::sin(bearing) - dE,
            length * std::cos(bearing) - dN};
}

void WriteStation(const PlanSolutionT& solution, const SDI::PositionC& first, SDI::PositionC& station)
{
    station.SetEasting(first.GetEasting() + solution.m_dEasting);
    station.SetNorthing(first.GetNorthing() + solution.m_dNorthing);

    // The height stays, and so does what is known of its quality.
    const SDI::QualityC& old = station.GetQuality();
    // The new quality has factor 1, so the old factor must go into the variance: 4 with factor 2
    // becomes 16.
    const double heightVariance = old.GetVariance(5) * old.GetFactor() * old.GetFactor();
    const double covariance[6] = {solution.m_dVarianceNN, solution.m_dVarianceNE, solution.m_dVarianceEE, 0.0, 0.0,
                                  heightVariance};
    station.SetQuality(
        SDI::QualityC(covariance, 1.0, SDI::QualityC::QF_Plan | (old.GetFlags() & SDI::QualityC::QF_Height)));
}

void WriteOrientation(const PlanSolutionT& solution, const SDI::OPTSetupDataC& oldSetup, SDI::OPTSetupDataC& setup)
{
    double orientation = oldSetup.GetOrientation() + solution.m_dTurn;
    AdjustAngle(orientation);
    setup.SetOrientation(orientation);
    setup.SetOrientationSigma(std::sqrt(solution.m_dVarianceTurn));
}

void WritePointResiduals(const std::vector<ObservationT>& observations, const PlanSolutionT& solution, double* east,
                         double* north)
{
    for (size_t i = 0; i < observations.size(); ++i) {
        // An undefined distance would make both residuals undefined and overwrite what the caller
        // had put there.
        if (!GMP::IsNAN(observations[i].m_dDistance)) {
            const PlanResidualT residual = GetResidual(observations[i], solution);
            east[i] = residual.m_dEasting;
            north[i] = residual.m_dNorthing;
        }
    }
}

}  // namespace MAT
