#pragma once

#include "MAT_Observation.h"

namespace MAT {

struct HeightSolutionT {
    double m_dHeight;
    double m_dVariance;
    std::vector<double> m_residuals;  ///< measured − known
    std::vector<double> m_robustWeights;
};

/// Mean of the station heights that the targets give, weighted with 1/distance to the given power.
HeightSolutionT SolveHeight(const std::vector<ObservationT>& observations, int distancePower, bool isRobust);

void WriteHeight(const HeightSolutionT& solution, SDI::PositionC& station);

}  // namespace MAT
