#include "ABL_ControlJobs.h"

#include "ABL_ApplicationManager.h"
#include "ABL_DatabaseListIterator.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbJob.h"

#include <algorithm>
#include <map>
#include <optional>

namespace ABL {
namespace {

using JobsT = AppSystemInfoC;
using JobIdT = JobsT::JobIdT;
using ModeT = JobsT::JobModeT;
using ChosenT = std::map<JobIdT, JobIdT>;  ///< by the job that is measured into

constexpr ModeT MODES[] = {JobsT::JM_DataJob, JobsT::JM_DtmJob, JobsT::JM_RoadJob, JobsT::JM_RailJob,
                           JobsT::JM_TunnelJob};
constexpr int ARCHIVE = 1405;         ///< of control jobs; the others follow in the order of their modes
constexpr int FORMER_ARCHIVE = 1404;  ///< lacks jobs from before it, and often the one in use

int GetArchive(ModeT mode)
{
    return ARCHIVE + mode - JobsT::JM_DataJob;
}

/// Nothing before the first choice was kept.
std::optional<ChosenT> Load(int number)
{
    CPI::SystemArchiveC archive(0, number);
    if (!archive.Load()) {
        return std::nullopt;
    }
    const auto read = [&archive](JobIdT& job) {
        int device = 0;
        const bool isRead = archive.Read(job.m_strName) && archive.Read(device);
        job.m_eDevice = static_cast<JobsT::eDevicesT>(device);
        return isRead;
    };
    ChosenT jobs;
    for (JobIdT job, chosen; read(job) && read(chosen);) {
        jobs[job] = chosen;
    }
    return jobs;
}

void Store(const ChosenT& jobs, ModeT mode)
{
    CPI::SystemArchiveC archive(0, GetArchive(mode));
    for (const auto& [job, chosen] : jobs) {
        for (const auto& [name, device] : {job, chosen}) {
            archive.Write(name);
            archive.Write(static_cast<int>(device));
        }
    }
    archive.Store();  // else the former choice holds
}

void Keep(const JobIdT& job, const JobIdT& chosen, ModeT mode)
{
    if (!job.m_strName.IsEmpty()) {
        ChosenT jobs = Load(GetArchive(mode)).value_or(ChosenT());
        jobs[job] = chosen;
        Store(jobs, mode);
    }
}

/// Jobs from before each had its own go on with the one that served them all.
void KeepFormer(ModeT mode)
{
    const JobIdT chosen = JobsT::Instance()->GetJobId(mode);
    const bool isControl = mode == JobsT::JM_DataJob;
    ChosenT jobs = isControl ? Load(FORMER_ARCHIVE).value_or(ChosenT()) : ChosenT();
    const bool servesItself = isControl && chosen == JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
    if (!chosen.m_strName.IsEmpty() && !servesItself) {
        DatabaseListIteratorC all(~0U, ODM::DbJobC::SK_Survey);
        for (bool more = !all.IsEmpty(); more; more = all.Advance()) {
            jobs.emplace(JobIdT{all.GetInfo()->GetJobName(), all.GetDevice()}, chosen);
        }
    }
    Store(jobs, mode);
    if (!isControl) {
        Keep(JobsT::Instance()->GetJobId(JobsT::JM_MeasJob), chosen, mode);  // also that it has none
    }
}

bool IsCardOut(const JobIdT& job)
{
    StringC folder;
    return CPI::Sensor()->GetPath(job.m_eDevice, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK;
}

void TakeUp(ModeT mode)
{
    const JobIdT job = JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
    const JobIdT chosen = ControlJobsC::FindFor(job, mode);
    const bool isControl = mode == JobsT::JM_DataJob;
    if (!isControl && chosen == JobsT::Instance()->GetJobId(mode)) {
        Keep(job, chosen, mode);  // another choice in another job is none for this one
    } else if (!JobsT::Instance()->ActivateJob(chosen, mode)) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_NotOpened, chosen.m_strName));
        JobsT::Instance()->ActivateJob(isControl ? job : JobIdT(), mode);
        // For the time when its card is back. One that is gone is told of once.
        Keep(job, IsCardOut(chosen) ? chosen : JobsT::Instance()->GetJobId(mode), mode);
    }
}

void OnJobChanged(ModeT mode)
{
    if (mode == JobsT::JM_MeasJob) {
        std::ranges::for_each(MODES, TakeUp);
        return;
    }
    const JobIdT job = JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
    const JobIdT chosen = JobsT::Instance()->GetJobId(mode);
    // While its card is out, lists have none to choose: that says nothing.
    if (!chosen.m_strName.IsEmpty() || !IsCardOut(ControlJobsC::FindFor(job, mode))) {
        Keep(job, chosen, mode);
    }
}

/// A card may be back with what was missing.
void TakeUpMissing()
{
    const JobIdT job = JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
    for (const ModeT mode : MODES) {
        if (const JobIdT chosen = ControlJobsC::FindFor(job, mode); chosen != JobsT::Instance()->GetJobId(mode)) {
            JobsT::Instance()->ActivateJob(chosen, mode);
        }
    }
}

}  // namespace

ControlJobsC::ControlJobsC()
    : m_jobObserver([](int event, int mode) {
          if (event == JobsT::EV_JobChanged) {
              OnJobChanged(static_cast<ModeT>(mode));
          }
      }),
      m_cardObserver([](int event, int) {
          if (event == ApplicationManagerC::AE_JobDataChanged) {
              TakeUpMissing();
          }
      })
{
    for (const ModeT mode : MODES) {
        if (!Load(GetArchive(mode))) {
            KeepFormer(mode);
        }
    }
    m_jobObserver.Attach(JobsT::Instance()->GetSubject());
    m_cardObserver.Attach(ApplicationManagerC::Instance()->GetSubject());
    for (const ModeT mode : MODES) {
        const JobIdT chosen = FindFor(JobsT::Instance()->GetJobId(JobsT::JM_MeasJob), mode);
        if (JobsT::Instance()->GetJobId(mode) != chosen) {  // one whose card is out opens when it is back
            TakeUp(mode);
        }
    }
}

JobIdT ControlJobsC::FindFor(const JobIdT& job, ModeT mode)
{
    const ChosenT jobs = Load(GetArchive(mode)).value_or(ChosenT());
    const auto chosen = jobs.find(job);
    if (chosen != jobs.end()) {
        return chosen->second;
    }
    return mode == JobsT::JM_DataJob ? job : JobsT::Instance()->GetJobId(mode);
}

void ControlJobsC::Forget(const JobIdT& job)
{
    for (const ModeT mode : MODES) {
        if (std::optional<ChosenT> jobs = Load(GetArchive(mode)); jobs && jobs->erase(job) > 0) {
            Store(*jobs, mode);
        }
    }
}

}  // namespace ABL
