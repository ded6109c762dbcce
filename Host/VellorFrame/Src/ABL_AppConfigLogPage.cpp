/*
 * Shows the log settings of an AppConfigModelC: whether to write a log, its file name and the
 * format file. RefreshControls copies the model into the controls and collects the format files of
 * the devices that are present. UpdateData goes the other way; nothing is stored here.
 */
#include "ABL_AppConfigLogPage.h"

#include "ABL_AppConfigModel.h"
#include "API_File.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"

#include <set>

namespace ABL {
namespace {

std::set<StringC> FindFormatFiles()
{
    std::set<StringC> names;
    const unsigned devices = CPI::Sensor()->GetPresentDevices();
    // Each device is one bit. With devices = 5 the loop tests 1, 2 and 4, skips 2 and ends at 8.
    // The set sorts the names and keeps one that lies on two devices just once.
    for (unsigned device = 1; device <= devices; device <<= 1) {
        StringC folder;
        if ((devices & device) == 0 || CPI::Sensor()->GetPath(device, CPI::SensorC::ftFormats, folder) != CPI::RC_OK) {
            continue;
        }
        std::error_code unreadable;
        // A folder that cannot be opened sets the error code and gives an empty range, so the
        // other devices are still searched.
        for (const auto& entry : std::filesystem::directory_iterator(API::ToSystemPath(folder), unreadable)) {
            names.insert(StringC(entry.path().filename().string()));
        }
    }
    return names;
}

}  // namespace

AppConfigLogPageC::AppConfigLogPageC(AppConfigModelC* model)
    : StandardDialogC(StringC(0, TT_LOG_TOK)),
      m_pOn(new GUI::CheckBoxCtrlC(StringC(0, HT_WriteLog))),
      m_pFile(new GUI::ComboLineCtrlC(GUI::IC_String)),
      m_pFormat(new GUI::ComboLineCtrlC(GUI::IC_ComboBox))
{
    m_model.SetModel(model);
    m_pFile->SetLabel(StringC(0, HT_LogFileName));
    m_pFormat->SetLabel(StringC(0, HT_FormatFile));
    m_pFile->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
    // An empty file name is a valid input, so the user can leave the page without choosing one.
    m_pFile->SetEmptyAllowed(true);
    // Without ids: those of the settings screen belong to the application's items.
    AddCtrl(m_pOn);
    AddCtrl(m_pFile);
    AddCtrl(m_pFormat);
}

void AppConfigLogPageC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    const auto* model = static_cast<const AppConfigModelC*>(m_model.GetModel());
    if (model == nullptr) {
        return;
    }
    m_pOn->SetValue(model->GetLogOn());
    m_pFile->SetText(model->GetLogFile());

    // The file in use stays a choice while its card is out.
    std::set<StringC> names = FindFormatFiles();
    if (!model->GetLogFormat().IsEmpty()) {
        names.insert(model->GetLogFormat());
    }
    GUI::ComboBoxCtrlC* formats = m_pFormat->GetComboBoxInputCtrl();
    // The list is built anew at each refresh, because cards may have come or gone.
    formats->Clear();
    formats->AddItem(StringC(0, HT_None));
    for (const StringC& name : names) {
        formats->AddItem(name);
    }
    formats->SetSelectedStr(model->GetLogFormat().IsEmpty() ? StringC(0, HT_None) : model->GetLogFormat());
}

void AppConfigLogPageC::UpdateData()
{
    if (auto* model = static_cast<AppConfigModelC*>(m_model.GetModel())) {
        const StringC format = m_pFormat->GetComboBoxInputCtrl()->GetSelectedStr();
        StringC file = m_pFile->GetStringInputCtrl()->GetString();
        file.Trim();  // keyboards on the screen add a blank to each word
        model->SetLogOn(m_pOn->IsChecked());
        model->SetLogFile(file);
        // The entry for none is a translated text, so the model gets an empty string in its place;
        // RefreshControls turns that back into the entry.
        model->SetLogFormat(format == StringC(0, HT_None) ? StringC() : format);
    }
    StandardDialogC::UpdateData();
}

}  // namespace ABL
