/*
 * Builds a page of the stake screen from the ids that a derived class lists, and keeps it in touch
 * with the active setout. The constructor sets id and model, OnInitDialog attaches the observers
 * and creates and groups the controls, and each refresh ends with the derived class deciding what
 * is visible.
 */
#include "WP_BaseMeasDialog.h"

#include "ABL_CreateCtrl.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_PanelInfo.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"

namespace WP {

// The observers are only bound to their methods here; they hear nothing until OnInitDialog
// attaches them. The methods are virtual, so the overrides of the page are reached.
BaseMeasDialogC::BaseMeasDialogC(DialogT id, int helpId)
    : StandardDialogC(helpId),
      m_roadConfigObserver(methodToParam(&BaseMeasDialogC::OnRoadConfigChanged), this),
      m_setoutModelObserver(methodToParam(&BaseMeasDialogC::OnSetoutModelChanged), this)
{
    SetId(id);
    VERIFY(SetModel(ModelManagerC::Instance()->GetModel(MODEL_Road)));
}

void BaseMeasDialogC::OnInitDialog()
{
    SetTitle(GetDialogTitleStr(GetId()));
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    // Attached to the models active at this moment. Without one the page is still built, but is
    // not told of changes.
    if (SetoutModelC* const model = configs.GetActiveSetoutModel()) {
        m_setoutModelObserver.Attach(model->GetSubject());
    }
    if (RoadConfigModelC* const settings = configs.GetActiveRoadConfigModel()) {
        m_roadConfigObserver.Attach(settings->GetSubject());
    }
    int counterpart = 0;
    // The counterpart lives outside the loop and keeps its value from one place to the next, so
    // GetCtrlId has to set it each time, to 0 for no block.
    for (unsigned short position = 1; const int id = GetCtrlId(position, counterpart); ++position) {
        if (GUI::BaseCtrlC* const ctrl = CreateCtrl(id)) {
            VERIFY(AddCtrl(ctrl, id));
        }
        // With id 6 and counterpart 4, the block reaches from 4 to 6.
        if (counterpart != 0) {
            VERIFY(Group(counterpart, id));
        }
    }
    SetFunctionKeys();
    StandardDialogC::OnInitDialog();
}

void BaseMeasDialogC::RefreshControls()
{
    StandardDialogC::RefreshControls();
    UpdateControlStates();
}

// Takes over the control in any case: after false it has been deleted and must not be used again.
bool BaseMeasDialogC::AddCtrl(GUI::BaseCtrlC* ctrl, int id)
{
    if (!VERIFY(ctrl != nullptr)) {
        return false;
    }
    if (!VERIFY(StandardDialogC::AddCtrl(ctrl, id))) {
        API::Log(nullptr, 6, "Control not added; control with given id already exists");
        delete ctrl;
        return false;
    }
    return true;
}

GUI::ComboLineCtrlC* BaseMeasDialogC::GetComboLineCtrl(int id) const
{
    return dynamic_cast<GUI::ComboLineCtrlC*>(GetCtrl(id));
}

GUI::CheckBoxCtrlC* BaseMeasDialogC::GetCheckBoxCtrl(int id) const
{
    return dynamic_cast<GUI::CheckBoxCtrlC*>(GetCtrl(id));
}

void BaseMeasDialogC::ShowCtrl(int id, bool show) const
{
    // An id that the page doesn't list is passed over, so shared code can name controls that only
    // some pages have.
    if (GUI::CtrlC* const ctrl = GetCtrl(id)) {
        ctrl->Show(show);
    }
}

GUI::BaseCtrlC* BaseMeasDialogC::CreateSurveyCtrl(int kind) const
{
    const auto* const roadModel = dynamic_cast<const RoadModelC*>(GetModel());
    // The survey model comes from the road model set in the constructor; with a model of another
    // type the result is null.
    return VERIFY(roadModel != nullptr) ? ABL::CreateCtrl(kind, roadModel->GetSurveyModel()) : nullptr;
}

}  // namespace WP
