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

#include <chrono>

namespace FWT {
namespace {

constexpr int MEMORY = ABL::AppSystemInfoC::eInternalMemory;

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
        default:
            return StringC(AT_AppId, M_FWT_ERROR_UPLOADING);
    }
}

}  // namespace

void CycleUpload::InitCloudUploader()
{
    const StringC folder = IO::Path::Combine(IO::Utils::ComposePath(MEMORY, IO::F_Data), "OptMonitoring");
    if (m_uploader.SetCacheFolder(folder)) {
        m_uploader.ReadIndexFile();
    }
    m_uploader.ClearServices();
    const auto service = std::make_shared<VigiluxCloud>();
    if (bool autoSend = false; UploadController::SetupCloudService(service, autoSend)) {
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
    CloudLogin().WriteLastCloudSend(GMAT::Now());
    while (!m_cycles.empty() && Send(m_cycles.front())) {
        m_cycles.pop_front();
    }
}

/// True when it is sent, or lies where the next start looks for it.
bool CycleUpload::Send(const CycleT& cycle)
{
    const StringC kept = m_uploader.GetKeptPath(cycle.m_strFileName);
    if (!API::WriteWholeFile(kept, cycle.m_strText)) {
        return m_uploader.SendTextToActiveServices(cycle.m_strFileName, cycle.m_strText, cycle.m_job);
    }
    if (m_uploader.SendFileToActiveServices(kept, cycle.m_job)) {
        VERIFY(IO::File::Delete(kept));
    }
    return true;
}

void CycleUpload::RunUploadSilent()
{
    using ClockT = std::chrono::steady_clock;
    constexpr std::chrono::seconds most{60};
    constexpr double pause = 300.0 / 86400.0;
    const double now = GMAT::Now();
    const bool isTooSoon = now < m_dNextAttempt && m_dNextAttempt <= now + pause;  // the clock may have been set back
    if (!m_uploader.HasPendingFiles() || isTooSoon) {
        return;
    }
    API::Log(LOG, 4, "AP.RunUploadSilent...");
    const GUI::BusyIndicatorC busy;
    GUI::ShowInfoText(StringC(AT_AppId, I_FWT_UPLOADING_TO_CLOUD));
    const ClockT::time_point end = ClockT::now() + most;
    if (!m_uploader.ProcessCacheFolder([end] { return ClockT::now() >= end; })) {
        m_dNextAttempt = now + pause;
        GUI::ShowInfoText(GetErrorText(m_uploader.GetError()));
    }
}

void ShowUploadError(Internet::Errors error)
{
    constexpr unsigned number = 8006;
    ShowMessage(GUI::MessageDialogC::MT_Warning, number, GetErrorText(error), GUI::MessageDialogC::MBR_Ok);
}

}  // namespace FWT
