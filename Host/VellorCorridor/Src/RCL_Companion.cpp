#include "RCL_Companion.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

/// However much a line runs across the road, it isn't taken for farther away than four times its distance.
constexpr double MOST_ACROSS = 0.25;

/// A place on a line and the part of the centreline that it may belong to: near is near in height, too, and lines run
/// along the road, not across it.
double GetRemoteness(const LineSpotT& spot, double height, const LineSpotT& foot, double footHeight)
{
    const double up = GMP::IsNAN(height - footHeight) ? 0.0 : height - footHeight;
    const double distance = std::hypot(spot.x - foot.x, spot.y - foot.y, up);
    return distance / std::max(std::abs(spot.ux * foot.ux + spot.uy * foot.uy), MOST_ACROSS);
}

/// Whether the centreline comes nearer to a line's place elsewhere than at the foot.
bool BelongsElsewhere(const LineSpotT& spot, double height, const LineGeometryC& centreline, const LineSpotT& foot,
                      double clearance)
{
    constexpr double sameDirection = 0.5;
    constexpr double samePlace = 0.001;

    static thread_local std::vector<LineSpotT> feet;
    const double footHeight = centreline.GetHeight(foot).height;
    if (2.0 / MOST_ACROSS * (std::abs(spot.offset) + std::abs(height - footHeight)) < clearance) {
        return false;  // too near for any other part
    }
    const double here = GetRemoteness(spot, height, foot, footHeight);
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

double GetClearance(const LineGeometryC& centreline)
{
    constexpr double step = 2.0;
    constexpr double enough = 200.0;
    constexpr std::size_t shortestLoop = 8;  // steps
    constexpr double detour = 1.4;           // a half circle is 1.57 times as long as the way across

    std::vector<LineSpotT> spots;
    for (double distance = 0.0; distance <= centreline.GetLength() + step; distance += step) {
        spots.push_back(centreline.GetSpot(std::min(distance, centreline.GetLength())));
    }
    double nearest = enough;
    for (std::size_t i = 0; i < spots.size(); ++i) {
        for (std::size_t k = i + shortestLoop; k < spots.size();) {
            const double distance = std::hypot(spots[k].x - spots[i].x, spots[k].y - spots[i].y);
            if (static_cast<double>(k - i) * step > detour * distance) {
                nearest = std::min(nearest, distance);
            }
            // It can't come nearer than by the way in between.
            k += std::max<std::size_t>(1, static_cast<std::size_t>(std::max(distance - nearest, 0.0) / step));
        }
    }
    return nearest - 2.0 * step;
}

const LineSpotT* ChooseCrossing(const LineGeometryC& line, const LineGeometryC& centreline, const LineSpotT* foot,
                                const std::vector<LineSpotT>& crossings, double corridor, double clearance)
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
            !BelongsElsewhere(crossing, line.GetHeight(crossing).height, centreline, *foot, clearance)) {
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
