/*
 * Thins a point cloud in place by cutting it into patches and replacing flat ones with fewer
 * points. Sort reorders the points so that each patch is one run of them, and fills a binary tree
 * of boxes; the later steps find neighbours through that tree and rely on the order staying as it
 * is. With a height plane the points are turned into its axes, flat groups shrink to convex
 * outlines, the rest loses outliers, and the result is turned back. Without one, a flat patch
 * inside the surface keeps a single point and the others keep all.
 */
#include "C3D_Thin.h"

#include "C3D_Neighbours.h"
#include "C3D_PointFilter.h"
#include "C3D_Stage.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <bit>
#include <future>
#include <limits>
#include <numeric>

namespace C3D {
namespace {

// Starts inside out, from infinity to minus infinity, so the first point added sets both corners
// and a box without points touches no finite box.
struct BoxT {
    Point3DT m_low{INFINITY, INFINITY, INFINITY};
    Point3DT m_high{-INFINITY, -INFINITY, -INFINITY};

    void Add(const Point3DT& point)
    {
        m_low = {std::min(m_low.x, point.x), std::min(m_low.y, point.y), std::min(m_low.z, point.z)};
        m_high = {std::max(m_high.x, point.x), std::max(m_high.y, point.y), std::max(m_high.z, point.z)};
    }
    bool Touches(const BoxT& other) const
    {
        return m_low.x <= other.m_high.x && other.m_low.x <= m_high.x && m_low.y <= other.m_high.y &&
               other.m_low.y <= m_high.y && m_low.z <= other.m_high.z && other.m_low.z <= m_high.z;
    }
};

class ThinnerC {
public:
    // The number of patches over a height plane is rounded down to a power of two, so that halving
    // ends at single patches: 1000 points give 1000 / 24 = 41, thus 32 patches. Place 0 of the
    // boxes stays free, the root is 1 and patch i is node m_uPatches + i.
    ThinnerC(std::vector<Point3DT>& points, const ThinningT& settings, const StageC& stage)
        : m_points(points),
          m_settings(settings),
          m_stage(stage),
          m_uPatches(settings.m_pHeights != nullptr ? std::bit_floor(points.size() / FEWEST) : MOST),
          m_boxes(2 * m_uPatches),
          m_isWhole(m_uPatches)
    {
    }

    void Run()
    {
        // The third coordinate becomes the height over the plane. Sort, GetSize and GetReach rely
        // on that, so this comes first.
        if (const PlaneFitT* plane = m_settings.m_pHeights) {
            for (Point3DT& point : m_points) {
                const Point3DT offset = point - plane->m_middle;
                point = {Dot(offset, plane->m_axes[0]), Dot(offset, plane->m_axes[1]), Dot(offset, plane->m_axes[2])};
            }
        }
        Sort(1, 0, m_uPatches);
        if (m_settings.m_pHeights == nullptr) {
            ReduceEvenly();
            return;
        }
        Reduce();
        if (const PlaneFitT* plane = m_settings.m_pHeights) {
            // Undoes the turn above, which needs axes of unit length at right angles to each
            // other.
            for (Point3DT& point : m_points) {
                point = plane->m_middle + plane->m_axes[0] * point.x + plane->m_axes[1] * point.y +
                        plane->m_axes[2] * point.z;
            }
        }
    }

private:
    static constexpr std::size_t FEWEST = 24;       ///< points in a patch; the largest has twice as many
    static constexpr std::size_t MOST = 1UL << 19;  ///< patches where each becomes a point

    // Giving m_uPatches itself yields the end of the last patch. Multiplying first spreads the
    // remainder: 1000 points in 32 patches start at 0, 31, 62, 93, 125 and so on, so sizes differ
    // by one at most.
    std::size_t GetStart(std::size_t patch) const { return m_points.size() * patch / m_uPatches; }

