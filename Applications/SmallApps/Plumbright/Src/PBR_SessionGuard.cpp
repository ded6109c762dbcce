/*
 * Keeps a record of the running session, so that automatic measuring can go on after the
 * instrument was cut off. Save writes reference, job, prism and point id with a state, and Close
 * marks the record as inactive. At the next start, SetApplication loads it and, if it was active
 * in state 1, asks whether to go on. Restore then sets the reference and starts the plumbing
 * controller, and PutInForce gives prism, height, point id and code back to the survey model.
 */
#include "PBR_SessionGuard.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "CPI_Record.h"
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

struct AutomaticT {
    bool m_bOn = false;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_bOn);
    }
};

/// Name and memory device of the job in use.
StringC GetJob()
{
    auto& jobs = *ABL::AppSystemInfoC::Instance();
    StringC device;
    // The device is part of the name, because jobs on two devices may be called the same: Site on
    // device 1 gives 1/Site.
    device.Format(L"%d/", static_cast<int>(jobs.GetJobDevice(ABL::AppSystemInfoC::JM_MeasJob)));
    return device + jobs.GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
}

}  // namespace

bool IsAutomaticStored()
{
    // As long as a session waits to be restored, the stored flag belongs to it and not to the
    // session that runs now. StoreAutomatic keeps its hands off the flag for the same reason.
    if (SessionGuard::Instance().IsWaiting()) {
        return false;
    }
    AutomaticT automatic;
    return CPI::LoadRecord(AT_AppId, AUTOMATIC_ARCHIVE, AUTOMATIC_VERSION, automatic) && automatic.m_bOn;
}

void StoreAutomatic(bool on)
{
    if (!SessionGuard::Instance().IsWaiting()) {
        VERIFY(CPI::StoreRecord(AT_AppId, AUTOMATIC_ARCHIVE, AUTOMATIC_VERSION, AutomaticT{on}));
    }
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

void SessionGuard::Load()
{
    CPI::LoadRecord(AT_AppId, SESSION_ARCHIVE, SESSION_VERSION, m_values);
    // An active record means that the session was not closed, and state 1 is what automatic
    // measuring saves. Active with state 0 is therefore not restored.
    m_bIsRestoring = m_values.m_bActive && m_values.m_uState == 1;
    // Set after the test above, which needs the loaded value. From here on the values stand for
    // the running session.
    m_values.m_bActive = true;
}

bool SessionGuard::Write()
{
    return CPI::StoreRecord(AT_AppId, SESSION_ARCHIVE, SESSION_VERSION, m_values);
}

void SessionGuard::SetApplication(Application* application)
{
    using MessageT = GUI::MessageDialogC;
    VERIFY(application != nullptr);
    Load();
    // A session of another job is not offered. It goes on waiting, so it can still be taken up
    // when its job is in use at a later start. A record without a job name is offered in any job.
    if (application == nullptr || !m_bIsRestoring || (!m_values.m_strJob.IsEmpty() && m_values.m_strJob != GetJob())) {
        return;
    }
    constexpr int secondsToAnswer = 10;  // without an answer it goes on
    const int answer =
        GUI::ShowMessageBox(MessageT::MT_Question, 999, StringC(AT_AppId, M_RESTORE_APP),
                            MessageT::MBR_Yes | MessageT::MBR_No, secondsToAnswer, MessageT::MBR_TimeOut);
    if (answer == MessageT::MBR_No) {
        // Cleared before StoreAutomatic, which writes nothing while a session is waiting.
        m_bIsRestoring = false;
        m_values.m_uState = 0;
        StoreAutomatic(false);
        VERIFY(Write());
    } else {
        Restore(*application);
    }
}

void SessionGuard::Restore(Application& application)
{
    TPI::InstrumentSetupC setup;
    // Without a station the session stays waiting and its record is not touched.
    if (!setup.Get()) {
        GUI::ShowInfoText(StringC(AT_AppId, M_PBR_NO_STATION));
        return;
    }
    m_bIsRestoring = false;  // from now on the running session is the one to keep
    // Starts from the station's position so that whatever a position holds besides its three
    // coordinates is filled in; the coordinates are then replaced by the stored ones.
    SDI::PositionC reference = setup.GetStationPosition();
    reference.SetEasting(m_values.m_dX);
    reference.SetNorthing(m_values.m_dY);
    reference.SetHeight(m_values.m_dZ);
    application.GetAppModel()->SetReference(m_values.m_strReferenceId, reference);
    application.GetAppModel()->SetReferenceKind(m_values.m_iReferenceKind, m_values.m_iReferenceRecord);
    // Comes last, so that the controller finds the reference in the model when it starts.
    application.RunController(Application::CID_VerticalPlumb);
}

void SessionGuard::PutInForce(TBL::SurveyModelC& survey) const
{
    TPI::MeasDataC config = survey.GetMeasConfig();
    config.SetReflector(m_values.m_strPrism.c_str());
    config.SetReflectorHeight(m_values.m_fPrismHeight, TPI::MeasDataC::DS_UserSpecified);
    survey.SetMeasConfig(config, false, true);
    // An empty stored id would wipe out the one the survey model has. The code is set even when
    // empty, since having no code is a valid state to return to.
    if (!m_values.m_strPointId.IsEmpty()) {
        survey.SetPointId(m_values.m_strPointId);
    }
    survey.SetCode(m_values.m_strCode);
}

void SessionGuard::Save(int state, const AppModel& model)
{
    // A waiting session gives way to automatic measuring alone; saving in another state would
    // overwrite what may still be restored.
    if (m_bIsRestoring && state != 1) {
        return;
    }
    m_bIsRestoring = false;
    const TPI::MeasDataC config = model.GetSurveyModel()->GetMeasConfig();
    const SDI::PositionC& reference = model.GetReferencePosition();
    m_values = {.m_bActive = true,
                .m_uState = static_cast<unsigned short>(state),
                .m_strReferenceId = model.GetReferenceId(),
                .m_dX = reference.GetEasting(),
                .m_dY = reference.GetNorthing(),
                .m_dZ = reference.GetHeight(),
                .m_iReferenceKind = model.GetReferenceKind(),
                .m_iReferenceRecord = model.GetReferenceRecordId(),
                .m_strJob = GetJob(),
                .m_fPrismHeight = config.GetReflectorHeight(),
                .m_strPrism = config.GetReflectorName(),
                .m_strPointId = model.GetSurveyModel()->GetPointId(),
                .m_strCode = model.GetSurveyModel()->GetCodeName()};
    VERIFY(Write());
}

void SessionGuard::Close()
{
    // A waiting session keeps its active mark in the record, so that the next start can offer it
    // again.
    if (m_bIsRestoring) {
        return;
    }
    m_values.m_bActive = false;
    m_values.m_uState = 0;
    VERIFY(Write());
    // The stored record is inactive now, but the values in memory turn back to active, as Load
    // leaves them, for whatever this run writes next.
    m_values.m_bActive = true;
}

}  // namespace PBR
