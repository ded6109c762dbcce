#include "PCC_ProgressCounter.h"

#include "PCC_Progress.h"

#include <bit>

namespace PCC {

void ProgressCounter::Init(CountT total)
{
    m_uTotal = total;
    // A power of two, so that a hundred to two hundred reports are made whatever the total.
    m_uStep = total < 100 ? 1 : std::bit_floor(total / 100);
}

void ProgressCounter::Report() const
{
    const double percentage =
        m_uTotal == 0 ? 0.0 : static_cast<double>(m_uCurrent) * 100.0 / static_cast<double>(m_uTotal);
    m_pSink->SetProgress(static_cast<float>(percentage));
}

bool ProgressCounter::Step()
{
    ++m_uCurrent;
    return m_uCurrent % m_uStep != 0 || ReportAndAsk();
}

bool ProgressCounter::Advance(CountT count)
{
    m_uCurrent += count;
    return ReportAndAsk();
}

bool ProgressCounter::SetPosition(CountT position)
{
    m_uCurrent = position;
    return ReportAndAsk();
}

bool ProgressCounter::ReportAndAsk() const
{
    Report();
    return !m_pSink->IsCancelled();
}

}  // namespace PCC
