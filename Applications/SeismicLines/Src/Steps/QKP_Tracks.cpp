/*
 * Reads the points of a job that can be staked and groups them into tracks by the first characters
 * of their ids. ReadTrackPoints returns one entry for each id, sorted by id, and FindTracks needs
 * that order for its binary searches when it cuts out a track and its two neighbours.
 * UnstakedPointsC keeps what is left of one track; it asks the database again before it offers a
 * point and remembers those passed by. Points are equal when their record ids are, whatever else
 * differs.
 */
#include "QKP_Tracks.h"

#include "ABL_PointPlace.h"
#include "ODM_DbTechPointFlagFilter.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_ManyPoints.h"
#include "SDI_Position.h"
#include "STO_Grid.h"
#include "StringHelper.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace QKP {
namespace {

std::optional<TrackPointT> MakePoint(unsigned id, const StringC& name, const SDI::PositionC& position, bool isGiven)
{
    // A position without grid coordinates gives nothing: ReadTrackPoints then drops the point, and
    // JoinRecords keeps the one it had.
    const SDI::PositionC place = STO::ToGrid(position);
    return place.GetCoordinates().IsEmpty()
               ? std::nullopt
               : std::optional(TrackPointT{id, name, {place.GetEasting(), place.GetNorthing()}, isGiven});
}

/// An id that was typed and measured, or measured twice, is one point.
void JoinRecords(ODM::DbDatabaseC* job, TrackPointsT& points)
{
    // Needs the points sorted by id, so that records of one id stand together. Each group is
    // written back as one point: A, A, B becomes A, B. Since a group has at least one member, the
    // write position can't overtake the reading.
    auto end = points.begin();
    for (auto first = points.begin(); first != points.end();) {
        const auto next = std::find_if(
            first, points.end(), [&first](const TrackPointT& point) { return point.m_strName != first->m_strName; });
        TrackPointT point = *first;
        // For several records the job is asked which place holds for the id. If that place has no
        // grid coordinates, the first record of the group stays.
        if (next - first > 1) {
            const auto record = ABL::FindPlace(ODM::DbAbstractPointC::Find(job, point.m_strName));
            point = MakePoint(record.GetUniqueId(), point.m_strName, ABL::GetPlace(record), ABL::IsGiven(record))
                        .value_or(point);
        }
        *end++ = point;
        first = next;
    }
    points.erase(end, points.end());
}

/// The points of a track as people count them: 12-9 before 12-10.
TrackPointsT Count(TrackPointsT::const_iterator first, TrackPointsT::const_iterator last)
{
    // Sorts a copy, because FindTracks goes on searching the full list, whose plain text order has
    // 12-10 before 12-9.
    TrackPointsT track(first, last);
    std::ranges::stable_sort(track, [](const TrackPointT& point, const TrackPointT& other) {
        return CompareTexts(point.m_strName.c_str(), other.m_strName.c_str(), true, true) < 0;
    });
    return track;
}

}  // namespace

bool TracksT::HasPoint(unsigned id) const
{
    return std::ranges::find(m_points, id, &TrackPointT::m_uId) != m_points.end();
}

void TracksT::Reverse()
{
    std::ranges::reverse(m_points);
    // The neighbours are turned round as well as swapped, so that all three lists run the same
    // way.
    std::ranges::reverse(m_previous);
    std::ranges::reverse(m_next);
    std::swap(m_previous, m_next);
    std::swap(m_strPrevious, m_strNext);
}

TrackPointsT ReadTrackPoints(ODM::DbDatabaseC* job, const std::function<void()>& report)
{
    TrackPointsT points;
    if (job == nullptr) {
        return points;
    }
    constexpr int pointsUnreported = 5000;
    using PointT = ODM::DbTechnicalPointC;
    // The ids must come back in ascending order, as the binary searches below depend on it.
    const auto readIds = [&](const std::vector<PointT::PurposeT>& purposes) {
        const ODM::DbTechPointPurposeFilterC filter(purposes);
        return ODM::ReadPointIds(job, filter, {0, ODM::DbSortCriterionC::SC_Storing}, report);
    };
    const std::vector<unsigned> wanted = readIds(ABL::GetDesignPurposes());
    const std::vector<unsigned> given = readIds(ABL::GetGivenPurposes(job));
    points.reserve(wanted.size());
    PointT::ForEach(job, [&, read = 0](unsigned id, const StringC& name, const SDI::PositionC& position) mutable {
        // Reports at 5000, 10000 and so on, counting also the points that are skipped below.
        if (++read % pointsUnreported == 0) {
            report();
        }
        // A road's pegs are points of their own, and staked all the same.
        if (position.GetCoordinateSourcePos() == SDI::PositionC::CSRC_StakedOut ||
            !std::ranges::binary_search(wanted, id)) {
            return;
        }
        if (const auto point = MakePoint(id, name, position, std::ranges::binary_search(given, id))) {
            points.push_back(*point);
        }
    });
    report();
    // Brings records of one id together for JoinRecords and gives the order that FindTracks needs.
    // Being stable, it leaves the record that was read first at the head of its group.
    std::ranges::stable_sort(points, {}, &TrackPointT::m_strName);
    report();
    JoinRecords(job, points);
    report();
    return points;
}

