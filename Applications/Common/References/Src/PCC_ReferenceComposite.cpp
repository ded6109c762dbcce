/*
 * Combines many references into one and answers for a point with the child nearest to it. A tree
 * of boxes spares asking them all. Project records which child answered, Compare stores the
 * position of that child beside its values, and GetProjection uses the position to let the same
 * child read them back. The stored positions therefore hold only while the children keep their
 * order.
 */
#include "PCC_ReferenceComposite.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "PCC_PointCloud.h"

#include <algorithm>
// Boost's geometry includes headers that Boost itself calls deprecated, and says so at every build.
#define BOOST_ALLOW_DEPRECATED_HEADERS
#include <boost/geometry/algorithms/distance.hpp>
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/register/point.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/geometry/strategies/strategies.hpp>
#include <cmath>
#include <unordered_map>

// Lets Boost use our point directly. The macro opens Boost's own namespace, so it must stand
// outside of PCC.
BOOST_GEOMETRY_REGISTER_POINT_3D(PCC::Point, double, boost::geometry::cs::cartesian, x, y, z)

namespace PCC {

namespace {

constexpr int NO_CHILD = -1;

using BoxT = boost::geometry::model::box<Point>;
using ItemT = std::pair<BoxT, unsigned>;  ///< around a child, and its position

}  // namespace

// The position of a child links the four members: it is the index into m_children and m_boxes, and
// the value kept in m_tree and m_positions. AddReference has to fill them together.
struct ReferenceComposite::DataT {
    std::vector<std::shared_ptr<ReferenceI>> m_children;
    std::vector<BoxT> m_boxes;  ///< one for each child
    boost::geometry::index::rtree<ItemT, boost::geometry::index::rstar<4, 1, 1, 32>> m_tree;
    std::unordered_map<const ReferenceI*, int> m_positions;
};

ReferenceComposite::ReferenceComposite() : m_pData(std::make_unique<DataT>()) {}

// Stands here because the unique_ptr needs the complete DataT to delete it.
ReferenceComposite::~ReferenceComposite() = default;

// The box must enclose the whole child, since Project skips a child as soon as its box is too far
// away. If a child is added twice, m_positions keeps its first position.
void ReferenceComposite::AddReference(std::shared_ptr<ReferenceI> child, const Point& minimum, const Point& maximum)
{
    const auto position = static_cast<unsigned>(m_pData->m_children.size());
    const BoxT box(minimum, maximum);
    m_pData->m_tree.insert({box, position});
    m_pData->m_boxes.push_back(box);
    m_pData->m_positions.emplace(child.get(), static_cast<int>(position));
    // Comes last, because the lines above still need the size of the list and the pointer that is
    // moved away here.
    m_pData->m_children.push_back(std::move(child));
}

const std::vector<std::shared_ptr<ReferenceI>>& ReferenceComposite::GetChildren() const
{
    return m_pData->m_children;
}

void ReferenceComposite::Reset()
{
    // Replaces all four members at once, so that they cannot get out of step.
    m_pData = std::make_unique<DataT>();
}

void ReferenceComposite::GetBounds(Point& minimum, Point& maximum) const
{
    const auto bounds = m_pData->m_tree.bounds();
    boost::geometry::convert(bounds.min_corner(), minimum);
    boost::geometry::convert(bounds.max_corner(), maximum);
}

ProjectionData ReferenceComposite::Project(const Point& point)
{
    namespace index = boost::geometry::index;

    ProjectionData nearest;
    const auto ask = [&](const ItemT& item) {
        // The second search meets the child of the first one again, which is why the best child so
        // far is skipped.
        const auto& [box, position] = item;
        ReferenceI* const child = m_pData->m_children[position].get();
        // No child is nearer than its box.
        if (child == nearest.GetReference() || boost::geometry::distance(point, box) >= std::abs(nearest.Distance)) {
            return;
        }
        ProjectionData projection = child->ProjectMeasured(point);
        // Distances can be negative on one side of a child, so only their size tells which is
        // nearer.
        if (std::abs(projection.Distance) < std::abs(nearest.Distance)) {
            nearest = projection;
            // Compare looks up the position of the child by this pointer.
            nearest.SetReference(child);
        }
    };
    const auto askAll = [&](const auto& which) {
        std::for_each(m_pData->m_tree.qbegin(which), m_pData->m_tree.qend(), ask);
    };
    // The nearest box leaves little for the others. Many may lie as near: those of slanting rafters overlap.
    askAll(index::nearest(point, 1));
    // Whatever is nearer than the first answer has a box that reaches into a cube of this half
    // width. With the point (5, 5, 5) and a distance of 2, the cube runs from 3 to 7 on each axis.
    const double reach = std::abs(nearest.Distance);
    askAll(index::intersects(BoxT(point.MoveAlong({1.0, 1.0, 1.0}, -reach), point.MoveAlong({1.0, 1.0, 1.0}, reach))));
    // Fails if there are no children or none of them gave an answer.
    VERIFY(nearest.GetReference() != nullptr);
    return nearest;
}

bool ReferenceComposite::IsThreadSafe() const
{
    // One child that is not thread-safe makes ProjectAll handle the points of the whole composite
    // one after another.
    return std::ranges::all_of(m_pData->m_children, &ReferenceI::IsThreadSafe);
}

std::vector<Point> ReferenceComposite::GetPlaces() const
{
    std::vector<Point> places;
    for (const BoxT& box : m_pData->m_boxes) {
        const Point& corner = box.min_corner();
        // Gives two opposite corners and the middle of each box, whatever the shape of the child
        // within.
        places.insert(places.end(),
                      {corner, box.max_corner(), corner.MoveAlong(box.max_corner().Subtract(corner), 0.5)});
    }
    return places;
}

bool ReferenceComposite::CanBeCut() const
{
    return std::ranges::any_of(m_pData->m_children, &ReferenceI::CanBeCut);
}

void ReferenceComposite::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    const auto index = static_cast<unsigned>(projection.GetPointIdx());
    if (!VERIFY(cloud != nullptr) || !VERIFY(cloud->GetPointCount() > index)) {
        return;
    }
    const auto child = m_pData->m_positions.find(projection.GetReference());
    if (child == m_pData->m_positions.end()) {
        // Calculated without an answer, or by the design that this is a section of.
        cloud->AddScalar(index, {ProjectionData::S_Child, NO_CHILD});
        AppendScalars(cloud, projection, {0, 1, 2, 3});
        return;
    }
    // The position is stored first and the child then adds its own fields, whose choice depends on
    // its type. GetProjection needs the position to know which child to ask.
    cloud->AddScalar(index, {ProjectionData::S_Child, static_cast<double>(child->second)});
    projection.GetReference()->Compare(cloud, projection);
}

