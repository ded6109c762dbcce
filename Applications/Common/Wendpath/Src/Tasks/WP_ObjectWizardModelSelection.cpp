/*
 * Gives the wizard the layers, terrain models, lines and cross sections a task chooses from.
 * Layers and terrain models are loaded on demand into lists that later calls reuse, and the task
 * holds places in these lists and the identities of lines. The centreline is the exception: it
 * belongs to the layer and the job. Selecting another layer drops the cross sections,
 * IntersectLayer cuts them again at the plot chainage, and GetCrossSection picks the one of the
 * selected layer.
 */
#include "API_Assert.h"
#include "GMP_TerrainModel.h"
#include "RCL_IndexPointListBuilder.h"
#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_CutLayers.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadLoader.h"
#include "WP_RoadStringline.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutType.h"

namespace WP {

/// Its layers, and the lines chosen from them, mean nothing in another one.
void ObjectWizardModelC::ForgetFormerJob(const StringC& path)
{
    if (path == m_strLayerJob) {
        return;
    }
    // With no layers loaded, only the path is taken over and the task's choices stay.
    if (!m_layers.IsEmpty()) {
        m_layers.Clear();
        m_sections.Clear();
        m_task.m_uLayer = 0;
        m_task.m_lines.fill({});
    }
    m_strLayerJob = path;
}

// The layers stay loaded until the job's path changes or the list is cleared. If the job gives
// none, or there is no job, the loader's additional layer fills the list, so that a task can still
// have a layer. A job without a path fails before that.
bool ObjectWizardModelC::GetLayerFromDb()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    ODM::DbDatabaseC* const job = configs.GetActiveJob();
    StringC path;
    if (job != nullptr) {
        GetJobFilePath(path, job);
    }
    // Comes before the check for loaded layers, which would otherwise accept those of the former
    // job.
    ForgetFormerJob(path);
    if (!m_layers.IsEmpty()) {
        return true;
    }
    // Layers about to be loaded have the centreline of the job, not one set by UseCentreline.
    m_bOwnCentreline = false;
    ConfigI* config = configs.GetActiveConfig();
    RoadLoaderC* loader = config == nullptr ? nullptr : config->GetRoadLoader();
    if (!VERIFY(loader != nullptr)) {
        return false;
    }
    if (job != nullptr) {
        if (path.IsEmpty()) {
            return false;
        }
        const std::string narrowPath = path.ToUtf8();
        VERIFY(RCL::IndexPointListBuilderC().CreateIndexPointList(job, narrowPath.c_str()));
        loader->LoadLayers(job, narrowPath.c_str(), m_layers, true);
    }
    if (m_layers.IsEmpty()) {
        const GMP::RefCountPtrC<RCL::LayerC> layer = loader->CreateAditionalLayer();
        if (!layer.IsNull()) {
            m_layers.Add(layer);
        }
    }
    return !m_layers.IsEmpty();
}

void ObjectWizardModelC::ReloadLayer()
{
    // GetLayerFromDb returns at once while the list holds anything.
    m_layers.Clear();
    GetLayerFromDb();
}

GMP::RefCountPtrC<RCL::LayerC> ObjectWizardModelC::GetLayer(unsigned index) const
{
    GMP::RefCountPtrC<RCL::LayerC> layer;
    m_layers.GetItem(index, layer);
    return layer;
}

GMP::RefCountPtrC<RCL::LayerC> ObjectWizardModelC::GetSelectedLayer() const
{
    GMP::RefCountPtrC<RCL::LayerC> layer;
    VERIFY(m_layers.GetItem(m_task.m_uLayer, layer));
    return layer;
}

bool ObjectWizardModelC::SetSelectedLayer(unsigned index)
{
    // The layers must be loaded first: with an empty list even index 0 is refused.
    if (index >= GetLayerCount()) {
        return false;
    }
    if (index != m_task.m_uLayer) {
        m_task.m_uLayer = index;
        m_sections.Clear();
    }
    return true;
}

bool ObjectWizardModelC::SetSelectedLayerById(unsigned id)
{
    for (unsigned i = 0; i < GetLayerCount(); ++i) {
        if (GetLayer(i)->GetUniqueId() == id) {
            return SetSelectedLayer(i);
        }
    }
    return false;
}

bool ObjectWizardModelC::GetLayerName(StringC& name, unsigned index) const
{
    const auto layer = GetLayer(index);
    name = layer.IsNull() ? StringC() : layer->GetName();
    return !layer.IsNull();
}

