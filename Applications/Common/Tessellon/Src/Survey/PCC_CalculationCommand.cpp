/*
 * Brings the clouds of the model up to date with its reference: first the mesh of a surface, then
 * the distances, then the chainages along an alignment. What has to be done is found by comparing
 * the number of stored values with the number of points, so a repeated run skips complete clouds.
 * Failure or cancelling ends the run with false and leaves finished clouds as they are.
 */
#include "PCC_CalculationCommand.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "PCC_AppConfigModel.h"
#include "PCC_AppModel.h"
#include "PCC_CloudComparison.h"
#include "PCC_PointCloud.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Surface.h"
#include "PCC_Tokens.h"
#include "UTLEx_CheckFreeSpace.h"

#include <vector>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

// A cancel is only logged, as the user knows of it. Lack of memory has a text of its own; anything
// else shows the message of the result.
void ShowMeshError(const C3dResult& result)
{
    constexpr unsigned message = 8009;

    if (result.Code == C3dResult::Interrupted) {
        API::Log(CHANNEL, 4, " cancel by user");
    } else if (result.Code == C3dResult::OutOfMemory) {
        GUI::Tell(message, StringC(AT_AppId, M_PCC_ERR_PLEXMOLD_MEMORY_LIMIT_TOK));
    } else {
        GUI::Tell(message, GUI::FormatText(AT_AppId, M_PCC_CALC_SURFACE_ERROR_TOK, result.Message));
    }
}

bool LacksValues(const PointCloudI& cloud, int field)
{
    // A field is complete with one value per point. An empty cloud without values lacks nothing,
    // as both counts are 0.
    return cloud.GetScalarCount(field) != cloud.GetPointCount();
}

/// The distances of a cloud as the user wants to see them.
bool CalculateDistances(const AppModel& model, PointCloudI& cloud, ProgressCounter& progress)
{
    ReferenceI& reference = *model.GetReference();
    cloud.ClearScalars();  // else points that have a distance already would be inverted and moved twice
    if (!CompareCloud(cloud, reference, progress)) {
        return false;
    }
    VERIFY(cloud.GetPointCount() == cloud.GetScalarCount(ProjectionData::S_Distance));
    // The sign is turned before the offset is applied, so OffsetReference gets distances that
    // already have the sign the user wants.
    if (model.GetConfigModel()->GetInvertProjectionSign()) {
        cloud.NegateScalarField(ProjectionData::S_Distance);
    }
    if (const double offset = model.GetProjectionOffset(); offset != 0.0) {
        OffsetReference(cloud, reference, offset);
    }
    return true;
}

bool CalculateCloud(const AppModel& model, PointCloudI& cloud, ProgressCounter& progress)
{
    // Distances go first because CalculateDistances calls ClearScalars, which isn't limited to one
    // field. A cloud with complete distances skips this and gets only its chainages.
    if (LacksValues(cloud, ProjectionData::S_Distance) && !CalculateDistances(model, cloud, progress)) {
        return false;
    }
    if (model.GetAlignment() != nullptr && LacksValues(cloud, ProjectionData::S_Chainage)) {
        if (!CompareCloud(cloud, *model.GetAlignment(), progress)) {
            return false;
        }
        VERIFY(cloud.GetPointCount() == cloud.GetScalarCount(ProjectionData::S_Chainage));
    }
    return true;
}

}  // namespace

void BeginResults(AppModel& model)
{
    model.m_TappedElements.clear();  // who taps the next wall means that one alone
    model.UpdateStatistics();
    if (model.IsItemEmpty(AppModel::MI_CalculatedPointCount) && !model.IsItemEmpty(AppModel::MI_ExcludedPointCount)) {
        GUI::ShowInfoText(StringC(AT_AppId, I_PCC_NONE_ON_REFERENCE_TOK));  // else an empty map
    }
}

AppModel* CalculationCommand::GetAppModel() const
{
    // Null for a model of another kind as well as for none; CanExecute relies on that.
    return dynamic_cast<AppModel*>(GetModel());
}

bool CalculationCommand::CanExecute() const
{
    return GetAppModel() != nullptr;
}

