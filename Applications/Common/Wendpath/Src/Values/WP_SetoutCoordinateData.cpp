/*
 * Holds the defined, design, actual and previous coordinates. The actual easting, northing and
 * height are views of one stored point, X, Y and Z, so the point and its numbers cannot disagree.
 */
#include "WP_SetoutCoordinateData.h"

namespace WP {

// The actual point is RS_Singly, so Init() keeps it and InitValue() resets it. The previous point
// is RS_Never and changes through SetPt3D() alone.
SetoutCoordinateDataC::SetoutCoordinateDataC()
    : SetoutItemsC(SDT_Coordinate, {{MVI_DefEst, MVI_ActDstPntDefPnt, RCL::DoubleC()},
                                    {MVI_RefSideRht, MVI_RefSideRht, true},
                                    {MVI_DesEst, MVI_DesHgt, RCL::DoubleC()},
                                    {MVI_ActPnt, MVI_ActPnt, GMP::Point3DC(), RS_Singly},
                                    {MVI_PrvPnt, MVI_PrvPnt, GMP::Point3DC(), RS_Never}})
{
}

bool SetoutCoordinateDataC::GetDouble(int id, RCL::DoubleC& value) const
{
    GMP::Point3DC point;
    GetPt3D(MVI_ActPnt, point);
    switch (id) {
        case MVI_ActEst:
            value = point.GetX();
            return true;
        case MVI_ActNor:
            value = point.GetY();
            return true;
        case MVI_ActHgt:
            value = point.GetZ();
            return true;
        default:
            return SetoutItemsC::GetDouble(id, value);
    }
}

// Reads the whole point, replaces one coordinate and writes the point back, so the other two are
// kept.
bool SetoutCoordinateDataC::SetDouble(int id, const RCL::DoubleC& value)
{
    GMP::Point3DC point;
    GetPt3D(MVI_ActPnt, point);
    switch (id) {
        case MVI_ActEst:
            point.SetX(value.GetDbl());
            break;
        case MVI_ActNor:
            point.SetY(value.GetDbl());
            break;
        case MVI_ActHgt:
            point.SetZ(value.GetDbl());
            break;
        default:
            return SetoutItemsC::SetDouble(id, value);
    }
    return SetPt3D(MVI_ActPnt, point);
}

// Resetting one coordinate makes it undefined within the point and leaves the other two.
bool SetoutCoordinateDataC::InitValue(int id)
{
    return id == MVI_ActEst || id == MVI_ActNor || id == MVI_ActHgt ? SetDouble(id, {}) : SetoutItemsC::InitValue(id);
}

}  // namespace WP
