/*
 * Builds the lining at a chainage from the profiles attached to the layer's stringlines, and moves
 * a finished outline sideways. ComputeProfileSection takes the sorted profiles from GetProfiles,
 * picks the two around the chainage, interpolates them element by element where they differ and
 * passes the result to PlaceProfile, which turns it, lifts it to the axis height and adds it to
 * the section. The section must already contain the axis node. ScaleSection works on such a
 * section afterwards, moving corners first and fitting the edges between them.
 */
#include "API_Assert.h"
#include "GMAT_Constants.h"
#include "GMP_CircularArc.h"
#include "MAT_Angle.h"
#include "RCL_PolarPoint.h"
#include "WPT_ProfileRotation.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelLayer.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionEdge.h"
#include "WP_CrossSectionNode.h"
#include "WP_RoadBusinessConfig.h"
#include "WP_TunnelCalc.h"

#include <algorithm>
#include <cmath>

// The shape of the lining at any chainage.

namespace WPT {

using namespace WP;

/// By distance, since chainages may occur twice.
RCL::DoubleC TunnelLayerC::GetPlace(const RCL::ChainageC& chainage) const
{
    const auto axis = GetCentreline();
    return axis ? axis->FindPlace(chainage) : RCL::DoubleC();
}

// The height of the arc over its chord, with the sign of the radius. For a chord of 6 and a radius
// of 5 toChord is 4, so the short arc rises 1 and the long one 9.
double TunnelLayerC::ElementT::GetRise() const
{
    if (!IsArc()) {
        return 0.0;
    }
    const double half = GMP::PlanDistance(m_from, m_to) / 2.0;
    const double toChord = std::sqrt(std::max(m_dRadius * m_dRadius - half * half, 0.0));
    return std::copysign(std::abs(m_dRadius) + (m_bLongArc ? toChord : -toChord), m_dRadius);
}

// The reverse of GetRise for the current end points, which must be set before. With a chord of 6 a
// rise of 1 gives 10 / 2 = 5, and a rise of 9 gives 90 / 18 = 5 with the long arc.
void TunnelLayerC::ElementT::SetRise(double rise)
{
    constexpr double flattest = 1e-6;

    const double half = GMP::PlanDistance(m_from, m_to) / 2.0;
    // A rise near zero would need an endless radius, so the element becomes a straight, marked by
    // an undefined radius.
    m_dRadius = std::abs(rise) < flattest ? GMP::UNDEFINED : (half * half + rise * rise) / (2.0 * rise);
    m_bLongArc = std::abs(rise) > half;
}

TunnelLayerC::ProfileT TunnelLayerC::ReadProfile(double place, const GMP::PolycurveC& outline)
{
    constexpr double shortestChord = 0.001;

    ProfileT profile{place, {}};
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    for (unsigned i = 0; outline.GetSegment(i, segment) == S_OK; ++i) {
        const GMP::Point3DC& from = *segment->GetFromPoint();
        const GMP::Point3DC& to = *segment->GetToPoint();
        const auto arc = segment.Cast<GMP::CircularArcC>();
        if (arc.IsNull()) {
            profile.m_elements.push_back({from, to});
            // Of curves that are neither arc nor straight just the ends are kept, and m_bKnown
            // makes ComputeProfileSection refuse the profile.
            profile.m_bKnown &= segment->GetGeometryType() == GMP::GeometryBaseC::GT_LineSegment;
            continue;
        }
        const double radius = arc->GetRadius();
        const double length = arc->GetLength();
        const bool isLong = length > std::abs(radius) * GMAT::PI;
        if (isLong && GMP::PlanDistance(from, to) < shortestChord) {
            // The ends of a circle don't tell where its centre lies, those of its halves do.
            const GMP::PlaceT half = arc->GetPlace(length / 2.0);
            const GMP::Point3DC opposite(half.x, half.y, GMP::UNDEFINED);
            profile.m_elements.push_back({from, opposite, radius});
            profile.m_elements.push_back({opposite, to, radius});
        } else {
            profile.m_elements.push_back({from, to, radius, isLong});
        }
    }
    return profile;
}

// Filled at the first call and kept until InvalidateProfileCache. Stringlines without an outline,
// chainage or place on the axis are skipped.
const std::vector<TunnelLayerC::ProfileT>& TunnelLayerC::GetProfiles() const
{
    if (!m_profiles.empty()) {
        return m_profiles;
    }
    for (unsigned i = 0; i < GetStringlineCount(true); ++i) {
        const auto line = GetStringline(i);
        const auto outline = line->GetProfile();
        RCL::ChainageInfoC info;
        if (outline.IsNull() || !line->GetChainageInfo(info)) {
            continue;
        }
        if (const RCL::DoubleC place = GetPlace(info.start); place.IsValid()) {
            m_profiles.push_back(ReadProfile(place.GetDbl(), *outline));
        }
    }
    // Of several profiles at one place the first one counts.
    std::ranges::stable_sort(m_profiles, {}, &ProfileT::m_dPlace);
    // The stable sort keeps stringlines at one place in their order, so the first survives.
    // Distinct places also keep the divisor in ComputeProfileSection above zero.
    const auto others = std::ranges::unique(m_profiles, {}, &ProfileT::m_dPlace);
    m_profiles.erase(others.begin(), others.end());
    return m_profiles;
}

bool TunnelLayerC::IsSame(const ElementsT& first, const ElementsT& second)
{
    constexpr double tolerance = 1e-6;
    const auto isSame = [](double a, double b) { return GMP::IsNAN(a) ? GMP::IsNAN(b) : std::abs(a - b) < tolerance; };
    return std::ranges::equal(first, second, [&](const ElementT& a, const ElementT& b) {
        return isSame(a.m_from.GetX(), b.m_from.GetX()) && isSame(a.m_from.GetY(), b.m_from.GetY()) &&
               isSame(a.m_to.GetX(), b.m_to.GetX()) && isSame(a.m_to.GetY(), b.m_to.GetY()) &&
               isSame(a.m_dRadius, b.m_dRadius) && a.m_bLongArc == b.m_bLongArc;
    });
}

TunnelLayerC::ElementT TunnelLayerC::Interpolate(const ElementT& first, const ElementT& second, double factor)
{
    constexpr double flattest = 1e-10;  // curvature squared

    const auto mix = [factor](const GMP::Point3DC& a, const GMP::Point3DC& b) {
        return GMP::Point3DC(std::lerp(a.GetX(), b.GetX(), factor), std::lerp(a.GetY(), b.GetY(), factor),
                             GMP::UNDEFINED);
    };
    ElementT element{mix(first.m_from, second.m_from), mix(first.m_to, second.m_to)};
    if (!first.IsArc() && !second.IsArc()) {
        return element;
    }
    const bool turnsOver = first.IsArc() && second.IsArc() && (first.m_dRadius > 0.0) != (second.m_dRadius > 0.0);
    // With a chord of 6, going halfway from a short arc to a long arc of radius 5 mixes the rises
    // 1 and 9 to 5, which gives a radius of 34 / 10 = 3.4.
    if (turnsOver || first.m_bLongArc != second.m_bLongArc) {
        // The radius alone would let the lining jump.
        element.SetRise(std::lerp(first.GetRise(), second.GetRise(), factor));
        return element;
    }
    element.m_bLongArc = first.m_bLongArc;
    if (first.IsArc() && second.IsArc()) {
        element.m_dRadius = std::lerp(first.m_dRadius, second.m_dRadius, factor);
        return element;
    }
    const double radius = first.IsArc() ? first.m_dRadius : second.m_dRadius;
    const double share = first.IsArc() ? 1.0 - factor : factor;
    // Between straight and arc the squared curvature is mixed linearly. Three quarters of the way
    // from radius 5 to a straight leaves share 0.25, so 0.25 / 25 = 0.01 and the radius is 10. The
    // lower limit caps the radius at 100000 and avoids a division by zero.
    element.m_dRadius = std::copysign(1.0 / std::sqrt(std::max(share / (radius * radius), flattest)), radius);
    return element;
}

TunnelLayerC::ElementsT TunnelLayerC::Interpolate(const ElementsT& first, const ElementsT& second, double factor)
{
    ElementsT profile;
    profile.reserve(first.size());
    // Relies on both having the same number of elements, which ComputeProfileSection checks
    // before.
    for (std::size_t i = 0; i < first.size(); ++i) {
        profile.push_back(Interpolate(first[i], second[i], factor));
    }
    return profile;
}

int TunnelLayerC::ComputeProfileSection(const RCL::ChainageC& chainage, CrossSectionC& section, RCL::DoubleC& rotation)
{
    constexpr double endless = 1e10;
    constexpr double rounding = 0.001;  // of a place that was found from coordinates

    rotation.Reset();
    m_unchangedFrom.Reset();
    m_unchangedTo.Reset();
    m_pLastEdge = nullptr;
    if (!chainage.IsValid()) {
        return CE_NoChainage;
    }
    const auto& profiles = GetProfiles();
    const RCL::DoubleC place = GetPlace(chainage);
    // Before the first profile there is no lining, apart from a rounding margin; behind the last
    // one its shape goes on unchanged.
    if (!place.IsValid() || profiles.empty() || place < profiles.front().m_dPlace - rounding) {
        return CE_NoProfile;
    }
    // Starts at the second profile so that std::prev is valid. With profiles at 0, 10 and 20,
    // place 15 lies between 10 and 20 with factor 0.5, and place 10 takes 10 and 20 with factor 0.
    const auto next =
        std::ranges::upper_bound(profiles.begin() + 1, profiles.end(), place.GetDbl(), {}, &ProfileT::m_dPlace);
    const ProfileT& first = *std::prev(next);
    const ProfileT& second = next != profiles.end() ? *next : first;
    if (first.m_elements.size() != second.m_elements.size()) {
        return CE_DifferentElements;
    }
    if (!first.m_bKnown || !second.m_bKnown) {
        return CE_UnknownElement;
    }
    // Equal neighbours need no interpolation, and CutProfile may reuse an unturned result anywhere
    // between them. Behind the last profile second is first, so that case ends here before the
    // division.
    if (IsSame(first.m_elements, second.m_elements)) {
        m_unchangedFrom = first.m_dPlace;
        m_unchangedTo = next != profiles.end() ? second.m_dPlace : endless;
        return PlaceProfile(chainage, first.m_elements, section, rotation);
    }
    const double factor = std::max(place.GetDbl() - first.m_dPlace, 0.0) / (second.m_dPlace - first.m_dPlace);
    return PlaceProfile(chainage, Interpolate(first.m_elements, second.m_elements, factor), section, rotation);
}

int TunnelLayerC::PlaceProfile(const RCL::ChainageC& chainage, const ElementsT& profile, CrossSectionC& section,
                               RCL::DoubleC& rotation) const
{
    if (profile.empty()) {
        return CE_EmptyProfile;
    }
    RCL::DoubleC axisHeight;
    if (GetProfileReferenceHeight(section, axisHeight) != CE_None) {
        return CE_NoReferenceHeight;
    }
    std::optional<ProfileRotationC> turn;
    if (m_bRotate) {
        turn.emplace(chainage, *this);
        rotation = turn->GetAngle();
    }
    // Takes the point by value, since Rotate overwrites it. Turning comes before the axis height
    // is added, so the pivot counts in profile coordinates; if there is no angle the point stays
    // unturned.
    const auto makeNode = [&](GMP::Point3DC point) {
        if (turn) {
            turn->Rotate(point, point);
        }
        return GMP::RefCountPtrC<RCL::SectionNodeC>(
            new CrossSectionNodeC(point.GetX(), axisHeight + point.GetY(), CrossSectionNodeC::UT_None));
    };
    for (const ElementT& element : profile) {
        const auto from = makeNode(element.m_from);
        const auto to = makeNode(element.m_to);
        section.AddEdge(GMP::RefCountPtrC<RCL::SectionEdgeC>(
            new CrossSectionEdgeC(from, to, CrossSectionEdgeC::UT_Profile, element.m_dRadius, element.m_bLongArc)));
        section.AddNode(from);
        // The end of an element coincides with the start of the next, so just the last adds its
        // end: four elements give five nodes.
        if (&element == &profile.back()) {
            section.AddNode(to);
        }
    }
    return section.GetOutline().IsNull() ? CE_BadElement : CE_None;
}

// For perpendicular profiles the first additional node is tried first; otherwise, or without it,
// the section must contain exactly one node of the axis, because several would leave the height
// open.
int TunnelLayerC::GetProfileReferenceHeight(const CrossSectionC& section, RCL::DoubleC& height) const
{
    height.Reset();
    const auto* settings =
        dynamic_cast<const TunnelConfigModelC*>(ConfigContainerC::Instance()->GetActiveRoadConfigModel());
    if (!VERIFY(settings != nullptr)) {
        return CE_Failed;
    }
    short profileType = 0;
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profileType));
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    if (profileType == RoadBusinessConfig::TP_Perpendicular && section.GetAdditionalNode(0, node)) {
        height = node->GetHeight();
    }
    const auto axis = GetCentreline();
    RCL::CollectionC<GMP::RefCountPtrC<RCL::SectionNodeC>> nodes;
    if (!height.IsValid() && VERIFY(!axis.IsNull()) && section.FindNodesOfLine(axis->GetUniqueId(), nodes) == 1) {
        nodes.GetItem(0, node);
        height = node->GetHeight();
    }
    return height.IsValid() ? CE_None : CE_Failed;
}

