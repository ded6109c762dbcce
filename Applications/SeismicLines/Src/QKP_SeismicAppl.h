/*
 * Declares the application that runs the seismic line screens in turn and keeps its own settings
 * record beside the configuration.
 */
#pragma once

#include "GUI_Application.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

namespace QKP {

class ConfigModelC;
class QuakepinModelC;

/// Leads from the jobs over the zones and the line to the stakeout.
class SeismicApplC : public GUI::ApplicationC, public GUI::ModelHandlerC {
public:
    // Passed to Show and handed back to OnActiveControllerClosed, where they decide the next step.
    enum ControllerT { CTL_JobSpace = 1, CTL_ZoneFile = 2, CTL_LineSettings = 3, CTL_Seismic = 4, CTL_Config = 5 };

    SeismicApplC();

    void OnInitApplication() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnApplicationClosed(int exitCode) override;
    void OnSHF1Pressed() override;

private:
    void LoadApplSettings();
    bool StoreApplSettings() const;
    void Show(int id);
    std::unique_ptr<GUI::ControllerC> CreateController(int id) override;
    QuakepinModelC& GetSeismicModel() const;

    // Decided once at the start; tells whether going back from the zone file leads to the jobs or
    // closes.
    bool m_bJobSpaceNeeded = false;
    // Stores the settings when the lines change.
    OBS::ObserverC m_oSettingsCmd;
};

}  // namespace QKP
