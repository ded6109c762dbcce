/*
 * Lists the terrain models of the DTM job and turns the chosen one into the reference surface. The
 * triangles are written as faces to a temporary DXF file, which the surface then imports as a
 * mesh, with one progress dialog over both steps. The page closes with success once the
 * application model has the new surface; otherwise it stays open. The chosen layer name is stored
 * when the page is left by either key, and loaded again when the page is set up.
 */
#include "PCC_DesignDtmController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMP_TerrainModel.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "IO_IOException.h"
#include "IO_StreamWriter.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "PCC_AppModel.h"
#include "PCC_ImportScreen.h"
#include "PCC_JobSpaceController.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Surface.h"
#include "PCC_TempDxfFile.h"
#include "PCC_Tokens.h"

#include <charconv>

namespace PCC {
namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";
// Load and Save must be given the same number, so both take it from here.
constexpr unsigned STORED_VERSION = 1;

ODM::DbDatabaseC* GetDtmJob()
{
    return ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_DtmJob);
}

// Load and Save both get their items here, so that they agree on the archive and on what lies in
// it.
GUIEx::GModelPersistence GetStoredItems()
{
    constexpr int archive = 110;
    GUIEx::GModelPersistence items(AT_AppId, archive, GUIEx::GModelPersistence::AK_ConfigSet);
    items.AddItems({AppModel::MI_DesignDtmLayerName});
    return items;
}

/// Calls use(corners) for each triangle until it answers false; that is the result then.
template <class UseT>
bool ForEachTriangle(const GMP::TerrainModelC& terrain, ProgressCounter& progress, UseT use)
{
    GMP::TriangleC triangle;
    GMP::Point3DC corners[3];
    for (unsigned i = 0; i < terrain.GetTriangleCount(); ++i) {
        if (terrain.GetTriangle(i, triangle) && triangle.GetVertices(corners)) {
            use(corners);
        } else {
            // An unreadable triangle is logged and left out. It still counts as a step, so the
            // progress fits the total, and it doesn't make the result false.
            API::Log(CHANNEL, 6, "Error reading triangle %d", i);
        }
        // The progress alone can end the loop early; what the callback returns isn't looked at.
        if (!progress.Step()) {
            return false;
        }
    }
    return true;
}

void AppendValue(std::string& text, int code, double value)
{
    // Enough for any finite double: the largest has 309 digits before the point, which with a
    // sign, the point and 6 decimals makes 317 characters. So the result of to_chars isn't checked
    // for lack of room.
    char number[350];
    // Unlike printf, to_chars ignores the locale, so the decimal separator is a point in every
    // language. Code 10 with value 1.5 gives the lines " 10" and "1.500000".
    const auto end = std::to_chars(std::begin(number), std::end(number), value, std::chars_format::fixed, 6).ptr;
    text += ' ' + std::to_string(code) + "\r\n";
    text.append(number, end).append("\r\n");
}

/// Faces keep the triangles of the model; from points alone others would be made. False when cancelled.
bool WriteDxf(const StringC& path, const GMP::TerrainModelC& terrain, ProgressCounter& progress)
{
    IO::StreamWriterC writer(path, false);
    writer.Open();
    writer.Write("999\r\n Tessellon temporary dxf file from dbJob '")
        .WriteString(GetDtmJob()->GetJobName())
        .Write("'\r\n  0\r\nSECTION\r\n  2\r\nENTITIES\r\n");
    std::string face;
    const bool isComplete = ForEachTriangle(terrain, progress, [&](const GMP::Point3DC* corners) {
        // The assignment drops the previous triangle but lets the string reuse its memory.
        face = "  0\r\n3DFACE\r\n  8\r\n0\r\n";
        for (int corner = 0; corner < 4; ++corner) {
            // A 3DFACE has four corners, so a triangle repeats its third: corner 3 takes
            // corners[2] and is written with the codes 13, 23 and 33.
            const GMP::Point3DC& point = corners[std::min(corner, 2)];
            AppendValue(face, 10 + corner, point.GetX());
            AppendValue(face, 20 + corner, point.GetY());
            AppendValue(face, 30 + corner, point.GetZ());
        }
        writer.Write(face.c_str());
    });
    // The end is written after a cancellation too; the result tells the caller not to import the
    // file.
    writer.Write("  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
    writer.Close();
    return isComplete;
}

/// False when there is no mesh; the user has been told why then, unless he cancelled.
bool ReadAsMesh(Surface& surface, const GMP::TerrainModelC& terrain)
{
    try {
        // Declared before the dialog and outside the condition, so that it outlives both the
        // writing and the import, which use the same path.
        const TempDxfFile file;
        ProgressDialogC3D dialog{StringC()};
        ProgressCounter progress(&dialog);
        // Writing takes one step per triangle and so ends at half of the total: with 5000
        // triangles, at 5000 of 10000. The other half is left for the import, which gets the
        // dialog itself.
        progress.Init(ProgressCounter::CountT{2} * terrain.GetTriangleCount());
        if (WriteDxf(file.GetPath(), terrain, progress) &&
            surface.CreateMeshFromFile(&dialog, file.GetPath(), Surface::FK_Dxf)) {
            return true;
        }
        // A cancellation and a failed import both arrive here. Only the failure goes on to the
        // message below.
        if (dialog.IsCancelled()) {
            return false;
        }
    } catch (const IO::IOException& error) {
        ImportScreen::ShowFailure(error);
        // This failure has had its own message, so the general one below is skipped.
        return false;
    }
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, M_PCC_CALC_SURFACE_ERROR_TOK, StringC()));
    return false;
}

}  // namespace

