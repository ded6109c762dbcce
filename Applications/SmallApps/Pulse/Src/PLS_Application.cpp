/*
 * Starts the application through an exported entry point and opens the survey as its single
 * controller. When that controller closes, the application closes too and passes on the same exit
 * code.
 */
#include "PLS_Application.h"

#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_Export.h"
#include "PLS_Model.h"
#include "PLS_Survey.h"

extern "C" VELLOR_EXPORT int Start16023(int a, int b)
{
    return ABL::RunApplication(new PLS::PulseApplicationC, new ABL::DefaultExecuteTesterC, PLS::APP_ID, a, b);
}

namespace PLS {

PulseApplicationC::PulseApplicationC() : ApplicationC(APP_ID) {}

void PulseApplicationC::OnRunApplication()
{
    constexpr int survey = 1;
    Open(survey, std::make_unique<SurveyControllerC>(new PulseModelC));
}

void PulseApplicationC::OnActiveControllerClosed(int, int exitCode)
{
    Close(exitCode);
}

}  // namespace PLS
