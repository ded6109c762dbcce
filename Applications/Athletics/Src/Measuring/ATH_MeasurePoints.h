#pragma once

#include "ATH_MeasuringController.h"
#include "GUI_StandardDialog.h"

namespace ATH {

/// What the instrument reads, and what to do.
class MeasurePointsDialogC : public GUI::StandardDialogC {
public:
    explicit MeasurePointsDialogC(TBL::SurveyModelC& surveyModel) : m_surveyModel(surveyModel) {}

    void SetInfoText(const StringC& text) { m_strInfo = text; }

    void OnInitDialog() override;

private:
    TBL::SurveyModelC& m_surveyModel;  ///< held by the controller
    StringC m_strInfo;
};

/// Measures the points of a set-up one after the other into the model. Closes with EC_KEY_CONT after the last one.
class MeasurePointsControllerC : public MeasuringControllerC {
public:
    MeasurePointsControllerC(AppModelC* model, std::size_t points, int titleToken, int infoToken);

    void OnInitController() override;
    void OnControllerActivated() override;

    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF6Pressed() override;

    bool Store() override;

private:
    void GoTo(std::size_t point);

    std::size_t m_uPoints;
    int m_iTitle;
    int m_iInfo;
    std::size_t m_uPoint = 1;
};

}  // namespace ATH
