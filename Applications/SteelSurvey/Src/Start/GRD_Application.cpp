/*
 * Leads the user from the job screen to the menu, from there into a task and back to the menu.
 * OnActiveControllerClosed makes these moves from the id and the exit code of the screen that
 * closed, and CreateController builds the next screen. The menu and the tasks share one AppModel,
 * which OnInitApplication sets before the first screen runs. The code filter is restored before
 * the bolt task, applied again after it and restored once more at the end.
 */
#include "GRD_Application.h"

#include "ABL_DefaultExecuteTester.h"
#include "ABL_JobSpaceController.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GRD_AppConfigController.h"
#include "GRD_AppId.h"
#include "GRD_AppMenuController.h"
#include "GRD_AppModel.h"
#include "GRD_Controllers.h"
#include "GUI_ExitCode.h"
#include "ODM_DbApplication.h"

extern "C" VELLOR_EXPORT int Start15041(int a, int b)
{
    return ABL::RunApplication(new GRD::Application, new ABL::DefaultExecuteTesterC, GRD::AT_AppId, a, b);
}

namespace GRD {
namespace {

constexpr const char* RULE = "----------------------------------------------------";

}  // namespace

Application::Application() : ApplicationC(AT_AppId)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

AppModel* Application::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void Application::OnInitApplication()
{
    API::Log(LOG, 4, "==============   OnInitApplication    ==============");
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    API::Log(LOG, 4, "Version: %.15s", version.GetText());
    API::Log(LOG, 4, RULE);

    auto* const model = new AppModel;
    VERIFY(SetModel(model));
    model->RestoreCodeFilter();  // what a power cut has left
    // Not shown as a screen: its SetModel reads the stored settings into the model, so they are
    // there before the job screen opens.
    AppConfigController stored(this);
    VERIFY(stored.SetModel(model->GetConfigModel()));
    RunController(CTL_JobSpace);
    ApplicationC::OnInitApplication();
}

std::unique_ptr<GUI::ControllerC> Application::CreateController(int id)
{
    if (id == CTL_JobSpace) {
        return std::make_unique<ABL::JobSpaceControllerC>(ODM::DbApplicationC::AT_StructuralSteel);
    }
    std::unique_ptr<GUI::ControllerC> controller;
    if (id == CTL_AppConfig) {
        controller = std::make_unique<AppConfigController>(this);
        // The settings screen works on the config model, while the screens further down get the
        // AppModel itself.
        controller->SetModel(GetAppModel()->GetConfigModel());
        return controller;
    }
    controller = id == CTL_AppMenu ? std::make_unique<AppMenuController>() : CreateTaskController(id, this);
    // An id without a row in the task table comes back as null and trips this check.
    VERIFY(controller != nullptr && controller->SetModel(GetModel()));
    return controller;
}

void Application::RunTask()
{
    const int controllerId = GetControllerId(GetAppModel()->GetTask());
    if (!VERIFY(HasTaskController(controllerId))) {
        RunController(CTL_AppMenu);
        return;
    }
    // The settings key goes while a task runs; SetConfigKey brings it back when the task has
    // closed.
    RemoveKey(SHIFT_F1);
    GetAppModel()->Offer(AppModel::OF_Measured);  // unless the task says otherwise
    if (controllerId == CTL_BoltStakeout) {
        GetAppModel()->RestoreCodeFilter();  // bolts have other codes
    }
    RunController(controllerId);
}

void Application::SetConfigKey()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

void Application::OnSHF1Pressed()
{
    // The key is removed before the screen opens, so a second press finds none and does not open
    // the settings twice.
    if (GetKey(SHIFT_F1) != nullptr) {
        RemoveKey(SHIFT_F1);
        RunController(CTL_AppConfig);
    }
}

void Application::OnActiveControllerClosed(int id, int exitCode)
{
    ApplicationC::OnActiveControllerClosed(id, exitCode);
    // Quitting on any screen ends the application, and so does leaving the job screen by anything
    // but continue.
    if (exitCode == EC_KEY_QUIT || (id == CTL_JobSpace && exitCode != EC_KEY_CONT)) {
        Close(EC_KEY_QUIT);
        return;
    }
    switch (id) {
        case CTL_AppMenu:
            if (exitCode == EC_KEY_ESC) {
                RemoveKey(SHIFT_F1);
                RunController(CTL_JobSpace);
            } else {
                RunTask();
            }
            return;
        case CTL_AppConfig:
        case CTL_JobSpace:
            if (exitCode == EC_KEY_CONT) {
                GetAppModel()->ReloadColumns();
            }
            break;
        case CTL_BoltStakeout:
            GetAppModel()->ApplyCodeFilter();
            break;
        default:
            break;
    }
    SetConfigKey();
    // The settings lie over the menu, which is still there when they close. After the jobs or a
    // task the menu has to be started.
    if (id != CTL_AppConfig) {
        RunController(CTL_AppMenu);
    }
    RemoveController(id);
}

void Application::OnApplicationClosed(int exitCode)
{
    GetAppModel()->RestoreCodeFilter();
    API::Log(LOG, 4, RULE);
    API::Log(LOG, 4, "OnApplicationClosed(%d)", exitCode);
    API::Log(LOG, 4, "====================================================");
    ApplicationC::OnApplicationClosed(exitCode);
}

}  // namespace GRD
