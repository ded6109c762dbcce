#pragma once

#include "GUI_Timer.h"
#include "OBS_Observer.h"

#include <memory>

namespace QRT {

class DriverGpsC;
class DriverOptC;
class DriverTasC;
class QuarrantModelC;

/// Keeps up the three channels to the office program and handles what comes over them.
class CommunicatorC {
public:
    explicit CommunicatorC(QuarrantModelC& model);
    ~CommunicatorC();

    DriverOptC& GetDriverOpt() const { return *m_pDriverOpt; }
    DriverGpsC& GetDriverGps() const { return *m_pDriverGps; }
    DriverTasC& GetDriverTas() const { return *m_pDriverTas; }

    /// What the office program says from now on changes nothing any more.
    void Stop();

    /// False when the instrument does not say.
    bool SendCurrentBatteryStatus();

private:
    void Connect();
    void Poll();

    std::unique_ptr<DriverOptC> m_pDriverOpt;
    std::unique_ptr<DriverGpsC> m_pDriverGps;
    std::unique_ptr<DriverTasC> m_pDriverTas;
    OBS::ObserverC m_connectObserver{[this](int, int) { Connect(); }};
    OBS::ObserverC m_pollObserver{[this](int, int) { Poll(); }};
    GUI::TimerC m_connectTimer;
    GUI::TimerC m_pollTimer;
};

}  // namespace QRT
