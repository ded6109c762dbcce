#pragma once

#include "GSV_CoordPnt.h"
#include "GUI_Controller.h"
#include "OBS_Observer.h"

namespace GSV {
class AppDataManagerC;
class GeospatialViewCtrlC;
}  // namespace GSV

namespace PWZ {

class AppModel;

/// Map page: the station and what it measured. Before there is a result it knows no job, because nobody knows where in
/// the job the station stands.
class ResectionMapController : public GUI::ControllerC {
public:
    enum MapModeT { MM_Survey = 0, MM_Results = 1 };

    explicit ResectionMapController(MapModeT mode);

    bool SetModel(GUI::ModelC* model) override;
    void Refresh();

private:
    AppModel* GetAppModel() const;
    void DrawReflectors(GSV::AppDataManagerC& drawing) const;
    void DrawResults(GSV::AppDataManagerC& drawing) const;

    MapModeT m_mode;
    GSV::GeospatialViewCtrlC* m_pGsvCtrl;  ///< held by the dialog
    OBS::ObserverC m_shownObserver;
};

}  // namespace PWZ
