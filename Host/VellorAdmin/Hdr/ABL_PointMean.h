#pragma once

#include "API_Export.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace SDI {
class PositionC;
}

namespace ABL {

/// The mean that the job keeps of the measurements of this id; null without one.
VELLOR_EXPORT ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id);
/// Gives a position the mean coordinates of these, at least one, all in its own coordinate system.
VELLOR_EXPORT void SetToMean(SDI::PositionC& position, const std::vector<SDI::PositionC>& measured);
/// To be called when a measurement was deleted: the mean of those that are left. Of a single one there is none.
VELLOR_EXPORT void RenewPointMean(const ODM::DbTechnicalPointRefC& mean);

}  // namespace ABL