TracksT FindTracks(TrackPointsT points, const StringC& name, bool isDescending)
{
    const auto getTrack = [length = name.GetLength()](const TrackPointT& point) {
        return point.m_strName.Left(length);
    };
    const auto isGiven = [&](const TrackPointT& point) { return point.m_bGiven && getTrack(point) == name; };
    // One given point in the track removes the measured points everywhere, so a neighbour that was
    // only measured disappears as well. The list was passed by value, so the caller's stays
    // complete.
    if (std::ranges::any_of(points, isGiven)) {
        std::erase_if(points, [](const TrackPointT& point) { return !point.m_bGiven; });
    }
    // Points of one track stand together.
    const auto first = std::ranges::lower_bound(points, name, {}, getTrack);
    const auto last = std::ranges::upper_bound(points, name, {}, getTrack);

    TracksT tracks;
    tracks.m_strName = name;
    tracks.m_points = Count(first, last);
    // For an unknown track the neighbours stay empty too.
    if (tracks.m_points.empty()) {
        return tracks;
    }
    if (first != points.begin()) {
        tracks.m_strPrevious = getTrack(*std::prev(first));
        tracks.m_previous = Count(std::ranges::lower_bound(points, tracks.m_strPrevious, {}, getTrack), first);
    }
    if (last != points.end()) {
        tracks.m_strNext = getTrack(*last);
        tracks.m_next = Count(last, std::ranges::upper_bound(points, tracks.m_strNext, {}, getTrack));
    }
    if (isDescending) {
        tracks.Reverse();
    }
    return tracks;
}

const TrackPointT* FindNearest(const TrackPointsT& points, VertexT place)
{
    const auto nearest = std::ranges::min_element(points, {}, [place](const TrackPointT& point) {
        // False sorts before true, so a given point 50 away beats a measured one 2 away; distance
        // decides only among points of the same sort.
        return std::pair(!point.m_bGiven, std::hypot(point.m_place.m_dX - place.m_dX, point.m_place.m_dY - place.m_dY));
    });
    return nearest == points.end() ? nullptr : &*nearest;
}

void UnstakedPointsC::Read(ODM::DbDatabaseC* job, const TrackPointsT& track)
{
    m_pJob = job;
    m_track = track;
    m_points.clear();
    if (job == nullptr) {
        return;
    }
    // Starts with the points passed by, which a new reading doesn't clear; the staked ones are
    // added to them.
    std::unordered_set<unsigned> leftOut = m_passed;
    const ODM::DbTechPointFlagFilterC isStaked(ODM::DbTechnicalPointC::FL_Staked, 0);
    for (auto point = ODM::DbTechnicalPointExtentC(job).Query(&isStaked); !point.IsAtEnd(); point.Next()) {
        leftOut.insert(point.Get().GetUniqueId());
    }
    std::ranges::copy_if(track, std::back_inserter(m_points),
                         [&leftOut](const TrackPointT& point) { return !leftOut.contains(point.m_uId); });
}

const TrackPointT* UnstakedPointsC::FindNearest(VertexT place) const
{
    TrackPointsT left = m_points;  // of which some have been staked since, and may have lost their pegs again
    while (const TrackPointT* const nearest = QKP::FindNearest(left, place)) {
        if (IsLeft(*nearest)) {
            // The pointer must lead into m_points, as the copy ends with this call. It holds until
            // Read, PassBy or Reverse changes that list.
            return &*std::ranges::find(m_points, *nearest);
        }
        left.erase(left.begin() + (nearest - left.data()));
    }
    return nullptr;
}

const TrackPointT* UnstakedPointsC::PassBy(unsigned id)
{
    m_passed.insert(id);
    std::erase_if(m_points, [id](const TrackPointT& point) { return point.m_uId == id; });
    const auto passed = std::ranges::find(m_track, id, &TrackPointT::m_uId);
    auto left = m_points.cbegin();  // in the track's order
    // m_points is a part of m_track in the same order, so one walk matches both. In a track 1 to 5
    // with 2, 4 and 5 left, passing by 2 gives 4, or 5 if 4 has been staked meanwhile. Points
    // before the passed one are skipped but stay in the list for the way back.
    for (auto point = m_track.cbegin(); point != m_track.cend() && left != m_points.cend(); ++point) {
        if (*left != *point) {
            continue;
        }
        if (point > passed && IsLeft(*left)) {
            return &*left;
        }
        ++left;
    }
    return nullptr;
}

void UnstakedPointsC::Reverse()
{
    // Both lists have to turn together, or the walk in PassBy would no longer match them.
    std::ranges::reverse(m_track);
    std::ranges::reverse(m_points);
}

bool UnstakedPointsC::IsLeft(const TrackPointT& point) const
{
    // Reads the flags from the database at this moment, so staking since the last Read is noticed.
    // A record that has been deleted doesn't count as left.
    const ODM::DbTechnicalPointC record(m_pJob, point.m_uId);
    return record.IsInDB() && (record.GetFlags() & ODM::DbTechnicalPointC::FL_Staked) == 0;
}

std::vector<ODM::DbTechnicalPointRefC> GetRecords(ODM::DbDatabaseC* job, const TrackPointsT& points)
{
    std::vector<ODM::DbTechnicalPointRefC> records;
    records.reserve(points.size());
    for (const TrackPointT& point : points) {
        // One record for each point, in the same order, so an index fits both lists.
        records.emplace_back(job, point.m_uId);
    }
    return records;
}

}  // namespace QKP
