#pragma once

#include "ABL_AppConfigController.h"

namespace HRN {

class ConfigModelC;

/// The settings screen. Made without being shown, it gives the model the stored settings.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    explicit ConfigControllerC(ConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;

    void OnInitController() override;

private:
    ConfigModelC& GetHeightrunConfig() const;
};

}  // namespace HRN
