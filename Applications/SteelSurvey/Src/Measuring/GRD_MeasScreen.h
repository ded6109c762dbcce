#pragma once

#include "GRD_GsvCanvas.h"
#include "GUI_ModelHandler.h"
#include "GUI_TabbedController.h"
#include "TBL_MeasuringController.h"

#include <functional>

namespace ABLEx {
class SurveyTabbedDialog;
}
namespace GSV {
class GeospatialViewCtrlC;
}

namespace GRD {

class AppModel;

/// A screen that measures: a map with the measured columns, and the pages that the user has put together. Its model is
/// the AppModel; the survey model is its own.
class MeasScreen : public TBL::MeasuringControllerC<GUI::TabbedControllerC> {
public:
    enum ControllerIdT { CTL_MeasStart = 1 };

    MeasScreen();

    void OnInitController() override;
    void OnControllerActivated() override;
    /// Leaving ends a running measurement first, and the screen stays.
    bool ConfirmClose(bool leaving) override;

    void OnF1Pressed() override;  ///< measures and stores, or stops
    void OnF2Pressed() override;  ///< measures a distance
    void OnF3Pressed() override;  ///< stores
    void OnSHF2Pressed() override;
    void UpdateDisplay(int state) override;
    /// For a key on the instrument, which notifies with code 1: it measures, and once that runs, stores. Gives back
    /// what it has no use for, else 0.
    virtual int OnMeasHook(int code, int);

    GsvCanvas& GetGsvCanvas() { return m_gsvCanvas; }
    GSV::GeospatialViewCtrlC* GetGsv() const { return m_pGsv; }  ///< null before OnInitController

protected:
    AppModel* GetAppModel() const;
    /// Pages of the task's own, which come behind the map; SurveyTabbedDialog says which ids are free.
    virtual void AddPages() {}
    virtual void InitGsv();  ///< jobs and menu of the map
    /// Calls NameResults.
    virtual void SetResultsApplication() = 0;

    /// Points are stored under the record of this name.
    void NameResults(const char* name);
    /// The measured point and the task's own records in one transaction; when addRecords says no, nothing stays.
    bool StorePoint(const std::function<bool(const ODM::DbTechnicalPointRefC& stored)>& addRecords);

private:
    GUI::ModelHandlerC m_surveyModel;
    GSV::GeospatialViewCtrlC* m_pGsv = nullptr;  ///< held by its page
    GsvCanvas m_gsvCanvas;
};

}  // namespace GRD
