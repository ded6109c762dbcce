#include "QKP_BufferOutline.h"

// Boost's geometry includes headers that Boost itself calls deprecated, and says so at every build.
#define BOOST_ALLOW_DEPRECATED_HEADERS
#include <boost/geometry/algorithms/buffer.hpp>
#include <boost/geometry/algorithms/correct.hpp>
#include <boost/geometry/geometries/multi_polygon.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <boost/geometry/geometries/polygon.hpp>
#include <boost/geometry/strategies/strategies.hpp>

namespace QKP {

RingT FindBufferOutline(const RingT& ring, double buffer)
{
    namespace bg = boost::geometry;
    namespace strategy = bg::strategy::buffer;
    using PointT = bg::model::d2::point_xy<double>;
    using PolygonT = bg::model::polygon<PointT>;
    constexpr int pointsPerCircle = 36;

    PolygonT area;
    for (const VertexT& corner : ring) {
        area.outer().emplace_back(corner.m_dX, corner.m_dY);
    }
    bg::correct(area);
    bg::model::multi_polygon<PolygonT> grown;
    bg::buffer(area, grown, strategy::distance_symmetric<double>(buffer), strategy::side_straight(),
               strategy::join_round(pointsPerCircle), strategy::end_round(pointsPerCircle),
               strategy::point_circle(pointsPerCircle));
    if (grown.empty()) {
        return ring;
    }
    RingT outline;
    for (const PointT& corner : grown.front().outer()) {
        outline.push_back({corner.x(), corner.y()});
    }
    outline.pop_back();  // it ends where it began
    return outline;
}

}  // namespace QKP
