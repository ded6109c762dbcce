#pragma once

#include "GUI_TabbedController.h"
#include "PBR_Deviation.h"
#include "PBR_IntervalMeasuring.h"
#include "PBR_SessionGuard.h"
#include "TBL_MeasuringController.h"

namespace PBR {

class AppModel;

/// Measures how far the prism on the line lies from the reference point, on demand or at a fixed interval, and stores
/// it. The screen with its pages and keys derives from it.
class PlumbMeasurement : public TBL::MeasuringControllerC<GUI::TabbedControllerC> {
public:
    enum ControllerIdT { CID_MeasStart = 1, CID_Config = 2, CID_PositTelescop = 3, CID_Tools = 4 };

    PlumbMeasurement();

    bool IsAutomatic() const { return m_interval.IsOn(); }
    void PositTelescopeToZenith();
    void PositTelescopeToReference();

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnControllerClosed(int exitCode) override;

    bool ExecuteAll() override;
    bool Store() override;
    void CaptureFace1() override;
    void CaptureFace2() override;
    void CreateTwoFaceAverage(bool flag) override;
    void CreateTwoFaceAverageResult(bool flag) override;
    bool ValidateMeasData() override;
    void OnMeasurementEvent(int event, int state) override;
    void OnTargetPointMeasFinished(int result) override;

protected:
    AppModel& GetAppModel() const;
    virtual void RefreshPages() = 0;

    void UpdateNextPointId();

    /// What was measured; in two faces the first is kept, and the telescope turns to the second.
    void StoreOrChangeFace();
    bool IsSecondFaceDue() { return m_bFace1Kept && !IsMeasuring(); }
    void ForgetFirstFace();
    void UpdateResult();  ///< what is stored stays as it was stored

    void StartAutomatic();
    void StopAutomatic();
    void RestoreAutomatic();

private:
    void WriteReferenceRecord();
    StringC GetLineId() const;
    void FollowReflectorHeight();
    void ReportStored();
    void WriteLog();

    void MeasureByItself();
    void OnTimer();

    // False when the telescope does not turn.
    bool PositTelescope(const SDI::PositionC& target);
    bool PositTelescope(const DirectionT& direction);

    IntervalMeasuring m_interval{[this] { OnTimer(); }};
    /// A height that is put right counts after a power cut, too.
    OBS::ObserverC m_prismObserver{[this](int, int) { SessionGuard::Instance().Save(1, GetAppModel()); }};
    bool m_bMeasuringByItself = false;  ///< the measurement under way was started by the timer
    bool m_bTurningToRetry = false;

    // Two faces, one key after the other.
    SDI::OPTMeasDataC m_face1;
    SDI::OPTMeasDataC m_face2;
    bool m_bFace1Kept = false;
    bool m_bMeasuredSinceKept = false;
    bool m_bInJob = false;  ///< what was stored last; automatic measuring may only write the log

    PrismCalcResult m_lastResult;  ///< the last that was stored: where the prism can be found again
};

}  // namespace PBR
