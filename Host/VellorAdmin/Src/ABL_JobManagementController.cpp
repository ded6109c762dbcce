/*
 * Creates and deletes jobs as folders on a storage device and tells the rest of the host when the
 * list of jobs changes. A JobModelC carries the name, device and optional defaults job into
 * CreateNewJob, which checks them, fills the new database in one transaction and clears up after a
 * database error. DeleteJob works on the folder alone and refuses a job that is active.
 * PrepareDeviceForReset runs a function that must have been handed to SetReset before.
 */
#include "ABL_JobManagementController.h"

#include "ABL_ApplicationManager.h"
#include "ABL_ControlJobs.h"
#include "ABL_JobHelper.h"
#include "API_Log.h"
#include "CPI_Sensor.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "ODM_DbTransformationSet.h"

#include <filesystem>

namespace ABL {
namespace {

std::function<void()>& Reset()
{
    // Allocated once and not destroyed, so it can still be used while other static objects are
    // torn down at exit.
    static auto& reset = *new std::function<void()>;
    return reset;
}

bool GetJobsFolder(AppSystemInfoC::eDevicesT device, StringC& folder)
{
    return CPI::Sensor()->GetPath(static_cast<unsigned>(device), CPI::SensorC::ftAddJobs, folder) == CPI::RC_OK;
}

bool IsJobName(const StringC& name)
{
    // The name becomes a folder and a file name, hence the ban on wildcards, separators and a
    // leading dot. Outer blanks are refused, not cut off: "A1 " fails because its trimmed form
    // differs.
    StringC trimmed = name;
    trimmed.Trim();
    return !name.IsEmpty() && trimmed == name && name.GetLength() <= ODM::DbJobC::MAX_JOB_NAME_SIZE &&
           !name.BeginsWith(L".") && std::wcspbrk(name.c_str(), L"\"*/:<>?\\|") == nullptr;
}

/// Whatever the case: names that differ in nothing else would overwrite each other on a card. A folder without a job is
/// what an interrupted start leaves behind.
bool HasJob(const StringC& folder, const StringC& name)
{
    std::error_code error;
    for (std::filesystem::directory_iterator entry(folder.ToUtf8(), error), end; !error && entry != end;
         entry.increment(error)) {
        const std::string found = entry->path().filename().string();
        // Has its own error code, so that a failed look into one folder doesn't end the loop over
        // the others.
        std::error_code gone;
        // The file is looked for in the folder's own spelling: for the name "site" and a folder
        // "Site" that is Site/Site.job, which also works where the file system heeds case.
        if (StringC(found).CompareNoCase(name) == 0 &&
            std::filesystem::exists(entry->path() / (found + ".job"), gone)) {
            return true;
        }
    }
    return false;
}

// Copies codes and the coordinate system from the defaults job. Runs inside the transaction of
// CreateNewJob, so an ODM error here undoes the new job as a whole. A source that can't be opened
// is no error: the job is then made without defaults.
void TakeDefaults(const JobModelC::DefaultsT& defaults, ODM::DbDatabaseC& job)
{
    JobHelperC source;
    if (source.Open(&defaults.m_info, defaults.m_device) == nullptr) {
        return;
    }
    for (auto code = ODM::DbCodeDescriptorExtentC(source.GetDatabase()).Query(); !code.IsAtEnd(); code.Next()) {
        job.Copy(code.Get());
    }
    // What was entered last belongs to the points there.
    for (auto attribute = ODM::DbCodeAttributeDescriptorExtentC(&job).Query(); !attribute.IsAtEnd(); attribute.Next()) {
        attribute.Get()->SetStatus(0, ODM::DbCodeAttributeDescriptorC::CAS_HasLastValue);
        attribute.Get()->SetLastValue({});
    }
    const auto system = source.GetDatabase()->GetJob()->GetCoordinateSystem();
    if (!system.IsNull()) {
        // The copy in the new job is set, not the original, which belongs to the source database.
        job.GetJob()->SetCoordinateSystem(ODM::DbTransformationSetC(&job, job.Copy(system)));
    }
}

}  // namespace

JobModelC::JobModelC() : m_device(AppSystemInfoC::GetDefaultDevice()) {}

JobModelC::JobModelC(AppSystemInfoC::eDevicesT device, const StringC& name)
    : m_device(device), m_strName(name), m_info(name)
{
}

void JobModelC::SetName(const StringC& name)
{
    m_strName = name;
    m_info = ODM::DbDatabaseInfoC(name);
}

void JobModelC::SetDefaultsJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device)
{
    // The info is copied, so the caller's pointer needn't outlive this call. Null takes earlier
    // defaults away.
    m_defaults = info != nullptr ? std::optional(DefaultsT{*info, device}) : std::nullopt;
}

