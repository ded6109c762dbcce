#pragma once

#include "API_Export.h"

#include <filesystem>
#include <mutex>
#include <optional>

namespace OS {

/// The program's clock. Tests set it, and timers follow. PassTime leaves it ahead of the computer's.
class VELLOR_EXPORT ClockC {
public:
    static ClockC& Get();

    long long GetUtc() const;  ///< microseconds since 1970
    int GetLocalOffset(
        long long utc) const;       ///< seconds east of UTC at that time; while a run holds it, that of the run
    unsigned GetTickCount() const;  ///< milliseconds, wraps, never jumps when the clock is set

    void SetManual(long long utc);   ///< the clock stands until Advance
    void Advance(int milliseconds);  ///< timers that fall due run when the event loop does
    void SetAutomatic();
    bool IsManual() const;

    /// Goes on as far ahead as this file says, and keeps that there from now on: without it, what was stored in time
    /// let pass would lie in the future after a restart.
    void KeepLeadIn(const std::filesystem::path& file);
    /// Says whether a run of measurements is going on: until its end summer time moves neither its times nor its
    /// wake-ups. After a restart the run has to say so again, and then has the offset with which it began; before, and
    /// when it says that it is over, the clock has that of the day.
    void HoldLocalOffset(bool hold);

private:
    friend class EventLoopC;
    friend class TimePassesC;
    ClockC() = default;
    void StartPassing(long long microseconds);
    void EndPassing();
    long long InterruptPassing();
    void StoreLead(long long lead);
    void Store() const;
    long long GetSteady() const;  ///< microseconds; goes on from where it was when the mode changes

    mutable std::mutex m_mutex;
    bool m_bManual = false;
    long long m_iLead = 0;  ///< microseconds ahead of the computer's clock
    long long m_iManualUtc = 0;
    long long m_iManualSteady = 0;
    long long m_iSteadyOffset = 0;
    std::optional<int> m_offsetOfRun;  ///< stays in the file over restarts
    bool m_bHoldsOffset = false;

    // Of the GUI thread alone.
    bool m_bPassing = false;
    bool m_bOfTest = false;    ///< was manual before time was let pass
    long long m_iPassEnd = 0;  ///< in the program's time
    std::filesystem::path m_leadFile;
    long long m_iStoredLead = 0;
};

}  // namespace OS
