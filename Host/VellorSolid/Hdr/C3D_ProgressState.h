#pragma once

#include "API_Export.h"

#include <atomic>
#include <chrono>

namespace C3D {

/// What a long operation reports to and asks. Everywhere a null pointer will do.
class VELLOR_EXPORT ProgressStateC {
public:
    virtual ~ProgressStateC() = default;

    /// On the caller's thread, several times a second, also while nothing gets on; 0 to 1, never backwards.
    virtual void Progress(float /*fraction*/) {}
    /// The operation ends soon after the current Progress.
    void RequestInterruption() { m_bInterrupted = true; }
    bool IsInterrupted() const { return m_bInterrupted; }
    /// Part of the bar that the next operation fills.
    void SetRange(float start, float end);

    /// For the library: done within the present range.
    void Report(float done);

private:
    std::atomic<bool> m_bInterrupted = false;
    float m_fStart = 0.0F;
    float m_fEnd = 1.0F;
    float m_fReported = -1.0F;
    std::chrono::steady_clock::time_point m_lastReport;
};

}  // namespace C3D
