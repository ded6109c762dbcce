#include "RCL_LineGeometry.h"

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "GMP_TransitionCurve.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

constexpr double SHORTEST_ELEMENT = 1e-7;
constexpr double SHORTEST_GAP = 0.001;
constexpr double END_TOLERANCE = 1e-7;
/// Elements may miss each other by a millimetre; what is found twice there is one.
constexpr double JOINT_TOLERANCE = 0.0015;
/// This near a cutting line a corner lies on it.
constexpr double TOUCH_TOLERANCE = 1e-6;
constexpr double ARC_TURN = 0.5;
constexpr double CURVE_TURN = 0.1;

int GetTransitionType(const GMP::TransitionCurveC& curve)
{
    const int kind = curve.GetTransitionKind();
    if (kind == GMP::TransitionCurveC::TK_None) {
        return ET_Unknown;
    }
    switch (curve.GetGeometryType()) {
        case GMP::GeometryBaseC::GT_CubicParabola:
            return ET_CubicIn + kind - 1;
        case GMP::GeometryBaseC::GT_Bloss:
            return ET_BlossIn + kind - 1;
        default:
            return ET_ClothoidIn + kind - 1;
    }
}

int GetElementType(const GMP::SegmentC& segment)
{
    switch (segment.GetGeometryType()) {
        case GMP::GeometryBaseC::GT_LineSegment:
            return ET_Straight;
        case GMP::GeometryBaseC::GT_CircularArc:
            return ET_Circle;
        case GMP::GeometryBaseC::GT_MultipointCurve:
            return ET_Multipoint;
        case GMP::GeometryBaseC::GT_Parabola2:
            return ET_Parabola;
        default:
            break;
    }
    const auto* transition = dynamic_cast<const GMP::TransitionCurveC*>(&segment);
    return transition != nullptr ? GetTransitionType(*transition) : ET_Unknown;
}

/// Zero of a smooth function between two places where its signs differ: Newton steps that never leave the bracket.
/// `get` gives value and slope.
template <class FunctionT>
double FindZero(double low, double high, double atLow, double atHigh, FunctionT&& get)
{
    const bool isLowPositive = atLow > 0.0;
    double at = atLow == atHigh ? low : low + (high - low) * atLow / (atLow - atHigh);
    for (int round = 0; round < 60; ++round) {
        const auto [value, slope] = get(at);
        ((value > 0.0) == isLowPositive ? low : high) = at;
        double next = at - value / slope;
        if (!(next >= low && next <= high)) {
            next = (low + high) / 2.0;
        }
        const double step = std::abs(next - at);
        at = next;
        if (step < 1e-9) {
            break;
        }
    }
    return at;
}

/// Makes one of neighbours that are the same; `merge` says so, and may change the first, which stays.
template <class MergeT>
void Merge(std::vector<LineSpotT>& spots, MergeT&& merge)
{
    std::size_t count = 1;
    for (std::size_t i = 1; i < spots.size(); ++i) {
        if (!merge(spots[count - 1], spots[i])) {
            spots[count++] = spots[i];
        }
    }
    spots.resize(count);
}

}  // namespace

GMP::RefCountPtrC<LineGeometryC> LineGeometryC::Create(const GMP::PolycurveC& line, const std::vector<double>& stations)
{
    GMP::RefCountPtrC<LineGeometryC> geometry(new LineGeometryC);
    const unsigned paths = line.GetPathCount();
    double pathStart = 0.0;
    for (unsigned i = 0; i < paths; ++i) {
        GMP::RefCountPtrC<GMP::PathC> path;
        line.GetPath(i, path);
        double gapLength = GMP::UNDEFINED;
        if (i > 0 && stations.size() == paths) {
            gapLength = stations[i] - stations[i - 1] - (geometry->m_dLength - pathStart);
        }
        const std::size_t before = geometry->m_elements.size();
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        for (unsigned j = 0; path->GetSegment(j, segment) == S_OK; ++j) {
            geometry->AddSegment(segment, j == 0 ? gapLength : GMP::UNDEFINED);
        }
        if (geometry->m_elements.size() > before) {
            pathStart = geometry->m_elements[before].start;
        }
    }
    if (geometry->m_pieces.empty()) {
        return {};
    }
    geometry->m_nodes.reserve(geometry->m_pieces.size());
    geometry->BuildTree(0, static_cast<unsigned>(geometry->m_pieces.size()));
    if (const auto* line3D = dynamic_cast<const GMP::Polyline3DC*>(&line)) {
        geometry->m_profile = ProfileGeometryC(*line3D->GetProfile());
    }
    return geometry;
}

