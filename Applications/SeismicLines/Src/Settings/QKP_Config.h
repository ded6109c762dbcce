#pragma once

#include "ABL_AppConfigController.h"

namespace QKP {

class ConfigModelC;

/// The settings screen. Made for the first time, it loads the stored settings into the model.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    ConfigControllerC(GUI::AppBaseC* owner, ConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;

private:
    ConfigModelC& GetConfigModel() const;
};

}  // namespace QKP
