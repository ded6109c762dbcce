/*
 * Gives the height profile of a line in space, with distance along the line as x and height as y.
 * The line's own profile is preferred; without one, straight pieces are built from the heights at
 * the ends of its segments.
 */
#include "GMP_HeightProfile.h"

#include "GMP_Line.h"
#include "GMP_Undefined.h"

namespace GMP {

RefCountPtrC<PolycurveC> GetHeightProfile(const Polyline3DC& line)
{
    if (!line.GetProfile()->IsEmpty()) {
        // A clone, so the caller can change the result without altering the line.
        return RefCountPtrC<PolycurveC>(line.GetProfile()->Clone());
    }
    RefCountPtrC<PolycurveC> profile(new PolycurveC);
    double along = 0.0;
    RefCountPtrC<SegmentC> segment;
    for (unsigned i = 0; line.GetSegment(i, segment) == S_OK; ++i) {
        const double end = along + segment->GetLength();
        const double startHeight = segment->GetFromPoint()->GetZ();
        const double endHeight = segment->GetToPoint()->GetZ();
        // A segment without length or without both heights adds no piece, but the distance still
        // moves on, so later pieces keep their true place.
        if (end > along && !IsNAN(startHeight) && !IsNAN(endHeight)) {
            profile->AddSegment(LineC({along, startHeight, UNDEFINED}, {end, endHeight, UNDEFINED}));
        }
        along = end;
    }
    return profile;
}

}  // namespace GMP
