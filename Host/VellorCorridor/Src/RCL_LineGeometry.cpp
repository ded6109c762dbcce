/*
 * Turns distances along a line into places, directions, curvatures and heights. The line is held
 * as elements and, finer, as pieces in order of their start, with gaps as pieces of their own.
 * GetSpot searches the piece for a distance and fills a spot; GetCurvature and GetHeight then go
 * by the piece noted in it, without a new search. Lengths within a piece and distances along the
 * line differ by the scale of the piece. Sampling and measuring walk over the pieces in turn.
 */
#include "RCL_LineGeometry.h"

#include "GMP_TransitionCurve.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

// Places this near to an end count as the end itself, and those this near to the border of a gap
// as outside the gap.
constexpr double END_TOLERANCE = 1e-7;

/// Adds places so near each other that their chords keep the tolerance: one of length c lies c² / 8R beside its arc.
void Divide(std::vector<double>& places, double from, double to, double bend, double tolerance)
{
    // With a radius of 200 and a tolerance of 0.01 the chord is sqrt(0.08 / 0.005) = 4, so a
    // length of 30 gets 8 steps of 3.75.
    const double chord = std::sqrt(8.0 * tolerance / bend);
    // Without bend the chord is infinite and the count 0; the maximum leaves one step, that is,
    // both ends.
    const int count = std::max(static_cast<int>(std::ceil((to - from) / chord)), 1);
    for (int i = 0; i <= count; ++i) {
        places.push_back(from + (to - from) * i / count);
    }
}

}  // namespace

LineGeometryC::PlaceT LineGeometryC::GetPlace(const PieceT& piece, double along) const
{
    const PlaceT& from = piece.from;
    if (piece.kind == PK_Arc) {
        // From the start, not from the centre: that may be very far away.
        const double turn = piece.curvature * along;
        const double sine = std::sin(turn);
        const double cosine = std::cos(turn);
        const double half = std::sin(turn / 2.0);
        const double ahead = sine / piece.curvature;
        // Equals (1 - cos) / curvature, but the half angle keeps the digits that the subtraction
        // would lose on very flat arcs.
        const double left = 2.0 * half * half / piece.curvature;
        return {from.x + ahead * from.ux - left * from.uy, from.y + ahead * from.uy + left * from.ux,
                from.ux * cosine - from.uy * sine, from.uy * cosine + from.ux * sine};
    }
    if (piece.kind == PK_Curve) {
        const auto& element = m_elements[static_cast<std::size_t>(piece.element)];
        // A piece may begin inside its element, so its own start there is added.
        const GMP::PlaceT place = element.segment->GetPlace(piece.fromElement + along);
        return {place.x, place.y, std::cos(place.direction), std::sin(place.direction)};
    }
    // Straights, and gaps as well, run on from the start in its direction.
    return {from.x + along * from.ux, from.y + along * from.uy, from.ux, from.uy};
}

double LineGeometryC::GetPieceCurvature(const PieceT& piece, double along) const
{
    if (piece.kind != PK_Curve) {
        return piece.curvature;
    }
    const ElementT& element = m_elements[static_cast<std::size_t>(piece.element)];
    const auto* curve = dynamic_cast<const GMP::TransitionCurveC*>(element.segment.Get());
    const double from = piece.fromElement + along;
    if (curve != nullptr && curve->GetGeometryType() != GMP::GeometryBaseC::GT_CubicParabola) {
        // An undefined radius stands for a straight end, so its curvature is 0.
        const auto getCurvature = [](double radius) { return GMP::IsNAN(radius) ? 0.0 : 1.0 / radius; };
        const double start = getCurvature(curve->GetStartRadius());
        const double end = getCurvature(curve->GetEndRadius());
        double share = std::clamp(from / element.length, 0.0, 1.0);
        if (curve->GetGeometryType() == GMP::GeometryBaseC::GT_Bloss) {
            // Bloss curves change by 3s² - 2s³ instead of evenly: at a quarter of the length the
            // share is 0.156, not 0.25.
            share *= share * (3.0 - 2.0 * share);
        }
        // Negative is a turn to the right, as in the arcs of GetPlace.
        return (start + (end - start) * share) * (curve->IsClockwise() ? -1.0 : 1.0);
    }
    // Others by how their direction changes; at a straight end that is nothing.
    const double step = element.length * 1e-6;
    // At the ends of the element the interval is cut to one side, hence the division by its real
    // width.
    const double low = std::clamp(from - step, 0.0, element.length);
    const double high = std::clamp(from + step, 0.0, element.length);
    const double inside =
        (element.segment->GetPlace(high).direction - element.segment->GetPlace(low).direction) / (high - low);
    if (curve == nullptr || (from > step && from < element.length - step)) {
        return inside;
    }
    // Near an end the difference quotient of a straight end isn't quite 0, so the radius decides.
    const double radius = from <= step ? curve->GetStartRadius() : curve->GetEndRadius();
    return GMP::IsNAN(radius) ? 0.0 : inside;
}

