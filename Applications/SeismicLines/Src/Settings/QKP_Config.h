#pragma once

#include "ABL_AppConfigController.h"
#include "QKP_ConfigModel.h"

namespace QKP {

/// The settings screen. Made for the first time, it loads the stored settings into the model.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    ConfigControllerC(GUI::AppBaseC* owner, ConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;

private:
    ConfigModelC& GetConfigModel() const;

    ConfigModelC::ZoneSettingsT m_zonesBefore;  ///< when the screen was opened
};

}  // namespace QKP
