/*
 * Builds the page that shows the reflector and the running measurement, with lines bound to the
 * survey model. The constructor sets up the whole dialog before it attaches the model; afterwards
 * just the hint text changes.
 */
#include "PWZ_MeasureDataPage.h"

#include "ABL_CreateCtrl.h"
#include "API_Assert.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_UserEventHandler.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"
#include "TBL_SurveyModel.h"

namespace PWZ {

MeasureDataPage::MeasureDataPage(AppModel* model)
{
    using enum ABL::SurveyMaskCtrlT;

    auto* const dialog = new GUI::StandardDialogC;
    for (const int line :
         {SMC_TYP_ReflectorHeight, SMC_TYP_Reflector, SMC_TYP_HzAngle, SMC_TYP_ZenithAngle, SMC_TYP_SlopeDistance}) {
        // The line's code is also the control's id, by which the Group calls below find it.
        VERIFY(dialog->AddCtrl(ABL::CreateCtrl(line, model->GetSurveyModel()), line));
    }
    VERIFY(dialog->Group(SMC_TYP_ReflectorHeight, SMC_TYP_Reflector));
    VERIFY(dialog->Group(SMC_TYP_HzAngle, SMC_TYP_SlopeDistance));
    // The box matters for the search, where prisms follow one another without the user.
    if (model->GetConfigModel()->GetUseGlintwide()) {
        dialog->AddCtrl(new GUI::CheckBoxCtrlC(StringC(APP_ID, P_PWZ_USE_SAME_REFLECTOR_DATA)),
                        AppModel::MI_UseSameReflectorDataForNextTarget);
    }
    SetUserEventHandler(new GUI::UserEventHandlerC);
    VERIFY(AddDialog(1, dialog, true));
    VERIFY(SetModel(model));
}

void MeasureDataPage::SetHint(const StringC& text)
{
    GetDialog(1)->SetText(text);
}

}  // namespace PWZ
