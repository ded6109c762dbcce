// Feet and crossings: a foot lies where the point stops being ahead of the line, a crossing where the line changes its
// side.

#include "RCL_LineGeometry.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

/// Elements may miss each other by a millimetre; what is found twice there is one.
constexpr double JOINT_TOLERANCE = 0.0015;
/// This near a cutting line a corner lies on it.
constexpr double TOUCH_TOLERANCE = 1e-6;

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
    if (spots.size() < 2) {
        return;
    }
    std::size_t count = 1;
    for (std::size_t i = 1; i < spots.size(); ++i) {
        if (!merge(spots[count - 1], spots[i])) {
            spots[count++] = spots[i];
        }
    }
    spots.resize(count);
}

/// What lies on the line wins over its extension, then what is nearer.
bool IsBetterFoot(const LineSpotT& foot, const LineSpotT& than)
{
    const bool isOnLine = foot.status == EXT_None;
    const bool isNearer = std::abs(foot.offset) < std::abs(than.offset);
    return than.status == EXT_None ? isOnLine && isNearer : isOnLine || isNearer;
}

}  // namespace

/// Looks at the pieces of all nodes but those skipped, in order along the line.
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

void LineGeometryC::FindFeet(double x, double y, std::vector<LineSpotT>& feet) const
{
    feet.clear();
    const PlaceT& start = m_pieces.front().from;
    const PlaceT& end = m_pieces.back().to;
    if (const double ahead = start.GetAhead(x, y); ahead <= 0.0) {
        feet.push_back(MakeExtensionSpot(false, ahead, start.GetRight(x, y)));
    }
    // All pieces of a node have the point behind them, or all ahead.
    const auto hasNoFoot = [&](const NodeT& node, unsigned index) {
        const ConeT& cone = m_cones[index];
        const double wx = x - node.x;
        const double wy = y - node.y;
        const double along = (wx * cone.ux + wy * cone.uy) * cone.cosine;
        const double across = std::abs(wx * cone.uy - wy * cone.ux) * cone.sine;
        return cone.cosine > 0.0 && (along - across > node.radius || along + across < -node.radius);
    };
    Walk(hasNoFoot, [&](std::size_t index) {
        const PieceT& piece = m_pieces[index];
        const double ahead = piece.from.GetAhead(x, y);
        if (ahead <= 0.0 && index > 0 && m_pieces[index - 1].to.GetAhead(x, y) > 0.0) {
            feet.push_back(MakeCornerFoot(index, x, y));
        }
        if (const double along = FindFootOnPiece(piece, x, y, ahead); !GMP::IsNAN(along)) {
            LineSpotT foot = MakeSpot(index, along);
            foot.offset = PlaceT{foot.x, foot.y, foot.ux, foot.uy}.GetRight(x, y);
            feet.push_back(foot);
        }
    });
    if (const double ahead = end.GetAhead(x, y); ahead > 0.0) {
        feet.push_back(MakeExtensionSpot(true, ahead, end.GetRight(x, y)));
    }
    Merge(feet, [](LineSpotT& a, const LineSpotT& b) {
        if (b.distance - a.distance > JOINT_TOLERANCE) {
            return false;
        }
        a = IsBetterFoot(b, a) ? b : a;
        return true;
    });
}

/// On the outer side of the corner where this piece starts. Its tangent is at right angles to the way to the point.
LineSpotT LineGeometryC::MakeCornerFoot(std::size_t index, double x, double y) const
{
    const PieceT& before = m_pieces[index - 1];
    const PieceT& behind = m_pieces[index];
    const double wx = x - behind.from.x;
    const double wy = y - behind.from.y;
    const double distance = std::hypot(wx, wy);
    double ux = before.to.ux + behind.from.ux;
    double uy = before.to.uy + behind.from.uy;
    const double size = std::hypot(ux, uy);
    ux = size > 1e-6 ? ux / size : behind.from.ux;
    uy = size > 1e-6 ? uy / size : behind.from.uy;
    const double side = wx * uy - wy * ux > 0.0 ? 1.0 : -1.0;
    if (distance > 1e-4) {
        // Nearer, the way to the point has no direction worth the name.
        ux = -side * wy / distance;
        uy = side * wx / distance;
    }
    const bool isBetweenGaps = before.kind == PK_Gap && behind.kind == PK_Gap;
    const bool isOnFormer = behind.kind == PK_Gap;
    return {.distance = behind.start,
            .x = behind.from.x,
            .y = behind.from.y,
            .ux = ux,
            .uy = uy,
            .direction = GMP::UNDEFINED,
            .offset = side * distance,
            .fromPiece = isOnFormer ? before.length : 0.0,
            .piece = static_cast<int>(isOnFormer ? index - 1 : index),
            .status = isBetweenGaps ? EXT_InGap : EXT_None};
}

double LineGeometryC::FindFootOnPiece(const PieceT& piece, double x, double y, double ahead) const
{
    if (piece.kind == PK_Curve) {
        return FindFootOnCurve(piece, x, y, ahead);
    }
    if (ahead <= 0.0 || piece.to.GetAhead(x, y) > 0.0) {
        return GMP::UNDEFINED;
    }
    if (piece.kind == PK_Arc) {
        const double turn = std::atan2(piece.curvature * ahead, 1.0 + piece.curvature * piece.from.GetRight(x, y));
        return std::clamp(turn / piece.curvature, 0.0, piece.length);
    }
    return std::min(ahead, piece.length);
}

