#pragma once

#include "API_Export.h"
#include "GUI_TabbedController.h"
#include "OBS_Command.h"

namespace CPI {
class ArchiveC;
}

namespace ABL {

class AppConfigModelC;

/// The settings screen. Also made for a moment, given a model, told to load or store, and deleted without ever being
/// shown.
class VELLOR_EXPORT AppConfigControllerC : public OBS::CommandC, public GUI::TabbedControllerC {
public:
    explicit AppConfigControllerC(int applicationId);
    /// @param owner the application or controller that will show it
    explicit AppConfigControllerC(GUI::AppBaseC* owner);

    /// Accepts an AppConfigModelC only; loads nothing.
    bool SetModel(GUI::ModelC* model) override;

    /// Stored settings into the model, or its defaults. Called again after escape, it brings the stored values back.
    virtual bool LoadConfigData();
    /// The model into its archive, whole; false: the old archive is still there. Neither reads the pages nor closes.
    virtual bool StoreConfigData();

    /// @param id the configuration id
    /// @param archive null when nothing is stored: set the defaults
    virtual void UpdateModel(unsigned id, CPI::ArchiveC* archive);
    /// For an archive of another version than the model's. False: UpdateModel follows with null.
    virtual bool UpdateModelMigrated(unsigned id, CPI::ArchiveC* archive, unsigned stored, unsigned current);
    /// The model into the archive.
    virtual void ReadModel(unsigned id, CPI::ArchiveC* archive);

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    /// Belongs to the choice of a display mask while that has the focus.
    void OnF3Pressed() override;

protected:
    /// The user gave up; pages that have been left have written already.
    virtual void DropChanges();

private:
    bool CheckInputs();  ///< of all pages; the first with a missing or wrong one comes to the front
    AppConfigModelC* GetConfigModel() const;
};

}  // namespace ABL
