#pragma once

#include "GRD_Controllers.h"
#include "GRD_GsvCanvas.h"
#include "GRD_SurveyHandler.h"
#include "GUI_Controller.h"
#include "GUI_ModelHandler.h"

namespace GUIEx {
class RadioButtonMenuDialog;
}

namespace GRD {

class AppModel;
class DataManagementColumnComboLine;

/// What is to be measured: a new column, one measured before, or single points.
class MeasureMenuController : public GUI::ControllerC, public MeasuredI {
public:
    enum ControllerIdT { CTL_Measure = 1, CTL_MeasPoints = 3 };
    enum DialogIdT { DLG_Menu = 1 };

    /// @param fromTask closes with the measuring step, and the caller takes over what was measured
    /// @param chosen offered to be measured once more; without one the last column of the task before
    explicit MeasureMenuController(bool fromTask, ColumnPtrT chosen = nullptr);

    // After EC_KEY_CONT.
    const ColumnPtrT& GetColumn() const override { return m_lastColMeasured; }
    const StringC& GetLastObjectKey() const override { return m_strLastObjectKey; }

    void OnInitController() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnUserEvent(int event, int value) override;

private:
    AppModel* GetAppModel() const;
    GUIEx::RadioButtonMenuDialog* GetMenu() const;
    void CreateMenu();
    void UpdateSelector();
    void Measure(int item);
    void OpenCentreController(const ColumnPtrT& column);
    void OpenPointSurvey();
    void TakeMeasured(const ColumnPtrT& column);

    bool m_bFromTask;
    ColumnPtrT m_chosen;
    StringC m_strLastObjectKey;
    ColumnPtrT m_lastColMeasured = Column::Create();
    DataManagementColumnComboLine* m_uxPoints = nullptr;  ///< held by the menu
    OBS::ObserverC m_menuObserver{[this](int event, int value) { OnUserEvent(event, value); }};
};

/// Draws the measured columns on the map of the host's point survey.
class SurveyController : public SurveyHandler, public GUI::ModelHandlerC {
public:
    SurveyController(GUI::ControllerC* controller, GUI::ModelC* model);

    void OnDeferredInit(int, int) override;

private:
    GsvCanvas m_gsvCanvas;
};

}  // namespace GRD
