#include "PBR_SessionGuard.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "PBR_Application.h"
#include "PBR_Models.h"
#include "PBR_Tokens.h"
#include "TPI_InstrumentSetup.h"

namespace PBR {
namespace {

constexpr int SESSION_ARCHIVE = 5;
constexpr unsigned SESSION_VERSION = 1;
constexpr int AUTOMATIC_ARCHIVE = 2;
constexpr unsigned AUTOMATIC_VERSION = 99;

bool LoadArchive(CPI::ArchiveC& archive, unsigned version)
{
    unsigned stored = 0;
    return archive.Load() && archive.GetVersionNumber(&stored) && stored == version;
}

/// Name and memory device of the job in use.
StringC GetJob()
{
    auto& jobs = *ABL::AppSystemInfoC::Instance();
    StringC device;
    device.Format(L"%d/", static_cast<int>(jobs.GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob)));
    return device + jobs.GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
}

}  // namespace

bool IsAutomaticStored()
{
    if (SessionGuard::Instance().IsWaiting()) {
        return false;
    }
    CPI::ConfigSetArchiveC archive(AT_AppId, AUTOMATIC_ARCHIVE);
    bool on = false;
    return LoadArchive(archive, AUTOMATIC_VERSION) && archive.Read(on) && on;
}

void StoreAutomatic(bool on)
{
    if (SessionGuard::Instance().IsWaiting()) {
        return;
    }
    CPI::ConfigSetArchiveC archive(AT_AppId, AUTOMATIC_ARCHIVE);
    archive.SetVersionNumber(AUTOMATIC_VERSION);
    archive.Write(on);
    VERIFY(archive.Store());
}

SessionGuard& SessionGuard::Instance()
{
    static SessionGuard guard;
    return guard;
}

SessionGuard::SessionGuard()
{
    Load();
}

/// Each value once, in the order of the record. The last three are missing in those of earlier versions.
template <class VisitT>
bool SessionGuard::Visit(VisitT visit)
{
    auto state = static_cast<unsigned short>(m_iState);
    const bool isWhole = visit(m_bActive) && visit(state) && visit(m_strReferenceId) && visit(m_dX) && visit(m_dY) &&
                         visit(m_dZ) && visit(m_iReferenceKind) && visit(m_iReferenceRecord);
    m_iState = state;
    visit(m_strJob);
    visit(m_fPrismHeight);
    visit(m_strPrism);
    return isWhole;
}

void SessionGuard::Load()
{
    CPI::ConfigSetArchiveC archive(AT_AppId, SESSION_ARCHIVE);
    m_iState = 0;
    m_strJob = {};
    m_fPrismHeight = 0.0F;
    m_strPrism = {};
    m_bIsRestoring = LoadArchive(archive, SESSION_VERSION) &&
                     Visit([&archive](auto& value) { return archive.Read(value); }) && m_bActive && m_iState == 1;
    m_bActive = true;
}

bool SessionGuard::Write()
{
    CPI::ConfigSetArchiveC archive(AT_AppId, SESSION_ARCHIVE);
    archive.SetVersionNumber(SESSION_VERSION);
    Visit([&archive](const auto& value) { return archive.Write(value); });
    return archive.Store();
}

void SessionGuard::SetApplication(Application* application)
{
    using MessageT = GUI::MessageDialogC;
    VERIFY(application != nullptr);
    Load();
    if (application == nullptr || !m_bIsRestoring || (!m_strJob.IsEmpty() && m_strJob != GetJob())) {
        return;
    }
    constexpr int secondsToAnswer = 10;  // without an answer it goes on
    const int answer =
        GUI::ShowMessageBox(MessageT::MT_Question, 999, StringC(AT_AppId, M_RESTORE_APP),
                            MessageT::MBR_Yes | MessageT::MBR_No, secondsToAnswer, MessageT::MBR_TimeOut);
    if (answer == MessageT::MBR_No) {
        m_bIsRestoring = false;
        m_iState = 0;
        StoreAutomatic(false);
        VERIFY(Write());
    } else {
        Restore(*application);
    }
}

void SessionGuard::Restore(Application& application)
{
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PBR_NO_STATION));
        return;
    }
    m_bIsRestoring = false;  // from now on the running session is the one to keep
    SDI::PositionC reference = setup.GetStationPosition();
    reference.SetEasting(m_dX);
    reference.SetNorthing(m_dY);
    reference.SetHeight(m_dZ);
    application.GetAppModel()->SetReference(m_strReferenceId, reference);
    application.GetAppModel()->SetReferenceKind(m_iReferenceKind, m_iReferenceRecord);
    application.RunController(Application::CID_VerticalPlumb);
}

void SessionGuard::PutPrismInForce(TBL::SurveyModelC& survey) const
{
    TPI::MeasDataC config = survey.GetMeasConfig();
    config.SetReflector(m_strPrism.c_str());
    config.SetReflectorHeight(m_fPrismHeight, TPI::MeasDataC::DS_UserSpecified);
    survey.SetMeasConfig(config, false, true);
}

void SessionGuard::Save(int state, const AppModel& model)
{
    if (m_bIsRestoring && state != 1) {
        return;
    }
    m_bIsRestoring = false;
    m_strJob = GetJob();
    const TPI::MeasDataC config = model.GetSurveyModel()->GetMeasConfig();
    m_fPrismHeight = config.GetReflectorHeight();
    m_strPrism = config.GetReflectorName();
    m_iState = state;
    m_strReferenceId = model.GetReferenceId();
    m_dX = model.GetReferencePosition().GetEasting();
    m_dY = model.GetReferencePosition().GetNorthing();
    m_dZ = model.GetReferencePosition().GetHeight();
    m_iReferenceKind = model.GetReferenceKind();
    m_iReferenceRecord = model.GetReferenceRecordId();
    VERIFY(Write());
}

void SessionGuard::Close()
{
    if (m_bIsRestoring) {
        return;
    }
    m_bActive = false;
    m_iState = 0;
    VERIFY(Write());
    m_bActive = true;
}

}  // namespace PBR
