/*
 * Each feed is paired with each job, and once with no job, and every pair keeps the objects it
 * last delivered. Update rebuilds the pairs from the public lists, compares the revision of each
 * feed with the one last tried, and reads only what is out of date. The filters by type, key and
 * layer are applied when objects are visited, so most changes to them need no reading; points
 * fetched singly are the exception.
 */
#include "GSV_JobObjects.h"

#include "ABL_ReportDbError.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GSV {

/// Keeps what was read of sources that stay.
void JobObjectsC::Arrange()
{
    std::vector<SourceT> wanted;
    const auto add = [&wanted](MapFeedI* feed, ODM::DbDatabaseC* job, bool design) {
        // The first entry wins: a job in both lists counts as an ordinary one, so all its objects
        // can be drawn.
        const bool isThere = std::ranges::any_of(
            wanted, [&](const SourceT& source) { return source.m_pFeed == feed && source.m_pJob == job; });
        if (!isThere) {
            wanted.push_back({feed, job, design});
        }
    };
    for (MapFeedI* feed : MapFeedI::GetFeeds()) {
        for (ODM::DbDatabaseC* job : m_jobs) {
            add(feed, job, false);
        }
        for (ODM::DbDatabaseC* job : m_designJobs) {
            add(feed, job, true);
        }
        add(feed, nullptr, false);
    }
    // The design flag is not taken over, since a job may have moved from one list to the other.
    for (SourceT& source : wanted) {
        const auto old = std::ranges::find_if(m_sources, [&source](const SourceT& other) {
            return other.m_pFeed == source.m_pFeed && other.m_pJob == source.m_pJob;
        });
        if (old != m_sources.end()) {
            source.m_tried = old->m_tried;
            source.m_complete = old->m_complete;
            source.m_objects = std::move(old->m_objects);
            source.m_points = std::move(old->m_points);
        }
    }
    m_sources = std::move(wanted);
}

bool JobObjectsC::Update()
{
    Arrange();
    bool hasChanged = false;
    for (SourceT& source : m_sources) {
        if (!IsWanted(*source.m_pFeed)) {
            continue;
        }
        // The limit on single objects was lifted or has grown too large, so the few points read
        // are no longer enough. Forgetting both revisions forces a full read.
        if (source.m_points && !ShowsFewPoints()) {
            source.m_tried.reset();
            source.m_complete.reset();
        }
        const unsigned revision = source.m_pFeed->GetRevision(source.m_pJob);
        const bool isOld = source.m_tried != revision;
        // On a card that was pulled out, the map shows what it had.
        try {
            if (isOld) {
                Read(source);
                source.m_complete = revision;
            }
            // ReadMissingPoints stands first so that it runs even when something has already
            // changed.
            hasChanged = ReadMissingPoints(source) || isOld || hasChanged;
        } catch (const ODM::DbErrorC& error) {
            // The objects may be half updated, so the next read must not build on them.
            source.m_complete.reset();
            ABL::ReportDbError(error);
            hasChanged = true;
        }
        // Set after a failure too: if revision 7 fails, it is not tried again at every call, but
        // revision 8 is read in full.
        source.m_tried = revision;
    }
    return hasChanged;
}

void JobObjectsC::Read(SourceT& source) const
{
    // The feed may bring the objects up to date from the last complete revision; otherwise they
    // are read anew.
    if (source.m_complete && source.m_pFeed->Update(source.m_pJob, *source.m_complete, source.m_objects)) {
        return;
    }
    std::vector<MapObjectC> objects;
    std::optional<std::unordered_set<unsigned>> points;
    if (ShowsFewPoints() && source.m_pFeed->GetAllButPoints(source.m_pJob, objects)) {
        // An empty set means that no points were read yet; no set at all means that the objects
        // are complete.
        points.emplace();
    } else {
        source.m_pFeed->GetObjects(source.m_pJob, objects);
    }
    // Replaced only after reading, so an exception from a full read leaves the old objects in
    // place.
    source.m_objects = std::move(objects);
    source.m_points = std::move(points);
}

/// So few that reading each alone is quicker than reading the job.
bool JobObjectsC::ShowsFewPoints() const
{
    constexpr std::size_t few = 10'000;
    return !m_only.empty() && m_only.size() <= few;
}

/// Where only those are read that are drawn; true when there were any.
bool JobObjectsC::ReadMissingPoints(SourceT& source) const
{
    if (!source.m_points) {
        return false;
    }
    std::unordered_set<unsigned> missing;
    for (const ObjectKeyC& key : m_only) {
        // The insertion succeeds only for a new id, so each point is requested once: with 3 and 4
        // known and 3, 4 and 9 wanted, only 9 is read.
        if (key.type == OT_Point && key.job == source.m_pJob && source.m_points->insert(key.id).second) {
            missing.insert(key.id);
        }
    }
    if (!missing.empty()) {
        source.m_pFeed->ReadPoints(source.m_pJob, missing, source.m_objects);
    }
    return !missing.empty();
}

bool JobObjectsC::IsDrawn(ObjectTypeT type) const
{
    // The shift comes before the mask: the value 4 switches off the type with number 2.
    return (m_uOffTypes >> type & 1U) == 0 && (m_types.empty() || std::ranges::find(m_types, type) != m_types.end());
}

bool JobObjectsC::IsWanted(const MapFeedI& feed) const
{
    // Update skips a feed whose only type is off, but its old objects stay until it is wanted
    // again.
    return feed.GetOnlyType() == OT_None || IsDrawn(feed.GetOnlyType());
}

StringC JobObjectsC::GetNote() const
{
    StringC note;
    for (const MapFeedI* const feed : MapFeedI::GetFeeds()) {
        note += IsWanted(*feed) ? feed->GetNote() : StringC();
    }
    return note;
}

bool JobObjectsC::IsDrawn(const MapObjectC& object) const
{
    const ObjectTypeT type = object.key.type;
    if (!IsDrawn(type) || m_hidden.contains(object.key) || (!m_only.empty() && !m_only.contains(object.key))) {
        return false;
    }
    // One common layer is enough: with 3 and 5 chosen, an element on 5 and 8 is drawn, one on 8
    // alone or on none is not.
    if (type == OT_RoadElement && !m_layers.empty()) {
        return std::ranges::find_first_of(object.layers, m_layers) != object.layers.end();
    }
    return true;
}

}  // namespace GSV
