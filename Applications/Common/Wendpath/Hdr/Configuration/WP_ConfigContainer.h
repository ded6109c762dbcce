#pragma once

#include "ABL_AppSystemInfo.h"
#include "ABL_SelectionItems.h"

#include <array>
#include <memory>

namespace ODM {
class DbDatabaseC;
}

namespace WP {

class ConfigI;
class InfoPageConfigC;
class ObjectWizardModelC;
class RoadConfigModelC;
class SetoutMethodI;
class SetoutModelC;

/// The road applications that run, and through the active one all that is current: method, models, job.
/// Each operation that is called from outside asks for it once and hands it on. Nobody keeps it: it is deleted with the
/// last application, and what is current changes with the user.
class ConfigContainerC {
public:
    static ConfigContainerC* Instance();
    /// Deletes all configurations.
    static void Cleanup();
    ~ConfigContainerC();

    /// Takes it and makes it active. False, and it stays the caller's: null, known already, or more than five.
    bool AddConfig(ConfigI* config);
    bool RemoveConfig(unsigned applicationId);  ///< gives it back to the caller
    bool DestroyConfig(unsigned applicationId);
    unsigned short GetConfigCount() const;
    /// Null also for a place that became free.
    ConfigI* GetConfigByIndex(unsigned short index) const;
    ConfigI* GetConfigByApplId(unsigned applicationId) const;
    bool SetActiveConfig(unsigned applicationId);
    ConfigI* GetActiveConfig() const { return GetConfigByApplId(m_uActiveId); }

    /// Reads what the user has put on the information pages of an application's setouts.
    void LoadInfoPages(unsigned applicationId) const;

    // Of the active configuration; null, 0 or JM_None when something on the way is missing.
    SetoutMethodI* GetActiveSetoutMethod() const;
    int GetActiveSetoutType() const;
    InfoPageConfigC* GetActiveInfoPageConfig() const;
    SetoutModelC* GetActiveSetoutModel() const;
    RoadConfigModelC* GetActiveRoadConfigModel() const;
    ObjectWizardModelC* GetActiveObjectWizardModel() const;
    ABL::AppSystemInfoC::JobModeT GetActiveJobMode() const;
    ODM::DbDatabaseC* GetActiveJob() const;
    ABL::AppSystemInfoC::eDevicesT GetActiveJobDevice() const;

    /// Points are compared with the design, not staked out.
    bool IsCheckSetoutActive() const { return m_bCheckSetout; }
    void SetCheckSetoutActive(const bool& active) { m_bCheckSetout = active; }
    static bool ControlDataSetUsed() { return ABL::AppSystemInfoC::Instance()->IsControlDataSetUsed(); }

    void SetSelectionItems(std::shared_ptr<ABL::SelectionItemsC> items) { m_pSelection = std::move(items); }
    /// Without any an empty set of the caller's own.
    std::shared_ptr<ABL::SelectionItemsC> GetSelectionItems() const;
    bool SelectionItemsEmpty() const;
    ABL::SelectionItemsC::CommandIdT GetSelectionCmd() const;

private:
    ConfigContainerC() = default;
    std::unique_ptr<ConfigI>* Find(unsigned applicationId);
    void DestroyConfigs();

    std::array<std::unique_ptr<ConfigI>, 5> m_configs;
    unsigned m_uActiveId = 0;
    bool m_bCheckSetout = false;
    std::shared_ptr<ABL::SelectionItemsC> m_pSelection;
};

/// Lines and slopes of the user's own are staked or checked.
bool IsSetoutType7Or8Active();

}  // namespace WP
