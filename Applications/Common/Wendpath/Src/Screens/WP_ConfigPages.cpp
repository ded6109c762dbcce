/*
 * Fills a settings page with the controls of an id list and groups them; a control the dialog does
 * not take is deleted at once.
 */
#include "WP_ConfigPages.h"

#include "API_Assert.h"
#include "GUI_BaseCtrl.h"
#include "WP_ConfigControlsFactory.h"

namespace WP {

BaseConfigDialogC::BaseConfigDialogC(const ConfiguratorControlsC& controls, int id, int helpId)
{
    SetId(id);
    SetHelpId(helpId);
    for (const int ctrlId : controls.GetControls()) {
        GUI::BaseCtrlC* ctrl = ConfigControlsFactoryC::CreateCtrl(ctrlId);
        if (ctrl != nullptr && !AddCtrl(ctrl)) {
            delete ctrl;
        }
    }
    // The list must not be empty, as its first and last ids bound the group.
    VERIFY(Group(controls.GetControls().front(), controls.GetControls().back()));
}

DesignPageDialogC::DesignPageDialogC(unsigned options)
    : BaseConfigDialogC(RoadConfigDesignControlsC(options), DLG_RC_Design, 479)
{
    // Added after the base constructor has grouped the others, so the text stays outside.
    AddCtrl(ConfigControlsFactoryC::CreateCtrl(ConfigControlsFactoryC::INTERSECTION_TEXT));
}

}  // namespace WP
