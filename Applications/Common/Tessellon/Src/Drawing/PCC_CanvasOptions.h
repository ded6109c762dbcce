#pragma once

namespace PCC {

class AppModel;

/// What the user wants to see on the map.
struct CanvasOptions {
    bool ShowMeshContour = false;
    bool ShowMeshFaces = false;
    bool ShowMeshFacesNormals = false;
    bool ShowPrimitives = true;
    double NormalsSize = 0.2;
    int PointSize = 2;              ///< pixels
    double ProjectionOffset = 0.0;  ///< from the design to the surface that is compared

    /// Takes the user's settings and the offset of the comparison.
    void Read(const AppModel& model);
};

}  // namespace PCC
