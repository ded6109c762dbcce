// The edits of a line, element by element.

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Parabola2.h"
#include "GMP_Vector.h"
#include "GTK_Reference2D.h"
#include "GTK_Segments.h"
#include "MAT_Angle.h"

#include <cmath>
#include <typeinfo>

namespace GTK {

/// Where an element meets its neighbour, and the bearing there.
struct GtkReference2DC::JointT {
    // Takes point and bearing from the same end of the segment, so atStart false gives the place
    // and direction in which the next element should begin.
    JointT(const GMP::SegmentC& segment, bool atStart)
        : m_point(atStart ? *segment.GetFromPoint() : *segment.GetToPoint()),
          m_dBearing(GetSegmentDirection(segment, atStart))
    {
    }
    // Held by value, so the joint stays usable after the element it was read from is replaced.
    GMP::Point3DC m_point;
    double m_dBearing;
};

// Keeps the end point and remakes the element from a new start, so that what follows can stay
// where it is. Null means that no such element can be made, which FitFollowing reports as false.
GtkReference2DC::SegmentPtrT GtkReference2DC::ReshapeSegmentStart(const GMP::SegmentC& segment,
                                                                  const JointT& start) const
{
    const GMP::Point3DC& from = start.m_point;
    const GMP::Point3DC& to = *segment.GetToPoint();
    const double dx = to.GetX() - from.GetX();
    const double dy = to.GetY() - from.GetY();
    if (m_bVerticalAlignment && !CTT::IsGreaterEqual(dx, 0.0)) {
        return {};
    }
    if (IsLine(segment)) {
        return std::hypot(dx, dy) > 0.0 ? MakeBetween(segment, from, to) : SegmentPtrT();
    }
    if (GetArc(segment) != nullptr) {
        // The chord leaves the start tangent at half the angle of the arc, so the radius is half
        // the chord over the sine of the turn. From (0, 0) with bearing 0 to (10, 10) the turn is
        // 45 degrees, half the chord 7.07 and the radius 10. The centre is then on the right at
        // (10, 0) and the arc is clockwise.
        const double turn = MAT::AngleDifference(std::atan2(dx, dy), start.m_dBearing);
        const double radius = std::abs(std::hypot(dx, dy) / 2.0 / std::sin(turn));
        const GMP::Point3DC centre =
            GetPointInBearing(from, start.m_dBearing + std::copysign(GMAT::PI / 2.0, turn), radius);
        const GMP::RefCountPtrC<GMP::CircularArcC> arc(new GMP::CircularArcC);
        arc->SetSpatialReference(segment.GetSpatialReference());
        return arc->Create(from, to, centre, turn >= 0.0) == S_OK ? SegmentPtrT(arc) : SegmentPtrT();
    }
    if (dynamic_cast<const GMP::Parabola2C*>(&segment) != nullptr) {
        // Bearings count from the y axis and grades from the x axis, hence the quarter turn. With
        // dx 100, start grade 0.02 and end grade -0.03 the last argument of Create is 100 / -0.05
        // = -2000. Equal grades are refused before the division.
        const double startGrade = std::tan(GMAT::PI / 2.0 - start.m_dBearing);
        const double endGrade = std::tan(GMAT::PI / 2.0 - GetSegmentDirection(segment, false));
        const GMP::RefCountPtrC<GMP::Parabola2C> parabola(new GMP::Parabola2C);
        parabola->SetSpatialReference(segment.GetSpatialReference());
        return endGrade != startGrade && parabola->Create(from, to, dx / (endGrade - startGrade)) == S_OK
                   ? SegmentPtrT(parabola)
                   : SegmentPtrT();
    }
    return {};  // a transition curve has no freedom left
}

// Moves clones, because the callers' vectors share their elements with m_segments. After false the
// vector may be half changed, so callers drop it. A first behind the last element changes nothing
// and gives true.
bool GtkReference2DC::Transform(SegmentsT& segments, const GMP::TransformC& transform, unsigned first) const
{
    const auto untie = [](const GMP::Point3DC& vertex) {
        return GMP::Point3DC(vertex.GetX(), vertex.GetY(), vertex.GetZ());
    };
    std::optional<GMP::Point3DC> pivot;
    for (std::size_t i = first; i < segments.size(); ++i) {
        const GMP::RefCountPtrC<GMP::SegmentC> moved(segments[i]->Clone());
        if (moved->Translate(transform.GetTranslation()) != S_OK) {
            return false;
        }
        // Set once, at the translated start of the first moved element. All later elements turn
        // about the same point, which keeps them joined.
        pivot = pivot ? pivot : *moved->GetFromPoint();
        if (transform.GetRotation() != 0.0 && moved->Rotate(transform.GetRotation(), *pivot) != S_OK) {
            return false;
        }
        const GMP::Point3DC& from = *moved->GetFromPoint();
        const GMP::Point3DC& to = *moved->GetToPoint();
        if (m_bVerticalAlignment && to.GetX() < from.GetX()) {
            return false;
        }
        // It no longer runs through job points, which would pull it back.
        const bool isTied = from.GetVertexId() != 0 || to.GetVertexId() != 0;
        segments[i] = isTied ? MakeBetween(*moved, untie(from), untie(to)) : SegmentPtrT(moved);
        if (segments[i].IsNull()) {
            return false;
        }
    }
    return true;
}

// Either remakes only the first element behind the change, or carries it and all that follow along
// rigidly. In the second case the shift brings the old joint onto the new one, and the turn about
// that point then makes the bearings agree.
bool GtkReference2DC::FitFollowing(SegmentsT& segments, unsigned first, const JointT& old, const JointT& now,
                                   bool moveFollowing) const
{
    if (!moveFollowing) {
        segments[first] = ReshapeSegmentStart(*segments[first], now);
        return !segments[first].IsNull();
    }
    const GMP::VectorC way(now.m_point.GetX() - old.m_point.GetX(), now.m_point.GetY() - old.m_point.GetY(), 0.0);
    return Transform(segments, GMP::TransformC(way, MAT::AngleDifference(now.m_dBearing, old.m_dBearing)), first);
}

int GtkReference2DC::InsertSegment(const GMP::SegmentC& segment, unsigned index, bool moveFollowing)
{
    // An index equal to the count is refused too, so this cannot append.
    if (index >= m_segments.size()) {
        return 1;
    }
    SegmentsT segments = m_segments;
    if (!FitFollowing(segments, index, JointT(*segments[index], true), JointT(segment, false), moveFollowing)) {
        return 1;
    }
    // Comes after the fit, which still counts the following element at index.
    segments.insert(segments.begin() + index, SegmentPtrT(segment.Clone()));
    return Replace(std::move(segments));
}

int GtkReference2DC::DeleteSegment(unsigned index, bool moveFollowing)
{
    if (index >= m_segments.size()) {
        return 1;
    }
    SegmentsT segments = m_segments;
    if (index + 1 < segments.size()) {
        const JointT next(*segments[index + 1], true);
        JointT anchor = next;
        if (index > 0) {
            anchor = JointT(*segments[index - 1], false);
        } else {
            // Without an element before it, the next one begins at the old start of the line and
            // keeps its own bearing. If the first element ran from (0, 0) to (100, 0), the rest
            // shifts by (-100, 0) and does not turn.
            anchor.m_point = *segments.front()->GetFromPoint();
        }
        if (!FitFollowing(segments, index + 1, next, anchor, moveFollowing)) {
            return 1;
        }
    }
    segments.erase(segments.begin() + index);
    return Replace(std::move(segments));
}

int GtkReference2DC::UpdateSegment(unsigned index, const GMP::SegmentC& segment, bool moveFollowing)
{
    // An update may change the shape of an element but not its kind, such as a line into an arc.
    if (index >= m_segments.size() || typeid(*m_segments[index]) != typeid(segment)) {
        return 1;
    }
    SegmentsT segments = m_segments;
    if (index + 1 < segments.size() &&
        !FitFollowing(segments, index + 1, JointT(*segments[index], false), JointT(segment, false), moveFollowing)) {
        return 1;
    }
    // The old end is read from this place for the fit, so it is overwritten only afterwards.
    segments[index] = SegmentPtrT(segment.Clone());
    return Replace(std::move(segments));
}

namespace {

GMP::TransformC MakeMove(const GMP::VectorC& translation)
{
    return {translation, 0.0};
}

GMP::TransformC MakeTurn(double rotation)
{
    // With no translation, Transform turns about the unmoved start of the first element.
    return {GMP::VectorC(0.0, 0.0, 0.0), rotation};
}

}  // namespace

int GtkReference2DC::MoveSegments(const GMP::VectorC& translation, unsigned first)
{
    return TransformSegments(MakeMove(translation), first);
}

int GtkReference2DC::RotateSegments(double rotation, unsigned first)
{
    return TransformSegments(MakeTurn(rotation), first);
}

int GtkReference2DC::TransformSegments(const GMP::TransformC& transform, unsigned first)
{
    SegmentsT segments = m_segments;
    return Transform(segments, transform, first) ? Replace(std::move(segments)) : 1;
}

int GtkReference2DC::CanMoveSegments(const GMP::VectorC& translation, unsigned first) const
{
    return CanTransformSegments(MakeMove(translation), first);
}

int GtkReference2DC::CanRotateSegments(double rotation, unsigned first) const
{
    return CanTransformSegments(MakeTurn(rotation), first);
}

// Tries the change on a copy that is then dropped. The answer is a status like that of the edits,
// 0 for possible, and covers the checks of Transform but not those of Replace.
int GtkReference2DC::CanTransformSegments(const GMP::TransformC& transform, unsigned first) const
{
    SegmentsT segments = m_segments;
    return Transform(segments, transform, first) ? 0 : 1;
}

int GtkReference2DC::Reserved(int)
{
    VERIFY(false);
    return E_NOTIMPL;
}

}  // namespace GTK
