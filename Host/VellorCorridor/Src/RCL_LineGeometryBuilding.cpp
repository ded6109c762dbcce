// Elements become pieces that bend little, with a tree of circles over them.

#include "GMP_CircularArc.h"
#include "GMP_MultipointCurve.h"
#include "GMP_TransitionCurve.h"
#include "RCL_LineGeometry.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

// Elements and straights that aren't longer than this are left out, which also keeps the divisions
// by a length away from zero.
constexpr double SHORTEST_ELEMENT = 1e-7;
// A piece turns by no more than this.
constexpr double ARC_TURN = 0.5;
// Holds for curves that are not arcs. MakeCircle reckons with the larger of the two turns, so
// raising either can widen the circles.
constexpr double CURVE_TURN = 0.1;

// Within each family the types must follow each other in the order of the transition kinds: kind 1
// gives the In type itself, kind 2 the value after it. A geometry type not named here counts as a
// clothoid.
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

}  // namespace

// The pieces must be complete before the tree is built, because the nodes hold piece indices and
// the circles and cones are taken from the pieces.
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
            // What the stations advance beyond the length of the path before. With stations 1000
            // and 1130 and a first path 100 long, the gap counts 30. Without one station for each
            // path it stays undefined and the gap counts as long as it is in plan.
            gapLength = stations[i] - stations[i - 1] - (geometry->m_dLength - pathStart);
        }
        const std::size_t before = geometry->m_elements.size();
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        for (unsigned j = 0; path->GetSegment(j, segment) == S_OK; ++j) {
            geometry->AddElement(segment, j == 0 ? gapLength : GMP::UNDEFINED);
        }
        // Taken from the element, whose start lies behind the gap, so that the gap isn't counted
        // as length of this path.
        if (geometry->m_elements.size() > before) {
            pathStart = geometry->m_elements[before].start;
        }
    }
    if (geometry->m_pieces.empty()) {
        return {};
    }
    // Enough for all nodes: a range is halved only above four pieces, so a leaf below the root has
    // at least two and there are fewer nodes than pieces.
    geometry->m_nodes.reserve(geometry->m_pieces.size());
    geometry->BuildTree(0, static_cast<unsigned>(geometry->m_pieces.size()));
    if (const auto* line3D = dynamic_cast<const GMP::Polyline3DC*>(&line)) {
        geometry->m_profile = ProfileGeometryC(*line3D->GetProfile());
    }
    return geometry;
}

void LineGeometryC::AddElement(const GMP::RefCountPtrC<GMP::SegmentC>& segment, double gapLength)
{
    const double length = segment->IsEmpty() ? 0.0 : segment->GetLength();
    // Written as a negation so that an undefined length is turned away, too.
    if (!(length > SHORTEST_ELEMENT) || !std::isfinite(length)) {
        return;
    }
    const int formerPart = m_elements.empty() ? 1 : m_elements.back().part;
    // Must come before the start is read and the element is stored: a gap moves the line's length
    // on, and its piece takes the index that this element is about to get.
    const int part = AddGap(*segment->GetFromPoint(), gapLength) ? formerPart + 1 : formerPart;
    const double start = m_dLength;
    m_elements.push_back(
        {segment, start, length, GetElementType(*segment), part, static_cast<unsigned>(m_pieces.size())});

    if (segment->GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment) {
        AddStraight(*segment->GetFromPoint(), *segment->GetToPoint());
    } else if (const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(segment.Get())) {
        // The points lie between the two end vertices: 3 points mean vertices 0 to 4 and 4
        // straights.
        for (unsigned i = 0; i <= curve->GetPointCount(); ++i) {
            AddStraight(curve->GetVertex(i), curve->GetVertex(i + 1));
        }
    } else {
        AddBends(*segment, length);
    }
    // Exactly the sum that callers form, so that the end of an element is the start of the next.
    m_dLength = start + length;
}

