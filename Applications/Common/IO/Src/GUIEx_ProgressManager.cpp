/*
 * Counts steps and passes the percentage on to an optional sink; a counting call that reports also
 * asks the sink whether to go on.
 */
#include "GUIEx_ProgressManager.h"

#include "GUIEx_Progress.h"

#include <bit>

namespace GUIEx {

// With 1000 the interval is 8, the largest power of two up to 10, so Step reports 125 times.
void ProgressManager::SetMaximum(CountT maximum)
{
    m_uMaximum = maximum;
    // A power of two, so that a hundred to two hundred reports are made whatever the maximum.
    m_uInterval = maximum < 100 ? 1 : std::bit_floor(maximum / 100);
}

void ProgressManager::Refresh() const
{
    if (m_pSink == nullptr) {
        return;
    }
    // Without a maximum the division would be by zero.
    const double percentage =
        m_uMaximum == 0 ? 0.0 : static_cast<double>(m_uCurrent) * 100.0 / static_cast<double>(m_uMaximum);
    m_pSink->SetProgress(static_cast<float>(percentage));
}

bool ProgressManager::Step()
{
    ++m_uCurrent;
    return m_uCurrent % m_uInterval != 0 || ReportAndAsk();
}

bool ProgressManager::Update(CountT steps)
{
    m_uCurrent += steps;
    return ReportAndAsk();
}

bool ProgressManager::SetPosition(CountT position)
{
    m_uCurrent = position;
    return ReportAndAsk();
}

bool ProgressManager::ReportAndAsk() const
{
    Refresh();
    return m_pSink == nullptr || !m_pSink->IsCanceled();
}

}  // namespace GUIEx
