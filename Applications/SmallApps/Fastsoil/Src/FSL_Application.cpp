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
    AddController(CTL_Config, new ConfigControllerC(settings));
    model->SetConfigModel(settings);
    model->LoadLastState();
    SetKey(SHIFT_F1, StringC(0, HT_Settings));
    ShowController(CTL_CoordSystemSelection);
}

void FastsoilApplicationC::OnSHF1Pressed()
{
    VERIFY(SetActiveController(CTL_Config, true));
}

/// One that was left with F1 is still there, as the user left it.
void FastsoilApplicationC::ShowController(int id)
{
    auto* model = static_cast<FastsoilModelC*>(GetModel());
    if (GetController(id) == nullptr) {
        GUI::ControllerC* controller = nullptr;
        switch (id) {
            case CTL_CoordSystemSelection:
                controller = new CoordSystemSelectionControllerC(model);
                break;
            case CTL_Transformation:
                controller = new TransformationControllerC(model);
                break;
            default:
                controller = new NewCoordSystemControllerC(model);
        }
        VERIFY(AddController(id, controller));
    }
    VERIFY(SetActiveController(id, true));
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
            ShowController(id + 1);
        }
        return;
    }
    RemoveController(id);
    if (id == CTL_CoordSystemSelection) {
        Close(exitCode);
    } else {
        ShowController(id - 1);
    }
}

}  // namespace FSL