// Unlike for layers, nothing takes the place of terrain models the job doesn't have, and an empty
// list makes the next call try again.
bool ObjectWizardModelC::GetDTMFromDb()
{
    if (!m_dtms.IsEmpty()) {
        return true;
    }
    auto* system = ABL::AppSystemInfoC::Instance();
    ConfigI* config = ConfigContainerC::Instance()->GetActiveConfig();
    if (config == nullptr || !system->IsJobAvailable(ABL::AppSystemInfoC::JM_DtmJob)) {
        return false;
    }
    RoadLoaderC* loader = config->GetRoadLoader();
    if (!VERIFY(loader != nullptr)) {
        return false;
    }
    loader->LoadDtms(system->GetJobDatabase(ABL::AppSystemInfoC::JM_DtmJob), m_dtms);
    return !m_dtms.IsEmpty();
}

GMP::RefCountPtrC<RCL::DtmC> ObjectWizardModelC::GetDTM(unsigned index) const
{
    GMP::RefCountPtrC<RCL::DtmC> dtm;
    m_dtms.GetItem(index, dtm);
    return dtm;
}

bool ObjectWizardModelC::SetSelectedDTM(unsigned index)
{
    if (index >= GetDTMCount()) {
        return false;
    }
    m_task.m_uDtm = index;
    return true;
}

bool ObjectWizardModelC::SetSelectedDTMById(unsigned id)
{
    for (unsigned i = 0; i < GetDTMCount(); ++i) {
        if (GetDTM(i)->GetUniqueId() == id) {
            return SetSelectedDTM(i);
        }
    }
    return false;
}

bool ObjectWizardModelC::GetDTMName(StringC& name, unsigned index) const
{
    const auto dtm = GetDTM(index);
    name = dtm.IsNull() ? StringC() : dtm->GetDtmName();
    return !dtm.IsNull();
}

unsigned ObjectWizardModelC::GetTriangleCount(unsigned index) const
{
    const auto dtm = GetDTM(index);
    const auto model = dtm.IsNull() ? nullptr : dtm->GetTerrainModel();
    return model.IsNull() ? 0 : static_cast<unsigned>(model->GetTriangleCount());
}

// A number of 0 clears the role without a look-up; another one must belong to a line of the
// selected layer. Roles below LINE_Centre are kept in the task alone.
bool ObjectWizardModelC::SetSelectedLine(const ElementIdentityC& id, LineT role)
{
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    if (layer.IsNull() || (id.GetUniqueId() != 0 && layer->GetStringlineByIdentity(id).IsNull())) {
        return false;
    }
    if (role >= LINE_Mid && role < LINE_Centre) {
        m_task.m_lines[role] = id;
        return true;
    }
    if (!VERIFY(role == LINE_Centre)) {
        return false;
    }
    // The order matters: the job is written first, and the layer changes only if that succeeds, so
    // the two don't drift apart. The present centreline is accepted without writing.
    return id.GetUniqueId() == layer->GetCentrelineId() ||
           (SaveCentreline2Db(id.GetUniqueId()) && layer->SetCentrelineId(id.GetUniqueId()));
}

ElementIdentityC ObjectWizardModelC::GetSelectedLineId(LineT role) const
{
    if (role >= LINE_Mid && role < LINE_Centre) {
        return m_task.m_lines[role].IsValid() ? m_task.m_lines[role] : ElementIdentityC();
    }
    const auto layer = role == LINE_Centre ? GetSelectedLayer().Cast<RoadLayerC>() : nullptr;
    return VERIFY(!layer.IsNull()) ? ElementIdentityC(layer->GetCentrelineId(), SD_RoadJob, nullptr)
                                   : ElementIdentityC();
}

GMP::RefCountPtrC<RCL::StringlineC> ObjectWizardModelC::GetSelectedLine(LineT role) const
{
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    return layer.IsNull() ? nullptr : layer->GetStringlineByIdentity(GetSelectedLineId(role));
}

// The pointer holds no count of its own. It lasts as long as the layer keeps the line, so don't
// store it across a reload.
RoadStringlineC* ObjectWizardModelC::GetRoadLine(LineT role) const
{
    return dynamic_cast<RoadStringlineC*>(GetSelectedLine(role).Get());
}

