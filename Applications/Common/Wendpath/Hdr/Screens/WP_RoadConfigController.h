#pragma once

#include "WP_BaseConfigController.h"

#include <set>

namespace GUI {
class StandardDialogC;
}

namespace WP {

class RoadConfigModelC;

/// Settings of the active road application. Changes are in the model, and announced, as soon as the user makes them;
/// escape brings the stored ones back.
class RoadConfigControllerC : public BaseConfigControllerC {
public:
    explicit RoadConfigControllerC(unsigned options = 0);

    /// The page with this ConfigDialogT, for the caller; null for another id.
    virtual GUI::StandardDialogC* CreateDlg(int id);
    virtual RoadConfigModelC* CreateConfigModel() const;
    virtual unsigned GetModelId() const;  ///< in the model manager
    virtual int GetConfigKey() const;
    virtual const StringC& GetAppName() const;
    /// Hides what has no meaning with the present settings.
    virtual void UpdateControlStates();

    void ReadModel(unsigned id, CPI::ArchiveC* archive) override;
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnTabChange(int entered, int left) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF3Pressed() override;
    bool StoreConfigData() override;

protected:
    RoadConfigModelC* GetRoadConfigModel() const;

private:
    void AddPages();
    void DropChanges() override;
    void Announce(RoadConfigModelC& settings, int item);
    void ShowCtrl(int id, bool show);

    std::set<int> m_changedItems;
    bool m_bWasReverse = false;  ///< how the user looked when the settings opened
};

}  // namespace WP
