/*
 * Finds how far a cross section is turned at a chainage, from the superelevation records along the
 * centreline. Records are compared by their place on the line rather than by chainage, and the
 * cross fall is interpolated between the nearest one on either side.
 */
#include "RCL_ProfileRotation.h"

#include "ODM_DbRoadSuperElevation.h"
#include "RCL_Stringline.h"

#include <algorithm>
#include <cmath>

namespace RCL {

bool CalcProfileRotation(const ChainageC& chainage, const GMP::RefCountPtrC<StringlineC>& centreline,
                         const std::vector<const ODM::DbRoadSuperElevationC*>& records, DoubleC& angle,
                         GMP::Point3DC& pivot)
{
    // Both results are emptied first, so they hold nothing old when the function gives false.
    angle.Reset();
    pivot.Clear();
    DoubleC distance;
    if (centreline.IsNull() || !centreline->GetDistance(chainage, distance)) {
        return false;
    }
    // The nearest record on either side.
    DoubleC before, after;
    double fallBefore = 0.0, fallAfter = 0.0;
    for (const ODM::DbRoadSuperElevationC* record : records) {
        if (record == nullptr || !record->IsValid()) {
            continue;
        }
        const DoubleC place = centreline->FindPlace(record->GetChainage());
        // The records may come in any order. The tests are negated so that the first record gets
        // in while before or after is still unset. Of two at the same place the later one in the
        // list wins before the point, the earlier one behind it.
        if (place <= distance && !(place < before)) {
            before = place;
            fallBefore = record->GetCrossFall();
        } else if (place > distance && !(place >= after)) {
            after = place;
            fallAfter = record->GetCrossFall();
        }
    }
    if (!before.IsValid() && !after.IsValid()) {
        return false;
    }
    double fall = before.IsValid() ? fallBefore : fallAfter;
    if (before.IsValid() && after.IsValid()) {
        // Falls of 0.02 at 100 and 0.04 at 200 give 0.03 at 150. The divisor can't be 0, as before
        // is at most the distance and after lies beyond it. With records on one side the nearest
        // fall holds unchanged.
        fall += (fallAfter - fallBefore) * ((distance - before) / (after - before)).GetDbl();
    }
    angle = std::atan(fall);
    pivot = GMP::Point3DC(0.0, 0.0, GMP::UNDEFINED);
    return true;
}

}  // namespace RCL
