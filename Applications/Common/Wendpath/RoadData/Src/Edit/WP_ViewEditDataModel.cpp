/*
 * Opens a job and keeps its road layers, read by the active application's loader, until the job's
 * revision changes. OpenJob has to come before LoadLayers, which needs the database. The selected
 * layer and its chainage line are looked up anew on each call.
 */
#include "WP_ViewEditDataModel.h"

#include "API_Assert.h"
#include "ODM_DbDatabase.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadLayer.h"
#include "WP_RoadLoader.h"
#include "WP_ScaleFactor.h"

namespace WP {

// The step is kept on the grid, so the default of 10 on the ground is converted at once.
ViewEditDataModelC::ViewEditDataModelC() : m_increment(GroundDistToGrid(10.0)) {}

bool ViewEditDataModelC::OpenJob()
{
    return !GetJobName().IsEmpty() && m_job.Open(GetJobName(), GetDevice()) != nullptr;
}

bool ViewEditDataModelC::LoadLayers()
{
    ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    const RoadLoaderC* const loader = config == nullptr ? nullptr : config->GetRoadLoader();
    StringC path;
    if (!VERIFY(loader != nullptr) || GetDatabase() == nullptr || !GetJobFilePath(path, GetDatabase())) {
        m_layers.Clear();
        // Forgets the revision with the layers: a later call that finds the job at revision 5 sees
        // 0 != 5 and loads again.
        m_uRevision = 0;
        return false;
    }
    if (m_uRevision != GetDatabase()->GetRevision()) {
        m_uRevision = GetDatabase()->GetRevision();
        loader->LoadLayers(GetDatabase(), path.ToUtf8().c_str(), m_layers, true);
    }
    return !m_layers.IsEmpty();
}

GMP::RefCountPtrC<RCL::LayerC> ViewEditDataModelC::GetSelectedLayer() const
{
    GMP::RefCountPtrC<RCL::LayerC> layer;
    m_layers.GetItem(m_uLayer, layer);
    return layer;
}

GMP::RefCountPtrC<RCL::StringlineC> ViewEditDataModelC::GetChainageStringline() const
{
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    return layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetChainageStringline();
}

}  // namespace WP
