#pragma once

#include "ABL_AppConfigController.h"

namespace PBR {

class AppConfigModel;

/// The settings screens. Made without being shown, it has the stored settings.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    ConfigControllerC();

    AppConfigModel* GetCfgModel() const;

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;
    void OnF5Pressed() override;
};

}  // namespace PBR
