/*
 * Reads a surface from a mesh, drawing or point file and makes it the application model's
 * reference. ImportSurface chooses a reader by file type and needs no screen; the other methods
 * run the dialog, in which the file type decides the data types offered, the file filter and the
 * info text. F1 imports into a new Surface, and only a complete or cut-off result goes on to the
 * model, after which the controller closes with EC_KEY_CONT. Readers answer with result codes,
 * while trouble with the file arrives as an IO::IOException that OnF1Pressed catches.
 */
#include "PCC_SurfaceImporterController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "DXF_ParserData.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "GUI_UserEventHandler.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "PCC_AppModel.h"
#include "PCC_AsciiImporter.h"
#include "PCC_DxfImporter.h"
#include "PCC_DxfModifier.h"
#include "PCC_ImportResult.h"
#include "PCC_ImportScreen.h"
#include "PCC_Surface.h"
#include "PCC_TempDxfFile.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";
constexpr int SETTINGS_ARCHIVE = 105;
constexpr int SETTINGS_VERSION = 3;
constexpr int FILE_ARCHIVE = 108;
constexpr int INFO_TEXT = 999;
/// Where the progress bar stands when a mesh is read; the rest is for what the caller does with it.
constexpr float MESH_READ = 0.99F;

// Loading and saving both take their item list from here, so they cover the same three choices.
// The selected file is not among them; UseAsReference saves it through the file control.
GUIEx::GModelPersistence MakeSettings()
{
    GUIEx::GModelPersistence settings(AT_AppId, SETTINGS_ARCHIVE, GUIEx::GModelPersistence::AK_ConfigSet);
    settings.AddItems({AppModel::MI_ImpFileType, AppModel::MI_ImpDataType, AppModel::MI_ImpUnits});
    return settings;
}

bool ReadMesh(Surface& surface, const StringC& path, int fileKind, ProgressDialogC3D& progress)
{
    // A file that reads without error but yields no triangles counts as a failure too.
    return surface.CreateMeshFromFile(&progress, path, fileKind) && surface.GetMeshInfo().TrianglesCount > 0;
}

int ImportMeshFile(Surface& surface, const StringC& path, int fileKind)
{
    ProgressDialogC3D progress{StringC()};
    progress.SetRange(0.0F, MESH_READ);
    if (ReadMesh(surface, path, fileKind, progress)) {
        return IR_Done;
    }
    // ReadMesh gives false for a cancelled read as well as a failed one, so the progress dialog is
    // asked which it was.
    return progress.IsCancelled() ? IR_Cancelled : IR_Failed;
}

/// By way of a drawing that holds nothing but triangles.
int ImportFaces(Surface& surface, const StringC& path, double unitFactor)
{
    constexpr float facesWritten = 0.5F;

    // The modifier writes to this path and ReadMesh reads it back, so the object has to stay in
    // scope until both are done.
    const TempDxfFile triangles;
    ProgressDialogC3D progress{StringC()};
    DxfModifier modifier;
    modifier.SetFile(path);
    modifier.SetOutputFile(triangles.GetPath());
    // Units are converted while the triangles are written, because ReadMesh takes no factor.
    modifier.m_UnitFactor = unitFactor;
    if (const int result = modifier.WriteTempDxfFaces(&progress); result != IR_Done) {
        return result;
    }
    API::Log(CHANNEL, 3, "Triangles read: %ld", modifier.m_FaceCount);
    // Reading the temporary drawing back moves the bar from 0.5 to 0.99.
    progress.SetRange(facesWritten, MESH_READ);
    if (ReadMesh(surface, triangles.GetPath(), Surface::FK_Dxf, progress)) {
        // The difference is the faces written that did not become triangles: 1000 written and 990
        // in the mesh logs 10.
        API::Log(CHANNEL, 4, "Suppressed triangles: %ld", modifier.m_FaceCount - surface.GetMeshInfo().TrianglesCount);
        // A mesh from a partly read drawing is still usable, and OnF1Pressed accepts IR_CutOff
        // like IR_Done.
        return modifier.m_bWhole ? IR_Done : IR_CutOff;
    }
    return progress.IsCancelled() ? IR_Cancelled : IR_Failed;
}

int ImportDrawing(Surface& surface, const StringC& path, int entity, double unitFactor)
{
    ProgressDialog progress;
    progress.Show();
    DxfImporter importer;
    importer.m_Surface = &surface;
    importer.m_UnitFactor = unitFactor;
    importer.m_EntityType = entity;
    importer.SetFile(path);
    const int result = importer.Import(&progress);
    // Only a successful import can turn into IR_CutOff; a failure or cancellation keeps its own
    // code even when the drawing was not read whole.
    return result == IR_Done && !importer.m_bWhole ? IR_CutOff : result;
}

