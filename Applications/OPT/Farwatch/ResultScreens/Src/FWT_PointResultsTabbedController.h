#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace FWT {

class PositionMeasuresTablePage;
class ResultsModel;
class ValuesPage;

/// One position: how far it has moved, each of its measurements in a table, and one after the other on the map.
class PointResultsTabbedController : public GUI::TabbedControllerC {
public:
    PointResultsTabbedController();

    bool SetModel(GUI::ModelC* model) override;  ///< takes only a ResultsModel
    bool CanRun(WhereToRunFlagT) override { return true; }
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnTabChange(int entered, int left) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;

private:
    ResultsModel& GetResultsModel() const;
    void SetFunctionKeys();
    void ShowSelected();
    void ShowAnswer();
    void ZoomToSelected();
    void ShowMeasurement();
    void DrawCurrentMeasurement();
    void ShowGuidance();

    GSV::GeospatialViewCtrlC* m_gsv = nullptr;  ///< its dialog's
    ValuesPage* m_pMoved = nullptr;
    PositionMeasuresTablePage* m_pMeasures = nullptr;
    OBS::ObserverC m_mapObserver;
};

}  // namespace FWT
