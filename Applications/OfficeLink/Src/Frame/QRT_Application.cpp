/*
 * Leads the application from its begin panel to a survey screen and back. OnInitApplication
 * creates the model before the first controller, because CreateController hands it to each one.
 * From then on OnActiveControllerClosed decides by controller and exit code what comes next, and
 * RunSurvey chooses the screen by the active sensor. Configuration and station found at the start
 * are borrowed before they are changed and given back on the way out.
 */
#include "QRT_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "GBL_SurveyModel.h"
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
#include "TBL_StationSetup.h"
#include "TBL_SurveyModel.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

// C linkage keeps the exported name plain, so that it can be found by exactly this name.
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

// Usable only after OnInitApplication has set the model, as the pointer is followed without a
// test.
QuarrantModelC& QuarrantApplicationC::GetQuarrModel() const
{
    return static_cast<QuarrantModelC&>(*GetModel());
}

void QuarrantApplicationC::OnInitApplication()
{
    // Has to come before the change below, since this is what is given back at the end.
    m_configBefore.Borrow();
    TPI::MeasDataC config = TPI::Sensor()->GetConfig();
    config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);  // until the office program wants to measure without a prism
    config.PutInForce();
    auto* const model = new QuarrantModelC;
    VERIFY(SetModel(model));
    // Lets the model ask for a survey screen without knowing the application.
    model->m_isSurveying = [this] {
        return GetActiveControllerID() == CTL_SurveyOpt || GetActiveControllerID() == CTL_SurveyGps;
    };
    RunController(CTL_BeginPanel);
    ApplicationC::OnInitApplication();
}

// Any number other than the first two gives the receiver's screen.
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

/// The station of another job that the surveyor doesn't want here makes room for that of the office program, which has
/// to measure first.
void QuarrantApplicationC::PutStationAside()
{
    // The user is asked only when there is a station at all. If he turns it down it is borrowed
    // first, and then an empty set-up takes its place.
    if (TPI::Sensor()->GetSetup().GetSetupStatus() != SDI::OPTSetupDataC::ISS_NullState && !TBL::ConfirmStation()) {
        m_stationBefore.Borrow();
        TPI::InstrumentSetupC().PutInForce();
    }
}

// Only the total station needs a station. A pending set-up of the office program is tried first;
// if there is none, or it cannot be computed, the station in use is put to the user. With the
// receiver active neither happens, and the set-up stays pending for a later call.
void QuarrantApplicationC::RunSurvey()
{
    const auto isGnss = [] { return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss); };
    SetupInfoC& setup = GetQuarrModel().m_setup;
    const bool isNew = !isGnss() && setup.IsPending();
    const bool isRefused = isNew && !DbHelperC(GetQuarrModel()).SetInstrumentSetup();
    setup.m_bRefused = isRefused;
    if (isNew && !isRefused) {
        m_stationBefore.Keep();
    } else if (!isGnss()) {
        PutStationAside();
    }
    // Proposed before the other instrument measured, they may be taken.
    GetQuarrModel().GetOptSurveyModel()->RenewProposedId();
    GetQuarrModel().GetGnssSurveyModel()->RenewProposedId();
    RunController(isGnss() ? CTL_SurveyGps : CTL_SurveyOpt);  // the office may have changed it while the user was asked
    if (isRefused) {
        GUI::ShowInfoText(StringC(0, HT_NoStationComputed));
    }
}

// The order of the tests counts: quitting ends the application from any screen, and a new set-up
// goes before a switch of the sensor. A survey screen left in any other way leads back to the
// begin panel.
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
        // Set before RunSurvey, which takes a pending set-up only while the receiver is not the
        // active sensor.
        ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt);
        UtilsC::ShowFieldApplication(GetQuarrModel());
        RunSurvey();
    } else if (isSwitched) {
        RunSurvey();
    } else {
        // The borrowed station is back before the user can start another survey from the panel.
        m_stationBefore.GiveBack();
        RunController(CTL_BeginPanel);
        RemoveController(CTL_SurveyOpt);
        RemoveController(CTL_SurveyGps);
    }
}

bool QuarrantApplicationC::Close(int exitCode, bool ask)
{
    DriverTasC& office = GetQuarrModel().GetCommunicator().GetDriverTas();
    // The exchange comes after the test of the connection, so the question counts as asked only if
    // there was a program to quit. Later calls find the flag set and close without asking.
    if (office.IsConnected() && !std::exchange(m_bQuitAsked, true) &&
        GUI::Ask(M_QRT_CLOSE_QUARRANT_CONFIRMATION, StringC(APP_ID, M_QRT_CLOSE_QUARRANT_CONFIRMATION))) {
        office.QuitQuarrant();
    }
    return ApplicationC::Close(exitCode, ask);
}

void QuarrantApplicationC::OnApplicationClosed(int exitCode)
{
    // Asked before Stop, because an open project belongs to the connection.
    if (GetQuarrModel().GetCommunicator().GetDriverTas().HasProject()) {
        DbHelperC(GetQuarrModel()).StoreJobUpdateTime();
    }
    // The office program's reflector and its height would make the next application's points wrong.
    GetQuarrModel().GetCommunicator().Stop();
    m_configBefore.GiveBack();
    m_stationBefore.GiveBack();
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
