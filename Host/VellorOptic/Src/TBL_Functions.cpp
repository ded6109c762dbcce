/*
 * Offers functions of the total station as host commands, among them prism searches, tracking and
 * the laser pointer. The static factories at the end enter themselves in the command registry. A
 * factory creates a FunctionC on request, and its Execute calls the plain function handed through.
 * Searches only start there: their result arrives later through the sensor's result subject, and
 * those round the horizon pass it on through the search subject.
 */
#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_SingleControllerApp.h"
#include "GUI_StandardDialog.h"
#include "TBL_MeasurementEngine.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "UTL_Command.h"

namespace TBL {
namespace {

// One number for the command, the application it opens and the execute tester.
constexpr int SEARCH_PARAMETERS = 225;

using FunctionT = bool (*)();

// Joins a plain function to the command interface; what the function returns is the result of
// Execute. Whether it can run is asked of the sensor each time and not remembered.
class FunctionC : public UTL::CommandI {
public:
    FunctionC(int id, FunctionT run) : m_iId(id), m_run(run) {}
    bool Execute() override { return m_run(); }
    bool CanExecute() const override { return TPI::Sensor()->Activate(); }
    UTL::ExecuteTesterI* CreateTester() const override { return new ABL::DefaultExecuteTesterC(m_iId); }

private:
    int m_iId;
    FunctionT m_run;
};

// The registry gets the address of this object, so a factory has to stay where it was built. The
// destructor withdraws it before the address becomes invalid.
class FunctionFactoryC : public ABL::CommandFactoryI {
public:
    FunctionFactoryC(int id, int titleToken, FunctionT run) : CommandFactoryI(id), m_iTitleToken(titleToken), m_run(run)
    {
        ABL::CommandRegistryC::Instance()->Register(this);
    }
    ~FunctionFactoryC() override { ABL::CommandRegistryC::Instance()->Withdraw(this); }
    bool IsAvailable() const override { return TPI::Sensor()->Activate(); }
    int GetTitleToken() const override { return m_iTitleToken; }
    UTL::CommandI* Create() const override { return new FunctionC(GetId(), m_run); }

private:
    int m_iTitleToken;
    FunctionT m_run;
};

/// Looks for a prism. The searches round the horizon also tell the measuring screen of their begin and end.
template <int KIND>
bool Search()
{
    constexpr int searchEvents = 3;
    constexpr int aborted = 2;
    // Each KIND has its own static observer, which is never destroyed. It detaches itself first
    // thing, so one search reports one result at most.
    static OBS::ObserverC& observer = *new OBS::ObserverC([](int order, int error) {
        observer.Detach();
        if (order == TPI::SensorC::OR_Search && error != 0 && error != aborted) {
            GUI::ShowInfoText(StringC(0, HT_NoPrism));
        }
        if (KIND != PrismSearchC::SK_Here) {
            // Error 0 is told as success, 2 as stop and any other number as failure. The result of
            // a different order also ends the wait as a stop, without a message.
            const bool isStopped = order != TPI::SensorC::OR_Search || error == aborted;
            GetSearchSubject().Notify(isStopped    ? PrismSearchControllerC::SO_Stop
                                      : error == 0 ? PrismSearchControllerC::SO_Success
                                                   : PrismSearchControllerC::SO_Failure,
                                      searchEvents);
        }
    });
    if (!TPI::Sensor()->Search(KIND)) {
        return false;
    }
    // Only an accepted search gets this far; a refused one attaches nothing and tells nobody of a
    // begin.
    observer.Attach(TPI::Sensor()->GetResultSubject());
    if (KIND != PrismSearchC::SK_Here) {
        GetSearchSubject().Notify(PrismSearchControllerC::SO_Start, searchEvents);
    }
    return true;
}

// Toggles tracking: from AM_Lock to AM_On, from any other mode to AM_Lock. The configuration is
// read first so that its other settings stay as they are, and a step that fails keeps the later
// ones from running.
bool Follow()
{
    TPI::MeasDataC config;
    return config.Get() &&
           config.SetATRMode(config.GetATRMode() == SDI::OPTMeasDataC::AM_Lock ? SDI::OPTMeasDataC::AM_On
                                                                               : SDI::OPTMeasDataC::AM_Lock) &&
           config.Activate();
}

/// How far from the present direction the instrument looks for a prism when it aims.
class SearchParametersControllerC : public GUI::ControllerC {
public:
    SearchParametersControllerC()
    {
        constexpr double narrowest = 0.01, widest = 1.5;
        auto* const dialog = new GUI::StandardDialogC(StringC(0, HT_PrismSearch));
        dialog->AddCtrl(new GUI::ComboLineCtrlC(LINE, StringC(0, HT_SearchRange), GUI::IC_Angle));
        AddDialog(1, dialog, true);
        GetComboLine(LINE)->GetValueInputCtrl()->SetRange(narrowest, widest);
        SetKey(F1, StringC(0, HT_Continue));
    }
    void OnControllerActivated() override
    {
        // On the way back from another screen the line keeps what was typed.
        if (!IsReturning()) {
            GetComboLine(LINE)->SetValue(TPI::Sensor()->GetSearchRange());
        }
    }
    void OnF1Pressed() override
    {
        if (GUI::CheckInputs(*GetDialog(1))) {
            TPI::Sensor()->SetSearchRange(GetComboLine(LINE)->GetValueInputCtrl()->GetValueStd());
            Close(EC_KEY_CONT);
        }
    }

private:
    static constexpr int LINE = 1;
};

bool SetSearchParameters()
{
    auto* const application = new GUI::SingleControllerAppC(SEARCH_PARAMETERS);
    application->SetController(new SearchParametersControllerC);
    return ABL::RunApplication(application, new ABL::DefaultExecuteTesterC(SEARCH_PARAMETERS), SEARCH_PARAMETERS, 0,
                               0) != 0;
}

// Constructing these objects is what registers them, so they look unreferenced but must stay. It
// happens during static initialisation, when the registry already has to work.
const FunctionFactoryC aim(1, HT_Aiming, Search<PrismSearchC::SK_Here>);
const FunctionFactoryC guideLight(12, HT_GuideLight, [] { return TPI::Sensor()->HasFeature(3); });
const FunctionFactoryC follow(23, HT_Tracking, Follow);
const FunctionFactoryC searchRight(26, HT_PrismSearch, Search<PrismSearchC::SK_GW360Degree>);
const FunctionFactoryC searchLeft(47, HT_PrismSearch, Search<PrismSearchC::SK_GW360DegreeCounterClockWise>);
const FunctionFactoryC laserPointer(31, HT_LaserPointer, [] {
    // The present state is read from the sensor and not kept here, so the toggle stays right after
    // the pointer was switched elsewhere.
    TPI::Sensor()->SwitchLaserPointer(!TPI::Sensor()->IsLaserPointerOn());
    return true;
});
const FunctionFactoryC searchParameters(SEARCH_PARAMETERS, HT_PrismSearch, SetSearchParameters);

}  // namespace
}  // namespace TBL
