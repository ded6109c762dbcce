/*
 * Finds the road or tunnel layers of a job and moves projections between a layer and a cloud.
 * LoadLayerList and LoadSelectedLayer read the job database for the given mode and give nothing
 * when there is none. Compare and GetProjection are counterparts: both go by FIELDS, so what one
 * stores for a point the other can read back.
 */
#include "PCC_WendpathLayer.h"

#include "API_Assert.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "PCC_PointCloud.h"
#include "RCL_Loader.h"

namespace PCC {

namespace {

using P = ProjectionData;
/// One job may hold both.
bool IsTunnel(const RCL::LayerC& layer)
{
    // The first stringline decides for the whole layer. Without one, the layer counts as a road.
    const auto first = layer.GetStringline(0);
    return !first.IsNull() && !first->GetProfile().IsNull();
}

constexpr std::initializer_list<int> FIELDS = {P::S_Distance, P::S_ProjectionX, P::S_ProjectionY, P::S_ProjectionZ,
                                               P::S_Chainage, P::S_OffsetHz,    P::S_OffsetVt};

}  // namespace

// Appends to the list; entries that are already there stay.
void LoadLayerList(ABL::AppSystemInfoC::JobModeT jobMode, std::vector<RoadLayerInfo>& list)
{
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobMode);
    if (job == nullptr) {
        return;
    }
    RCL::CollectionC<GMP::RefCountPtrC<RCL::LayerC>> layers;
    RCL::LoaderC().LoadLayers(job, "", layers, true);
    GMP::RefCountPtrC<RCL::LayerC> layer;
    // GetItem returns false past the last layer, which ends the loop.
    for (unsigned i = 0; layers.GetItem(i, layer); ++i) {
        // Skips layers of the other kind: a road layer in the tunnel job gives false != true. Any
        // mode but JM_TunnelJob takes the roads.
        if (IsTunnel(*layer) != (jobMode == ABL::AppSystemInfoC::JM_TunnelJob)) {
            continue;
        }
        RoadLayerInfo info;
        info.layerId = layer->GetUniqueId();
        info.layerName = layer->GetName();
        info.elementCount = layer->GetStringlineCount();
        // A layer without a centreline is listed too, with these two fields left as they were.
        if (const auto centreline = layer->GetCentreline(); !centreline.IsNull()) {
            info.centrelineName = centreline->GetName();
            info.centrelineId = centreline->GetUniqueId();
        }
        list.push_back(info);
    }
}

// False without a job or a selected layer. A name without an id also gives false, and the name may
// be filled in by then.
bool LoadSelectedLayer(StringC& name, unsigned& uniqueId, ABL::AppSystemInfoC::JobModeT jobMode)
{
    ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(jobMode);
    if (job == nullptr) {
        return false;
    }
    const ODM::DbSelectedLayerAccessorC selected(job);
    return selected.LoadSelectedLayerName(name) && VERIFY(selected.LoadSelectedLayerId(uniqueId));
}

double ToScalar(const RCL::DoubleC& value)
{
    return value.IsValid() ? value.GetDbl() : NOT_SET;
}

void WendpathLayer::Compare(PointCloudI* cloud, const ProjectionData& projection)
{
    if (VERIFY(cloud != NULL) && VERIFY(cloud->GetPointCount() > 0)) {
        AppendScalars(cloud, projection, FIELDS);
    }
}

ProjectionData WendpathLayer::GetProjection(const PointCloudI& cloud, unsigned pointIndex)
{
    return ReadScalars(cloud, pointIndex, FIELDS);
}

}  // namespace PCC
