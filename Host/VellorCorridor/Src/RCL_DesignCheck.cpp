#include "RCL_DesignCheck.h"

#include "RCL_ChainageRuns.h"
#include "RCL_Layer.h"
#include "RCL_LineGeometry.h"
#include "RCL_TunnelOutline.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>

namespace RCL {
namespace {

using ResultT = DesignCheckResultT;

/// Nodes of a section this near are above each other.
constexpr double SAME_OFFSET = 1e-6;

bool IsOutside(const LineSpotT& spot)
{
    return spot.status == EXT_BeforeStart || spot.status == EXT_BeyondEnd;
}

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
    ImplC(const LayerC& layer, ProfilePlaneT plane) : m_plane(plane)
    {
        const auto centreline = layer.GetCentreline();
        if (centreline.IsNull() || centreline->GetGeometry() == nullptr) {
            return;
        }
        m_pCentreline = centreline->GetGeometry();
        m_pRuns = centreline->GetRuns();
        m_dShift = centreline->GetChainageShift().GetDbl();
        m_bCentrelineIncluded = centreline->IsIncluded();
        GMP::RefCountPtrC<StringlineC> line;
        for (unsigned i = 0; (line = layer.GetStringline(i)); ++i) {
            if (line->GetProfile()) {
                m_bTunnel = true;
                AddProfile(*centreline, *line);
            } else if (line->GetGeometry() != nullptr && line->GetUniqueId() != centreline->GetUniqueId() &&
                       line->IsIncluded()) {
                m_lines.emplace_back(line->GetGeometry());
            }
        }
        std::ranges::stable_sort(m_profiles, {}, &ProfileT::distance);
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
        // The nearest foot on the line, unless there is no design and an end of the line is nearer.
        const LineSpotT* best = nullptr;
        const LineSpotT* end = nullptr;
        for (const LineSpotT& foot : feet) {
            const LineSpotT*& nearest = IsOutside(foot) ? end : best;
            if (nearest == nullptr || std::abs(foot.offset) < std::abs(nearest->offset)) {
                nearest = &foot;
            }
        }
        if (best != nullptr) {
            result = CheckAt(point, *best);
        }
        const bool hasDesign = best != nullptr && result.m_state != ResultT::DC_NoDesign;
        if (!hasDesign && end != nullptr && (best == nullptr || std::abs(end->offset) < std::abs(best->offset))) {
            result = ResultT();
            result.m_state = GetState(end->status);
        }
        return result;
    }

private:
    struct ProfileT {
        double distance;
        std::optional<TunnelOutlineC> outline;
    };

    void AddProfile(const StringlineC& centreline, const StringlineC& line)
    {
        ChainageInfoC info;
        DoubleC distance;
        if (line.GetChainageInfo(info) && centreline.GetDistance(info.start, distance)) {
            m_profiles.push_back({distance.GetDbl(), TunnelOutlineC::Create(*line.GetProfile())});
        }
    }

    ResultT CheckAt(const GMP::Point3DC& point, const LineSpotT& foot) const
    {
        ResultT result;
        result.m_state = GetState(foot.status);
        if (result.m_state != ResultT::DC_Done) {
            return result;
        }
        const HeightSpotT height = m_pCentreline->GetHeight(foot);
        double distance = foot.distance;
        double above = height.status == EXT_None ? point.GetZ() - height.height : GMP::UNDEFINED;
        result.m_aboveCentreline = above;
        if (m_bTunnel && m_plane == PP_Perpendicular && !GMP::IsNAN(above)) {
            distance = m_pCentreline->FindInclinedFoot(foot, height, point.GetZ());
            if (distance < 0.0 || distance > m_pCentreline->GetLength()) {
                result = ResultT();
                result.m_state = distance < 0.0 ? ResultT::DC_BeforeStart : ResultT::DC_BeyondEnd;
                return result;
            }
            const double there = m_pCentreline->GetHeight(m_pCentreline->GetSpot(distance)).height;
            above = std::copysign(std::hypot(distance - foot.distance, point.GetZ() - there), above);
        }
        const ChainageC chainage = m_pRuns->GetChainage(distance);
        result.m_chainage = ChainageC(chainage.GetDbl() + m_dShift, chainage.GetScopeId());
        result.m_distance = distance;
        result.m_offset = foot.offset;
        if (m_bTunnel) {
            CheckTunnel(distance, above, result);
        } else {
            CheckRoad(foot, height, point.GetZ(), result);
        }
        return result;
    }

