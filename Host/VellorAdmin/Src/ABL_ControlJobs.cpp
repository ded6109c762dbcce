#include "ABL_ControlJobs.h"

#include "API_HostTexts.h"
#include "CPI_Sensor.h"
#include "CPI_SystemArchive.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabaseInfo.h"

#include <algorithm>

namespace ABL {
namespace {

bool IsCardOut(const JobKeyT& job)
{
    StringC folder;
    return !job.first.empty() && CPI::Sensor()->GetPath(job.second, CPI::SensorC::ftAddJobs, folder) != CPI::RC_OK;
}

}  // namespace

JobKeyT GetJobInUse(AppSystemInfoC::JobModeT mode)
{
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    return {jobs->GetJobName(mode).ToUtf8(), jobs->GetJobDevice(mode)};
}

bool UseControlJob(const JobKeyT& job)
{
    const auto& [name, device] = job;
    const ODM::DbDatabaseInfoC info{StringC(name)};
    return AppSystemInfoC::Instance()->ActivateJob(
        name.empty() ? nullptr : &info, static_cast<AppSystemInfoC::eDevicesT>(device), AppSystemInfoC::JM_DataJob);
}

ControlJobsC::ControlJobsC()
{
    CPI::SystemArchiveC archive(0, ARCHIVE);
    StringC job, control;
    int device = 0, controlDevice = 0;
    if (archive.Load()) {
        while (archive.Read(job) && archive.Read(device) && archive.Read(control) && archive.Read(controlDevice)) {
            m_jobs[{job.ToUtf8(), device}] = {control.ToUtf8(), controlDevice};
        }
    }
}

void ControlJobsC::KeepNew()
{
    if (!m_jobs.contains(GetJobInUse(AppSystemInfoC::JM_MeasJob))) {
        Keep();
    }
}

void ControlJobsC::Keep()
{
    const JobKeyT measured = GetJobInUse(AppSystemInfoC::JM_MeasJob);
    if (measured.first.empty()) {
        return;
    }
    const JobKeyT present = GetJobInUse(AppSystemInfoC::JM_DataJob);
    if (present == measured && IsCardOut(m_jobs[measured])) {
        return;  // it serves itself until then
    }
    m_jobs[measured] = present;
    CPI::SystemArchiveC archive(0, ARCHIVE);
    for (const auto& [job, control] : m_jobs) {
        archive.Write(StringC(job.first));
        archive.Write(job.second);
        archive.Write(StringC(control.first));
        archive.Write(control.second);
    }
    archive.Store();  // else the present one goes on serving
}

JobKeyT ControlJobsC::FindFor(const JobKeyT& job) const
{
    const JobKeyT present = GetJobInUse(AppSystemInfoC::JM_DataJob);
    const auto own = m_jobs.find(job), others = m_jobs.find(present);
    const auto isServed = [&present](const auto& each) { return each.second == present && each.first != present; };
    const bool servesItself = present.first.empty() || (others != m_jobs.end() && others->second == present &&
                                                        std::ranges::none_of(m_jobs, isServed));
    return own != m_jobs.end() ? own->second : servesItself ? job : present;
}

void ControlJobsC::TakeUp() const
{
    const JobKeyT job = GetJobInUse(AppSystemInfoC::JM_MeasJob);
    if (job.first.empty()) {
        return;
    }
    if (const JobKeyT control = FindFor(job); !UseControlJob(control)) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_NotOpened, StringC(control.first)));
        UseControlJob(job);
    }
}

}  // namespace ABL
