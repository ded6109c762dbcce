#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <optional>

namespace ODM {
class DbGenericResultC;
}

namespace ABL {

/// What a peg was set for.
struct VELLOR_EXPORT PegTargetT {
    PegTargetT() = default;
    /// @param place in the grid
    PegTargetT(const ODM::DbTechnicalPointRefC& point, const StringC& id, const SDI::PositionC& place);

    /// Also when it was moved since. Pegs from before know only its place, and a mean is a new record.
    bool IsSamePoint(const PegTargetT& other) const;

    // The record of the design; 0 for a place that no job has.
    double m_dJobTime = 0.0;  ///< when its job was made: the next design may come under the same name
    unsigned m_uRecord = 0;
    StringC m_strId;
    SDI::PositionC m_place;
};

/// Nothing for other records.
VELLOR_EXPORT std::optional<PegTargetT> FindPegTarget(const ODM::DbTechnicalPointRefC& peg);
/// For whoever is sent to a point: the one that this peg was set for, if its job has it. Else the record itself.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPointOfPeg(const ODM::DbTechnicalPointRefC& record);
/// With the way from there to the peg.
/// @param peg in the grid
VELLOR_EXPORT void WritePegTarget(ODM::DbGenericResultC& result, const PegTargetT& target, const SDI::PositionC& peg);

/// Before a peg is deleted: its point is to be staked again, unless another one stands there. Inside the caller's
/// transaction.
void ReleasePegTarget(const ODM::DbTechnicalPointRefC& peg);
/// After a peg got another id: so corrects himself who stood at another point than the one that was shown. Inside the
/// caller's transaction.
void RenewPegTarget(const ODM::DbTechnicalPointRefC& peg);

}  // namespace ABL
