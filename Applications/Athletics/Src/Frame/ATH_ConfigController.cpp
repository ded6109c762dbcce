/*
 * Lets the user edit the settings on two screens: the log file on the first, and radii, rounding
 * and scoreboard output on three tabbed pages. The dialogs take their values from the one
 * AppConfigModelC when they are initialised and write them back in UpdateData. F1 calls that
 * before closing with EC_KEY_CONT, the code on which the parent screen saves. The output switch is
 * the exception and reaches the model at once. On the event pages the event number doubles as the
 * control id, which ties lines, settings and defaults together.
 */
#include "ATH_ConfigController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUIEx_FileComboLineCtrl.h"
#include "GUIEx_FileComboModel.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "OBS_Observer.h"

namespace ATH {
namespace {

AppConfigModelC& GetConfig()
{
    return *AppConfigModelC::Instance();
}

// The pages fill their controls once: what stands there holds until "Continue", whatever is looked at meanwhile.

class ConfigStandardDialogC : public GUI::StandardDialogC {
public:
    ConfigStandardDialogC() : StandardDialogC(Text(T_ATH_CFG_TITLE)) {}

    void OnInitDialog() override
    {
        using ConfigT = ConfigStandardControllerC;
        m_pFile = new GUIEx::FileComboLineCtrlC;
        m_pFile->SetId(ConfigT::CT_File);
        m_pFile->SetLabel(Text(L_ATH_CFG_FILENAME));

        constexpr int device = ABL::AppSystemInfoC::eInternalMemory;
        GUIEx::FileComboModelC& files = *m_pFile->GetModel();
        files.SetText(Text(T_ATH_LOG_FILE));
        files.SetDevice(device, false);
        files.SetDevicesAvailable(device);
        files.SetFolder(IO::F_Data);
        files.SetFilter("*.log");
        files.SetOption(GUIEx::FileComboModelC::FO_Create);
        files.m_sNewFileName = "Athletics";
        // Looks for a name that is still free. With "Athletics.log" and "Athletics 2.log" present,
        // the loop tries both, then stops at "Athletics 3", for which no file exists.
        for (int i = 2; IO::File::Exists(IO::Path::Combine(files.ComposePath(), files.m_sNewFileName + L".log")); ++i) {
            files.m_sNewFileName.Format(L"Athletics %d", i);
        }

        m_pWriteToFile = new GUIEx::CheckBoxContainerCtrl(ConfigT::CT_WriteLog, Text(L_ATH_CFG_WRITELOG), {m_pFile});
        m_pWriteToFile->AddToDialog(this, true);
        m_pWriteToFile->SetValue(GetConfig().m_bWriteLog);
        m_pFile->GetComboBoxDynInputCtrl()->GetListIterator();  // from now on the model has it
        m_pFile->UpdateFileList();
        // Follows UpdateFileList, so that the stored name is selected in a list that has been
        // brought up to date.
        m_pFile->GetComboBoxDynInputCtrl()->SetSelectedStr(GetConfig().m_strLogFile);
        StandardDialogC::OnInitDialog();
    }

    void UpdateData() override
    {
        GetConfig().m_bWriteLog = m_pWriteToFile->IsChecked();
        const StringC name = IO::Path::GetFileName(m_pFile->GetModel()->GetSelectedFilePath());
        // Without a selected file the former name stays in the settings, while the check box is
        // taken over in any case.
        if (!name.IsEmpty() && !m_pFile->GetModel()->IsEmpty()) {
            GetConfig().m_strLogFile = name;
        }
    }

    /// The point three times in a row opens what judges are not to change by accident.
    bool OnKeyDown(int code) override
    {
        constexpr int point = 46;
        constexpr int presses = 3;
        if (code != point) {
            m_iPoints = 0;
            return StandardDialogC::OnKeyDown(code);
        }
        // Another key in between sets the count back: point, point, 5, point leaves it at 1. The
        // third point in a row notifies the dialog's subject, which ConfigStandardControllerC
        // observes in order to open the advanced screen.
        if (++m_iPoints == presses) {
            m_iPoints = 0;
            GetSubject()->Notify(1);
        }
        return false;
    }

private:
    GUIEx::CheckBoxContainerCtrl* m_pWriteToFile = nullptr;  ///< held by the dialog, as the next one
    GUIEx::FileComboLineCtrlC* m_pFile = nullptr;
    int m_iPoints = 0;
};

/// One line for each event, whose number is the line's id. F5 gives the one in use its default.
class EventsPageC : public GUI::StandardDialogC {
public:
    void OnInitDialog() override
    {
        SetKey(F5, Text(K_ATH_DEFLT));
        StandardDialogC::OnInitDialog();
    }

