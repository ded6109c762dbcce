/*
 * Builds a tree with eight children per node over the triangles of a mesh, laid out for measuring
 * eight boxes or triangles at once. The constructor finds the middle of the surface, has Sort
 * bring neighbouring triangles together, fills the leaves relative to that middle and has Build
 * put nodes over them. Sort and Build don't pass each other their ranges: they agree because both
 * derive them from GetPart, so a change there affects both. Leaves are filled in parallel, whereas
 * Build appends the nodes one after another.
 */
#include "C3D_TriangleTree.h"

#include "C3D_Mesh.h"
#include "C3D_Parallel.h"
#include "C3D_Vector.h"

#include <algorithm>
#include <cmath>
#include <future>

namespace C3D {

struct TriangleTreeC::BuilderT {
    struct MiddleT {
        // Sum of the corners, thus three times the centroid; only comparisons along an axis use
        // it, so the factor doesn't matter.
        float m_values[3];
        unsigned m_uTriangle;
    };
    struct BoxT {
        float m_min[3] = {INFINITY, INFINITY, INFINITY};
        float m_max[3] = {-INFINITY, -INFINITY, -INFINITY};
    };

    TriangleTreeC& m_tree;
    std::vector<MiddleT> m_middles;

    /// Halves again and again across the longest side; every leaf but the last is full.
    void Sort(std::size_t begin, std::size_t end)
    {
        constexpr std::size_t worthAThread = 20000;
        if (end - begin <= WIDTH) {
            return;
        }
        BoxT box;
        for (std::size_t i = begin; i < end; ++i) {
            for (int axis = 0; axis < 3; ++axis) {
                box.m_min[axis] = std::min(box.m_min[axis], m_middles[i].m_values[axis]);
                box.m_max[axis] = std::max(box.m_max[axis], m_middles[i].m_values[axis]);
            }
        }
        int axis = 0;
        for (int other = 1; other < 3; ++other) {
            axis = box.m_max[other] - box.m_min[other] > box.m_max[axis] - box.m_min[axis] ? other : axis;
        }
        const std::size_t middle = GetMiddle(begin, end);
        // Ties go by the number of the triangle, so it is settled which half each one belongs to
        // even where middles coincide.
        std::nth_element(m_middles.begin() + static_cast<long>(begin), m_middles.begin() + static_cast<long>(middle),
                         m_middles.begin() + static_cast<long>(end), [axis](const MiddleT& a, const MiddleT& b) {
                             return a.m_values[axis] != b.m_values[axis] ? a.m_values[axis] < b.m_values[axis]
                                                                         : a.m_uTriangle < b.m_uTriangle;
                         });
        if (end - begin > worthAThread) {
            // The future's destructor waits at the end of this block, so both halves are done when
            // Sort returns. Without a name it would wait at once and nothing would run side by
            // side.
            const auto other = std::async(std::launch::async, [=, this] { Sort(begin, middle); });
            Sort(middle, end);
        } else {
            Sort(begin, middle);
            Sort(middle, end);
        }
    }

    /// How many triangles a child of a node over so many holds, for all nodes but the last of each level to be full.
    static std::size_t GetPart(std::size_t triangles)
    {
        // For 100 triangles 8 * 8 is too few and 64 * 8 enough, so the children hold 64 and 36.
        std::size_t part = WIDTH;
        while (part * WIDTH < triangles) {
            part *= WIDTH;
        }
        return part;
    }

    // Rounds the first half up to whole children: 100 triangles are split after 64, and the 36
    // that remain after 24. More than WIDTH triangles make at least two parts, so neither half is
    // empty.
    static std::size_t GetMiddle(std::size_t begin, std::size_t end)
    {
        const std::size_t part = GetPart(end - begin);
        const std::size_t parts = (end - begin + part - 1) / part;
        return begin + (parts + 1) / 2 * part;
    }

    BoxT FillLeaf(std::size_t leaf)
    {
        BoxT box;
        LeafT& own = m_tree.m_leaves[leaf];
        for (unsigned i = 0; i < WIDTH; ++i) {
            const std::size_t place = leaf * WIDTH + i;
            // Only the last leaf has free places, and never its first. One NaN is enough, as it
            // spreads to the distance, and the comparisons in the search that would make the place
            // a candidate are then false.
            if (place >= m_tree.m_order.size()) {
                own.m_a[0][i] = NAN;  // as far away as nothing else
                continue;
            }
            Point3DT corners[3];
            for (int corner = 0; corner < 3; ++corner) {
                corners[corner] = m_tree.m_mesh.GetCorner(m_tree.m_order[place], corner) - m_tree.m_middle;
            }
            const auto set = [&](int axis, double a, double b, double c) {
                own.m_a[axis][i] = static_cast<float>(a);
                // Subtracted in double precision, so a side is rounded once and not taken from
                // rounded corners.
                own.m_ab[axis][i] = static_cast<float>(b - a);
                own.m_ac[axis][i] = static_cast<float>(c - a);
                box.m_min[axis] = std::min(box.m_min[axis], static_cast<float>(std::min({a, b, c})));
                box.m_max[axis] = std::max(box.m_max[axis], static_cast<float>(std::max({a, b, c})));
            };
            set(0, corners[0].x, corners[1].x, corners[2].x);
            set(1, corners[0].y, corners[1].y, corners[2].y);
            set(2, corners[0].z, corners[1].z, corners[2].z);
        }
        return box;
    }

