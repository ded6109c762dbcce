/*
 * Puts a tabbed dialog over a model that collects the changes to the chosen layer. F1 has the
 * model store them, makes an active object wizard on the same job read its layer again, and then
 * closes.
 */
#include "WP_EditDataController.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BusyIndicator.h"
#include "WP_ConfigContainer.h"
#include "WP_EditDataModel.h"
#include "WP_EditDataPages.h"
#include "WP_ObjectWizardModel.h"
#include "WP_ViewEditDataModel.h"

namespace WP {

EditDataControllerC::EditDataControllerC(const ViewEditDataModelC& data)
{
    VERIFY(SetModel(new EditDataModelC(data.GetDatabase(), data.GetLayers(), data.GetSelectedLayer())));
    SetKey(F1, StringC(0, HT_Store));
}

EditDataModelC& EditDataControllerC::GetData() const
{
    return static_cast<EditDataModelC&>(*GetModel());
}

void EditDataControllerC::OnInitController()
{
    VERIFY(AddDialog(DLG_EditData, new EditDataTabbedDialogC(GetData()), true));
}

void EditDataControllerC::OnF1Pressed()
{
    {
        // The block ends the busy indicator before the controller closes. When storing fails, the
        // early return leaves the page open with the user's entries still in the model.
        const GUI::BusyIndicatorC busy;
        if (!GetData().Store()) {
            return;
        }
        // Who stakes the same design has read it before.
        const ConfigContainerC& configs = *ConfigContainerC::Instance();
        if (ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
            wizard != nullptr && configs.GetActiveJob() == GetData().GetDatabase()) {
            wizard->ReloadLayer();
        }
    }
    VERIFY(Close(EC_KEY_CONT));
}

}  // namespace WP
