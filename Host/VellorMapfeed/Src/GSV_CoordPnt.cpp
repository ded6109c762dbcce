/*
 * Swaps the order: the base takes north first, so y goes before x.
 */
#include "GSV_CoordPnt.h"

#include "GMP_Point3D.h"

namespace GSV {

CoordPntC::CoordPntC(const GMP::Point3DC& point) : CoordinatePointC(point.GetY(), point.GetX(), point.GetZ()) {}

}  // namespace GSV
