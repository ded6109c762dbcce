#pragma once

#include "API_Export.h"
#include "ODM_DbSortCriterion.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_PointRows.h"

#include <functional>
#include <vector>

namespace ODM {

class DbFilterC;

// Whole jobs at once. One that was monitored for three years has millions of records, of fifty prisms.

/// Ids of all points that pass the filter.
/// @param report called after some thousand points, for a progress
VELLOR_EXPORT std::vector<unsigned> ReadPointIds(DbDatabaseC* job, const DbFilterC& filter,
                                                 const DbSortCriterionC& order,
                                                 const std::function<void()>& report = {});

/// The same for a list that people read, without what only levelling needs.
VELLOR_EXPORT PointRowsC ReadPointRows(DbDatabaseC* job, const DbFilterC& filter, const DbSortCriterionC& order);

/// Like DbTechnicalPointC::ForEach, but of a prism with thousands of rounds the newest alone: they all lie on one dot.
VELLOR_EXPORT void ForEachOnMap(DbDatabaseC* job, const DbTechnicalPointC::VisitorT& visit);
/// Of these records alone, as far as they belong on a map.
VELLOR_EXPORT void ForEachOnMap(DbDatabaseC* job, const std::vector<unsigned>& ids,
                                const DbTechnicalPointC::VisitorT& visit);

}  // namespace ODM
