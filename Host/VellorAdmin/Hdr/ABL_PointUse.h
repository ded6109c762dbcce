#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_DbTechnicalPoint.h"

namespace SDI {
class PositionC;
}

namespace ABL {

/// What an application says about the points that its results stand on. Kept in the application record of the job, so
/// that whoever deletes such a point reads it also while the application doesn't run. To be written after the record's
/// own fields.
class VELLOR_EXPORT PointUseAccessorC : public ODM::DbGenericResultAccessorC {
public:
    /// A sentence such as: The monitoring set "North" measures it. Without one the name that the user gave the record.
    StringC GetText() const { return GetTextValue("_UseText"); }
    void SetText(const StringC& sentence) { SetValue("_UseText", sentence); }
    /// The point can't be deleted while it has such a result.
    bool IsKeeping() const { return GetIntegerValue("_UseKeeps") != 0; }
    void SetKeeping(bool on) { SetValue("_UseKeeps", on); }
};

/// False, after telling why, for a point that has to stay because of what stands on it.
VELLOR_EXPORT bool CanDeletePoint(const ODM::DbTechnicalPointRefC& point);
/// Asks before a point is deleted that the user has chosen. The question names the job, the point's class, its place,
/// its notes and what stands on it. False also for a point that has to stay.
/// @param more a sentence on what else the caller deletes with it
VELLOR_EXPORT bool ConfirmDeletePoint(const ODM::DbTechnicalPointRefC& point, const StringC& more = StringC());
/// The same before DeleteRow(): says how many measurements go with a mean, and minds what stands on each of them.
VELLOR_EXPORT bool ConfirmDeleteRow(const ODM::DbTechnicalPointRefC& record, const StringC& more = StringC());
/// Asks before the point gets other coordinates, when something stands on it.
VELLOR_EXPORT bool ConfirmMovePoint(const ODM::DbTechnicalPointRefC& point);
/// Coordinates that were typed or sent for a point. Who has staked it elsewhere has to stake it again. Inside the
/// caller's transaction.
VELLOR_EXPORT void MovePoint(const ODM::DbTechnicalPointRefC& point, const SDI::PositionC& position);

}  // namespace ABL
