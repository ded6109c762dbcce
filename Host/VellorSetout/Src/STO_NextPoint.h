#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

namespace STO {

/// A point that was given, not one that was made on the site while staking or setting up.
bool IsGiven(const ODM::DbTechnicalPointRefC& point);

/// The given point nearest in plan that has none of these flags. False when there is none.
bool FindNearest(ODM::DbDatabaseC* job, const SDI::PositionC& position, unsigned withoutFlags,
                 ODM::DbTechnicalPointRefC& point);

}  // namespace STO
