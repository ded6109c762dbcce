/*
 * Turns a polycurve into a list of straights and arcs in plain numbers, blends two such lists, and
 * tells for a point the nearest place on the outline and its signed distance. Each arc is stored
 * by its ends, signed radius and long flag; its centre and sweep are derived from these and have
 * to be derived again when one of them changes. The drawing direction and whether the outline is
 * closed are found once all elements are in the list. The search relies on both, for the sign of
 * the distance and for the neighbours at a corner.
 */
#include "RCL_TunnelOutline.h"

#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

constexpr double CIRCLE = 2.0 * GMAT::PI;
// Largest gap between the last end and the first start at which the outline still counts as
// closed, so that its first and last elements are neighbours.
constexpr double CLOSED_TOLERANCE = 0.01;
// A long arc with ends nearer than this is taken for a full circle: its chord is too short to tell
// the direction in which the centre lies.
constexpr double SHORTEST_CHORD = 0.001;
/// The chord of a half circle may be a hair longer than the diameter.
constexpr double CHORD_TOLERANCE = 1e-6;
/// Doubled corners: profiles get the number of elements of their neighbours that way.
constexpr double NO_LENGTH = 1e-6;

/// From one direction to another, the way that an arc turns; in [0, 2π).
double GetTurn(double fromX, double fromY, double toX, double toY, bool clockwise)
{
    // The angle from atan2 is positive counterclockwise and at most half a turn either way. From
    // (1, 0) to (0, 1) it is π/2; clockwise that becomes -π/2 and, with a full circle added, 3π/2.
    const double angle = std::atan2(fromX * toY - fromY * toX, fromX * toX + fromY * toY);
    const double turn = clockwise ? -angle : angle;
    return turn < 0.0 ? turn + CIRCLE : turn;
}

}  // namespace

// Gives nothing either when a segment is empty, when an arc doesn't fit its chord, or when no
// element has a length.
std::optional<TunnelOutlineC> TunnelOutlineC::Create(const GMP::PolycurveC& outline)
{
    TunnelOutlineC result;
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; outline.GetSegment(i, segment) == S_OK; ++i) {
        const auto* arc = dynamic_cast<const GMP::CircularArcC*>(segment.Get());
        if (segment->IsEmpty() ||
            (arc == nullptr && segment->GetGeometryType() != GMP::GeometryBaseC::GT_LineSegment)) {
            return std::nullopt;
        }
        ElementT element{};
        element.x0 = segment->GetFromPoint()->GetX();
        element.y0 = segment->GetFromPoint()->GetY();
        element.x1 = segment->GetToPoint()->GetX();
        element.y1 = segment->GetToPoint()->GetY();
        if (arc != nullptr) {
            element.radius = arc->GetRadius();
            // The ends and the radius fit two arcs, a short and a long one. The length decides
            // here, as it can't be told from the ends later.
            element.isLong = arc->GetLength() > GMAT::PI * std::abs(element.radius);
            if (element.isLong && std::hypot(element.x1 - element.x0, element.y1 - element.y0) < SHORTEST_CHORD) {
                result.AddCircle(element, arc->GetCenter().GetX(), arc->GetCenter().GetY());
                continue;
            }
        }
        if (!Complete(element)) {
            return std::nullopt;
        }
        result.m_elements.push_back(element);
    }
    // Comes last since it needs the whole list; it also turns down an empty one.
    return result.FindsDirection() ? std::optional(result) : std::nullopt;
}

/// As two halves: the ends of a circle don't tell where its centre lies.
void TunnelOutlineC::AddCircle(const ElementT& circle, double centreX, double centreY)
{
    ElementT first = circle;
    // The point opposite the start, mirrored at the centre: a start at x = 7 with the centre at 10
    // gives 13.
    first.x1 = 2.0 * centreX - circle.x0;
    first.y1 = 2.0 * centreY - circle.y0;
    first.isLong = false;
    ElementT second = circle;
    second.x0 = first.x1;
    second.y0 = first.y1;
    second.isLong = false;
    for (ElementT* half : {&first, &second}) {
        Complete(*half);
        m_elements.push_back(*half);
    }
}

