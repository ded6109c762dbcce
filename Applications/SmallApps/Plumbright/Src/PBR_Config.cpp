/*
 * Shows and stores the settings on three tabbed pages that edit one shared AppConfigModel. Each
 * page makes its controls in OnInitDialog, fills them in RefreshControls and writes them back in
 * UpdateData. ConfigControllerC moves the model to and from the archive. Constructing it already
 * loads the stored settings, so it also serves as a mere reader that is never shown.
 */
#include "PBR_Config.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_TimeSpanCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TextCtrl.h"
#include "IO_Path.h"
#include "PBR_ConfigModel.h"
#include "PBR_Tokens.h"
#include "TBL_InterfaceOutput.h"

#include <cmath>

namespace PBR {
namespace {

StringC Text(int token)
{
    return StringC(AT_AppId, token);
}

class PageC : public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    explicit PageC(AppConfigModel* model) { VERIFY(SetModel(model)); }

protected:
    // Gives a reference into the model, so what a page writes is in force for the other pages at
    // once. The cast holds because the constructor accepts nothing but an AppConfigModel.
    AppConfigModel::SettingsT& GetSettings() const { return static_cast<AppConfigModel*>(GetModel())->m_settings; }

    // Returns the control with its own type, so that a page can make, add and keep it in one
    // statement.
    template <class CtrlT>
    CtrlT* Add(CtrlT* ctrl, int id)
    {
        AddCtrl(ctrl, id);
        return ctrl;
    }
};

GUI::CheckBoxCtrlC* MakeBox(int token)
{
    return new GUI::CheckBoxCtrlC(Text(token));
}

class GeneralPage : public PageC {
public:
    using PageC::PageC;

    void OnInitDialog() override
    {
        m_pTwoFaces = Add(MakeBox(P_PBR_MEAS_TWO_FACES), 3);
        m_pInterval = Add(new GUIEx::TimeSpanComboLineCtrl, 1);
        m_pInterval->SetLabel(Text(P_PBR_INTERVAL));
        // Has to come before the first SetSeconds, which clamps to this range.
        m_pInterval->SetRange(static_cast<unsigned>(AppConfigModel::MIN_INTERVAL),
                              static_cast<unsigned>(AppConfigModel::MAX_INTERVAL));
        m_pStore = Add(MakeBox(P_PBR_STORE_TO_JVQ), 2);
        m_pAffixType = Add(new GUI::ComboLineCtrlC(4, Text(P_PBR_AFFIX_TYPE), GUI::IC_ComboBox), 4);
        // The affix types serve as item ids, so the selected id can be stored as the setting
        // without a translation.
        for (const auto& [type, token] : {std::pair(AppConfigModel::AT_None, V_PBR_AFFIX_NONE),
                                          std::pair(AppConfigModel::AT_Prefix, V_PBR_AFFIX_PREFIX),
                                          std::pair(AppConfigModel::AT_Suffix, V_PBR_AFFIX_SUFFIX)}) {
            m_pAffixType->GetComboBoxInputCtrl()->AddItem(Text(token), type);
        }
        m_pAffix = Add(new GUI::ComboLineCtrlC(5, Text(P_PBR_AFFIX_NAME), GUI::IC_String), 5);
        // Four characters leave at least twelve of the sixteen in MakePointId for the reference
        // ID.
        m_pAffix->GetStringInputCtrl()->SetCharsCountMax(4);
        // The affix becomes part of a point ID, so it may hold only what such an ID may.
        m_pAffix->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
        Group(m_pInterval, m_pStore);
        Group(m_pAffixType, m_pAffix);
        // Attached after m_pAffix is made, because the observer switches that field.
        m_typeObserver.Attach(m_pAffixType->GetSubject());
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        const auto& settings = GetSettings();
        // Rounded, since a cast alone would turn 29.9999 into 29 instead of 30.
        m_pInterval->SetSeconds(static_cast<unsigned>(std::lround(settings.m_dInterval)));
        m_pStore->SetValue(settings.m_bStoreToJob);
        m_pTwoFaces->SetValue(settings.m_bTwoFaces);
        m_pAffixType->GetComboBoxInputCtrl()->SetSelectedId(settings.m_iAffixType);
        m_pAffix->SetText(settings.m_strAffix);
        // Brings the affix field in line with the loaded type, without waiting for the user to
        // choose one.
        EnableAffix();
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override
    {
        auto& settings = GetSettings();
        settings.m_dInterval = m_pInterval->GetSeconds();
        settings.m_bStoreToJob = m_pStore->IsChecked();
        settings.m_bTwoFaces = m_pTwoFaces->IsChecked();
        settings.m_iAffixType = static_cast<short>(m_pAffixType->GetComboBoxInputCtrl()->GetSelectedId());
        settings.m_strAffix = m_pAffix->GetStringInputCtrl()->GetString();
    }

private:
    // Goes by the selection on the screen, not by the settings, so the field follows a choice that
    // UpdateData hasn't stored yet. The text in the field is left alone.
    void EnableAffix()
    {
        const bool hasAffix = m_pAffixType->GetComboBoxInputCtrl()->GetSelectedId() != AppConfigModel::AT_None;
        m_pAffix->SetCtrlState(hasAffix ? GUI::CS_ReadWrite : GUI::CS_Disabled);
    }

    // Held by the page.
    GUI::CheckBoxCtrlC* m_pTwoFaces = nullptr;
    GUIEx::TimeSpanComboLineCtrl* m_pInterval = nullptr;
    GUI::CheckBoxCtrlC* m_pStore = nullptr;
    GUI::ComboLineCtrlC* m_pAffixType = nullptr;
    GUI::ComboLineCtrlC* m_pAffix = nullptr;
    OBS::ObserverC m_typeObserver{[this](int event, int) {
        if (event == GUI::EV_Chosen) {
            EnableAffix();
        }
    }};
};

class QualityPage : public PageC {
public:
    using PageC::PageC;

