/*
 * Connects the settings model with its archive: construction attaches the model and loads it, and
 * the two overrides pass the archive on.
 */
#include "ATH_Config.h"

#include "API_Assert.h"
#include "ATH_AppConfigModel.h"

namespace ATH {

ConfigControllerC::ConfigControllerC(GUI::AppBaseC* owner, AppConfigModelC* model) : AppConfigControllerC(owner)
{
    // Comes before loading, because UpdateModel uses GetModel() unchecked.
    VERIFY(SetModel(model));
    VERIFY(LoadConfigData());
}

void ConfigControllerC::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    AppConfigControllerC::UpdateModel(id, archive);
    auto* const model = static_cast<AppConfigModelC*>(GetModel());
    // Another id or a missing archive means defaults and cleared set-ups.
    if (id == 1 && archive != nullptr) {
        model->LoadFromArchive(archive);
    } else {
        model->SetDefaults();
        model->ResetSetups();
    }
}

void ConfigControllerC::ReadModel(unsigned id, CPI::ArchiveC* archive)
{
    AppConfigControllerC::ReadModel(id, archive);
    static_cast<AppConfigModelC*>(GetModel())->SaveToArchive(archive);
}

}  // namespace ATH
