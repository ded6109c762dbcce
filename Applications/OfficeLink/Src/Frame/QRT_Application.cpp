#include "QRT_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "QRT_BeginPanel.h"
#include "QRT_Communicator.h"
#include "QRT_DbHelper.h"
#include "QRT_DriverOpt.h"
#include "QRT_DriverTas.h"
#include "QRT_GpsSurveyCtrl.h"
#include "QRT_Model.h"
#include "QRT_OptSurveyCtrl.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"
#include "TPI_Sensor.h"

extern "C" VELLOR_EXPORT int Start15036(int a, int b)
{
    return ABL::RunApplication(new QRT::QuarrantApplicationC, new ABL::DefaultExecuteTesterC, QRT::APP_ID, a, b);
}

namespace QRT {
namespace {

const ABL::ApplicationCommandFactoryC<QuarrantApplicationC, APP_ID, 1, 1, 3, APP_ID, ABL::DefaultExecuteTesterC>
    g_factory;

}  // namespace

QuarrantApplicationC::QuarrantApplicationC() : ApplicationC(APP_ID)
{
    m_oCtrlSelector.SetIds(CTL_SurveyGps, CTL_SurveyOpt);
}

QuarrantModelC& QuarrantApplicationC::GetQuarrModel() const
{
    return static_cast<QuarrantModelC&>(*GetModel());
}

void QuarrantApplicationC::OnInitApplication()
{
    m_configBefore.Borrow();
    TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);  // until the office program wants to measure without a prism
    config.GiveBack();
    auto* const model = new QuarrantModelC;
    VERIFY(SetModel(model));
    model->m_isSurveying = [this] {
        return GetActiveControllerID() == CTL_SurveyOpt || GetActiveControllerID() == CTL_SurveyGps;
    };
    RunController(CTL_BeginPanel);
    ApplicationC::OnInitApplication();
}

std::unique_ptr<GUI::ControllerC> QuarrantApplicationC::CreateController(int id)
{
    QuarrantModelC* const model = &GetQuarrModel();
    if (id == CTL_BeginPanel) {
        return std::make_unique<BeginPanelControllerC>(*model);
    }
    if (id == CTL_SurveyOpt) {
        return std::make_unique<OptSurveyCtrlC>(model);
    }
    return std::make_unique<GpsSurveyControllerC>(model);
}

void QuarrantApplicationC::RunSurvey()
{
    const bool isGnss = ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss);
    SetupInfoC& setup = GetQuarrModel().m_setup;
    setup.m_bRefused = !isGnss && setup.IsPending() && !DbHelperC(GetQuarrModel()).SetInstrumentSetup();
    const bool isRefused = setup.m_bRefused;
    RunController(isGnss ? CTL_SurveyGps : CTL_SurveyOpt);
    if (isRefused) {
        GUI::ShowInfoText(StringC(0, HT_NoStationComputed));
    }
}

void QuarrantApplicationC::OnActiveControllerClosed(int id, int exitCode)
{
    ApplicationC::OnActiveControllerClosed(id, exitCode);
    const bool isSwitched = m_oCtrlSelector.IsMeasSysSwitched();
    if (exitCode == EC_KEY_QUIT) {
        Close(exitCode);
    } else if (id == CTL_BeginPanel) {
        exitCode == EC_KEY_CONT ? RunSurvey() : static_cast<void>(Close(exitCode));
    } else if (exitCode == EC_NEW_SETUP) {
        RemoveController(id);
        ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
        UtilsC::ShowFieldApplication(GetQuarrModel());
        RunSurvey();
    } else if (isSwitched) {
        RunSurvey();
    } else {
        RunController(CTL_BeginPanel);
        RemoveController(CTL_SurveyOpt);
        RemoveController(CTL_SurveyGps);
    }
}

bool QuarrantApplicationC::Close(int exitCode, bool ask)
{
    DriverTasC& office = GetQuarrModel().GetCommunicator().GetDriverTas();
    if (office.IsConnected() && !std::exchange(m_bQuitAsked, true) &&
        GUI::Ask(M_QRT_CLOSE_QUARRANT_CONFIRMATION, StringC(APP_ID, M_QRT_CLOSE_QUARRANT_CONFIRMATION))) {
        office.QuitQuarrant();
    }
    return ApplicationC::Close(exitCode, ask);
}

void QuarrantApplicationC::OnApplicationClosed(int exitCode)
{
    if (GetQuarrModel().GetCommunicator().GetDriverTas().HasProject()) {
        DbHelperC(GetQuarrModel()).StoreJobUpdateTime();
    }
    // The office program's reflector and its height would make the next application's points wrong.
    GetQuarrModel().GetCommunicator().Stop();
    m_configBefore.GiveBack();
    ApplicationC::OnApplicationClosed(exitCode);
}

void QuarrantApplicationC::OnSHF3Pressed()
{
    GetQuarrModel().GetCommunicator().GetDriverOpt().SetTracking(true);
}

void QuarrantApplicationC::OnSHF4Pressed()
{
    GetQuarrModel().GetCommunicator().GetDriverOpt().SetTracking(false);
}

}  // namespace QRT