void LineGeometryC::AddPiece(const PieceT& piece)
{
    m_bHeights = m_bHeights || !GMP::IsNAN(piece.startHeight + piece.endHeight);
    m_pieces.push_back(piece);
    if (piece.kind == PK_Straight || piece.kind == PK_Gap) {
        m_pieces.back().direction = std::atan2(piece.uy, piece.ux);
    }
    m_dLength = piece.start + piece.length * piece.scale;
}

void LineGeometryC::AddSegment(const GMP::RefCountPtrC<GMP::SegmentC>& segment, double gapLength)
{
    const double length = segment->IsEmpty() ? 0.0 : segment->GetLength();
    if (!(length > SHORTEST_ELEMENT) || !std::isfinite(length)) {
        return;
    }
    const GMP::Point3DC& from = *segment->GetFromPoint();
    const GMP::Point3DC& to = *segment->GetToPoint();
    const int number = static_cast<int>(m_elements.size());
    int part = m_elements.empty() ? 1 : m_elements.back().part;
    if (!m_pieces.empty()) {
        const PieceT last = m_pieces.back();
        const double dx = from.GetX() - last.ex;
        const double dy = from.GetY() - last.ey;
        const double chord = std::hypot(dx, dy);
        if (chord > SHORTEST_GAP) {
            const double scale = gapLength >= 0.0 ? gapLength / chord : 1.0;
            const double ux = dx / chord;
            const double uy = dy / chord;
            AddPiece({last.ex, last.ey, ux, uy, from.GetX(), from.GetY(), ux, uy, chord, m_dLength, scale, 0.0, 0.0,
                      0.0, GMP::UNDEFINED, last.endHeight, from.GetZ(), number, PK_Gap});
            ++part;
        }
    }
    const double start = m_dLength;
    m_elements.push_back(
        {segment, start, length, GetElementType(*segment), part, static_cast<unsigned>(m_pieces.size())});

    const auto addStraight = [&](const GMP::Point3DC& a, const GMP::Point3DC& b) {
        const double own = GMP::PlanDistance(a, b);
        if (own > SHORTEST_ELEMENT) {
            const double ux = (b.GetX() - a.GetX()) / own;
            const double uy = (b.GetY() - a.GetY()) / own;
            AddPiece({a.GetX(), a.GetY(), ux, uy, b.GetX(), b.GetY(), ux, uy, own, m_dLength, 1.0, 0.0, 0.0,
                      m_dLength - start, GMP::UNDEFINED, a.GetZ(), b.GetZ(), number, PK_Straight});
        }
    };
    if (segment->GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment) {
        addStraight(from, to);
    } else if (const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(segment.Get())) {
        for (unsigned i = 0; i <= curve->GetPointCount(); ++i) {
            addStraight(curve->GetVertex(i), curve->GetVertex(i + 1));
        }
    } else {
        const auto* arc = dynamic_cast<const GMP::CircularArcC*>(segment.Get());
        const double curvature = arc != nullptr ? -1.0 / arc->GetRadius() : 0.0;
        double turn = std::abs(segment->GetPlace(length).direction - segment->GetPlace(0.0).direction);
        turn = arc != nullptr ? length * std::abs(curvature) / ARC_TURN : turn / CURVE_TURN;
        const int count = std::max(static_cast<int>(std::ceil(turn)), arc != nullptr ? 1 : 4);
        for (int i = 0; i < count; ++i) {
            const double a = length * i / count;
            const double b = length * (i + 1) / count;
            const GMP::PlaceT p = segment->GetPlace(a);
            const GMP::PlaceT q = segment->GetPlace(b);
            const double rise = (to.GetZ() - from.GetZ()) / length;
            AddPiece({p.x, p.y, std::cos(p.direction), std::sin(p.direction), q.x, q.y, std::cos(q.direction),
                      std::sin(q.direction), b - a, start + a, 1.0, curvature, curvature, a, GMP::UNDEFINED,
                      from.GetZ() + rise * a, from.GetZ() + rise * b, number, arc != nullptr ? PK_Arc : PK_Curve});
            if (arc == nullptr) {
                m_pieces.back().endCurvature = GetPieceCurvature(m_pieces.back(), b - a);
                m_pieces.back().curvature = GetPieceCurvature(m_pieces.back(), 0.0);
            }
        }
    }
    // Exactly the sum that callers form, so that the end of an element is the start of the next.
    m_dLength = start + length;
}

