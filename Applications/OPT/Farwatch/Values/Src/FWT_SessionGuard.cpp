/*
 * Keeps a record of what the application is doing, so that it can go on after a restart. Load
 * reads it and begins restoring if it is still marked as running. Until EndRestoring or Decline,
 * values change in memory only; afterwards each setter of a value stores the whole record.
 * CloseSession takes the mark away and ends storing until the next Load. Unfinished work of
 * another job is set aside and stays in the archive until the job in use has work of its own.
 */
#include "FWT_SessionGuard.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "CPI_Record.h"
#include "CPI_SystemArchive.h"
#include "FWT_JobInUse.h"
#include "FWT_Texts.h"
#include "GMAT_DateTime.h"
#include "OS_Clock.h"

namespace FWT {
namespace {

constexpr int SESSION_ARCHIVE = 1;
constexpr unsigned SESSION_VERSION = 3;

}  // namespace

StringC FormatLogTime(double dateTime)
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(dateTime, year, month, day, hour, minute, second);
    StringC text;
    // The width of 5 includes the point and the decimals: 7.5 seconds become 07.50.
    text.Format(L"%04ld-%02ld-%02ldT%02ld:%02ld:%05.2f", year, month, day, hour, minute, second);
    return text;
}

/// All values in the order of the archive.
template <class VisitT>
bool SessionGuard::ValuesT::Visit(VisitT visit)
{
    // The first value that the visitor refuses ends the visit, and those after it are not reached.
    return visit(m_bRunning) && visit(m_uAppState) && visit(m_uStartTransaction) && visit(m_strActiveSet) &&
           visit(m_uMeasuringState) && visit(m_strBackupPath) && visit(m_iLastMessage) && visit(m_dResectionWakeUp) &&
           visit(m_dMonitoringWakeUp) && visit(m_strJob) && visit(m_bSetupFailed);
}

bool SessionGuard::ValuesT::IsRunUnderWay() const
{
    // States from MS_Measuring upwards count as a run. Between measurements a wake-up time above 0
    // tells that one is still going on.
    return m_uMeasuringState >= MS_Measuring || m_dMonitoringWakeUp > 0.0;
}

/// Station setups go on between runs, for years.
bool SessionGuard::ValuesT::IsWorkUnderWay() const
{
    return IsRunUnderWay() || m_dResectionWakeUp > 0.0;
}

SessionGuard* SessionGuard::Instance()
{
    static SessionGuard guard;
    return &guard;
}

void SessionGuard::Load()
{
    CPI::LoadRecord<CPI::SystemArchiveC>(AT_AppId, SESSION_ARCHIVE, SESSION_VERSION, m_values);
    m_ofOtherJob.reset();
    if (m_values.IsWorkUnderWay() && !m_values.m_strJob.IsEmpty() && m_values.m_strJob != GetJobInUse()) {
        // Fresh values take their place, so that the work of another job is not resumed in this
        // one.
        m_ofOtherJob = std::exchange(m_values, ValuesT());
    }
    // Has to be read before the mark is set below, or every start would look like an interrupted
    // session.
    m_bIsRestoring = m_values.m_bRunning;
    if (m_bIsRestoring && m_values.IsRunUnderWay()) {
        OS::ClockC::Get().HoldLocalOffset(true);  // its times are those of its beginning
    }
    m_values.m_bRunning = true;
    m_bLoaded = true;
    m_pController = nullptr;
}

