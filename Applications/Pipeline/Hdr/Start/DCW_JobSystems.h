#pragma once

#include "API_String.h"

namespace DCW {

/// Coordinate system of a job. Kinds as in CVT::CoordinateSystemC: 0 none, 8 WGS84.
struct JobSystemT {
    int m_iKind = 0;
    StringC m_strName;
};

enum class SystemsT { Fit, Differ, UnusableForGnss };

/// @param measurement the job to measure in, @param control the one with the reference line
SystemsT CompareSystems(const JobSystemT& measurement, const JobSystemT& control, bool isReceiverConnected);

/// False when the jobs in use don't go together, which is told.
bool CheckCoordSystems();

}  // namespace DCW