unsigned LineGeometryC::BuildTree(unsigned first, unsigned end)
{
    constexpr unsigned leafSize = 4;

    // The end before the first piece counts in: a joint is looked at together with the piece behind it.
    const unsigned from = first > 0 ? first - 1 : first;
    double left = m_pieces[first].x, right = left, bottom = m_pieces[first].y, top = bottom;
    double ux = 0.0, uy = 0.0, bulge = 0.0;
    for (unsigned i = from; i < end; ++i) {
        const PieceT& piece = m_pieces[i];
        if (i >= first) {
            left = std::min({left, piece.x, piece.ex});
            right = std::max({right, piece.x, piece.ex});
            bottom = std::min({bottom, piece.y, piece.ey});
            top = std::max({top, piece.y, piece.ey});
            if (piece.kind == PK_Arc || piece.kind == PK_Curve) {
                bulge = std::max(bulge, piece.length * std::max(ARC_TURN, CURVE_TURN) / 4.0);
            }
            ux += piece.ux;
            uy += piece.uy;
        }
        ux += piece.eux;
        uy += piece.euy;
    }
    const double size = std::hypot(ux, uy);
    ConeT cone{size > 0.0 ? ux / size : 1.0, size > 0.0 ? uy / size : 0.0, 1.0, 0.0};
    for (unsigned i = from; i < end; ++i) {
        const PieceT& piece = m_pieces[i];
        if (i >= first) {
            cone.cosine = std::min(cone.cosine, piece.ux * cone.ux + piece.uy * cone.uy);
        }
        cone.cosine = std::min(cone.cosine, piece.eux * cone.ux + piece.euy * cone.uy);
    }
    cone.cosine -= 1e-12;
    cone.sine = std::sqrt(std::max(1.0 - cone.cosine * cone.cosine, 0.0));

    const bool isLeaf = end - first <= leafSize;
    const double radius = std::hypot(right - left, top - bottom) / 2.0 + bulge + 2.0 * SHORTEST_GAP;
    const auto index = static_cast<unsigned>(m_nodes.size());
    m_nodes.push_back({(left + right) / 2.0, (bottom + top) / 2.0, radius, first, isLeaf ? end - first : 0U, 0U});
    m_cones.push_back(cone);
    if (!isLeaf) {
        const unsigned middle = (first + end) / 2;
        BuildTree(first, middle);
        const unsigned second = BuildTree(middle, end);
        m_nodes[index].right = second;
    }
    return index;
}

template <class SkipT, class LookT>
void LineGeometryC::Walk(SkipT&& skip, LookT&& look) const
{
    unsigned waiting[40];
    int count = 0;
    unsigned at = 0;
    while (true) {
        const NodeT& node = m_nodes[at];
        if (!skip(node, at)) {
            if (node.size == 0) {
                waiting[count++] = node.right;
                ++at;
                continue;
            }
            for (std::size_t i = 0; i < node.size; ++i) {
                look(node.first + i);
            }
        }
        if (count == 0) {
            return;
        }
        at = waiting[--count];
    }
}

