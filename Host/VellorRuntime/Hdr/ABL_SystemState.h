#pragma once

#include "API_Export.h"
#include "OBS_Subject.h"

namespace SDI {
class PositionC;
}

namespace ABL {

/// The state of the running system. Queries run at each key and each new screen.
class VELLOR_EXPORT SystemStateC {
public:
    enum SensorKindT { SK_Gnss = 1, SK_Opt = 2 };
    enum OptionT { OP_OverviewCamera = 514, OP_TelescopeCamera = 515 };
    static constexpr unsigned short SystemChanged = 0x0101;

    /// (SystemChanged, sensor kind) after another sensor became active.
    OBS::SubjectC* GetSubject() { return &m_subject; }

    /// Exactly one sensor is active, at start the total station when it is connected.
    bool IsSensorActive(int kind) const { return GetSensorKind() == kind; }
    int GetSensorKind(bool = false) const;
    /// False, unchanged, while an application forbids it or the sensor is not connected.
    bool SetSensorKind(int kind);
    void LockSensor(bool lock) { m_iLocks += lock ? 1 : -1; }  ///< counted
    bool IsSensorPresent(int kind) const;
    /// The receiver has a solution.
    bool IsPositionAvailable() const;
    /// It has both plan coordinates.
    bool IsPositionValid(const SDI::PositionC& position) const;
    /// A camera, and only when pictures can really be taken.
    bool HasOption(int option) const;

    /// From the moment when the host program is told to end.
    bool IsInterrupted() const { return m_bInterrupted; }
    void SetInterrupted() { m_bInterrupted = true; }

    bool IsBlocking() const { return false; }
    bool IsBusy() const { return false; }
    bool IsKeyInputBlocked() const { return false; }
    bool IsPointIdLocked() const { return false; }
    int GetProductKind() const { return 1; }
    int GetPlatformKind() const { return 1; }
    int GetApplicationType() const { return 0; }

private:
    mutable int m_iSensorKind = 0;  ///< 0 until somebody asks
    int m_iLocks = 0;
    bool m_bInterrupted = false;
    OBS::SubjectC m_subject;
};

}  // namespace ABL

VELLOR_EXPORT ABL::SystemStateC* ABL_SystemState();
