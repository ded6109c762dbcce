#pragma once

#include "API_Export.h"

#include <filesystem>
#include <mutex>

namespace OS {

/// The program's clock. Tests set it, and timers follow. PassTime leaves it ahead of the computer's.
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

    /// Goes on as far ahead as this file says, and keeps that there from now on: without it, what was stored in time
    /// let pass would lie in the future after a restart.
    void KeepLeadIn(const std::filesystem::path& file);
    /// A run of measurements has begun or ended. Until its end the local offset stays over restarts, too, so that its
    /// times never jump back.
    void HoldLocalOffset(bool hold);

private:
    friend class EventLoopC;
    friend class TimePassesC;
    ClockC();
    void StartPassing(long long microseconds);
    void EndPassing();
    long long InterruptPassing();
    void StoreLead(long long lead);
    void Store() const;
    long long GetSteady() const;  ///< microseconds; goes on from where it was when the mode changes

    mutable std::mutex m_mutex;
    bool m_bManual = false;
    long long m_iLead = 0;  ///< microseconds ahead of the computer's clock
    int m_iLocalOffset;
    long long m_iManualUtc = 0;
    long long m_iManualSteady = 0;
    long long m_iSteadyOffset = 0;

    // Of the GUI thread alone.
    bool m_bPassing = false;
    bool m_bOfTest = false;    ///< was manual before time was let pass
    long long m_iPassEnd = 0;  ///< in the program's time
    std::filesystem::path m_leadFile;
    long long m_iStoredLead = 0;
    bool m_bHoldsOffset = false;
};

}  // namespace OS
