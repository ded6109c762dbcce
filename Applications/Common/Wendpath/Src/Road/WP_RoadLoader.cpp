/*
 * Loads road layers and lines from job databases and decides which line the chainages of a layer
 * refer to. The base class does the loading; the overrides add the configured extension and chord
 * settings and supply RoadLayerC and RoadStringlineC as the types to fill. A line travels as an
 * identity of id, source and database, and without a database it can't be loaded from a job later.
 * The additional layer first asks for the identity of its chainage line and then loads that line
 * into itself.
 */
#include "WP_RoadLoader.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutType.h"

namespace WP {
namespace {

using SystemInfoT = ABL::AppSystemInfoC;

/// What a job can't tell counts as missing.
template <class ReadT>
auto ReadJob(ReadT&& read) -> decltype(read())
{
    // Database errors alone are turned into a missing result; other exceptions pass through to the
    // caller.
    try {
        return read();
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Line can't be searched for: %s", error.what());
    }
    // For an identity this is an empty one and for a feature lookup a null reference, so callers
    // test the result instead of catching.
    return {};
}

// The source is told by comparing database pointers: measurement job first, then road job, and
// what matches neither counts as a data job. An item of the road job gets a null database, which
// keeps LoadStringlineFromJob from loading it.
ElementIdentityC GetSelectedItem(const ABL::SelectionItemsC::ItemT& item)
{
    if (!VERIFY(item.database != nullptr)) {
        return {};
    }
    SystemInfoT& info = *SystemInfoT::Instance();
    if (item.database == info.GetJobDatabase(SystemInfoT::JM_MeasJob)) {
        return {item.uniqueId, SD_MeasJob, item.database};
    }
    if (item.database == info.GetJobDatabase(SystemInfoT::JM_RoadJob)) {
        return {item.uniqueId, SD_RoadJob, nullptr};
    }
    return {item.uniqueId, SD_DataJob, item.database};
}

// Takes the first feature of the first control job that has one, so empty jobs are skipped. A
// database error ends the whole search, including the jobs not yet asked, because it is caught
// outside in ReadJob.
ElementIdentityC FindControlLine()
{
    for (ODM::DbDatabaseC* job : SystemInfoT::Instance()->GetControlDataJobs()) {
        if (const auto first = ODM::DbFeatureExtentC(job).Query(); !first.IsAtEnd()) {
            return {first.Get().GetUniqueId(), SD_DataJob, job};
        }
    }
    return {};
}

ElementIdentityC GetDataJobLine()
{
    const ODM::DbFeatureRefC line = ABL::DBCommonFunctionsC::GetDataJobLine();
    if (line.IsNull()) {
        return {};
    }
    return {line.GetUniqueId(), SD_DataJob, SystemInfoT::Instance()->GetJobDatabase(SystemInfoT::JM_DataJob)};
}

}  // namespace

GMP::RefCountPtrC<RCL::StringlineC> RoadLoaderC::LoadStringline(ODM::DbDatabaseC* job, const char* path,
                                                                const ODM::DbFeatureRefC& feature, unsigned kind) const
{
    auto line = LoaderC::LoadStringline(job, path, feature, kind);
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    // Without an active configuration the line keeps the extension state it was loaded with.
    if (line && settings != nullptr) {
        bool extend = false;
        VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bExtendLine, extend));
        line->UseExtensions(extend);
    }
    return line;
}

GMP::RefCountPtrC<RCL::LayerC> RoadLoaderC::LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& feature,
                                                      const char* path, bool withLines) const
{
    const auto layer = LoaderC::LoadLayer(job, feature, path, withLines);
    if (auto* road = dynamic_cast<RoadLayerC*>(layer.Get()); road != nullptr) {
        // Must follow the loading, since the choice depends on the centreline and the first line
        // of the layer.
        road->SetChainageStringlineId(DetermineChainageStringlineId(layer));
        if (const unsigned id = road->GetChainageStringlineId().GetUniqueId();
            id != 0 && road->GetCentrelineId() == 0) {
            road->SetCentrelineId(id);
        }
    }
    return layer;
}

RCL::LayerC* RoadLoaderC::CreateLayer() const
{
    return new RoadLayerC;
}

RCL::StringlineC* RoadLoaderC::CreateStringline(unsigned) const
{
    return new RoadStringlineC;
}

