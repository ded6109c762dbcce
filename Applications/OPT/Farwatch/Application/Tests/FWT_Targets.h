#pragma once

#include "FWT_MonitoringModel.h"

#include <memory>
#include <string>

/// A round prism that is part of the set. Whoever wants to measure it places it on the site, too.
inline void AddTarget(FWT::PositionSet& set, const std::string& name, const SDI::CoordinatePointC& place)
{
    const auto position = FWT::Position::Create();
    position->SetName(name.c_str());
    position->SetReflectorName("ROUND");
    position->SetCoordinates(place);
    position->SetExpected(place);
    set.GetCollection()->Add(position);
}

/// Without targets, and not stored yet.
inline std::shared_ptr<FWT::MonitoringSet> MakeMonitoringSet(const char* name, int secondsBetween)
{
    auto set = FWT::MonitoringSet::Create();
    set->SetName(name);
    set->SetSleepOn(true);
    set->SetSleepSeconds(secondsBetween);
    return set;
}
