#pragma once

#include "GMP_Polycurve.h"

namespace GMP {

/// The heights along a line, x distance from its start, y height: a copy of its own profile, else drawn from vertex to
/// vertex, as lines through measured points have them. Empty for a line without heights.
VELLOR_EXPORT RefCountPtrC<PolycurveC> GetHeightProfile(const Polyline3DC& line);

}  // namespace GMP