    // Remembers the line for F5. The control id can serve as the event number because AddLine adds
    // each line under its event.
    void OnCtrlFocusGot(int ctrlId) override
    {
        m_iFocused = ctrlId;
        StandardDialogC::OnCtrlFocusGot(ctrlId);
    }

protected:
    GUI::ComboLineCtrlC* AddLine(int event, int kind)
    {
        // Ordered by event number, starting at 1: event 1 takes labels[0]. A new event needs its
        // label at the matching place.
        constexpr int labels[] = {P_ATH_THROW_DISCUS,  P_ATH_THROW_HAMMER, P_ATH_THROW_SHOT_PUTT,
                                  P_ATH_THROW_JAVELIN, P_ATH_LONG_JUMP,    P_ATH_POLE_VAULT};
        auto* line = new GUI::ComboLineCtrlC(event, Text(labels[event - 1]), kind);
        AddCtrl(line, event);
        return line;
    }
    // Valid just for events that the page has added with AddLine; the result of GetCtrl is neither
    // checked for null nor for its type.
    GUI::ComboLineCtrlC& GetLine(int event) const { return static_cast<GUI::ComboLineCtrlC&>(*GetCtrl(event)); }
    int GetFocusedEvent() const { return m_iFocused; }

private:
    // Both pages have a discus line, so F5 finds a line even before a focus has been reported.
    int m_iFocused = AE_Discus;
};

class ConfigCirclesPageC : public EventsPageC {
public:
    void OnInitDialog() override
    {
        constexpr int decimals = 4;
        for (int event = AE_Discus; event <= AE_Javelin; ++event) {
            // The lines are made before EventsPageC::OnInitDialog runs, here as on the rounding
            // page.
            auto* line = AddLine(event, GUI::IC_Distance);
            line->GetDistanceInputCtrl()->SetDecimalPlaces(decimals);
            line->SetValue(GetConfig().GetEventSettings(event).m_fRadius);
        }
        EventsPageC::OnInitDialog();
    }

    void UpdateData() override
    {
        for (int event = AE_Discus; event <= AE_Javelin; ++event) {
            // An emptied line is skipped, so the radius in the settings stays as it was.
            if (!GetLine(event).IsEmpty()) {
                const double radius = GetLine(event).GetDistanceInputCtrl()->GetValueStd();
                // This page edits the radius alone and hands over 0 for the decimals; the rounding
                // page does the reverse with 0.0F for the radius.
                GetConfig().SetEventSettings(event, static_cast<float>(radius), 0);
            }
        }
    }

    // Changes the line on the page; the settings get the default radius when UpdateData runs.
    void OnF5Pressed() override { GetLine(GetFocusedEvent()).SetValue(GetEventInfo(GetFocusedEvent()).m_fRadius); }
};

class ConfigRoundingPageC : public EventsPageC {
public:
    void OnInitDialog() override
    {
        for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
            GUI::ComboBoxCtrlC& steps = *AddLine(event, GUI::IC_ComboBox)->GetComboBoxInputCtrl();
            // The id of an item is its number of decimals, so the selected id is stored without
            // conversion: 0.01 has id 2, and 2 goes into m_nDecimals.
            steps.AddItem("0.1", 1);
            steps.AddItem("0.01", 2);
            steps.AddItem("0.001", 3);
            steps.SetSelectedId(GetConfig().GetEventSettings(event).m_nDecimals);
        }
        EventsPageC::OnInitDialog();
    }

    void UpdateData() override
    {
        for (int event = AE_Discus; event <= AE_PoleVault; ++event) {
            GetConfig().SetEventSettings(event, 0.0F, GetLine(event).GetComboBoxInputCtrl()->GetSelectedId());
        }
    }

    // Id 2 stands for 0.01, whichever event has the focus.
    void OnF5Pressed() override { GetLine(GetFocusedEvent()).GetComboBoxInputCtrl()->SetSelectedId(2); }
};

class ConfigRecordPageC : public GUI::StandardDialogC {
public:
    void OnInitDialog() override
    {
        using ConfigT = ConfigAdvancedControllerC;
        m_pRecordCtrl = new GUI::CheckBoxCtrlC(Text(P_ATH_CFG_RS232));
        AddCtrl(m_pRecordCtrl, ConfigT::CT_Output);
        m_pPortCtrl = new GUI::ComboLineCtrlC(ConfigT::CT_Port, Text(P_ATH_CFG_PORT), GUI::IC_ComboBox);
        AddCtrl(m_pPortCtrl);
        // Used as a number below: it picks the row of names and shifts the ids. On platform kind 1
        // the three ports get the ids 1, 2 and 3 with names from the second row; on other kinds
        // they get 0, 1 and 2 with names from the first. m_uPort holds this id, so its meaning
        // depends on the platform kind.
        const bool isFirstKind = ABL_SystemState()->GetPlatformKind() == 1;
        constexpr int names[][3] = {{6562, 7156, 6463}, {6769, 6773, 6775}};  // ports 1 to 3
        for (int port = 0; port < 3; ++port) {
            m_pPortCtrl->GetComboBoxInputCtrl()->AddItem(StringC(0, names[isFirstKind][port]), port + isFirstKind);
        }
        m_pMessageFormatCtrl =
            new GUI::ComboLineCtrlC(ConfigT::CT_MessageFormat, Text(P_ATH_MESSAGE_FORMAT), GUI::IC_ComboBox);
        AddCtrl(m_pMessageFormatCtrl);
        GUI::ComboBoxCtrlC& formats = *m_pMessageFormatCtrl->GetComboBoxInputCtrl();
        formats.AddItem(Text(V_ATH_MESSAGE_FORMAT_EVENT_VALUE), AppConfigModelC::MF_Mark);
        formats.AddItem(Text(V_ATH_MESSAGE_FORMAT_FULL), AppConfigModelC::MF_Record);
        m_pRecordCtrl->SetValue(GetConfig().m_bOutput);
        m_pPortCtrl->GetComboBoxInputCtrl()->SetSelectedId(GetConfig().m_uPort);
        formats.SetSelectedId(GetConfig().m_nMessageFormat);
        EnableCtrls();
        // Attached after the stored values are in place, so filling the page cannot trigger
        // SwitchOutput and write to the settings.
        m_observer.Attach(m_pRecordCtrl->GetSubject());
        // The key is offered only where the host has registered the command that OnF4Pressed
        // executes.
        if (ABL::CommandRegistryC::Instance()->Find(PORT_COMMAND) != nullptr) {
            SetKey(F4, Text(K_ATH_DEVCE));
        }
        StandardDialogC::OnInitDialog();
    }

