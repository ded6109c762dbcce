/*
 * Declares the feed for a job's own records, read at once by GetObjects or in two steps by
 * GetAllButPoints and ReadPoints. Update patches an earlier result when the job can tell what
 * changed.
 */
#pragma once

#include "GSV_MapFeed.h"

namespace GSV {

/// Points, lines, areas and road elements of a job.
class JobFeedC : public MapFeedI {
public:
    void GetObjects(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects) override;
    bool GetAllButPoints(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects) override;
    void ReadPoints(ODM::DbDatabaseC* job, const std::unordered_set<unsigned>& points,
                    std::vector<MapObjectC>& objects) override;
    unsigned GetRevision(ODM::DbDatabaseC* job) const override;
    bool Update(ODM::DbDatabaseC* job, unsigned revision, std::vector<MapObjectC>& objects) override;
};

}  // namespace GSV
