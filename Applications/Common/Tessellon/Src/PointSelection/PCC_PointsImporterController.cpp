/*
 * Reads points from a text file that the user chooses and makes them the compared cloud of the
 * application model. The dialog is built first, then the stored settings are loaded, and the file
 * filter follows the chosen type from then on. F1 passes the choices to ImportPoints, which fills
 * a cloud that the model does not have yet. Only a cloud with points is handed over; the choices
 * are then saved, and closing with EC_KEY_CONT tells the caller that the model has its cloud.
 */
#include "PCC_PointsImporterController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_GModelPersistence.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_StreamReader.h"
#include "PCC_AppModel.h"
#include "PCC_AsciiLineProcessor.h"
#include "PCC_ImportResult.h"
#include "PCC_ImportScreen.h"
#include "PCC_LineStart.h"
#include "PCC_ProgressDialog.h"
#include "PCC_Tokens.h"
#include "PCC_VectorPointCloud.h"

#include <cmath>

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";
constexpr int SETTINGS_ARCHIVE = 113;
constexpr int SETTINGS_VERSION = 1;
constexpr int FILE_ARCHIVE = 114;

// Load and Save both get their items from here, so they can't differ in what they store.
GUIEx::GModelPersistence MakeSettings()
{
    GUIEx::GModelPersistence settings(AT_AppId, SETTINGS_ARCHIVE, GUIEx::GModelPersistence::AK_ConfigSet);
    settings.AddItems({AppModel::MI_ImpPtsFileType, AppModel::MI_ImpPtsUnits});
    return settings;
}

}  // namespace

int PointsImporterController::ImportPoints(const StringC& path, PointCloudI& cloud, int fileType, double unitFactor)
{
    // Counts accepted points, not lines. Once it is reached, the rest of the file stays unread and
    // the result is still IR_Done.
    constexpr unsigned mostPoints = 900000;

    if (!VERIFY(IO::File::Exists(path))) {
        return IR_TooLittle;
    }
    const std::unique_ptr<AsciiLineProcessor> processor = AsciiLineProcessor::Create(fileType);
    if (!VERIFY(processor != nullptr)) {
        return IR_Failed;
    }
    constexpr unsigned lineSize = 512;
    ProgressDialog progress;
    progress.Show(false);
    IO::StreamReaderC reader(path);
    reader.SetBufferSize(lineSize);
    reader.Open(IO::StreamReaderC::SR_Text);
    std::string longLine;
    unsigned count = 0;
    while (const char* const line = count < mostPoints ? ReadLineStart(reader, lineSize, longLine) : nullptr) {
        // Lines that don't yield a point, such as headings, are skipped without ending the import.
        if (!processor->ParseLine(line)) {
            continue;
        }
        const Point point{processor->m_X * unitFactor, processor->m_Y * unitFactor, processor->m_Z * unitFactor};
        // Tested after scaling. A single infinite or undefined coordinate would spoil bounds and
        // distances computed from the cloud.
        if (std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z)) {
            cloud.AddPoint(point);
            ++count;
        }
    }
    reader.Close();
    // Looks at the whole cloud, so points that the caller had put in before would count as well.
    return cloud.GetPointCount() > 0 ? IR_Done : IR_TooLittle;
}

void PointsImporterController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_PCC_REF_IMP_TOK));
    SetUserEventHandler(new GUI::UserEventHandlerC);
    CreateDialog();
    SetKey(F1, StringC(0, HT_Continue));
    MakeSettings().Load(static_cast<AppModel*>(GetModel()), SETTINGS_VERSION);
    GControllerC::OnInitController();
    // Has to be last: it reads the type from the combo box, which must show the loaded setting by
    // then.
    ApplyFileType();
}

void PointsImporterController::CreateDialog()
{
    auto* dialog = new GUI::StandardDialogC;
    auto* fileType = new GUI::ComboLineCtrlC(AppModel::MI_ImpPtsFileType, StringC(AT_AppId, P_PCC_REF_IMP_FILETYPE_TOK),
                                             GUI::IC_ComboBox);
    ImportScreen::AddPointFileTypes(*fileType->GetComboBoxInputCtrl());
    dialog->AddCtrl(fileType);
    ImportScreen::AddUnitLine(*dialog, AppModel::MI_ImpPtsUnits);
    VERIFY(dialog->Group(AppModel::MI_ImpPtsFileType, AppModel::MI_ImpPtsUnits));
    m_uxFile = ImportScreen::AddFileLines(*dialog, AppModel::MI_ImpPtsDevice, AppModel::MI_ImpPtsFile, FILE_ARCHIVE);
    VERIFY(AddDialog(DLG_File, dialog, true));
}

void PointsImporterController::ApplyFileType()
{
    const int fileType = GetComboLine(AppModel::MI_ImpPtsFileType)->GetComboBoxInputCtrl()->GetSelectedId();
    ImportScreen::SetFileFilter(*m_uxFile, ImportScreen::GetPointFileFilter(fileType));
}

void PointsImporterController::OnUserEvent(int event, int controlId)
{
    GControllerC::OnUserEvent(event, controlId);
    // Only a new type changes which files are offered; the unit has no influence on the list.
    if (controlId == AppModel::MI_ImpPtsFileType && event == EV_Chosen) {
        ApplyFileType();
    }
}

void PointsImporterController::OnF1Pressed()
{
    // Anything but 0 means that there is no valid file, and the screen stays open.
    if (m_uxFile->Validate() != 0) {
        return;
    }
    // The item ids are the file types and units themselves, so they need no translation.
    const auto getChoice = [this](int id) { return GetComboLine(id)->GetComboBoxInputCtrl()->GetSelectedId(); };
    const StringC path = m_uxFile->GetModel()->GetPathToFile();
    API::Log(CHANNEL, 4, "Import points from: %S", path);
    auto cloud = std::make_unique<VectorPointCloud>();
    try {
        const int unit = getChoice(AppModel::MI_ImpPtsUnits);
        // ShowFailure is silent for IR_Done, so the result can go to it directly.
        ImportScreen::ShowFailure(ImportPoints(path, *cloud, getChoice(AppModel::MI_ImpPtsFileType),
                                               ImportScreen::GetUnitFactor(static_cast<unsigned>(unit))));
    } catch (const IO::IOException& error) {
        ImportScreen::ShowFailure(error);
        return;
    }
    // The user has had the message by now and can choose another file, as the screen stays open.
    if (cloud->GetPointCount() == 0) {
        return;
    }
    auto& model = static_cast<AppModel&>(*GetModel());
    // The model takes over the cloud, so from here on it must be reached through the model.
    model.SetComparedCloud(cloud.release());
    model.SetComparedName(IO::Path::GetFileName(path));
    // File type, unit and file are kept only after a successful import, so a failed try does not
    // replace the stored ones.
    VERIFY(MakeSettings().Save(&model, SETTINGS_VERSION));
    m_uxFile->SaveSelection();
    Close(EC_KEY_CONT);
}

}  // namespace PCC
