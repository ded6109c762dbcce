#pragma once

#include "RCL_LinePoint.h"
#include "WPT_SetoutType.h"
#include "WPT_TunnelLayer.h"
#include "WPT_TunnelObjectWizardModel.h"
#include "WPT_TunnelSetoutModel.h"
#include "WP_RoadStringline.h"

#include <optional>

namespace WPT {

/// What the user works on, and with which settings.
struct SelectedTunnelT {
    TunnelSetoutModelC& m_model;
    TunnelObjectWizardModelC& m_wizard;
    GMP::RefCountPtrC<TunnelLayerC> m_pLayer;
    GMP::RefCountPtrC<WP::RoadStringlineC> m_pCentreline;
    int m_iSetoutType;
    int m_iProfileType;  ///< a WP::RoadBusinessConfig::TunnelCfg
    int m_iJumboGuidance;

    /// The profile at the measured point; moved by the task's tunnel shift when it has one.
    GMP::RefCountPtrC<WP::CrossSectionC> GetProfile() const;
    /// The same at the defined chainage.
    GMP::RefCountPtrC<WP::CrossSectionC> GetDefinedProfile() const;
    /// The defined point is where a drill rig has to be.
    bool IsJumboGuided() const;
};

/// Reports what is missing.
std::optional<SelectedTunnelT> GetSelectedTunnel();

/// Null in a gap and beyond the ends.
GMP::RefCountPtrC<RCL::LinePointC> GetAxisPoint(const RCL::StringlineC& centreline, const RCL::DoubleC& distance);

}  // namespace WPT