// Derives centre and sweep from ends, radius and long flag; false when no such arc exists.
// Straights pass as they are.
bool TunnelOutlineC::Complete(ElementT& element)
{
    if (element.radius == 0.0) {
        return true;
    }
    const double dx = element.x1 - element.x0;
    const double dy = element.y1 - element.y0;
    const double chord = std::hypot(dx, dy);
    // A short arc without a chord has no length worth keeping. As a straight with equal ends it is
    // passed over later, and the division by the chord is avoided.
    if (chord < NO_LENGTH && !element.isLong) {
        element.radius = 0.0;
        return true;
    }
    const double radius = std::max(std::abs(element.radius), chord / 2.0);
    // Written as a negation so that a chord that is not a number fails too.
    if (!(chord > 0.0) || std::abs(element.radius) < chord / 2.0 - CHORD_TOLERANCE) {
        return false;
    }
    // The centre of a short arc lies right of its chord when it turns right.
    const double side = (element.radius > 0.0) != element.isLong ? 1.0 : -1.0;
    // The distance from chord to centre as a share of the chord, since dx and dy are as long as
    // the chord. From (0, 0) to (6, 0) with radius 5 it is 4 / 6, which puts the centre at (3,
    // -4); a long arc has it at (3, 4).
    const double height = side * std::sqrt(std::max(radius * radius - chord * chord / 4.0, 0.0)) / chord;
    element.centreX = (element.x0 + element.x1) / 2.0 + height * dy;
    element.centreY = (element.y0 + element.y1) / 2.0 - height * dx;
    element.sweep = GetTurn(element.x0 - element.centreX, element.y0 - element.centreY, element.x1 - element.centreX,
                            element.y1 - element.centreY, element.radius > 0.0);
    return true;
}

// Unit vectors in drawing direction at start and end. A straight must have a length, or this
// divides by zero; callers check that first.
TunnelOutlineC::TangentsT TunnelOutlineC::GetTangents(const ElementT& element)
{
    if (element.radius == 0.0) {
        const double length = std::hypot(element.x1 - element.x0, element.y1 - element.y0);
        const double x = (element.x1 - element.x0) / length;
        const double y = (element.y1 - element.y0) / length;
        return {x, y, x, y};
    }
    // At right angles to the way from the centre; clockwise to its right.
    const double factor = 1.0 / element.radius;
    // The sign of the radius turns the vector round for arcs to the left.
    return {(element.y0 - element.centreY) * factor, -(element.x0 - element.centreX) * factor,
            (element.y1 - element.centreY) * factor, -(element.x1 - element.centreX) * factor};
}

bool TunnelOutlineC::HasLength(const ElementT& element)
{
    return element.radius != 0.0 || std::hypot(element.x1 - element.x0, element.y1 - element.y0) >= NO_LENGTH;
}

/// The next element that has a length; null at the free end of an open outline.
const TunnelOutlineC::ElementT* TunnelOutlineC::FindNeighbour(std::size_t index, bool ahead) const
{
    const std::size_t count = m_elements.size();
    for (std::size_t i = 1; i < count; ++i) {
        if (!m_bClosed && (ahead ? index + i >= count : i > index)) {
            return nullptr;
        }
        // Adding count before subtracting keeps the unsigned index from wrapping: one back from 0
        // among 4 elements is (0 + 4 - 1) % 4 = 3.
        const ElementT& element = m_elements[(ahead ? index + i : index + count - i) % count];
        if (HasLength(element)) {
            return &element;
        }
    }
    return nullptr;
}

