/*
 * Converts readings of the instrument's millisecond clock to calendar time, starting from one pair
 * of readings taken together. Correct learns how far the two clocks have parted since and returns
 * a corrected reading. GetTime turns such a reading into a date.
 */
#include "FDC_TimeBase.h"

#include <cmath>
#include <cstdlib>

namespace FDC {
namespace {

constexpr double MS_PER_DAY = 86'400'000.0;
constexpr int STEP = 50;

}  // namespace

void TimeBaseC::Set(unsigned instrument, double dateTime)
{
    *this = TimeBaseC();
    m_uInstrument = instrument;
    m_dTime = dateTime;
}

void TimeBaseC::ShiftTime(int milliseconds)
{
    m_dTime += milliseconds / MS_PER_DAY;
}

unsigned TimeBaseC::Correct(unsigned instrument, double now)
{
    constexpr int enough = 10;

    // Elapsed calendar time less elapsed instrument time: 10060 ms against 10000 ms gives 60.
    // Unsigned subtraction keeps this right when the instrument's counter wraps.
    const auto passed = static_cast<unsigned>(static_cast<long long>((now - m_dTime) * MS_PER_DAY));
    const auto sample = static_cast<int>(passed - (instrument - m_uInstrument));
    const bool isSteady = std::abs(sample - m_iLastSample) <= STEP;
    m_iLastSample = sample;
    // A sample that jumps, or lies within STEP of the offset, starts the count again.
    m_iChanges = isSteady && std::abs(sample - m_iOffset) >= STEP ? m_iChanges + 1 : 0;
    if (m_iChanges == enough) {
        m_iOffset = sample;
        m_iChanges = 0;
    }
    return instrument + static_cast<unsigned>(m_iOffset);
}

double TimeBaseC::GetTime(unsigned instrument) const
{
    // A corrected time may lie a little before the start.
    constexpr unsigned longestBefore = 3'600'000;

    // 800 against a start of 1000 gives 200, so 200 ms are taken off; 1200 wraps to a huge number
    // and counts forwards.
    const unsigned before = m_uInstrument - instrument;
    const double milliseconds =
        before < longestBefore ? -static_cast<double>(before) : static_cast<double>(instrument - m_uInstrument);
    return m_dTime + milliseconds / MS_PER_DAY;
}

bool TimeBaseC::Fits(unsigned instrument, double now) const
{
    constexpr double longestWay = 5000.0;  // a restart is off by all the time that the instrument has run before
    const double time = GetTime(instrument + static_cast<unsigned>(m_iOffset));
    return instrument >= m_uInstrument && std::abs(now - time) * MS_PER_DAY < longestWay;
}

}  // namespace FDC
