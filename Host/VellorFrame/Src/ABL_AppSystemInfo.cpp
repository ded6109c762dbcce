/*
 * Keeps the active job of each mode and the control data set, and remembers both over restarts.
 * DataT loads the archive at the first question through Find; the jobs themselves open later, when
 * somebody asks for their database. ActivateJob and SetControlDataSet change the choice, store it
 * and then notify the subject. The coordinate system of the measurement job is made the active one
 * whenever that job is opened, replaced or reports a change of its system.
 */
#include "ABL_AppSystemInfo.h"

#include "ABL_ActiveJob.h"
#include "ABL_CoordinateSystem.h"
#include "ABL_RunningApplications.h"
#include "API_Log.h"
#include "CPI_SystemArchive.h"
#include "CVT_CoordinateSystem.h"
#include "OBS_Observer.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_DbSelectedLayerAccessor.h"
#include "ODM_DbTransformationSet.h"
#include "UTL_UtilitySettings.h"

#include <array>

namespace ABL {
namespace {

// This is also the number of entries at the start of the archive. With another number, an existing
// archive would be split at the wrong place between modes and control data set.
constexpr int JOB_MODE_COUNT = 6;

void UseSystemOf(ODM::DbDatabaseC* job)
{
    try {
        if (job != nullptr) {
            const ODM::DbTransformationSetRefC set = job->GetJob()->GetCoordinateSystem();
            if (!set.IsNull()) {
                const CVT::CoordinateSystemC system = ReadCoordinateSystem(*set);
                CVT::SetActiveSystem(&system);
                // Leaves before the reset below, which serves the other cases: no job, a job
                // without a coordinate system, and a database error. The system of a former job
                // must not stay active.
                return;
            }
        }
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Coordinate system of the job: %s", error.what());
    }
    CVT::SetActiveSystem(nullptr);
}

}  // namespace

struct AppSystemInfoC::DataT {
    void Load();
    void Store() const;
    ActiveJobC* Find(JobModeT mode);

