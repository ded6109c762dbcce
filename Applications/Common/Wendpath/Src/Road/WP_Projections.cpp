/*
 * Picks the projection that fits best out of several, and turns crossings with lines into
 * projections. Polylines and results run in parallel: the same index in both belongs to the same
 * line.
 */
#include "WP_Projections.h"

#include "API_Assert.h"

namespace WP {

// Reduces both collections to the best pair. With a valid reference distance, the result nearest
// to it wins; otherwise a hit on the line or in a gap beats an extension, and then the smaller
// offset counts. Fewer than two items stay as they are.
unsigned GetClosestProjection(RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>>& polylines,
                              RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results,
                              const RCL::DoubleC* referenceDistance)
{
    const unsigned count = results.GetItemCount();
    if (!VERIFY(polylines.GetItemCount() == count)) {
        polylines.Clear();
        results.Clear();
        return 0;
    }
    if (count < 2) {
        return count;
    }
    const bool byDistance = referenceDistance != nullptr && referenceDistance->IsValid();
    unsigned best = 0;
    RCL::DoubleC bestValue;
    bool bestOnLine = false;
    GMP::RefCountPtrC<RCL::Project3DResultC> result;
    for (unsigned i = 0; i < count; ++i) {
        if (!results.GetItem(i, result) || result.IsNull()) {
            continue;
        }
        RCL::DoubleC value;
        bool onLine = false;
        if (byDistance) {
            value = (result->GetDistance2D(0) - *referenceDistance).Abs();
        } else {
            const RCL::ExtStatusT status = result->GetExtStatus(0, RCL::ALN_Horizontal);
            onLine = status == RCL::EXT_None || status == RCL::EXT_InGap;
            if (status == RCL::EXT_Invalid || (bestOnLine && !onLine)) {
                continue;
            }
            value = result->GetOffset(0).Abs();
        }
        // The last condition lets the first hit on a line replace a nearer extension. Offsets of 2
        // on an extension, 5 on a line and 3 in a gap choose index 0, then 1, then 2.
        if (!bestValue.IsValid() || value < bestValue || (onLine && !bestOnLine)) {
            best = i;
            bestValue = value;
            bestOnLine = onLine;
        }
    }
    GMP::RefCountPtrC<RCL::Polyline3DInfoI> polyline;
    // Fetched before the collections are cleared. If no result qualified, best is still 0 and the
    // first pair is kept.
    VERIFY(results.GetItem(best, result));
    VERIFY(polylines.GetItem(best, polyline));
    results.Clear();
    polylines.Clear();
    results.Add(result);
    polylines.Add(polyline);
    return 1;
}

bool GetProjectResultCollection(const RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>>& intersections,
                                RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>& results)
{
    results.Clear();
    GMP::RefCountPtrC<RCL::Intersect3DResultC> crossing;
    for (unsigned i = 0; intersections.GetItem(i, crossing); ++i) {
        // Missing crossings are left out, so an index in results may differ from the one in
        // intersections.
        if (!crossing.IsNull()) {
            GMP::RefCountPtrC<RCL::Project3DResultC> result(new RCL::Project3DResultC(*crossing));
            // The crossing tells where the line lies seen from the point; a projection the other way round.
            result->SetOffset(0, -crossing->GetDistance());
            results.Add(result);
        }
    }
    return !results.IsEmpty();
}

}  // namespace WP
