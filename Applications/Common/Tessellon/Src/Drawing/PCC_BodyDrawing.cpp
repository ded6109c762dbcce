/*
 * Draws an extruded body as free lines: two end outlines, then straight lines between corners of
 * equal index. DrawTube builds the outlines as circles at both ends of the axis and passes them
 * through DrawBody to JoinOutlines. The pen is the canvas's m_Prop, which callers set beforehand.
 */
#include "PCC_BodyDrawing.h"

#include "API_Assert.h"
#include "GMP_Segment.h"
#include "PCC_Canvas.h"
#include "PCC_Extrudable.h"

namespace PCC {

bool IsOnAxis(const ExtrudableI& axis, double along)
{
    return VERIFY(along >= 0.0 && along <= axis.m_length);
}

void JoinOutlines(Canvas& canvas, const OutlineT& from, const OutlineT& to, unsigned step)
{
    // One index serves both outlines, so with unequal counts the loop could read past the end of
    // the shorter one.
    if (!VERIFY(from->GetSegmentCount() == to->GetSegmentCount())) {
        return;
    }
    // The 90 chords of a circle with CIRCLE_STEP 10 give i = 0, 10 and so on to 80: nine lines, 40
    // degrees apart. The step must not be 0, or the loop would not end.
    for (unsigned i = 0; i < from->GetSegmentCount(); i += step) {
        GMP::RefCountPtrC<GMP::SegmentC> start;
        GMP::RefCountPtrC<GMP::SegmentC> end;
        from->GetSegment(i, start);
        to->GetSegment(i, end);
        canvas.AddFreeLine(*start->GetFromPoint(), *end->GetFromPoint());
    }
}

void DrawBody(Canvas& canvas, const OutlineT& from, const OutlineT& to, unsigned step)
{
    canvas.AddFreePolyline(*from);
    canvas.AddFreePolyline(*to);
    JoinOutlines(canvas, from, to, step);
}

void DrawTube(Canvas& canvas, const ExtrudableI& axis, double radius)
{
    constexpr double smallestRadius = 0.001;

    if (axis.IsValid() && radius > smallestRadius) {
        DrawBody(canvas, BuildCirclePolyline(axis.m_origin, axis.m_direction, radius),
                 BuildCirclePolyline(axis.GetEndPoint(), axis.m_direction, radius), CIRCLE_STEP);
    }
}

}  // namespace PCC
