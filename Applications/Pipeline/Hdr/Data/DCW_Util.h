#pragma once

#include "GMP_TerrainModel.h"
#include "ODM_DbTechnicalPoint.h"
#include "RCL_Stringline.h"

#include <optional>

namespace SDI {
class PositionC;
}

namespace DCW {

/// Where the point of this row is, as exports have it: whoever types other coordinates means what was measured, too.
/// Nothing without coordinates. Throws ODM::DbErrorC.
std::optional<GMP::Point3DC> FindPlace(const ODM::DbTechnicalPointRefC& row);

/// The place on the line that is nearest to a point in plan; null for none.
GMP::RefCountPtrC<RCL::Project3DResultC> FindFoot(const GMP::Point3DC& point, const RCL::StringlineC& line);

/// Of the line beside a point that has no height itself; undefined on a line without heights.
double GetHeightOnLine(const GMP::Point3DC& point, const RCL::StringlineC& line);

/// Puts a position in the grid onto the ground. False, and no height, where there is no terrain.
bool SetHeightFromTerrain(const GMP::RefCountPtrC<GMP::TerrainModelC>& terrain, SDI::PositionC& position);

}  // namespace DCW
