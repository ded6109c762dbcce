/*
 * Supplies the geometry that segment types have in common, built on what a type tells of itself
 * through GetPlace, GetLength, FindFoot and GetChordCount. Places are given by distance along the
 * curve, which may lie before the start or past the end; the public methods then decide by extend
 * whether that is allowed. Intersect gathers candidate spots by closed formulas for lines and arcs
 * and by stepping for the rest, then keeps those lying on both segments. Heights run evenly
 * between the two ends and are independent of the shape in plan.
 */
#include "GMP_Segment.h"

#include "GMP_CircularArc.h"
#include "GMP_Extent.h"
#include "GMP_FullCircle.h"
#include "GMP_GeometryRecord.h"
#include "GMP_Line.h"
#include "GMP_Movement.h"
#include "GMP_PointCollection.h"

#include <algorithm>
#include <vector>

namespace GMP {
namespace {

// Distances this little beyond an end are pulled back onto it, so rounding does not turn an end
// point into an error.
constexpr double ALONG_TOLERANCE = 0.0002;
constexpr double FOOT_TOLERANCE = 0.0001;
constexpr double CROSSING_TOLERANCE = 1e-6;

/// Right of the direction of travel is positive.
double GetOffset(const PlaceT& foot, double x, double y)
{
    // Going east from the origin, the point (0, -2) gives 0 - (-2) * 1 = 2, to the right.
    return (x - foot.x) * std::sin(foot.direction) - (y - foot.y) * std::cos(foot.direction);
}

// A candidate crossing, not yet checked against the ends of either segment.
struct SpotT {
    double x, y;
};

void CrossLines(const SegmentC& a, const SegmentC& b, std::vector<SpotT>& spots)
{
    const PlaceT p = a.GetPlace(0.0);
    const PlaceT q = b.GetPlace(0.0);
    const double sine = std::sin(q.direction - p.direction);
    if (std::abs(sine) > 1e-12) {
        // Both lines count as endless here. From (0, 0) going east and (5, -3) going north, along
        // is 5 and the spot (5, 0).
        const double along = ((q.x - p.x) * std::sin(q.direction) - (q.y - p.y) * std::cos(q.direction)) / sine;
        spots.push_back({p.x + along * std::cos(p.direction), p.y + along * std::sin(p.direction)});
        return;
    }
    // On one line: an end that lies on the other one, if any.
    for (const SegmentC* segment : {&a, &b}) {
        // Parallel lines that lie apart come here too; Intersect drops their ends because the feet
        // on the two segments do not meet.
        for (const Point3DC* end : {segment->GetFromPoint(), segment->GetToPoint()}) {
            spots.push_back({end->GetX(), end->GetY()});
        }
    }
}

void CrossLineAndCircle(const SegmentC& line, const CircularArcC& arc, std::vector<SpotT>& spots)
{
    const PlaceT start = line.GetPlace(0.0);
    const Point3DC centre = arc.GetCenter();
    const double radius = std::abs(arc.GetRadius());
    const double cosine = std::cos(start.direction);
    const double sine = std::sin(start.direction);
    // Distance along the line to the foot of the centre. The crossings lie half a chord before and
    // after it: radius 5 and offset 3 give half = 4.
    const double along = (centre.GetX() - start.x) * cosine + (centre.GetY() - start.y) * sine;
    const double offset = std::abs(GetOffset(start, centre.GetX(), centre.GetY()));
    if (offset > radius + CROSSING_TOLERANCE) {
        return;
    }
    // A line that only touches has one place, or both would miss the joint where it runs into the arc.
    const bool touches = offset > radius - CROSSING_TOLERANCE;
    const double half = touches ? 0.0 : std::sqrt(radius * radius - offset * offset);
    spots.push_back({start.x + (along - half) * cosine, start.y + (along - half) * sine});
    if (half > 0.0) {
        spots.push_back({start.x + (along + half) * cosine, start.y + (along + half) * sine});
    }
}

void CrossCircles(const CircularArcC& a, const CircularArcC& b, std::vector<SpotT>& spots)
{
    const Point3DC p = a.GetCenter();
    const Point3DC q = b.GetCenter();
    const double r = std::abs(a.GetRadius());
    const double s = std::abs(b.GetRadius());
    const double distance = PlanDistance(p, q);
    // Circles with one centre, too far apart or one well inside the other have no crossing. The
    // first test also guards the divisions by distance.
    if (distance == 0.0 || distance > r + s + CROSSING_TOLERANCE || distance < std::abs(r - s) - CROSSING_TOLERANCE) {
        return;
    }
    // Distance from the first centre to the common chord. Radii 5 and 5 with centres 6 apart give
    // along = 3 and half = 4.
    double along = (distance * distance + r * r - s * s) / (2.0 * distance);
    double half = 0.0;
    if (distance > r + s - CROSSING_TOLERANCE || distance < std::abs(r - s) + CROSSING_TOLERANCE) {
        // Touching circles get one spot, on the first circle. The sign matters when the second
        // encloses the first: radii 2 and 5 with centres 3 apart give -2, away from the second
        // centre.
        along = std::copysign(r, along);
    } else {
        half = std::sqrt(std::max(r * r - along * along, 0.0));
    }
    const double x = (q.GetX() - p.GetX()) / distance;
    const double y = (q.GetY() - p.GetY()) / distance;
    spots.push_back({p.GetX() + along * x - half * y, p.GetY() + along * y + half * x});
    if (half > 0.0) {
        spots.push_back({p.GetX() + along * x + half * y, p.GetY() + along * y - half * x});
    }
}

/// Places where `other` changes from one side of `curve` to the other.
void CrossBySteps(const SegmentC& curve, const SegmentC& other, std::vector<SpotT>& spots)
{
    // Signed distance of a place on the other curve from its foot on this one; its sign is the
    // side.
    const auto getSide = [&](double along) {
        const PlaceT place = other.GetPlace(along);
        return GetOffset(curve.GetPlace(curve.FindFoot(place.x, place.y)), place.x, place.y);
    };
    const int count = std::max(other.GetChordCount(), 8);
    const double step = other.GetLength() / count;
    double before = getSide(0.0);
    for (int i = 1; i <= count; ++i) {
        double low = (i - 1) * step;
        double high = i * step;
        const double after = getSide(high);
        // Zeros count as well, so a curve that starts or ends exactly on the other one is not
        // passed over.
        if (before == 0.0 || after == 0.0 || (before < 0.0) != (after < 0.0)) {
            const bool isLowNegative = before < 0.0;
            for (int round = 0; round < 60 && high - low > 1e-10; ++round) {
                const double middle = (low + high) / 2.0;
                ((getSide(middle) < 0.0) == isLowNegative ? low : high) = middle;
            }
            // When the step begins on the curve the halving has no change of sign to rely on, so
            // its beginning is taken. The same spot may already come from the step before;
            // Intersect leaves out the second one.
            const PlaceT place = other.GetPlace(before == 0.0 ? (i - 1) * step : (low + high) / 2.0);
            spots.push_back({place.x, place.y});
        }
        before = after;
    }
}

}  // namespace

void SegmentC::Clear()
{
    m_from.Clear();
    m_to.Clear();
}

double SegmentC::GetStartDirection() const
{
    return ToFullCircle(GetPlace(0.0).direction);
}

double SegmentC::GetEndDirection() const
{
    return ToFullCircle(GetPlace(GetLength()).direction);
}

double SegmentC::GetHeight(double along) const
{
    // An end keeps its height also when the other one has none.
    const double length = GetLength();
    // Without a positive length, or with an undefined one, the start's height stands for the whole
    // segment and the division is avoided.
    if (along == 0.0 || !(length > 0.0)) {
        return m_from.GetZ();
    }
    // Past the ends the slope goes on: from 10 to 20 over 50, distance 25 gives 15 and 75 gives
    // 25.
    return along == length ? m_to.GetZ() : m_from.GetZ() + (m_to.GetZ() - m_from.GetZ()) * along / length;
}

// Finds where the tangents at the two ends meet. Parallel tangents have no such point and give
// false.
bool SegmentC::GetIntersectionPoint(Point3DC& point) const
{
    if (IsEmpty()) {
        return false;
    }
    const double start = GetPlace(0.0).direction;
    const double end = GetPlace(GetLength()).direction;
    const double sine = std::sin(end - start);
    if (std::abs(sine) < 1e-12) {
        return false;
    }
    const double dx = m_to.GetX() - m_from.GetX();
    const double dy = m_to.GetY() - m_from.GetY();
    // From (0, 0) going east to (10, 10) going north, along is 10 and the tangents meet at (10,
    // 0).
    const double along = (dx * std::sin(end) - dy * std::cos(end)) / sine;
    point = Point3DC(m_from.GetX() + along * std::cos(start), m_from.GetY() + along * std::sin(start), UNDEFINED);
    const double first = PlanDistance(m_from, point);
    const double second = PlanDistance(point, m_to);
    // The height is shared out by the lengths of the two tangents: ends at 0 and 20 with equal
    // tangents give 10.
    point.SetZ(m_from.GetZ() + (m_to.GetZ() - m_from.GetZ()) * first / (first + second));
    return true;
}

double SegmentC::FindX(double x) const
{
    // Newton's method, with the cosine as the gain in x for each unit along. On a line at 60
    // degrees, an x difference of 5 starts at 5 and is corrected to 10. Where the curve runs
    // upright the last estimate stays.
    double along = x - m_from.GetX();
    for (int round = 0; round < 50; ++round) {
        const PlaceT place = GetPlace(along);
        const double cosine = std::cos(place.direction);
        if (std::abs(cosine) < 1e-9) {
            break;
        }
        const double step = (x - place.x) / cosine;
        along += step;
        if (std::abs(step) < 1e-11) {
            break;
        }
    }
    return along;
}

HRESULT SegmentC::ComputePointAlongCurve(double along, double offset, Point3DC& out, ProjectModeT mode,
                                         ExtendT extend) const
{
    const double length = mode == eProjHorizontal ? m_to.GetX() - m_from.GetX() : GetLength();
    if (IsEmpty() || IsNAN(along) || IsNAN(offset) || IsNAN(length)) {
        return E_UNEXPECTED;
    }
    // On a length of 100, 100.0001 becomes 100, whereas 100.01 needs permission to leave the end.
    if ((along < 0.0 && along >= -ALONG_TOLERANCE) || (along > length && along <= length + ALONG_TOLERANCE)) {
        along = along < 0.0 ? 0.0 : length;
    } else if ((along < 0.0 && !MayLeaveBegin(extend)) || (along > length && !MayLeaveEnd(extend))) {
        return E_UNEXPECTED;
    }
    // In a profile along is a difference in x and has to be turned into a distance on the curve
    // first.
    const double distance = mode == eProjHorizontal ? FindX(m_from.GetX() + along) : along;
    const PlaceT place = GetPlace(distance);
    if (mode == eProjHorizontal) {
        // A profile's offset is measured straight down, not square to the curve.
        out = Point3DC(m_from.GetX() + along, place.y - offset, GetHeight(distance));
    } else {
        out = Point3DC(place.x + offset * std::sin(place.direction), place.y - offset * std::cos(place.direction),
                       GetHeight(distance));
    }
    return S_OK;
}

HRESULT SegmentC::ProjectPoint(const Point3DC& point, ProjectModeT mode, Point3DC& foot, ExtendT extend, double& along,
                               double& offset, int) const
{
    if (IsEmpty() || point.IsEmpty()) {
        return E_UNEXPECTED;
    }
    const bool isProfile = mode == eProjHorizontal;
    const double length = isProfile ? m_to.GetX() - m_from.GetX() : GetLength();
    double distance = isProfile ? FindX(point.GetX()) : FindFoot(point.GetX(), point.GetY());
    PlaceT place = GetPlace(distance);
    // Set before the ends are checked, so that a caller whose point is refused still learns the
    // offset. PolycurveC::ProjectPoint relies on this.
    offset = isProfile ? place.y - point.GetY() : GetOffset(place, point.GetX(), point.GetY());

    // What the caller gets as along: the x difference in a profile, otherwise the distance on the
    // curve. GetPlace and GetHeight need distance in both cases.
    double found = isProfile ? point.GetX() - m_from.GetX() : distance;
    if ((found < 0.0 && found >= -FOOT_TOLERANCE) || (found > length && found <= length + FOOT_TOLERANCE)) {
        found = found < 0.0 ? 0.0 : length;
        distance = found == 0.0 ? 0.0 : GetLength();
        place = GetPlace(distance);
    } else if ((found < 0.0 && !MayLeaveBegin(extend)) || (found > length && !MayLeaveEnd(extend))) {
        return E_UNEXPECTED;
    }
    along = found;
    foot = Point3DC(place.x, place.y, GetHeight(distance));
    return S_OK;
}

double SegmentC::FindFootBySteps(double x, double y) const
{
    // How far the point lies ahead of a place on the curve; feet are where that changes its sign downwards.
    const auto getAhead = [&](double along) {
        const PlaceT place = GetPlace(along);
        return (x - place.x) * std::cos(place.direction) + (y - place.y) * std::sin(place.direction);
    };
    const auto getDistance = [&](double along) {
        const PlaceT place = GetPlace(along);
        return std::hypot(x - place.x, y - place.y);
    };
    const double length = GetLength();
    const int count = std::max(GetChordCount(), 4);

    double best = 0.0;
    double nearest = std::numeric_limits<double>::infinity();
    const auto consider = [&](double along) {
        if (const double distance = getDistance(along); distance < nearest) {
            nearest = distance;
            best = along;
        }
    };
    double before = getAhead(0.0);
    // The point lies behind the start, so its foot is sought that far back beyond it, with a
    // negative distance.
    if (before <= 0.0) {
        consider(before);
    }
    for (int i = 1; i <= count; ++i) {
        double low = length * (i - 1) / count;
        double high = length * i / count;
        const double after = getAhead(high);
        // A change from ahead to behind is a nearest place; the opposite change is a furthest one
        // and is passed over.
        if (before >= 0.0 && after < 0.0) {
            double lowAhead = before;
            double highAhead = after;
            for (int round = 0; round < 60 && high - low > 1e-9; ++round) {
                // Regula falsi, with a bisection each other time so that it cannot stall.
                const double share = round % 2 == 0 ? lowAhead / (lowAhead - highAhead) : 0.5;
                // With 3 ahead at the low end and 1 behind at the high end, the share is 0.75.
                const double middle = low + share * (high - low);
                const double ahead = getAhead(middle);
                if (std::abs(ahead) < 1e-10) {
                    low = high = middle;
                } else if (ahead > 0.0) {
                    low = middle, lowAhead = ahead;
                } else {
                    high = middle, highAhead = ahead;
                }
            }
            consider((low + high) / 2.0);
        }
        before = after;
    }
    // The point lies ahead of the end and may have its foot beyond it. Callers check whether the
    // end may be left.
    if (before >= 0.0) {
        consider(length + before);
    }
    return best;
}

HRESULT SegmentC::Intersect(const SegmentC& other, PointCollectionC& points, int option) const
{
    if (IsEmpty() || other.IsEmpty()) {
        return E_UNEXPECTED;
    }
    const auto* ownArc = dynamic_cast<const CircularArcC*>(this);
    const auto* otherArc = dynamic_cast<const CircularArcC*>(&other);
    const bool isLine = GetGeometryType() == GT_LineSegment;
    const bool isOtherLine = other.GetGeometryType() == GT_LineSegment;

    std::vector<SpotT> spots;
    if (isLine && isOtherLine) {
        CrossLines(*this, other, spots);
    } else if (isLine && otherArc != nullptr) {
        CrossLineAndCircle(*this, *otherArc, spots);
    } else if (ownArc != nullptr && isOtherLine) {
        CrossLineAndCircle(other, *ownArc, spots);
    } else if (ownArc != nullptr && otherArc != nullptr) {
        CrossCircles(*ownArc, *otherArc, spots);
    } else {
        CrossBySteps(*this, other, spots);
    }

    // The collection may already hold points from earlier calls; duplicates are sought just among
    // those added here.
    const unsigned before = points.GetCount();
    for (const SpotT& spot : spots) {
        const double along = FindFoot(spot.x, spot.y);
        const double alongOther = other.FindFoot(spot.x, spot.y);
        const PlaceT place = GetPlace(along);
        const PlaceT placeOther = other.GetPlace(alongOther);
        const auto isInside = [](double distance, double length) {
            return distance >= -CROSSING_TOLERANCE && distance <= length + CROSSING_TOLERANCE;
        };
        // The formulas treat lines as endless and arcs as full circles, so a spot must have feet
        // on both segments that coincide. IS_Other lifts the limit for this segment's own ends,
        // not for the other's.
        if (std::hypot(place.x - placeOther.x, place.y - placeOther.y) > 10.0 * CROSSING_TOLERANCE ||
            !isInside(alongOther, other.GetLength()) || (option != IS_Other && !isInside(along, GetLength()))) {
            continue;
        }
        // The two ends of a chord that touches count once.
        Point3DC last;
        if (points.GetCount() > before && points.GetItem(points.GetCount() - 1, last) &&
            std::hypot(last.GetX() - spot.x, last.GetY() - spot.y) <= CROSSING_TOLERANCE) {
            continue;
        }
        const double height = GetHeight(along);
        // Takes this segment's height, or the other's where this one has none.
        points.Append(Point3DC(spot.x, spot.y, IsNAN(height) ? other.GetHeight(alongOther) : height), along,
                      alongOther);
    }
    return S_OK;
}

// Signed area between the curve and its chord, positive when the curve turns left. Taken relative
// to the start, the closing chord adds nothing and needs no term. At least 32 steps are used.
double SegmentC::GetBulge() const
{
    const int count = 4 * std::max(GetChordCount(), 8);
    double twice = 0.0;
    double x0 = 0.0, y0 = 0.0;
    for (int i = 1; i <= count; ++i) {
        const PlaceT place = GetPlace(GetLength() * i / count);
        const double x = place.x - m_from.GetX();
        const double y = place.y - m_from.GetY();
        twice += x0 * y - x * y0;
        x0 = x, y0 = y;
    }
    return twice / 2.0;
}

bool SegmentC::Move(const MovementT& movement)
{
    movement.Apply(m_from);
    movement.Apply(m_to);
    return true;
}

void SegmentC::AddTo(ExtentC& extent) const
{
    m_from.AddTo(extent);
    m_to.AddTo(extent);
    if (IsEmpty()) {
        return;
    }
    // The curve is furthest out where it runs along an axis, so where it changes its quarter.
    const auto getQuarter = [this](double along) {
        const double direction = GetPlace(along).direction;
        // The signs of cosine and sine name the quarter, so a change between two steps means the
        // curve ran along an axis in between.
        return std::pair(std::cos(direction) < 0.0, std::sin(direction) < 0.0);
    };
    const int count = GetChordCount();
    auto before = getQuarter(0.0);
    // A type with a single chord is taken as straight, and its ends suffice.
    for (int i = 1; count > 1 && i <= count; ++i) {
        double low = GetLength() * (i - 1) / count;
        double high = GetLength() * i / count;
        const auto after = getQuarter(high);
        if (after != before) {
            while (high - low > 1e-6) {
                const double middle = (low + high) / 2.0;
                (getQuarter(middle) == before ? low : high) = middle;
            }
            const PlaceT place = GetPlace(low);
            // Added without a height, as the heights at the ends already bound those between.
            extent.Add(place.x, place.y, UNDEFINED);
        }
        before = after;
    }
}

void SegmentC::Write(GeometryRecordC& record) const
{
    m_from.Write(record);
    m_to.Write(record);
}

// The ends come first in the record, in the order of Write; derived types read their own values
// after them.
bool SegmentC::Read(GeometryRecordC& record)
{
    return m_from.Read(record) && m_to.Read(record);
}

}  // namespace GMP
