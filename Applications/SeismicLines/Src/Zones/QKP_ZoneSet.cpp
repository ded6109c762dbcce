/*
 * Keeps zones in the order of their adding and finds them by place through a tree of their boxes.
 * The tree is built at the first search and thrown away by Add and Clear, so the extent of a zone
 * must not change while a tree exists. FindAround delivers candidates by box alone; FindInside
 * tests them exactly and settles which parents count despite their holes.
 */
#include "QKP_ZoneSet.h"

#include "GMP_Undefined.h"

#include <algorithm>
// Boost's geometry includes headers that Boost itself calls deprecated, and says so at every build.
#define BOOST_ALLOW_DEPRECATED_HEADERS
#include <boost/geometry/geometries/box.hpp>
#include <boost/geometry/geometries/point.hpp>
#include <boost/geometry/index/rtree.hpp>
#include <boost/geometry/strategies/strategies.hpp>

namespace QKP {
namespace {

namespace bg = boost::geometry;

using PointT = bg::model::point<double, 2, bg::cs::cartesian>;
using BoxT = bg::model::box<PointT>;
using EntryT = std::pair<BoxT, int>;

BoxT MakeBox(const GMP::ExtentC& extent)
{
    return {{extent.GetMin(0), extent.GetMin(1)}, {extent.GetMax(0), extent.GetMax(1)}};
}

}  // namespace

struct ZoneSetC::TreeC {
    explicit TreeC(const std::vector<EntryT>& entries) : m_tree(entries) {}
    bg::index::rtree<EntryT, bg::index::rstar<16>> m_tree;
};

ZoneSetC::ZoneSetC() = default;

// Defined here because unique_ptr needs the whole TreeC to delete it, and the header only declares
// it.
ZoneSetC::~ZoneSetC() = default;

void ZoneSetC::Clear()
{
    m_zones.clear();
    m_pTree.reset();
}

void ZoneSetC::Add(std::shared_ptr<ExclusionZoneC> zone)
{
    m_zones.push_back(std::move(zone));
    m_pTree.reset();
}

std::vector<int> ZoneSetC::FindAround(const GMP::ExtentC& box) const
{
    if (m_pTree == nullptr) {
        std::vector<EntryT> entries;
        entries.reserve(m_zones.size());
        for (int i = 0; i < GetCount(); ++i) {
            entries.emplace_back(MakeBox(GetZone(i)->GetExtent()), i);
        }
        m_pTree = std::make_unique<TreeC>(entries);
    }
    std::vector<int> found;
    for (auto entry = m_pTree->m_tree.qbegin(bg::index::intersects(MakeBox(box))); entry != m_pTree->m_tree.qend();
         ++entry) {
        found.push_back(entry->second);
    }
    // The tree promises no order for its hits, and FindInside needs a parent ahead of its holes.
    std::ranges::sort(found);
    return found;
}

std::vector<int> ZoneSetC::FindInside(VertexT place) const
{
    GMP::ExtentC here;
    here.Add(place.m_dX, place.m_dY, GMP::UNDEFINED);

    std::vector<int> found;
    std::optional<int> parent;  // counts unless the place lies in one of its holes, which follow
    const auto takeParent = [&] {
        if (parent) {
            found.push_back(*parent);
            parent.reset();
        }
    };
    const auto isInParent = [&](int inner) {
        // Walks back over the holes to the zone that they belong to: with a parent at 4 and holes
        // at 5 and 6, 6 leads to 4. Without a waiting parent the answer is false at once.
        while (parent && GetZone(inner)->m_eRole == ExclusionZoneC::ZR_Inner) {
            --inner;
        }
        return inner == parent;
    };
    for (const int index : FindAround(here)) {
        const ExclusionZoneC& zone = *GetZone(index);
        const bool isInner = zone.m_eRole == ExclusionZoneC::ZR_Inner;
        if ((isInner && !isInParent(index)) || !zone.Contains(place)) {
            continue;
        }
        if (isInner) {
            // Further holes of this parent are then skipped, as no parent waits any more.
            parent.reset();
            continue;
        }
        // A zone that is no hole ends the holes of the waiting parent, which goes first to keep
        // the result ascending.
        takeParent();
        if (zone.m_eRole == ExclusionZoneC::ZR_Parent) {
            parent = index;
        } else {
            found.push_back(index);
        }
    }
    takeParent();
    return found;
}

}  // namespace QKP