bool TunnelOutlineC::FindsDirection()
{
    if (std::ranges::none_of(m_elements, HasLength)) {
        return false;
    }
    double twice = 0.0;
    // Starting from the last end closes a gap with a straight, so an open outline gets a direction
    // too.
    double lastX = m_elements.back().x1;
    double lastY = m_elements.back().y1;
    const auto add = [&](double x, double y) {
        twice += lastX * y - lastY * x;
        lastX = x;
        lastY = y;
    };
    for (const ElementT& element : m_elements) {
        add(element.x0, element.y0);
        add(element.x1, element.y1);
        // Twice the area between arc and chord. A circle of radius 1 in two halves has corners
        // that add nothing, but each half adds π: together 2π, twice its area, negative when drawn
        // clockwise.
        const double bulge = element.radius * element.radius * (element.sweep - std::sin(element.sweep));
        twice += element.radius > 0.0 ? -bulge : bulge;
    }
    m_bClockwise = twice < 0.0;
    m_bClosed = std::hypot(m_elements.front().x0 - m_elements.back().x1, m_elements.front().y0 - m_elements.back().y1) <
                CLOSED_TOLERANCE;
    return true;
}

/// How far an element leaves its chord, positive when it turns right.
double TunnelOutlineC::GetRise(const ElementT& element)
{
    if (element.radius == 0.0) {
        return 0.0;
    }
    const double half = std::hypot(element.x1 - element.x0, element.y1 - element.y0) / 2.0;
    const double toChord = std::sqrt(std::max(element.radius * element.radius - half * half, 0.0));
    // With radius 5 and a chord of 6 the short arc rises 5 - 4 = 1, the long one 5 + 4 = 9.
    return std::copysign(std::abs(element.radius) + (element.isLong ? toChord : -toChord), element.radius);
}

// The reverse of GetRise for the ends that the element has now, so these must be set first. Half a
// chord of 3 and a rise of 9 give (9 + 81) / 18 = 5, and long because 9 > 3.
void TunnelOutlineC::SetRise(ElementT& element, double rise)
{
    constexpr double flattest = 1e-6;

    const double half = std::hypot(element.x1 - element.x0, element.y1 - element.y0) / 2.0;
    element.radius = std::abs(rise) < flattest ? 0.0 : (half * half + rise * rise) / (2.0 * rise);
    element.isLong = std::abs(rise) > half;
}

// Direction and closedness come from the first outline. The result must not be the second one,
// whose elements would be overwritten before they are read, and it may be half filled when this
// returns false.
bool TunnelOutlineC::Interpolate(const TunnelOutlineC& from, const TunnelOutlineC& to, double share,
                                 TunnelOutlineC& result)
{
    // Flatter than this no arc is: a straight that becomes an arc starts as one.
    constexpr double flattest = 1e-10;

    if (from.m_elements.size() != to.m_elements.size()) {
        return false;
    }
    result.m_elements.resize(from.m_elements.size());
    result.m_bClockwise = from.m_bClockwise;
    result.m_bClosed = from.m_bClosed;
    for (std::size_t i = 0; i < from.m_elements.size(); ++i) {
        const ElementT& a = from.m_elements[i];
        const ElementT& b = to.m_elements[i];
        ElementT& own = result.m_elements[i];
        own = a;
        own.x0 += share * (b.x0 - a.x0);
        own.y0 += share * (b.y0 - a.y0);
        own.x1 += share * (b.x1 - a.x1);
        own.y1 += share * (b.y1 - a.y1);
        if (a.radius * b.radius < 0.0 || a.isLong != b.isLong) {
            // The radius alone would let the outline jump.
            SetRise(own, std::lerp(GetRise(a), GetRise(b), share));
        } else if (a.radius != 0.0 && b.radius != 0.0) {
            own.radius = std::lerp(a.radius, b.radius, share);
        } else if (a.radius != 0.0 || b.radius != 0.0) {
            const double radius = a.radius + b.radius;
            // The square of the curvature grows evenly with the share. A quarter of the way from a
            // straight to radius 10 gives 0.25 / 100 = 0.0025, thus a radius of 20.
            const double bend = (a.radius != 0.0 ? 1.0 - share : share) / (radius * radius);
            own.radius = std::copysign(1.0 / std::sqrt(std::max(bend, flattest)), radius);
        }
        // Centre and sweep copied from the first outline no longer fit the moved ends.
        if (!Complete(own)) {
            return false;
        }
    }
    return std::ranges::any_of(result.m_elements, HasLength);
}

