/*
 * Maps the progress of one step into its part of the whole and passes it on only when it grew
 * enough or time went by.
 */
#include "C3D_ProgressState.h"

#include <algorithm>

namespace C3D {

void ProgressStateC::SetRange(float start, float end)
{
    m_fStart = start;
    m_fEnd = end;
    // Negative means nothing reported yet, so the next call gets through.
    m_fReported = -1.0F;
}

void ProgressStateC::Report(float done)
{
    using namespace std::chrono_literals;
    constexpr float step = 0.01F;
    constexpr auto longestSilence = 100ms;  // the user may have pressed the cancel key

    const float fraction = m_fStart + (m_fEnd - m_fStart) * std::clamp(done, 0.0F, 1.0F);
    const auto now = std::chrono::steady_clock::now();
    if (m_fReported < 0.0F || fraction >= m_fReported + step * (m_fEnd - m_fStart) ||
        now - m_lastReport >= longestSilence) {
        // Keeps the display from running backwards.
        m_fReported = std::max(fraction, m_fReported);
        m_lastReport = now;
        Progress(m_fReported);
    }
}

}  // namespace C3D