    void OnInitDialog() override
    {
        m_pTolerance = new GUI::ComboLineCtrlC(2, Text(P_PBR_BEEP_DISTANCE), GUI::IC_Distance);
        m_pTolerance->GetDistanceInputCtrl()->SetRangeStd(0.001, 10.0);
        // The distance field is made first, because the check box takes it in its list.
        m_pCheck = new GUIEx::CheckBoxContainerCtrl(1, Text(P_PBR_BEEP), {m_pTolerance});
        m_pCheck->AddToDialog(this, true);
        AddCtrl(new GUI::TextCtrlC(Text(L_PBR_HLP_CQCFG)));
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        m_pTolerance->SetValue(GetSettings().m_dTolerance);
        m_pCheck->SetValue(GetSettings().m_bToleranceCheck);
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override
    {
        GetSettings().m_bToleranceCheck = m_pCheck->IsChecked();
        // An emptied field leaves the earlier tolerance in force, while the check box is stored in
        // either case.
        if (!m_pTolerance->IsEmpty()) {
            GetSettings().m_dTolerance = m_pTolerance->GetDistanceInputCtrl()->GetValueStd();
        }
    }

private:
    // Held by the page.
    GUIEx::CheckBoxContainerCtrl* m_pCheck = nullptr;
    GUI::ComboLineCtrlC* m_pTolerance = nullptr;
};

class LogPage : public PageC {
public:
    using PageC::PageC;

    void OnInitDialog() override
    {
        m_pFile = new GUI::ComboLineCtrlC(2, Text(HT_LogFileName), GUI::IC_String);
        m_pFile->GetStringInputCtrl()->SetCharsCountMax(60);  // what every card can store
        m_pFile->GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_FileName);
        m_pLog = new GUIEx::CheckBoxContainerCtrl(1, Text(HT_WriteLog), {m_pFile});
        m_pLog->AddToDialog(this, true);
        m_pPort = new GUI::ComboLineCtrlC(4, StringC(0, HT_Port), GUI::IC_ComboBox);
        std::vector<std::pair<StringC, int>> ports;
        TBL::InterfaceOutputC::GetPorts(ports);
        // The port's id becomes the item id, so UpdateData can store the selection directly.
        for (const auto& [name, id] : ports) {
            m_pPort->GetComboBoxInputCtrl()->AddItem(name, id);
        }
        m_pSend = new GUIEx::CheckBoxContainerCtrl(3, Text(P_PBR_SEND_MESSAGE), {m_pPort});
        m_pSend->AddToDialog(this, true);
        StandardDialogC::OnInitDialog();
    }

