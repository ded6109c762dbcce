/*
 * Finds the shape of the lining at a chainage and puts it into a cross section. GetProfiles
 * gathers the drawn outlines once, sorted by place along the axis. ComputeProfileSection picks
 * those around a chainage, takes one over or blends two with Interpolate, and PlaceProfile turns,
 * raises and adds the result. The section handed in must already hold the node that gives the
 * height of the axis. ScaleSection takes a finished section and moves its edges outwards by a
 * shift.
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

/// By distance, since chainages may occur twice. Profiles may lie beyond the ends of the axis.
RCL::DoubleC TunnelLayerC::GetPlace(const RCL::ChainageC& chainage) const
{
    const auto axis = GetCentreline();
    RCL::DoubleC place;
    RCL::ChainageInfoC info;
    // GetDistance fails for chainages off the axis. The place is then counted on past its ends:
    // with 500 m from chainage 0 to 500, -20 gives -20 and 520 gives 500 + 20. Without an axis or
    // its chainages the result stays invalid.
    if (axis.IsNull() || axis->GetDistance(chainage, place) || !axis->GetChainageInfo(info)) {
        return place;
    }
    return chainage < info.start ? chainage - info.start : axis->GetLength() + (chainage - info.end);
}

const std::vector<TunnelLayerC::ProfileT>& TunnelLayerC::GetProfiles() const
{
    // Once filled, the list is not compared with the stringlines again. An empty one is gathered
    // anew on each call.
    if (!m_profiles.empty()) {
        return m_profiles;
    }
    for (unsigned i = 0; i < GetStringlineCount(true); ++i) {
        const auto line = GetStringline(i);
        const auto outline = line->GetProfile();
        RCL::ChainageInfoC info;
        if (outline.IsNull() || !line->GetChainageInfo(info) || !info.start.IsValid()) {
            continue;
        }
        ProfileT profile{GetPlace(info.start), {}};
        for (unsigned k = 0; k < outline->GetSegmentCount(); ++k) {
            GMP::RefCountPtrC<GMP::SegmentC> segment;
            outline->GetSegment(k, segment);
            const auto arc = segment.Cast<GMP::CircularArcC>();
            // An undefined radius marks a straight element; IsSame and Interpolate rely on it. An
            // arc is long when it makes more than half a turn: at radius 4.5 that is beyond
            // 14.137.
            const double radius = arc.IsNull() ? GMP::UNDEFINED : arc->GetRadius();
            profile.m_elements.push_back({*segment->GetFromPoint(), *segment->GetToPoint(), radius,
                                          !arc.IsNull() && arc->GetLength() > std::abs(radius) * GMAT::PI});
        }
        m_profiles.push_back(profile);
    }
    // Stable, so that outlines at one place keep the order of their stringlines.
    // ComputeProfileSection counts on it when it takes the first one.
    std::ranges::stable_sort(m_profiles, {}, [](const ProfileT& profile) { return profile.m_place.GetDbl(); });
    return m_profiles;
}

bool TunnelLayerC::IsSame(const ElementsT& first, const ElementsT& second)
{
    constexpr double tolerance = 1e-6;
    // Undefined is not equal to itself, so two straight elements need a test of their own.
    const auto isSame = [](double a, double b) { return GMP::IsNAN(a) ? GMP::IsNAN(b) : std::abs(a - b) < tolerance; };
    return std::ranges::equal(first, second, [&](const ElementT& a, const ElementT& b) {
        return isSame(a.m_from.GetX(), b.m_from.GetX()) && isSame(a.m_from.GetY(), b.m_from.GetY()) &&
               isSame(a.m_to.GetX(), b.m_to.GetX()) && isSame(a.m_to.GetY(), b.m_to.GetY()) &&
               isSame(a.m_dRadius, b.m_dRadius) && a.m_bLongArc == b.m_bLongArc;
    });
}

// Both outlines need the same number of elements, since they are paired by index;
// ComputeProfileSection checks this before. Factor 0 gives the first outline and 1 the second.
TunnelLayerC::ElementsT TunnelLayerC::Interpolate(const ElementsT& first, const ElementsT& second, double factor)
{
    constexpr double flattest = 1e-10;  // curvature squared

    const auto mix = [factor](const GMP::Point3DC& a, const GMP::Point3DC& b) {
        return GMP::Point3DC(std::lerp(a.GetX(), b.GetX(), factor), std::lerp(a.GetY(), b.GetY(), factor),
                             GMP::UNDEFINED);
    };
    ElementsT profile;
    for (std::size_t i = 0; i < first.size(); ++i) {
        const ElementT& a = first[i];
        const ElementT& b = second[i];
        // Whether an arc is long cannot be blended, so it changes over at the middle.
        const ElementT& nearer = factor < 0.5 ? a : b;
        ElementT element{mix(a.m_from, b.m_from), mix(a.m_to, b.m_to), GMP::UNDEFINED, nearer.m_bLongArc};
        const bool isLineFirst = GMP::IsNAN(a.m_dRadius);
        const bool isLineSecond = GMP::IsNAN(b.m_dRadius);
        if (!isLineFirst && !isLineSecond) {
            // Only the sizes are blended, under the sign of the first, so that radii of opposite
            // sign do not pass through zero. 4.5 and 6 at 0.5 give 5.25.
            element.m_dRadius =
                std::copysign(std::lerp(std::abs(a.m_dRadius), std::abs(b.m_dRadius), factor), a.m_dRadius);
        } else if (isLineFirst != isLineSecond) {
            // A line has no curvature, so the squared curvature grows with the share of the arc.
            // Radius 10 at a share of 0.5: 0.5 / 100 = 0.005, and 1 / sqrt(0.005) = 14.142. At a
            // share near 0, flattest holds the radius at 100000 instead of infinity.
            const double radius = isLineFirst ? b.m_dRadius : a.m_dRadius;
            const double share = isLineFirst ? factor : 1.0 - factor;
            element.m_dRadius = std::copysign(1.0 / std::sqrt(std::max(share / (radius * radius), flattest)), radius);
            element.m_bLongArc = false;
        }
        profile.push_back(element);
    }
    return profile;
}

int TunnelLayerC::ComputeProfileSection(const RCL::ChainageC& chainage, CrossSectionC& section, RCL::DoubleC& rotation)
{
    constexpr double endless = 1e10;

    // Cleared before any return, so a failure leaves no rotation or range from an earlier call.
    // The range also stays invalid between two different outlines, where the shape changes with
    // the place.
    rotation.Reset();
    m_unchangedFrom.Reset();
    m_unchangedTo.Reset();
    if (!chainage.IsValid()) {
        return CE_NoChainage;
    }
    const auto& profiles = GetProfiles();
    const RCL::DoubleC place = GetPlace(chainage);
    // Of several profiles at one place the first one counts.
    const auto next = std::ranges::find_if(profiles, [&](const ProfileT& profile) { return profile.m_place > place; });
    // Either there is no profile at all or the place comes before the first one. With an invalid
    // place the search means nothing, so its result is dropped here too.
    if (next == profiles.begin() || !place.IsValid()) {
        return CE_NoProfile;
    }
    const auto isThere = [&](const ProfileT& profile) { return profile.m_place == std::prev(next)->m_place; };
    const ProfileT& first = *std::ranges::find_if(profiles, isThere);
    if (next == profiles.end()) {
        m_unchangedFrom = first.m_place;
        m_unchangedTo = endless;
        return PlaceProfile(chainage, first.m_elements, section, rotation);
    }
    if (first.m_elements.size() != next->m_elements.size()) {
        return CE_DifferentElements;
    }
    if (IsSame(first.m_elements, next->m_elements)) {
        m_unchangedFrom = first.m_place;
        m_unchangedTo = next->m_place;
        return PlaceProfile(chainage, first.m_elements, section, rotation);
    }
    // first lies at or before the place and next strictly beyond it, so the divisor is above zero
    // and the factor runs from 0 to below 1.
    const double factor = ((place - first.m_place) / (next->m_place - first.m_place)).GetDbl();
    return PlaceProfile(chainage, Interpolate(first.m_elements, next->m_elements, factor), section, rotation);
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
    // The outline is drawn around the axis at 0, 0, so it is turned before the height is added;
    // the other way round it would swing about height zero.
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
        // The start of each element and the end of the last: n elements give n + 1 nodes, so a
        // closed outline has its first corner twice.
        section.AddNode(from);
        if (&element == &profile.back()) {
            section.AddNode(to);
        }
    }
    return CE_None;
}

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
    // For profiles at right angles the first additional node has precedence. If it is missing or
    // has no height, the axis must have exactly one node in the section; none or several is a
    // failure.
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

/// Between two edges the corner stays as far from both.
GMP::Point3DC MoveCorner(const GMP::Point3DC& corner, const SegmentT& before, const SegmentT& after, double shift)
{
    if (before.IsNull() || after.IsNull()) {
        return RCL::OffsetPoint(corner, before.IsNull() ? after->GetStartDirection() : before->GetEndDirection(), 0.0,
                                -shift);
    }
    constexpr double sharpest = 0.01;  // a corner that turns back on itself has no end
    // Going shift / cos(turn) along the bisector keeps the distance shift to both edges. At a
    // right angle turn is 45°, so 0.3 becomes 0.424, which is 0.3 each way.
    const double turn = MAT::AngleDifference(after->GetStartDirection(), before->GetEndDirection()) / 2.0;
    return RCL::OffsetPoint(corner, before->GetEndDirection() + turn, 0.0, -shift / std::max(std::cos(turn), sharpest));
}

}  // namespace

bool TunnelLayerC::ScaleSection(const CrossSectionC& section, const RCL::DoubleC& shift, CrossSectionC& scaled) const
{
    // Emptied first, so section and scaled must be different objects.
    scaled.SetEmpty();
    if (!HasProfileStringlines() || !shift.IsValid() || section.IsEmpty()) {
        return false;
    }
    const unsigned count = section.GetEdgeCount();
    const bool isClosed = IsClosedProfile(section);
    for (unsigned i = 0; i < count; ++i) {
        GMP::RefCountPtrC<RCL::SectionEdgeC> any;
        section.GetEdge(i, any);
        const auto edge = any.Cast<CrossSectionEdgeC>();
        const SegmentT segment = any->GetGeometry();
        if (edge.IsNull() || segment.IsNull()) {
            continue;
        }
        // Neighbours wrap round only in a closed outline. An open end has none and moves square to
        // its single edge.
        const SegmentT before = i > 0 || isClosed ? GetSegment(section, (i + count - 1) % count) : SegmentT();
        const SegmentT after = i + 1 < count || isClosed ? GetSegment(section, (i + 1) % count) : SegmentT();
        const GMP::Point3DC from = MoveCorner(*segment->GetFromPoint(), before, segment, shift.GetDbl());
        const GMP::Point3DC to = MoveCorner(*segment->GetToPoint(), segment, after, shift.GetDbl());
        // An undefined radius stays undefined when the shift is added, so straight edges stay
        // straight.
        scaled.AddEdge(GMP::RefCountPtrC<RCL::SectionEdgeC>(
            new CrossSectionEdgeC(from.GetX(), from.GetY(), to.GetX(), to.GetY(), CrossSectionEdgeC::UT_Profile,
                                  edge->GetRadius() + shift.GetDbl(), edge->IsLongArc())));
    }
    GMP::RefCountPtrC<RCL::SectionNodeC> node;
    for (unsigned i = 0; section.GetNode(i, node); ++i) {
        scaled.AddNode(node);
    }
    for (unsigned i = 0; section.GetAdditionalNode(i, node); ++i) {
        scaled.AddAdditionalNode(node);
    }
    return scaled.GetEdgeCount() > 0;
}

}  // namespace WPT
