#pragma once

#include "API_String.h"
#include "PCC_Point.h"

#include <vector>

namespace PCC {

/// Points of a job, chosen by the user.
struct PointList {
    StringC Name;                    ///< of the job
    std::vector<unsigned> PointIds;  ///< record ids, in the order of Points
    std::vector<Point> Points;
};

}  // namespace PCC
