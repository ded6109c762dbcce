/*
 * Leads the user through the screens as a stack: RunController pushes an id on
 * m_controllersLoaded, GoBack pops it, and the last entry is the screen in use. A screen reports
 * its end to OnActiveControllerClosed, where the exit code decides between quitting, going back
 * and the next screen. The settings screen stays outside the stack and can be opened over the
 * others. All screens but the settings share the AppModel, which has to be set before the first of
 * them is created.
 */
#include "PWZ_Application.h"

#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "ABL_RunningApplications.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "PWZ_AppConfigController.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionResultsController.h"
#include "PWZ_SelectMeasureModeController.h"
#include "PWZ_StationInfoController.h"
#include "PWZ_SurveyController.h"
#include "PWZ_Texts.h"
#include "TBL_StationSetup.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

extern "C" VELLOR_EXPORT int Start15031(int a, int b)
{
    return ABL::RunApplication(new PWZ::Application, new ABL::DefaultExecuteTesterC, PWZ::APP_ID, a, b);
}

namespace PWZ {

Application::Application() : ApplicationC(APP_ID)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

AppModel* Application::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void Application::OnInitApplication()
{
    ApplicationC::OnInitApplication();
    API::Log(CHANNEL, 4, "==============   OnInitApplication    ==============");
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(APP_ID, version));
    API::Log(CHANNEL, 4, "Version: %.15s", version.GetText());
    API::Log(CHANNEL, 4, "----------------------------------------------------");
    // Checked before anything is changed. After a refusal there is no model, and
    // OnApplicationClosed then has nothing to restore.
    if (!CanRun()) {
        Close(EC_KEY_QUIT);
        return;
    }
    TBL::ConfirmScale();
    VERIFY(TBL::STP::SetupHelperC::ActivateSetupMeasConfig());
    // The model must be in place here: the next line takes the configuration from it, and
    // CreateController hands it to each screen.
    VERIFY(SetModel(new AppModel));
    VERIFY(AppConfigController(this, GetAppModel()->GetConfigModel()).LoadConfigData());
    RunController(CTL_StationInfo);
    SetConfigKey();
}

bool Application::CanRun()
{
    constexpr int firstApplication = 10000;
    constexpr int lastApplication = 65535;
    constexpr unsigned runsAlone = 8001;
    const auto refuse = [](unsigned number, int token) {
        GUI::Tell(number, StringC(APP_ID, token));
        return false;
    };

    if (!TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_Distance)) {
        API::Log(CHANNEL, 4, " Device has not EDM. Application can not run.");
        return refuse(HT_NotMeasured, M_PWZ_NO_TOTAL_STATION);
    }
    // A count of 1 still passes, which leaves room for this application; from 2 on the start is
    // refused.
    if (ABL::RunningApplicationsC::Get().GetCount(firstApplication, lastApplication) < 2) {
        return true;
    }
    API::Log(CHANNEL, 4, " Placewise can not run when another application are running.");
    return refuse(runsAlone, M_PWZ_ERR_APP_RUN_ALONE);
}

void Application::SetConfigKey()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

std::unique_ptr<GUI::ControllerC> Application::CreateController(int id)
{
    std::unique_ptr<GUI::ControllerC> controller;
    switch (id) {
        case CTL_Config:
            // Returns early because this controller gets the configuration model in its
            // constructor; the common SetModel below would give it the AppModel.
            return std::make_unique<AppConfigController>(this, GetAppModel()->GetConfigModel());
        case CTL_StationInfo:
            controller = std::make_unique<StationInfoController>();
            break;
        case CTL_SelectMeasureMode:
            controller = std::make_unique<SelectMeasureModeController>();
            break;
        case CTL_Survey:
            controller = std::make_unique<SurveyController>();
            break;
        // Takes CTL_ResectionResults and also every id not named above.
        default:
            controller = std::make_unique<ResectionResultsController>();
    }
    VERIFY(controller->SetModel(GetAppModel()));
    return controller;
}

