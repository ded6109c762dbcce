/*
 * Asks for a file name and exports the reference surface as DXF. OnInitController builds the
 * dialog and proposes a name made from that of the reference. F1 runs Export, which checks the
 * inputs, then the free space against EstimateDxfSize, and only then writes. The controller closes
 * only after success, so that after a failure another file can be chosen.
 */
#include "PCC_ExportMeshController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileNewComboLineCtrl.h"
#include "GUI_BusyIndicator.h"
#include "GUI_CheckInputs.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "IO_Path.h"
#include "PCC_AppModel.h"
#include "PCC_CmdExportMesh.h"
#include "PCC_FreeFileName.h"
#include "PCC_Surface.h"
#include "PCC_Tokens.h"
#include "UTLEx_CheckFreeSpace.h"

#include <optional>

namespace PCC {

namespace {

enum ControlT { CI_Device = 2, CI_Folder = 3, CI_File = 4 };

}

void ExportMeshController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_EXPORT_MESH_TOK));
    auto* dialog = new GUI::StandardDialogC;
    const StringC reference = static_cast<AppModel&>(*GetModel()).GetItemWStr(AppModel::MI_ReferenceName);
    m_uxFile = GUIEx::FileNewComboLineCtrlC::AddLines(*dialog, "*.dxf", {CI_Device, CI_Folder, CI_File});
    m_uxFile->GetFileModel()->SetText(StringC(AT_AppId, T_PCC_EXPORT_MESH_TOK));
    m_uxFile->SetNewFileName(IO::Path::NormalizeFileName(reference));
    m_uxFile->AppendDefaultExtension();
    // Comes last, so that it starts from the whole name with its extension.
    ProposeFreeName(*m_uxFile);
    dialog->AddCtrl(new GUI::TextCtrlC(StringC(AT_AppId, H_PCC_EXPORT_MESH_TOK)));
    VERIFY(AddDialog(DLG_ExportMesh, dialog, true));
    SetKey(F1, StringC(0, HT_Continue));
}

void ExportMeshController::OnF1Pressed()
{
    if (Export()) {
        VERIFY(Close(EC_KEY_CONT));
    }
}

unsigned long long ExportMeshController::EstimateDxfSize() const
{
    constexpr unsigned long long bytesPerTriangle = 234;
    constexpr unsigned long long frame = 51200;

    unsigned triangles = 0;
    if (!static_cast<AppModel&>(*GetModel()).GetItemVal(AppModel::MI_ReferenceTotalTriangles, triangles)) {
        API::Log("PCC_Tessellon", 3, "Calculate size for dxf: %ld Kb\n", 0);
        // Without a triangle count the free space check in Export is asked for 0 bytes.
        return 0;
    }
    // 1000 triangles give 234000 + 51200 = 285200 bytes. The 64-bit constant makes the product 64
    // bits wide; in 32 bits it would overflow from about 18.4 million triangles.
    return triangles * bytesPerTriangle + frame;
}

bool ExportMeshController::Export()
{
    if (!GUI::CheckInputs(*GetDialog(DLG_ExportMesh))) {
        return false;
    }
    CmdExportMesh command;
    command.m_FilePath = m_uxFile->GetNewFilePath();
    command.m_Surface = dynamic_cast<Surface*>(static_cast<AppModel&>(*GetModel()).GetReference());
    if (!UTLEx::CmdCheckFreeSpace(command.m_FilePath, EstimateDxfSize()).Execute()) {
        return false;
    }
    std::optional<GUI::BusyIndicatorC> busy(std::in_place);
    const bool isWritten = command.Execute();
    busy.reset();  // else "Please wait" stands beside the result
    if (!isWritten) {
        // The error text comes from the command itself, which therefore has to live until here.
        GUI::Tell(8007, GUI::FormatText(0, HT_ExportFailed, command.GetErrorText()));
        return false;
    }
    GUI::Tell(8015, StringC(AT_AppId, M_PCC_EXPORT_MESH_COMPLETED_TOK), GUI::MessageDialogC::MT_Information);
    return true;
}

}  // namespace PCC
