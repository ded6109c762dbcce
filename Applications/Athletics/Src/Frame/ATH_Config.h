#pragma once

#include "ABL_AppConfigController.h"

namespace ATH {

class AppConfigModelC;

/// Never shown: loads the settings when it is made, and stores them.
class ConfigControllerC : public ABL::AppConfigControllerC {
public:
    ConfigControllerC(GUI::AppBaseC* owner, AppConfigModelC* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
};

}  // namespace ATH
