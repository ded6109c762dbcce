/*
 * Starts the application through an exported entry and gives it two controllers, the configuration
 * and the main menu. Initialisation links the settings model to the configuration controller and
 * closing unlinks them; in between, the exit code of a closed controller decides whether the
 * application ends.
 */
#include "ATH_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "ATH_Config.h"
#include "ATH_MainMenu.h"
#include "GUI_ExitCode.h"

extern "C" VELLOR_EXPORT int Start15008(int a, int b)
{
    return ABL::RunApplication(new ATH::ApplicationC, new ABL::DefaultExecuteTesterC, ATH::APP_ID, a, b);
}

namespace ATH {
namespace {

const ABL::ApplicationCommandFactoryC<ApplicationC, APP_ID, 2, 0, 0, APP_ID, ABL::DefaultExecuteTesterC> g_factory;

}  // namespace

ApplicationC::ApplicationC() : GUI::ApplicationC(APP_ID)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

void ApplicationC::OnInitApplication()
{
    AppConfigModelC* const settings = AppConfigModelC::Instance();
    auto config = std::make_unique<ConfigControllerC>(this, settings);
    // Taken before the move below, which leaves config empty.
    settings->SetConfigController(config.get());
    AddController(CID_ConfigCtrl, std::move(config));
    AddController(CID_MainMenuCtrl, std::make_unique<MainMenuControllerC>(), true);

    GUI::ApplicationC::OnInitApplication();
}

void ApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    // Quit ends the application from any controller, ESC from the main menu alone.
    if (exitCode == EC_KEY_QUIT || (id == CID_MainMenuCtrl && exitCode == EC_KEY_ESC)) {
        Close(exitCode);
    }
}

void ApplicationC::OnApplicationClosed(int exitCode)
{
    // From here AppConfigModelC::Save does nothing, instead of calling a controller that may be
    // gone.
    AppConfigModelC::Instance()->SetConfigController(nullptr);
    GUI::ApplicationC::OnApplicationClosed(exitCode);
}

}  // namespace ATH
