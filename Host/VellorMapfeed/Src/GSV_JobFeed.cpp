#include "GSV_JobFeed.h"

#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "GSV_SampleCurve.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeature.h"
#include "ODM_DbLayerLink.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

#include <unordered_map>

namespace GSV {
namespace {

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

void AddPoints(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    const CVT::ConverterC converter;
    ODM::DbTechnicalPointC::ForEach(job, [&](unsigned id, const StringC& pointId, const SDI::PositionC& stored) {
        SDI::PositionC position = stored;
        if (!position.GetCoordinates().IsEmpty() && BringToGrid(converter, position)) {
            MapObjectC& object = objects.emplace_back(MapObjectC{{job, OT_Point, id}, pointId, {}, {}});
            object.points.push_back(CoordPntC(position.GetCoordinates()));
        }
    });
}

using LayersOfLineT = std::unordered_map<unsigned, std::vector<unsigned>>;

LayersOfLineT ReadLayers(ODM::DbDatabaseC* job)
{
    LayersOfLineT layers;
    for (auto link = ODM::DbLayerLinkExtentC(job).Query(); !link.IsAtEnd(); link.Next()) {
        const ODM::DbLayerLinkRefC record = link.Get();
        layers[record->GetLine()->GetUniqueId()].push_back(record->GetLayer()->GetUniqueId());
    }
    return layers;
}

void AddLines(ODM::DbDatabaseC* job, std::vector<MapObjectC>& objects)
{
    const LayersOfLineT layers = ReadLayers(job);
    for (auto line = ODM::DbFeatureExtentC(job).Query(); !line.IsAtEnd(); line.Next()) {
        const ODM::DbFeatureRefC record = line.Get();
        const auto geometry = record->GetGeometry();
        if (geometry == nullptr || geometry->IsEmpty()) {
            continue;
        }
        const unsigned id = record->GetUniqueId();
        const auto layersOfLine = layers.find(id);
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
        AddPoints(job, objects);
        AddLines(job, objects);
    }
}

unsigned JobFeedC::GetRevision(ODM::DbDatabaseC* job) const
{
    return job != nullptr ? job->GetRevision() : 0;
}

}  // namespace GSV
