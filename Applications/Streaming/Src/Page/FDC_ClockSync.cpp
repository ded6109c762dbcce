/*
 * Relates instrument time stamps to the controller's time by feeding arriving measurements to one
 * of two sample collectors until the configured number is reached. StartClockSync chooses the
 * collector: the plain one, or the delay one, for which a timer makes the reflector height jump
 * while the positions are watched for the change. Both ways end in Finish, or in GiveUp when the
 * user cancels or the instrument doesn't track. Each of these calls Stop, which puts the user's
 * height back, before it tells the owner through m_done.
 */
#include "FDC_ClockSync.h"

#include "FDC_ConfigGui.h"
#include "FDC_ConfigModel.h"
#include "FDC_Texts.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "OS_Clock.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

namespace FDC {

ClockSyncC::ClockSyncC(const FDCConfigC* config, TBL::SurveyModelC* survey, std::function<void(bool)> done)
    : m_pConfig(config),
      m_pSurvey(survey),
      m_done(std::move(done)),
      m_measurements([this](int handle, int) { OnMeasurement(handle); }),
      m_jumps([this](int, int) { OnReflectorToggle(); }),
      m_cancels([this](int, int) {
          if (m_pProgress != nullptr && m_pProgress->IsCancelled()) {
              GiveUp();
          }
      })
{
    m_jumps.Attach(m_jumpTimer.GetSubject());
    m_cancels.Attach(m_cancelTimer.GetSubject());
}

ClockSyncC::~ClockSyncC()
{
    Stop();
    m_record.WriteDriftToDatabase(m_timeBase.GetOffset());
}

void ClockSyncC::StartClockSync(bool withDelay)
{
    Stop();
    m_bSynchronised = false;
    // Asking for the delay forgets the earlier one; otherwise a delay already measured is kept and
    // only stamps are compared.
    m_bDelayMeasured &= !withDelay;
    m_stamps = StampSamplesC();
    if (!m_bDelayMeasured && HasClockDrift()) {
        m_pDelays = std::make_unique<DelaySamplesC>();
        m_fReflectorHeight = m_pSurvey->GetMeasConfig().GetReflectorHeight();
        m_heightBefore.Borrow();
    }
    m_measurements.Attach(TPI::Sensor()->GetMeasSubject(0));
    m_bRunning = true;
}

void ClockSyncC::Stop()
{
    m_bRunning = false;
    m_measurements.Detach();
    m_jumpTimer.Stop();
    m_cancelTimer.Stop();
    // Needs m_pDelays to know that the height is ours, and timers that are already stopped, or a
    // late jump would raise it again.
    RestoreReflectorHeight();
    m_pDelays.reset();
    m_pProgress.reset();
}

void ClockSyncC::SetReflectorHeight(float height)
{
    TPI::MeasDataC config = m_pSurvey->GetMeasConfig();
    config.SetReflectorHeight(height, TPI::MeasDataC::DS_UserSpecified);
    m_pSurvey->SetMeasConfig(config, m_pSurvey->HasOwnMeasConfig(), true);
}

void ClockSyncC::GiveUp()
{
    // Stop first: the owner's answer may end in Cancel, which then finds nothing left to undo.
    Stop();
    m_done(false);
}

/// Only while this object moves it: afterwards the height is the user's.
void ClockSyncC::RestoreReflectorHeight()
{
    if (m_pDelays != nullptr && m_pSurvey->GetMeasConfig().GetReflectorHeight() != m_fReflectorHeight) {
        SetReflectorHeight(m_fReflectorHeight);
    }
    m_heightBefore.Keep();
}

void ClockSyncC::OnReflectorToggle()
{
    if (m_pDelays != nullptr) {
        // The start time is taken before the height changes, so that the delay covers the whole
        // way.
        m_pDelays->SetJumped(OS::ClockC::Get().GetTickCount());
        // The survey's height itself tells the phase: 1.5 goes to 3.5, and the next call brings
        // back 1.5.
        const bool isRaised = m_pSurvey->GetMeasConfig().GetReflectorHeight() != m_fReflectorHeight;
        SetReflectorHeight(isRaised ? m_fReflectorHeight
                                    : m_fReflectorHeight + static_cast<float>(DelaySamplesC::JUMP));
    }
}

void ClockSyncC::ShowProgress(unsigned count)
{
    constexpr unsigned look = 200;

    if (m_pProgress == nullptr) {
        m_pProgress = std::make_unique<GUI::ProgressDialogC>();
        m_pProgress->SetTitle(Text(T_FDC_COMPARING));
        m_pProgress->Show();
        m_cancelTimer.Start(look);  // also when no more measurements come
    }
    const unsigned all = m_pConfig->GetNumInitSync();
    m_pProgress->SetProgress(all == 0 ? 0 : static_cast<int>(count * 100 / all));
}

void ClockSyncC::OnMeasurement(int handle)
{
    constexpr int hasDistance = 0x2000;

    SDI::OPTMeasDataC measurement;
    if ((handle & hasDistance) == 0 ||
        !TPI::Sensor()->GetMeasurement(static_cast<unsigned short>(handle), measurement)) {
        return;
    }
    if (!TPI::Sensor()->IsTracking()) {  // a single distance, and no more will follow
        GiveUp();
        return;
    }
    const unsigned controller = OS::ClockC::Get().GetTickCount();
    if (m_pDelays != nullptr) {
        OnDelay(measurement.GetTimeStamp(), controller, handle);
    } else {
        OnStamps(measurement.GetTimeStamp(), controller);
    }
}

void ClockSyncC::OnStamps(unsigned instrument, unsigned controller)
{
    if (m_stamps.GetCount() == 0) {
        // The old offset must be recorded before Set starts a new base.
        m_record.WriteDriftToDatabase(m_timeBase.GetOffset());
        m_timeBase.Set(instrument, GMAT::Now());
    }
    m_stamps.Add(instrument, controller);
    ShowProgress(m_stamps.GetCount());
    // With a configured number of 0 the first measurement is enough, and the difference is 0.
    if (m_stamps.GetCount() >= m_pConfig->GetNumInitSync()) {
        const SyncResultT result = m_stamps.GetResult();
        m_timeBase.ShiftInstrument(result.m_iDifference);
        Finish(result, M_FDC_COMPARED);
    }
}

void ClockSyncC::OnDelay(unsigned instrument, unsigned controller, int handle)
{
    constexpr int once = 0;

    SDI::PositionC position;
    if (!TPI::Sensor()->GetPosition(static_cast<unsigned short>(handle), position)) {
        return;
    }
    const bool jumps = m_pDelays->Add(instrument, controller, position);
    if (m_pDelays->IsReference()) {
        m_record.WriteDriftToDatabase(m_timeBase.GetOffset());
        m_timeBase.Set(instrument, GMAT::Now());
    }
    if (jumps) {
        m_jumpTimer.Start(static_cast<unsigned>(m_pDelays->GetPeriod()), once);
    }
    ShowProgress(m_pDelays->GetCount());
    // Without IsStarted a configured number of 0 would end this in the first phase, before the
    // time base is set.
    if (m_pDelays->IsStarted() && m_pDelays->GetCount() >= m_pConfig->GetNumInitSync()) {
        // A copy, for Finish destroys the collector through Stop.
        const SyncResultT result = m_pDelays->GetResult();
        m_timeBase.ShiftTime(-result.m_iDelay - result.m_iDifference);
        m_bDelayMeasured = true;
        Finish(result, M_FDC_COMPARED_WITH_DELAY);
    }
}

void ClockSyncC::Finish(const SyncResultT& result, TextT message)
{
    Stop();
    m_bSynchronised = true;
    m_record.WriteSyncResults(result);
    if (m_pConfig->GetNumInitSync() != 0) {
        GUI::ShowInfoText(GUI::FormatText(AT_Feedcast, message, result.m_uStamps, result.m_iDifference,
                                          result.m_uDelays, result.m_iDelay, result.m_iScatter));
    }
    // Last, because the owner may start following measurements from inside this call and must find
    // the clocks marked as compared.
    m_done(true);
}

}  // namespace FDC
