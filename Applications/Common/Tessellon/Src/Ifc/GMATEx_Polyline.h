#pragma once

#include "GMAT_Vector.h"

#include <memory>
#include <vector>

namespace GMATEx {

/// Closed outline in a plane, of lines and arcs. It runs anticlockwise: what is to the left of it lies inside.
template <class NumberT>
class PolylineTempl;

template <>
class PolylineTempl<double> {
public:
    struct SegmentT {
        GMAT::Vector2C m_centre;
        double m_dRadius;  ///< 0 for a line; positive when the centre lies to the right of the way from start to end
        GMAT::Vector2C m_start;
        GMAT::Vector2C m_end;
    };
    struct ProjectionT {
        double m_dDistance;  ///< negative inside
        GMAT::Vector2C m_point;
    };

    /// The first point again at the end; one radius for each segment.
    PolylineTempl(const std::vector<GMAT::Vector2C>& points, const std::vector<double>& radii);

    unsigned GetSegmentCount() const { return static_cast<unsigned>(m_segments.size()); }
    const SegmentT& GetSegment(unsigned index) const { return m_segments.at(index); }

    ProjectionT Project(const GMAT::Vector2C& point) const;

private:
    std::vector<SegmentT> m_segments;
};

}  // namespace GMATEx

namespace PCC {

/// An outline with rounded corners from a closed polygon. The nodes are the corners to round, in ascending order, each
/// with its radius: negative where the outline turns left. Null when the polygon and the nodes don't fit.
std::unique_ptr<GMATEx::PolylineTempl<double>> CreateOutlinePolyline(std::vector<GMAT::Vector2C> vecPoints,
                                                                     int filletCount, const int* nodes,
                                                                     const double* radius);

}  // namespace PCC
