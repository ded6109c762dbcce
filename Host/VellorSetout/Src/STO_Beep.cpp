#include "STO_Beep.h"

#include "GUI_PlayRepeating.h"
#include "STO_ConfigModel.h"

#include <cmath>

namespace STO {
namespace {

/// Undefined when there is no such distance.
double GetDistance(const WayT& way, int type)
{
    switch (type) {
        case ConfigModelC::DT_Plan:
            return way.m_dDistance;
        case ConfigModelC::DT_Height:
            return std::abs(way.m_dHeight);
        default:
            return GMP::IsNAN(way.m_dHeight) ? way.m_dDistance : std::hypot(way.m_dDistance, way.m_dHeight);
    }
}

/// A sound that is the same goes on; told anew it would begin again with every position.
void Play(const char* name, int interval)
{
    const GUI::RepeatedSoundT sound = GUI::GetRepeatedSound();
    if (sound.m_iIntervalMs != interval || (interval > 0 && sound.m_strName != name)) {
        GUI::PlayRepeating(name, interval);
    }
}

}  // namespace

void Beep(const std::optional<WayT>& way, const ConfigModelC& config)
{
    constexpr int slowest = 1000;
    constexpr int quickest = 150;
    constexpr int steps = 10;

    const double distance = way ? GetDistance(*way, config.GetDistType()) : GMP::UNDEFINED;
    if (config.GetBeepUse() != 0 || !(distance <= config.GetBeepDistance())) {
        StopBeep();
        return;
    }
    const double limit =
        config.GetDistType() == ConfigModelC::DT_Height ? config.GetHgtCheckLimit() : config.GetPosCheckLimit();
    if (distance <= limit) {
        Play("there", quickest);
        return;
    }
    const double part = std::ceil(distance / config.GetBeepDistance() * steps) / steps;
    Play("near", quickest + static_cast<int>(std::lround((slowest - quickest) * part)));
}

void StopBeep()
{
    Play("near", -1);
}

}  // namespace STO
