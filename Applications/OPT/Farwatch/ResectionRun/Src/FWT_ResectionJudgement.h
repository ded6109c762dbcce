#pragma once

#include "API_String.h"

#include <vector>

namespace ODM {
class DbDatabaseC;
}
namespace PWZ {
class Resection;
class ResectionResultsModel;
}  // namespace PWZ

namespace FWT {

struct ResectionResultsData;
struct ResectionTargetData;

// What becomes of a computed station when nobody looks at it, and what the office is told.

/// The station's present id with the next number, as in "S1#002", that no point of the job has.
StringC GetNextStationId(ODM::DbDatabaseC* job, const StringC& present);

/// Good enough to be put in force: RI_Done, else why not.
void EvaluateResult(const PWZ::ResectionResultsModel& model, ResectionResultsData& data);
/// Only against tolerances and outliers. The result stays when there is nothing wrong.
void CheckQuality(const PWZ::ResectionResultsModel& model, ResectionResultsData& data);

void TakeStation(const PWZ::ResectionResultsModel& model, ResectionResultsData& data);
std::vector<ResectionTargetData> GetTargetResults(const PWZ::Resection& resection);

}  // namespace FWT