namespace {

using SegmentT = GMP::RefCountPtrC<GMP::SegmentC>;

SegmentT GetSegment(const CrossSectionC& section, unsigned index)
{
    GMP::RefCountPtrC<RCL::SectionEdgeC> edge;
    return section.GetEdge(index, edge) ? edge->GetGeometry() : SegmentT();
}

/// Where both edges of a corner meet after they were moved to the left.
GMP::Point3DC MoveCorner(const GMP::Point3DC& corner, const SegmentT& before, const SegmentT& after, double shift)
{
    // At a free end the point moves square to the one edge there is. At least one edge must be
    // given; ScaleSection skips the element otherwise.
    if (before.IsNull() || after.IsNull()) {
        return RCL::OffsetPoint(corner, before.IsNull() ? after->GetStartDirection() : before->GetEndDirection(), 0.0,
                                -shift);
    }
    constexpr double sharpest = 0.01;  // a corner that turns back on itself has no end
    const double turn = MAT::AngleDifference(after->GetStartDirection(), before->GetEndDirection()) / 2.0;
    // The corner moves further than the edges do: at a right angle and a shift of 0.1 it goes 0.1
    // / cos 45° = 0.141.
    const GMP::Point3DC ofTangents =
        RCL::OffsetPoint(corner, before->GetEndDirection() + turn, 0.0, -shift / std::max(std::cos(turn), sharpest));

    // Arcs meet a little beside the place where their tangents do.
    struct EdgeT {
        double m_dMiss, m_dX, m_dY;  ///< distance to the right of the moved edge, and the way to its right
    };
    GMP::Point3DC moved = ofTangents;
    const auto look = [&](const GMP::SegmentC& edge) {
        const GMP::PlaceT foot = edge.GetPlace(edge.FindFoot(moved.GetX(), moved.GetY()));
        const double x = std::sin(foot.direction);
        const double y = -std::cos(foot.direction);
        return EdgeT{(moved.GetX() - foot.x) * x + (moved.GetY() - foot.y) * y + shift, x, y};
    };
    for (int i = 0; i < 10; ++i) {
        constexpr double tolerance = 1e-9;
        constexpr double flattest = 0.01;  // edges that go on into each other meet anywhere
        const EdgeT a = look(*before);
        const EdgeT b = look(*after);
        if (std::abs(a.m_dMiss) < tolerance && std::abs(b.m_dMiss) < tolerance) {
            return moved;
        }
        // Solves for the step that brings both distances to zero, taking the edges as straight
        // near their feet. The cross product is the determinant, and close to zero for parallel
        // edges.
        const double cross = a.m_dX * b.m_dY - a.m_dY * b.m_dX;
        if (std::abs(cross) < flattest) {
            break;
        }
        moved.SetX(moved.GetX() - (a.m_dMiss * b.m_dY - b.m_dMiss * a.m_dY) / cross);
        moved.SetY(moved.GetY() - (b.m_dMiss * a.m_dX - a.m_dMiss * b.m_dX) / cross);
    }
    return ofTangents;  // in a narrow waist arcs don't meet any more
}

/// Around the same centre; a straight when nothing is left of the radius.
GMP::RefCountPtrC<RCL::SectionEdgeC> MoveEdge(const GMP::SegmentC& edge, const GMP::Point3DC& from,
                                              const GMP::Point3DC& to, double shift)
{
    double radius = GMP::UNDEFINED;
    bool isLong = false;
    const auto* arc = dynamic_cast<const GMP::CircularArcC*>(&edge);
    // The radius is positive for an arc that turns right, so a shift to the left widens it: 5
    // becomes 5.2 with a shift of 0.2, and -5 becomes -4.8. If the sum changes its sign, the arc
    // has shrunk away.
    if (arc != nullptr && (arc->GetRadius() + shift) * arc->GetRadius() > 0.0) {
        const double smallest = GMP::PlanDistance(from, to) / 2.0;
        // An arc can't span a chord longer than its diameter, so half the chord is the least
        // radius.
        radius = std::copysign(std::max(std::abs(arc->GetRadius() + shift), smallest), arc->GetRadius());
        const GMP::Point3DC centre = arc->GetCenter();
        // Positive when the centre lies left of the chord; for an arc that turns right that means
        // more than half a circle.
        const double side = (to.GetX() - from.GetX()) * (centre.GetY() - from.GetY()) -
                            (to.GetY() - from.GetY()) * (centre.GetX() - from.GetX());
        isLong = side * radius > 0.0;
    }
    return new CrossSectionEdgeC(from.GetX(), from.GetY(), to.GetX(), to.GetY(), CrossSectionEdgeC::UT_Profile, radius,
                                 isLong);
}

}  // namespace