    /// Halves the points across their longest side until each patch has its own; the boxes become a tree, in which
    /// those of node i have the numbers 2 i and 2 i + 1.
    void Sort(std::size_t node, std::size_t first, std::size_t count)
    {
        constexpr std::size_t worthAThread = 100000;
        m_stage.Check();
        const std::size_t begin = GetStart(first), end = GetStart(first + count);
        BoxT& box = m_boxes[node];
        for (std::size_t i = begin; i < end; ++i) {
            box.Add(m_points[i]);
        }
        if (count == 1) {
            return;
        }
        const Point3DT size = GetSize(box);
        const auto axis = size.x >= size.y && size.x >= size.z ? &Point3DT::x
                          : size.y >= size.z                   ? &Point3DT::y
                                                               : &Point3DT::z;
        const auto getPlace = [this](std::size_t i) { return m_points.begin() + static_cast<std::ptrdiff_t>(i); };
        // Parts the points at the middle without sorting either half. The split is where GetStart
        // lets the second child begin, which keeps each node one run of points.
        std::ranges::nth_element(getPlace(begin), getPlace(GetStart(first + count / 2)), getPlace(end), {}, axis);
        const auto sortLower = [=, this] { Sort(2 * node, first, count / 2); };
        // The halves share neither points nor boxes, so they need no lock. 400000 points start a
        // thread at the root and one in each half; the quarters, at 100000, no longer do.
        if (end - begin > worthAThread) {
            auto other = std::async(std::launch::async, sortLower);
            Sort(2 * node + 1, first + count / 2, count / 2);
            // Waits, and passes on an exception from the other thread.
            other.get();
        } else {
            sortLower();
            Sort(2 * node + 1, first + count / 2, count / 2);
        }
    }

    /// Above each other is side by side where each place has one height.
    Point3DT GetSize(const BoxT& box) const
    {
        // With the height counted as 0, Sort doesn't cut across z, so points above one another
        // aren't parted by their height.
        const Point3DT size = box.m_high - box.m_low;
        return {size.x, size.y, m_settings.m_pHeights != nullptr ? 0.0 : size.z};
    }

    // Grows all round by a multiple of the longest side: a box of 2 by 1 by 0.5 with times = 1
    // becomes 6 by 5 by 4.5. Over a height plane the reach is endless in z, so whatever lies
    // beside the box counts at any height.
    BoxT GetReach(const BoxT& box, double times) const
    {
        const Point3DT size = GetSize(box);
        const double margin = times * std::max({size.x, size.y, size.z});
        const Point3DT beside{margin, margin, m_settings.m_pHeights != nullptr ? INFINITY : margin};
        return {box.m_low - beside, box.m_high + beside};
    }

    /// Calls visit(patch) for those that touch the box until it answers false.
    template <class VisitT>
    bool VisitTouching(const BoxT& box, const VisitT& visit, std::size_t node = 1) const
    {
        if (!m_boxes[node].Touches(box)) {
            return true;
        }
        if (node >= m_uPatches) {
            return visit(node - m_uPatches);
        }
        return VisitTouching(box, visit, 2 * node) && VisitTouching(box, visit, 2 * node + 1);
    }

    /// Appends the outlines of the largest flat patches; those that are left stay whole.
    void Examine(std::size_t node, std::size_t first, std::size_t count, std::vector<unsigned>& outlines)
    {
        std::vector<unsigned> numbers(GetStart(first + count) - GetStart(first));
        std::iota(numbers.begin(), numbers.end(), static_cast<unsigned>(GetStart(first)));
        // Halves are tried only when the whole node fails, so each patch ends either in one
        // outline or marked as whole.
        const PlaneFitT plane = FitPlane(m_points, numbers);
        if (IsSurface(plane, m_boxes[node]) && IsAllNear(plane, GetReach(m_boxes[node], GetMargin()))) {
            AppendOutline(plane, std::move(numbers), outlines);
        } else if (count > 1) {
            Examine(2 * node, first, count / 2, outlines);
            Examine(2 * node + 1, first + count / 2, count / 2, outlines);
        } else {
            m_isWhole[first] = 1;
        }
    }

    /// How far triangles reach over a patch of which only the outline is left, in lengths of its box.
    double GetMargin() const { return m_settings.m_pHeights != nullptr ? 0.75 : 1.0; }

