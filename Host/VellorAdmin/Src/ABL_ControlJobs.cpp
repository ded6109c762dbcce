#include "ABL_ControlJobs.h"

#include "ABL_DatabaseListIterator.h"
#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabaseInfo.h"
#include "ODM_DbJob.h"

#include <map>
#include <optional>

namespace ABL {
namespace {

using JobsT = AppSystemInfoC;
using JobIdT = JobsT::JobIdT;
using ControlJobsT = std::map<JobIdT, JobIdT>;  ///< by the job that is measured into

constexpr int ARCHIVE = 1405;
constexpr int FORMER_ARCHIVE = 1404;  ///< lacks jobs from before it, and often the one in use

/// Nothing before the first choice was kept.
std::optional<ControlJobsT> Load(int number = ARCHIVE)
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
    ControlJobsT jobs;
    for (JobIdT job, control; read(job) && read(control);) {
        jobs[job] = control;
    }
    return jobs;
}

void Store(const ControlJobsT& jobs)
{
    CPI::SystemArchiveC archive(0, ARCHIVE);
    for (const auto& [job, control] : jobs) {
        for (const auto& [name, device] : {job, control}) {
            archive.Write(name);
            archive.Write(static_cast<int>(device));
        }
    }
    archive.Store();  // else the former choice holds
}

void Keep(const JobIdT& job, const JobIdT& control)
{
    if (!job.m_strName.IsEmpty()) {
        ControlJobsT jobs = Load().value_or(ControlJobsT());
        jobs[job] = control;
        Store(jobs);
    }
}

/// Jobs from before each had its own go on with the one that served them all.
void KeepFormer()
{
    const JobIdT control = JobsT::Instance()->GetJobId(JobsT::JM_DataJob);
    ControlJobsT jobs = Load(FORMER_ARCHIVE).value_or(ControlJobsT());
    if (!control.m_strName.IsEmpty() && control != JobsT::Instance()->GetJobId(JobsT::JM_MeasJob)) {
        DatabaseListIteratorC all(~0U, ODM::DbJobC::SK_Survey);
        for (bool more = !all.IsEmpty(); more; more = all.Advance()) {
            jobs.emplace(JobIdT{all.GetInfo()->GetJobName(), all.GetDevice()}, control);
        }
    }
    Store(jobs);
}

bool IsCardOut(const JobIdT& job)
{
    StringC folder;
    return CPI::Sensor()->GetPath(job.m_eDevice, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK;
}

void TakeUp()
{
    const JobIdT job = JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
    const JobIdT control = ControlJobsC::FindFor(job);
    if (!JobsT::Instance()->ActivateJob(control, JobsT::JM_DataJob)) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_NotOpened, control.m_strName));
        JobsT::Instance()->ActivateJob(job, JobsT::JM_DataJob);
        if (IsCardOut(control)) {
            Keep(job, control);  // for the time when its card is back
        }
    }
}

}  // namespace

ControlJobsC::ControlJobsC()
    : m_jobObserver([](int event, int mode) {
          if (event == JobsT::EV_JobChanged && mode == JobsT::JM_MeasJob) {
              TakeUp();
          } else if (event == JobsT::EV_JobChanged && mode == JobsT::JM_DataJob) {
              const JobIdT job = JobsT::Instance()->GetJobId(JobsT::JM_MeasJob);
              const JobIdT control = JobsT::Instance()->GetJobId(JobsT::JM_DataJob);
              // While its card is out, lists have none to choose: that says nothing.
              if (!control.m_strName.IsEmpty() || !IsCardOut(FindFor(job))) {
                  Keep(job, control);
              }
          }
      })
{
    if (!Load()) {
        KeepFormer();
    }
    m_jobObserver.Attach(JobsT::Instance()->GetSubject());
    const JobIdT control = FindFor(JobsT::Instance()->GetJobId(JobsT::JM_MeasJob));
    if (JobsT::Instance()->GetJobId(JobsT::JM_DataJob) != control) {  // one whose card is out opens when it is back
        TakeUp();
    }
}

JobIdT ControlJobsC::FindFor(const JobIdT& job)
{
    const ControlJobsT jobs = Load().value_or(ControlJobsT());
    const auto chosen = jobs.find(job);
    return chosen != jobs.end() ? chosen->second : job;
}

}  // namespace ABL
