/*
 * Collects from the active configuration what a tunnel calculation works on: setout model, wizard,
 * layer, centreline and settings. GetSelectedTunnel returns nothing as soon as one of them is
 * missing, so callers test the result once and can then use its members. The models are held by
 * reference, so the result must not outlive them.
 */
#include "WPT_SelectedTunnel.h"

#include "API_Assert.h"
#include "WPT_TunnelConfigModel.h"
#include "WP_ConfigContainer.h"

namespace WPT {
namespace {

// The scaled section counts only when it has content; without a tunnel shift it is empty and the
// plain section applies.
GMP::RefCountPtrC<WP::CrossSectionC> ChooseSection(const GMP::RefCountPtrC<WP::CrossSectionC>& scaled,
                                                   const GMP::RefCountPtrC<WP::CrossSectionC>& section)
{
    return scaled.IsNull() || scaled->IsEmpty() ? section : scaled;
}

}  // namespace

GMP::RefCountPtrC<WP::CrossSectionC> SelectedTunnelT::GetProfile() const
{
    return ChooseSection(m_model.GetScaledSection(), m_model.GetSection());
}

GMP::RefCountPtrC<WP::CrossSectionC> SelectedTunnelT::GetDefinedProfile() const
{
    return ChooseSection(m_model.GetDefinedScaledSection(), m_model.GetDefinedSection());
}

// Four things must hold at once: guidance along the drill, staking of the face, and both options
// of the wizard.
bool SelectedTunnelT::IsJumboGuided() const
{
    constexpr int alongDrill = 1;
    return m_iJumboGuidance == alongDrill && m_iSetoutType == SO_StakeFace && m_wizard.GetApplyJumboGuidance() &&
           m_wizard.GetJumboGuidanceOption();
}

std::optional<SelectedTunnelT> GetSelectedTunnel()
{
    const WP::ConfigContainerC& configs = *WP::ConfigContainerC::Instance();
    auto* const model = dynamic_cast<TunnelSetoutModelC*>(configs.GetActiveSetoutModel());
    auto* const wizard = dynamic_cast<TunnelObjectWizardModelC*>(configs.GetActiveObjectWizardModel());
    const auto* const settings = dynamic_cast<TunnelConfigModelC*>(configs.GetActiveRoadConfigModel());
    if (!VERIFY(model != nullptr && wizard != nullptr && settings != nullptr)) {
        return {};
    }
    auto layer = wizard->GetSelectedLayer().Cast<TunnelLayerC>();
    if (!VERIFY(!layer.IsNull())) {
        return {};
    }
    auto centreline = layer->GetCentreline().Cast<WP::RoadStringlineC>();
    if (!VERIFY(!centreline.IsNull())) {
        return {};
    }
    short profileType = 0;
    short jumboGuidance = 0;
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nTunnelProfileType, profileType));
    VERIFY(settings->GetItemVal(TunnelConfigModelC::MI_nJumboGuidanceType, jumboGuidance));
    const int setoutType = configs.GetActiveSetoutType();
    return SelectedTunnelT{*model, *wizard, layer, centreline, setoutType, profileType, jumboGuidance};
}

// A point on an extension of the axis, or one without a direction, is turned into null, so callers
// need a single test.
GMP::RefCountPtrC<RCL::LinePointC> GetAxisPoint(const RCL::StringlineC& centreline, const RCL::DoubleC& distance)
{
    auto point = centreline.ComputePoint(distance);
    const bool isOnLine = !point.IsNull() && point->GetExtStatus(0, RCL::ALN_Horizontal) == RCL::EXT_None;
    return isOnLine && point->GetDirection(RCL::ALN_Horizontal).IsValid() ? point : decltype(point)();
}

}  // namespace WPT