/// False when the next element starts where the line ends.
bool LineGeometryC::AddGap(const GMP::Point3DC& to, double length)
{
    if (m_pieces.empty()) {
        return false;
    }
    const PlaceT end = m_pieces.back().to;
    const double dx = to.GetX() - end.x;
    const double dy = to.GetY() - end.y;
    const double chord = std::hypot(dx, dy);
    // A smaller miss is not closed; the next piece keeps its own coordinates, and the searches
    // cope with the tiny jump.
    if (!(chord > SHORTEST_GAP)) {
        return false;
    }
    const double ux = dx / chord;
    const double uy = dy / chord;
    // The piece keeps its true length and the scale carries the stationing: a gap 20 long that
    // counts 30 gets 1.5, and AddPiece moves on by 30. A negative or undefined length gives 1.
    AddPiece({.from = {end.x, end.y, ux, uy},
              .to = {to.GetX(), to.GetY(), ux, uy},
              .length = chord,
              .start = m_dLength,
              .scale = length >= 0.0 ? length / chord : 1.0,
              .direction = std::atan2(uy, ux),
              .startHeight = m_pieces.back().endHeight,
              .endHeight = to.GetZ(),
              .element = static_cast<int>(m_elements.size()),  // the one behind it
              .kind = PK_Gap});
    return true;
}

// Needs its element stored already. Straights of one element follow each other because AddPiece
// moves the line's length on after each.
void LineGeometryC::AddStraight(const GMP::Point3DC& from, const GMP::Point3DC& to)
{
    const double length = GMP::PlanDistance(from, to);
    if (!(length > SHORTEST_ELEMENT)) {
        return;
    }
    const double ux = (to.GetX() - from.GetX()) / length;
    const double uy = (to.GetY() - from.GetY()) / length;
    AddPiece({.from = {from.GetX(), from.GetY(), ux, uy},
              .to = {to.GetX(), to.GetY(), ux, uy},
              .length = length,
              .start = m_dLength,
              .fromElement = m_dLength - m_elements.back().start,
              .direction = std::atan2(uy, ux),
              .startHeight = from.GetZ(),
              .endHeight = to.GetZ(),
              .element = static_cast<int>(m_elements.size()) - 1,
              .kind = PK_Straight});
}

void LineGeometryC::AddBends(const GMP::SegmentC& segment, double length)
{
    const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&segment);
    // Curvature is positive to the left, so a positive radius here means a turn to the right.
    const double curvature = arc != nullptr ? -1.0 / arc->GetRadius() : 0.0;
    const double turn = std::abs(segment.GetPlace(length).direction - segment.GetPlace(0.0).direction);
    // An arc 100 long with radius 80 turns by 1.25 and gets 3 pieces; another curve turning by
    // 0.62 gets 7, and at least 4 if it turns less.
    const int count = arc != nullptr ? std::max(static_cast<int>(std::ceil(length * std::abs(curvature) / ARC_TURN)), 1)
                                     : std::max(static_cast<int>(std::ceil(turn / CURVE_TURN)), 4);
    const double startHeight = segment.GetFromPoint()->GetZ();
    // Heights run evenly from end to end; if one is undefined, all of them are.
    const double grade = (segment.GetToPoint()->GetZ() - startHeight) / length;
    const double start = m_elements.back().start;
    const auto getPlace = [&segment](double along) {
        const GMP::PlaceT place = segment.GetPlace(along);
        return PlaceT{place.x, place.y, std::cos(place.direction), std::sin(place.direction)};
    };
    for (int i = 0; i < count; ++i) {
        // Both ends come from the same formula, so a piece starts exactly where the one before
        // ends.
        const double from = length * i / count;
        const double to = length * (i + 1) / count;
        PieceT piece{.from = getPlace(from),
                     .to = getPlace(to),
                     .length = to - from,
                     .start = start + from,
                     .curvature = curvature,
                     .endCurvature = curvature,
                     .fromElement = from,
                     .startHeight = startHeight + grade * from,
                     .endHeight = startHeight + grade * to,
                     .element = static_cast<int>(m_elements.size()) - 1,
                     .kind = arc != nullptr ? PK_Arc : PK_Curve};
        if (arc == nullptr) {
            // Asked once the piece is filled in, as the piece itself is handed over.
            piece.curvature = GetPieceCurvature(piece, 0.0);
            piece.endCurvature = GetPieceCurvature(piece, piece.length);
        }
        AddPiece(piece);
    }
}

