/*
 * Offers sensor, position and telescope helpers to the application layer under the ids 6, 7 and 9
 * and passes their calls on to TPI::Sensor(). The factories and the configuration observer are
 * objects at namespace scope, so static initialization sets them up and nothing has to call them
 * into being. A factory hands out a helper only while the sensor can be activated; otherwise the
 * caller gets null.
 */
#include "ABL_ApplicationManager.h"
#include "ABL_BusinessFactory.h"
#include "ABL_OptPositionHelper.h"
#include "ABL_OptSensorHelper.h"
#include "ABL_PositTelescopeHelper.h"
#include "OBS_Observer.h"
#include "SDI_Position.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_RunningAngles.h"

namespace TBL {
namespace {

class SensorHelperC : public ABL::OptSensorHelperI {
public:
    bool HasFeature(int feature) override { return TPI::Sensor()->HasFeature(feature); }
    bool GetStationPosition(SDI::PositionC& position) override
    {
        TPI::InstrumentSetupC setup;
        if (!setup.Get()) {
            return false;
        }
        position = setup.GetStationPosition();
        return true;
    }
};

class PositionHelperC : public ABL::OptPositionHelperI {
public:
    void Start() override { m_angles.Start(); }
    void Stop() override { m_angles.Stop(); }
    OBS::SubjectC* GetSubject() override { return TPI::Sensor()->GetMeasSubject(1); }
    bool GetMeasurement(int a, int, SDI::OPTMeasDataC& measurement) override
    {
        return TPI::Sensor()->GetMeasurementRunning(static_cast<unsigned short>(a), measurement);
    }

private:
    TPI::RunningAnglesC m_angles;
};

class TelescopeHelperC : public ABL::PositTelescopeHelperI {
public:
    bool Position(double hz, double v, int face) override { return TPI::Sensor()->Turn(hz, v, face); }
};

/// One shared object for all who ask.
template <class T, unsigned ID>
class SharedFactoryC : public ABL::BusinessFactoryI {
public:
    SharedFactoryC() : BusinessFactoryI(ID) {}
    std::shared_ptr<ABL::BusinessI> CreateShared() override
    {
        // Made on the first call and held by a pointer that is never freed, so the helper outlives
        // static destruction. It is made even when the sensor is not available at that moment;
        // only the answer is null then.
        static const auto& shared = *new std::shared_ptr<ABL::BusinessI>(new T);
        return IsAvailable() ? shared : nullptr;
    }
    // In contrast to CreateShared(), each successful call makes a new helper, so two
    // PositionHelperC from here have separate m_angles.
    ABL::BusinessI* Create() override { return IsAvailable() ? new T : nullptr; }
    bool IsAvailable() override { return TPI::Sensor()->Activate(); }
};

SharedFactoryC<SensorHelperC, 6> sensorHelper;
SharedFactoryC<PositionHelperC, 7> positionHelper;
SharedFactoryC<TelescopeHelperC, 9> telescopeHelper;

/// Tells the applications of each new configuration, from the first on.
[[maybe_unused]] const OBS::ObserverC& configObserver = []() -> const OBS::ObserverC& {
    static auto& observer = *new OBS::ObserverC([](int, int) {
        ABL::ApplicationManagerC::Instance()->GetSubject()->Notify(ABL::ApplicationManagerC::AE_MeasConfigChanged);
    });
    observer.Attach(TPI::Sensor()->GetConfigSubject());
    return observer;
}();

}  // namespace
}  // namespace TBL
