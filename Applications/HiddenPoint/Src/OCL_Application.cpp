/*
 * Runs the application and decides which screen follows which. OnInitApplication sets up the model
 * and the settings, then starts either with the settings, if the rod lengths are faulty, or with
 * Begin. From there OnActiveControllerClosed moves between menu, survey and result by the exit
 * code of the screen that closed. CreateController builds those screens on demand around the one
 * shared model.
 */
#include "OCL_Application.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_LockActiveMeasSys.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "OCL_Config.h"
#include "OCL_Menus.h"
#include "OCL_Model.h"
#include "OCL_Result.h"
#include "OCL_Survey.h"
#include "OS_EventLoop.h"

// C linkage keeps the exported name free of C++ name mangling, so that it can be looked up as it
// is written here.
extern "C" VELLOR_EXPORT int Start15042(int a, int b)
{
    return ABL::RunApplication(new OCL::OclApplicationC, new ABL::DefaultExecuteTesterC, OCL::APP_ID, a, b);
}

namespace OCL {
namespace {

const ABL::ApplicationCommandFactoryC<OclApplicationC, APP_ID, 2, 0, 1, APP_ID, ABL::DefaultExecuteTesterC> g_factory;

}  // namespace

OclApplicationC::OclApplicationC() : ApplicationC(APP_ID)
{
    SetActivateListener(new ABL::LockActiveMeasSysC);
}

OCLModelC& OclApplicationC::GetOclModel() const
{
    // The cast is unchecked and holds once OnInitApplication has set the model.
    return static_cast<OCLModelC&>(*GetModel());
}

void OclApplicationC::OnInitApplication()
{
    auto* config = new ConfigModelC;
    auto* model = new OCLModelC(config);
    SetModel(model);
    // This looks at the newest record of the job, so it has to run before the survey creates a
    // record of its own.
    DeleteInterruptedRod(ABL::GetMeasurementJob());
    // The constructor of the controller loads the stored settings into config, which is why the
    // rod can be checked further down. Since the controller is added ready made, CreateController
    // has no case for it.
    VERIFY(AddController(CTL_Config, std::make_unique<ConfigControllerC>(this, config)));
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RefreshKeys();

    if (const auto fault = FindRodFault(config->m_settings.m_rod, config->m_settings.m_uReflectors)) {
        RunController(CTL_Config);
        // Posted rather than shown at once, so that the message comes up after the start has
        // finished and the settings screen is there. The fault is captured by value because the
        // lambda outlives this block.
        OS::EventLoopC::Get().Post([fault] { ShowRodFault(*fault); });
    } else {
        Begin();
    }
    ApplicationC::OnInitApplication();
}

void OclApplicationC::Begin()
{
    if (!GetOclModel().GetSettings().m_bAuxiliaryRod) {
        GetOclModel().SetMode(OCLModelC::MD_HiddenPoint);
        RunController(CTL_SurveyPoint);
    } else {
        RunController(CTL_SelectionMenu);
    }
}

std::unique_ptr<GUI::ControllerC> OclApplicationC::CreateController(int id)
{
    switch (id) {
        case CTL_SelectionMenu: {
            auto menu = std::make_unique<SelectionMenuControllerC>();
            menu->SetModel(GetModel());
            return menu;
        }
        case CTL_SurveyPoint:
            // A new survey screen starts with empty rods, whatever an earlier one left in the
            // model.
            GetOclModel().ResetRods();
            return std::make_unique<SurveyControllerC>(&GetOclModel());
        default:
            return std::make_unique<ResultControllerC>(&GetOclModel());
    }
}

void OclApplicationC::OnSHF1Pressed()
{
    RunController(CTL_Config);
}

void OclApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    ApplicationC::OnActiveControllerClosed(id, exitCode);
    // Quitting ends the application from whichever screen it comes, so it is handled before the
    // cases.
    if (exitCode == EC_KEY_QUIT) {
        Close(EC_KEY_QUIT);
        return;
    }
    const bool goesOn = exitCode == EC_KEY_CONT;
    switch (id) {
        case CTL_Config:
            if (GetActiveControllerID() != CTL_Config) {
                break;  // the screen that it covered comes up again
            }
            // The settings were the first screen, opened because of a rod fault; now that they are
            // accepted, the normal start is made up for.
            if (goesOn) {
                Begin();
            } else {
                Close(exitCode);
            }
            break;
        case CTL_SelectionMenu:
            if (goesOn) {
                RunController(CTL_SurveyPoint);
            } else {
                Close(exitCode);
            }
            break;
        case CTL_SurveyPoint:
            if (goesOn) {
                RunController(CTL_ResultPanel);
            } else if (GetOclModel().GetSettings().m_bAuxiliaryRod) {
                // Removed so that the next choice in the menu gets a new survey screen, and with
                // it empty rods.
                RemoveController(CTL_SurveyPoint);
                RunController(CTL_SelectionMenu);
            } else {
                Close(exitCode);
            }
            break;
        case CTL_ResultPanel:
            RemoveController(CTL_ResultPanel);
            RunController(CTL_SurveyPoint);
            break;
        default:
            break;
    }
}

}  // namespace OCL
