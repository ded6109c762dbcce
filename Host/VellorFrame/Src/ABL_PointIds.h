#pragma once

#include "API_String.h"

namespace ABL {

/// Trailing number or letter counted up, width kept; empty when that is impossible.
StringC CountUp(const StringC& pointId);

/// A point of the measurement job has this id.
bool IsInMeasJob(const StringC& pointId);

/// The first id behind this one that no point has; empty when there is none. Behind a measured point
/// known ones of the control job count, too, unless this job has numbers of its own for other places.
StringC FindFreeIdAfter(const StringC& pointId);

/// Behind the newest point of this kind in the measurement job, "1" in an empty one.
/// @param applicationType points of other applications don't count; 0 = all do
StringC FindFirstId(int kind, int applicationType);

}  // namespace ABL
