/*
 * Compares measured points with the design of a road or a tunnel along a centreline. The
 * constructor reads the layer once and keeps sorted profiles and cross falls, lines and sides;
 * checking a point afterwards only reads them. For each point Check collects the feet on the
 * centreline, CheckAt turns a foot into distance, chainage and height, and either CheckTunnel or
 * CheckRoad finds the deviation. One stringline with a profile is enough to make it a tunnel check
 * for all points. Working buffers belong to the thread and are overwritten by its next point.
 */
#include "RCL_DesignCheck.h"

#include "ODM_DbRoadSuperElevation.h"
#include "RCL_ChainageRuns.h"
#include "RCL_Companion.h"
#include "RCL_Layer.h"
#include "RCL_LineGeometry.h"
#include "RCL_RoadSurface.h"
#include "RCL_TunnelOutline.h"

#include <algorithm>
#include <cmath>

namespace RCL {
namespace {

using ResultT = DesignCheckResultT;

// The remaining statuses, EXT_None among them, count as done; CheckAt goes on to the design only
// then.
ResultT::StateT GetState(ExtStatusT status)
{
    return status == EXT_BeforeStart ? ResultT::DC_BeforeStart
           : status == EXT_BeyondEnd ? ResultT::DC_BeyondEnd
           : status == EXT_InGap     ? ResultT::DC_InGap
                                     : ResultT::DC_Done;
}

}  // namespace

class DesignCheckC::ImplC {
public:
    ImplC(const LayerC& layer, const DesignCheckSettingsT& settings)
        : m_bPerpendicular(settings.m_bPerpendicular), m_dCorridor(settings.m_dCorridor)
    {
        const auto centreline = layer.GetCentreline();
        // Without a centreline m_pCentreline stays null, and Check answers DC_NoCentreline for
        // points that aren't empty.
        if (centreline.IsNull() || centreline->GetGeometry() == nullptr) {
            return;
        }
        m_pCentreline = centreline->GetGeometry();
        m_pRuns = centreline->GetRuns();
        m_dShift = centreline->GetChainageShift().GetDbl();
        GMP::RefCountPtrC<StringlineC> line;
        // GetStringline gives null past the last line, which ends the loop.
        for (unsigned i = 0; (line = layer.GetStringline(i)); ++i) {
            // The profile is asked for first: such a line counts even when it isn't included, and
            // it never becomes a line of the road surface.
            if (line->GetProfile()) {
                m_bTunnel = true;
                AddProfile(*line, *centreline);
            } else if (line->GetGeometry() != nullptr && line->IsIncluded()) {
                m_lines.emplace_back(line->GetGeometry());
            }
        }
        // Of several profiles at one place the first one counts.
        std::ranges::stable_sort(m_profiles, {}, &ProfileT::distance);
        // FindOutline divides by the distance between neighbours, so no two may be equal. The
        // stable sort before keeps the order of the layer among equal ones.
        const auto others = std::ranges::unique(m_profiles, {}, &ProfileT::distance);
        m_profiles.erase(others.begin(), others.end());
        for (const auto* record : settings.m_superElevations) {
            // Records without a place on this centreline are left out.
            if (const DoubleC place = centreline->FindPlace(record->GetChainage());
                record->IsValid() && place.IsValid()) {
                m_crossFalls.push_back({place.GetDbl(), record->GetCrossFall()});
            }
        }
        // Equal distances stay and make a step: with falls of 0.02 and then 0.05 at 100, GetTurn
        // runs towards 0.02 before 100 and starts from 0.05 at 100.
        std::ranges::stable_sort(m_crossFalls, {}, &CrossFallT::distance);
        m_dClearance = m_lines.empty() ? 0.0 : GetClearance(*m_pCentreline);
        for (const auto& line : m_lines) {
            // Negative is left and positive right, as with offsets; 0 sets neither flag.
            const double side = GetSide(*line, *m_pCentreline);
            m_bLeft = m_bLeft || side < 0.0;
            m_bRight = m_bRight || side > 0.0;
        }
    }

