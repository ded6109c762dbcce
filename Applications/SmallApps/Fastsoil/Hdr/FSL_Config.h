/*
 * Keeps one display setting with the subject that announces its changes, and the controller that
 * carries it between the stored configuration, the model and the settings page.
 */
#pragma once

#include "ABL_AppConfigController.h"
#include "ABL_AppConfigModel.h"
#include "OBS_Subject.h"

namespace FSL {

class ConfigModelC : public ABL::AppConfigModelC {
public:
    ConfigModelC();

    bool m_bShowCombinedScale = false;
    // Notified after the value has changed.
    OBS::SubjectC m_changeSubject;
};

class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    /// With the stored settings.
    explicit ConfigControllerC(ConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;

private:
    ConfigModelC& GetSettings() const;
};

}  // namespace FSL
