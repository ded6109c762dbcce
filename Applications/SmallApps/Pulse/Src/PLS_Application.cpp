#include "PLS_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "PLS_Model.h"
#include "PLS_Survey.h"

extern "C" VELLOR_EXPORT int Start16023(int a, int b)
{
    return ABL::RunApplication(new PLS::PulseApplicationC, new ABL::DefaultExecuteTesterC, PLS::APP_ID, a, b);
}

namespace PLS {
namespace {

const ABL::ApplicationCommandFactoryC<PulseApplicationC, APP_ID, 2, 0, 1, APP_ID, ABL::DefaultExecuteTesterC> factory;
constexpr int SURVEY = 1;

}  // namespace

PulseApplicationC::PulseApplicationC() : ApplicationC(APP_ID)
{
    auto* model = new PulseModelC;
    VERIFY(SetModel(model));
    AddController(SURVEY, std::make_unique<SurveyControllerC>(model));
}

void PulseApplicationC::OnRunApplication()
{
    VERIFY(SetActiveController(SURVEY));
    ApplicationC::OnRunApplication();
}

void PulseApplicationC::OnActiveControllerClosed(int, int)
{
    Close(-1);
}

}  // namespace PLS
