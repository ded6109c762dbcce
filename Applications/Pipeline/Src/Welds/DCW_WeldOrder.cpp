/*
 * Works out how welds follow each other in the pipe from the joint ids alone. A weld runs from its
 * joint behind to its joint ahead, and two welds are neighbours when the joint ahead of one is the
 * joint behind of the other at the same location. The sorter enters welds, then loose ends, into a
 * table of joints and follows it from start to end of each section. FindNeighbours answers the
 * same question for a single weld without sorting.
 */
#include "DCW_WeldOrder.h"

#include "TLY_ItemId.h"

#include <map>
#include <optional>
#include <utility>

namespace DCW {
namespace {

using JointT = std::pair<std::wstring, std::wstring>;  ///< location and id, in the letters of all spellings

struct EndsT {
    std::optional<std::size_t> m_start;  ///< the weld that has the joint ahead
    std::optional<std::size_t> m_end;    ///< the one that has it behind
};

// Meant for one run, as Sort moves the result out. The states point into m_joints, which works
// because a std::map does not move its entries when others are added.
class WeldSorterC {
public:
    explicit WeldSorterC(const std::vector<WeldT>& welds) : m_welds(welds), m_states(welds.size()) {}

    WeldOrderT Sort()
    {
        for (std::size_t i = 0; i < m_welds.size(); ++i) {
            if (!m_welds[i].m_bLooseEnd) {
                PlaceWeld(i);
            }
        }
        // They take what the welds have left.
        for (std::size_t i = 0; i < m_welds.size(); ++i) {
            if (m_welds[i].m_bLooseEnd) {
                PlaceLooseEnd(i);
            }
        }
        // Sections get their numbers in the order in which their first stored members turn up,
        // wherever in the section these lie.
        for (std::size_t i = 0; i < m_welds.size(); ++i) {
            if (m_states[i].m_bValid && !m_states[i].m_bListed) {
                ListSection(FindStart(i));
            }
        }
        // Invalid welds go to the end without a section, so the result still has one place for
        // each weld given.
        for (std::size_t i = 0; i < m_welds.size(); ++i) {
            if (!m_states[i].m_bValid) {
                m_order.m_places.push_back({i, 0, false, m_welds[i].m_strJointBehind, m_welds[i].m_strJointAhead});
            }
        }
        return std::move(m_order);
    }

private:
    struct StateT {
        bool m_bValid = true;
        bool m_bListed = false;
        EndsT* m_pBehind = nullptr;  ///< of the joint behind; null when nothing can follow there
        EndsT* m_pAhead = nullptr;
    };

    // Creates an empty entry for a joint not met before. With the location in the key, joints of
    // the same name at two locations stay apart.
    EndsT& GetEnds(const WeldT& weld, const StringC& joint)
    {
        return m_joints[{TLY::FoldItemId(weld.m_strLocation), TLY::FoldItemId(joint)}];
    }

    // The weld stored first keeps a joint. With weld 0 from A to B and weld 1 from A to C, A
    // already has its end, so weld 1 becomes invalid with the conflict {0, 1, false}, and C stays
    // free for others.
    void PlaceWeld(std::size_t index)
    {
        const WeldT& weld = m_welds[index];
        StateT& state = m_states[index];
        if (weld.m_strJointBehind.IsEmpty() || weld.m_strJointAhead.IsEmpty() ||
            TLY::FoldItemId(weld.m_strJointBehind) == TLY::FoldItemId(weld.m_strJointAhead)) {
            state.m_bValid = false;
            return;
        }
        EndsT& behind = GetEnds(weld, weld.m_strJointBehind);
        EndsT& ahead = GetEnds(weld, weld.m_strJointAhead);
        if (behind.m_end || ahead.m_start) {
            state.m_bValid = false;
            // If both sides are taken, only the one behind is reported.
            m_order.m_conflicts.push_back({behind.m_end ? *behind.m_end : *ahead.m_start, index, !behind.m_end});
            return;
        }
        behind.m_end = ahead.m_start = index;
        state.m_pBehind = &behind;
        state.m_pAhead = &ahead;
    }

    // Takes whichever side of its joint is free. After weld 0 from A to B, a loose end on B
    // follows the weld, and one on A comes before it.
    void PlaceLooseEnd(std::size_t index)
    {
        const WeldT& looseEnd = m_welds[index];
        StateT& state = m_states[index];
        if (looseEnd.m_strJointBehind.IsEmpty()) {
            state.m_bValid = false;
            return;
        }
        EndsT& joint = GetEnds(looseEnd, looseEnd.m_strJointBehind);
        if (!joint.m_end) {
            joint.m_end = index;
            state.m_pBehind = &joint;
        } else if (!joint.m_start) {
            joint.m_start = index;
            state.m_pAhead = &joint;
        } else {
            state.m_bValid = false;  // welded on both sides meanwhile
        }
    }

