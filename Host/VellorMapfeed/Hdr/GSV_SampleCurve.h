#pragma once

#include "API_Export.h"

namespace GMP {
class GeometryBaseC;
}

namespace GSV {

class CoordPntVecT;

/// Chords of a segment or polycurve, at most 0.01 m from the curve and 10 degrees each; the point of a point. An
/// empty point stands between parts that don't touch.
VELLOR_EXPORT CoordPntVecT SampleCurve(const GMP::GeometryBaseC& curve);

}  // namespace GSV
