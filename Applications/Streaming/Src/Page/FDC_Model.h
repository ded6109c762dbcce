#pragma once

#include "FDC_ConfigModel.h"
#include "GUI_Model.h"
#include "GUI_ModelHandler.h"
#include "OBS_Subject.h"
#include "TBL_SurveyModel.h"

namespace FDC {

/// What application, page and engine share.
class FeedcastModelC : public GUI::ModelC {
public:
    /// What the application tells the page, beside the commands of CommandT.
    enum NotificationT { NT_SearchClosed = 16, NT_SettingsAccepted = 17, NT_PositClosed = 18 };

    explicit FeedcastModelC(TBL::SurveyModelC* survey);
    ~FeedcastModelC() override;

    TBL::SurveyModelC* GetSurveyModel() const { return static_cast<TBL::SurveyModelC*>(m_survey.GetModel()); }
    FDCConfigC* GetConfig() const { return m_pConfig; }
    /// (command or notification, value).
    OBS::SubjectC* GetSubject() { return &m_subject; }

private:
    GUI::ModelHandlerC m_survey;
    FDCConfigC* m_pConfig;  ///< held
    OBS::SubjectC m_subject;
};

}  // namespace FDC