    ResultT Check(const GMP::Point3DC& point) const
    {
        static thread_local std::vector<LineSpotT> feet;
        ResultT result;
        if (point.IsEmpty()) {
            return result;
        }
        if (m_pCentreline.IsNull()) {
            result.m_state = ResultT::DC_NoCentreline;
            return result;
        }
        m_pCentreline->FindFeet(point.GetX(), point.GetY(), feet);
        const LineSpotT* best = nullptr;
        const LineSpotT* end = nullptr;
        // From the line itself: its extension may come by anywhere.
        const auto getDistance = [this](const LineSpotT& foot) {
            // On a line of length 100, a foot at 130 with an offset of 4 is hypot(4, 30) = 30.3
            // away, not 4.
            const double beyond = foot.distance - std::clamp(foot.distance, 0.0, m_pCentreline->GetLength());
            return std::hypot(foot.offset, beyond);
        };
        for (const LineSpotT& foot : feet) {
            // A reference to the pointer, so that the assignment below updates whichever of the
            // two candidates this foot competes for. Of equally near feet the first one stays.
            const LineSpotT*& nearest = IsOutside(foot) ? end : best;
            if (nearest == nullptr || getDistance(foot) < getDistance(*nearest)) {
                nearest = &foot;
            }
        }
        // The nearest foot on the line, unless the point lies off the design there and an end of the line is nearer.
        bool isOnDesign = best != nullptr && CheckAt(point, *best, result);
        if (best != nullptr && feet.size() > 1) {
            isOnDesign = LookAboveAndBelow(point, feet, *best, isOnDesign, result);
        }
        if (!isOnDesign && end != nullptr && (best == nullptr || getDistance(*end) < getDistance(*best))) {
            // CheckAt has already filled in the chainage, the offset or a deviation for the other
            // foot, and these must not mix with the end's.
            result = ResultT();
            CheckAt(point, *end, result);
        }
        return result;
    }

private:
    struct ProfileT {
        double distance;
        std::optional<TunnelOutlineC> outline;
    };
    struct CrossFallT {
        double distance;
        double fall;
    };

    void AddProfile(const StringlineC& line, const StringlineC& centreline)
    {
        ChainageInfoC info;
        line.GetChainageInfo(info);
        if (const DoubleC place = centreline.FindPlace(info.start); place.IsValid()) {
            m_profiles.push_back({place.GetDbl(), TunnelOutlineC::Create(*line.GetProfile())});
        }
    }

    /// Under a bridge of the road itself, or in a spiral, the height tells to which of its parts a point belongs.
    bool LookAboveAndBelow(const GMP::Point3DC& point, const std::vector<LineSpotT>& feet, const LineSpotT& best,
                           bool isOnDesign, ResultT& result) const
    {
        // Measured in the cross section: offset and height difference together, so a part of the
        // road straight above can be nearer than one a little to the side.
        const auto getDistance = [&](const LineSpotT& foot) {
            return std::hypot(foot.offset, m_pCentreline->GetHeight(foot).height - point.GetZ());
        };
        // In a tunnel the sign counts, so -0.5 beats 0.1; on a road only the size does, so there
        // 0.1 beats -0.5.
        const auto getError = [this](const ResultT& at) {
            return m_bTunnel ? at.m_deviation.GetDbl() : std::abs(at.m_deviation.GetDbl());
        };
        // If this is NaN for want of a height, the negated comparison below skips all other feet
        // and the result stays as it was.
        const double nearest = getDistance(best);
        for (const LineSpotT& foot : feet) {
            // Mostly the other feet are far away.
            if (&foot == &best || foot.status != EXT_None || !(getDistance(foot) < nearest)) {
                continue;
            }
            ResultT other;
            // Another part wins only with a deviation of its own. The negated comparison also lets
            // it win when the error of the present result is NaN.
            if (CheckAt(point, foot, other) && other.m_deviation.IsValid() &&
                (!isOnDesign || !(getError(other) >= getError(result)))) {
                result = other;
                isOnDesign = true;
            }
        }
        return isOnDesign;
    }

    /// Whether the point belongs to the design there; beside a road it doesn't, although it has a deviation.
    bool CheckAt(const GMP::Point3DC& point, const LineSpotT& foot, ResultT& result) const
    {
        const HeightSpotT height = m_pCentreline->GetHeight(foot);
        double distance = foot.distance;
        double above = point.GetZ() - height.height;
        ExtStatusT status = foot.status;
        ExtStatusT heightStatus = height.status;
        // Kept before the inclined case changes it: the result reports the vertical height above
        // the centreline, while the tunnel check needs the one along the profile.
        const double aboveCentreline = above;
        if (m_bTunnel && m_bPerpendicular && !GMP::IsNAN(above)) {
            // Profiles lean: at the ends and at gaps they reach beyond the centreline in plan, or not up to there.
            distance = m_pCentreline->FindInclinedFoot(foot, height, point.GetZ());
            // From here on the status, distance and height belong to the place where the leaning
            // profile through the point meets the centreline.
            const LineSpotT there = m_pCentreline->GetSpot(distance);
            const HeightSpotT heightThere = m_pCentreline->GetHeight(there);
            status = there.status;
            heightStatus = heightThere.status;
            // The length along the leaning profile, with the sign of the vertical difference. On a
            // grade of 0.1, a point 4 above the centreline with its inclined foot 0.396 further on
            // has hypot(0.396, 3.960) = 3.980.
            above = std::copysign(std::hypot(distance - foot.distance, point.GetZ() - heightThere.height), above);
        }
        result.m_state = GetState(status);
        if (result.m_state != ResultT::DC_Done) {
            // True although there is no deviation: a gap is an answer of its own, and Check must
            // not replace it by an end of the line.
            return true;
        }
        if (heightStatus == EXT_None) {
            result.m_aboveCentreline = aboveCentreline;
        } else {
            // Makes CheckTunnel answer DC_NoHeight; CheckRoad goes by the status of the height
            // spot instead.
            above = GMP::UNDEFINED;
        }
        const ChainageC chainage = m_pRuns->GetChainage(distance);
        // Only the chainage is shifted; m_distance stays the plain distance along the geometry.
        result.m_chainage = ChainageC(chainage.GetDbl() + m_dShift, chainage.GetScopeId());
        result.m_distance = distance;
        result.m_offset = foot.offset;
        return m_bTunnel ? CheckTunnel(foot, distance, above, result) : CheckRoad(foot, height, point.GetZ(), result);
    }

