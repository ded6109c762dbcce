#pragma once

#include "API_Export.h"
#include "ODM_DbSortCriterion.h"
#include "ODM_DbTechnicalPoint.h"

#include <vector>

namespace ODM {

class DbFilterC;

// Whole jobs at once. One that was monitored for three years has millions of records, of fifty prisms.

/// Ids of all points that pass the filter.
VELLOR_EXPORT std::vector<unsigned> ReadPointIds(DbDatabaseC* job, const DbFilterC& filter,
                                                 const DbSortCriterionC& order);

/// Like DbTechnicalPointC::ForEach, but of a prism with thousands of rounds the newest alone: they all lie on one dot.
VELLOR_EXPORT void ForEachOnMap(DbDatabaseC* job, const DbTechnicalPointC::VisitorT& visit);

}  // namespace ODM
