#include "GBL_Occupation.h"

#include "OS_Clock.h"

#include <algorithm>
#include <cmath>

namespace GBL {
namespace {

constexpr double AT_REST = 0.05;    ///< metres: positions of one place lie as close, however good they are
constexpr double MUCH_WORSE = 3.0;  ///< times the standard deviation
constexpr double UNNOTICED = 0.5;   ///< metres that a pole may have moved while the solution was poor

double GetDistance(const SDI::PositionC& a, const SDI::PositionC& b)
{
    const double rise = b.GetHeight() - a.GetHeight();
    return std::hypot(GetPlanDistance(a, b), GMP::IsNAN(rise) ? 0.0 : rise);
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
    constexpr double best = 0.01;  // metres: what a receiver says beyond that is too good to be true
    double quality = 0.0, plan = 0.0;
    position.GetCoordinateQuality(SDI::PositionC::QK_Space, quality);
    position.GetCoordinateQuality(SDI::PositionC::QK_Plan, plan);
    m_taken.push_back({position, quality, std::max(plan, best), data.GetWeek(), data.GetMilliseconds(),
                       data.IsPhaseProcessed(), GetTime()});
    m_data = data;
    m_data.SetAntenna(m_antenna);
}

bool OccupationC::IsGivenUp(const SDI::PositionC& position) const
{
    if (!m_bRefused || position.IsEmpty()) {
        return false;
    }
    constexpr double clear = 4.0;  // times the standard deviation: he may stand there for a while
    const TakenT& stand = m_taken[FindLastStand()];
    return GetDistance(position, stand.m_position) > std::clamp(clear * stand.m_dQuality, AT_REST, UNNOTICED);
}

/// Judged by the better one, since a poor position may lie anywhere.
bool OccupationC::IsNear(const TakenT& a, const TakenT& b)
{
    constexpr double widest = 2.0;  // times the standard deviation
    const double limit = std::max(AT_REST, widest * std::min(a.m_dQuality, b.m_dQuality));
    return GetDistance(a.m_position, b.m_position) <= limit;
}

/// Two in a row agree.
bool OccupationC::IsStanding(std::size_t index) const
{
    return index > 0 && IsNear(m_taken[index], m_taken[index - 1]);
}

std::size_t OccupationC::FindLastStand() const
{
    constexpr std::size_t mostAfter = 2;  // positions: one that jumped, or the pole was lifted before the key came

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
            GetDistance(before.m_position, stand.m_position) < std::min(stand.m_dQuality, UNNOTICED)) {
            return i;
        }
    }
    return last;
}

SDI::PositionC OccupationC::GetMiddle(std::span<const TakenT> taken)
{
    // Differences from the first: sums of latitudes would lose the last digits.
    SDI::PositionC middle = taken.front().m_position;
    const auto average = [&](double (SDI::PositionC::*get)() const) {
        double sum = 0.0;
        for (const TakenT& one : taken) {
            sum += (one.m_position.*get)() - (middle.*get)();
        }
        return (middle.*get)() + sum / static_cast<double>(taken.size());
    };
    middle.SetCoordinates({average(&SDI::PositionC::GetNorthing), average(&SDI::PositionC::GetEasting),
                           average(&SDI::PositionC::GetHeight)});
    return middle;
}

/// How far the pole was moved before this position, in standard deviations; 0 when that was noise. Noise goes to and
/// fro: it comes back to the old place, and stops between the two as often as there.
double OccupationC::GetMove(std::span<const TakenT> taken, std::size_t index)
{
    constexpr double clear = 1.5;    // standard deviations: nobody calls less a move
    constexpr std::size_t most = 7;  // a solution that drifts for longer gets as far as a pole that is moved
    const auto before = taken.first(index).last(std::min(index, most));
    const auto after = taken.subspan(index, std::min(taken.size() - index, most));
    const SDI::PositionC from = GetMiddle(before), to = GetMiddle(after);
    const auto getQuality = [](std::span<const TakenT> side) {
        double sum = 0.0;
        for (const TakenT& one : side) {
            sum += one.m_dPlanQuality * one.m_dPlanQuality;
        }
        return std::sqrt(sum) / static_cast<double>(side.size());
    };
    const double distance = GetPlanDistance(from, to);
    const double move = distance / std::hypot(getQuality(before), getQuality(after));
    if (move < clear) {
        return 0.0;
    }

    const auto getAdvance = [&](const TakenT& one) {  // from -distance at the old place to +distance at the new one
        return GetPlanDistance(one.m_position, from) - GetPlanDistance(one.m_position, to);
    };
    const auto isBetween = [&](const TakenT& one) { return std::abs(getAdvance(one)) < distance / 3.0; };
    const std::size_t mostBetween = 1 + taken.size() / 30;
    const bool isMove = std::ranges::all_of(after, [&](const TakenT& one) { return getAdvance(one) > 0.0; }) &&
                        static_cast<std::size_t>(std::ranges::count_if(taken, isBetween)) <= mostBetween;
    return isMove ? move : 0.0;
}

/// The first position after the last move, 0 when there was none.
std::size_t OccupationC::FindLastMove(std::span<const TakenT> taken, const MoveT& least)
{
    std::size_t last = 0;
    double clearest = least.m_dDeviations;
    for (std::size_t index = taken.size() - std::min(taken.size(), least.m_uPositions); index > 0; --index) {
        const double move = GetMove(taken, index);
        if (move > clearest) {
            clearest = move;
            last = index;
        } else if (last != 0) {
            break;
        }
    }
    return last;
}

OccupationC::MeanT OccupationC::Average(const TakenT& place, const MoveT& least) const
{
    std::vector<TakenT> used;
    std::ranges::copy_if(m_taken, std::back_inserter(used), [&](const TakenT& taken) { return IsNear(taken, place); });
    const double best = std::ranges::min(used, {}, &TakenT::m_dQuality).m_dQuality;
    std::erase_if(used, [=](const TakenT& taken) { return taken.m_dQuality > std::max(AT_REST, MUCH_WORSE * best); });
    used.erase(used.begin(), used.begin() + static_cast<std::ptrdiff_t>(FindLastMove(used, least)));

    const TakenT& first = used.front();
    MeanT mean{std::ranges::max(used, {}, &TakenT::m_dQuality).m_position, m_data};
    mean.m_position.SetCoordinates(GetMiddle(used).GetCoordinates());
    mean.m_data.SetWeek(first.m_iWeek);
    mean.m_data.SetMilliseconds(first.m_uMilliseconds);
    mean.m_data.SetCount(static_cast<int>(used.size()));
    mean.m_data.SetDuration(GetTime() - first.m_dTime);
    mean.m_data.SetPhaseProcessed(std::ranges::all_of(used, &TakenT::m_bPhase));
    return mean;
}

}  // namespace GBL
