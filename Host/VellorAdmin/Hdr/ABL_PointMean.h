#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace ABL {

// What was measured to know a point is averaged. The mean is a record of its own: the notes of the point hang on it,
// and with them item ids, until a single measurement is left. What was stored at the point's place without being
// measured itself, such as more signs on a pole, goes where the point is.

/// FindMeanOrSelf, which brings along the notes that still hang on measurements, in jobs from before. Inside the
/// caller's transaction.
VELLOR_EXPORT ODM::DbTechnicalPointRefC MoveNotesToMean(const ODM::DbTechnicalPointRefC& record);

struct PointMeanT {
    ODM::DbTechnicalPointRefC m_record;  ///< null for what was measured once
    int m_iMeasurements = 0;
    int m_iInMean = 0;         ///< the others have no place in the same coordinate system
    double m_dFarthest = 0.0;  ///< measurement from the mean
};
/// To be called when a point was measured, inside a transaction. Empty for what no mean is made of.
VELLOR_EXPORT PointMeanT StorePointMean(const ODM::DbTechnicalPointRefC& measured);
/// The measured ones of these points are hidden, and what was noted for them goes to the new one. Inside the caller's
/// transaction.
VELLOR_EXPORT void TakePlaceOf(const std::vector<ODM::DbTechnicalPointRefC>& former,
                               const ODM::DbTechnicalPointRefC& measured);
/// To be called when records of this id were deleted, moved or got another one: the mean of the measurements that are
/// left. What stands there follows.
VELLOR_EXPORT void RenewPointMean(const ODM::DbAbstractPointRefC& id);
/// After the job has got another coordinate system: what the receiver has measured follows it.
VELLOR_EXPORT void RenewReceiverMeans(ODM::DbDatabaseC* job);
/// What stands at the place of this point without being measured itself, also at another such item: a piece is where
/// its joint is, and that one perhaps at a weld.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindItemsAt(const ODM::DbAbstractPointRefC& id);

/// Deletes this record alone: a mean goes, and comes back with the next measurement. Inside the caller's transaction.
void DeleteRecord(const ODM::DbTechnicalPointRefC& record);
/// All that stand behind one row of a list: a mean, then its measurements; else mostly the record alone.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindRecordsOfRow(const ODM::DbTechnicalPointRefC& record);
/// Deletes a mean with its measurements, else the record. For lists in which a row is a thing, not a measurement.
VELLOR_EXPORT bool DeleteRow(const ODM::DbTechnicalPointRefC& record);

/// A new id for this record and not for others of its old one, each of which is a row of its own in lists. A mean takes
/// its measurements along. The id must be free: whatever has it is hidden.
VELLOR_EXPORT void SetPointId(const ODM::DbTechnicalPointRefC& record, const StringC& pointId);

}  // namespace ABL
