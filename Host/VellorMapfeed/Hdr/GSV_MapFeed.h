#pragma once

#include "API_String.h"
#include "GSV_CoordPnt.h"
#include "GSV_ObjectKey.h"
#include "GSV_ObjectType.h"

#include <unordered_set>
#include <vector>

namespace GSV {

/// What a feed delivers.
struct MapObjectC {
    ObjectKeyC key;
    StringC name;         ///< point id or line name
    CoordPntVecT points;  ///< one for a point, chords of a line, the closed outline of an area; an empty one: gap
    std::vector<unsigned> layers;  ///< design layers that a road element belongs to
};

/// A source of map objects.
class VELLOR_EXPORT MapFeedI {
public:
    virtual ~MapFeedI() = default;

    /// Appends all that this source has of the job; null asks for what belongs to no job.
    virtual void GetObjects(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects) = 0;
    /// The same without points, for a map that shows few of a large job. False from a source that has none.
    virtual bool GetAllButPoints(ODM::DbDatabaseC* /*job*/, std::vector<MapObjectC>& /*objects*/) { return false; }
    /// Reads these points, again or for the first time.
    virtual void ReadPoints(ODM::DbDatabaseC* /*job*/, const std::unordered_set<unsigned>& /*points*/,
                            std::vector<MapObjectC>& /*objects*/)
    {
    }
    /// Another number than last time means: read again.
    virtual unsigned GetRevision(ODM::DbDatabaseC* job) const = 0;
    /// The only type that it delivers, if there is just one: a map without that type never asks for its objects.
    virtual ObjectTypeT GetOnlyType() const { return OT_None; }
    /// For the user, when something is missing.
    virtual StringC GetNote() const { return {}; }
    /// Brings up to date what was read of this job at that revision. False, and nothing changed: read all again.
    virtual bool Update(ODM::DbDatabaseC* /*job*/, unsigned /*revision*/, std::vector<MapObjectC>& /*objects*/)
    {
        return false;
    }

    static void Register(MapFeedI* feed);  ///< stays its creator's
    static void Withdraw(MapFeedI* feed);
    static const std::vector<MapFeedI*>& GetFeeds();
};

}  // namespace GSV
