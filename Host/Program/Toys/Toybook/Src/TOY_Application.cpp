/*
 * Runs an application whose one screen lists the sensors registered in the stock. Start16990 hands
 * it to RunApplication; when the active controller closes, its exit code closes the application as
 * well.
 */
#include "ABL_RunApplication.h"
#include "GUI_Application.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "TOY_Stock.h"

namespace {

class ApplicationC : public GUI::ApplicationC {
public:
    void OnInitApplication() override
    {
        auto* screen = new GUI::ControllerC;
        screen->AddDialog(1, new GUI::StandardDialogC(StringC("Sensors:" + TOY::StockC::Get().GetSensors())), true);
        AddController(1, screen, true);
    }
    void OnActiveControllerClosed(int, int exitCode) override { Close(exitCode); }
};

}  // namespace

extern "C" VELLOR_EXPORT int Start16990(int a, int b)
{
    return ABL::RunApplication(new ApplicationC, nullptr, 16990, a, b);
}
