#pragma once

#include "GSV_MapFeed.h"
#include "GSV_ObjectType.h"

#include <algorithm>
#include <optional>
#include <unordered_set>
#include <vector>

namespace GSV {

/// The objects of the jobs on a map, read again when a feed says that they have changed, and which of them are drawn.
class JobObjectsC {
public:
    JobVecT m_jobs;
    JobVecT m_designJobs;  ///< only their road elements are drawn
    std::vector<unsigned> m_layers;
    std::unordered_set<ObjectKeyC> m_only;  ///< empty: no limit
    std::unordered_set<ObjectKeyC> m_hidden;
    std::unordered_set<ObjectKeyC> m_active;
    std::vector<ObjectTypeT> m_types;  ///< empty: no limit
    unsigned m_uOffTypes = 0;          ///< bits of the types that the user switched off

    /// Reads what has changed; true when anything had.
    bool Update();
    bool IsDrawn(const MapObjectC& object) const;
    StringC GetNote() const;  ///< of all sources of what is drawn

    template <class VisitorT>
    void ForEachDrawn(VisitorT&& visit) const
    {
        for (const SourceT& source : m_sources) {
            for (const MapObjectC& object : source.m_objects) {
                if ((!source.m_bDesign || object.key.type == OT_RoadElement) && IsDrawn(object)) {
                    visit(object);
                }
            }
        }
    }
    template <class VisitorT>
    void ForEach(VisitorT&& visit) const
    {
        for (const SourceT& source : m_sources) {
            std::ranges::for_each(source.m_objects, visit);
        }
    }

private:
    struct SourceT {
        MapFeedI* m_pFeed;
        ODM::DbDatabaseC* m_pJob;
        bool m_bDesign;
        std::optional<unsigned> m_tried = {};     ///< revision read last, with or without success
        std::optional<unsigned> m_complete = {};  ///< revision that the objects show; nothing after a failure
        std::vector<MapObjectC> m_objects = {};
        std::optional<std::unordered_set<unsigned>> m_points = {};  ///< the only ones that were read
    };
    bool IsDrawn(ObjectTypeT type) const;
    bool IsWanted(const MapFeedI& feed) const;
    void Arrange();
    bool ShowsFewPoints() const;
    void Read(SourceT& source) const;
    bool ReadMissingPoints(SourceT& source) const;

    std::vector<SourceT> m_sources;
};

}  // namespace GSV