double LineGeometryC::FindFootOnCurve(const PieceT& piece, double x, double y, double ahead) const
{
    // How fast the point gets ahead of the places on the curve: it does beyond the centre of the curve.
    const auto getSlope = [x, y](double curvature, const PlaceT& place) {
        return -curvature * place.GetRight(x, y) - 1.0;
    };
    const auto look = [&](double at) {
        const PlaceT place = GetPlace(piece, at);
        const double curvature = std::lerp(piece.curvature, piece.endCurvature, at / piece.length);
        return std::pair(place.GetAhead(x, y), getSlope(curvature, place));
    };
    double low = 0.0;
    double high = piece.length;
    double aheadOfEnd = piece.to.GetAhead(x, y);
    if ((ahead > 0.0) == (aheadOfEnd > 0.0)) {
        // Near that centre the curve may come nearer and leave again between two ends that look alike.
        const double slope = getSlope(piece.curvature, piece.from);
        const double slopeOfEnd = getSlope(piece.endCurvature, piece.to);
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

void LineGeometryC::FindCrossings(double x, double y, double ux, double uy, std::vector<LineSpotT>& crossings) const
{
    crossings.clear();
    const PlaceT cut{x, y, ux, uy};
    AddCrossingOutside(false, cut, crossings);
    Walk([&](const NodeT& node, unsigned) { return std::abs(cut.GetRight(node.x, node.y)) > node.radius; },
         [&](std::size_t index) {
             const PieceT& piece = m_pieces[index];
             const double side = cut.GetRight(piece.from.x, piece.from.y);
             const double endSide = cut.GetRight(piece.to.x, piece.to.y);
             if (index > 0 && IsJointOn(cut, index, side, endSide)) {
                 crossings.push_back(MakeSpot(index, 0.0));
             }
             if (piece.kind == PK_Arc || piece.kind == PK_Curve) {
                 AddCrossingsOfCurve(index, cut, crossings);
             } else if ((side > 0.0) != (endSide > 0.0)) {
                 crossings.push_back(MakeSpot(index, piece.length * side / (side - endSide)));
             }
         });
    AddCrossingOutside(true, cut, crossings);
    // At a joint the line touches, or its elements overlap a little.
    Merge(crossings, [this](const LineSpotT& a, const LineSpotT& b) {
        return b.piece != a.piece && b.distance - a.distance < JOINT_TOLERANCE && IsAtJoint(a) && IsAtJoint(b);
    });
    for (LineSpotT& crossing : crossings) {
        crossing.offset = cut.GetAhead(crossing.x, crossing.y);
    }
}

/// On the extension before the start or behind the end.
void LineGeometryC::AddCrossingOutside(bool atEnd, const PlaceT& cut, std::vector<LineSpotT>& crossings) const
{
    const PlaceT& tip = atEnd ? m_pieces.back().to : m_pieces.front().from;
    const double side = cut.GetRight(tip.x, tip.y);
    const double drift = cut.GetDrift(tip);
    // Far out on the extension its direction alone tells the side.
    const bool isRightFarOut = atEnd ? drift > 0.0 : drift < 0.0;
    if (std::abs(drift) > 1e-12 && isRightFarOut != (side > 0.0)) {
        const double beyond = -side / drift;
        // Coordinates of designs are rounded: at a road's first and last section its lines may end a hair too early.
        crossings.push_back(MakeExtensionSpot(atEnd, std::abs(beyond) <= SHORTEST_GAP ? 0.0 : beyond));
    }
}

/// Where this piece starts the line jumps across, or a corner touches the cutting line and turns back.
bool LineGeometryC::IsJointOn(const PlaceT& cut, std::size_t index, double side, double endSide) const
{
    const PieceT& before = m_pieces[index - 1];
    const bool isRight = side > 0.0;
    return (cut.GetRight(before.to.x, before.to.y) > 0.0) != isRight ||
           (std::abs(side) < TOUCH_TOLERANCE && (endSide > 0.0) == isRight &&
            (cut.GetRight(before.from.x, before.from.y) > 0.0) == isRight);
}

void LineGeometryC::AddCrossingsOfCurve(std::size_t index, const PlaceT& cut, std::vector<LineSpotT>& crossings) const
{
    const PieceT& piece = m_pieces[index];
    const auto getSide = [&cut](const PlaceT& place) { return cut.GetRight(place.x, place.y); };
    const auto addBetween = [&](double low, double high, double atLow, double atHigh) {
        if ((atLow > 0.0) != (atHigh > 0.0)) {
            const double along = FindZero(low, high, atLow, atHigh, [&](double at) {
                const PlaceT place = GetPlace(piece, at);
                return std::pair(getSide(place), cut.GetDrift(place));
            });
            crossings.push_back(MakeSpot(index, along));
        }
    };
    const double side = getSide(piece.from);
    const double endSide = getSide(piece.to);
    const double drift = cut.GetDrift(piece.from);
    const double endDrift = cut.GetDrift(piece.to);
    if ((drift > 0.0) == (endDrift > 0.0)) {
        addBetween(0.0, piece.length, side, endSide);
        return;
    }
    // Where the curve runs along the cutting line it may turn back and cross twice.
    const double turn = FindZero(0.0, piece.length, drift, endDrift, [&](double at) {
        const PlaceT place = GetPlace(piece, at);
        return std::pair(cut.GetDrift(place), -GetPieceCurvature(piece, at) * (place.ux * cut.ux + place.uy * cut.uy));
    });
    const double turnSide = getSide(GetPlace(piece, turn));
    addBetween(0.0, turn, side, turnSide);
    addBetween(turn, piece.length, turnSide, endSide);
}

bool LineGeometryC::IsAtJoint(const LineSpotT& spot) const
{
    const double length = m_pieces[static_cast<std::size_t>(spot.piece)].length;
    return spot.fromPiece < JOINT_TOLERANCE || length - spot.fromPiece < JOINT_TOLERANCE;
}

}  // namespace RCL
