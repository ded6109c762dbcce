#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>
#include <vector>

namespace SDI {
class PositionC;
}

namespace ABL {

// A point id has many records. Which of them counts follows from what each was stored for, its purpose. What was
// measured to know the point is averaged: the mean is a record of its own, and the notes of the point hang on it.

/// What a measurement may lie off those before without a question, metres in plan and in height.
constexpr double FAR_FROM_MEAN = 0.05;

/// The mean that the job keeps of the measurements of this id; null without one.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id);
/// The newest measurement that says where the point is; null without one.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindLastMeasurement(const ODM::DbAbstractPointRefC& id);
/// The record whose coordinates the point has: for a measured one the mean, when there is one, else the record itself.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindCountingRecord(const ODM::DbTechnicalPointRefC& record);
/// The same, and brings along the notes that still hang on measurements, in jobs from before. Inside the caller's
/// transaction.
VELLOR_EXPORT ODM::DbTechnicalPointRefC MoveToCountingRecord(const ODM::DbTechnicalPointRefC& record);

/// The record that says where the point is, for whoever knows its id alone; null for a new or hidden id. What is known
/// counts first, then a station, then what was measured to know the point, then a peg, what the office has measured,
/// and a run.
/// @param leftOut don't count
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPlace(const ODM::DbAbstractPointRefC& id,
                                                  const std::vector<ODM::DbTechnicalPointRefC>& leftOut = {});
/// The same for whoever has a row of a list in hand, such as an item: what was measured elsewhere than the id was known
/// to be, after a question, is a thing of its own. So is a peg.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPlaceOfRow(const ODM::DbTechnicalPointRefC& record);
/// The same for whoever has chosen a row or a dot to go to it: a peg stands for the point that it was set for. A
/// levelled height is meant itself.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindChosen(const ODM::DbTechnicalPointRefC& record);

/// What was stored at the place of this point without being measured itself, such as more signs on a pole.
VELLOR_EXPORT std::vector<StringC> FindItemsAt(const ODM::DbAbstractPointRefC& id);

/// What records were stored for that can serve as a design. Where nothing is given for a thing, such as a track or a
/// column, what was measured for it does; beside something given it says how things stand, not how they should.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointC::PurposeT> GetDesignPurposes();
/// Those of given points alone: in the job that is measured into what was typed or sent, in others all of them.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointC::PurposeT> GetGivenPurposes(const ODM::DbDatabaseC* job);
/// Whether this record is a given one. A column's centre is as measured as its corners.
VELLOR_EXPORT bool IsGiven(const ODM::DbTechnicalPointRefC& record);

/// Where this record has the point. A height that was typed without coordinates stays the point's, whatever was
/// measured there. Where it lacks one, a levelled one counts.
VELLOR_EXPORT SDI::PositionC GetPlace(const ODM::DbTechnicalPointRefC& record);

/// The points of this id that nobody has measured.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id);

/// Metres in plan or in height, whichever is more. Of two places in the same coordinate system.
VELLOR_EXPORT double GetSeparation(const SDI::PositionC& one, const SDI::PositionC& other);

/// For GUI::Ask().
struct QuestionT {
    int m_iNumber;
    StringC m_strText;
};
/// What to ask before something is stored that lies elsewhere than the point of this id: a wrong id would merge two
/// places. Nothing where somebody has agreed to that before.
/// @param purpose what is stored: a point is averaged with those before, a peg and what the office has measured take
///                the place of the old one
/// @param replaced don't count
/// @param better of those gives way only after a question
VELLOR_EXPORT std::optional<QuestionT> FindPlaceQuestion(const StringC& pointId, const SDI::PositionC& position,
                                                         ODM::DbTechnicalPointC::PurposeT purpose,
                                                         const std::vector<ODM::DbTechnicalPointRefC>& replaced = {},
                                                         const ODM::DbTechnicalPointRefC& better = {});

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
/// left. Of a single one there is none: it gets back what hangs on the mean. What stands there follows.
VELLOR_EXPORT void RenewPointMean(const ODM::DbAbstractPointRefC& id);
/// After the job has got another coordinate system: what the receiver has measured follows it.
VELLOR_EXPORT void RenewReceiverMeans(ODM::DbDatabaseC* job);
/// To be called before a mean is deleted.
VELLOR_EXPORT void GiveBackNotes(const ODM::DbTechnicalPointRefC& mean);

/// All that stand behind one row of a list: a mean, then its measurements; else mostly the record alone.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindRecordsOfRow(const ODM::DbTechnicalPointRefC& record);
/// Deletes a mean with its measurements, else the record. For lists in which a row is a thing, not a measurement.
VELLOR_EXPORT bool DeleteRow(const ODM::DbTechnicalPointRefC& record);

/// A new id for this record and not for others of its old one, each of which is a row of its own in lists. A mean takes
/// its measurements along. The id must be free: whatever has it is hidden.
VELLOR_EXPORT void SetPointId(const ODM::DbTechnicalPointRefC& record, const StringC& pointId);

}  // namespace ABL
