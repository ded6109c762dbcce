/*
 * Lets the user change some of the stored settings on two pages and saves them together.
 * OnInitController loads one model and builds the pages from it, and their controls hold the input
 * from then on. OnF1Pressed has the pages write into that same model and stores it once, so
 * nothing reaches the archive before F1.
 */
#include "FWT_AppConfigController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Texts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TextCtrl.h"

namespace FWT {
namespace {

/// A page shows the settings once, when it is built, and writes them back when all pages are taken.
class CfgPage : public GUI::StandardDialogC {
public:
    // Changes only the values that the page shows: the pages write into one model in turn, and
    // anything more could undo what another has just written.
    virtual void WriteToModel(AppConfigModel& model) const = 0;
};

class CfgAutoResetPage : public CfgPage {
public:
    explicit CfgAutoResetPage(const AppConfigModel& model)
        : m_pRebootEvery(new GUI::ComboLineCtrlC(1, StringC(AT_AppId, P_FWT_REBOOT_EVERY), GUI::IC_ComboBox))
    {
        GUI::ComboBoxCtrlC& choices = *m_pRebootEvery->GetComboBoxInputCtrl();
        // The id of an item is its number of hours, and 0 means never in the model too, so
        // WriteToModel can hand over the selected id as it is.
        choices.AddItem(StringC(0, HT_Never), 0);
        for (const int hours : {3, 6, 12, 24, 48}) {
            choices.AddItem(GUI::FormatText(0, HT_Hours, hours), hours);
        }
        choices.SetSelectedId(AppConfigModel::DEFAULT_REBOOT_HOURS);
        // Only 0, 3, 6, 12, 24 and 48 have an item; VERIFY expects the stored hours to be one of
        // them.
        VERIFY(choices.SetSelectedId(model.GetRebootEveryHours()));
        AddCtrl(m_pRebootEvery);
        AddCtrl(new GUI::TextCtrlC(StringC(AT_AppId, H_FWT_REBOOT_HELP)));
    }

    void WriteToModel(AppConfigModel& model) const override
    {
        model.SetRebootEveryHours(m_pRebootEvery->GetComboBoxInputCtrl()->GetSelectedId());
    }

private:
    GUI::ComboLineCtrlC* m_pRebootEvery;  ///< the dialog's
};

class CfgAlignmentMonitoringPage : public CfgPage {
public:
    explicit CfgAlignmentMonitoringPage(const AppConfigModel& model)
        : m_pRemoteControl(new GUIEx::CheckBoxContainerCtrl(1, StringC(AT_AppId, P_FWT_CFG_REMOTECONTROL))),
          m_pStorePoints(new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_FWT_SET_STORE_PTS))),
          m_pBackup(new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_FWT_RESEND_MESSAGES_LOST)))
    {
        m_pRemoteControl->AddCtrl(m_pStorePoints)->SetId(2);
        m_pRemoteControl->AddCtrl(m_pBackup)->SetId(3);
        m_pRemoteControl->AddToDialog(this, true);
        m_pRemoteControl->SetValue(model.GetRemoteControl());
        m_pStorePoints->SetValue(model.GetMonitoringDefaults().StoreMeasPoint);
        m_pBackup->SetValue(model.GetMonitoringDefaults().BackupOn);
    }

    void WriteToModel(AppConfigModel& model) const override
    {
        model.SetRemoteControl(m_pRemoteControl->IsChecked());
        // The model takes these defaults only as a whole, so two values are changed in a copy of
        // the present ones. A fresh MonitoringDefaults would reset the blunder limit, the pause
        // and the rest.
        MonitoringDefaults defaults = model.GetMonitoringDefaults();
        defaults.StoreMeasPoint = m_pStorePoints->IsChecked();
        defaults.BackupOn = m_pBackup->IsChecked();
        model.SetMonitoringDefaults(defaults);
    }

private:
    // The dialog's.
    GUIEx::CheckBoxContainerCtrl* m_pRemoteControl;
    GUI::CheckBoxCtrlC* m_pStorePoints;
    GUI::CheckBoxCtrlC* m_pBackup;
};

}  // namespace

void AppConfigController::OnInitController()
{
    SetTitle(StringC(0, HT_SettingsTitle));
    auto* const model = new AppConfigModel;
    SetModel(model);
    // Has to come before the pages are made, since their constructors read the values.
    model->Load();
    VERIFY(AddPage(new CfgAutoResetPage(*model), StringC(0, TT_GENERAL_TOK)));
    VERIFY(AddPage(new CfgAlignmentMonitoringPage(*model), StringC(AT_AppId, TT_FWT_CFG_ALG_MONITORING)));
    SetKey(F1, StringC(0, HT_Continue));
    TabbedControllerC::OnInitController();
}

void AppConfigController::OnF1Pressed()
{
    auto& model = static_cast<AppConfigModel&>(*GetModel());
    for (int page = 0; page < GetTabbedDialog()->GetPageCount(); ++page) {
        // The cast holds because OnInitController adds only pages derived from CfgPage.
        static_cast<const CfgPage*>(GetTabbedDialog()->GetPage(page))->WriteToModel(model);
    }
    // On failure the dialog stays open with the input, so F1 can be pressed again.
    if (model.Store()) {
        Close(EC_KEY_CONT);
    } else {
        constexpr unsigned number = 8004;
        GUI::Tell(number, StringC(AT_AppId, M_FWT_SETTINGS_NOT_STORED), GUI::MessageDialogC::MT_Error);
    }
}

}  // namespace FWT
