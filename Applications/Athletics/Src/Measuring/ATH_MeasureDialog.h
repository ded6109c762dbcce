#pragma once

#include "ATH_AppModel.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "OBS_Observer.h"
#include "TBL_SurveyModel.h"

namespace ATH {

class MarkCtrlC;

/// The attempt, the one before, and the map.
class MeasureDialogC : public GUI::StandardDialogC {
public:
    MeasureDialogC(AppModelC& model, TBL::SurveyModelC& surveyModel);

    void OnInitDialog() override;
    void RefreshControls() override;

    void SetDisplayDecimals(int decimals);

private:
    void OnModelChanged(int state);

    AppModelC& m_model;  ///< held by the controller, as the next one
    TBL::SurveyModelC& m_surveyModel;
    int m_iDecimals;
    // Held by the dialog.
    MarkCtrlC* m_pMark = nullptr;
    GUI::ComboLineCtrlC* m_pTime = nullptr;
    GUI::TextCtrlC* m_pStatus = nullptr;
    GUI::ComboLineCtrlC* m_pFormer = nullptr;
    OBS::ObserverC m_observer{[this](int state, int) { OnModelChanged(state); }};
};

/// The line for the point id, which here is the athlete's.
GUI::BaseCtrlC* MakeAthleteLine(TBL::SurveyModelC& surveyModel);

}  // namespace ATH
