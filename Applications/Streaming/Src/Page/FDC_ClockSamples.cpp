/*
 * Turns pairs of clock readings, one from the instrument and one from the controller, into a mean
 * difference and a transit delay. StampSamplesC sums how far the two clocks move apart from one
 * measurement to the next. DelaySamplesC goes through phases in its Add: first the measuring
 * interval, then a reference, then the height jumps, whose arrival Judge accepts or rejects.
 */
#include "FDC_ClockSamples.h"

#include <cmath>

namespace FDC {

void StampSamplesC::Add(unsigned instrument, unsigned controller)
{
    if (m_uCount != 0) {
        // Unsigned subtraction stays right when a counter wraps past zero; steps of 97 and 100 add
        // -3.
        m_iSum += static_cast<int>((instrument - m_uInstrument) - (controller - m_uController));
    }
    m_uInstrument = instrument;
    m_uController = controller;
    ++m_uCount;
}

SyncResultT StampSamplesC::GetResult() const
{
    return {m_uCount, m_uCount == 0 ? 0 : m_iSum / static_cast<int>(m_uCount)};
}

void DelaySamplesC::MeasureInterval(unsigned controller)
{
    constexpr int enough = 11;
    constexpr int slow = 150;

    if (m_iEvents == 0) {
        m_uFirst = controller;
    }
    if (++m_iEvents == enough) {
        // Eleven events enclose ten gaps: 2000 ms from first to last gives 200, which is slow, so
        // the period stays 100.
        m_iMeanInterval = static_cast<int>(controller - m_uFirst) / (enough - 1);
        m_iPeriod = m_iMeanInterval > slow ? 100 : 1;
    }
}

bool DelaySamplesC::Add(unsigned instrument, unsigned controller, const SDI::PositionC& position)
{
    constexpr double shown = JUMP / 2;

    if (m_iMeanInterval == 0) {
        MeasureInterval(controller);
        return false;
    }
    if (!m_bReference) {
        m_bReference = true;
        m_uInstrument = instrument;
        m_uController = controller;
        m_position = position;
        return false;
    }
    m_iInterval = static_cast<int>(controller - m_uController);
    // Controller minus instrument, the opposite sign to StampSamplesC.
    m_iSum += m_iInterval - static_cast<int>(instrument - m_uInstrument);
    m_uInstrument = instrument;
    m_uController = controller;
    if (++m_uStamps == 1) {
        return true;
    }
    const double moved =
        std::hypot(GetPlanDistance(m_position, position), position.GetHeight() - m_position.GetHeight());
    // Negated so that a NaN distance counts as not moved.
    if (!(moved >= shown)) {
        return false;
    }
    m_position = position;
    Judge(static_cast<int>(controller - m_uJumped));
    return true;
}

void DelaySamplesC::Judge(int delay)
{
    constexpr int mostRejected = 5;
    constexpr int shortest = 50;
    constexpr int step = 10;

    // Only measurements that come regularly tell anything; instruments above ten a second have a window of their own.
    const int window = m_iPeriod > step ? 150 : std::min(75, m_iMeanInterval * 3 / 4);
    // A mean of 200 gives a window of 150, so intervals of 151 to 299 count; a mean of 100 gives
    // 75, so 76 to 149.
    if (delay < m_iInterval && window < m_iInterval && m_iInterval < 2 * window) {
        m_delays.push_back(delay / 2);
        m_iRejected = 0;
    } else if (++m_iRejected >= mostRejected && m_iPeriod >= shortest) {
        // Five rejections in a row take 10 off a period of 100, down to 40; a period of 1 stays.
        m_iPeriod -= step;
        m_iRejected = 0;
    }
}

SyncResultT DelaySamplesC::GetResult() const
{
    SyncResultT result{m_uStamps, m_uStamps == 0 ? 0 : m_iSum / static_cast<int>(m_uStamps), GetCount()};
    if (m_delays.empty()) {
        return result;
    }
    const int count = static_cast<int>(m_delays.size());
    int sum = 0;
    for (const int delay : m_delays) {
        sum += delay;
    }
    result.m_iDelay = sum / count;
    double squares = 0.0;
    for (const int delay : m_delays) {
        squares += std::pow(delay - result.m_iDelay, 2);
    }
    result.m_iScatter = static_cast<int>(std::sqrt(squares / count));
    return result;
}

}  // namespace FDC
