#pragma once

#include "GMP_Point3D.h"

#include <optional>
#include <vector>

namespace ATH {

using PointsT = std::vector<GMP::Point3DC>;

/// Stands for a mark that there is not, also in the log.
constexpr double NO_MARK = -9999999.9999999;
bool IsNone(double mark);  ///< an undefined number is none, too

/// Cut towards zero, never rounded up: no athlete gets a centimetre that was not thrown. What lies a hair below a step
/// counts as the step below.
double TruncateDecimals(double value, int decimals);

struct CircleT {
    GMP::Point3DC m_centre;
    double m_dRadius;
};

/// Through three points of its edge, or through the two ends of an arc of this radius, the left one first as the
/// athlete sees it. None for points on a line, a chord longer than the diameter, or another number of points.
std::optional<CircleT> FindCircle(const PointsT& edge, double radius);

/// From the inner edge of the circle, in plan; negative inside.
double ComputeThrow(const GMP::Point3DC& landing, const GMP::Point3DC& centre, double radius);

/// False for an end that was measured twice: a line between the two would run anywhere.
bool AreTwoEnds(const GMP::Point3DC& one, const GMP::Point3DC& other);

/// Perpendicular to the take-off line, which has no ends, in plan.
double ComputeJump(const GMP::Point3DC& landing, const GMP::Point3DC& from, const GMP::Point3DC& to);
/// The foot of that perpendicular, with the height of the line there.
GMP::Point3DC FindTakeOff(const GMP::Point3DC& landing, const GMP::Point3DC& from, const GMP::Point3DC& to);

/// A level at the mean height of three points. A height above it is |coefficient * z + constant| / |coefficient|.
struct GroundT {
    double m_dCoefficient = 0.0;
    double m_dConstant = 0.0;

    double GetHeightAbove(double z) const;  ///< none without a ground
};
struct MeasuredGroundT {
    GroundT m_ground;
    double m_dDeviation;  ///< between the highest and the lowest point
};
/// None for points on a line in plan, and for another number than three.
std::optional<MeasuredGroundT> FindGround(const PointsT& points);

/// A crossbar above the line between the bases of its stands, moved away from the instrument by an offset.
class CrossbarC {
public:
    /// None for bases at one place.
    static std::optional<CrossbarC> Create(const GMP::Point3DC& base1, const GMP::Point3DC& base2, double offset,
                                           const GMP::Point3DC& instrument);

    /// On the ground below the middle of the bar.
    const GMP::Point3DC& GetMiddle() const { return m_middle; }

    /// Where the line of sight meets the vertical plane of the bar; none when it runs along the plane or away from it.
    /// @param eye the tilting axis @param bearing clockwise from north @param v from the zenith
    std::optional<GMP::Point3DC> Sight(const GMP::Point3DC& eye, double bearing, double v) const;

private:
    GMP::Point3DC m_middle;
    double m_dNormalX = 0.0;
    double m_dNormalY = 0.0;
};

}  // namespace ATH
