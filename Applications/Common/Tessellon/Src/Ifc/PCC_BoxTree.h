#pragma once

#include "PCC_Point.h"

#include <vector>

namespace PCC {

/// Many boxes, halved again and again, so that a search looks at few of them.
class BoxTree {
public:
    struct BoxT {
        Point m_minimum{NOT_SET, NOT_SET, NOT_SET};
        Point m_maximum{-NOT_SET, -NOT_SET, -NOT_SET};

        void Add(const Point& point);
        /// Of the distance to the point; 0 inside.
        double GetSquare(const Point& point) const;
        /// Whether the way straight up from the point meets the box.
        bool IsAbove(const Point& point) const;
    };

    BoxTree() = default;
    explicit BoxTree(const std::vector<BoxT>& boxes);

    /// Calls look(number) for some boxes that lie near the point.
    template <class LookT>
    void VisitNearby(const Point& point, const LookT& look) const
    {
        if (m_nodes.empty()) {
            return;
        }
        unsigned place = 0;
        while (m_nodes[place].m_uBegin == m_nodes[place].m_uEnd) {
            const unsigned first = place + 1;
            const unsigned second = m_nodes[first].m_uNext;
            const bool isFirst = m_nodes[first].m_box.GetSquare(point) <= m_nodes[second].m_box.GetSquare(point);
            place = isFirst ? first : second;
        }
        Visit(m_nodes[place], look);
    }

    /// Calls look(number) for all boxes but those that lie in a larger one that isn't wanted.
    template <class WantT, class LookT>
    void Visit(const WantT& isWanted, const LookT& look) const
    {
        for (unsigned place = 0; place < m_nodes.size();) {
            const NodeT& node = m_nodes[place];
            if (isWanted(node.m_box)) {
                Visit(node, look);
                ++place;
            } else {
                place = node.m_uNext;
            }
        }
    }

private:
    /// Its halves follow it.
    struct NodeT {
        BoxT m_box;
        unsigned m_uNext;   ///< place behind both halves
        unsigned m_uBegin;  ///< of its numbers; none when it is halved
        unsigned m_uEnd;
    };

    template <class LookT>
    void Visit(const NodeT& node, const LookT& look) const
    {
        for (unsigned i = node.m_uBegin; i < node.m_uEnd; ++i) {
            look(m_numbers[i]);
        }
    }

    void AddNode(const std::vector<BoxT>& boxes, unsigned begin, unsigned end);

    std::vector<NodeT> m_nodes;
    std::vector<unsigned> m_numbers;
};

}  // namespace PCC