void LineGeometryC::AddPiece(const PieceT& piece)
{
    // The sum is undefined as soon as one height is, so a piece counts only with both.
    m_bHeights = m_bHeights || !GMP::IsNAN(piece.startHeight + piece.endHeight);
    m_dLength = piece.start + piece.length * piece.scale;
    m_pieces.push_back(piece);
}

// Nodes are stored parent first, then the whole first half, then the second; Walk relies on this
// when it steps to the next index. Ten pieces give seven nodes, and the root's second half is node
// 4. Cones share the index of their node. Halving also keeps the depth within Walk's fixed stack.
unsigned LineGeometryC::BuildTree(unsigned first, unsigned end)
{
    constexpr unsigned leafSize = 4;

    const auto index = static_cast<unsigned>(m_nodes.size());
    m_nodes.push_back(MakeCircle(first, end));
    m_cones.push_back(MakeCone(first, end));
    if (end - first <= leafSize) {
        m_nodes[index].size = end - first;
        return index;
    }
    const unsigned middle = (first + end) / 2;
    BuildTree(first, middle);
    const unsigned second = BuildTree(middle, end);
    // Set through the index, since the calls above have added nodes. The size stays 0, which marks
    // a node that has halves.
    m_nodes[index].right = second;
    return index;
}

LineGeometryC::NodeT LineGeometryC::MakeCircle(unsigned first, unsigned end) const
{
    double left = m_pieces[first].from.x, right = left, bottom = m_pieces[first].from.y, top = bottom;
    double bulge = 0.0;  // of a bend beside its chord
    for (unsigned i = first; i < end; ++i) {
        const PieceT& piece = m_pieces[i];
        left = std::min({left, piece.from.x, piece.to.x});
        right = std::max({right, piece.from.x, piece.to.x});
        bottom = std::min({bottom, piece.from.y, piece.to.y});
        top = std::max({top, piece.from.y, piece.to.y});
        if (piece.kind == PK_Arc || piece.kind == PK_Curve) {
            // A bend stands off its chord by about length times turn / 8; this takes twice that. A
            // piece 40 long turning by 0.5 stands off 2.5 and gets 5.
            bulge = std::max(bulge, piece.length * std::max(ARC_TURN, CURVE_TURN) / 4.0);
        }
    }
    // The extra margin takes in the end of the piece before, which may miss the first one by up to
    // the shortest gap and is looked at together with it.
    const double radius = std::hypot(right - left, top - bottom) / 2.0 + bulge + 2.0 * SHORTEST_GAP;
    return {(left + right) / 2.0, (bottom + top) / 2.0, radius, first, 0U, 0U};
}

LineGeometryC::ConeT LineGeometryC::MakeCone(unsigned first, unsigned end) const
{
    // The end before the first piece counts in: a joint is looked at together with the piece behind it.
    const auto forTangents = [&](auto&& look) {
        if (first > 0) {
            look(m_pieces[first - 1].to);
        }
        for (unsigned i = first; i < end; ++i) {
            look(m_pieces[i].from);
            look(m_pieces[i].to);
        }
    };
    double ux = 0.0, uy = 0.0;
    forTangents([&](const PlaceT& place) {
        ux += place.ux;
        uy += place.uy;
    });
    const double size = std::hypot(ux, uy);
    // If the tangents cancel out, any axis will do, because the cosine is then lowered to fit the
    // tangent farthest from it.
    ConeT cone{size > 0.0 ? ux / size : 1.0, size > 0.0 ? uy / size : 0.0, 1.0, 0.0};
    forTangents(
        [&cone](const PlaceT& place) { cone.cosine = std::min(cone.cosine, place.ux * cone.ux + place.uy * cone.uy); });
    // Opens the cone a hair against rounding. With a cosine of 0 or less FindFeet skips nothing.
    cone.cosine -= 1e-12;
    cone.sine = std::sqrt(std::max(1.0 - cone.cosine * cone.cosine, 0.0));
    return cone;
}

}  // namespace RCL