namespace {

bool HasLength(const GMP::SegmentC& edge)
{
    constexpr double noLength = 1e-6;

    return edge.GetLength() >= noLength;
}

/// The next edge that has a length: a doubled corner has no direction. Null at the free end of an open outline.
SegmentT FindNeighbour(const CrossSectionC& section, unsigned index, bool ahead)
{
    const unsigned count = section.GetEdgeCount();
    const bool isClosed = IsClosedProfile(section);
    // A closed outline goes round its end, an open one stops there. Ending before count keeps the
    // edge from finding itself.
    for (unsigned i = 1; i < count && (isClosed || (ahead ? index + i < count : i <= index)); ++i) {
        const SegmentT edge = GetSegment(section, (ahead ? index + i : index + count - i) % count);
        if (!edge.IsNull() && HasLength(*edge)) {
            return edge;
        }
    }
    return {};
}

}  // namespace

// Moves the outline by shift to the left of its drawing direction. Without profile stringlines, a
// valid shift or a filled section it gives false and an empty result.
bool TunnelLayerC::ScaleSection(const CrossSectionC& section, const RCL::DoubleC& shift, CrossSectionC& scaled) const
{
    scaled.SetEmpty();
    if (!HasProfileStringlines() || !shift.IsValid() || section.IsEmpty()) {
        return false;
    }
    const unsigned count = section.GetEdgeCount();
    for (unsigned i = 0; i < count; ++i) {
        const SegmentT segment = GetSegment(section, i);
        if (segment.IsNull()) {
            continue;
        }
        const SegmentT before = FindNeighbour(section, i, false);
        const SegmentT after = FindNeighbour(section, i, true);
        const bool hasLength = HasLength(*segment);
        if (!hasLength && before.IsNull() && after.IsNull()) {
            continue;
        }
        // Both edges at a corner pass the same neighbours to MoveCorner, so they get the same
        // moved point and stay joined. An element without length hands the corner on to its
        // neighbours and keeps its place in the order.
        const GMP::Point3DC from =
            MoveCorner(*segment->GetFromPoint(), before, hasLength ? segment : after, shift.GetDbl());
        const GMP::Point3DC to = MoveCorner(*segment->GetToPoint(), hasLength ? segment : before, after, shift.GetDbl());
        scaled.AddEdge(MoveEdge(*segment, from, to, shift.GetDbl()));
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    // The nodes are passed on unmoved, so GetProfileReferenceHeight finds the same axis height in
    // the scaled section.
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        scaled.AddNode(node);
    }
    for (unsigned i = 0; section.GetAdditionalNode(i, node); ++i) {
        scaled.AddAdditionalNode(node);
    }
    return scaled.GetEdgeCount() > 0;
}

}  // namespace WPT
