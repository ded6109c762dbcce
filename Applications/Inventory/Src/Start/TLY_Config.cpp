/*
 * Keeps the settings of a survey for one kind of sensor and carries changes over to the settings
 * of another. The controller gives its model the ids and version under which it is stored, and
 * reads it from an archive or fills it with defaults. A merger observes one model and, on each
 * notification, lets the controller it owns take over the values. Notifications are switched off
 * while pages are filled or values taken over.
 */
#include "TLY_Config.h"

#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "TLY_Texts.h"

namespace TLY {
namespace {

enum ConfigurationIdT : unsigned { CI_Opt = 1, CI_Gps = 2 };

}  // namespace

void ConfigModelC::NotifyChange(int code)
{
    if (m_bNotificationEnabled) {
        m_subject.Notify(code);
    }
}

ConfigControllerC::ConfigControllerC(int sensorKind)
    : ConfigControllerC(new ConfigModelC, TEXTS, sensorKind, 1, StringC(TEXTS, TX_SensorSettings))
{
    VERIFY(LoadConfigData());
}

ConfigControllerC::ConfigControllerC(ConfigModelC* model, int applicationId, int sensorKind, unsigned version,
                                     const StringC& title)
    : AppConfigControllerC(applicationId)
{
    model->SetApplicationId(applicationId);
    // Each kind other than SK_Opt is stored under CI_Gps.
    model->SetConfigurationId(sensorKind == ABL::SystemStateC::SK_Opt ? CI_Opt : CI_Gps);
    model->SetVersion(version);
    model->SetSensorKind(sensorKind);
    model->SetTitle(title);
    VERIFY(SetModel(model));
}

bool ConfigControllerC::SetModel(GUI::ModelC* model)
{
    // Refusing other models here is what makes the static_cast in GetModel valid.
    return dynamic_cast<ConfigModelC*>(model) != nullptr && AppConfigControllerC::SetModel(model);
}

ConfigModelC* ConfigControllerC::GetModel() const
{
    return static_cast<ConfigModelC*>(AppConfigControllerC::GetModel());
}

void ConfigControllerC::UpdateModel(unsigned id, CPI::ArchiveC* archive)
{
    // Other ids leave the model as it is. For the two known ones, a null archive means factory
    // defaults.
    if (id != CI_Opt && id != CI_Gps) {
        return;
    }
    if (archive != nullptr) {
        ReadConfigValues(*archive, GetModel()->GetVersion());
    } else {
        SetFactoryDefaults();
    }
}

bool ConfigControllerC::UpdateModelMigrated(unsigned, CPI::ArchiveC* archive, unsigned stored, unsigned)
{
    // Defaults come first, so that a setting which the stored version doesn't have yet still gets
    // a value.
    SetFactoryDefaults();
    if (archive != nullptr) {
        ReadConfigValues(*archive, stored);
    }
    return archive != nullptr;
}

void ConfigControllerC::OnControllerActivated()
{
    GetModel()->EnableNotification(false);  // filling the pages changes nothing
    AppConfigControllerC::OnControllerActivated();
    GetModel()->EnableNotification(true);
}

ConfigMergerC::ConfigMergerC(ConfigModelC* source, std::unique_ptr<ConfigControllerC> target)
    : m_pTarget(std::move(target)), m_observer([this](int, int) { Merge(); })
{
    m_source.SetModel(source);
    m_observer.Attach(source->GetSubject());
}

void ConfigMergerC::Merge() const
{
    ConfigModelC& target = *m_pTarget->GetModel();
    target.EnableNotification(false);  // or what was taken over would come back
    m_pTarget->TakeOver(static_cast<const ConfigModelC&>(*m_source.GetModel()));
    target.EnableNotification(true);
}

}  // namespace TLY
