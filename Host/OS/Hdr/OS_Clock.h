#pragma once

#include "API_Export.h"

#include <mutex>

namespace OS {

/// The program's clock. Tests set it, and timers follow.
class VELLOR_EXPORT ClockC {
public:
    static ClockC& Get();

    long long GetUtc() const;       ///< microseconds since 1970
    int GetLocalOffset() const;     ///< seconds east of UTC, taken once at start, so that summer time moves no wake-up
    unsigned GetTickCount() const;  ///< milliseconds, wraps, never jumps when the clock is set

    void SetManual(long long utc);   ///< the clock stands until Advance
    void Advance(int milliseconds);  ///< timers that fall due run when the event loop does
    void SetAutomatic();
    bool IsManual() const;

private:
    friend class EventLoopC;
    ClockC() = default;
    long long GetSteady() const;  ///< microseconds; goes on from where it was when the mode changes

    mutable std::mutex m_mutex;
    bool m_bManual = false;
    long long m_iManualUtc = 0;
    long long m_iManualSteady = 0;
    long long m_iSteadyOffset = 0;
};

}  // namespace OS
