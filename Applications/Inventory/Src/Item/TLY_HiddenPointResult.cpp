/*
 * Stores the values of a hidden point result one by one under fixed keys, through the inherited
 * SetValue. One group of keys holds a base point, a bearing and a distance, the other two points
 * with a distance each and a location. The keys are what ties a stored value to its meaning, so a
 * changed key no longer reaches values stored under the old one. InitDefaults fills all of them
 * and belongs before the individual setters.
 */
#include "TLY_HiddenPointResult.h"

#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

namespace TLY {

using ODM::DbVariantC;

void HiddenPointResultAccessorC::SetAuxPoint(const ODM::DbTechnicalPointRefC& point)
{
    Trace("HiddenPointResultAccessorC::SetAuxPoint\n");
    SetValue(ODM::DbApplicationC::HIDDEN_POINT_BASE, point);
}

ODM::DbTechnicalPointRefC HiddenPointResultAccessorC::GetAuxPoint() const
{
    // Must use the same key as SetAuxPoint, or the point would not be found again.
    return GetPointValue(ODM::DbApplicationC::HIDDEN_POINT_BASE);
}

void HiddenPointResultAccessorC::SetBearing(double bearing)
{
    Trace("HiddenPointResultAccessorC::SetBearing()\n");
    // The number is stored as given, with a mark that it is an angle; nothing is converted here.
    SetValue("_Bearing", {bearing, DbVariantC::VU_Angle});
}

void HiddenPointResultAccessorC::SetBearingKind(int kind)
{
    Trace("HiddenPointResultAccessorC::SetBearingKind()\n");
    // Kinds are stored in a single byte, so only 0 to 255 survive; 256 would become 0.
    SetValue("_BrngKind", static_cast<unsigned char>(kind));
}

void HiddenPointResultAccessorC::SetDistKind(int kind)
{
    Trace("HiddenPointResultAccessorC::SetDistKind()\n");
    SetValue("_DistKind", static_cast<unsigned char>(kind));
}

void HiddenPointResultAccessorC::SetHorizDist(double distance)
{
    Trace("HiddenPointResultAccessorC::SetHorizDist()\n");
    // Marked as a length, in contrast to the bearing.
    SetValue("_HorizDist", {distance, DbVariantC::VU_Length});
}

void HiddenPointResultAccessorC::SetAuxPoint1(const ODM::DbTechnicalPointRefC& point)
{
    Trace("HiddenPointResultAccessorC::SetAuxPoint1\n");
    // This key and that of the second point have an underscore before "Point", unlike the other
    // keys; the spelling has to stay.
    SetValue("_Aux_Point1", point);
}

void HiddenPointResultAccessorC::SetAuxPoint2(const ODM::DbTechnicalPointRefC& point)
{
    Trace("HiddenPointResultAccessorC::SetAuxPoint2\n");
    SetValue("_Aux_Point2", point);
}

void HiddenPointResultAccessorC::SetDistKind1(int kind)
{
    Trace("HiddenPointResultAccessorC::SetDistKind1()\n");
    // Independent of "_DistKind", which belongs to the single distance.
    SetValue("_DistKind1", static_cast<unsigned char>(kind));
}

void HiddenPointResultAccessorC::SetDistKind2(int kind)
{
    Trace("HiddenPointResultAccessorC::SetDistKind2()\n");
    SetValue("_DistKind2", static_cast<unsigned char>(kind));
}

void HiddenPointResultAccessorC::SetHorizDist1(double distance)
{
    Trace("HiddenPointResultAccessorC::SetHorizDist1()\n");
    SetValue("_HorizDist1", {distance, DbVariantC::VU_Length});
}

void HiddenPointResultAccessorC::SetHorizDist2(double distance)
{
    Trace("HiddenPointResultAccessorC::SetHorizDist2()\n");
    SetValue("_HorizDist2", {distance, DbVariantC::VU_Length});
}

void HiddenPointResultAccessorC::SetLocation(int location)
{
    Trace("HiddenPointResultAccessorC::SetLocation()\n");
    // Narrowed to one byte like the kinds, with the same range.
    SetValue("_Location", static_cast<unsigned char>(location));
}

// Calls every setter above, so each key has a value afterwards. Whatever was set before is
// overwritten.
void HiddenPointResultAccessorC::InitDefaults()
{
    // The empty braces make an empty reference, so no point is assigned.
    SetAuxPoint({});
    SetBearing(0.0);
    SetBearingKind(0);
    SetDistKind(0);
    SetHorizDist(0.0);
    SetAuxPoint1({});
    SetAuxPoint2({});
    SetDistKind1(0);
    SetDistKind2(0);
    SetHorizDist1(0.0);
    SetHorizDist2(0.0);
    SetLocation(0);
}

}  // namespace TLY
