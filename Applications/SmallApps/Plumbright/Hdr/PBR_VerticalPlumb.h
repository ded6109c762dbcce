#pragma once

#include "GUIEx_SleepTimer.h"
#include "GUI_TabbedController.h"
#include "ODM_DbGenericResultAccessor.h"
#include "PBR_Deviation.h"
#include "TBL_MeasErrorHandler.h"
#include "TBL_MeasuringController.h"
#include "TPI_MeasData.h"

#include <optional>

namespace PBR {

class AppModel;
class InfoDialog;
class VerticalPlumbDialog;

/// The reference point of the measurements in a job.
class DbReferenceAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PBR_Reference"; }
    void Set(const StringC& id, const CoordinatesT& reference);
};

/// How far off the reference point a stored point lies.
class DbOffsetAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PBR_Measure"; }
    void Set(double dX, double dY, double dZ);
};

/// Nobody is there to answer while it measures by itself: what another attempt may mend raises no message.
class MeasErrorHandler : public TBL::MeasErrorHandlerC {
public:
    int HandleMeasError(unsigned code, unsigned kind, int) override;
};

/// Measures how far the prism on the line lies from the reference point, on demand or at a fixed interval.
class VerticalPlumbController : public TBL::MeasuringControllerC<GUI::TabbedControllerC> {
public:
    enum ControllerIdT { CID_MeasStart = 1, CID_Config = 2, CID_PositTelescop = 3, CID_Tools = 4 };

    VerticalPlumbController();
    ~VerticalPlumbController() override;

    bool IsAutomatic() const { return m_timer.IsActive(); }
    void PositTelescopeToZenith();
    void PositTelescopeToReference();

    void OnInitController() override;
    void OnControllerActivated() override;
    bool ConfirmClose(bool leaving) override;
    void OnTabChange(int entered, int left) override;
    void OnActiveControllerClosed(int id, int exitCode) override;

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF5Pressed() override;
    void OnSHF1Pressed() override;
    void OnSHF6Pressed() override;

    void UpdateDisplay(int state) override;
    bool ExecuteAll() override;
    bool Store() override;
    void CaptureFace1() override;
    void CaptureFace2() override;
    void CreateTwoFaceAverage(bool flag) override;
    void CreateTwoFaceAverageResult(bool flag) override;
    bool ValidateMeasData() override;
    void OnMeasurementEvent(int event, int state) override;
    void OnTargetPointMeasFinished(int result) override;

private:
    AppModel& GetAppModel() const;
    void AddMapPage();
    void WriteReferenceRecord();
    StringC GetLineId() const;
    void UpdateNextPointId();
    void RefreshPages();
    void FollowReflectorHeight();
    void ApplyConfig();

    void StartAutomatic();
    void StopAutomatic();
    void RestoreAutomatic();
    void PrepareInstrument();
    void StartLoop();
    void OnTimer();

    bool StoreInJob();
    void ReportStored();
    void CheckFreeSpace();

    // False when the telescope does not turn.
    bool PositTelescope(const SDI::PositionC& target);
    bool PositTelescope(double hz, std::optional<double> v);

    VerticalPlumbDialog* m_dlgPlumb = nullptr;  ///< a page, as the next one
    InfoDialog* m_dlgInfo = nullptr;

    GUIEx::SleepTimer m_timer;
    OBS::ObserverC m_timerObserver{[this](int, int) { OnTimer(); }};
    MeasErrorHandler m_errorHandler;
    std::optional<TPI::MeasDataC> m_measConfigBackup;  ///< while it measures by itself
    bool m_bMeasuringByItself = false;                 ///< the measurement under way was started by the timer
    bool m_bTurningToRetry = false;
    int m_iFailures = 0;  ///< one after the other

    // Two faces, one key after the other.
    SDI::OPTMeasDataC m_face1;
    SDI::OPTMeasDataC m_face2;
    bool m_bFace1Kept = false;
    bool m_bMeasuredSinceKept = false;

    PrismCalcResult m_lastResult;  ///< the last that was stored: where the prism can be found again
};

}  // namespace PBR
