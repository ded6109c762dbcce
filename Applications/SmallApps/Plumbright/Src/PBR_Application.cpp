/*
 * Starts the application and steers between the reference menu, the measuring screen and the
 * settings. OnInitApplication first checks the instrument, then changes its measuring
 * configuration, makes the model and opens the menu. A closed controller ends up in
 * OnActiveControllerClosed, which decides by id and exit code what runs next. OnApplicationClosed
 * gives the configuration back and settles whether the session can be resumed.
 */
#include "PBR_Application.h"

#include "ABL_AppConfigModel.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Controller.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "PBR_Config.h"
#include "PBR_Models.h"
#include "PBR_ReferenceMenu.h"
#include "PBR_SessionGuard.h"
#include "PBR_Tokens.h"
#include "PBR_VerticalPlumb.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_MeasData.h"

extern "C" VELLOR_EXPORT int Start15018(int a, int b)
{
    return ABL::RunApplication(new PBR::Application, new ABL::DefaultExecuteTesterC, PBR::AT_AppId, a, b);
}

namespace PBR {

Application::Application() : ApplicationC(AT_AppId)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

AppModel* Application::GetAppModel() const
{
    // Null before OnInitApplication has set the model, for instance when the instrument was
    // refused. OnSHF1Pressed relies on that.
    return dynamic_cast<AppModel*>(GetModel());
}

void Application::OnInitApplication()
{
    API::Log("PBR_Plumbright", 4, "==============   OnInitApplication    ==============");
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(AT_AppId, version));
    API::Log("PBR_Plumbright", 4, "Version: %.15s", version.GetText());
    API::Log("PBR_Plumbright", 4, std::string(52, '-').c_str());

    TPI::InstrumentInfoC instrument;
    // Both refusals return before PrepareInstrument and SetModel, so there is neither a changed
    // configuration nor a model then.
    if (!instrument.Get()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PBR_NO_TOTAL_STATION));
        Close(EC_KEY_QUIT);
        return;
    }
    if ((instrument.GetCapabilities() & TPI::InstrumentInfoC::DC_TargetRecognition) == 0) {
        constexpr unsigned noTargetRecognition = 9001;
        GUI::Tell(noTargetRecognition, StringC(AT_AppId, M_PBR_NO_ATR), GUI::MessageDialogC::MT_Error);
        Close(EC_KEY_QUIT);
        return;
    }
    PrepareInstrument();
    auto* model = new AppModel;
    SetModel(model);
    const ConfigControllerC stored;  // never shown: only to read the settings
    model->SetConfigModel(stored.GetCfgModel());
    SetFunctionKeys();
    RunController(CID_ReferenceMenu);
    ApplicationC::OnInitApplication();
    // By now the model and the menu are there for a session that is to go on.
    SessionGuard::Instance().SetApplication(this);
}

void Application::PrepareInstrument()
{
    TPI::MeasDataC config;
    if (!config.Get()) {
        VERIFY(!"measuring configuration");
        return;
    }
    // Borrowed before Activate changes anything, so that GiveBack can bring back the state from
    // before.
    m_configBefore.Borrow();
    // Just AM_Off is replaced here and just averaging below; other modes the user has chosen stay
    // as they are.
    if (config.GetATRMode() == TPI::MeasDataC::AM_Off) {
        config.SetATRMode(TPI::MeasDataC::AM_On);
    }
    if (config.GetEDMMode() == TPI::MeasDataC::EM_Averaging) {
        config.SetEDMMode(TPI::MeasDataC::EM_Standard);
    }
    VERIFY(config.Activate());
}

void Application::SetFunctionKeys()
{
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();
}

std::unique_ptr<GUI::ControllerC> Application::CreateController(int id)
{
    std::unique_ptr<GUI::ControllerC> controller;
    if (id == CID_AppSettings) {
        controller = std::make_unique<ConfigControllerC>();
        // Replaces the model that the controller's constructor made, so the pages edit the
        // settings the application works with. GetAppModel must not be null here, which
        // OnSHF1Pressed checks beforehand.
        controller->SetModel(GetAppModel()->GetConfigModel());
        return controller;
    }
    if (id == CID_ReferenceMenu) {
        controller = std::make_unique<ReferenceMenuController>();
    } else {
        controller = std::make_unique<VerticalPlumbController>();
    }
    controller->SetModel(GetModel());
    return controller;
}

void Application::OnSHF1Pressed()
{
    if (GetAppModel() != nullptr) {
        RunController(CID_AppSettings);
    }
}

void Application::OnActiveControllerClosed(int id, int exitCode)
{
    // Quitting in any controller ends the whole application, whatever its id.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    switch (id) {
        case CID_AppSettings:
            SetFunctionKeys();
            RemoveController(CID_AppSettings);
            break;
        case CID_ReferenceMenu:
            if (exitCode == EC_KEY_CONT) {
                RunController(CID_VerticalPlumb);
            } else {
                Close(exitCode);
            }
            break;
        case CID_VerticalPlumb:
            VERIFY(exitCode == EC_KEY_ESC);
            // The measuring screen is removed on the way back, whereas the menu is not removed
            // when the measuring screen opens.
            RunController(CID_ReferenceMenu);
            RemoveController(CID_VerticalPlumb);
            break;
        default:
            break;
    }
    ApplicationC::OnActiveControllerClosed(id, exitCode);
}

void Application::OnApplicationClosed(int exitCode)
{
    m_configBefore.GiveBack();
    ApplicationC::OnApplicationClosed(exitCode);
    // The controller switched off in the middle of automatic measuring: the next start offers to go on.
    if (exitCode != EC_KEY_QUIT || SessionGuard::Instance().GetState() != 1) {
        // Reached unless both conditions hold: leaving with Esc in state 1 closes the session, and
        // so does quitting in state 0. Only quitting in state 1 keeps it.
        SessionGuard::Instance().Close();
    }
}

}  // namespace PBR