    /// Gives the box around the triangles; `child` gets the place of their node or leaf.
    BoxT Build(std::size_t begin, std::size_t end, const std::vector<BoxT>& leaves, unsigned& child)
    {
        // Every range begins at a multiple of WIDTH, so the division gives the leaf exactly.
        if (end - begin <= WIDTH) {
            child = static_cast<unsigned>(begin / WIDTH) | LEAF;
            return leaves[begin / WIDTH];
        }
        const std::size_t part = GetPart(end - begin);
        child = static_cast<unsigned>(m_tree.m_nodes.size());
        m_tree.m_nodes.emplace_back();
        BoxT all;
        for (unsigned i = 0; i < WIDTH; ++i) {
            unsigned place = 0;
            const std::size_t start = begin + i * part;
            // Children beyond the end get an inside-out box, by which the searches skip them;
            // their place 0 would otherwise lead back to the root.
            const BoxT box = start < end ? Build(start, std::min(start + part, end), leaves, place) : BoxT();
            // Fetched only after the call, which may have grown m_nodes and moved its nodes.
            NodeT& node = m_tree.m_nodes[child];
            node.m_children[i] = place;
            for (int axis = 0; axis < 3; ++axis) {
                node.m_min[axis][i] = box.m_min[axis];
                node.m_max[axis][i] = box.m_max[axis];
                all.m_min[axis] = std::min(all.m_min[axis], box.m_min[axis]);
                all.m_max[axis] = std::max(all.m_max[axis], box.m_max[axis]);
            }
        }
        return all;
    }
};

TriangleTreeC::TriangleTreeC(const MeshC& mesh) : m_mesh(mesh), m_order(mesh.m_triangles.size())
{
    if (m_order.empty()) {
        return;
    }
    Point3DT low = mesh.GetCorner(0, 0);
    Point3DT high = low;
    for (const Point3DT& vertex : mesh.m_vertices) {
        low = {std::min(low.x, vertex.x), std::min(low.y, vertex.y), std::min(low.z, vertex.z)};
        high = {std::max(high.x, vertex.x), std::max(high.y, vertex.y), std::max(high.z, vertex.z)};
    }
    m_middle = (low + high) * 0.5;
    // Half the longest side; the search scales its allowance for rounding with it.
    m_dSize = std::max({high.x - low.x, high.y - low.y, high.z - low.z}) / 2.0;

    constexpr std::size_t block = 10000;
    BuilderT builder{*this, std::vector<BuilderT::MiddleT>(m_order.size())};
    ForBlocks(m_order.size(), block, [&](std::size_t begin, std::size_t end) {
        for (std::size_t i = begin; i < end; ++i) {
            const auto triangle = static_cast<unsigned>(i);
            const Point3DT sum = mesh.GetCorner(triangle, 0) + mesh.GetCorner(triangle, 1) +
                                 mesh.GetCorner(triangle, 2) - m_middle * 3.0;
            builder.m_middles[i] = {{static_cast<float>(sum.x), static_cast<float>(sum.y), static_cast<float>(sum.z)},
                                    triangle};
        }
    });
    builder.Sort(0, m_order.size());

    m_leaves.resize((m_order.size() + WIDTH - 1) / WIDTH);
    std::vector<BuilderT::BoxT> boxes(m_leaves.size());
    ForBlocks(m_leaves.size(), block / WIDTH, [&](std::size_t begin, std::size_t end) {
        for (std::size_t leaf = begin; leaf < end; ++leaf) {
            // FillLeaf reads m_order, so the places of this leaf are set first.
            for (std::size_t i = leaf * WIDTH; i < std::min((leaf + 1) * WIDTH, m_order.size()); ++i) {
                m_order[i] = builder.m_middles[i].m_uTriangle;
            }
            boxes[leaf] = builder.FillLeaf(leaf);
        }
    });
    // The root's place needn't be kept: the first node added is number 0, and up to eight
    // triangles make no node, just leaf 0.
    unsigned root = 0;
    builder.Build(0, m_order.size(), boxes, root);
}

}  // namespace C3D