double LineGeometryC::GetCurvature(const LineSpotT& spot) const
{
    const PieceT& piece = m_pieces[static_cast<std::size_t>(spot.piece)];
    // Extensions are straight, and a gap has no curve to speak of.
    return spot.status == EXT_None ? GetPieceCurvature(piece, spot.fromPiece) : 0.0;
}

std::vector<std::vector<LineSpotT>> LineGeometryC::Sample(double toleranceHz, double toleranceVt) const
{
    std::vector<std::vector<LineSpotT>> parts;
    for (auto first = m_elements.begin(); first != m_elements.end();) {
        // Relies on the elements of a part standing next to each other.
        const auto end =
            std::find_if(first, m_elements.end(), [&](const auto& other) { return other.part != first->part; });
        parts.push_back(SamplePart({first, end}, toleranceHz, toleranceVt));
        first = end;
    }
    return parts;
}

// Collects the places that the plan needs and those that the profile needs, then merges them into
// one row of spots, so that both tolerances hold at once.
std::vector<LineSpotT> LineGeometryC::SamplePart(std::span<const ElementT> elements, double toleranceHz,
                                                 double toleranceVt) const
{
    std::vector<double> places;
    // The first gap behind the start ends the part.
    for (std::size_t i = elements.front().firstPiece; i < m_pieces.size() && m_pieces[i].kind != PK_Gap; ++i) {
        const PieceT& piece = m_pieces[i];
        // The sharper end sets the spacing for the whole piece.
        const double bend = std::max(std::abs(piece.curvature), std::abs(piece.endCurvature));
        Divide(places, piece.start, piece.start + piece.length, bend, toleranceHz);
    }
    const double start = elements.front().start;
    const double end = elements.back().start + elements.back().length;
    for (const auto& element : m_profile.GetElements()) {
        // Profile elements know nothing of parts, so only their overlap with this one is divided.
        const double from = std::max(element.start, start);
        const double to = std::min(element.end, end);
        if (from < to) {
            const double bend = GMP::IsNAN(element.radius) ? 0.0 : 1.0 / std::abs(element.radius);
            Divide(places, from, to, bend, toleranceVt);
        }
    }
    std::ranges::sort(places);
    // Passed to GetSpot, so that the end of the part isn't taken for the start of a gap or of the
    // next part.
    const int lastElement = m_pieces[elements.back().firstPiece].element;
    std::vector<LineSpotT> spots;
    for (const double place : places) {
        // Neighbouring pieces both add their common end, and profile elements may end there, too;
        // such repeats would give chords of no length.
        if (spots.empty() || place - spots.back().distance > 1e-6) {
            spots.push_back(GetSpot(std::min(place, end), lastElement));
        }
    }
    return spots;
}

// A running total, beginning with 0 at 0: each step adds its length times the factor for the
// curvature there.
std::vector<LineGeometryC::MeasureT> LineGeometryC::Measure(double (*getFactor)(double, double), double chord) const
{
    constexpr int stepsOnCurve = 8;

    std::vector<MeasureT> measures{{0.0, 0.0}};
    for (const PieceT& piece : m_pieces) {
        // Straights and arcs have one curvature throughout, so a single step is enough for them.
        const int steps = piece.kind == PK_Curve ? stepsOnCurve : 1;
        const double step = piece.length * piece.scale / steps;
        for (int i = 0; i < steps; ++i) {
            const double curvature = GetPieceCurvature(piece, (i + 0.5) * step);
            const double measure = measures.back().measure + step * getFactor(curvature, chord);
            measures.push_back({piece.start + (i + 1) * step, measure});
        }
    }
    return measures;
}

LineSpotT LineGeometryC::MakeSpot(std::size_t index, double along) const
{
    const PieceT& piece = m_pieces[index];
    const PlaceT place = GetPlace(piece, along);
    // The scale converts the length within the piece into distance along the line.
    return {.distance = piece.start + along * piece.scale,
            .x = place.x,
            .y = place.y,
            .ux = place.ux,
            .uy = place.uy,
            .direction = piece.direction,
            .offset = 0.0,
            .fromPiece = along,
            .piece = static_cast<int>(index),
            .status = piece.kind == PK_Gap ? EXT_InGap : EXT_None};
}

