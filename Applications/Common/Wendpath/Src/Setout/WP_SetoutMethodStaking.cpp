/*
 * Changes settings for the staking of a single point, puts them back afterwards, and derives a
 * default chainage from the measured position. BackupSettingsOnStakePoint has to come first,
 * because SetSinglePointHeight does nothing without a backup, and RestoreSettingsExitStakePoint
 * ends the cycle. The three share m_backup, whose presence marks that a cycle is running.
 */
#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadLayer.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"

namespace WP {
namespace {

GMP::RefCountPtrC<RoadLayerC> GetSelectedLayer(const ConfigContainerC& configs)
{
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    GMP::RefCountPtrC<RoadLayerC> layer;
    if (wizard != nullptr) {
        layer = wizard->GetSelectedLayer().Cast<RoadLayerC>();
    }
    VERIFY(!layer.IsNull());
    return layer;
}

}  // namespace

bool SetoutMethodI::CalcDefaultDefChainage(RCL::ChainageC& chainage)
{
    chainage.Reset();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const auto layer = GetSelectedLayer(configs);
    const auto line = layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetChainageStringline();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(!line.IsNull()) || !VERIFY(model != nullptr)) {
        return false;
    }
    InfosT infos;
    const auto projection = ProjectOnLine(*line, model->GetPt3D(MVI_ActPnt), infos);
    // A position beyond an end of the line is refused: the second call is then not made and
    // chainage stays reset.
    return projection->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_None &&
           line->GetChainage(chainage, projection->GetDistance2D());
}

void SetoutMethodI::BackupSettingsOnStakePoint()
{
    // A repeated call must not replace the first backup, or the height set for the single point
    // would be saved as the one to return to.
    if (m_backup) {
        return;
    }
    m_backup.emplace();
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (VERIFY(model != nullptr)) {
        m_backup->m_bApplyDefinedOffset = model->GetBool(MVI_ApplyDefOff);
        m_backup->m_height = model->GetDouble(MVI_ManHgt);
    }
}

void SetoutMethodI::SetSinglePointHeight(double height)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(m_backup.has_value()) || !VERIFY(model != nullptr && settings != nullptr)) {
        return;
    }
    // Kept so that the restore can tell this height from one typed later.
    m_backup->m_pointHeight = height;
    model->SetDouble(MVI_ManHgt, height);
    // The new height is already in the model here, so whoever reacts to the change reads the
    // current value.
    OnManualHeightChanged();
    settings->GetSubject()->Notify(RoadConfigModelC::RC_ManualHeight, 0);
    model->GetSubject()->Notify(MVI_ManHgt, 0);
}

void SetoutMethodI::RestoreSettingsExitStakePoint()
{
    // Whoever is notified may start a new backup.
    const auto backup = std::exchange(m_backup, std::nullopt);
    if (!backup) {
        return;
    }
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    if (!VERIFY(model != nullptr) || !VERIFY(settings != nullptr)) {
        return;
    }
    // Observers are notified only if the setting really changed during staking.
    if (model->GetBool(MVI_ApplyDefOff) != backup->m_bApplyDefinedOffset) {
        model->SetBool(MVI_ApplyDefOff, backup->m_bApplyDefinedOffset);
        model->GetSubject()->Notify(MVI_ApplyDefOff, 0);
    }
    // No height was set for the single point, so the manual height is left alone.
    if (!backup->m_pointHeight.IsValid()) {
        return;
    }
    // What the user has typed since, with the setting on, is meant for all points.
    const bool isTyped = IsManualHeightUsed(configs) && model->GetDouble(MVI_ManHgt) != backup->m_pointHeight;
    // With 100 saved and 102.5 set for the point, an unchanged 102.5 goes back to 100. If 103 is
    // found instead, it stays while the manual height is in use, and otherwise 100 returns.
    if (!isTyped) {
        model->SetDouble(MVI_ManHgt, backup->m_height);
    }
    // Sent whether the height was put back or kept.
    settings->GetSubject()->Notify(RoadConfigModelC::RC_ManualHeight, 0);
}

}  // namespace WP
