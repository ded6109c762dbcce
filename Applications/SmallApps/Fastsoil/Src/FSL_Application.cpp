/*
 * Starts the application and leads the user through three screens that share one model. Closing a
 * screen with the continue code saves the state and opens the next; another code removes the
 * screen and goes back one, or ends the application from the first. The settings screen stands
 * apart and moves nothing when it closes.
 */
#include "FSL_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "FSL_Config.h"
#include "FSL_CoordSystemSelection.h"
#include "FSL_Model.h"
#include "FSL_NewCoordSystem.h"
#include "FSL_Transformation.h"
#include "GUI_ExitCode.h"

extern "C" VELLOR_EXPORT int Start16022(int a, int b)
{
    return ABL::RunApplication(new FSL::FastsoilApplicationC, new ABL::DefaultExecuteTesterC, FSL::APP_ID, a, b);
}

namespace FSL {
namespace {

const ABL::ApplicationCommandFactoryC<FastsoilApplicationC, APP_ID, 2, 0, 1, APP_ID, ABL::DefaultExecuteTesterC>
    factory;

}  // namespace

FastsoilApplicationC::FastsoilApplicationC() : ApplicationC(APP_ID) {}

void FastsoilApplicationC::OnInitApplication()
{
    auto* model = new FastsoilModelC;
    VERIFY(SetModel(model));
    auto* settings = new ConfigModelC;
    AddController(CTL_Config, std::make_unique<ConfigControllerC>(settings));
    model->SetConfigModel(settings);
    model->LoadLastState();
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    RunController(CTL_CoordSystemSelection);
}

void FastsoilApplicationC::OnSHF1Pressed()
{
    VERIFY(SetActiveController(CTL_Config, true));
}

/// One that was left with F1 is still there, as the user left it.
std::unique_ptr<GUI::ControllerC> FastsoilApplicationC::CreateController(int id)
{
    auto* const model = static_cast<FastsoilModelC*>(GetModel());
    if (id == CTL_CoordSystemSelection) {
        return std::make_unique<CoordSystemSelectionControllerC>(model);
    }
    if (id == CTL_Transformation) {
        return std::make_unique<TransformationControllerC>(model);
    }
    return std::make_unique<NewCoordSystemControllerC>(model);
}

void FastsoilApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_Config) {
        return;
    }
    if (exitCode == EC_KEY_CONT) {
        VERIFY(static_cast<FastsoilModelC*>(GetModel())->SaveLastState());
        if (id == CTL_NewCoordSystem) {
            Close(EC_KEY_CONT);
        } else {
            // The ids follow the order of the screens: 1 leads to 2 and 2 to 3, and going back
            // from 3 gives 2.
            RunController(id + 1);
        }
        return;
    }
    // Going back discards the screen, so a later visit builds a new one; the transformation screen
    // needs this because its calculation takes the base system when constructed.
    RemoveController(id);
    if (id == CTL_CoordSystemSelection) {
        Close(exitCode);
    } else {
        RunController(id - 1);
    }
}

}  // namespace FSL
