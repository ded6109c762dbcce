/*
 * Decides which height replaces that of the design and writes the values that follow from it. A
 * typed height comes first, then the switched-on terrain model; without either, the design stands.
 * CalculateAll calls CalcHeightOnManualDtm and CalcHeightOn2ndDtm for the running setout, after
 * the shifts and the specific results, while CalculateBasicDtmHeights fills a model given by the
 * caller. The second terrain model is used for comparison and does not touch the design height.
 */
#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"

namespace WP {
namespace {

/// The terrain model takes the place of the design. @param heightDifference of the point to stake
void WriteDesignFromDtm(SetoutModelC& model, const RCL::DropResultC& drop, double measuredHeight,
                        const RCL::DoubleC& heightDifference)
{
    // Positive when the point has to go up. Terrain at 100.00, a difference of 0.20 and a measured
    // 99.50 give 0.70 to stake, and MVI_DelHgtDtm gets -0.70, seen from the measured point.
    const RCL::DoubleC toStake = drop.height + heightDifference - measuredHeight;
    model.SetDouble(MVI_DesHgt, drop.height);
    model.SetDouble(MVI_DesHgtStk, drop.height);
    model.SetDouble(MVI_DelVosPntStk, toStake);
    model.SetDouble(MVI_BulVt, toStake);
    model.SetDouble(MVI_DelHgtDtm, -toStake);
    model.SetDouble(MVI_HgtDtm, drop.height);
    model.SetDouble(MVI_ActDirFlwManDtm, drop.fallDirection);
    model.SetDouble(MVI_ActRatFlwManDtm, drop.fallRatio);
}

void Write2ndDtm(SetoutModelC& model, const RCL::DropResultC& drop, double measuredHeight)
{
    // Measured minus terrain, so positive above it: 99.50 over 99.20 gives 0.30. No defined height
    // difference enters here.
    model.SetDouble(MVI_DelHgt2ndDtm, RCL::DoubleC(measuredHeight) - drop.height);
    model.SetDouble(MVI_Hgt2ndDtm, drop.height);
    model.SetDouble(MVI_ActDirFlw2ndDtm, drop.fallDirection);
    model.SetDouble(MVI_ActRatFlw2ndDtm, drop.fallRatio);
}

}  // namespace

// A valid point height in the active method's backup is enough, even with the setting off. A
// setting that cannot be read counts as off.
bool SetoutMethodI::IsManualHeightUsed(const ConfigContainerC& configs)
{
    const SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    if (method != nullptr && method->m_backup && method->m_backup->m_pointHeight.IsValid()) {
        return true;
    }
    const RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel();
    bool isUsed = false;
    return VERIFY(settings != nullptr) && VERIFY(settings->GetItemVal(RoadConfigModelC::MI_bUseManualHeight, isUsed)) &&
           isUsed;
}

// Invalid both when typed heights are off and when none has been typed, so callers need no test
// but IsValid.
RCL::DoubleC SetoutMethodI::GetManualHeight(const ConfigContainerC& configs) const
{
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    return model != nullptr && IsManualHeightUsed(configs) ? model->GetDouble(MVI_ManHgt) : RCL::DoubleC();
}

// False without a wizard, without a terrain model at that index, or when the drop fails.
bool SetoutMethodI::CalcHeightOnDtm(const GMP::Point3DC& point, RCL::DropResultC& result, unsigned short index) const
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    const auto dtm = wizard == nullptr ? GMP::RefCountPtrC<RCL::DtmC>() : wizard->GetDTM(index);
    return !dtm.IsNull() && dtm->Drop(point, result);
}

std::optional<RCL::DropResultC> SetoutMethodI::DropOnDesignDtm(const GMP::Point3DC& point,
                                                               const ConfigContainerC& configs) const
{
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (model == nullptr || wizard == nullptr || !model->GetDtmActive()) {
        return std::nullopt;
    }
    RCL::DropResultC drop;
    // The outcome of the drop is not tested: a returned value says that the terrain model is
    // switched on, not that the point lies on it. The design is thus not used in places the
    // terrain model does not cover.
    CalcHeightOnDtm(point, drop, static_cast<unsigned short>(wizard->GetSelectedDTMIndex()));
    if (wizard->IsApplyShiftVert()) {
        // MVI_ShiftVert must already belong to this point, so CalcShifts has to run first. Terrain
        // at 100.00 with a shift of 0.05 gives 100.05.
        drop.height = drop.height + model->GetDouble(MVI_ShiftVert);
    }
    return drop;
}

