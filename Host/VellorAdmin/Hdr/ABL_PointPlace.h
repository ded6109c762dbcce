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

// Which record of a point counts? An id has many: typed, measured, averaged, staked, watched. The table at
// ODM::DbTechnicalPointC::PurposeT has their order. Each of the first three finds the record that says where the point
// is, for whoever knows no more than that.

/// For whoever has its id; null for a new or hidden one.
/// @param leftOut don't count
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPlace(const ODM::DbAbstractPointRefC& id,
                                                  const std::vector<ODM::DbTechnicalPointRefC>& leftOut = {});
/// For whoever has a row of a list of things, such as items. What was measured elsewhere than the id was known to be,
/// after a question, is a thing of its own, and so is a peg: lamp 1 isn't where peg 1 is.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPlaceOfRow(const ODM::DbTechnicalPointRefC& record);
/// For whoever taps a dot to go there. A peg stands for the point that it was set for. A levelled height is meant
/// itself. Lists and boxes of points answer with this for the chosen row.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPlaceOfTap(const ODM::DbTechnicalPointRefC& record);

/// The mean that the job keeps of the measurements of this id; null without one.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id);
/// The newest measurement that says where the point is; null without one.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindLastMeasurement(const ODM::DbAbstractPointRefC& id);
/// For a measured record its mean, when there is one, else the record itself.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindMeanOrSelf(const ODM::DbTechnicalPointRefC& record);

/// Where this record has the point. A height that was typed without coordinates stays the point's, whatever was
/// measured there. Where it lacks one, a levelled one counts.
/// @param measured what stands there: its height counts where nothing else has one, for plans have none
VELLOR_EXPORT SDI::PositionC GetPlace(const ODM::DbTechnicalPointRefC& record,
                                      const ODM::DbTechnicalPointRefC& measured = {});
/// What was measured at this place, for whoever needs the height that a plan lacks; null without it.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindMeasuredAt(const ODM::DbTechnicalPointRefC& place);

/// What records were stored for that can serve as a design. Where nothing is given for a thing, such as a track or a
/// column, what was measured for it does; beside something given it says how things stand, not how they should.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointC::PurposeT> GetDesignPurposes();
/// Those of given points alone: in the job that is measured into what was typed or sent, in others all of them.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointC::PurposeT> GetGivenPurposes(const ODM::DbDatabaseC* job);
/// Whether this record is a given one. A column's centre is as measured as its corners.
VELLOR_EXPORT bool IsGiven(const ODM::DbTechnicalPointRefC& record);

/// Whether its coordinates follow from other points, such as a column's centre from its corners. As soon as one of
/// these is gone, they count as they are stored.
VELLOR_EXPORT bool IsComputed(const ODM::DbTechnicalPointRefC& record);

/// Whether other coordinates were typed for what was measured: it is no longer at another point's place, nor where its
/// own results belong.
VELLOR_EXPORT bool IsTypedOver(const ODM::DbTechnicalPointRefC& record);
/// Of a measured position, so that it is.
void MarkTypedOver(SDI::PositionC& position);

/// The points of this id that nobody has measured.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindTyped(const ODM::DbAbstractPointRefC& id);

/// What a measurement may lie off the point's place without a question, metres in plan and in height.
constexpr double FAR_FROM_MEAN = 0.05;
/// What has a point's id and lies no farther from it, metres, is the same thing: another design may have the same ids.
constexpr double BESIDE_IT = 1.0;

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

}  // namespace ABL
