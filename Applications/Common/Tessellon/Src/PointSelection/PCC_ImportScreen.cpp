/*
 * Builds the dialog lines shared by the screens that read a file, and turns the user's choices and
 * the outcome of a reading into values and messages. The combo boxes carry enum values as item
 * ids, so an id read back from a box goes straight into GetPointFileFilter or GetUnitFactor. A
 * screen adds its lines first, then sets the filter on the line that AddFileLines returned. No
 * state is kept here; it lives in the controls.
 */
#include "PCC_ImportScreen.h"

#include "ABL_MemoryDeviceCtrl.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUIEx_FileListIterator.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "IO_IOException.h"
#include "IO_Utils.h"
#include "PCC_ImportResult.h"
#include "PCC_ReferenceSource.h"
#include "PCC_Tokens.h"

namespace PCC::ImportScreen {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

/// Stored in settings.
enum UnitT { U_Metre = 0, U_Foot = 1, U_UsFoot = 2, U_Millimetre = 3 };

void ShowWarning(unsigned number, const StringC& text)
{
    GUI::Tell(number, text);
}

}  // namespace

void AddPointFileTypes(GUI::ComboBoxCtrlC& box)
{
    box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_FILETYPE_PTS_TOK), RS_FromPts);
    box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_FILETYPE_ASCII_XY_TOK), RS_FromPtsXY);
    box.AddItem(StringC(AT_AppId, V_PCC_REF_IMP_FILETYPE_ASCII_YX_TOK), RS_FromPtsYX);
}

StringC GetPointFileFilter(int fileType)
{
    return fileType == RS_FromPts ? "*.pts" : "*.*";
}

void AddUnitLine(GUI::StandardDialogC& dialog, int id)
{
    auto* line = new GUI::ComboLineCtrlC(id, StringC(AT_AppId, P_PCC_REF_IMP_UNITS_TOK), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC& box = *line->GetComboBoxInputCtrl();
    box.AddItem(StringC(0, HT_Metres), U_Metre);
    box.AddItem(StringC(0, HT_InternationalFeet), U_Foot);
    box.AddItem(StringC(0, HT_UsSurveyFeet), U_UsFoot);
    box.AddItem(StringC(0, HT_Millimetres), U_Millimetre);
    dialog.AddCtrl(line);
}

// Lengths from the file are multiplied by the result: 10 international feet become 10 /
// 3.280839895 = 3.048 m. An unlisted id counts as metres.
double GetUnitFactor(unsigned unit)
{
    switch (unit) {
        case U_Foot:
            return 1.0 / 3.280839895;
        case U_UsFoot:
            // The two kinds of feet differ by only 2 parts in a million, but at a coordinate of
            // 500000 feet that is already 0.3 m.
            return 1.0 / 3.28083333333;
        case U_Millimetre:
            return 0.001;
        default:
            return 1.0;
    }
}

GUIEx::FileComboLineCtrlC* AddFileLines(GUI::StandardDialogC& dialog, int deviceId, int fileId, int archiveKey)
{
    auto* device = new ABL::MemoryDeviceCtrlC;
    device->SetLabel(StringC(0, HT_FromDevice));
    dialog.AddCtrl(device, deviceId);

    auto* file = new GUIEx::FileComboLineCtrlC;
    file->SetLabel(StringC(0, HT_File));
    file->GetModel()->SetText(StringC(AT_AppId, T_PCC_REF_IMP_FILES_TOK));
    file->GetModel()->SetFilter("*.*");
    file->GetModel()->SetFolder(IO::F_Data);
    file->BindDeviceCtrl(device);
    // The key has to differ from screen to screen, or they would share one remembered file.
    file->SetPersistence(archiveKey, AT_AppId);
    dialog.AddCtrl(file, fileId);
    VERIFY(dialog.Group(device, file));
    return file;
}

void SetFileFilter(GUIEx::FileComboLineCtrlC& line, const StringC& filter)
{
    GUIEx::FileComboModelC& files = *line.GetModel();
    files.SetFilter(filter);
    // Without an iterator the list has not been made yet, so the screen is just coming up. The
    // remembered file is then kept by returning early, unless the model is empty.
    if (files.GetListIterator() == nullptr) {
        line.GetComboBoxDynInputCtrl()->GetListIterator();  // makes the list
        if (!files.IsEmpty()) {
            return;
        }
    }
    // Reached when the type changes later, or at the start with nothing to keep. The iterator is
    // used unchecked, so the call on the combo box above must have made it.
    files.GetListIterator()->EndNone();  // the first file is chosen
    line.UpdateFileList();
}

void ShowFailure(int importResult)
{
    switch (importResult) {
        case IR_Done:
        case IR_Cancelled:
            break;
        case IR_TooLittle:
            ShowWarning(8011, StringC(AT_AppId, M_PCC_REF_IMP_NO_DATA_TOK));
            break;
        case IR_CutOff:
            ShowWarning(8010, StringC(AT_AppId, M_PCC_REF_IMP_CUT_OFF_TOK));
            break;
        default:
            ShowWarning(8010, StringC(AT_AppId, M_PCC_REF_IMP_FAILED_TOK));
            break;
    }
}

void ShowFailure(const IO::IOException& error)
{
    API::Log(CHANNEL, 4, "IOException: %S", error.m_strMessage);
    ShowWarning(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, error.m_strMessage));
}

void ShowUnreadable(const StringC& scans)
{
    constexpr unsigned unreadable = 8019;
    // Callers can pass the names on without looking whether there are any.
    if (!scans.IsEmpty()) {
        ShowWarning(unreadable, GUI::FormatText(AT_AppId, M_PCC_SCANS_UNREADABLE_TOK, scans));
    }
}

}  // namespace PCC::ImportScreen
