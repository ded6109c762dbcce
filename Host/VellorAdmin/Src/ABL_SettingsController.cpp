/*
 * Shows check boxes for the user's switches and stores them when F1 is pressed. The table LINES
 * drives the page: OnInitController makes a box from each entry, and OnF1Pressed writes back the
 * ones that differ. The factory makes a command, which runs the controller as an application of
 * its own.
 */
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "ABL_UserSwitch.h"
#include "API_HostTexts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_StandardDialog.h"
#include "UTL_Command.h"

namespace ABL {
namespace {

struct LineT {
    UserSwitchC::SwitchT m_switch;
    int m_iLabel;
};

constexpr LineT LINES[] = {{UserSwitchC::US_AskForJobs, HT_AskForJobs},
                           {UserSwitchC::US_CodePage, HT_CodeButtons},
                           {UserSwitchC::US_QuickCodes, HT_QuickCodes}};

/// The user's switches that hold for every application.
class SettingsControllerC : public GUI::ControllerC {
public:
    SettingsControllerC() { SetTitle(StringC(0, HT_SettingsTitle)); }

    void OnInitController() override
    {
        SetKey(F1, StringC(0, HT_Continue));
        auto* page = new GUI::StandardDialogC;
        for (const LineT& line : LINES) {
            auto* box = new GUI::CheckBoxCtrlC(StringC(0, line.m_iLabel));
            // The switch's number is also the id of the control, so a screen action such as a
            // toggle addresses the box by it.
            box->SetId(line.m_switch);
            box->SetValue(UserSwitchC::IsOn(line.m_switch));
            page->AddCtrl(box);
            // The pointers are good only as long as the page, which owns the boxes.
            m_boxes.emplace_back(line.m_switch, box);
        }
        AddDialog(1, page, true);
    }

    void OnF1Pressed() override
    {
        for (const auto& [id, box] : m_boxes) {
            // A switch is written only if its box differs. The first failure stops the loop and
            // leaves the page open; switches written before it stay written, and the next F1 takes
            // up those that still differ.
            if (box->IsChecked() != UserSwitchC::IsOn(id) && !UserSwitchC::Set(id, box->IsChecked())) {
                GUI::ShowInfoText(StringC(0, HT_SwitchesNotStored));
                return;
            }
        }
        Close(EC_KEY_CONT);
    }

private:
    std::vector<std::pair<UserSwitchC::SwitchT, GUI::CheckBoxCtrlC*>> m_boxes;  ///< held by the page
};

class SettingsCommandC : public UTL::CommandI {
public:
    bool Execute() override
    {
        auto* application = new GUI::SingleControllerAppC;
        application->SetController(new SettingsControllerC);
        return RunApplication(application, CreateTester(), 0, 0, 0) != 0;
    }
    bool CanExecute() const override { return true; }
    DefaultExecuteTesterC* CreateTester() const override { return new DefaultExecuteTesterC(0); }
};

/// Command 14004.
class SettingsFactoryC : public CommandFactoryI {
public:
    SettingsFactoryC() : CommandFactoryI(14004) { CommandRegistryC::Instance()->Register(this); }
    ~SettingsFactoryC() override { CommandRegistryC::Instance()->Withdraw(this); }
    int GetTitleToken() const override { return HT_SettingsTitle; }
    UTL::CommandI* Create() const override { return new SettingsCommandC; }
};

// Exists for its constructor and destructor, which register and withdraw the factory as the
// program starts and ends.
const SettingsFactoryC settings;

}  // namespace
}  // namespace ABL
