/*
 * Falls back to one static default, made on first use, when no application is active or it brings
 * no terms.
 */
#include "WP_RoadPages.h"

#include "WP_Config.h"
#include "WP_ConfigContainer.h"
#include "WP_PanelInfo.h"

namespace WP {

const PanelInfoViewEditC& GetRoadPages()
{
    static const PanelInfoViewEditC s_road;
    ConfigI* const config = ConfigContainerC::Instance()->GetActiveConfig();
    const PanelInfoViewEditC* const own = config == nullptr ? nullptr : config->GetLayerTerms();
    return own == nullptr ? s_road : *own;
}

}  // namespace WP
