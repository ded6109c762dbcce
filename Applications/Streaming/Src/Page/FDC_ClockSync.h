#pragma once

#include "FDC_ClockSamples.h"
#include "FDC_SyncRecord.h"
#include "FDC_Texts.h"
#include "FDC_TimeBase.h"
#include "GUI_ProgressDialog.h"
#include "GUI_Timer.h"
#include "OBS_Observer.h"
#include "TPI_Borrowed.h"

#include <functional>
#include <memory>

namespace TBL {
class SurveyModelC;
}

namespace FDC {

class FDCConfigC;

/// Compares the instrument's clock with ours over the measurements that arrive, with a bar that can be cancelled. An
/// instrument whose clock drifts is also asked, once, how long its measurements are on their way.
class ClockSyncC {
public:
    /// @param done true when the clocks are compared, false when the user gave up or doesn't track
    ClockSyncC(const FDCConfigC* config, TBL::SurveyModelC* survey, std::function<void(bool)> done);
    ~ClockSyncC();

    /// @param withDelay also measures the delay again
    void StartClockSync(bool withDelay);
    /// Without telling; harmless when none runs.
    void Cancel() { Stop(); }
    bool IsRunning() const { return m_bRunning; }
    bool IsSynchronised() const { return m_bSynchronised; }
    /// For an instrument that tells no time: records get that of their arrival.
    void SetSynchronised() { m_bSynchronised = true; }
    TimeBaseC& GetTimeBase() { return m_timeBase; }

private:
    void OnMeasurement(int handle);
    void OnStamps(unsigned instrument, unsigned controller);
    void OnDelay(unsigned instrument, unsigned controller, int handle);
    void OnReflectorToggle();
    void ShowProgress(unsigned count);
    void SetReflectorHeight(float height);
    void RestoreReflectorHeight();
    void Stop();
    void GiveUp();
    void Finish(const SyncResultT& result, TextT message);

    const FDCConfigC* m_pConfig;
    TBL::SurveyModelC* m_pSurvey;
    std::function<void(bool)> m_done;
    bool m_bRunning = false;
    bool m_bSynchronised = false;
    bool m_bDelayMeasured = false;
    TimeBaseC m_timeBase;
    SyncRecordC m_record;
    StampSamplesC m_stamps;
    std::unique_ptr<DelaySamplesC> m_pDelays;                           ///< while the delay is measured
    float m_fReflectorHeight = 0.0F;                                    ///< the user's
    TPI::BorrowedC m_heightBefore{TPI::BorrowedC::BS_ReflectorHeight};  ///< the same, for the next start
    std::unique_ptr<GUI::ProgressDialogC> m_pProgress;
    GUI::TimerC m_jumpTimer;
    GUI::TimerC m_cancelTimer;
    OBS::ObserverC m_measurements;
    OBS::ObserverC m_jumps;
    OBS::ObserverC m_cancels;
};

}  // namespace FDC
