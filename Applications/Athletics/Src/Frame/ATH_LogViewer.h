#pragma once

#include "ATH_AppModel.h"
#include "GUI_Controller.h"

namespace ATH {

/// All attempts of the model's event.
class LogViewerTableController : public GUI::ControllerC {
public:
    enum { DLG_Table = 1, CTR_Podium = 1 };
    enum ColumnT { COL_Name = 1, COL_Distance = 2, COL_Date = 3, COL_Time = 4 };

    explicit LogViewerTableController(AppModelC* model) { SetModel(model); }

    void OnInitController() override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;
};

/// The best valid mark of each athlete, with the places.
class RankingTableController : public GUI::ControllerC {
public:
    enum { DLG_Table = 1 };
    enum ColumnT { COL_Position = 1, COL_Name = 2, COL_Mark = 3 };

    explicit RankingTableController(GUI::ModelC* model) { SetModel(model); }

    void OnInitController() override;
    void OnF1Pressed() override;

private:
    RankingT m_ranking;  ///< the rows of the table
};

}  // namespace ATH
