#include "GBL_Occupation.h"

#include "OS_Clock.h"

#include <algorithm>
#include <cmath>

namespace GBL {
namespace {

constexpr double AT_REST = 0.05;    ///< metres: positions of one place lie as close, however good they are
constexpr double MUCH_WORSE = 3.0;  ///< times the standard deviation

/// In metres, also between latitudes and longitudes.
double GetDistance(const SDI::PositionC& a, const SDI::PositionC& b)
{
    constexpr double earthRadius = 6371000.0;
    const bool isGeodetic = a.GetCRS().GetSystemKind() == SDI::CrsC::CS_Geodetic;
    const double toNorth = isGeodetic ? earthRadius : 1.0;
    const double toEast = isGeodetic ? earthRadius * std::cos(a.GetNorthing()) : 1.0;
    return std::hypot((b.GetNorthing() - a.GetNorthing()) * toNorth, (b.GetEasting() - a.GetEasting()) * toEast,
                      b.GetHeight() - a.GetHeight());
}

/// In days. Summer time may begin while he stands.
double GetTime()
{
    constexpr double microsecondsADay = 86400e6;
    return static_cast<double>(OS::ClockC::Get().GetUtc()) / microsecondsADay;
}

}  // namespace

void OccupationC::Add(const SDI::PositionC& position, const SDI::GpsMeasDataC& data)
{
    double quality = 0.0;
    position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality);
    m_taken.push_back({position, quality, data.GetWeek(), data.GetMilliseconds(), data.IsPhaseProcessed(), GetTime()});
    m_data = data;
}

/// Judged by the better one, since a poor position may lie anywhere.
bool OccupationC::IsNear(const TakenT& a, const TakenT& b)
{
    constexpr double widest = 2.0;  // times the standard deviation
    const double limit = std::max(AT_REST, widest * std::min(a.m_dQuality, b.m_dQuality));
    return !(GetDistance(a.m_position, b.m_position) > limit);  // also true without heights
}

/// Two in a row agree.
bool OccupationC::IsStanding(std::size_t index) const
{
    return index > 0 && IsNear(m_taken[index], m_taken[index - 1]);
}

std::size_t OccupationC::FindLastStand() const
{
    constexpr std::size_t mostAfter = 2;   // positions: one that jumped, or the pole was lifted before the key came
    constexpr double mostUnnoticed = 0.5;  // metres that a pole may have moved while the solution was poor

    const std::size_t newest = m_taken.size() - 1;
    std::size_t last = newest;
    while (last > 0 && newest - last < mostAfter && !IsStanding(last)) {
        --last;
    }
    if (!IsStanding(last)) {
        return newest;  // he still walks
    }
    // Under trees a good solution comes and goes while the pole stands.
    const TakenT& stand = m_taken[last];
    for (std::size_t i = last; i > 0; --i) {
        const TakenT& before = m_taken[i];
        if (before.m_dQuality * MUCH_WORSE < stand.m_dQuality && IsStanding(i) &&
            GetDistance(before.m_position, stand.m_position) < std::min(stand.m_dQuality, mostUnnoticed)) {
            return i;
        }
    }
    return last;
}

OccupationC::MeanT OccupationC::Average(const TakenT& place) const
{
    std::vector<TakenT> used;
    std::ranges::copy_if(m_taken, std::back_inserter(used), [&](const TakenT& taken) { return IsNear(taken, place); });
    const double best = std::ranges::min(used, {}, &TakenT::m_dQuality).m_dQuality;
    std::erase_if(used, [=](const TakenT& taken) { return taken.m_dQuality > std::max(AT_REST, MUCH_WORSE * best); });

    // Differences from the first: sums of latitudes would lose the last digits.
    const TakenT& first = used.front();
    const auto average = [&](double (SDI::PositionC::*get)() const) {
        double sum = 0.0;
        for (const TakenT& taken : used) {
            sum += (taken.m_position.*get)() - (first.m_position.*get)();
        }
        return (first.m_position.*get)() + sum / static_cast<double>(used.size());
    };
    MeanT mean{std::ranges::max(used, {}, &TakenT::m_dQuality).m_position, m_data};
    mean.m_position.SetCoordinates({average(&SDI::PositionC::GetNorthing), average(&SDI::PositionC::GetEasting),
                                    average(&SDI::PositionC::GetHeight)});
    mean.m_data.SetWeek(first.m_iWeek);
    mean.m_data.SetMilliseconds(first.m_uMilliseconds);
    mean.m_data.SetCount(static_cast<int>(used.size()));
    mean.m_data.SetDuration(GetTime() - first.m_dTime);
    mean.m_data.SetPhaseProcessed(std::ranges::all_of(used, &TakenT::m_bPhase));
    return mean;
}

}  // namespace GBL
