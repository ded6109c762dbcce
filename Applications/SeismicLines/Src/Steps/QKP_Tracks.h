#pragma once

#include "API_String.h"
#include "ODM_DbTechnicalPoint.h"
#include "QKP_Zones.h"

#include <functional>
#include <unordered_set>
#include <vector>

namespace QKP {

/// A point to stake, where the job's grid has it.
struct TrackPointT {
    unsigned m_uId = 0;  ///< of its record
    StringC m_strName;
    VertexT m_place{};
    bool m_bGiven = true;  ///< not only measured

    bool operator==(const TrackPointT& other) const { return m_uId == other.m_uId; }
};
using TrackPointsT = std::vector<TrackPointT>;

/// A track and the ones beside it. The ids of a track's points begin with its name.
struct TracksT {
    StringC m_strName;
    TrackPointsT m_points;
    StringC m_strPrevious;  ///< empty: none
    TrackPointsT m_previous;
    StringC m_strNext;
    TrackPointsT m_next;

    /// On the track itself.
    bool HasPoint(unsigned id) const;
    /// Now from the other end, and what came before comes next.
    void Reverse();
};

/// All points of the job that were given or measured, not staked or set up on, in the order of their ids.
/// @param report called now and then: a job may have hundreds of thousands
TrackPointsT ReadTrackPoints(ODM::DbDatabaseC* job, const std::function<void()>& report);

/// An item may have the id of a track: measured points count only where nothing is given for the track.
/// @param points in the order of their ids
TracksT FindTracks(TrackPointsT points, const StringC& name, bool isDescending);

/// Of the given points, when there are any. Null in an empty list.
const TrackPointT* FindNearest(const TrackPointsT& points, VertexT place);

/// Those of a track that are still to be staked.
class UnstakedPointsC {
public:
    /// Of the same track as before, when its points have changed: what was passed by stays left out.
    void Read(ODM::DbDatabaseC* job, const TrackPointsT& track);

    /// Null when nothing is left.
    const TrackPointT* FindNearest(VertexT place) const;
    /// Leaves this point out from now on, maybe once more on the way back. The one behind it; null when none is left
    /// there.
    const TrackPointT* PassBy(unsigned id);
    void Reverse();

private:
    bool IsLeft(const TrackPointT& point) const;

    ODM::DbDatabaseC* m_pJob = nullptr;
    TrackPointsT m_track;
    TrackPointsT m_points;
    std::unordered_set<unsigned> m_passed;
};

std::vector<ODM::DbTechnicalPointRefC> GetRecords(ODM::DbDatabaseC* job, const TrackPointsT& points);

}  // namespace QKP
