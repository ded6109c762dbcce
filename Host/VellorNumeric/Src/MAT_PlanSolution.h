#pragma once

#include "MAT_Observation.h"

namespace MAT {

/// Place of a station, reduced like the observations, and its orientation.
struct PlanSolutionT {
    double m_dEasting = 0.0;
    double m_dNorthing = 0.0;
    double m_dTurn = 0.0;   ///< new − old orientation
    double m_dScale = 1.0;  ///< known = measured × scale

    double m_dVarianceNN = 0.0;
    double m_dVarianceNE = 0.0;
    double m_dVarianceEE = 0.0;
    double m_dVarianceTurn = 0.0;
};

/// Measured − computed; undefined without a distance, except for the direction.
struct PlanResidualT {
    double m_dDirection;
    double m_dDistance;
    double m_dEasting;
    double m_dNorthing;
};

PlanResidualT GetResidual(const ObservationT& observation, const PlanSolutionT& solution);

/// `first` is the known position that the solution is reduced by.
void WriteStation(const PlanSolutionT& solution, const SDI::PositionC& first, SDI::PositionC& station);
void WriteOrientation(const PlanSolutionT& solution, const SDI::OPTSetupDataC& oldSetup, SDI::OPTSetupDataC& setup);
/// Leaves the entries of what was not observed.
void WritePointResiduals(const std::vector<ObservationT>& observations, const PlanSolutionT& solution, double* east,
                         double* north);

}  // namespace MAT
