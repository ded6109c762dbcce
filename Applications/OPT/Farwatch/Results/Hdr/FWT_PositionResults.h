#pragma once

#include "FWT_Displacements.h"
#include "FWT_Point.h"
#include "FWT_Position.h"

#include <memory>

namespace FWT {

/// What the stored measurements of one position say.
struct PositionResults {
    std::shared_ptr<Position> DesignPos;
    int SetsCount = 0;  ///< measurements in the mean
    Point AvgCoords;
    Point StdCoords;            ///< standard deviation of a single measurement, on each axis
    Displacements DisplaceAlg;  ///< of the mean
    Point LastCoords;           ///< of the newest measurement
    double LastTime = 0.0;
};

}  // namespace FWT