    void RefreshControls() override
    {
        const auto& settings = GetSettings();
        m_pFile->SetText(settings.m_strLogFile);
        m_pLog->SetValue(settings.m_bLog);
        m_pPort->GetComboBoxInputCtrl()->SetSelectedId(settings.m_uPort);
        m_pSend->SetValue(settings.m_bSendMessage);
        StandardDialogC::RefreshControls();
    }

    void UpdateData() override
    {
        auto& settings = GetSettings();
        settings.m_bLog = m_pLog->IsChecked();
        // Validate lets an invalid name pass while the log is off. This condition keeps such a
        // name out of the settings, and the earlier one stays.
        if (settings.m_bLog) {
            settings.m_strLogFile = GetFileName();
        }
        settings.m_bSendMessage = m_pSend->IsChecked();
        // A negative id would wrap in the unsigned type, -1 to 65535, so it is stored as 0.
        settings.m_uPort = static_cast<unsigned short>(std::max(m_pPort->GetComboBoxInputCtrl()->GetSelectedId(), 0));
    }

    // Returns 0 when the page can be accepted, and leaves ctrl alone then. Otherwise ctrl becomes
    // the file name field: a rejected empty name gives 1 without a message from here, any other
    // rejected name gives 2 after a message that shows it. A name of blanks counts as empty,
    // because GetFileName trims it.
    int Validate(GUI::WidgetC*& ctrl) override
    {
        const StringC name = GetFileName();
        if (!m_pLog->IsChecked() || IO::Path::IsValidFileName(name)) {
            return 0;
        }
        ctrl = m_pFile;
        if (name.IsEmpty()) {
            return 1;
        }
        GUI::ShowHostMessage(HT_InvalidName, {name});
        return 2;
    }

private:
    // Used by Validate as well as UpdateData, so the name that was checked is the name that gets
    // stored.
    StringC GetFileName() const
    {
        StringC name = m_pFile->GetStringInputCtrl()->GetString();
        name.Trim();  // keyboards on the screen add a blank to each word
        return name;
    }

    // Held by the page.
    GUIEx::CheckBoxContainerCtrl* m_pLog = nullptr;
    GUI::ComboLineCtrlC* m_pFile = nullptr;
    GUIEx::CheckBoxContainerCtrl* m_pSend = nullptr;
    GUI::ComboLineCtrlC* m_pPort = nullptr;
};

}  // namespace

ConfigControllerC::ConfigControllerC() : AppConfigControllerC(AT_AppId)
{
    // The model has to be there before loading, because UpdateModel writes into it.
    VERIFY(SetModel(new AppConfigModel));
    VERIFY(LoadConfigData());
}

AppConfigModel* ConfigControllerC::GetCfgModel() const
{
    return static_cast<AppConfigModel*>(GetModel());
}

// Takes settings from the archive into the model. Without an archive the defaults apply. The id is
// the one AppConfigModel sets as its configuration id; others are ignored.
void ConfigControllerC::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id != 1) {
        return;
    }
    if (archive == nullptr) {
        GetCfgModel()->ResetToDefaults();
    } else {
        GetCfgModel()->Read(*archive);
    }
}

// The opposite direction of UpdateModel, despite its name: the model is read and the archive
// written.
void ConfigControllerC::ReadModel(unsigned id, CPI::ArchiveC* archive)
{
    if (id == 1 && archive != nullptr) {
        GetCfgModel()->Write(*archive);
    }
}

// The pages get the model that is set at this moment. Whoever wants another one edited must call
// SetModel before, as Application::CreateController does.
void ConfigControllerC::OnInitController()
{
    SetTitle(StringC(0, HT_SettingsTitle));
    AddPage(new GeneralPage(GetCfgModel()), Text(TT_GENERAL_TOK));
    AddPage(new QualityPage(GetCfgModel()), Text(TT_PBR_QUALITY));
    AddPage(new LogPage(GetCfgModel()), Text(TT_LOG_TOK));
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F5, StringC(0, HT_Default));
    AppConfigControllerC::OnInitController();
}

void ConfigControllerC::OnF5Pressed()
{
    // Resetting the model doesn't change what the controls show, so each page is refreshed below,
    // hidden ones included. Entries not stored yet are lost with that.
    GetCfgModel()->ResetToDefaults();
    AppConfigControllerC::OnF5Pressed();
    for (int page = 0; page < GetTabbedDialog()->GetPageCount(); ++page) {
        GetTabbedDialog()->GetPage(page)->RefreshControls();
    }
}

}  // namespace PBR
