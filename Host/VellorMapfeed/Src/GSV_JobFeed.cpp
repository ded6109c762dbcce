/*
 * Reads the points and lines of a job into map objects, with points brought to the grid and curves
 * sampled into chords. GetObjects reads both; GetAllButPoints and ReadPoints do it in two steps,
 * so points can follow as needed. Update turns the job's list of changes into a set of points to
 * read again and, where a line may have changed, a new pass over all lines. The list stays in the
 * order of IsBefore throughout, because ReadPoints merges into it and relies on that.
 */
#include "GSV_JobFeed.h"

#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GSV_SampleCurve.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbKind.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_ManyPoints.h"
#include "SDI_Position.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace GSV {
namespace {

// Converts in place. A grid position whose datum is not WGS84 is taken as it is; false, also after
// an exception of the converter, means that the point can't be placed.
bool BringToGrid(const CVT::ConverterC& converter, SDI::PositionC& position)
{
    const SDI::CrsC& crs = position.GetCRS();
    if (crs.GetSystemKind() == SDI::CrsC::CS_Grid && crs.GetDatumKind() != SDI::CrsC::GD_WGS84) {
        return true;
    }
    try {
        return converter.Convert(position);
    } catch (const CVT::ErrorC&) {
        return false;
    }
}

/// Adds each point that it is called with.
auto MakeVisitor(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    // One converter serves the whole run. The position comes by value because BringToGrid changes
    // it, and objects by reference, so the visitor must not outlive the list.
    return
        [job, &objects, converter = CVT::ConverterC()](unsigned id, const StringC& pointId, SDI::PositionC position) {
            if (!position.GetCoordinates().IsEmpty() && BringToGrid(converter, position)) {
                objects.push_back({{job, OT_Point, id}, pointId, {}, {}});
                objects.back().points.push_back(CoordPntC(position.GetCoordinates()));
            }
        };
}

/// Points by their ids, then the rest: where names overlap, the first one is drawn, and of two at one place a tap takes
/// the last one. That must not depend on when each was read.
bool IsBefore(const MapObjectC& one, const MapObjectC& other)
{
    return one.key.type == OT_Point && (other.key.type != OT_Point || one.key.id < other.key.id);
}

using LayersOfLineT = std::unordered_map<unsigned, std::vector<unsigned>>;

// Collects the links in one pass, so AddLines only has to look up each line. A line in two layers
// gets both ids under its own.
LayersOfLineT ReadLayers(ODM::DbDatabaseC* job)
{
    LayersOfLineT layers;
    for (auto link = ODM::DbLayerLinkExtentC(job).Query(); !link.IsAtEnd(); link.Next()) {
        const ODM::DbLayerLinkRefC record = link.Get();
        layers[record->GetLine()->GetUniqueId()].push_back(record->GetLayer()->GetUniqueId());
    }
    return layers;
}

/// Null when it is damaged: the rest of the job has to be seen all the same.
GMP::RefCountPtrC<GMP::GeometryBaseC> ReadGeometry(const ODM::DbFeatureRefC& line)
{
    try {
        return line->GetGeometry();
    } catch (const ODM::DbErrorC& error) {
        constexpr int failure = 6;
        API::Log(nullptr, failure, "Not on the map: %s", error.what());
        return {};
    }
}

void AddLines(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    const LayersOfLineT layers = ReadLayers(job);
    for (auto line = ODM::DbFeatureExtentC(job).Query(); !line.IsAtEnd(); line.Next()) {
        const ODM::DbFeatureRefC record = line.Get();
        const bool isTunnelProfile = !GMP::IsNAN(record->GetChainage());  // lies in its section, not in the plan
        // Profiles, damaged lines and empty geometry all leave through the same continue; the
        // geometry of a profile is not even read.
        const auto geometry = isTunnelProfile ? nullptr : ReadGeometry(record);
        if (geometry == nullptr || geometry->IsEmpty()) {
            continue;
        }
        const unsigned id = record->GetUniqueId();
        const auto layersOfLine = layers.find(id);
        // A link to a layer counts before the shape: a closed outline in a design is a road
        // element, not an area. So a changed link can change the type, and with it the key, of a
        // line that was not stored itself.
        const ObjectTypeT type = layersOfLine != layers.end()                                   ? OT_RoadElement
                                 : geometry->GetGeometryType() == GMP::GeometryBaseC::GT_Area2D ? OT_Area
                                                                                                : OT_Line;
        objects.push_back({{job, type, id},
                           record->GetName(),
                           SampleCurve(*geometry),
                           layersOfLine != layers.end() ? layersOfLine->second : std::vector<unsigned>()});
    }
}

}  // namespace

