#pragma once

#include "GBL_Measurement.h"
#include "GBL_SurveyModel.h"
#include "RDT_TurnToPoint.h"
#include "TBL_MeasuringController.h"
#include "TBL_SurveyModel.h"
#include "TPI_Borrowed.h"
#include "TPI_RunningAngles.h"
#include "WP_BaseMeasController.h"

#include <memory>

namespace TBL {
class MeasResultsC;
}

namespace RDT {

class ToolC;

/// The stake screen with what both instruments share: points are stored with all that the setout knows of them.
class StakeControllerC : public WP::BaseMeasControllerC {
public:
    StakeControllerC();
    ~StakeControllerC() override;

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    ABL::SurveyModelC* GetSurveyModel() const override = 0;  ///< from which the other instrument's screen goes on

protected:
    virtual TBL::MeasResultsC& GetResults() const = 0;

    void PrepareActivation() override;
    WP::StakeViewHelperC* CreateStakeViewHelper(GSV::GeospatialViewCtrlC* view) override;
    void HandleQuickCode() override;
    int GetAveragingMode() const override { return m_iAveragingMode; }
    void SetAveragingMode(int mode) override { m_iAveragingMode = mode; }
    bool CheckAveraging() override;
    bool CompleteAveraging() override;
    int GetAveragingCount() const override;

    /// @param isReady nothing is being measured
    void ShowStakeKeys(bool isReady);
    /// Asks the user about a point that is out of tolerance.
    bool IsRefused() const;
    bool StorePoint();  ///< false when nothing was stored
    /// Behind everything else that a store does.
    void FinishPoint();

private:
    void OpenRecord();
    void CloseRecordOfOtherLayer();

    StringC m_strRecordedLayer;  ///< empty before the first point
    double m_dStoreTime = 0.0;
    int m_iAveragingMode = 0;  ///< each mean is looked at, however many measurements it has
    std::vector<std::unique_ptr<ToolC>> m_tools;
};

class OptStakeControllerC : public TBL::MeasuringControllerC<StakeControllerC> {
public:
    OptStakeControllerC();
    ~OptStakeControllerC() override;

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void UpdateDisplay(int state) override;
    bool Store() override;
    void OnTargetPointMeasFinished(int result) override;
    void OnMeasurementEvent(int event, int state) override;

protected:
    ABL::SurveyModelC* GetSurveyModel() const override;
    OBS::SubjectC* GetMeasConfigSubject() override;
    TBL::MeasResultsC& GetResults() const override { return *GetMeasResults(); }
    void OnSetoutModelChanged(int item, int data) override;
    void HandleBeepNearPoint(bool restart) override;

private:
    bool SetDistanceMode(int mode) const;
    void OnAngles(int, int);

    TurnToPointC m_turnToPoint;
    TPI::BorrowedC m_distanceMode{TPI::BorrowedC::BS_DistanceMode};
    OBS::ObserverC m_anglesObserver;
    TPI::RunningAnglesC m_running;
    bool m_bHasStation = true;
};

class SatStakeControllerC : public StakeControllerC, public GBL::MeasurementC {
public:
    SatStakeControllerC();

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    void OnF3Pressed() override;
    void UpdateDisplay(int state) override;
    bool Store() override;

protected:
    ABL::SurveyModelC* GetSurveyModel() const override;
    OBS::SubjectC* GetMeasConfigSubject() override;
    TBL::MeasResultsC& GetResults() const override { return *GetMeasResults(); }

private:
    bool IsInGrid() const;

    OBS::SubjectC m_configSubject;
};

}  // namespace RDT