int ImportPointFile(Surface& surface, const StringC& path, int fileType, double unitFactor)
{
    ProgressDialog progress;
    progress.Show();
    AsciiImporter importer;
    importer.SetFileType(fileType);
    importer.SetSurface(&surface);
    importer.m_Scale = unitFactor;
    importer.m_Reader.SetPath(path);
    return importer.Import(&progress);
}

}  // namespace

// RS_FromDxf has no case of its own, so a caller must first replace it with one of the three
// drawing data types, as OnF1Pressed does. A missing file ends with IR_TooLittle before any reader
// starts.
int SurfaceImporterController::ImportSurface(Surface& surface, const StringC& path, int fileType, double unitFactor)
{
    if (!VERIFY(IO::File::Exists(path))) {
        return IR_TooLittle;
    }
    switch (fileType) {
        case RS_FromMsh:
            return ImportMeshFile(surface, path, Surface::FK_Msh);
        case RS_FromStl:
            return ImportMeshFile(surface, path, Surface::FK_Stl);
        case RS_FromDxf3DFace:
            return ImportFaces(surface, path, unitFactor);
        // Takes the same 3DFACE entities as the case above, but through the drawing importer
        // instead of a direct mesh read.
        case RS_FromDxf3DFacePoints:
            return ImportDrawing(surface, path, DXF::CE_3DFACE, unitFactor);
        case RS_FromDxfPoints:
            return ImportDrawing(surface, path, DXF::CE_POINT, unitFactor);
        default:
            return ImportPointFile(surface, path, fileType, unitFactor);
    }
}

void SurfaceImporterController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REF_IMP_TOK));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    CreateDialog();
    SetKey(F1, StringC(0, HT_Continue));
    auto& model = static_cast<AppModel&>(*GetModel());
    MakeSettings().Load(&model, SETTINGS_VERSION);
    GControllerC::OnInitController();
    // RS_FromDxf is the choice that remains if GetItemVal leaves the variable alone. ApplyFileType
    // comes last because it needs the file control and the data type line made by CreateDialog.
    unsigned fileType = RS_FromDxf;
    model.GetItemVal(AppModel::MI_ImpFileType, fileType);
    ApplyFileType(static_cast<int>(fileType));
}

void SurfaceImporterController::CreateDialog()
{
    auto* dialog = new GUI::StandardDialogC;
    auto* fileType = new GUI::ComboLineCtrlC(AppModel::MI_ImpFileType, StringC(AT_AppId, P_PCC_REF_IMP_FILETYPE_TOK),
                                             GUI::IC_ComboBox);
    fileType->GetComboBoxInputCtrl()->AddItem(StringC(AT_AppId, V_PCC_REF_IMP_FILETYPE_DXF_TOK), RS_FromDxf);
    ImportScreen::AddPointFileTypes(*fileType->GetComboBoxInputCtrl());
    dialog->AddCtrl(fileType);
    // Its list starts empty; OfferDataTypes fills it when the file type is a drawing.
    dialog->AddCtrl(new GUI::ComboLineCtrlC(AppModel::MI_ImpDataType, StringC(AT_AppId, P_PCC_REF_IMP_DATATYPE_TOK),
                                            GUI::IC_ComboBox));
    ImportScreen::AddUnitLine(*dialog, AppModel::MI_ImpUnits);
    VERIFY(dialog->Group(AppModel::MI_ImpFileType, AppModel::MI_ImpUnits));
    m_uxFile = ImportScreen::AddFileLines(*dialog, AppModel::MI_ImpDevice, AppModel::MI_ImpFile, FILE_ARCHIVE);
    dialog->AddCtrl(new GUI::TextCtrlC, INFO_TEXT);
    VERIFY(AddDialog(DLG_File, dialog, true));
}

void SurfaceImporterController::OfferDataTypes(bool offer)
{
    GUI::ComboLineCtrlC& line = *GetComboLine(AppModel::MI_ImpDataType);
    GUI::ComboBoxCtrlC& box = *line.GetComboBoxInputCtrl();
    // Emptied first, so switching back to drawings does not list the entries twice. For other file
    // types the box stays empty and disabled.
    box.Clear();
    if (offer) {
        box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_DXF_3DFACE_TOK), RS_FromDxf3DFace);
        box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_DXF_3DFACE_VERTEX_TOK), RS_FromDxf3DFacePoints);
        box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_DXF_POINT_TOK), RS_FromDxfPoints);
        // Refilling loses the selection, so it is set again from the model, with triangles as the
        // starting value.
        unsigned dataType = RS_FromDxf3DFace;
        static_cast<AppModel&>(*GetModel()).GetItemVal(AppModel::MI_ImpDataType, dataType);
        box.SetSelectedId(static_cast<int>(dataType));
    }
    line.SetCtrlState(offer ? GUI::CS_ReadWrite : GUI::CS_Disabled);
}

