/*
 * Sends the results of each measuring cycle without an operator and retries what didn't get
 * through. SendCycle queues a cycle, and Send writes it into the cache folder before the
 * CloudUploader tries it, which lists it there if it fails. RunUploadSilent and the timer's
 * SendByItself later work off that list through SendWaiting, each with its own time limit. These
 * paths share m_dNextAttempt and m_dNextWithRefused, which decide when a try is due.
 * InitCloudUploader has to come first, since SendCycle does nothing without an active service.
 */
#include "FWT_CycleUpload.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_File.h"
#include "API_Log.h"
#include "FWT_CloudLogin.h"
#include "FWT_Exporter.h"
#include "FWT_ShowMessage.h"
#include "FWT_Texts.h"
#include "FWT_UploadController.h"
#include "FWT_VigiluxCloud.h"
#include "GMAT_DateTime.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "UTLEx_TimeSpan.h"

#include <algorithm>
#include <chrono>
#include <utility>

namespace FWT {
namespace {

constexpr int MEMORY = ABL::AppSystemInfoC::eInternalMemory;
constexpr double ONE_DAY = 1.0;
// Date-times count in days, so this is five minutes.
constexpr double PAUSE = 300.0 / 86400.0;  ///< after a failure
constexpr unsigned QUARTER_HOUR = 900'000;

/// Also when the clock was set back since.
bool IsDue(double time, double pause)
{
    const double now = GMAT::Now();
    // A time is set at most one pause ahead, so anything beyond that means the clock went back. A
    // failure at 12:00 sets 12:05; with the clock then put back to 11:00, 12:05 is later than
    // 11:05 and the try is due at once.
    return now >= time || time > now + pause;
}

StringC GetErrorText(Internet::Errors error)
{
    switch (error) {
        case Internet::E_CanNotStartSession:
            return StringC(AT_AppId, M_FWT_INET_UNABLE);
        case Internet::E_CanNotConnectToServer:
        case Internet::E_CanNotOpenSendRequest:
            return StringC(AT_AppId, M_FWT_SERVER_UNABLE);
        case Internet::E_CertificateRefused:
            return StringC(AT_AppId, M_FWT_CERTIFICATE_REFUSED);
        case Internet::E_IncorrectUserOrPassword:
            return StringC(AT_AppId, M_FWT_WRONG_USER_PASS);
        case Internet::E_FileRefused:
            return StringC(AT_AppId, M_FWT_FILE_REFUSED);
        default:
            return StringC(AT_AppId, M_FWT_ERROR_UPLOADING);
    }
}

}  // namespace

// Without isStationFree the timer still runs but sends nothing, as SendByItself needs a yes from
// it.
CycleUpload::CycleUpload(std::function<bool()> isStationFree)
    : m_isStationFree(std::move(isStationFree)), m_timerObserver([this](int, int) { SendByItself(); })
{
    m_timerObserver.Attach(m_timer.GetSubject());
    m_timer.Start(QUARTER_HOUR, QUARTER_HOUR);
}

void CycleUpload::InitCloudUploader()
{
    const StringC folder = IO::Path::Combine(IO::Utils::ComposePath(MEMORY, IO::F_Data), "OptMonitoring");
    if (m_uploader.SetCacheFolder(folder)) {
        m_uploader.ReadIndexFile();
    }
    m_uploader.ClearServices();
    const auto service = std::make_shared<VigiluxCloud>();
    if (bool autoSend = false; UploadController::SetupCloudService(service, autoSend)) {
        service->SetUnattended();
        // With autoSend off the service is known but not active: new cycles aren't sent, yet
        // RunUploadSilent can still deliver files that wait.
        m_uploader.AddService(service, autoSend);
    }
    m_uploader.ListForgottenFiles();
}

void CycleUpload::SendCycle(const std::shared_ptr<PositionSet>& set)
{
    if (m_uploader.ActiveServicesCount() == 0) {
        return;
    }
    const GUI::BusyIndicatorC busy;
    GUI::ShowInfoText(StringC(AT_AppId, I_FWT_UPLOADING_TO_CLOUD));
    m_cycles.push_back({Exporter::MakeFileName(), Exporter::MakeSetText(set), VigiluxCloud::DescribeJob()});
    // Noted before the try, so it tells when sending was last begun, not that it succeeded.
    CloudLogin().WriteLastCloudSend(GMAT::Now());
    // Oldest first. A cycle that can be neither written nor sent stays in front and is tried again
    // with the next one.
    while (!m_cycles.empty() && Send(m_cycles.front())) {
        m_cycles.pop_front();
    }
}

/// True when it is sent, or lies where the next start looks for it.
bool CycleUpload::Send(const CycleT& cycle)
{
    const StringC kept = m_uploader.GetKeptPath(cycle.m_strFileName);
    // Written before it is sent, so that a restart in between leaves a file for
    // ListForgottenFiles. Only when that fails is it sent from memory, and false then keeps it in
    // m_cycles.
    if (!API::WriteWholeFile(kept, cycle.m_strText)) {
        return m_uploader.SendTextToActiveServices(cycle.m_strFileName, cycle.m_strText, cycle.m_job);
    }
    if (m_uploader.SendFileToActiveServices(kept, cycle.m_job)) {
        VERIFY(IO::File::Delete(kept));
        // Just the first success after a refusal makes the refused files due again. Doing so after
        // each success would offer them anew with every cycle.
        if (std::exchange(m_bRefusing, false)) {
            m_dNextWithRefused = 0.0;
        }
    } else if (m_uploader.GetError() == Internet::E_FileRefused) {
        m_bRefusing = true;
    } else if (m_uploader.GetError() == Internet::E_CanNotOpenSendRequest) {
        m_dNextAttempt = GMAT::Now() + PAUSE;
    }
    return true;
}

bool CycleUpload::IsAttemptDue() const
{
    // If nothing but refused files wait, no try is due until their daily turn.
    return IsDue(m_dNextAttempt, PAUSE) && m_uploader.HasFilesToSend(IsDue(m_dNextWithRefused, ONE_DAY));
}

void CycleUpload::RunUploadSilent(double nextRound)
{
    constexpr long mostSeconds = 60;
    if (!IsAttemptDue()) {
        return;
    }
    const double left = nextRound - GMAT::Now();
    API::Log(LOG, 4, "AP.RunUploadSilent...");
    GUI::ShowInfoText(StringC(AT_AppId, I_FWT_UPLOADING_TO_CLOUD));
    // With 20 seconds left it gets 20, with ten minutes 60, and with less than a second still 1. A
    // nextRound of 0 or in the past gives the full 60.
    if (!SendWaiting(left > 0.0 ? std::clamp(UTLEx::DaysToSeconds(left), 1L, mostSeconds) : mostSeconds)) {
        GUI::ShowInfoText(GetErrorText(m_uploader.GetError()));
    }
}

/// A service that falls silent over a file holds up the screen for half a minute, whatever was meant.
void CycleUpload::SendByItself()
{
    constexpr int mostSeconds = 5;
    constexpr unsigned hour = 3'600'000;
    const bool isWanted = m_uploader.ActiveServicesCount() > 0 && IsAttemptDue();
    if (isWanted && m_isStationFree && m_isStationFree() && !SendWaiting(mostSeconds) &&
        m_uploader.GetError() == Internet::E_CanNotOpenSendRequest) {
        // Other failures leave the timer in its quarter-hour rhythm.
        m_timer.Start(hour, QUARTER_HOUR);
    }
}

/// A service that refused a file is asked again once a day, and when it takes rounds again: it may have been the
/// service's own fault.
bool CycleUpload::SendWaiting(long mostSeconds)
{
    using ClockT = std::chrono::steady_clock;
    const GUI::BusyIndicatorC busy;
    const ClockT::time_point end = ClockT::now() + std::chrono::seconds(mostSeconds);
    const bool withRefused = IsDue(m_dNextWithRefused, ONE_DAY);
    if (withRefused) {
        // Set before the round and whatever its outcome, so that refused files don't come up again
        // in the next one.
        m_dNextWithRefused = GMAT::Now() + ONE_DAY;
    }
    const bool isSent = m_uploader.ProcessCacheFolder([end] { return ClockT::now() >= end; }, withRefused);
    if (!isSent) {
        // Holds back RunUploadSilent and the timer alike, but not SendCycle, which tries new
        // cycles regardless.
        m_dNextAttempt = GMAT::Now() + PAUSE;
    }
    return isSent;
}

void ShowUploadError(Internet::Errors error)
{
    constexpr unsigned number = 8006;
    ShowMessage(GUI::MessageDialogC::MT_Warning, number, GetErrorText(error), GUI::MessageDialogC::MBR_Ok);
}

}  // namespace FWT
