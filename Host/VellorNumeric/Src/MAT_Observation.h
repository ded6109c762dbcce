#pragma once

#include "MAT_StationSolver.h"

#include <vector>

namespace MAT {

/// A target as the station solvers see it, measured in face 1. Plan coordinates are reduced by those of the first
/// target: they have seven digits and differ in the eleventh.
struct ObservationT {
    double m_dHz = GMP::UNDEFINED;
    double m_dDistance = GMP::UNDEFINED;  ///< horizontal; undefined when not measured
    double m_dEasting = GMP::UNDEFINED;
    double m_dNorthing = GMP::UNDEFINED;

    double m_dSlopeDistance = GMP::UNDEFINED;
    double m_dRise = GMP::UNDEFINED;  ///< measured, from the station's ground point to that of the target
    double m_dHeight = GMP::UNDEFINED;
};

/// 0, or what to answer when a target lacks a direction, or a distance where all need one.
int ReadPlanObservations(const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n, bool needDistances,
                         std::vector<ObservationT>& observations);

/// The same for targets that need a height, a vertical angle and a distance.
int ReadHeightObservations(const SDI::OPTMeasDataC* measurements, const SDI::PositionC* known, int n,
                           double instrumentHeight, std::vector<ObservationT>& observations);

}  // namespace MAT
