#pragma once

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

    void Clear() { m_nodes.clear(); }
    /// In the order of the layer, which counts for lines above each other.
    void AddLine(double offset, double height);

    bool IsEmpty() const { return m_nodes.size() < 2; }
    /// Whether the offset lies between the outermost lines.
    bool Covers(double offset) const;

    /// Under or over the point, of several places the nearest. The height is undefined beyond a road that ends with an
    /// upright face.
    PlaceT FindVertical(double offset, double height) const;
    /// At right angles to the surface.
    PlaceT FindPerpendicular(double offset, double height) const;

private:
    struct NodeT {
        double offset;
        double height;
    };

    std::vector<NodeT> m_nodes;  ///< from left to right
};

}  // namespace RCL