LineGeometryC::PlaceT LineGeometryC::GetPlace(const PieceT& piece, double along) const
{
    if (piece.kind == PK_Arc) {
        // From the start, not from the centre: that may be very far away.
        const double turn = piece.curvature * along;
        const double sine = std::sin(turn);
        const double cosine = std::cos(turn);
        const double half = std::sin(turn / 2.0);
        const double ahead = sine / piece.curvature;
        const double left = 2.0 * half * half / piece.curvature;
        return {piece.x + ahead * piece.ux - left * piece.uy, piece.y + ahead * piece.uy + left * piece.ux,
                piece.ux * cosine - piece.uy * sine, piece.uy * cosine + piece.ux * sine};
    }
    if (piece.kind == PK_Curve) {
        const auto& element = m_elements[static_cast<std::size_t>(piece.element)];
        const GMP::PlaceT place = element.segment->GetPlace(piece.fromElement + along);
        return {place.x, place.y, std::cos(place.direction), std::sin(place.direction)};
    }
    return {piece.x + along * piece.ux, piece.y + along * piece.uy, piece.ux, piece.uy};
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
        const auto getCurvature = [](double radius) { return GMP::IsNAN(radius) ? 0.0 : 1.0 / radius; };
        const double start = getCurvature(curve->GetStartRadius());
        const double end = getCurvature(curve->GetEndRadius());
        double share = std::clamp(from / element.length, 0.0, 1.0);
        if (curve->GetGeometryType() == GMP::GeometryBaseC::GT_Bloss) {
            share *= share * (3.0 - 2.0 * share);
        }
        return (start + (end - start) * share) * (curve->IsClockwise() ? -1.0 : 1.0);
    }
    // Others by how their direction changes; at a straight end that is nothing.
    const double step = element.length * 1e-6;
    const double low = std::clamp(from - step, 0.0, element.length);
    const double high = std::clamp(from + step, 0.0, element.length);
    const double inside =
        (element.segment->GetPlace(high).direction - element.segment->GetPlace(low).direction) / (high - low);
    if (curve == nullptr || (from > step && from < element.length - step)) {
        return inside;
    }
    const double radius = from <= step ? curve->GetStartRadius() : curve->GetEndRadius();
    return GMP::IsNAN(radius) ? 0.0 : inside;
}

double LineGeometryC::GetCurvature(const LineSpotT& spot) const
{
    const PieceT& piece = m_pieces[static_cast<std::size_t>(spot.piece)];
    return spot.status == EXT_None ? GetPieceCurvature(piece, spot.fromPiece) : 0.0;
}

std::vector<std::vector<LineSpotT>> LineGeometryC::Sample(double toleranceHz, double toleranceVt) const
{
    // A chord of length c lies c² / 8R beside its arc.
    const auto divide = [](std::vector<double>& places, double from, double to, double bend, double tolerance) {
        const double chord = std::sqrt(8.0 * tolerance / bend);
        const int count = std::max(static_cast<int>(std::ceil((to - from) / chord)), 1);
        for (int i = 0; i <= count; ++i) {
            places.push_back(from + (to - from) * i / count);
        }
    };
    std::vector<std::vector<LineSpotT>> parts;
    for (std::size_t first = 0; first < m_elements.size();) {
        std::vector<double> places;
        const double start = m_elements[first].start;
        double end = start;
        const int part = m_elements[first].part;
        for (; first < m_elements.size() && m_elements[first].part == part; ++first) {
            const ElementT& element = m_elements[first];
            end = element.start + element.length;
            for (std::size_t i = element.firstPiece; i < m_pieces.size() && m_pieces[i].kind != PK_Gap &&
                                                     m_pieces[i].element == m_pieces[element.firstPiece].element;
                 ++i) {
                const PieceT& piece = m_pieces[i];
                const double bend = std::max(std::abs(piece.curvature), std::abs(piece.endCurvature));
                divide(places, piece.start, piece.start + piece.length, bend, toleranceHz);
            }
        }
        for (const auto& element : m_profile.GetElements()) {
            const double from = std::max(element.start, start);
            const double to = std::min(element.end, end);
            if (from < to) {
                divide(places, from, to, GMP::IsNAN(element.radius) ? 0.0 : 1.0 / std::abs(element.radius),
                       toleranceVt);
            }
        }
        std::ranges::sort(places);
        std::vector<LineSpotT>& spots = parts.emplace_back();
        for (const double place : places) {
            if (spots.empty() || place - spots.back().distance > 1e-6) {
                spots.push_back(GetSpot(std::min(place, end), m_pieces[m_elements[first - 1].firstPiece].element));
            }
        }
    }
    return parts;
}

