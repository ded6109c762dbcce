#pragma once

#include "ABLEx_SurveyMaskPagesBuilder.h"
#include "GUI_Timer.h"
#include "PCC_ResultsController.h"

namespace SDI {
class PositionC;
}
namespace ABL {
class SurveyModelC;
class SurveyModelPositionI;
}  // namespace ABL
namespace TBL {
class MeasResultsC;
}

namespace PCC {

/// The survey screen has made way for that of the other instrument, which goes on measuring.
constexpr int EC_OTHER_INSTRUMENT = 201;

/// The results view that also measures: each new position is compared with the reference and shown, each stored point
/// joins the survey cloud. F4 changes between the two.
class SurveyController : public ResultsController {
public:
    SurveyController();
    ~SurveyController() override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnActiveControllerClosed(int controllerId, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF4Pressed() override;

    virtual int GetSensorKind() const = 0;  ///< with which it measures
    virtual bool IsSensorAvailable() = 0;
    virtual GUI::ControllerC* CreateMeasStart() = 0;
    virtual bool ConfirmStation() { return true; }
    virtual void ActivateMeasurement() = 0;
    virtual void ReleaseInstrument() = 0;    ///< until the next measurement, unless a point waits to be stored
    virtual void PrepareMeasurement() = 0;   ///< once
    virtual void OpenSurveyContainer() = 0;  ///< the record to which the measured points belong
    virtual void RefreshMeasurementKeys() = 0;
    virtual ABL::SurveyModelC* GetSurveyModel() = 0;
    virtual void SwitchToResults();
    virtual void OnPositionChanged(int, int);

    bool IsMeasureMode() const { return m_bMeasureMode; }
    /// Than the one with which it measures.
    bool IsOtherInstrumentChosen() const;
    /// On the page that was in front on the screen of the other instrument.
    void GoOnMeasuring(int page);

protected:
    enum PageT { DLG_DisplayMask1 = 4, DLG_DisplayMask2 = 5, DLG_DisplayMask3 = 6, DLG_Coding = 7 };
    enum GuardT { CTL_MeasStart = 1 };

    /// Measuring, and no other screen has the keys.
    bool HasMeasureKeys() const { return m_bMeasureMode && GetActiveControllerID() == -1; }
    /// In measure mode, and not because there was nothing else to show: leaving goes back to the results.
    bool IsReturningToResults() const { return m_bMeasureMode && !m_bStartInMeasureMode; }

    void EnterMeasureMode();
    void UpdateSwitchKey();
    /// Compares the present position and shows it.
    void ProjectMeasuredPosition();
    void ShowWhetherStored();
    /// The measured point and its deviation go into the job together, or not at all; then the point joins the
    /// comparison.
    bool StoreMeasured(TBL::MeasResultsC& results);

private:
    ABL::SurveyModelPositionI* GetPositionModel();
    bool IsFollowingPosition() const;
    bool ShowsPointBefore();
    void AddMeasurePages();
    void FollowChosenInstrument();
    bool CanMeasure() { return IsOtherInstrumentChosen() || IsSensorAvailable(); }
    void OfferResults();
    void FollowSensor();
    ProjectionData ProjectPosition(SDI::PositionC position, Point& point);
    void ShowStoringFailed();
    void JoinComparison(ProjectionData projection, const Point& point, unsigned pointId);

    bool m_bStartInMeasureMode = false;
    bool m_bMeasureMode = false;
    bool m_bPrepared = false;
    ABLEx::DisplayMaskPagesBuilder m_pagesBuilder;
    OBS::ObserverC m_positionObserver{[this](int a, int b) { OnPositionChanged(a, b); }};
    OBS::ObserverC m_instrumentObserver{[this](int, int) { FollowChosenInstrument(); }};
    GUI::TimerC m_sensorTimer;
    OBS::ObserverC m_sensorObserver{[this](int, int) { FollowSensor(); }};
};

}  // namespace PCC
