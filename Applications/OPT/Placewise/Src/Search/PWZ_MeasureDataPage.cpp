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
    enum LineT { LN_Hz = 311, LN_ReflectorHeight = 321, LN_SlopeDistance = 323, LN_V = 329, LN_Reflector = 388 };

    auto* const dialog = new GUI::StandardDialogC;
    for (const int line : {LN_ReflectorHeight, LN_Reflector, LN_Hz, LN_V, LN_SlopeDistance}) {
        VERIFY(dialog->AddCtrl(ABL::CreateCtrl(line, model->GetSurveyModel()), line));
    }
    VERIFY(dialog->Group(LN_ReflectorHeight, LN_Reflector));
    VERIFY(dialog->Group(LN_Hz, LN_SlopeDistance));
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