std::optional<RCL::DoubleC> SetoutMethodI::GetHeightInsteadOfDesign(const GMP::Point3DC& point,
                                                                    const ConfigContainerC& configs) const
{
    if (const RCL::DoubleC typed = GetManualHeight(configs); typed.IsValid()) {
        return typed;
    }
    const auto drop = DropOnDesignDtm(point, configs);
    return drop ? std::optional(drop->height) : std::nullopt;
}

bool SetoutMethodI::CalcHeightOnManualDtm() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr) || !VERIFY(configs.GetActiveObjectWizardModel() != nullptr) ||
        !VERIFY(configs.GetActiveRoadConfigModel() != nullptr)) {
        return false;
    }
    // Nothing to do still counts as success; false means that a model is missing. A typed height
    // must not be overwritten by the terrain.
    if (configs.GetActiveSetoutType() == SO_CheckDtm || GetManualHeight(configs).IsValid()) {
        return true;
    }
    const GMP::Point3DC point = model->GetPt3D(MVI_ActPnt);
    if (const auto drop = DropOnDesignDtm(point, configs)) {
        WriteDesignFromDtm(*model, *drop, point.GetZ(), model->GetDouble(MVI_DefHgtDif));
    }
    return true;
}

bool SetoutMethodI::CalcHeightOn2ndDtm() const
{
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    if (model->Get2ndDtmActive()) {
        const GMP::Point3DC point = model->GetPt3D(MVI_ActPnt);
        RCL::DropResultC drop;
        CalcHeightOnDtm(point, drop, static_cast<unsigned short>(model->GetLong(MVI_2ndDtmId)));
        Write2ndDtm(*model, drop, point.GetZ());
    }
    return true;
}

/// With the terrain models that the user has switched on in the running setout.
void SetoutMethodI::CalculateBasicDtmHeights(const GMP::Point3DC& point, SetoutModelC& model,
                                             const ConfigContainerC& configs) const
{
    // Switches, indexes and names come from the running setout, the results go to the given model.
    // The names are copied so that this model can be read by itself.
    const SetoutModelC* const active = configs.GetActiveSetoutModel();
    if (active == nullptr || configs.GetActiveRoadConfigModel() == nullptr) {
        return;
    }
    if (active->GetDtmActive() && !GetManualHeight(configs).IsValid()) {
        RCL::DropResultC drop;
        CalcHeightOnDtm(point, drop, static_cast<unsigned short>(active->GetLong(MVI_DtmId)));
        WriteDesignFromDtm(model, drop, point.GetZ(), active->GetDouble(MVI_DefHgtDif));
        model.SetStr(MVI_NamDtm, active->GetStr(MVI_NamDtm));
    }
    if (active->Get2ndDtmActive()) {
        RCL::DropResultC drop;
        CalcHeightOnDtm(point, drop, static_cast<unsigned short>(active->GetLong(MVI_2ndDtmId)));
        Write2ndDtm(model, drop, point.GetZ());
        model.SetStr(MVI_Nam2ndDtm, active->GetStr(MVI_Nam2ndDtm));
    }
}

// A typed 100.00 with a difference of 0.15 defines 100.15. When the height has been removed, the
// defined point is computed anew, but not while checking and not without a defined chainage, as
// there is then no such point.
void SetoutMethodI::OnManualHeightChanged()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr) || !IsManualHeightUsed(configs)) {
        return;
    }
    const RCL::DoubleC height = model->GetDouble(MVI_ManHgt);
    if (height.IsValid()) {
        model->SetDouble(MVI_DefHgt, height + model->GetDouble(MVI_DefHgtDif));
        model->GetSubject()->Notify(MVI_DefHgt, 0);
    } else if (!configs.IsCheckSetoutActive() && model->GetChainage(MVI_DefSta).IsValid()) {
        CalculateDefinedPoint(false);  // the height of the design again
    }
}

}  // namespace WP
