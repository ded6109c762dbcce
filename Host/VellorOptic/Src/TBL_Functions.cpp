#include "ABL_CommandFactory.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DefaultExecuteTester.h"
#include "TBL_MeasurementEngine.h"
#include "TBL_TelescopeControllers.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"
#include "UTL_Command.h"

namespace TBL {
namespace {

using FunctionT = bool (*)();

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

/// Tells the measuring screen of the search's begin and end.
bool Search(int kind)
{
    constexpr int searchEvents = 3;
    static OBS::ObserverC& observer = *new OBS::ObserverC([](int order, int error) {
        if (order == TPI::SensorC::OR_Search) {
            observer.Detach();
            GetSearchSubject().Notify(error == 0   ? PrismSearchControllerC::SO_Success
                                      : error == 2 ? PrismSearchControllerC::SO_Stop
                                                   : PrismSearchControllerC::SO_Failure,
                                      searchEvents);
        }
    });
    if (!TPI::Sensor()->Search(kind)) {
        return false;
    }
    observer.Attach(TPI::Sensor()->GetResultSubject());
    GetSearchSubject().Notify(PrismSearchControllerC::SO_Start, searchEvents);
    return true;
}

bool Follow()
{
    TPI::MeasDataC config;
    return config.Get() &&
           config.SetATRMode(config.GetATRMode() == SDI::OPTMeasDataC::AM_Lock ? SDI::OPTMeasDataC::AM_On
                                                                               : SDI::OPTMeasDataC::AM_Lock) &&
           config.Activate();
}

const FunctionFactoryC aim(1, 6638, [] { return TPI::Sensor()->Search(PrismSearchC::SK_Here); });
const FunctionFactoryC guideLight(12, 6021, [] { return TPI::Sensor()->HasFeature(3); });
const FunctionFactoryC follow(23, 5184, Follow);
const FunctionFactoryC searchRight(26, 4649, [] { return Search(PrismSearchC::SK_GW360Degree); });
const FunctionFactoryC searchLeft(47, 4649, [] { return Search(PrismSearchC::SK_GW360DegreeCounterClockWise); });
const FunctionFactoryC laserPointer(31, 6021, [] {
    TPI::Sensor()->SwitchLaserPointer(!TPI::Sensor()->IsLaserPointerOn());
    return true;
});

}  // namespace
}  // namespace TBL
