#pragma once

#include "DCW_WeldOrder.h"
#include "ODM_DbTechnicalPoint.h"

#include <optional>
#include <vector>

namespace DCW {

class PipelineModelC;
struct ConfigModelDataC;
struct JointCorrectionT;

/// By the settings, which may not ask for a depth.
bool IsCoverTooSmall(const ConfigModelDataC& settings, double depth);

// What a weld is compared with before it is stored. Where something is wrong the user decides; false = do not store.

/// @param depth metres; nothing when the weld has none
bool CheckWeldDepthOfCover(const PipelineModelC& model, const std::optional<double>& depth);
/// Where the point was stored: who types has carried the pole on meanwhile.
bool CheckWeldReferenceLineOffset(const PipelineModelC& model, const ODM::DbTechnicalPointRefC& point);
/// The distances to the neighbours are those that the joints between them leave.
/// @param corrections gets those that the user wants
bool CheckWeldAdjacentJointsLength(const PipelineModelC& model, const WeldT& weld,
                                   const ODM::DbTechnicalPointRefC& point, std::vector<JointCorrectionT>& corrections);

}  // namespace DCW
