/*
 * Owns the configurations, at most one for each application id, and answers questions about the
 * active one. The getters go step by step from the active configuration to its setout methods,
 * models or job, and give null, 0 or a "none" value where a step is missing. Models are not held
 * here but looked up in ModelManagerC by the id that the configuration names. Cleanup must end the
 * configurations before the container itself, because their methods still call Instance.
 */
#include "WP_ConfigContainer.h"

#include "API_Assert.h"
#include "ODM_DbApplication.h"
#include "WP_Config.h"
#include "WP_InfoPageConfig.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutMethodContainer.h"
#include "WP_SetoutModel.h"

namespace WP {

namespace {

std::unique_ptr<ConfigContainerC> s_pContainer;

// Gives null without a configuration, without a model under its id, or where the model is not a T.
template <class T>
T* GetModel(const ConfigI* config, ConfigI::ModelKindT kind)
{
    return config == nullptr ? nullptr
                             : dynamic_cast<T*>(ModelManagerC::Instance()->GetModel(config->GetModelId(kind)));
}

}  // namespace

ConfigContainerC* ConfigContainerC::Instance()
{
    if (s_pContainer == nullptr) {
        s_pContainer.reset(new ConfigContainerC);
    }
    return s_pContainer.get();
}

void ConfigContainerC::Cleanup()
{
    // reset clears the pointer before it deletes, so a method that ends during it would make
    // Instance create a second container. With the configurations destroyed first, the call in the
    // destructor finds only empty slots.
    if (s_pContainer != nullptr) {
        s_pContainer->DestroyConfigs();
    }
    s_pContainer.reset();
}

ConfigContainerC::~ConfigContainerC()
{
    DestroyConfigs();
}

/// Methods ask the container while they end, so that it must be there, and whole, until the last one is gone.
void ConfigContainerC::DestroyConfigs()
{
    for (auto& config : m_configs) {
        // The move empties the slot before the configuration is destroyed at the end of this pass.
        // Calls to Find in the meantime skip it instead of reaching a half-destroyed object.
        const std::unique_ptr<ConfigI> ending = std::move(config);
    }
}

// Returns the slot and not the configuration, so that callers can empty it. Slots may be empty,
// hence the test for null before the id is compared.
std::unique_ptr<ConfigI>* ConfigContainerC::Find(unsigned applicationId)
{
    const auto found = std::ranges::find_if(m_configs, [applicationId](const auto& config) {
        return config != nullptr && config->GetApplicationId() == applicationId;
    });
    return found == m_configs.end() ? nullptr : &*found;
}

// On success the container owns the configuration and makes it the active one. When it is refused,
// as null, for an id already present or for lack of a free slot, it still belongs to the caller.
bool ConfigContainerC::AddConfig(ConfigI* config)
{
    if (config == nullptr || Find(config->GetApplicationId()) != nullptr) {
        return false;
    }
    const auto place = std::ranges::find_if(m_configs, [](const auto& c) { return c == nullptr; });
    if (!VERIFY(place != m_configs.end())) {
        return false;
    }
    place->reset(config);
    return SetActiveConfig(config->GetApplicationId());
}

// Gives up ownership without destroying anything. Only a bool comes back, so the caller must
// already hold the pointer and has to delete the configuration; DestroyConfig is the one that ends
// it here.
bool ConfigContainerC::RemoveConfig(unsigned applicationId)
{
    const auto place = Find(applicationId);
    return place != nullptr && place->release() != nullptr;
}

bool ConfigContainerC::DestroyConfig(unsigned applicationId)
{
    const auto place = Find(applicationId);
    if (place == nullptr) {
        return false;
    }
    // Emptied first and destroyed on return, for the same reason as in DestroyConfigs.
    const std::unique_ptr<ConfigI> ending = std::move(*place);
    return true;
}

unsigned short ConfigContainerC::GetConfigCount() const
{
    // Counts the slots in use: three slots with two empty ones give 1.
    return static_cast<unsigned short>(m_configs.size() -
                                       std::ranges::count_if(m_configs, [](const auto& c) { return c == nullptr; }));
}

ConfigI* ConfigContainerC::GetConfigByIndex(unsigned short index) const
{
    return index < GetConfigCount() ? m_configs[index].get() : nullptr;
}

ConfigI* ConfigContainerC::GetConfigByApplId(unsigned applicationId) const
{
    // Find is not const because it hands out the slot; here the slot is only read.
    const auto place = const_cast<ConfigContainerC*>(this)->Find(applicationId);
    return place == nullptr ? nullptr : place->get();
}

bool ConfigContainerC::SetActiveConfig(unsigned applicationId)
{
    // An unknown id leaves the active configuration as it is.
    if (Find(applicationId) == nullptr) {
        return false;
    }
    m_uActiveId = applicationId;
    return true;
}

void ConfigContainerC::LoadInfoPages(unsigned applicationId) const
{
    ConfigI* const config = GetConfigByApplId(applicationId);
    const SetoutMethodContainerC* const methods = config == nullptr ? nullptr : config->GetSetoutMethodContainer();
    // The test for null in the condition lets the loop end at once without a configuration or
    // methods. Methods without an info page are passed over.
    for (unsigned short i = 0; methods != nullptr && i < methods->GetSetoutMethodCount(); ++i) {
        if (InfoPageConfigC* const page = methods->GetSetoutMethodByIndex(i)->GetInfoPageConfig()) {
            page->LoadInfoMask();
        }
    }
}

SetoutMethodI* ConfigContainerC::GetActiveSetoutMethod() const
{
    ConfigI* config = GetActiveConfig();
    SetoutMethodContainerC* methods = config == nullptr ? nullptr : config->GetSetoutMethodContainer();
    return methods == nullptr ? nullptr : methods->GetActiveSetoutMethod();
}

int ConfigContainerC::GetActiveSetoutType() const
{
    const SetoutMethodI* method = GetActiveSetoutMethod();
    return method == nullptr ? 0 : method->GetSetoutType();
}

InfoPageConfigC* ConfigContainerC::GetActiveInfoPageConfig() const
{
    SetoutMethodI* method = GetActiveSetoutMethod();
    return method == nullptr ? nullptr : method->GetInfoPageConfig();
}

SetoutModelC* ConfigContainerC::GetActiveSetoutModel() const
{
    const SetoutMethodI* method = GetActiveSetoutMethod();
    return method == nullptr ? nullptr : method->GetSetoutModel();
}

RoadConfigModelC* ConfigContainerC::GetActiveRoadConfigModel() const
{
    return GetModel<RoadConfigModelC>(GetActiveConfig(), ConfigI::MK_RoadConfig);
}

ObjectWizardModelC* ConfigContainerC::GetActiveObjectWizardModel() const
{
    return GetModel<ObjectWizardModelC>(GetActiveConfig(), ConfigI::MK_ObjectWizard);
}

ABL::AppSystemInfoC::JobModeT ConfigContainerC::GetActiveJobMode() const
{
    const ConfigI* config = GetActiveConfig();
    switch (config == nullptr ? 0 : config->GetApplicationId()) {
        case ODM::DbApplicationC::AT_Wendpath:
            return ABL::AppSystemInfoC::JM_RoadJob;
        case RAIL_APPLICATION:
            return ABL::AppSystemInfoC::JM_RailJob;
        case ODM::DbApplicationC::AT_Tunneling:
            return ABL::AppSystemInfoC::JM_TunnelJob;
        default:
            // The negated text is false, so the check reports each application that gets here,
            // also when no configuration is active and the id is taken as 0.
            VERIFY(!"an application with jobs of its own");
            return ABL::AppSystemInfoC::JM_None;
    }
}

ODM::DbDatabaseC* ConfigContainerC::GetActiveJob() const
{
    auto* system = ABL::AppSystemInfoC::Instance();
    const auto mode = GetActiveJobMode();
    // The database is asked for only when a job of this mode is available; otherwise the result is
    // null.
    return system->IsJobAvailable(mode) ? system->GetJobDatabase(mode, 0) : nullptr;
}

ABL::AppSystemInfoC::eDevicesT ConfigContainerC::GetActiveJobDevice() const
{
    auto* system = ABL::AppSystemInfoC::Instance();
    const auto mode = GetActiveJobMode();
    return system->IsJobAvailable(mode) ? system->GetJobDevice(mode) : ABL::AppSystemInfoC::eNone;
}

std::shared_ptr<ABL::SelectionItemsC> ConfigContainerC::GetSelectionItems() const
{
    // Callers need no test for null. The empty items made here are not kept in the container, so
    // what is added to them does not show up in the next call.
    return m_pSelection != nullptr ? m_pSelection : std::make_shared<ABL::SelectionItemsC>();
}

bool ConfigContainerC::SelectionItemsEmpty() const
{
    // No selection and a selection without items count as the same.
    return m_pSelection == nullptr || m_pSelection->GetItems().empty();
}

ABL::SelectionItemsC::CommandIdT ConfigContainerC::GetSelectionCmd() const
{
    return m_pSelection == nullptr ? ABL::SelectionItemsC::CMD_None : m_pSelection->GetCommandId();
}

bool IsSetoutType7Or8Active()
{
    return IsIndividualType(ConfigContainerC::Instance()->GetActiveSetoutType());
}

}  // namespace WP
