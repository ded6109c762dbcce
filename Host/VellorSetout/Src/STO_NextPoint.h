#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <vector>

namespace STO {

/// The points that may be staked after another one: given ones. Who stakes what he has measured goes on with such
/// points, too, and so does who has nothing else.
class NextPointsC {
public:
    /// @param target the present one, or null
    /// @param onlyUnstaked without those that have a peg
    NextPointsC(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& target, bool onlyUnstaked);

    /// Of the job, in the order of their times. There may be hundreds of thousands.
    std::vector<ODM::DbTechnicalPointRefC> Read() const;
    /// Whether this record is one of them, and has the place of its point.
    bool Contains(const ODM::DbTechnicalPointRefC& record) const;
    /// The nearest in plan; null when there is none.
    ODM::DbTechnicalPointRefC FindNearest(const SDI::PositionC& position) const;

private:
    ODM::DbDatabaseC* m_pJob;
    unsigned m_uWithoutFlags;
    std::vector<ODM::DbTechnicalPointC::PurposeT> m_purposes;
};

}  // namespace STO
