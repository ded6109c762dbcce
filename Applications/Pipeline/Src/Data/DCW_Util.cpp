/*
 * Finds the places of rows, the nearest foot of a point on a line, and heights from a line or a
 * terrain model. An unknown height is passed on as an undefined number, so callers must test for
 * that and not for zero.
 */
#include "DCW_Util.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_PointPlace.h"
#include "SDI_Position.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace DCW {

std::optional<GMP::Point3DC> FindPlace(const ODM::DbTechnicalPointRefC& row)
{
    GMP::Point3DC place;
    const bool isKnown = !row.IsNull() && ABL::DBCommonFunctionsC::MapPosition2GeoPoint(
                                              ABL::GetPlace(ABL::FindPlaceOfRow(row), row), place);
    return isKnown ? std::optional(place) : std::nullopt;
}

GMP::RefCountPtrC<RCL::Project3DResultC> FindFoot(const GMP::Point3DC& point, const RCL::StringlineC& line)
{
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> infos;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> feet;
    GMP::RefCountPtrC<RCL::Project3DResultC> nearest;
    double distance = std::numeric_limits<double>::infinity();
    const unsigned count = line.Project(point, infos, feet);
    for (unsigned i = 0; i < count; ++i) {
        GMP::RefCountPtrC<RCL::Project3DResultC> foot;
        feet.GetItem(i, foot);
        // Beyond an end the line is as far away as that end. A line that bends back has another foot there.
        const double along = foot->GetDistance2D().GetDbl();
        // On a line of length 100, a foot at 103 with offset 4 lies 3 beyond the end and so counts
        // as 5 away. Within the line only the offset matters.
        const double beyond = along - std::clamp(along, 0.0, line.GetLength());
        const double away = std::hypot(foot->GetOffset(0).GetDbl(), beyond);
        if (away < distance) {
            distance = away;
            nearest = foot;
        }
    }
    return nearest;
}

double GetHeightOnLine(const GMP::Point3DC& point, const RCL::StringlineC& line)
{
    // A known height is returned as it is. Without both plan coordinates nothing can be projected,
    // so the undefined height goes back unchanged.
    if (!GMP::IsNAN(point.GetZ()) || GMP::IsNAN(point.GetX()) || GMP::IsNAN(point.GetY())) {
        return point.GetZ();
    }
    const auto foot = FindFoot(point, line);
    return foot.IsNull() ? GMP::UNDEFINED : foot->GetPoint().GetZ();
}

bool SetHeightFromTerrain(const GMP::RefCountPtrC<GMP::TerrainModelC>& terrain, SDI::PositionC& position)
{
    double height = GMP::UNDEFINED;
    const bool isKnown = !terrain.IsNull() && terrain->GetHeight(position.GetEasting(), position.GetNorthing(), height);
    // The former height is overwritten even when the terrain gives none, so that it cannot pass
    // for a terrain height.
    position.SetHeight(isKnown ? height : GMP::UNDEFINED, isKnown ? SDI::CrsC::HK_Orthometric : SDI::CrsC::HK_None);
    return isKnown;
}

}  // namespace DCW