    // Set by the first attempt to load, even when that fails.
    bool m_bLoaded = false;
    std::array<ActiveJobC, JOB_MODE_COUNT> m_jobs;
    std::vector<ActiveJobC> m_controlSet;
    std::vector<ODM::DbDatabaseC*> m_controlJobs;  ///< the answer to the last question
    OBS::SubjectC m_subject;
    // A change of the user's units is passed on as EV_DisplayChanged, so screens need to observe
    // just one subject.
    OBS::ObserverC m_unitsObserver{[this](int, int) { m_subject.Notify(EV_DisplayChanged, 0); }};
    OBS::ObserverC m_systemObserver{[this](int, int) { UseSystemOf(m_jobs[JM_MeasJob].Get()); }};
};

// The archive: the active jobs by mode, then the jobs of the control data set; each with name, sub-kind and device.

void AppSystemInfoC::DataT::Load()
{
    // Set first, so that an archive that does not load is not tried again at each question; the
    // modes then stay without a job.
    m_bLoaded = true;
    CPI::SystemArchiveC archive(0, 1);
    if (!archive.Load()) {
        return;
    }
    const auto read = [&archive](ActiveJobC& job) {
        StringC name;
        int subKind = 0;
        int device = 0;
        // Job stays untouched unless all three values are there, and the false ends the loop over
        // the control data set.
        if (!archive.Read(name) || !archive.Read(subKind) || !archive.Read(device)) {
            return false;
        }
        job = ActiveJobC(ODM::DbDatabaseInfoC(name, subKind), static_cast<eDevicesT>(device));
        return true;
    };
    for (ActiveJobC& job : m_jobs) {
        read(job);
    }
    // The archive has no count: what follows the six modes belongs to the control data set until
    // reading fails. With two control jobs it holds eight entries.
    for (ActiveJobC job; read(job);) {
        m_controlSet.push_back(job);
    }
}

void AppSystemInfoC::DataT::Store() const
{
    CPI::SystemArchiveC archive(0, 1);
    const auto write = [&archive](const ActiveJobC& job) {
        archive.Write(job.GetInfo().GetJobName());
        archive.Write(job.GetInfo().GetSubKind());
        archive.Write(static_cast<int>(job.GetDevice()));
    };
    // Modes without a job are written too, with eNone as the device, because Load finds the mode
    // by its position.
    for (const ActiveJobC& job : m_jobs) {
        write(job);
    }
    for (const ActiveJobC& job : m_controlSet) {
        write(job);
    }
    if (!archive.Store()) {
        API::Log(nullptr, 6, "The choice of jobs is not stored: after a restart the former ones are active");
    }
}

ActiveJobC* AppSystemInfoC::DataT::Find(JobModeT mode)
{
    if (!m_bLoaded) {
        Load();
    }
    // Null for a number outside 0 to 5; callers have to check it.
    return mode >= 0 && mode < JOB_MODE_COUNT ? &m_jobs[mode] : nullptr;
}

AppSystemInfoC::AppSystemInfoC() : m_pData(new DataT)
{
    m_pData->m_unitsObserver.Attach(UTL::UtilitySettingsC::Get().GetSubject());
}

AppSystemInfoC* AppSystemInfoC::Instance()
{
    // Never deleted, so pointers to it and to its subject hold until the process ends.
    static auto* info = new AppSystemInfoC;
    return info;
}

ODM::DbDatabaseC* AppSystemInfoC::GetJobDatabase(JobModeT mode, int)
{
    ActiveJobC* job = m_pData->Find(mode);
    if (job == nullptr) {
        return nullptr;
    }
    // A job from the archive opens here, at the first question, and not in ActivateJob. If this
    // call opened the measurement job, its coordinate system has to be made active now and watched
    // from now on.
    const bool wasOpen = job->IsOpen();
    ODM::DbDatabaseC* database = job->Get();
    if (!wasOpen && database != nullptr && mode == JM_MeasJob) {
        m_pData->m_systemObserver.Attach(database->GetSystemSubject());
        UseSystemOf(database);
    }
    return database;
}

bool AppSystemInfoC::IsJobAvailable(JobModeT mode)
{
    const ActiveJobC* job = m_pData->Find(mode);
    // Chosen is not open: this is true also while the card is out and GetJobDatabase gives null.
    return job != nullptr && job->IsChosen();
}

AppSystemInfoC::JobIdT AppSystemInfoC::GetJobId(JobModeT mode)
{
    return {GetJobName(mode), GetJobDevice(mode)};
}

StringC AppSystemInfoC::GetJobName(JobModeT mode)
{
    const ODM::DbDatabaseInfoC* info = GetJobInfo(mode);
    return info != nullptr ? info->GetJobName() : StringC();
}

AppSystemInfoC::eDevicesT AppSystemInfoC::GetJobDevice(JobModeT mode)
{
    const ActiveJobC* job = m_pData->Find(mode);
    return job != nullptr ? job->GetDevice() : eNone;
}

const ODM::DbDatabaseInfoC* AppSystemInfoC::GetJobInfo(JobModeT mode)
{
    // The pointer leads into the entry of the mode, so activating another job there changes what
    // it shows.
    return IsJobAvailable(mode) ? &m_pData->Find(mode)->GetInfo() : nullptr;
}

StringC AppSystemInfoC::GetJobFolderName(JobModeT mode)
{
    const ODM::DbDatabaseInfoC* info = GetJobInfo(mode);
    return info != nullptr ? info->GetSubFolder() : StringC();
}

bool AppSystemInfoC::ActivateJob(const ODM::DbDatabaseInfoC* info, eDevicesT device, JobModeT mode)
{
    ActiveJobC* present = m_pData->Find(mode);
    if (present == nullptr) {
        return false;
    }
    // The new job is opened before anything changes, so a failure leaves the former one active.
    std::shared_ptr<ODM::DbDatabaseC> database = info != nullptr ? OpenJob(*info, device) : nullptr;
    if (info != nullptr && database == nullptr) {
        return false;
    }
    // The job is active already: nothing is stored and nobody is notified. Without info both
    // pointers can be null although a job is chosen, namely when it does not open; IsChosen tells
    // that case apart, so such a job can still be deselected.
    if (GetJobDatabase(mode) == database.get() && (info != nullptr || !present->IsChosen())) {
        return true;
    }
    // An open job is not taken away while applications use jobs. One that is not open can be
    // replaced at any time.
    if (present->IsOpen() && RunningApplicationsC::Get().GetJobUserCount() > 0) {
        return false;
    }

    // The former job lives until everybody knows: then it closes, unless a screen has a handle of it.
    const ActiveJobC former =
        std::exchange(*present, database != nullptr ? ActiveJobC(database->GetInfo(), device, database) : ActiveJobC());
    // The observer leaves the former job before that can close. Without a new job it stays
    // detached, and UseSystemOf clears the active system.
    if (mode == JM_MeasJob) {
        m_pData->m_systemObserver.Detach();
        if (database != nullptr) {
            m_pData->m_systemObserver.Attach(database->GetSystemSubject());
        }
        UseSystemOf(database.get());
    }
    // Notified last, so observers that ask now get the new job with its coordinate system.
    m_pData->Store();
    m_pData->m_subject.Notify(EV_JobChanged, mode);
    return true;
}

bool AppSystemInfoC::ActivateJob(const JobIdT& job, JobModeT mode)
{
    // Just the name is known here. The entry takes its info from the opened database, not from
    // this object.
    const ODM::DbDatabaseInfoC info(job.m_strName);
    return ActivateJob(job.m_strName.IsEmpty() ? nullptr : &info, job.m_eDevice, mode);
}

bool AppSystemInfoC::IsControlDataSetUsed()
{
    // Called for its side effect: it loads the archive if that has not happened yet.
    m_pData->Find(JM_DataJob);
    return !m_pData->m_controlSet.empty();
}

void AppSystemInfoC::SetControlDataSet(const std::vector<JobIdT>& jobs)
{
    // Loads first. Otherwise Store would write six empty modes over the stored choice, and a later
    // Load would add the old control jobs to the new ones.
    m_pData->Find(JM_DataJob);
    // Held until the end of the method, so databases of the former set stay open while observers
    // let go of them.
    std::vector<ActiveJobC> former = std::exchange(m_pData->m_controlSet, {});
    for (const JobIdT& job : jobs) {
        // The jobs are not opened here, so a wrong name shows up later as a missing entry in
        // GetControlDataJobs. An empty list leads back to the data job.
        m_pData->m_controlSet.emplace_back(ODM::DbDatabaseInfoC(job.m_strName), job.m_eDevice);
    }
    m_pData->Store();
    m_pData->m_subject.Notify(EV_JobChanged, JM_DataJob);
}

const std::vector<ODM::DbDatabaseC*>& AppSystemInfoC::GetControlDataJobs()
{
    // The answer is one shared list that the next call fills anew, so callers must not keep the
    // reference over another call.
    std::vector<ODM::DbDatabaseC*>& jobs = m_pData->m_controlJobs;
    jobs.clear();
    if (!IsControlDataSetUsed()) {
        jobs.push_back(GetJobDatabase(JM_DataJob));
    }
    for (ActiveJobC& job : m_pData->m_controlSet) {
        jobs.push_back(job.Get());
    }
    // Jobs that do not open are left out: of three with one card missing, two remain. The list can
    // be empty.
    std::erase(jobs, nullptr);
    return jobs;
}

bool AppSystemInfoC::GetActiveDtm(ODM::DbDatabaseC*& job, unsigned& id)
{
    ODM::DbDatabaseC* dtmJob = GetJobDatabase(JM_DtmJob);
    if (dtmJob == nullptr) {
        return false;
    }
    const ODM::DbDtmExtentC models(dtmJob);
    // Stays 0 if no choice is loaded. When the chosen model is not found, the first one of the
    // query is taken.
    unsigned chosen = 0;
    ODM::DbSelectedLayerAccessorC(dtmJob).LoadSelectedLayerId(chosen);
    ODM::DbFeatureRefC model = models.Find(chosen);
    if (model.IsNull()) {
        model = models.Query().Get();
    }
    if (model.IsNull()) {
        return false;
    }
    // The outputs are written on success alone; after false they hold what the caller put there.
    job = dtmJob;
    id = model.GetUniqueId();
    return true;
}

AppSystemInfoC::eDevicesT AppSystemInfoC::GetDefaultDevice()
{
    return eInternalMemory;
}

OBS::SubjectC* AppSystemInfoC::GetSubject()
{
    return &m_pData->m_subject;
}

ODM::DbDatabaseC* GetMeasurementJob()
{
    return AppSystemInfoC::Instance()->GetJobDatabase(AppSystemInfoC::JM_MeasJob);
}

}  // namespace ABL
