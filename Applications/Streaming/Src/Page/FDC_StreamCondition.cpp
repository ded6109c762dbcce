/*
 * Compares each measurement with the last record, by time, plan distance, height or rest, and says
 * whether a new one is due. The first call after a reset only sets the position to compare with.
 * Nothing is marked as sent here: the caller reports that through SetSent, which moves the
 * reference on.
 */
#include "FDC_StreamCondition.h"

#include "FDC_ConfigModel.h"

#include <cmath>

namespace FDC {
namespace {

constexpr int WHOLE = 3;

double GetRise(const SDI::PositionC& from, const SDI::PositionC& to)
{
    return std::abs(to.GetHeight() - from.GetHeight());
}

double GetDistance(const SDI::PositionC& from, const SDI::PositionC& to)
{
    return std::hypot(GetPlanDistance(from, to), GetRise(from, to));
}

}  // namespace

StreamConditionC::ResultT StreamConditionC::Check(const FDCConfigC& config, unsigned time,
                                                  const SDI::PositionC& position)
{
    constexpr unsigned tolerance = 49;  // the instrument's own steps vary

    if (!m_bStarted) {
        m_bStarted = true;
        m_sent = position;
        return SR_Wait;
    }
    const unsigned condition = config.GetStreamingCondition();
    if (condition == SC_Time) {
        // With 1000 ms set, 951 ms are enough. A reading below the last one, as after a restart of
        // the clock, is due at once.
        const bool isDue = time < m_uSent || time - m_uSent + tolerance >= config.GetStreamingTimeDiff();
        return isDue ? SR_Send : SR_Wait;
    }
    if (condition == SC_EachMeasurement) {
        return SR_Wait;
    }
    if (position.GetNumOfDimensions() != WHOLE || m_sent.GetNumOfDimensions() != WHOLE) {
        return SR_NoPosition;
    }
    if (condition == SC_Stationary) {
        return CheckStationary(config, time, position);
    }
    // Distance alone skips the height test and height alone the plan test; the combined condition
    // keeps both.
    const bool hasMoved = condition != SC_Height && GetPlanDistance(m_sent, position) >= config.GetStreamingDistDiff();
    const bool hasRisen = condition != SC_Distance && GetRise(m_sent, position) >= config.GetStreamingHeightDiff();
    return hasMoved || hasRisen ? SR_Send : SR_Wait;
}

StreamConditionC::ResultT StreamConditionC::CheckStationary(const FDCConfigC& config, unsigned time,
                                                            const SDI::PositionC& position)
{
    constexpr unsigned perSecond = 1000;

    // The first move beyond the limit starts the wait, and each further one restarts it from
    // there. With 5 s set, the record is due after more than 5000 ms; the next needs a new move.
    if (GetDistance(m_bResting ? m_rest : m_sent, position) > config.GetStreamingStationaryLimit()) {
        m_bResting = true;
        m_rest = position;
        m_uRestStart = time;
        return SR_Wait;
    }
    return m_bResting && time - m_uRestStart > config.GetStreamingStationaryTime() * perSecond ? SR_Send : SR_Wait;
}

void StreamConditionC::SetSent(unsigned time, const SDI::PositionC& position)
{
    m_uSent = time;
    m_sent = position;
    m_bResting = false;
}

}  // namespace FDC