// Each element offers its foot when the point lies beside it, otherwise its nearer end; the
// smallest distance wins.
TunnelOutlineC::PlaceT TunnelOutlineC::Find(double x, double y) const
{
    PlaceT nearest{GMP::UNDEFINED, GMP::UNDEFINED, std::numeric_limits<double>::infinity()};
    double right = 0.0;
    for (std::size_t i = 0; i < m_elements.size(); ++i) {
        const ElementT& element = m_elements[i];
        PlaceT place{};
        double side = 0.0;
        bool isBeside = false;
        if (element.radius == 0.0) {
            const double dx = element.x1 - element.x0;
            const double dy = element.y1 - element.y0;
            const double square = dx * dx + dy * dy;
            if (square < NO_LENGTH * NO_LENGTH) {
                continue;  // its place is the end of others
            }
            const double share = ((x - element.x0) * dx + (y - element.y0) * dy) / square;
            isBeside = share >= 0.0 && share <= 1.0;
            // Positive to the right of the drawing direction, as for arcs below.
            side = ((x - element.x0) * dy - (y - element.y0) * dx) / std::sqrt(square);
            place = {element.x0 + share * dx, element.y0 + share * dy, std::abs(side)};
        } else {
            const double wx = x - element.centreX;
            const double wy = y - element.centreY;
            const double toCentre = std::hypot(wx, wy);
            // From the centre itself there is no direction to compare; the nearer end then serves,
            // being as near as the rest of the arc.
            isBeside = toCentre > 0.0 && GetTurn(element.x0 - element.centreX, element.y0 - element.centreY, wx, wy,
                                                 element.radius > 0.0) <= element.sweep;
            // Measured rather than taken from the element, whose radius may be a hair less than
            // half its chord.
            const double radius = std::hypot(element.x0 - element.centreX, element.y0 - element.centreY);
            side = (radius - toCentre) * (element.radius > 0.0 ? 1.0 : -1.0);
            const double scale = radius / toCentre;
            place = {element.centreX + scale * wx, element.centreY + scale * wy, std::abs(side)};
        }
        if (isBeside) {
            if (place.distance < nearest.distance) {
                nearest = place;
                right = side;
            }
            continue;
        }
        // Nearest to a corner: its side is that of the mean of both tangents.
        const bool isAtEnd = std::hypot(x - element.x1, y - element.y1) < std::hypot(x - element.x0, y - element.y0);
        place.x = isAtEnd ? element.x1 : element.x0;
        place.y = isAtEnd ? element.y1 : element.y0;
        place.distance = std::hypot(x - place.x, y - place.y);
        if (place.distance < nearest.distance) {
            // One tangent alone can mislead at a sharp corner. Arriving along (1, 0) and leaving
            // along (-0.8, -0.6), the point (1, -0.1) off the corner is right of the first
            // straight, yet the sum (0.2, -0.6) gives -0.58: left, outside the right turn.
            const TangentsT own = GetTangents(element);
            double tx = isAtEnd ? own.ex : own.sx;
            double ty = isAtEnd ? own.ey : own.sy;
            if (const ElementT* const neighbour = FindNeighbour(i, isAtEnd); neighbour != nullptr) {
                const TangentsT other = GetTangents(*neighbour);
                tx += isAtEnd ? other.sx : other.ex;
                ty += isAtEnd ? other.sy : other.ey;
            }
            nearest = place;
            right = (x - place.x) * ty - (y - place.y) * tx;
        }
    }
    // The inside is on the right of an outline drawn clockwise and on the left of any other.
    if ((right > 0.0) == m_bClockwise) {
        nearest.distance = -nearest.distance;
    }
    return nearest;
}

}  // namespace RCL