// Hides the method of the base class to record the id. OnSHF1Pressed calls the base method
// directly, which keeps the settings off the stack.
void Application::RunController(int id)
{
    m_controllersLoaded.push_back(id);
    ApplicationC::RunController(id);
}

// With 2, 3, 4, 5 on the stack, 5 is removed and 4 becomes active. With only 2 on it the stack
// runs empty and the application closes.
void Application::GoBack()
{
    RemoveController(m_controllersLoaded.back());
    m_controllersLoaded.pop_back();
    if (m_controllersLoaded.empty()) {
        Close(EC_KEY_ESC);
        return;
    }
    // Only the results screen lies above the survey, so this is the way back from a result. The
    // reflectors are restored before the survey screen becomes active.
    if (m_controllersLoaded.back() == CTL_Survey) {
        GetAppModel()->RestoreReflectorsFromTargets();
    }
    VERIFY(SetActiveController(m_controllersLoaded.back(), true));
}

void Application::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    if (id == CTL_Config) {
        OnConfigClosed(exitCode);
        return;
    }
    // Holds only because the settings were dealt with above: their id is never on the stack.
    VERIFY(!m_controllersLoaded.empty() && m_controllersLoaded.back() == id);
    if (exitCode == EC_KEY_ESC) {
        GoBack();
        return;
    }
    switch (id) {
        case CTL_StationInfo:
            RunController(CTL_SelectMeasureMode);
            break;
        case CTL_SelectMeasureMode:
            // A failure is only reported; measuring goes on with the settings held in the model.
            if (!AppConfigController(this, GetAppModel()->GetConfigModel()).StoreConfigData()) {
                GUI::ShowHostMessage(HT_SettingsNotStored);
            }
            RunController(CTL_Survey);
            break;
        case CTL_Survey:
            RunController(CTL_ResectionResults);
            break;
        // The results screen was the last one. OnApplicationClosed takes EC_KEY_CONT to mean that
        // the new station stays.
        default:
            Close(EC_KEY_CONT);
    }
}

void Application::OnConfigClosed(int exitCode)
{
    RemoveController(CTL_Config);
    // Gives back the key that OnSHF1Pressed removed while the settings were open.
    SetConfigKey();
    // Without a results screen there is no computed station that changed settings could affect.
    if (exitCode != EC_KEY_CONT || GetController(CTL_ResectionResults) == nullptr) {
        return;
    }
    if (GetAppModel()->IsFilterChanged()) {  // the prisms may stand on other points, or on none
        // Removes the results and activates the survey, which is still loaded beneath them, so
        // that the survey is the active screen when it receives F5.
        GoBack();
        GetController(CTL_Survey)->OnF5Pressed();
        return;
    }
    // The settings have to reach the resection before it is computed again.
    GetAppModel()->ApplyConfigToResection();
    GetAppModel()->CalculateResults();
}

void Application::OnSHF1Pressed()
{
    API::Log(CHANNEL, 4, "SHF1 key pressed.");
    // There is no model if the start was refused, and a second press must not open the settings
    // twice.
    if (GetAppModel() == nullptr || GetController(CTL_Config) != nullptr) {
        return;
    }
    RemoveKey(SHIFT_F1);
    ApplicationC::RunController(CTL_Config);
}

void Application::OnApplicationClosed(int exitCode)
{
    if (GetAppModel() != nullptr) {
        GetAppModel()->Discard();
        if (exitCode != EC_KEY_CONT) {  // no station was set
            GetAppModel()->RestoreSetup();
        }
        TBL::STP::SetupHelperC::ActivateSurveyConfig();
    }
    API::Log(CHANNEL, 4, "============== OnApplicationClosed: %d ==============", exitCode);
    ApplicationC::OnApplicationClosed(exitCode);
}

}  // namespace PWZ