    // Positive offsets lie to the right: heading north, with (ux, uy) = (0, 1), an offset of 3
    // adds 3 to x.
    static GMP::Point3DC GetPlaceBeside(const LineSpotT& spot, double offset, double height)
    {
        return {spot.x + offset * spot.uy, spot.y - offset * spot.ux, height};
    }

    // Collects the offset and height of each line where the section through the foot, square to
    // the centreline, cuts it.
    void CutLines(const LineSpotT& foot, const HeightSpotT& height, RoadSurfaceC& surface) const
    {
        static thread_local std::vector<LineSpotT> crossings;
        surface.Clear();
        for (const auto& line : m_lines) {
            // The centreline passes through the foot itself, so its offset is 0 and its height is
            // known without a search.
            if (line == m_pCentreline) {
                if (height.status == EXT_None) {
                    surface.AddLine(0.0, height.height);
                }
                continue;
            }
            // The direction (uy, -ux) is the same as in GetPlaceBeside, so offsets of crossings
            // also grow to the right.
            line->FindCrossings(foot.x, foot.y, foot.uy, -foot.ux, crossings);
            const LineSpotT* crossing =
                ChooseCrossing(*line, *m_pCentreline, &foot, crossings, m_dCorridor, m_dClearance);
            // A crossing on an extension or in a gap, or one without a height, adds nothing to the
            // surface.
            if (crossing != nullptr && crossing->status == EXT_None) {
                if (const HeightSpotT own = line->GetHeight(*crossing); own.status == EXT_None) {
                    surface.AddLine(crossing->offset, own.height);
                }
            }
        }
        surface.SetSides(m_bLeft, m_bRight);
    }

    bool CheckRoad(const LineSpotT& foot, const HeightSpotT& height, double pointHeight, ResultT& result) const
    {
        static thread_local RoadSurfaceC surface;
        CutLines(foot, height, surface);
        // None of the lines gave a height here. False lets Check try an end of the line.
        if (surface.IsEmpty()) {
            result.m_state = ResultT::DC_NoDesign;
            return false;
        }
        const auto place = m_bPerpendicular ? surface.FindPerpendicular(foot.offset, pointHeight)
                                            : surface.FindVertical(foot.offset, pointHeight);
        // No place was found: a point without height is told apart from a surface that has nothing
        // here.
        if (GMP::IsNAN(place.height)) {
            result.m_state = GMP::IsNAN(pointHeight) ? ResultT::DC_NoHeight : ResultT::DC_NoDesign;
        } else {
            // Set before the deviation is looked at, so a point without height can still get its
            // design point.
            result.m_designPoint = GetPlaceBeside(foot, place.offset, place.height);
            result.m_deviation = place.above;
            if (!result.m_deviation.IsValid()) {
                result.m_state = ResultT::DC_NoHeight;
            }
        }
        // The deviation stays in the result either way; the return value only decides whether
        // other feet or an end may replace it.
        return surface.Covers(foot.offset);
    }

