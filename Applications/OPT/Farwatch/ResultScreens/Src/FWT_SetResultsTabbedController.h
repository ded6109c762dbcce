#pragma once

#include "GUI_TabbedController.h"

namespace GSV {
class GeospatialViewCtrlC;
}

namespace FWT {

class ResultsModel;

/// The results of a set for a time: its counts, its positions in a table, where the user marks those to be reported,
/// and on the map.
class SetResultsTabbedController : public GUI::TabbedControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;  ///< takes only a ResultsModel
    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;

private:
    ResultsModel& GetResultsModel() const;
    void DrawMap();

    GSV::GeospatialViewCtrlC* m_gsv = nullptr;  ///< its dialog's
};

}  // namespace FWT
