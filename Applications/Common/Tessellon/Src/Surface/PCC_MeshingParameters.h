#pragma once

#include "API_String.h"

namespace PCC {

struct MeshingParameters {
    double MeshDeviationError = 0.03;  ///< largest deviation of the mesh from its points, metres
    /// 1 and 2 as many vertices as the deviation needs, 3 noise is evened out first, 4 and 5 every point is a vertex.
    int MeshMethod = 1;
    double FilterMinDistanceBetweenPoints = 5.0;  ///< largest gap that the mesh bridges, metres
};

/// How a surface's last meshing ended.
struct C3dResult {
    enum CodeT { Built = 0, NotBuilt = 1, OutOfMemory = 3, Failed = 4, Interrupted = 5 };

    int Code = NotBuilt;
    StringC Message;  ///< for the user, may be empty
};

/// From the result number and the text of the 3D calculation.
C3dResult ToC3dResult(unsigned result, const StringC& message);

}  // namespace PCC
