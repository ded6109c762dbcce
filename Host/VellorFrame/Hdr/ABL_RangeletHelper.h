#pragma once

#include "API_Export.h"
#include "OBS_Subject.h"

namespace ABL {

/// The handheld distance meter.
class VELLOR_EXPORT RangeletHelperC {
public:
    RangeletHelperC() = default;
    ~RangeletHelperC();

    RangeletHelperC(const RangeletHelperC&) = delete;
    RangeletHelperC& operator=(const RangeletHelperC&) = delete;

    void Prepare();
    bool SwitchMeasuring(bool on);
    bool IsAvailable() const { return true; }

    /// False when it cannot start.
    bool Trigger();
    /// (0, 0) measured, else (error, 0).
    OBS::SubjectC* GetSubject() { return &m_subject; }

    bool IsValid() const { return m_bValid; }
    /// Metres.
    double GetDistance() const { return m_dDistance; }
    /// Distance, the device's offset or 0 when it does not know it, and two values that are 0.
    bool ReadLast(double values[4]) const;
    /// What the meter measured last, whoever asked for it; undefined at first.
    static double GetLastDistance();

private:
    void Finish();

    bool m_bOn = false;
    int m_iTimer = -1;  ///< while a measurement runs
    bool m_bValid = false;
    double m_dDistance = 0;
    double m_dOffset = 0;
    OBS::SubjectC m_subject;
};

}  // namespace ABL