void DesignDtmController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REF_DESIGN_DATA_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F6, StringC(0, HT_Job));
    GetStoredItems().Load(dynamic_cast<AppModel*>(GetModel()), STORED_VERSION);

    auto* type = new GUI::ComboLineCtrlC(-1, StringC(AT_AppId, P_PCC_REF_DESIGN_TYPE_TOK), GUI::IC_String);
    type->SetText(StringC(0, HT_Dtm));
    // This line just shows the kind of design; there is nothing to choose in it.
    type->SetCtrlState(GUI::CS_FocusUnable);
    auto* layers = new GUI::ComboLineCtrlC(AppModel::MI_DesignDtmLayerName, StringC(0, HT_DtmLayer), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC* list = layers->GetComboBoxInputCtrl();
    for (auto terrain = ODM::DbDtmExtentC(GetDtmJob()).Query(); !terrain.IsAtEnd(); terrain.Next()) {
        // The entry carries the record's id, which OnF1Pressed hands on and
        // CreateSurfaceFromDesign looks up in the same job.
        list->AddItem(terrain.Get()->GetName(), static_cast<int>(terrain.Get().GetUniqueId()));
    }
    // With a single entry, or none, there is nothing to choose, so the line can't get the focus.
    layers->SetCtrlState(list->GetItemCount() > 1 ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);

    auto* dialog = new GUI::StandardDialogC;
    dialog->AddCtrl(type);
    dialog->AddCtrl(layers);
    dialog->Group(type, layers);
    VERIFY(AddDialog(DLG_Main, dialog, true));
    GControllerC::OnInitController();
}

void DesignDtmController::OnF1Pressed()
{
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    const GUI::ComboBoxCtrlC* list = GetComboLine(AppModel::MI_DesignDtmLayerName)->GetComboBoxInputCtrl();
    if (list->GetItemCount() == 0) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PCC_NO_TERRAIN_TOK));
        return;
    }
    // The choice is stored and the page closed only after the surface was made. After a failure
    // the user can pick another layer.
    if (VERIFY(appModel != nullptr) && CreateSurfaceFromDesign(*appModel, list->GetSelectedId())) {
        StoreChoice();
        Close(EC_KEY_CONT);
    }
}

void DesignDtmController::OnF6Pressed()
{
    StoreChoice();
    Close(EC_CHOOSE_JOB);
}

/// For the next page of this kind, which begins with it.
void DesignDtmController::StoreChoice()
{
    const GUI::ComboBoxCtrlC* list = GetComboLine(AppModel::MI_DesignDtmLayerName)->GetComboBoxInputCtrl();
    auto* appModel = dynamic_cast<AppModel*>(GetModel());
    // With an empty list nothing is saved, so the name stored earlier survives a job without
    // terrain models.
    if (VERIFY(appModel != nullptr) && list->GetItemCount() > 0) {
        appModel->SetItemVal(AppModel::MI_DesignDtmLayerName, list->GetSelectedStr());
        GetStoredItems().Save(appModel, STORED_VERSION);
    }
}

bool DesignDtmController::CreateSurfaceFromDesign(AppModel& appModel, int terrainId)
{
    // A negative id must stop here, for the cast below would turn -1 into 4294967295 and search
    // for that.
    if (terrainId < 0 || !VERIFY(GetDtmJob() != nullptr)) {
        return false;
    }
    const auto record = ODM::DbDtmExtentC(GetDtmJob()).Find(static_cast<unsigned>(terrainId));
    // A missing record gives a null terrain, so the one check below covers both.
    const auto terrain = record.IsNull() ? nullptr : record->GetGeometry().Cast<GMP::TerrainModelC>();
    if (!VERIFY(terrain)) {
        return false;
    }
    API::Log(CHANNEL, 4, " layer: %S triangles: %d", record->GetName(), terrain->GetTriangleCount());

    auto surface = std::make_unique<Surface>();
    if (!ReadAsMesh(*surface, *terrain)) {
        return false;
    }
    surface->FaceUp();
    GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_PCC_TRIANGLE_COUNT_TOK, surface->GetMeshInfo().TrianglesCount));
    // The application model is first touched here, so a failed or cancelled conversion leaves the
    // earlier reference in place.
    appModel.SetReferenceSource(RS_Dtm);
    appModel.SetSurface(std::move(surface), record->GetName());
    return true;
}

}  // namespace PCC