LineSpotT LineGeometryC::MakeExtensionSpot(bool atEnd, double beyond, double offset) const
{
    if (std::abs(beyond) <= END_TOLERANCE) {
        // A hair outside becomes exactly the end, which gives the status EXT_None below instead of
        // an extension.
        beyond = 0.0;
    }
    const PieceT& piece = atEnd ? m_pieces.back() : m_pieces.front();
    const PlaceT& tip = atEnd ? piece.to : piece.from;
    const ExtStatusT outside = atEnd ? EXT_BeyondEnd : EXT_BeforeStart;
    // Before the start beyond is negative, so the same sums work at both ends: -5 goes 5 back from
    // the first point against its direction.
    return {.distance = (atEnd ? m_dLength : 0.0) + beyond,
            .x = tip.x + beyond * tip.ux,
            .y = tip.y + beyond * tip.uy,
            .ux = tip.ux,
            .uy = tip.uy,
            .direction = GMP::UNDEFINED,
            .offset = offset,
            .fromPiece = (atEnd ? piece.length : 0.0) + beyond,
            .piece = atEnd ? static_cast<int>(m_pieces.size()) - 1 : 0,
            .status = beyond == 0.0 ? EXT_None : outside};
}

LineSpotT LineGeometryC::GetSpot(double distance, int element) const
{
    if (distance < 0.0) {
        return MakeExtensionSpot(false, distance);
    }
    if (distance > m_dLength) {
        return MakeExtensionSpot(true, distance - m_dLength);
    }
    const auto next = std::ranges::upper_bound(m_pieces, distance, {}, &PieceT::start);
    // The last piece that starts at or before the distance; where two meet, that is the later one.
    auto index = static_cast<std::size_t>(next - m_pieces.begin()) - 1;
    // Steps back at a joint when an element is given. If elements 0 and 1 meet at 50, GetSpot(50,
    // 0) is the end of the first, while a negative element leaves it at the start of the second.
    while (index > 0 && element >= 0 && distance <= m_pieces[index].start &&
           (m_pieces[index].element > element || m_pieces[index].kind == PK_Gap)) {
        --index;
    }
    const PieceT& piece = m_pieces[index];
    // A piece with a scale of 0 takes up no distance, so its start is used instead of dividing by
    // zero.
    const double along = piece.scale > 0.0 ? (distance - piece.start) / piece.scale : 0.0;
    return MakeSpot(index, std::min(along, piece.length));
}

bool LineGeometryC::IsInGap(double distance) const
{
    // The ends and extensions are never in a gap, and a line of a single part has none.
    if (!(distance > 0.0 && distance < m_dLength) || m_elements.front().part == m_elements.back().part) {
        return false;
    }
    const auto next = std::ranges::upper_bound(m_elements, distance, {}, &ElementT::start);
    const ElementT& element = *(next - 1);
    // The order matters: within the last element there is no next one, and the first comparison
    // fails before next is read.
    return distance > element.start + element.length + END_TOLERANCE && distance < next->start - END_TOLERANCE;
}

HeightSpotT LineGeometryC::GetHeight(const LineSpotT& spot) const
{
    // A profile takes precedence over heights at the ends of pieces.
    if (!m_profile.IsEmpty()) {
        // Profiles are rounded, too: at a road's first and last section they may end a hair too early.
        return spot.status == EXT_None ? m_profile.GetHeight(spot.distance, SHORTEST_GAP)
                                       : m_profile.GetHeight(spot.distance);
    }
    HeightSpotT height;
    if (!m_bHeights) {
        return height;
    }
    const PieceT& piece = m_pieces[static_cast<std::size_t>(spot.piece)];
    // On extensions the grade of the outermost piece runs on: from 100 to 102 over a length of 50
    // it is 0.04, and at 60 the height is 102.4.
    height.grade = (piece.endHeight - piece.startHeight) / piece.length;
    // An end keeps its height when the other one has none.
    height.height = spot.fromPiece == 0.0            ? piece.startHeight
                    : spot.fromPiece == piece.length ? piece.endHeight
                                                     : piece.startHeight + height.grade * spot.fromPiece;
    // A missing height reads as a gap in the heights, even where the line itself has none.
    height.status = GMP::IsNAN(height.height) ? EXT_InGap : spot.status;
    height.type = height.status == EXT_InGap ? ET_Gap : ET_Straight;
    return height;
}

}  // namespace RCL
