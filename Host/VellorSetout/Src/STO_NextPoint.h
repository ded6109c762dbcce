#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

namespace STO {

/// The record that has the place of a point to stake: not one that was made while staking or setting up.
bool IsGiven(const ODM::DbTechnicalPointRefC& point);

/// The given point nearest in plan that has none of these flags. False when there is none.
bool FindNearest(ODM::DbDatabaseC* job, const SDI::PositionC& position, unsigned withoutFlags,
                 ODM::DbTechnicalPointRefC& point);

}  // namespace STO
