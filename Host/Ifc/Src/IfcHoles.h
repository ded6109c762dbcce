#pragma once

#include "IfcModel.h"

#include <algorithm>

using IfcLoopsT = std::vector<std::vector<IfcPointT>>;

/// Triangles between the corners, which are counted through all loops.
std::vector<std::array<std::size_t, 3>> DivideIfcFace(const IfcLoopsT& loops);

/// Of a flat face with holes the triangles between its corners. The outline comes first. Nothing when there are no
/// holes, or when they can't be told apart.
template <class CornerT, class GetPlaceT>
std::vector<std::vector<CornerT>> DivideIfcFace(const std::vector<std::vector<CornerT>>& loops,
                                                const GetPlaceT& getPlace)
{
    IfcLoopsT places;
    std::vector<CornerT> corners;
    for (const auto& loop : loops) {
        std::ranges::transform(loop, std::back_inserter(places.emplace_back()), getPlace);
        corners.insert(corners.end(), loop.begin(), loop.end());
    }
    std::vector<std::vector<CornerT>> triangles;
    for (const auto& [a, b, c] : DivideIfcFace(places)) {
        triangles.push_back({corners[a], corners[b], corners[c]});
    }
    return triangles;
}
