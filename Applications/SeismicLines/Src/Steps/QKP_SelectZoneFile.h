#pragma once

#include "GUI_Controller.h"

namespace ODM {
class DbDatabaseC;
}

namespace QKP {

class QuakepinModelC;
class SelectZoneFileDialogC;
struct ZoneSourceT;

/// The first step: where the exclusion zones come from.
class SelectZoneFileControllerC : public GUI::ControllerC {
public:
    enum ControllerT { CTL_Zones = 1, CTL_ControlJob = 2 };

    explicit SelectZoneFileControllerC(QuakepinModelC* model);

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF4Pressed() override;

private:
    bool CheckCoordinateSystem() const;
    /// True when the user wants to go on without any.
    bool AskWithoutZones(const StringC& question);
    /// True when the zones of the chosen source are ready.
    /// @param ask also before zones that are ready: looking at many takes long
    bool LoadZoneFile(bool toView);
    bool ConfirmSource(const ZoneSourceT& source, const StringC& name, bool isReady, bool toView) const;
    bool CheckJobSystem(const ZoneSourceT& source, ODM::DbDatabaseC* job) const;
    /// Of zones that lie elsewhere nobody is ever warned; asks when it looks so.
    bool ConfirmPlace(const StringC& name);
    bool ReadSource(const ZoneSourceT& source, ODM::DbDatabaseC* job);
    void ShowError() const;
    QuakepinModelC& GetSeismicModel() const;

    SelectZoneFileDialogC* m_pZonesDialog;  ///< held by this controller
};

}  // namespace QKP
