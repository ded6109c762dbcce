#include "C3D_ProgressState.h"

#include <algorithm>

namespace C3D {

void ProgressStateC::SetRange(float start, float end)
{
    m_fStart = start;
    m_fEnd = end;
    m_fReported = -1.0F;
}

void ProgressStateC::Report(float done)
{
    constexpr float step = 0.01F;
    const float fraction = m_fStart + (m_fEnd - m_fStart) * std::clamp(done, 0.0F, 1.0F);
    if (fraction >= m_fReported + step * (m_fEnd - m_fStart) || m_fReported < 0.0F) {
        m_fReported = fraction;
        Progress(fraction);
    }
}

}  // namespace C3D
