/*
 * Builds the outline at the buffer distance around a ring by walking along its sides and placing
 * points around each corner. The walk proposes points without regard to the rest of the ring; a
 * search tree of all sides then rejects those that come too near to another side. A ring that
 * yields fewer than three points is returned unchanged.
 */
#include "QKP_BufferOutline.h"

#include "GMAT_Constants.h"

#include <cmath>
// Boost's geometry includes headers that Boost itself calls deprecated, and says so at every build.
#define BOOST_ALLOW_DEPRECATED_HEADERS
#include <boost/geometry/algorithms/distance.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/segment.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/geometry/strategies/strategies.hpp>

namespace QKP {

RingT FindBufferOutline(const RingT& ring, double buffer)
{
    namespace bg = boost::geometry;
    using PointT = bg::model::d2::point_xy<double>;
    using SideT = bg::model::segment<PointT>;
    constexpr double step = GMAT::PI / 18.0;  // around corners

    std::vector<SideT> sides;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const VertexT &from = ring[i], &to = ring[(i + 1) % ring.size()];
        // A repeated corner, such as a closing one, makes a side without direction and is left
        // out.
        if (from.m_dX != to.m_dX || from.m_dY != to.m_dY) {
            sides.push_back({{from.m_dX, from.m_dY}, {to.m_dX, to.m_dY}});
        }
    }
    const bg::index::rtree<SideT, bg::index::rstar<16>> all(sides);

    // The moved sides and the arcs between them, without what lies too near to another side, or meets far outside.
    RingT outline;
    const auto add = [&](const PointT& corner, double distance, double direction) {
        const PointT place(corner.x() + distance * std::cos(direction), corner.y() + distance * std::sin(direction));
        const double nearest = bg::distance(place, *all.qbegin(bg::index::nearest(place, 1)));
        // The nearest side must be one buffer away within 0.1 %, so with a buffer of 50 a point at
        // 49.9 is dropped.
        if (std::abs(nearest - buffer) < 0.001 * buffer) {
            outline.push_back({place.x(), place.y()});
        }
    };
    const auto getDirection = [](const SideT& side) {
        return std::atan2(side.second.y() - side.first.y(), side.second.x() - side.first.x());
    };
    // Outside is to the left of a clockwise ring and to the right of any other.
    const double outwards = IsClockwise(ring) ? GMAT::PI / 2.0 : -GMAT::PI / 2.0;
    for (std::size_t i = 0; i < sides.size(); ++i) {
        const PointT& corner = sides[i].second;
        const double direction = getDirection(sides[i]) + outwards;
        const double turn =
            std::remainder(getDirection(sides[(i + 1) % sides.size()]) + outwards - direction, 2.0 * GMAT::PI);
        // The ring bends towards its outside here, so the moved sides meet in one point: at 90
        // degrees and a buffer of 10 it lies 14.14 from the corner.
        if (turn * outwards >= 0.0) {
            add(corner, buffer / std::cos(turn / 2.0), direction + turn / 2.0);
            continue;
        }
        // A turn of 45 degrees gives 5 steps of 9 degrees, hence 6 points.
        const int steps = 1 + static_cast<int>(std::abs(turn) / step);
        for (int k = 0; k <= steps; ++k) {
            add(corner, buffer, direction + turn * k / steps);
        }
    }
    return outline.size() >= 3 ? outline : ring;
}

}  // namespace QKP
