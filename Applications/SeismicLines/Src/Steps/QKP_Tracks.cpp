#include "QKP_Tracks.h"

#include "ABL_PointMean.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "SDI_Position.h"
#include "STO_Grid.h"
#include "STO_StakeoutController.h"

#include <algorithm>
#include <cmath>
#include <unordered_set>

namespace QKP {
namespace {

/// Not staked, nor sighted for a station. Told by the position alone: jobs have hundreds of thousands.
bool IsGiven(const SDI::PositionC& position)
{
    using PositionT = SDI::PositionC;
    constexpr unsigned classes = PositionT::CCF_Control | PositionT::CCF_Measured;
    const int source = position.GetCoordinateSourcePos();
    return (ODM::DbTechnicalPointC::GetClassMask(position.GetCoordinateClass()) & classes) != 0 &&
           source != PositionT::CSRC_StakedOut &&
           (source < PositionT::CSRC_FirstOfSetups || source > PositionT::CSRC_LastOfSetups);
}

std::optional<TrackPointT> MakePoint(unsigned id, const StringC& name, const SDI::PositionC& position)
{
    const SDI::PositionC place = STO::ToGrid(position);
    return place.GetCoordinates().IsEmpty()
               ? std::nullopt
               : std::optional(TrackPointT{id, name, {place.GetEasting(), place.GetNorthing()}});
}

/// An id that was typed and measured, or measured twice, is one point.
void JoinRecords(ODM::DbDatabaseC* job, TrackPointsT& points)
{
    auto end = points.begin();
    for (auto first = points.begin(); first != points.end();) {
        const auto next = std::find_if(
            first, points.end(), [&first](const TrackPointT& point) { return point.m_strName != first->m_strName; });
        TrackPointT point = *first;
        if (next - first > 1) {
            const auto record = ABL::FindPlace(ODM::DbAbstractPointC::Find(job, point.m_strName));
            point = MakePoint(record.GetUniqueId(), point.m_strName, ABL::GetPlace(record)).value_or(point);
        }
        *end++ = point;
        first = next;
    }
    points.erase(end, points.end());
}

}  // namespace

void TracksT::Reverse()
{
    std::ranges::reverse(m_points);
    std::ranges::reverse(m_previous);
    std::ranges::reverse(m_next);
    std::swap(m_previous, m_next);
    std::swap(m_strPrevious, m_strNext);
}

TrackPointsT ReadTrackPoints(ODM::DbDatabaseC* job)
{
    TrackPointsT points;
    if (job == nullptr) {
        return points;
    }
    ODM::DbTechnicalPointC::ForEach(job, [&points](unsigned id, const StringC& name, const SDI::PositionC& position) {
        if (const auto point = IsGiven(position) ? MakePoint(id, name, position) : std::nullopt) {
            points.push_back(*point);
        }
    });
    std::ranges::stable_sort(points, {}, &TrackPointT::m_strName);
    JoinRecords(job, points);
    return points;
}

TracksT FindTracks(const TrackPointsT& points, const StringC& name, bool isDescending)
{
    const auto getTrack = [length = name.GetLength()](const TrackPointT& point) {
        return point.m_strName.Left(length);
    };
    // Points of one track stand together.
    const auto first = std::ranges::lower_bound(points, name, {}, getTrack);
    const auto last = std::ranges::upper_bound(points, name, {}, getTrack);

    TracksT tracks;
    tracks.m_strName = name;
    tracks.m_points.assign(first, last);
    if (tracks.m_points.empty()) {
        return tracks;
    }
    if (first != points.begin()) {
        tracks.m_strPrevious = getTrack(*std::prev(first));
        tracks.m_previous.assign(std::ranges::lower_bound(points, tracks.m_strPrevious, {}, getTrack), first);
    }
    if (last != points.end()) {
        tracks.m_strNext = getTrack(*last);
        tracks.m_next.assign(last, std::ranges::upper_bound(points, tracks.m_strNext, {}, getTrack));
    }
    if (isDescending) {
        tracks.Reverse();
    }
    return tracks;
}

const TrackPointT* FindNearest(const TrackPointsT& points, VertexT place)
{
    const TrackPointT* nearest = nullptr;
    double least = 0.0;
    for (const TrackPointT& point : points) {
        const double distance = std::hypot(point.m_place.m_dX - place.m_dX, point.m_place.m_dY - place.m_dY);
        if (nearest == nullptr || distance < least) {
            nearest = &point;
            least = distance;
        }
    }
    return nearest;
}

UnstakedPointsC::UnstakedPointsC(ODM::DbDatabaseC* job, const TrackPointsT& points) : m_pJob(job)
{
    if (job == nullptr) {
        return;
    }
    std::unordered_set<unsigned> staked;
    const ODM::DbTechPointFlagFilterC isStaked(STO::StakeoutControllerC::FL_Staked, 0);
    for (auto point = ODM::DbTechnicalPointExtentC(job).Query(&isStaked); !point.IsAtEnd(); point.Next()) {
        staked.insert(point.Get().GetUniqueId());
    }
    std::ranges::copy_if(points, std::back_inserter(m_points),
                         [&staked](const TrackPointT& point) { return !staked.contains(point.m_uId); });
}

const TrackPointT* UnstakedPointsC::FindNearest(VertexT place)
{
    while (const TrackPointT* const nearest = QKP::FindNearest(m_points, place)) {
        if (IsLeft(*nearest)) {
            return nearest;
        }
        m_points.erase(m_points.begin() + (nearest - m_points.data()));
    }
    return nullptr;
}

const TrackPointT* UnstakedPointsC::PassBy(unsigned id)
{
    const auto passed = std::ranges::find(m_points, id, &TrackPointT::m_uId);
    if (passed == m_points.end()) {
        return nullptr;
    }
    const auto next =
        std::find_if(passed + 1, m_points.end(), [this](const TrackPointT& point) { return IsLeft(point); });
    const auto left = m_points.erase(passed, next);
    return left != m_points.end() ? &*left : nullptr;
}

void UnstakedPointsC::Reverse()
{
    std::ranges::reverse(m_points);
}

bool UnstakedPointsC::IsLeft(const TrackPointT& point) const
{
    const ODM::DbTechnicalPointC record(m_pJob, point.m_uId);
    return record.IsInDB() && (record.GetFlags() & STO::StakeoutControllerC::FL_Staked) == 0;
}

std::vector<ODM::DbTechnicalPointRefC> GetRecords(ODM::DbDatabaseC* job, const TrackPointsT& points)
{
    std::vector<ODM::DbTechnicalPointRefC> records;
    records.reserve(points.size());
    for (const TrackPointT& point : points) {
        records.emplace_back(job, point.m_uId);
    }
    return records;
}

}  // namespace QKP
