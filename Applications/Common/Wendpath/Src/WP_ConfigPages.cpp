/*
 * Builds the configuration pages as dialogs from lists of control ids. A page hands its list,
 * dialog id and help id to the shared base, which keeps the list. If the caller asks for it, the
 * page's constructor then has the base create the controls through the factory, add them in list
 * order and group them. With addControls false, the constructor adds nothing.
 */
#include "WP_ConfigPages.h"

#include "API_Assert.h"
#include "GUI_BaseCtrl.h"
#include "WP_ConfigControlsFactory.h"

namespace WP {

BaseConfigDialogC::BaseConfigDialogC(const ConfiguratorControlsC& controls, int id, int helpId)
    : m_oConfiguratorControls(controls)
{
    SetId(id);
    SetHelpId(helpId);
}

GUI::BaseCtrlC* BaseConfigDialogC::CreateCtrl(int id)
{
    return ConfigControlsFactoryC::CreateCtrl(id);
}

void BaseConfigDialogC::AddControls(bool oneGroup)
{
    const std::vector<int>& ids = m_oConfiguratorControls.GetControls();
    for (const int id : ids) {
        GUI::BaseCtrlC* ctrl = CreateCtrl(id);
        // The dialog takes over a control only when AddCtrl succeeds, so a refused one is deleted
        // here. An id for which the factory returns null is skipped.
        if (ctrl != nullptr && !AddCtrl(ctrl)) {
            delete ctrl;
        }
    }
    if (!oneGroup) {
        for (const auto& [first, last] : m_oConfiguratorControls.GetGroups()) {
            VERIFY(Group(first, last));
        }
    } else if (!ids.empty()) {
        // One group spans the first to the last id, so the order of the list decides what it
        // encloses. The empty check is needed because front() and back() are undefined on an empty
        // vector.
        VERIFY(Group(ids.front(), ids.back()));
    }
}

GeneralPageDialogC::GeneralPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_General, 484)
{
    if (addControls) {
        AddControls(true);
    }
}

GraphicsPageDialogC::GraphicsPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_Graphics, 478)
{
    if (addControls) {
        AddControls(true);
    }
}

QualityPageDialogC::QualityPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_QualityControl, 482)
{
    if (addControls) {
        AddControls(true);
    }
}

HeightsPageDialogC::HeightsPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_Heights, -1)
{
    if (addControls) {
        AddControls(true);
    }
}

DesignPageDialogC::DesignPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_Design, 479)
{
    if (addControls) {
        // Passing false takes the groups from the control list instead of putting one group round
        // the whole page.
        AddControls(false);
    }
}

OptPageDialogC::OptPageDialogC(const ConfiguratorControlsC& controls, bool addControls)
    : BaseConfigDialogC(controls, DLG_RC_OPT, 484)
{
    if (addControls) {
        AddControls(true);
    }
}

}  // namespace WP
