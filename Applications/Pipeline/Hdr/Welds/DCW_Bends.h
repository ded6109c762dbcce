#pragma once

#include "API_Export.h"
#include "GMP_Point3D.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>
#include <vector>

namespace DCW {

class PipelineModelC;

/// What was measured along a bend, in its order: a point may have been measured again.
struct BendT {
    StringC m_strItemId;
    std::vector<ODM::DbTechnicalPointRefC> m_points;
};

// They throw ODM::DbErrorC; what writes runs inside the caller's transaction.

VELLOR_EXPORT std::vector<BendT> ReadBends(const PipelineModelC& model);
/// Each point once, at its mean.
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> GetRows(const std::vector<ODM::DbTechnicalPointRefC>& measured);
/// False when a point has to stay.
VELLOR_EXPORT bool DeleteBendPoints(const std::vector<ODM::DbTechnicalPointRefC>& points);
VELLOR_EXPORT std::vector<ODM::DbTechnicalPointRefC> FindBendPoints(const PipelineModelC& model, const StringC& itemId);
/// The points follow the new id of their bend.
VELLOR_EXPORT void UpdateBendPoints(const PipelineModelC& model, const StringC& from, const StringC& to);

/// How the pipe runs through a bend: from the weld behind it to the one ahead, whichever way its points were measured.
VELLOR_EXPORT std::vector<GMP::Point3DC> ArrangeBend(std::vector<GMP::Point3DC> points,
                                                     const std::optional<GMP::Point3DC>& behind,
                                                     const std::optional<GMP::Point3DC>& ahead);

}  // namespace DCW
