#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <vector>

namespace STO {

/// What the records were stored for that may be next: given points. Who stakes what he has measured goes on with such
/// ones, too.
/// @param target the present one, or null
std::vector<ODM::DbTechnicalPointC::PurposeT> GetNextPurposes(const ODM::DbDatabaseC* job,
                                                              const ODM::DbTechnicalPointRefC& target);
/// Whether this is one of them, and has the place of its point.
bool IsNext(const ODM::DbTechnicalPointRefC& point, const ODM::DbTechnicalPointRefC& target);

/// The nearest of these in plan that has none of these flags. False when there is none.
bool FindNearest(ODM::DbDatabaseC* job, const SDI::PositionC& position, unsigned withoutFlags,
                 const ODM::DbTechnicalPointRefC& target, ODM::DbTechnicalPointRefC& point);

}  // namespace STO
