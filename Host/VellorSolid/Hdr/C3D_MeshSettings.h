#pragma once

namespace C3D {

/// What is left out before meshing.
struct FilterSettingsT {
    float value1 = 0;  ///< points off the surface of their neighbours by more than so many standard deviations go
    float value2 = 0;  ///< largest gap that an edge may bridge, metres; 0 any
    float value3 = 0;  ///< the same
    int count = 0;     ///< of neighbours; sets with fewer points keep all
};

/// Read are mode, value2 and tolerance.
struct MeshSettingsT {
    int mode = 0;  ///< 0 as many vertices as the tolerance needs, 1 noise is evened out first
    float value1 = 0;
    float value2 = 1;  ///< below 0: every point is a vertex
    float value3 = 0;
    float value4 = 1;
    float value5 = 0.01F;
    float value6 = 0.01F;
    float tolerance = 0;  ///< largest deviation of the mesh from the points, metres
    float pointLimit = 100;
    bool flag = true;
};

}  // namespace C3D