RCL::DoubleC RoadLoaderC::GetChordLength() const
{
    const RoadConfigModelC* settings = ConfigContainerC::Instance()->GetActiveRoadConfigModel();
    if (!VERIFY(settings != nullptr)) {
        return 0.0;
    }
    bool alongChords = false;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bCalcChainAlongChord, alongChords));
    // The chord length is read just when chainages run along chords. Otherwise the result is a
    // default-constructed value, not the 0.0 given for a missing configuration.
    if (!alongChords) {
        return {};
    }
    double length = 0.0;
    VERIFY(settings->GetItemVal(RoadConfigModelC::MI_dChainCalcChordLength, length));
    return length;
}

ElementIdentityC RoadLoaderC::DetermineChainageStringlineId(const GMP::RefCountPtrC<RCL::LayerC>& layer) const
{
    const ConfigContainerC& container = *ConfigContainerC::Instance();
    // The centreline decides unless the setout type is an individual one and the layer has no
    // centreline id. In that case the first line of the layer comes next, then the first selected
    // item, and last a line from the control jobs or the data job.
    if (!IsIndividualType(container.GetActiveSetoutType()) || layer->GetCentrelineId() != 0) {
        const auto centreline = layer->GetCentreline().Cast<RoadStringlineC>();
        return centreline.IsNull() ? ElementIdentityC()
                                   : ElementIdentityC(centreline->GetUniqueId(), centreline->GetSourceData(),
                                                      centreline->GetSourceDatabase());
    }
    if (const auto first = layer->GetStringline(0)) {
        // Marked as a road job line without a database, so CreateAditionalLayer does not load it a
        // second time.
        return {first->GetUniqueId(), SD_RoadJob, nullptr};
    }
    if (!container.SelectionItemsEmpty()) {
        return GetSelectedItem(container.GetSelectionItems()->GetItems().front());
    }
    return ReadJob(container.ControlDataSetUsed() ? FindControlLine : GetDataJobLine);
}

GMP::RefCountPtrC<RCL::LayerC> RoadLoaderC::CreateAditionalLayer()
{
    GMP::RefCountPtrC<RoadLayerC> layer(new RoadLayerC);
    layer->SetName("DataJobLayer");
    layer->SetUniqueId(1);
    // The layer has been given no lines yet, so for an individual setout type the answer comes
    // from the selection or the jobs.
    const ElementIdentityC id = DetermineChainageStringlineId(layer);
    // The chainage id is set after the line has been added, so it never names a line the layer
    // refused. The layer is returned in either case, possibly without lines.
    if (id.GetSourceData() != SD_RoadJob && layer->AddStringlineAdditional(LoadStringlineFromJob(id))) {
        layer->SetChainageStringlineId(id);
    }
    return layer;
}

GMP::RefCountPtrC<RoadStringlineC> RoadLoaderC::LoadStringlineFromJob(const ElementIdentityC& id) const
{
    ODM::DbDatabaseC* job = id.GetSourceDatabase();
    if (job == nullptr) {
        return {};
    }
    // Errors are caught for the lookup alone; those from loading the found feature reach the
    // caller.
    const auto feature = ReadJob([&] { return ODM::DbFeatureExtentC(job).Find(id.GetUniqueId()); });
    return feature.IsNull() ? nullptr : LoadStringlineFromJob(id, feature);
}

GMP::RefCountPtrC<RoadStringlineC> RoadLoaderC::LoadStringlineFromJob(const ElementIdentityC& id,
                                                                      const ODM::DbFeatureRefC& feature) const
{
    constexpr unsigned anyLine = 8;

    StringC path;
    if (id.GetSourceDatabase() == nullptr || !GetJobFilePath(path, id.GetSourceDatabase())) {
        return {};
    }
    // Goes through the override above, so the line also gets the configured extension setting.
    const auto line =
        LoadStringline(id.GetSourceDatabase(), path.ToUtf8().c_str(), feature, anyLine).Cast<RoadStringlineC>();
    if (line) {
        line->SetIncluded(true);
        // DetermineChainageStringlineId builds an identity from these values when the line serves
        // as centreline.
        line->SetSourceData(id.GetSourceData(), id.GetSourceDatabase());
    }
    return line;
}

bool GetJobFilePath(StringC& path, const ODM::DbDatabaseC* job)
{
    // Cleared first, so a failed call leaves an empty path and not the caller's old one.
    path = StringC();
    if (!VERIFY(job != nullptr)) {
        return false;
    }
    // Nothing is put between folder and name: "/data/" and "Road1" give "/data/Road1/", so the
    // folder has to bring its own separator.
    path = job->GetFolder() + job->GetJobName() + "/";
    return true;
}

}  // namespace WP
