#pragma once

#include <optional>
#include <vector>

namespace RCL {

/// A road's surface in the plane of a cross section: from line to line, and on beyond the outermost ones.
class RoadSurfaceC {
public:
    struct PlaceT {
        double offset;
        double height;
        double above;  ///< how far the point lies above it; undefined without a height
    };

    void Clear();
    /// In the order of the layer, which counts for lines above each other.
    void AddLine(double offset, double height);
    /// Sides of the centreline on which the layer has lines. Where all of a side are missing it has no surface: the
    /// other side does not go on across the centreline.
    void SetSides(bool left, bool right);

    bool IsEmpty() const { return m_nodes.size() < 2; }
    /// Whether there are lines on that side.
    bool Reaches(bool right) const;
    /// Whether the offset lies between the outermost lines.
    bool Covers(double offset) const;

    /// Under or over the point, of several places the nearest. The height is undefined where the road has no surface,
    /// such as beyond one that ends with an upright face.
    PlaceT FindVertical(double offset, double height) const;
    /// At right angles to the surface.
    PlaceT FindPerpendicular(double offset, double height) const;

private:
    struct NodeT {
        double offset;
        double height;
    };
    /// Where the surface goes on beyond its outermost line.
    struct RayT {
        NodeT from;
        double x, y;  ///< outwards, length 1
    };

    std::optional<RayT> FindContinuation(bool right) const;
    bool IsMissing(double offset) const;

    std::vector<NodeT> m_nodes;  ///< from left to right
    bool m_bLeft = false;
    bool m_bRight = false;
};

}  // namespace RCL