ProjectionData ReferenceComposite::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    const double position = cloud.GetScalar(ProjectionData::S_Child, pointIndex);
    if (position == NO_CHILD) {
        // Reads the same four fields that Compare wrote for a point without a child.
        return ReadScalars(cloud, pointIndex, {0, 1, 2, 3});
    }
    if (!VERIFY(position < static_cast<double>(m_pData->m_children.size()))) {
        return {};
    }
    ReferenceI* child = m_pData->m_children[static_cast<size_t>(position)].get();
    ProjectionData projection = child->GetProjection(cloud, pointIndex);
    // Restores the link to the child, so that the projection can be passed to Compare again.
    projection.SetReference(child);
    return projection;
}

void ReferenceComposite::WriteXml(IO::XmlStreamWriterC& writer)
{
    writer.StartElement("ReferenceComposite");
    for (const auto& child : m_pData->m_children) {
        child->WriteXml(writer);
    }
    writer.EndElement();
}

// Cuts each child and collects the sections that exist. Children without one are left out, so
// positions in the result differ from those in this composite.
std::shared_ptr<ReferenceI> ReferenceComposite::CreateSection(const Point& point, const Point& normal, double size)
{
    auto sections = std::make_shared<ReferenceComposite>();
    for (size_t i = 0; i < m_pData->m_children.size(); ++i) {
        if (auto section = m_pData->m_children[i]->CreateSection(point, normal, size)) {
            const BoxT& box = m_pData->m_boxes[i];
            // The section takes over the box of the uncut child. That is larger than needed, which
            // costs some extra queries but does not hide a section lying within it.
            sections->AddReference(std::move(section), box.min_corner(), box.max_corner());
        }
    }
    // Returns null instead of an empty composite, whose Project would fail its check.
    return sections->GetChildren().empty() ? nullptr : sections;
}

}  // namespace PCC
