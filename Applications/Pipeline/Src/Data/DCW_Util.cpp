#include "DCW_Util.h"

#include "SDI_Position.h"

namespace DCW {

GMP::RefCountPtrC<RCL::Project3DResultC> FindFoot(const GMP::Point3DC& point, const RCL::StringlineC& line)
{
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> infos;
    RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>> feet;
    GMP::RefCountPtrC<RCL::Project3DResultC> foot;
    if (line.Project(point, infos, feet) > 0) {
        feet.GetItem(0, foot);
    }
    return foot;
}

double GetHeightOnLine(const GMP::Point3DC& point, const RCL::StringlineC& line)
{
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
    position.SetHeight(isKnown ? height : GMP::UNDEFINED, isKnown ? SDI::CrsC::HK_Orthometric : SDI::CrsC::HK_None);
    return isKnown;
}

}  // namespace DCW