void SurfaceImporterController::ApplyFileType(int fileType)
{
    m_iFileType = fileType;
    const bool isDrawing = fileType == RS_FromDxf;
    // The data types must be in place before ShowInfo, which picks its text by the selected one.
    OfferDataTypes(isDrawing);
    ImportScreen::SetFileFilter(*m_uxFile, isDrawing ? StringC("*.dxf") : ImportScreen::GetPointFileFilter(fileType));
    ShowInfo();
}

/// Whether the file holds the mesh, or only points for one, and how files get here.
void SurfaceImporterController::ShowInfo()
{
    const bool isMesh =
        GetComboLine(AppModel::MI_ImpDataType)->GetComboBoxInputCtrl()->GetSelectedId() == RS_FromDxf3DFace;
    const int token = isMesh ? H_PCC_SURFACE_CREATING_INFO2_TOK : H_PCC_SURFACE_CREATING_INFO_TOK;
    static_cast<GUI::TextCtrlC*>(GetCtrl(INFO_TEXT))
        ->SetText(StringC(AT_AppId, token) + L" " + StringC(AT_AppId, H_PCC_OWN_FILES_TOK));
}

void SurfaceImporterController::OnUserEvent(int event, int controlId)
{
    GControllerC::OnUserEvent(event, controlId);
    if (event != EV_Chosen) {
        return;
    }
    if (controlId == AppModel::MI_ImpFileType) {
        GUI::ComboBoxDynCtrlC& file = *m_uxFile->GetComboBoxDynInputCtrl();
        // m_iFileType still holds the previous type here, so the file is remembered under the type
        // it was chosen for. ApplyFileType then overwrites the field, which is why this must come
        // first.
        m_files[m_iFileType] = file.GetSelectedStr();
        ApplyFileType(GetComboLine(controlId)->GetComboBoxInputCtrl()->GetSelectedId());
        // Looked up under the new type, after its filter is set. Choosing a.dxf, moving to another
        // type and coming back selects a.dxf again; a type not left before has no entry, and
        // nothing is restored.
        if (const auto before = m_files.find(m_iFileType); before != m_files.end()) {
            file.SetSelectedStr(before->second);
        }
    } else if (controlId == AppModel::MI_ImpDataType) {
        ShowInfo();
    }
}

void SurfaceImporterController::OnF1Pressed()
{
    if (m_uxFile->Validate() != 0) {
        return;
    }
    const auto getChoice = [this](int id) { return GetComboLine(id)->GetComboBoxInputCtrl()->GetSelectedId(); };
    const int fileType = getChoice(AppModel::MI_ImpFileType);
    const StringC path = m_uxFile->GetModel()->GetPathToFile();
    API::Log(CHANNEL, 4, "Import surface from: %S", path);
    // Filled apart from the model, so a failed or cancelled import leaves the current reference as
    // it was.
    auto surface = std::make_unique<Surface>();
    int result = IR_Failed;
    try {
        // For a drawing the data type stands in for the file type, since that is what
        // ImportSurface tells apart.
        result = ImportSurface(*surface, path, fileType == RS_FromDxf ? getChoice(AppModel::MI_ImpDataType) : fileType,
                               ImportScreen::GetUnitFactor(static_cast<unsigned>(getChoice(AppModel::MI_ImpUnits))));
    } catch (const IO::IOException& error) {
        ImportScreen::ShowFailure(error);
        // The controller stays open, so the user can choose another file.
        return;
    }
    // Runs for every result, IR_Done included. After IR_CutOff the import still goes on with the
    // part that was read.
    ImportScreen::ShowFailure(result);
    if (result != IR_Done && result != IR_CutOff) {
        return;
    }
    // Has to come before the move below, which leaves surface empty.
    ShowCounts(surface->GetMeshInfo());
    UseAsReference(std::move(surface), IO::Path::GetFileNameWithoutExtension(path));
    Close(EC_KEY_CONT);
}

void SurfaceImporterController::ShowCounts(const MeshInfo& info) const
{
    StringC text;
    // Without triangles the import brought only points, so the message gives a single count.
    if (info.TrianglesCount > 0) {
        text.Format(StringC(AT_AppId, M_PCC_REF_IMP_MESH_OK_TOK), info.VerticesCount, info.TrianglesCount);
    } else {
        text.Format(StringC(AT_AppId, M_PCC_REF_IMP_OK_TOK), info.VerticesCount);
    }
    GUI::Tell(0, text, GUI::MessageDialogC::MT_Information);
}

void SurfaceImporterController::UseAsReference(std::unique_ptr<Surface> surface, const StringC& name)
{
    auto& model = static_cast<AppModel&>(*GetModel());
    // The model takes over the surface. Choices and file selection are saved only from here, so an
    // import that is given up does not change what the next start offers.
    model.SetSurface(std::move(surface), name);
    VERIFY(MakeSettings().Save(&model, SETTINGS_VERSION));
    m_uxFile->SaveSelection();
}

}  // namespace PCC