void JobFeedC::GetObjects(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    if (job != nullptr) {
        ODM::ForEachOnMap(job, MakeVisitor(job, objects));
        // Sorted before the lines are added: IsBefore ranks all lines equal, and this sort may
        // shuffle equals. The check spares the sort when the points come in order already.
        if (!std::ranges::is_sorted(objects, IsBefore)) {
            std::ranges::sort(objects, IsBefore);
        }
        AddLines(job, objects);
    }
}

bool JobFeedC::GetAllButPoints(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    if (job != nullptr) {
        AddLines(job, objects);
    }
    // True even without a job: it says that this feed can leave out points, not that it found
    // something.
    return true;
}

void JobFeedC::ReadPoints(ODM::DbDatabaseC* job, const std::unordered_set<unsigned>& points,
                          std::vector<MapObjectC>& objects)
{
    // The old versions go first, otherwise a point would be there twice. One that is not delivered
    // again thereby vanishes from the list.
    std::erase_if(objects, [&points](const MapObjectC& object) {
        return object.key.type == OT_Point && points.contains(object.key.id);
    });
    std::vector<unsigned> inOrder(points.begin(), points.end());
    // A set has no order, but the merge below needs the new part sorted by id like the old one.
    std::ranges::sort(inOrder);
    // An offset instead of an iterator, since adding points may move the list to other memory.
    const auto kept = static_cast<std::ptrdiff_t>(objects.size());
    ODM::ForEachOnMap(job, inOrder, MakeVisitor(job, objects));
    // With points 1, 2, 5 and a line, reading 2 and 3 leaves 1, 5, line, then appends 2, 3, and
    // the merge gives 1, 2, 3, 5, line.
    std::ranges::inplace_merge(objects, objects.begin() + kept, IsBefore);
}

/// A point is stored several times a minute, and jobs hold hundreds of thousands.
bool JobFeedC::Update(ODM::DbDatabaseC* job, unsigned revision, std::vector<MapObjectC>& objects)
{
    // Without a job or a list of changes there is nothing to go by, and the caller has to read
    // all.
    const auto changes = job != nullptr ? job->GetChanges(revision) : std::nullopt;
    if (!changes) {
        return false;
    }
    std::unordered_set<unsigned> points;
    bool haveLinesChanged = false;
    for (const auto& [id, kind] : *changes) {
        switch (kind) {
            // Map points go by the ids of technical points but carry the name of the point id, so
            // a change to that concerns each technical point under it.
            case ODM::DK_PointId:
                for (auto point = ODM::DbAbstractPointExtentC(job).Find(id)->GetTechnicalPoints().Query();
                     !point.IsAtEnd(); point.Next()) {
                    points.insert(point.Get().GetUniqueId());
                }
                break;
            case ODM::DK_TechnicalPoint:
                points.insert(id);
                break;
            // The kind is lost, so the id is followed both ways: ReadPoints drops it if it was a
            // point, and the new pass over the lines leaves it out if it was a line.
            case 0:  // deleted, whatever it was
                points.insert(id);
                [[fallthrough]];
            case ODM::DK_Feature:
            case ODM::DK_Layer:
            case ODM::DK_LayerLink:
                haveLinesChanged = true;
                break;
            default:
                break;
        }
    }
    constexpr std::size_t many = 10'000;  // rounds of a prism that got another name
    // Checked before the first change to objects, as false promises that nothing was touched.
    if (points.size() > many) {
        return false;
    }
    if (!points.empty()) {
        ReadPoints(job, points, objects);
    }
    // All lines are read again, not just the changed ones, because their types and layers hang on
    // links too. Adding them at the end keeps them behind the points.
    if (haveLinesChanged) {
        std::erase_if(objects, [](const MapObjectC& object) { return object.key.type != OT_Point; });
        AddLines(job, objects);
    }
    return true;
}

unsigned JobFeedC::GetRevision(ODM::DbDatabaseC* job) const
{
    // The constant 0 fits a missing job, for which GetObjects adds nothing.
    return job != nullptr ? job->GetRevision() : 0;
}

}  // namespace GSV