    /// The outline at a distance; null where there is none. Good until the next one of the thread.
    const TunnelOutlineC* FindOutline(double distance) const
    {
        static thread_local TunnelOutlineC between;
        constexpr double rounding = 0.001;  // of a place that was found from coordinates
        // A place up to 1 mm before the first profile still belongs to it.
        if (m_profiles.empty() || distance < m_profiles.front().distance - rounding) {
            return nullptr;
        }
        // The search begins at the second profile, so that next - 1 exists even for a place a hair
        // before the first.
        const auto next =
            std::ranges::upper_bound(m_profiles.begin() + 1, m_profiles.end(), distance, {}, &ProfileT::distance);
        // A profile without an outline interrupts the tunnel on both sides, up to its neighbours.
        if (!(next - 1)->outline || (next != m_profiles.end() && !next->outline)) {
            return nullptr;
        }
        const ProfileT& from = *(next - 1);
        if (next == m_profiles.end()) {
            // Behind the last profile its outline goes on unchanged.
            return &*from.outline;
        }
        // Between profiles at 100 and 110, a distance of 104 gives 0.4. The maximum keeps a place
        // a hair before the first profile at 0.
        const double share = std::max(distance - from.distance, 0.0) / (next->distance - from.distance);
        return TunnelOutlineC::Interpolate(*from.outline, *next->outline, share, between) ? &between : nullptr;
    }

    /// How far the profiles are turned clockwise.
    double GetTurn(double distance) const
    {
        if (m_crossFalls.empty()) {
            return 0.0;
        }
        const auto next = std::ranges::upper_bound(m_crossFalls, distance, {}, &CrossFallT::distance);
        // Before the first record and from the last one on, the nearest fall holds; nothing is
        // extrapolated.
        if (next == m_crossFalls.begin() || next == m_crossFalls.end()) {
            return std::atan(next == m_crossFalls.begin() ? next->fall : (next - 1)->fall);
        }
        const CrossFallT& last = *(next - 1);
        // The fall is interpolated and then made an angle: halfway between 0.02 and 0.06 it is
        // atan(0.04).
        return std::atan(
            std::lerp(last.fall, next->fall, (distance - last.distance) / (next->distance - last.distance)));
    }

    bool CheckTunnel(const LineSpotT& foot, double distance, double above, ResultT& result) const
    {
        if (GMP::IsNAN(above)) {
            result.m_state = ResultT::DC_NoHeight;
            return true;
        }
        const TunnelOutlineC* const outline = FindOutline(distance);
        if (outline == nullptr) {
            result.m_state = ResultT::DC_NoDesign;
            return false;
        }
        const double turn = GetTurn(distance);
        const double sine = std::sin(turn);
        const double cosine = std::cos(turn);
        // The point is turned back into the frame of the upright profile, since the outline is
        // stored unturned. The two lines below turn the place found the other way again.
        const auto place = outline->Find(foot.offset * cosine - above * sine, foot.offset * sine + above * cosine);
        const double x = place.x * cosine + place.y * sine;
        const double y = place.y * cosine - place.x * sine;
        result.m_deviation = place.distance;
        // The vertical profile stands on the foot itself, so the design point keeps the foot's
        // place along the line.
        if (!m_bPerpendicular) {
            result.m_designPoint = GetPlaceBeside(foot, x, m_pCentreline->GetHeight(foot).height + y);
            return true;
        }
        // The profile leans back where the axis rises.
        const double inclination = std::atan(m_pCentreline->GetHeight(m_pCentreline->GetSpot(distance)).grade);
        // Measured along the profile, y splits into a step back and a rise. On a grade of 0.1, y =
        // 5 goes back 0.498 and lies 5.025 above the centreline there, which is again 5 square to
        // it.
        const LineSpotT under = m_pCentreline->GetSpot(distance - y * std::sin(inclination));
        result.m_designPoint =
            GetPlaceBeside(under, x, m_pCentreline->GetHeight(under).height + y / std::cos(inclination));
        return true;
    }

    bool m_bPerpendicular;
    double m_dCorridor;
    // Null when the layer has no usable centreline; the members below then keep their defaults.
    GMP::RefCountPtrC<const LineGeometryC> m_pCentreline;
    GMP::RefCountPtrC<const ChainageRunsC> m_pRuns;
    double m_dClearance = 0.0;
    double m_dShift = 0.0;
    std::vector<GMP::RefCountPtrC<const LineGeometryC>> m_lines;  ///< in the order of the layer
    // Whether there are lines on that side of the centreline, wherever they begin and end.
    bool m_bLeft = false;
    bool m_bRight = false;
    // Stays true even if none of the profiles has a place on the centreline; places with a known
    // height then have no design.
    bool m_bTunnel = false;
    // Sorted by distance without equal ones, as FindOutline needs it.
    std::vector<ProfileT> m_profiles;
    std::vector<CrossFallT> m_crossFalls;
};

DesignCheckC::DesignCheckC(const LayerC& layer, const DesignCheckSettingsT& settings)
    : m_pImpl(std::make_unique<ImplC>(layer, settings))
{
}

// Defined here, where ImplC is complete, because the owning pointer has to delete it.
DesignCheckC::~DesignCheckC() = default;

DesignCheckResultT DesignCheckC::Check(const GMP::Point3DC& point) const
{
    return m_pImpl->Check(point);
}

}  // namespace RCL