    std::optional<std::size_t> GetPrevious(std::size_t index) const
    {
        const EndsT* joint = m_states[index].m_pBehind;
        return joint != nullptr ? joint->m_start : std::nullopt;
    }

    std::optional<std::size_t> GetNext(std::size_t index) const
    {
        const EndsT* joint = m_states[index].m_pAhead;
        return joint != nullptr ? joint->m_end : std::nullopt;
    }

    /// A ring begins with its weld that was stored first.
    std::size_t FindStart(std::size_t index) const
    {
        // Goes back until there is no previous weld or the walk is about to return to index. In a
        // ring 0, 1, 2 it stops at 1, which still has a previous weld, so 0 is returned.
        std::size_t start = index;
        for (auto previous = GetPrevious(start); previous && *previous != index; previous = GetPrevious(start)) {
            start = *previous;
        }
        return GetPrevious(start) ? index : start;
    }

    // Follows the joints from the start and stops at a listed weld, which closes a ring. A weld
    // without a next one gets section 0 and is not counted, though it stays valid.
    void ListSection(std::size_t start)
    {
        const int section = GetNext(start) ? ++m_order.m_iSections : 0;
        for (std::optional<std::size_t> weld = start; weld && !m_states[*weld].m_bListed; weld = GetNext(*weld)) {
            StateT& state = m_states[*weld];
            state.m_bListed = true;
            WeldOrderT::PlaceT place{*weld, section, true, m_welds[*weld].m_strJointBehind,
                                     m_welds[*weld].m_strJointAhead};
            // A loose end carries its id on both sides. In a section the side away from the pipe
            // is emptied, so that it does not look as if the joint went on there.
            if (m_welds[*weld].m_bLooseEnd && section > 0) {
                (state.m_pBehind != nullptr ? place.m_strJointAhead : place.m_strJointBehind) = StringC();
            }
            m_order.m_places.push_back(place);
        }
    }

    const std::vector<WeldT>& m_welds;
    std::vector<StateT> m_states;
    std::map<JointT, EndsT> m_joints;
    WeldOrderT m_order;
};

}  // namespace

WeldOrderT OrderWelds(const std::vector<WeldT>& welds)
{
    return WeldSorterC(welds).Sort();
}

// Gives indices into welds, negative where there is no neighbour. The weld itself must not be
// among them, since its own joints would count as a conflict.
NeighboursT FindNeighbours(const std::vector<WeldT>& welds, const WeldT& weld)
{
    NeighboursT neighbours;
    const std::wstring location = TLY::FoldItemId(weld.m_strLocation);
    const std::wstring behind = TLY::FoldItemId(weld.m_strJointBehind);
    const std::wstring ahead = TLY::FoldItemId(weld.m_strJointAhead);
    for (int i = 0; i < static_cast<int>(welds.size()); ++i) {
        const WeldT& other = welds[static_cast<std::size_t>(i)];
        if (TLY::FoldItemId(other.m_strLocation) != location || (other.m_bLooseEnd && weld.m_bLooseEnd)) {
            continue;
        }
        const std::wstring otherBehind = TLY::FoldItemId(other.m_strJointBehind);
        const std::wstring otherAhead = TLY::FoldItemId(other.m_strJointAhead);
        const bool endsBehind = !behind.empty() && otherBehind == behind;
        const bool startsAhead = !ahead.empty() && otherAhead == ahead;
        // Two welds cannot have the same joint behind or the same joint ahead, so there is no
        // valid place and no neighbours. Loose ends are exempt, because their one id stands on
        // both sides.
        if (!weld.m_bLooseEnd && !other.m_bLooseEnd && (endsBehind || startsAhead)) {
            return {};
        }
        // A weld at the far end counts more than the loose end that was there before.
        const auto take = [&](int& neighbour) {
            if (neighbour < 0 || !other.m_bLooseEnd) {
                neighbour = i;
            }
        };
        // For a weld from B to C, one from A to B is behind and one from C to D is ahead.
        if (!behind.empty() && otherAhead == behind) {
            take(neighbours.m_iBehind);
        }
        if (!ahead.empty() && otherBehind == ahead) {
            take(neighbours.m_iAhead);
        }
    }
    // A loose end between two neighbours is no longer open and gets none.
    const bool isWeldedOnBothSides = weld.m_bLooseEnd && neighbours.m_iBehind >= 0 && neighbours.m_iAhead >= 0;
    return isWeldedOnBothSides ? NeighboursT() : neighbours;
}

}  // namespace DCW
