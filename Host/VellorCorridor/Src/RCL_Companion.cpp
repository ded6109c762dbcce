#include "RCL_Companion.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

/// A place on a line and the part of the centreline that it may belong to: near is near in height, too, and lines run
/// along the road, not across it.
double GetRemoteness(const LineSpotT& spot, double height, const LineSpotT& foot, double footHeight)
{
    constexpr double mostAcross = 0.25;

    const double up = GMP::IsNAN(height - footHeight) ? 0.0 : height - footHeight;
    const double distance = std::hypot(spot.x - foot.x, spot.y - foot.y, up);
    return distance / std::max(std::abs(spot.ux * foot.ux + spot.uy * foot.uy), mostAcross);
}

/// Whether the centreline comes nearer to a line's place elsewhere than at the foot.
bool BelongsElsewhere(const LineSpotT& spot, double height, const LineGeometryC& centreline, const LineSpotT& foot)
{
    constexpr double sameDirection = 0.5;
    constexpr double samePlace = 0.001;

    static thread_local std::vector<LineSpotT> feet;
    const double here = GetRemoteness(spot, height, foot, centreline.GetHeight(foot).height);
    centreline.FindFeet(spot.x, spot.y, feet);
    return std::ranges::any_of(feet, [&](const LineSpotT& other) {
        // Beside a kink the section of one leg meets lines of the other, and has to.
        const bool isHere = std::abs(other.distance - foot.distance) <= 2.0 * std::abs(spot.offset) + samePlace &&
                            other.ux * foot.ux + other.uy * foot.uy > sameDirection;
        return !isHere && !IsOutside(other) &&
               GetRemoteness(spot, height, other, centreline.GetHeight(other).height) < here;
    });
}

}  // namespace

const LineSpotT* ChooseCrossing(const LineGeometryC& line, const LineGeometryC& centreline, const LineSpotT* foot,
                                const std::vector<LineSpotT>& crossings, double corridor)
{
    const LineSpotT* own = nullptr;
    const LineSpotT* beyond = nullptr;
    for (const LineSpotT& crossing : crossings) {
        const LineSpotT*& nearest = IsOutside(crossing) ? beyond : own;
        if (std::abs(crossing.offset) > corridor ||
            (nearest != nullptr && std::abs(crossing.offset) >= std::abs(nearest->offset))) {
            continue;
        }
        if (IsOutside(crossing) || foot == nullptr || centreline.IsNearlyStraight() ||
            !BelongsElsewhere(crossing, line.GetHeight(crossing).height, centreline, *foot)) {
            nearest = &crossing;
        }
    }
    return own != nullptr ? own : beyond;
}

double GetSide(const LineGeometryC& line, const LineGeometryC& centreline)
{
    constexpr double onCentreline = 0.01;

    double side = 0.0;
    std::vector<LineSpotT> feet;
    for (const double share : {0.0, 0.5, 1.0}) {
        const LineSpotT spot = line.GetSpot(share * line.GetLength());
        const double height = line.GetHeight(spot).height;
        centreline.FindFeet(spot.x, spot.y, feet);
        const auto nearest = std::ranges::min_element(feet, {}, [&](const LineSpotT& foot) {
            return GetRemoteness(spot, height, foot, centreline.GetHeight(foot).height);
        });
        if (nearest != feet.end() && std::abs(nearest->offset) > std::max(std::abs(side), onCentreline)) {
            side = nearest->offset;
        }
    }
    return side;
}

}  // namespace RCL
