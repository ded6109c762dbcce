/*
 * Copies the user's settings from the configuration, and the projection offset from the
 * application model, into plain fields that drawers read. The values are a snapshot: later changes
 * of the settings show only after another Read.
 */
#include "PCC_CanvasOptions.h"

#include "API_Assert.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_PointCloud.h"

namespace PCC {

void CanvasOptions::Read(const AppModel& model)
{
    constexpr int smallPoint = 2;
    constexpr int largePoint = 5;

    const AppConfigModel* config = model.GetConfigModel();
    const auto isOn = [](const GUI::GModelC& settings, int id) {
        bool on = false;
        settings.GetItemVal(id, on);
        return on;
    };
    // Who measures one point after the other sees no other sign of the mesh.
    ShowMeshContour = !HasPoints(model.GetComparedCloud()) || isOn(*config, AppConfigModel::MI_ShowMeshContour);
    ShowMeshFaces = isOn(*config, AppConfigModel::MI_ShowMeshFaces);
    ShowMeshFacesNormals = isOn(*config, AppConfigModel::MI_ShowMeshFacesNormals);
    ShowPrimitives = isOn(*config, AppConfigModel::MI_ShowPrimitives);
    config->GetItemVal(AppConfigModel::MI_MeshFacesNormalsSize, NormalsSize);

    int size = 0;
    // Any other size is reported and leaves PointSize as it was.
    if (config->GetItemVal(AppConfigModel::MI_PointSize, size) && VERIFY(size == PCS_Small || size == PCS_Large)) {
        PointSize = size == PCS_Small ? smallPoint : largePoint;
    }
    // Reset first, so that an offset from an earlier Read doesn't stay in force once its switch is
    // off.
    ProjectionOffset = 0.0;
    if (isOn(model, AppModel::MI_UseProjectionOffset)) {
        model.GetItemVal(AppModel::MI_ProjectionOffset, ProjectionOffset);
    }
}

}  // namespace PCC
