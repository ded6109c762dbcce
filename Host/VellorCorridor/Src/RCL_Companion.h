#pragma once

#include "RCL_LineGeometry.h"

namespace RCL {

// A road comes by itself again: in hairpins, on roundabouts, under bridges. There a section of its centreline also
// meets lines that belong to another part of the road.

inline bool IsOutside(const LineSpotT& spot)
{
    return spot.status == EXT_BeforeStart || spot.status == EXT_BeyondEnd;
}

/// How near the centreline comes to itself again. Finding it takes longer than a few sections.
double GetClearance(const LineGeometryC& centreline);

/// Of a line's crossings with a section of the centreline the one that belongs to it: the nearest with the line itself
/// or with one of its gaps; only without any the nearest with its continuation. Null for none within the corridor.
/// @param foot where the section stands on the centreline; null when it doesn't
/// @param clearance of the centreline; 0 when it is not known
const LineSpotT* ChooseCrossing(const LineGeometryC& line, const LineGeometryC& centreline, const LineSpotT* foot,
                                const std::vector<LineSpotT>& crossings, double corridor, double clearance = 0.0);

/// How far the line runs right of the centreline, negative left of it; 0 when it runs on it.
double GetSide(const LineGeometryC& line, const LineGeometryC& centreline);

}  // namespace RCL
