/*
 * Tries the meshing methods on every point file in a test folder and writes each mesh to a file of
 * its own. For one file, the points are read both as a cloud and as a surface; then each method in
 * turn meshes the surface, exports the mesh and projects the cloud on it. Cloud, surface and
 * dialog are shared by all methods of a file, so what the former method left must be cleared
 * before the next.
 */
#include "API_Log.h"
#include "GUIEx_FileListIterator.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_AppModel.h"
#include "PCC_CloudComparison.h"
#include "PCC_CmdExportMesh.h"
#include "PCC_PointsImporterController.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ProgressDialog.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Surface.h"
#include "PCC_SurfaceImporterController.h"
#include "PCC_VectorPointCloud.h"

namespace PCC {
namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

// Reads the same file twice, into the cloud to be projected and into the surface to be meshed. An
// error is only logged, and the test goes on with what was read until then.
void ReadPoints(const StringC& path, VectorPointCloud& cloud, Surface& surface)
{
    constexpr double metres = 1.0;
    try {
        PointsImporterController::ImportPoints(path, cloud, RS_FromPts, metres);
        SurfaceImporterController::ImportSurface(surface, path, RS_FromPts, metres);
    } catch (const IO::IOException& error) {
        API::Log(CHANNEL, 6, "IOException: %s", error.m_strMessage.ToUtf8().c_str());
    }
}

void ExportMesh(Surface& surface, const StringC& path)
{
    // Removes the mesh of an earlier run, so that a file found afterwards comes from this one.
    IO::File::Delete(path);
    CmdExportMesh command;
    command.m_Surface = &surface;
    command.m_FilePath = path;
    command.Execute();
}

void ProjectCloud(VectorPointCloud& cloud, Surface& surface, ProgressDialog& dialog)
{
    API::Log(CHANNEL, 3, "Projecting start");
    // Drops the scalars that the comparison with the former method's mesh has left.
    cloud.ClearScalars();
    ProgressCounter progress(&dialog);
    progress.Init(cloud.GetPointCount());
    CompareCloud(cloud, surface, progress);
    API::Log(CHANNEL, 3, "Projecting end");
}

/// False when the user has cancelled.
bool TestFile(const StringC& path, const StringC& outputFolder)
{
    constexpr int lastMethod = 5;

    const StringC fileName = IO::Path::GetFileName(path);
    API::Log(CHANNEL, 3, "MESH_TEST File: %s", fileName.ToUtf8().c_str());
    VectorPointCloud cloud;
    Surface surface;
    ReadPoints(path, cloud, surface);

    ProgressDialog dialog;
    dialog.Show();
    for (int method = 1; method <= lastMethod; ++method) {
        // The surface still carries the mesh of the former method, while its points are used
        // again.
        surface.ResetMeshInfo();
        StringC text;
        text.Format("%s Method %d", fileName, method);
        dialog.SetText(text);
        if (dialog.IsCancelled()) {
            return false;
        }
        MeshingParameters parameters{.MeshMethod = method};
        // May lower the method in the parameters, which the next line takes as the sign to stop.
        surface.SelectMeshStrategy(false, parameters);
        if (parameters.MeshMethod < method) {
            break;  // too many points for this one and those that follow
        }
        surface.SetMeshingParameters(parameters);
        // A method that gives no mesh is passed over, and the next one still gets its turn.
        if (surface.CreateMesh(nullptr)) {
            StringC name;
            // The file "hall.pts" gives "hall_PREC_3.dxf" with method 3.
            name.Format("%s_PREC_%d.dxf", IO::Path::GetFileNameWithoutExtension(path), method);
            ExportMesh(surface, IO::Path::Combine(outputFolder, name));
            ProjectCloud(cloud, surface, dialog);
        }
    }
    // Asked once more, as the user may have cancelled during the last method, after the test in
    // the loop.
    return !dialog.IsCancelled();
}

}  // namespace

void AppModel::RunMeshTests()
{
    constexpr int sdCard = 8;

    const StringC root = IO::Utils::ComposePath(sdCard, IO::F_Root);
    const StringC folder = IO::Path::Combine(root, "QV_MeshTests");
    // Without the folder nothing is run, so its presence is what switches the tests on.
    if (root.IsEmpty() || !IO::Directory::Exists(folder)) {
        return;
    }
    const StringC outputFolder = IO::Path::Combine(folder, "meshes");
    IO::Directory::CreateDirectory(outputFolder);
    for (const StringC& path : GUIEx::FileListIteratorC::ScanDirectory(folder, "*.pts", false)) {
        if (!TestFile(path, outputFolder)) {
            // Cancelling ends the whole run and not just the present file.
            return;
        }
    }
}

}  // namespace PCC