    bool IsSurface(const PlaneFitT& plane, const BoxT& box) const
    {
        constexpr double narrowest = 0.2;  // what was measured in profiles shows no surface between them
        // A gap of 30 admits patches with a diagonal of less than 20, as the mesh has to bridge
        // the inside once only the outline is left.
        return plane.m_spreads[1] > narrowest * plane.m_spreads[0] &&
               (m_settings.m_dGap <= 0.0 || 1.5 * Length(box.m_high - box.m_low) < m_settings.m_dGap);
    }

    /// Also what lies beside the patch: a corner of the next wall would pull its triangles along.
    bool IsAllNear(const PlaneFitT& plane, const BoxT& reach) const
    {
        // Patches are picked by their boxes, then points one by one: a point off the plane but
        // outside the reach doesn't matter, even if its patch touches the reach.
        return VisitTouching(reach, [&](std::size_t patch) {
            for (std::size_t i = GetStart(patch); i < GetStart(patch + 1); ++i) {
                BoxT place;
                place.Add(m_points[i]);
                if (std::abs(Dot(m_points[i] - plane.m_middle, plane.m_axes[2])) > m_settings.m_dTolerance &&
                    place.Touches(reach)) {
                    return false;
                }
            }
            return true;
        });
    }

    /// The corners of the smallest convex shape around the points.
    void AppendOutline(const PlaneFitT& plane, std::vector<unsigned> numbers, std::vector<unsigned>& outlines) const
    {
        const auto getAlong = [&](unsigned i) { return Dot(m_points[i] - plane.m_middle, plane.m_axes[0]); };
        const auto getAcross = [&](unsigned i) { return Dot(m_points[i] - plane.m_middle, plane.m_axes[1]); };
        const auto isLeft = [&](unsigned a, unsigned b, unsigned c) {
            return (getAlong(b) - getAlong(a)) * (getAcross(c) - getAcross(a)) >
                   (getAcross(b) - getAcross(a)) * (getAlong(c) - getAlong(a));
        };
        // Sorted this way, one walk finds one side of the outline and the reversed walk the other.
        // (0,0), (0,1), (0.5,0), (1,0) and (1,1) give (0,0) and (1,0) on the way there, (1,1) and
        // (0,1) on the way back.
        std::ranges::sort(numbers, {}, [&](unsigned i) { return std::pair(getAlong(i), getAcross(i)); });
        const auto walk = [&](const auto& way) {
            // Corners of earlier patches lie before this place and must not be popped.
            const std::size_t start = outlines.size();
            for (const unsigned i : way) {
                while (outlines.size() >= start + 2 && !isLeft(outlines[outlines.size() - 2], outlines.back(), i)) {
                    outlines.pop_back();
                }
                outlines.push_back(i);
            }
            outlines.pop_back();  // the other way begins with it
        };
        walk(numbers);
        std::ranges::reverse(numbers);
        walk(numbers);
    }

    void Reduce()
    {
        constexpr std::size_t largest = 32;  // patches side by side, as one
        constexpr double neighboursReach = 2.0;

        const std::size_t count = std::min(largest, m_uPatches);
        const std::size_t groups = m_uPatches / count;
        std::vector<std::vector<unsigned>> outlines(groups);
        // Blocks of one make the first argument the number of the group. Each group fills its own
        // vector, so no lock is needed.
        ForBlocks(groups, 1, [&](std::size_t group, std::size_t) {
            m_stage.Check();
            // These nodes form the level that covers `count` patches each: 1024 patches make 32
            // groups, and group 5 is node 37 over patches 160 to 191.
            Examine(groups + group, group * count, count, outlines[group]);
        });
        // What stays whole loses its outliers, as the neighbours of each point tell.
        std::vector<char> isBeside(m_uPatches);
        for (std::size_t i = 0; i < m_uPatches; ++i) {
            if (m_isWhole[i] != 0) {
                // The reach contains the patch itself, so whole patches are marked too. The
                // assignment yields 1, which tells VisitTouching to go on.
                VisitTouching(GetReach(m_boxes[m_uPatches + i], neighboursReach),
                              [&](std::size_t other) { return isBeside[other] = 1; });
            }
        }
        std::vector<Point3DT> whole, beside, corners;
        for (std::size_t i = 0; i < m_uPatches; ++i) {
            if (isBeside[i] != 0) {
                // Flat patches near whole ones only serve as neighbours in DropOutliers; of their
                // points just the corners of the outlines are added to the result.
                std::vector<Point3DT>& kind = m_isWhole[i] != 0 ? whole : beside;
                kind.insert(kind.end(), m_points.begin() + static_cast<std::ptrdiff_t>(GetStart(i)),
                            m_points.begin() + static_cast<std::ptrdiff_t>(GetStart(i + 1)));
            }
        }
        for (const std::vector<unsigned>& group : outlines) {
            std::ranges::transform(group, std::back_inserter(corners), [this](unsigned i) { return m_points[i]; });
        }
        // The outlines hold numbers of points, so the corners had to be copied before this. The
        // swap gives the memory back before DropOutliers runs, which clear() wouldn't.
        std::vector<Point3DT>().swap(m_points);
        DropOutliers(whole, m_settings.m_uNeighbours, m_settings.m_dDeviations, m_stage, std::move(beside));
        m_points = std::move(whole);
        m_points.insert(m_points.end(), corners.begin(), corners.end());
    }