std::vector<LineGeometryC::MeasureT> LineGeometryC::Measure(double (*getFactor)(double, double), double chord) const
{
    constexpr int stepsOnCurve = 8;

    std::vector<MeasureT> measures{{0.0, 0.0}};
    for (const PieceT& piece : m_pieces) {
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

LineSpotT LineGeometryC::MakeSpot(std::size_t index, double along, double offset) const
{
    const PieceT& piece = m_pieces[index];
    const PlaceT place = GetPlace(piece, along);
    return {piece.start + along * piece.scale,
            place.x,
            place.y,
            place.ux,
            place.uy,
            piece.direction,
            offset,
            along,
            static_cast<int>(index),
            piece.kind == PK_Gap ? EXT_InGap : EXT_None};
}

LineSpotT LineGeometryC::MakeExtensionSpot(bool atEnd, double beyond, double offset) const
{
    const PieceT& piece = atEnd ? m_pieces.back() : m_pieces.front();
    const int index = atEnd ? static_cast<int>(m_pieces.size()) - 1 : 0;
    const double end = atEnd ? piece.length : 0.0;
    if (std::abs(beyond) <= END_TOLERANCE) {
        beyond = 0.0;
    }
    const double ux = atEnd ? piece.eux : piece.ux;
    const double uy = atEnd ? piece.euy : piece.uy;
    const ExtStatusT status = beyond == 0.0 ? EXT_None : atEnd ? EXT_BeyondEnd : EXT_BeforeStart;
    return {(atEnd ? m_dLength : 0.0) + beyond,
            (atEnd ? piece.ex : piece.x) + beyond * ux,
            (atEnd ? piece.ey : piece.y) + beyond * uy,
            ux,
            uy,
            GMP::UNDEFINED,
            offset,
            end + beyond,
            index,
            status};
}

double LineGeometryC::FindFootOnPiece(const PieceT& piece, double x, double y, double ahead, double aheadOfEnd) const
{
    if (piece.kind == PK_Curve) {
        return FindFootOnCurve(piece, x, y, ahead, aheadOfEnd);
    }
    if (ahead <= 0.0 || aheadOfEnd > 0.0) {
        return GMP::UNDEFINED;
    }
    if (piece.kind == PK_Arc) {
        const double left = (y - piece.y) * piece.ux - (x - piece.x) * piece.uy;
        const double turn = std::atan2(piece.curvature * ahead, 1.0 - piece.curvature * left);
        return std::clamp(turn / piece.curvature, 0.0, piece.length);
    }
    return std::min(ahead, piece.length);
}

double LineGeometryC::FindFootOnCurve(const PieceT& piece, double x, double y, double ahead, double aheadOfEnd) const
{
    // How fast the point gets ahead of the places on the curve: it does beyond the centre of the curve.
    const auto getSlope = [x, y](double curvature, double px, double py, double ux, double uy) {
        return curvature * ((y - py) * ux - (x - px) * uy) - 1.0;
    };
    const auto look = [&](double at) {
        const PlaceT place = GetPlace(piece, at);
        const double curvature = std::lerp(piece.curvature, piece.endCurvature, at / piece.length);
        return std::pair((x - place.x) * place.ux + (y - place.y) * place.uy,
                         getSlope(curvature, place.x, place.y, place.ux, place.uy));
    };
    double low = 0.0;
    double high = piece.length;
    if ((ahead > 0.0) == (aheadOfEnd > 0.0)) {
        // Near that centre the curve may come nearer and leave again between two ends that look alike.
        const double slope = getSlope(piece.curvature, piece.x, piece.y, piece.ux, piece.uy);
        const double slopeOfEnd = getSlope(piece.endCurvature, piece.ex, piece.ey, piece.eux, piece.euy);
        if ((slope > 0.0) == (slopeOfEnd > 0.0) || (slope > 0.0) == (ahead > 0.0)) {
            return GMP::UNDEFINED;
        }
        const double turn =
            FindZero(low, high, slope, slopeOfEnd, [&](double at) { return std::pair(look(at).second, 0.0); });
        (ahead > 0.0 ? high : low) = turn;
        (ahead > 0.0 ? aheadOfEnd : ahead) = look(turn).first;
    }
    return ahead > 0.0 && aheadOfEnd <= 0.0 ? FindZero(low, high, ahead, aheadOfEnd, look) : GMP::UNDEFINED;
}

void LineGeometryC::FindFeet(double x, double y, std::vector<LineSpotT>& feet) const
{
    feet.clear();
    const auto getOffset = [x, y](double fx, double fy, double ux, double uy) { return (x - fx) * uy - (y - fy) * ux; };
    const PieceT& first = m_pieces.front();
    const PieceT& last = m_pieces.back();
    // Straight on before the start the point is ahead, so it has a foot there unless it still is at the start.
    if (const double ahead = (x - first.x) * first.ux + (y - first.y) * first.uy; ahead <= 0.0) {
        feet.push_back(MakeExtensionSpot(false, ahead, getOffset(first.x, first.y, first.ux, first.uy)));
    }
    const auto addVertex = [&](std::size_t index) {
        const PieceT& before = m_pieces[index - 1];
        const PieceT& behind = m_pieces[index];
        const double wx = x - behind.x;
        const double wy = y - behind.y;
        const double distance = std::hypot(wx, wy);
        double ux = before.eux + behind.ux;
        double uy = before.euy + behind.uy;
        const double size = std::hypot(ux, uy);
        ux = size > 1e-6 ? ux / size : behind.ux;
        uy = size > 1e-6 ? uy / size : behind.uy;
        const double side = wx * uy - wy * ux > 0.0 ? 1.0 : -1.0;
        if (distance > 1e-4) {
            // Nearer, the way to the point has no direction worth the name.
            ux = -side * wy / distance;
            uy = side * wx / distance;
        }
        const bool isBehindGap = before.kind == PK_Gap;
        const std::size_t own = behind.kind == PK_Gap ? index - 1 : index;
        feet.push_back({behind.start, behind.x, behind.y, ux, uy, GMP::UNDEFINED, side * distance,
                        own == index ? 0.0 : before.length, static_cast<int>(own),
                        isBehindGap && behind.kind == PK_Gap ? EXT_InGap : EXT_None});
    };
    Walk(
        [&](const NodeT& node, unsigned index) {
            const ConeT& cone = m_cones[index];
            const double wx = x - node.x;
            const double wy = y - node.y;
            const double along = (wx * cone.ux + wy * cone.uy) * cone.cosine;
            const double across = std::abs(wx * cone.uy - wy * cone.ux) * cone.sine;
            return cone.cosine > 0.0 && (along - across > node.radius || along + across < -node.radius);
        },
        [&](std::size_t index) {
            const PieceT& piece = m_pieces[index];
            const double ahead = (x - piece.x) * piece.ux + (y - piece.y) * piece.uy;
            if (ahead <= 0.0 && index > 0) {
                const PieceT& before = m_pieces[index - 1];
                if ((x - before.ex) * before.eux + (y - before.ey) * before.euy > 0.0) {
                    addVertex(index);
                }
            }
            if (ahead <= 0.0 && piece.kind != PK_Curve) {
                return;
            }
            const double aheadOfEnd = (x - piece.ex) * piece.eux + (y - piece.ey) * piece.euy;
            if (const double at = FindFootOnPiece(piece, x, y, ahead, aheadOfEnd); !GMP::IsNAN(at)) {
                LineSpotT foot = MakeSpot(index, at, 0.0);
                foot.offset = getOffset(foot.x, foot.y, foot.ux, foot.uy);
                feet.push_back(foot);
            }
        });
    if (const double ahead = (x - last.ex) * last.eux + (y - last.ey) * last.euy; ahead > 0.0) {
        feet.push_back(MakeExtensionSpot(true, ahead, getOffset(last.ex, last.ey, last.eux, last.euy)));
    }
    if (feet.size() > 1) {
        Merge(feet, [](LineSpotT& a, const LineSpotT& b) {
            if (b.distance - a.distance > JOINT_TOLERANCE) {
                return false;
            }
            // What lies on the line wins over its extension.
            const bool isSecond = a.status == EXT_None
                                      ? b.status == EXT_None && std::abs(b.offset) < std::abs(a.offset)
                                      : b.status == EXT_None || std::abs(b.offset) < std::abs(a.offset);
            a = isSecond ? b : a;
            return true;
        });
    }
}

void LineGeometryC::FindCrossings(double x, double y, double ux, double uy, std::vector<LineSpotT>& crossings) const
{
    crossings.clear();
    const auto getSide = [=](double px, double py) { return (px - x) * uy - (py - y) * ux; };
    const auto addSpot = [&](LineSpotT spot) {
        spot.offset = (spot.x - x) * ux + (spot.y - y) * uy;
        crossings.push_back(spot);
    };
    const auto addOutside = [&](bool atEnd, double beyond) {
        // Coordinates of designs are rounded: at a road's first and last section its lines may end a hair too early.
        addSpot(MakeExtensionSpot(atEnd, std::abs(beyond) <= SHORTEST_GAP ? 0.0 : beyond, 0.0));
    };
    const PieceT& first = m_pieces.front();
    const PieceT& last = m_pieces.back();
    // Far out on the extension its direction alone tells the side.
    const double startSide = getSide(first.x, first.y);
    const double startSlope = first.ux * uy - first.uy * ux;
    if (std::abs(startSlope) > 1e-12 && (startSlope < 0.0) != (startSide > 0.0)) {
        addOutside(false, -startSide / startSlope);
    }
    const auto lookAtCurve = [&](std::size_t index, double side, double endSide) {
        const PieceT& piece = m_pieces[index];
        const auto add = [&](double low, double high, double atLow, double atHigh) {
            if ((atLow > 0.0) != (atHigh > 0.0)) {
                addSpot(MakeSpot(index,
                                 FindZero(low, high, atLow, atHigh,
                                          [&](double at) {
                                              const PlaceT place = GetPlace(piece, at);
                                              return std::pair(getSide(place.x, place.y),
                                                               place.ux * uy - place.uy * ux);
                                          }),
                                 0.0));
            }
        };
        // Where the curve runs along the cutting line it may turn back and cross twice.
        const double slope = piece.ux * uy - piece.uy * ux;
        const double endSlope = piece.eux * uy - piece.euy * ux;
        if ((slope > 0.0) == (endSlope > 0.0)) {
            add(0.0, piece.length, side, endSide);
            return;
        }
        const double turn = FindZero(0.0, piece.length, slope, endSlope, [&](double at) {
            const PlaceT place = GetPlace(piece, at);
            return std::pair(place.ux * uy - place.uy * ux,
                             -GetPieceCurvature(piece, at) * (place.ux * ux + place.uy * uy));
        });
        const PlaceT place = GetPlace(piece, turn);
        const double turnSide = getSide(place.x, place.y);
        add(0.0, turn, side, turnSide);
        add(turn, piece.length, turnSide, endSide);
    };
    Walk([&](const NodeT& node, unsigned) { return std::abs(getSide(node.x, node.y)) > node.radius; },
         [&](std::size_t index) {
             const PieceT& piece = m_pieces[index];
             const double side = getSide(piece.x, piece.y);
             const double endSide = getSide(piece.ex, piece.ey);
             if (index > 0) {
                 const PieceT& before = m_pieces[index - 1];
                 const bool changes = (getSide(before.ex, before.ey) > 0.0) != (side > 0.0);
                 // A corner may touch the cutting line and turn back.
                 const bool touches = std::abs(side) < TOUCH_TOLERANCE && (side > 0.0) == (endSide > 0.0) &&
                                      (side > 0.0) == (getSide(before.x, before.y) > 0.0);
                 if (changes || touches) {
                     addSpot(MakeSpot(index, 0.0, 0.0));
                 }
             }
             if (piece.kind == PK_Arc || piece.kind == PK_Curve) {
                 lookAtCurve(index, side, endSide);
             } else if ((side > 0.0) != (endSide > 0.0)) {
                 addSpot(MakeSpot(index, piece.length * side / (side - endSide), 0.0));
             }
         });
    const double endSide = getSide(last.ex, last.ey);
    const double endSlope = last.eux * uy - last.euy * ux;
    if (std::abs(endSlope) > 1e-12 && (endSlope > 0.0) != (endSide > 0.0)) {
        addOutside(true, -endSide / endSlope);
    }
    if (crossings.size() > 1) {
        Merge(crossings, [&](const LineSpotT& a, const LineSpotT& b) {
            // At a joint: the line touches, or its elements overlap a little.
            const auto isAtJoint = [this](const LineSpotT& spot) {
                const double length = m_pieces[static_cast<std::size_t>(spot.piece)].length;
                return spot.fromPiece < JOINT_TOLERANCE || length - spot.fromPiece < JOINT_TOLERANCE;
            };
            return b.piece != a.piece && b.distance - a.distance < JOINT_TOLERANCE && isAtJoint(a) && isAtJoint(b);
        });
    }
}

LineSpotT LineGeometryC::GetSpot(double distance, int element) const
{
    if (distance < 0.0) {
        return MakeExtensionSpot(false, distance, 0.0);
    }
    if (distance > m_dLength) {
        return MakeExtensionSpot(true, distance - m_dLength, 0.0);
    }
    const auto next = std::ranges::upper_bound(m_pieces, distance, {}, &PieceT::start);
    auto index = static_cast<std::size_t>(next - m_pieces.begin()) - 1;
    while (index > 0 && element >= 0 && distance <= m_pieces[index].start &&
           (m_pieces[index].element > element || m_pieces[index].kind == PK_Gap)) {
        --index;
    }
    const PieceT& piece = m_pieces[index];
    const double along = piece.scale > 0.0 ? (distance - piece.start) / piece.scale : 0.0;
    return MakeSpot(index, std::min(along, piece.length), 0.0);
}

bool LineGeometryC::IsInGap(double distance) const
{
    if (!(distance > 0.0 && distance < m_dLength) || m_elements.front().part == m_elements.back().part) {
        return false;
    }
    const auto next = std::ranges::upper_bound(m_elements, distance, {}, &ElementT::start);
    const ElementT& element = *(next - 1);
    return distance > element.start + element.length + END_TOLERANCE && distance < next->start - END_TOLERANCE;
}

HeightSpotT LineGeometryC::GetHeight(const LineSpotT& spot) const
{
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
    height.grade = (piece.endHeight - piece.startHeight) / piece.length;
    // An end keeps its height when the other one has none.
    height.height = spot.fromPiece == 0.0            ? piece.startHeight
                    : spot.fromPiece == piece.length ? piece.endHeight
                                                     : piece.startHeight + height.grade * spot.fromPiece;
    height.status = GMP::IsNAN(height.height) ? EXT_InGap : spot.status;
    height.type = height.status == EXT_InGap ? ET_Gap : ET_Straight;
    return height;
}

double LineGeometryC::FindInclinedFoot(const LineSpotT& foot, const HeightSpotT& height, double pointHeight) const
{
    const double above = pointHeight - height.height;
    const double distance = foot.distance + above * height.grade / (1.0 + height.grade * height.grade);
    if (m_profile.IsEmpty() || GMP::IsNAN(distance) || distance == foot.distance) {
        return distance;
    }
    // How far a place lies beyond the one at right angles, and how fast that grows.
    const auto look = [&](double at) {
        const HeightSpotT here = m_profile.GetHeight(at);
        const double below = here.height - pointHeight;
        return std::pair(at - foot.distance + below * here.grade, 1.0 + here.grade * here.grade + below * here.bend);
    };
    const double far = foot.distance + std::copysign(above, distance - foot.distance);
    const double low = std::min(foot.distance, far);
    const double high = std::max(foot.distance, far);
    const double atLow = look(low).first;
    const double atHigh = look(high).first;
    return atLow < 0.0 && atHigh > 0.0 ? FindZero(low, high, atLow, atHigh, look) : distance;
}

}  // namespace RCL
