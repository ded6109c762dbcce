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
using ControlJobsT = std::map<JobKeyT, JobKeyT>;  ///< by the job that is measured into

constexpr int ARCHIVE = 1404;

JobKeyT GetJobInUse(JobsT::JobModeT mode)
{
    return {JobsT::Instance()->GetJobName(mode), JobsT::Instance()->GetJobDevice(mode)};
}

bool UseControlJob(const JobKeyT& job)
{
    const auto& [name, device] = job;
    const ODM::DbDatabaseInfoC info(name);
    return JobsT::Instance()->ActivateJob(name.IsEmpty() ? nullptr : &info, device, JobsT::JM_DataJob);
}

/// Nothing before the first choice was kept.
std::optional<ControlJobsT> Load()
{
    CPI::SystemArchiveC archive(0, ARCHIVE);
    if (!archive.Load()) {
        return std::nullopt;
    }
    const auto read = [&archive](JobKeyT& job) {
        int device = 0;
        const bool isRead = archive.Read(job.first) && archive.Read(device);
        job.second = static_cast<JobsT::eDevicesT>(device);
        return isRead;
    };
    ControlJobsT jobs;
    for (JobKeyT job, control; read(job) && read(control);) {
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

void Keep(const JobKeyT& job, const JobKeyT& control)
{
    if (!job.first.IsEmpty()) {
        ControlJobsT jobs = Load().value_or(ControlJobsT());
        jobs[job] = control;
        Store(jobs);
    }
}

/// Jobs from before each had its own go on with the one that served them all.
void KeepFormer()
{
    const JobKeyT control = GetJobInUse(JobsT::JM_DataJob);
    ControlJobsT jobs;
    if (!control.first.IsEmpty() && control != GetJobInUse(JobsT::JM_MeasJob)) {
        DatabaseListIteratorC all(~0U, ODM::DbJobC::SK_Survey);
        for (bool more = !all.IsEmpty(); more; more = all.Advance()) {
            jobs[{all.GetInfo()->GetJobName(), all.GetDevice()}] = control;
        }
    }
    Store(jobs);
}

bool IsCardOut(const JobKeyT& job)
{
    StringC folder;
    return CPI::Sensor()->GetPath(job.second, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK;
}

void TakeUp()
{
    const JobKeyT job = GetJobInUse(JobsT::JM_MeasJob);
    const JobKeyT control = ControlJobsC::FindFor(job);
    if (!UseControlJob(control)) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_NotOpened, control.first));
        UseControlJob(job);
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
              Keep(GetJobInUse(JobsT::JM_MeasJob), GetJobInUse(JobsT::JM_DataJob));
          }
      })
{
    if (!Load()) {
        KeepFormer();
    }
    m_jobObserver.Attach(JobsT::Instance()->GetSubject());
    const JobKeyT control = FindFor(GetJobInUse(JobsT::JM_MeasJob));
    if (GetJobInUse(JobsT::JM_DataJob) != control) {  // one whose card is out opens when it is back
        TakeUp();
    }
}

JobKeyT ControlJobsC::FindFor(const JobKeyT& job)
{
    const ControlJobsT jobs = Load().value_or(ControlJobsT());
    const auto chosen = jobs.find(job);
    return chosen != jobs.end() ? chosen->second : job;
}

}  // namespace ABL
