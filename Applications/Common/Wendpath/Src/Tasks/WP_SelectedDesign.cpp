/*
 * Collects the active task, its selected layer and that layer's centreline, and stops at the first
 * one that is null, also after a cast. The wizard is handed on by reference, so the result must
 * not outlive it.
 */
#include "WP_SelectedDesign.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"

namespace WP {

std::optional<SelectedDesignT> GetSelectedDesign(const ConfigContainerC& configs)
{
    ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return std::nullopt;
    }
    const auto layer = wizard->GetSelectedLayer().Cast<RoadLayerC>();
    if (!VERIFY(!layer.IsNull())) {
        return std::nullopt;
    }
    const auto centreline = layer->GetCentreline().Cast<RoadStringlineC>();
    if (!VERIFY(!centreline.IsNull())) {
        return std::nullopt;
    }
    return SelectedDesignT{*wizard, layer, centreline};
}

}  // namespace WP