    /// The triangulation of other surfaces needs points that lie about as far apart as their neighbours: of each patch
    /// one stays, or all where it is no part of a plane, or its edge.
    void ReduceEvenly()
    {
        constexpr double border = 0.3;  // of its size, how far the neighbours' middle lies from that of the patch

        // One list per patch lets the blocks write without a lock, and the points stay unchanged
        // until every plane has been fitted.
        std::vector<std::vector<Point3DT>> kept(m_uPatches);
        ForBlocks(m_uPatches, 64, [&](std::size_t begin, std::size_t end) {
            m_stage.Check();
            std::vector<unsigned> around;
            for (std::size_t patch = begin; patch < end; ++patch) {
                const BoxT& box = m_boxes[m_uPatches + patch];
                around.clear();
                VisitTouching(GetReach(box, 0.5), [&](std::size_t other) {
                    for (std::size_t i = GetStart(other); i < GetStart(other + 1); ++i) {
                        around.push_back(static_cast<unsigned>(i));
                    }
                    return true;
                });
                const PlaneFitT plane = FitPlane(m_points, around);
                const auto first = m_points.begin() + static_cast<std::ptrdiff_t>(GetStart(patch));
                const auto last = m_points.begin() + static_cast<std::ptrdiff_t>(GetStart(patch + 1));
                const Point3DT middle = (box.m_low + box.m_high) * 0.5;
                const bool isFlat = std::all_of(first, last, [&](const Point3DT& point) {
                    return std::abs(Dot(point - plane.m_middle, plane.m_axes[2])) <= m_settings.m_dTolerance;
                });
                // At the border the neighbours lie to one side and pull their middle away, so such
                // a patch keeps all; with a diagonal of 10 the limit is 3. A patch without points
                // has NaN as its middle, from infinity minus infinity, so the comparison is false
                // and min_element gets no empty range.
                if (isFlat && Length(plane.m_middle - middle) < border * Length(box.m_high - box.m_low)) {
                    kept[patch].push_back(*std::min_element(first, last, [&](const Point3DT& a, const Point3DT& b) {
                        return Length(a - middle) < Length(b - middle);
                    }));
                } else {
                    kept[patch].assign(first, last);
                }
            }
        });
        m_points.clear();
        for (const std::vector<Point3DT>& points : kept) {
            m_points.insert(m_points.end(), points.begin(), points.end());
        }
    }

    std::vector<Point3DT>& m_points;
    const ThinningT& m_settings;
    const StageC& m_stage;
    // Has to stay declared before the two vectors, whose sizes are taken from it during
    // construction.
    std::size_t m_uPatches;
    std::vector<BoxT> m_boxes;
    // Chars and not bool, as groups write their patches at the same time and the packed bits of
    // vector<bool> would share bytes.
    std::vector<char> m_isWhole;
};

}  // namespace

// The points that stay come in a different order. After an exception the vector may already be
// reordered, turned into the plane's axes or emptied.
void ThinPoints(std::vector<Point3DT>& points, const ThinningT& settings, const StageC& stage)
{
    ThinnerC(points, settings, stage).Run();
}

}  // namespace C3D
