#pragma once

#include "ABL_AppConfigController.h"

namespace PWZ {

class AppConfigModel;

/// The settings screen, and what loads and stores them.
class AppConfigController : public ABL::AppConfigControllerC {
public:
    /// @param owner the application that shows it
    AppConfigController(GUI::AppBaseC* owner, AppConfigModel* model);

    void UpdateModel(unsigned id, CPI::ArchiveC* archive) override;
    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;

private:
    AppConfigModel& m_model;
};

}  // namespace PWZ