bool JobManagementControllerC::CreateNewJob(JobModelC* model, bool)
{
    StringC folder;
    if (!IsJobName(model->GetName()) || !GetJobsFolder(model->GetDevice(), folder) ||
        HasJob(folder, model->GetName())) {
        return false;
    }
    const std::string name = model->GetName().ToUtf8();
    const std::filesystem::path ownFolder = std::filesystem::path(folder.ToUtf8()) / name;
    // What else lies in a folder that was there already stays.
    std::error_code ignored;
    // Has to be asked before Create, which makes the folder; afterwards the answer would always be
    // yes.
    const bool hadFolder = std::filesystem::exists(ownFolder, ignored);
    try {
        const auto job = ODM::DbDatabaseC::Create(folder, model->GetDBInfo());
        ODM::DbTransactionC transaction(job.get());
        transaction.Begin();
        job->GetJob()->SetComment(model->GetDescription());
        job->GetJob()->SetCreator(model->GetCreator());
        if (model->GetDefaults()) {
            TakeDefaults(*model->GetDefaults(), *job);
        }
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        API::Log("VellorAdmin", 1, "The job %S was not made: %s", model->GetName(), error.what());
        // For a job A1 in a folder that existed, only A1/A1.job goes; otherwise the folder A1 goes
        // as a whole.
        std::filesystem::remove_all(hadFolder ? ownFolder / (name + ".job") : ownFolder, ignored);
        return false;
    }
    // What was remembered under this name and device belonged to an earlier job. It is dropped
    // before listeners hear of the new one.
    ControlJobsC::Forget({model->GetName(), model->GetDevice()});
    NotifyJobListChanged();
    return true;
}

bool JobManagementControllerC::DeleteJob(const ODM::DbDatabaseInfoC* info, AppSystemInfoC::eDevicesT device)
{
    StringC folder;
    if (info == nullptr || info->GetJobName().IsEmpty() || !GetJobsFolder(device, folder)) {
        return false;
    }
    AppSystemInfoC* const jobs = AppSystemInfoC::Instance();
    // A job that is active in one of these modes is in use. Name and device must both match, so a
    // job of the same name on another card can still be deleted.
    for (int mode = AppSystemInfoC::JM_MeasJob; mode < AppSystemInfoC::JM_None; ++mode) {
        const auto jobMode = static_cast<AppSystemInfoC::JobModeT>(mode);
        if (jobs->GetJobDevice(jobMode) == device && jobs->GetJobName(jobMode) == info->GetJobName()) {
            return false;
        }
    }
    std::error_code error;
    const auto removed =
        std::filesystem::remove_all(std::filesystem::path(folder.ToUtf8()) / info->GetSubFolder().ToUtf8(), error);
    // remove_all counts what it removed; zero means there was no such folder, and then nobody
    // needs to be told of a change.
    if (error || removed == 0) {
        return false;
    }
    NotifyJobListChanged();
    return true;
}

void JobManagementControllerC::NotifyJobListChanged()
{
    ApplicationManagerC::Instance()->GetSubject()->Notify(ApplicationManagerC::AE_JobDataChanged);
}

void JobManagementControllerC::PrepareDeviceForReset(int device)
{
    // Every commit is on disk already.
    if (device == 1 && Reset()) {
        Reset()();
    }
}

void JobManagementControllerC::SetReset(std::function<void()> reset)
{
    Reset() = std::move(reset);
}

RoadJobManagementModelC::RoadJobManagementModelC()
    : m_strJobName(AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_RoadJob)),
      m_device(AppSystemInfoC::Instance()->GetJobDevice(AppSystemInfoC::JM_RoadJob))
{
}

}  // namespace ABL
