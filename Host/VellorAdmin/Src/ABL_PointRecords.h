#pragma once

#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <vector>

namespace ABL {

// The records of one point id, as ABL_PointPlace.cpp and ABL_PointMean.cpp look through them.

using RecordsT = std::vector<ODM::DbTechnicalPointRefC>;

bool IsHidden(const ODM::DbTechnicalPointRefC& point);

/// In the order of storing. Without purposes all.
/// @param without status bits that they don't have
RecordsT ReadRecords(const ODM::DbAbstractPointRefC& id, std::vector<ODM::DbTechnicalPointC::PurposeT> purposes,
                     unsigned without = 0);
/// Those that aren't hidden, the newest first.
RecordsT FindRecords(const ODM::DbAbstractPointRefC& id, std::vector<ODM::DbTechnicalPointC::PurposeT> purposes);

/// What the point's mean is made of, the newest first. Whoever measures beside a peg that was set anew later, or that
/// was staked for a measured point, wants to know how the peg stands, not where the point is.
/// @param records of the point id, with its measurements and pegs, in the order of storing
RecordsT ChooseMeasurements(const RecordsT& records);
RecordsT FindMeasurements(const ODM::DbAbstractPointRefC& id);

/// The points that a computed one was made from, such as the corners of a column. Some may be null by now.
RecordsT FindSources(const ODM::DbPointResultRefC& computed);

SDI::PositionC InGrid(SDI::PositionC position);
/// Of those that have a place in this coordinate system.
std::vector<SDI::PositionC> GetPlaces(const RecordsT& points, const SDI::CrsC& system);

}  // namespace ABL
