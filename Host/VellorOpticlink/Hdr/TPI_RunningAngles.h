#pragma once

#include "TPI_Sensor.h"

#include <utility>

namespace TPI {

/// Keeps the sensor's angle updates running from Start to Stop, or to its own end.
class RunningAnglesC {
public:
    RunningAnglesC() = default;
    ~RunningAnglesC() { Stop(); }
    RunningAnglesC(const RunningAnglesC&) = delete;
    RunningAnglesC& operator=(const RunningAnglesC&) = delete;

    void Start() { m_bStarted = m_bStarted || Sensor()->StartRunning(); }
    void Stop()
    {
        if (std::exchange(m_bStarted, false)) {
            Sensor()->StopRunning();
        }
    }

private:
    bool m_bStarted = false;
};

}  // namespace TPI