bool CalculationCommand::Execute()
{
    return CalculateMesh() && CalculateProjections();
}

bool CalculationCommand::CalculateMesh()
{
    AppModel* appModel = GetAppModel();
    if (!VERIFY(appModel != nullptr)) {
        return false;
    }
    auto* surface = dynamic_cast<Surface*>(appModel->GetReference());
    if (surface == nullptr) {
        // Any other reference has no triangles to make. That counts as success, or Execute would
        // stop before the projections.
        appModel->SetReferenceTotalTriangles(0);
        return true;
    }
    if (surface->GetMeshInfo().TrianglesCount > 0) {
        return true;
    }
    API::Log(CHANNEL, 4, "Calculating mesh...");
    MeshingParameters parameters;
    appModel->GetConfigModel()->GetMeshingParameters(parameters);
    surface->SelectMeshStrategy(true, parameters);
    surface->SetMeshingParameters(parameters);

    bool isMeshed = false;
    {
        // The inner block closes the dialog before a result or an error is shown.
        ProgressDialogC3D progress(StringC(AT_AppId, L_PCC_CALC_MESHING_TOK));
        isMeshed = surface->CreateMesh(&progress);
    }
    if (isMeshed) {
        const unsigned count = surface->GetMeshInfo().TrianglesCount;
        appModel->SetReferenceTotalTriangles(count);
        StringC text = GUI::FormatText(AT_AppId, I_PCC_TRIANGLE_COUNT_TOK, count);
        // Fewer vertices than points, say 40,000 for 100,000, means that not every point became a
        // vertex, so the text adds the deviation.
        if (surface->GetMeshInfo().VerticesCount < surface->GetPointCount()) {
            // What is compared is off by as much.
            text = text + ". " + StringC(AT_AppId, P_PCC_CFG_MESH_DEVIATION_TOK) + ": " +
                   GUI::FormatValue(parameters.MeshDeviationError);
        }
        GUI::ShowInfoText(text);
    } else {
        ShowMeshError(surface->GetMeshResult());
    }
    return isMeshed;
}

bool CalculationCommand::CalculateProjections()
{
    AppModel* appModel = GetAppModel();
    if (!VERIFY(appModel != nullptr) || !VERIFY(appModel->GetReference() != nullptr)) {
        return false;
    }
    // What is there already has to fit what follows.
    appModel->ApplyProjectionOffset();
    appModel->ApplyProjectionSign();
    const bool hasAlignment = appModel->GetAlignment() != nullptr;
    std::vector<PointCloudI*> clouds;
    unsigned total = 0;
    for (PointCloudI* cloud : {appModel->GetComparedCloud(), appModel->GetSurveyCloud()}) {
        if (cloud != nullptr && (LacksValues(*cloud, ProjectionData::S_Distance) ||
                                 (hasAlignment && LacksValues(*cloud, ProjectionData::S_Chainage)))) {
            clouds.push_back(cloud);
            // Counts the whole cloud even if only a few values are missing.
            total += cloud->GetPointCount();
        }
    }
    if (total == 0) {
        return true;
    }
    ProgressDialog dialog;
    dialog.SetTitle(GUI::FormatText(AT_AppId, L_PCC_CALC_DISTANCES_TOK, total));
    dialog.Show();
    ProgressCounter progress(&dialog);
    // Allows one pass for distances and one for chainages: 1000 points with an alignment give 2000
    // steps. A cloud that lacks only chainages needs just one of them.
    progress.Init(hasAlignment ? 2 * total : total);
    API::Log(CHANNEL, 4, "Calculating projections for %u points...", total);
    UTLEx::CmdCheckFreeMemory memory(CHANNEL);
    memory.Execute();
    for (PointCloudI* cloud : clouds) {
        if (!CalculateCloud(*appModel, *cloud, progress)) {
            API::Log(CHANNEL, 4, " cancel by user");
            // Clouds done before the cancel keep their values and are not collected again in the
            // next run.
            return false;
        }
    }
    API::Log(CHANNEL, 4, "Calculating projections end");
    memory.LogConsumedMemory();
    // The model has the last word: finishing the loop alone is not taken as success.
    return !appModel->NeedsCalculation();
}

}  // namespace PCC