    void UpdateData() override
    {
        GetConfig().m_bOutput = m_pRecordCtrl->IsChecked();
        GetConfig().m_uPort = static_cast<unsigned short>(m_pPortCtrl->GetComboBoxInputCtrl()->GetSelectedId());
        GetConfig().m_nMessageFormat =
            static_cast<short>(m_pMessageFormatCtrl->GetComboBoxInputCtrl()->GetSelectedId());
    }

    void OnF4Pressed() override { ABL::CommandRegistryC::Instance()->Execute(PORT_COMMAND); }

private:
    static constexpr int PORT_COMMAND = 215;  ///< the host's settings of the ports

    void SwitchOutput()
    {
        // The port and the message format still wait for UpdateData.
        GetConfig().m_bOutput = m_pRecordCtrl->IsChecked();  // at once: the scoreboard may be in the way right now
        EnableCtrls();
    }

    // Port and format can be changed only while output is on. Runs once when the page is filled
    // and again after each switch, to keep the three controls in step.
    void EnableCtrls()
    {
        const auto state = m_pRecordCtrl->IsChecked() ? GUI::CS_ReadWrite : GUI::CS_Disabled;
        m_pPortCtrl->SetCtrlState(state);
        m_pMessageFormatCtrl->SetCtrlState(state);
    }

    // Held by the page.
    GUI::CheckBoxCtrlC* m_pRecordCtrl = nullptr;
    GUI::ComboLineCtrlC* m_pPortCtrl = nullptr;
    GUI::ComboLineCtrlC* m_pMessageFormatCtrl = nullptr;
    OBS::ObserverC m_observer{[this](int, int) { SwitchOutput(); }};
};

}  // namespace

void ConfigStandardControllerC::OnInitController()
{
    auto* dialog = new ConfigStandardDialogC;
    VERIFY(AddDialog(1, dialog, true));
    // Three points in the dialog thereby take the same way as the F5 key: both end in OnF5Pressed.
    m_advancedObserver.Attach(dialog->GetSubject());
    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F5, Text(T_ATH_CFG_ADVANCED));
    BaseCONFControllerC::OnInitController();
}

void ConfigStandardControllerC::OnF5Pressed()
{
    Open<ConfigAdvancedControllerC>(CID_ConfigAdvancedCtrl);
}

void ConfigStandardControllerC::OnF1Pressed()
{
    // Must come before Close: the parent saves the model when it sees EC_KEY_CONT, and values
    // still standing in the controls would be missing from what is saved.
    GetDialog(1)->UpdateData();
    Close(EC_KEY_CONT);
}

void ConfigAdvancedControllerC::OnInitController()
{
    auto* dialog = new GUI::TabbedDialogC;
    dialog->SetTitle(Text(T_ATH_CFG_TITLE));
    VERIFY(dialog->AddPage(new ConfigCirclesPageC, Text(TT_ATH_CFG_CIRCLES)));
    VERIFY(dialog->AddPage(new ConfigRoundingPageC, Text(TT_ATH_CFG_ROUNDING)));
    VERIFY(dialog->AddPage(new ConfigRecordPageC, Text(TT_ATH_CFG_RECORD)));
    VERIFY(AddDialog(1, dialog, true));
    SetKey(F1, StringC(0, HT_Continue));
    BaseCONFControllerC::OnInitController();
}

void ConfigAdvancedControllerC::OnF1Pressed()
{
    // Same order as on the first screen. The parent is ConfigStandardControllerC here, which saves
    // through the handler it inherits from BaseCONFControllerC.
    GetDialog(1)->UpdateData();
    Close(EC_KEY_CONT);
}

}  // namespace ATH
