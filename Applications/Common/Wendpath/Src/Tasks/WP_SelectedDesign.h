#pragma once

#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadStringline.h"

#include <optional>

namespace WP {

class ConfigContainerC;

/// The layer that the user works on, with its centreline.
struct SelectedDesignT {
    ObjectWizardModelC& m_wizard;
    GMP::RefCountPtrC<RoadLayerC> m_pLayer;
    GMP::RefCountPtrC<RoadStringlineC> m_pCentreline;
};

/// Reports what is missing.
std::optional<SelectedDesignT> GetSelectedDesign(const ConfigContainerC& configs);

}  // namespace WP