// Types with a single line use LINE_Mid. For a slope or a crown it is the line on the side of the
// reference hinge: with RHL_Left, SO_StakeSlope gives LINE_LftSlope.
RoadStringlineC* ObjectWizardModelC::GetSetoutStringline() const
{
    const bool left = m_task.m_eRefHingeLine == RHL_Left;
    switch (ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeStringline:
        case SO_StakeManualSlope:
        case SO_StakeIndividualStringline:
        case SO_StakeIndividualSlope:
        case SO_CheckStringline:
        case SO_CheckManualSlope:
        case SO_CheckIndividualStringline:
        case SO_CheckIndividualSlope:
            return GetRoadLine(LINE_Mid);
        case SO_StakeSlope:
        case SO_CheckSlope:
            return GetRoadLine(left ? LINE_LftSlope : LINE_RgtSlope);
        case SO_StakeXSlope:
        case SO_CheckXSlope:
            return GetRoadLine(LINE_LftXSlope);
        case SO_StakeCrown:
        case SO_CheckCrown:
            return GetRoadLine(left ? LINE_LftCrown : LINE_RgtCrown);
        default:
            return nullptr;
    }
}

// For a slope or a crown this is the line opposite the reference hinge: with RHL_Left,
// SO_StakeSlope gives LINE_RgtSlope. Null for types with a single line.
RoadStringlineC* ObjectWizardModelC::GetSecondStringline() const
{
    const bool left = m_task.m_eRefHingeLine == RHL_Left;
    switch (ConfigContainerC::Instance()->GetActiveSetoutType()) {
        case SO_StakeSlope:
        case SO_CheckSlope:
            return GetRoadLine(left ? LINE_RgtSlope : LINE_LftSlope);
        case SO_StakeXSlope:
        case SO_CheckXSlope:
            return GetRoadLine(left ? LINE_RgtXSlope : LINE_LftXSlope);
        case SO_StakeCrown:
        case SO_CheckCrown:
            return GetRoadLine(left ? LINE_RgtCrown : LINE_LftCrown);
        default:
            return nullptr;
    }
}

bool ObjectWizardModelC::AreCentrelinesValid() const
{
    for (unsigned i = 0; i < GetLayerCount(); ++i) {
        if (!IsCentrelineValid(i)) {
            return false;
        }
    }
    // Without layers the loop rejects nothing, so they are asked for here.
    return GetLayerCount() > 0;
}

bool ObjectWizardModelC::IsCentrelineValid(unsigned layerIndex) const
{
    const auto layer = GetLayer(layerIndex);
    return !layer.IsNull() && layer->GetCentrelineId() != 0;
}

void ObjectWizardModelC::SetLinesExpanded(bool expand)
{
    for (unsigned i = 0; i < GetLayerCount(); ++i) {
        const auto layer = GetLayer(i);
        for (unsigned j = 0; j < layer->GetStringlineCount(); ++j) {
            layer->GetStringline(j)->UseExtensions(expand);
        }
        const auto road = layer.Cast<RoadLayerC>();
        // Additional lines are read from road layers alone; for others the condition ends the loop
        // at once.
        for (unsigned j = 0; !road.IsNull() && j < road->GetStringlineAdditionalsCount(); ++j) {
            road->GetStringlineAdditionalByIndex(j)->UseExtensions(expand);
        }
    }
    // What the active method holds of the extensions dates from before the change.
    if (SetoutMethodI* const method = ConfigContainerC::Instance()->GetActiveSetoutMethod(); method != nullptr) {
        method->ForgetExtensions();
    }
}

GMP::RefCountPtrC<RCL::StringlineC> ObjectWizardModelC::GetChainageStringline() const
{
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    return layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetChainageStringline();
}

void ObjectWizardModelC::IntersectLayer(bool invalidate)
{
    CutLayers(m_layers, m_task.m_uLayer, m_plotChainage, invalidate, m_sections);
}

GMP::RefCountPtrC<CrossSectionC> ObjectWizardModelC::GetCrossSection() const
{
    // After a cut of all layers the place in m_sections is that of the layer: with three sections
    // and layer 2 selected, item 2 is taken. A single section is item 0, whichever layer it was
    // cut from.
    const bool several = m_sections.GetItemCount() > 1 && m_task.m_uLayer < GetLayerCount();
    GMP::RefCountPtrC<CrossSectionC> section;
    m_sections.GetItem(several ? m_task.m_uLayer : 0, section);
    return section;
}

}  // namespace WP
