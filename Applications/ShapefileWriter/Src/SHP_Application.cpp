#include "SHP_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "SHP_ConfigModel.h"
#include "SHP_Controller.h"

extern "C" VELLOR_EXPORT int Start14060(int a, int b)
{
    return ABL::RunApplication(new SHP::ApplicationC, new ABL::DefaultExecuteTesterC, SHP::AT_ExportShp, a, b);
}

namespace SHP {
namespace {

ABL::ApplicationCommandFactoryC<ApplicationC, AT_ExportShp, 0, 0, 0, AT_ExportShp, ABL::DefaultExecuteTesterC> command;

}  // namespace

ApplicationC::ApplicationC() : GUI::ApplicationC(AT_ExportShp) {}

void ApplicationC::OnInitApplication()
{
    VERIFY(AddController(1, new ShpControllerC, true));
}

void ApplicationC::OnActiveControllerClosed(int, int exitCode)
{
    Close(exitCode);
}

}  // namespace SHP
