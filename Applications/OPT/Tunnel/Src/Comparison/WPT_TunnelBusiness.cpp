/*
 * Registers the tunnel comparison as a business object and equips the design library with the
 * tunnel's loader, calculation method and models. The profile definition travels both ways: the
 * constructor reads it from the settings into the configuration, and Prepare writes it back and
 * readies the layer. CalculateCrossSection lets the method fill the model's polyline and hands out
 * a copy.
 */
#include "WPT_TunnelBusiness.h"

#include "ABL_BusinessFactory.h"
#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "WPT_CheckModel.h"
#include "WPT_TessellonMethod.h"
#include "WPT_TunnelConfigModel.h"
#include "WPT_TunnelLayer.h"
#include "WPT_TunnelLoader.h"
#include "WPT_TunnelObjectWizardModel.h"

namespace WPT {
namespace {

using namespace WP;

const ABL::BusinessFactoryC<TunnelBusinessC, 5001> g_factory;

class TunnelLibraryC : public DesignLibraryC {
public:
    TunnelLibraryC()
        : DesignLibraryC(ODM::DbApplicationC::AT_Tunneling, std::make_unique<TunnelLoaderC>(),
                         std::make_unique<TessellonMethodC>(), MODEL_TunnelConfiguration, MODEL_TunnelObjectWizard)
    {
        AddModel(new TunnelObjectWizardModelC, MODEL_TunnelObjectWizard);
        AddModel(new TunnelConfigModelC, MODEL_TunnelConfiguration);
        AddModel(new CheckModelC, MODEL_TunnelCheck);
    }
};

}  // namespace

TunnelBusinessC::TunnelBusinessC() : DesignBusinessC(DesignLibraryC::Share<TunnelLibraryC>())
{
    short profileType = 0;
    const RoadConfigModelC* settings = GetSettings();
    VERIFY(settings != nullptr && settings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profileType));
    m_config.Tunnel.ProfileDefinition = static_cast<RoadBusinessConfig::TunnelCfg>(profileType);
}

void TunnelBusinessC::Prepare(RoadConfigModelC& settings, RCL::LayerC& layer)
{
    VERIFY(settings.SetItemVal(TunnelConfigModelC::MI_nTunnelProfileType,
                               static_cast<short>(m_config.Tunnel.ProfileDefinition)));
    auto* tunnel = dynamic_cast<TunnelLayerC*>(&layer);
    if (!VERIFY(tunnel != nullptr)) {
        return;
    }
    // Profiles cached under an earlier profile type might not fit the settings written above.
    tunnel->InvalidateProfileCache();
    // A known direction is kept; an unknown one is worked out and stored right away.
    if (tunnel->GetProfileDirection() == TunnelLayerC::PD_Unknown) {
        tunnel->DetermineProfileDirection();
        tunnel->StoreProfileDirection();
    }
}

GMP::RefCountPtrC<GMP::PolycurveC> TunnelBusinessC::CalculateCrossSection(const RCL::ChainageC& chainage)
{
    auto* method = dynamic_cast<TunnelSetoutMethodI*>(GetMethod());
    if (!chainage.IsValid() || !Use() || !VERIFY(method != nullptr) || !method->CalcDesignProfile3D(chainage)) {
        return {};
    }
    const auto profile = static_cast<TunnelSetoutModelC*>(GetSetoutModel())->GetProfilePolyline();
    // The model's polyline is filled again by later calculations, so the caller gets a copy of its
    // own.
    return GMP::RefCountPtrC<GMP::PolycurveC>(profile->Clone());
}

}  // namespace WPT