    void CheckRoad(const LineSpotT& foot, const HeightSpotT& height, double pointHeight, ResultT& result) const
    {
        static thread_local std::vector<LineSpotT> crossings;
        double leftOffset = GMP::UNDEFINED, leftHeight = GMP::UNDEFINED;
        double rightOffset = GMP::UNDEFINED, rightHeight = GMP::UNDEFINED;
        // The neighbours of the point. Of lines above each other the last one begins the next edge to the right.
        const auto addNode = [&](double offset, double nodeHeight) {
            if (offset <= foot.offset + SAME_OFFSET && !(offset < leftOffset)) {
                leftOffset = offset;
                leftHeight = nodeHeight;
            }
            if (offset >= foot.offset - SAME_OFFSET && !(offset >= rightOffset)) {
                rightOffset = offset;
                rightHeight = nodeHeight;
            }
        };
        if (m_bCentrelineIncluded && height.status == EXT_None) {
            addNode(0.0, height.height);
        }
        for (const auto& line : m_lines) {
            line->FindCrossings(foot.x, foot.y, foot.uy, -foot.ux, crossings);
            const LineSpotT* nearest = nullptr;
            for (const LineSpotT& crossing : crossings) {
                if (nearest == nullptr || std::abs(crossing.offset) < std::abs(nearest->offset)) {
                    nearest = &crossing;
                }
            }
            if (nearest != nullptr && nearest->status == EXT_None) {
                const HeightSpotT own = line->GetHeight(*nearest);
                if (own.status == EXT_None) {
                    addNode(nearest->offset, own.height);
                }
            }
        }
        if (GMP::IsNAN(leftOffset + rightOffset)) {
            result.m_state = ResultT::DC_NoDesign;
            return;
        }
        const double width = rightOffset - leftOffset;
        const double share = width > SAME_OFFSET ? (foot.offset - leftOffset) / width : 0.0;
        result.m_designHeight = leftHeight + (rightHeight - leftHeight) * share;
        result.m_cut = pointHeight - result.m_designHeight;
        if (!result.m_cut.IsValid()) {
            result.m_state = ResultT::DC_NoHeight;
        }
    }

    void CheckTunnel(double distance, double above, ResultT& result) const
    {
        if (GMP::IsNAN(above)) {
            result.m_state = ResultT::DC_NoHeight;
            return;
        }
        const auto next = std::ranges::upper_bound(m_profiles, distance, {}, &ProfileT::distance);
        if (next == m_profiles.begin() || !(next - 1)->outline || (next != m_profiles.end() && !next->outline)) {
            result.m_state = ResultT::DC_NoDesign;
            return;
        }
        const ProfileT& from = *(next - 1);
        const double offset = result.m_offset.GetDbl();
        if (next == m_profiles.end()) {
            result.m_overbreak = from.outline->GetDistance(offset, above);
            return;
        }
        static thread_local TunnelOutlineC between;
        const double share = (distance - from.distance) / (next->distance - from.distance);
        if (TunnelOutlineC::Interpolate(*from.outline, *next->outline, share, between)) {
            result.m_overbreak = between.GetDistance(offset, above);
        } else {
            result.m_state = ResultT::DC_NoDesign;
        }
    }

    ProfilePlaneT m_plane;
    GMP::RefCountPtrC<const LineGeometryC> m_pCentreline;
    GMP::RefCountPtrC<const ChainageRunsC> m_pRuns;
    double m_dShift = 0.0;
    bool m_bCentrelineIncluded = true;
    std::vector<GMP::RefCountPtrC<const LineGeometryC>> m_lines;
    bool m_bTunnel = false;
    std::vector<ProfileT> m_profiles;
};

DesignCheckC::DesignCheckC(const LayerC& layer, ProfilePlaneT plane) : m_pImpl(std::make_unique<ImplC>(layer, plane)) {}

DesignCheckC::~DesignCheckC() = default;

DesignCheckResultT DesignCheckC::Check(const GMP::Point3DC& point) const
{
    return m_pImpl->Check(point);
}

bool DesignCheckC::Check(const std::vector<GMP::Point3DC>& points, std::vector<DesignCheckResultT>& results,
                         const ProgressT& progress) const
{
    // Neighbours of a scan share lines in the cache, so each thread takes runs of them.
    constexpr std::size_t runLength = 2048;

    results.assign(points.size(), DesignCheckResultT());
    std::atomic<std::size_t> next = 0;
    std::atomic<bool> isStopped = false;
    const auto takeRun = [&] {
        const std::size_t first = next.fetch_add(runLength);
        if (isStopped || first >= points.size()) {
            return false;
        }
        for (std::size_t i = first; i < std::min(first + runLength, points.size()); ++i) {
            results[i] = m_pImpl->Check(points[i]);
        }
        return true;
    };
    std::vector<std::jthread> helpers;
    const std::size_t useful =
        std::min<std::size_t>(std::thread::hardware_concurrency(), points.size() / runLength + 1);
    for (std::size_t i = 1; i < useful; ++i) {
        helpers.emplace_back([&] {
            while (takeRun()) {
            }
        });
    }
    while (takeRun()) {
        const double share =
            static_cast<double>(std::min(next.load(), points.size())) / static_cast<double>(points.size());
        if (progress && !progress(share)) {
            isStopped = true;
        }
    }
    return !isStopped;
}

}  // namespace RCL
