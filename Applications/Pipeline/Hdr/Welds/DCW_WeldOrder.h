#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <cstddef>
#include <vector>

namespace DCW {

/// A weld with the joints that it connects, or a loose end with its only one in both places. Empty for none.
struct WeldT {
    StringC m_strJointBehind;
    StringC m_strJointAhead;
    StringC m_strLocation = {};  ///< joints of one name at two places are two joints
    bool m_bLooseEnd = false;
};

/// Welds as they follow each other along the pipe.
struct WeldOrderT {
    struct PlaceT {
        std::size_t m_uWeld;
        int m_iSection = 0;    ///< of welds that share their joints, from 1; 0 for one that stands alone
        bool m_bValid = true;  ///< false when a joint is missing, or taken by another weld
        // As far as the pipe goes on there: a loose end has one of them at most once another weld is found.
        StringC m_strJointBehind;
        StringC m_strJointAhead;
    };
    struct ConflictT {
        std::size_t m_uFirst;
        std::size_t m_uSecond;  ///< which is not valid therefore
        bool m_bAhead;          ///< which joint both have
    };

    std::vector<PlaceT> m_places;
    std::vector<ConflictT> m_conflicts;
    int m_iSections = 0;
};

/// The order in which they were stored decides about conflicts and about which section comes first.
VELLOR_EXPORT WeldOrderT OrderWelds(const std::vector<WeldT>& welds);

/// The welds at the other ends of the joints; -1 for none. A joint that is welded there already has none, because the
/// new weld replaces or doubles one.
struct NeighboursT {
    int m_iBehind = -1;
    int m_iAhead = -1;
};
VELLOR_EXPORT NeighboursT FindNeighbours(const std::vector<WeldT>& welds, const WeldT& weld);

}  // namespace DCW