void SessionGuard::Save()
{
    // While restoring, the archive keeps the interrupted session, so it is still there if the
    // program ends again meanwhile. Before Load, there is nothing read that could be stored.
    if (m_bIsRestoring || !m_bLoaded) {
        return;
    }
    m_values.m_strJob = GetJobInUse();
    // Work of this job replaces the other one's, which is given up here.
    if (m_values.IsWorkUnderWay() && m_ofOtherJob) {
        m_ofOtherJob.reset();
        OS::ClockC::Get().HoldLocalOffset(false);  // that of the other work
    }
    // As long as the other work is kept, it is written again unchanged, and the values of this job
    // stay in memory.
    const ValuesT& kept = m_ofOtherJob ? *m_ofOtherJob : m_values;
    m_bKept = CPI::StoreRecord<CPI::SystemArchiveC>(AT_AppId, SESSION_ARCHIVE, SESSION_VERSION, kept);
    if (!m_bKept) {
        API::Log(LOG, 6, "The session is not stored");
    }
    if (!m_ofOtherJob) {
        OS::ClockC::Get().HoldLocalOffset(m_values.IsRunUnderWay());
    }
}

void SessionGuard::EndRestoring()
{
    // Has to come before Save, which does nothing while restoring.
    m_bIsRestoring = false;
    m_pController = nullptr;
    Save();
}

void SessionGuard::Decline()
{
    // With no wake-up and no measuring state, no work is under way, so Save leaves the work of
    // another job in the archive.
    m_values.m_dMonitoringWakeUp = m_values.m_dResectionWakeUp = 0.0;
    m_values.m_uMeasuringState = MS_None;
    EndRestoring();
}

void SessionGuard::CloseSession()
{
    if (!m_bLoaded) {
        return;
    }
    // The mark has to go before Decline, which stores it, and m_bLoaded after it, because Save
    // needs that.
    m_values.m_bRunning = false;
    Decline();
    m_bLoaded = false;
}

void SessionGuard::SetAppState(int state)
{
    API::Log(LOG, 3, "SG.SetAppState(%d)", state);
    m_values.m_uAppState = static_cast<unsigned short>(state);
    Save();
}

void SessionGuard::SetMeasuringState(int state)
{
    API::Log(LOG, 3, "SG.SetMeasuringState(%d)", state);
    m_values.m_uMeasuringState = static_cast<unsigned short>(state);
    Save();
}

void SessionGuard::SetMeasuringState(int state, double wakeUp)
{
    // Set before the other overload is called, so that one Save stores the time and the state
    // together.
    m_values.m_dMonitoringWakeUp = wakeUp;
    API::Log(LOG, 3, "SG.Set monitoring wakeup %S", FormatLogTime(wakeUp));
    SetMeasuringState(state);
}

void SessionGuard::SetActiveSet(const StringC& name)
{
    m_values.m_strActiveSet = name;
    Save();
}

void SessionGuard::SetResectionWakeUp(double dateTime)
{
    m_values.m_dResectionWakeUp = dateTime;
    API::Log(LOG, 3, "SG.Set resection wakeup %S", FormatLogTime(dateTime));
    Save();
}

void SessionGuard::SetSetupFailed(bool failed)
{
    m_values.m_bSetupFailed = failed;
    Save();
}

void SessionGuard::SetStartTransaction(unsigned short id)
{
    m_values.m_uStartTransaction = id;
    Save();
}

void SessionGuard::SetBackupPath(const StringC& path)
{
    // The last message belongs to the path: another path starts at 0 again, while the same one
    // keeps its position.
    if (path != m_values.m_strBackupPath) {
        m_values.m_strBackupPath = path;
        m_values.m_iLastMessage = 0;
    }
    Save();
}

void SessionGuard::SetLastMessage(long long position)
{
    // What the interrupted session had reached must not be overwritten while it is being restored.
    if (!m_bIsRestoring) {
        m_values.m_iLastMessage = position;
        Save();
    }
}

void SessionGuard::SetRemoteController(GUI::ControllerC* controller)
{
    if (m_bIsRestoring && VERIFY(controller != nullptr)) {
        // Set before the notification, which carries only its kind and not the controller.
        m_pController = controller;
        m_subject.Notify(NT_RemoteController);
    }
}

void SessionGuard::SetMonitoringMeasController(GUI::ControllerC* controller)
{
    if (m_bIsRestoring && VERIFY(controller != nullptr)) {
        m_pController = controller;
        m_subject.Post(NT_MonitoringController);  // it is still coming up
    }
}

}  // namespace FWT
