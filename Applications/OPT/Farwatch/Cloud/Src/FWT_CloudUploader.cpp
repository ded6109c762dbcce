/*
 * Delivers result files to the registered services and keeps what fails in a cache folder, with an
 * index of the files that each service still lacks. SendFileToActiveServices makes the first try
 * and moves a file into the cache when a service didn't get it; ProcessCacheFolder later works
 * through the index and deletes a file once no service lists it. New results don't overtake files
 * that can still be sent. The index lives in memory and is written back after changes. At start
 * the order is SetCacheFolder, ReadIndexFile, AddService, ListForgottenFiles.
 */
#include "FWT_CloudUploader.h"

#include "API_File.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <algorithm>
#include <boost/property_tree/info_parser.hpp>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace FWT {
namespace {

using TreeT = boost::property_tree::ptree;

constexpr const char* SERVICES = "Services";

const char* Describe(Internet::Errors error)
{
    switch (error) {
        case Internet::E_CanNotStartSession:
            return " error E_CanNotStartSession";
        case Internet::E_CanNotConnectToServer:
            return " error E_CanNotConnectToServer";
        case Internet::E_CanNotOpenSendRequest:
            return " error E_CanNotOpenSendRequest";
        case Internet::E_IncorrectUserOrPassword:
            return " error E_IncorrectUserOrPassword";
        case Internet::E_CertificateRefused:
            return " error E_CertificateRefused";
        case Internet::E_FileRefused:
            return " error E_FileRefused";
        default:
            return " error unkonwn";
    }
}

/// Of a file that waits: the last error, and below it what goes along.
TreeT MakeEntry(Internet::Errors error, const CloudService::JobT& job)
{
    // The error is kept as its number in text form: a refused file gets "7", and a job with two
    // parameters puts two children below that.
    TreeT entry(std::to_string(error));
    for (const auto& [key, value] : job) {
        entry.push_back({key, TreeT(value.ToUtf8())});
    }
    return entry;
}

// Reverses MakeEntry, in the same order. A file listed by ListForgottenFiles has no children and
// gives an empty job.
CloudService::JobT GetJob(const TreeT& entry)
{
    CloudService::JobT job;
    for (const auto& [key, value] : entry) {
        job.emplace_back(key, StringC(value.data()));
    }
    return job;
}

bool IsRefused(const TreeT& entry)
{
    // The refusal is stored nowhere but in this number, so it outlasts a restart together with the
    // index file.
    return entry.data() == std::to_string(Internet::E_FileRefused);
}

/// What was refused gets another chance.
void ForgetRefusals(TreeT::iterator file, const TreeT::iterator& end)
{
    for (; file != end; ++file) {
        if (IsRefused(file->second)) {
            // With "1" in place of "7" the file passes IsToSend in ordinary rounds too, not just
            // in those that include refused files.
            file->second.data() = std::to_string(Internet::E_Unknown);
        }
    }
}

// Asking for refused files doesn't override IsFor: an entry that the service isn't for stays
// behind either way.
bool IsToSend(const CloudService& service, const TreeT& entry, bool withRefused)
{
    return service.IsFor(GetJob(entry)) && (withRefused || !IsRefused(entry));
}

}  // namespace

struct CloudUploader::Data {
    TreeT Index;  ///< Services, their ids, names of files with their entries
    std::vector<ServicePtrT> Services;
    // These get new results. A service that is in Services alone gets none, but its waiting files
    // are still counted and sent.
    std::vector<ServicePtrT> ActiveServices;
    StringC CacheFolder;
    StringC IndexPath;
    Internet::Errors Error = Internet::E_Unknown;

    static void Add(std::vector<ServicePtrT>& services, const ServicePtrT& service);
    ServicePtrT Find(const std::string& id) const;
    bool IsListed(const std::string& name) const;
    const TreeT* FindWaiting(const CloudService& service) const;
    bool HasFilesToSend(const CloudService& service, bool withRefused) const;
    TreeT& GetWaiting(const std::string& id);
    bool WriteIndex();
    void SetError(Internet::Errors error);
    TreeT::iterator Drop(TreeT& waiting, TreeT::iterator file);
    bool SendWaiting(CloudService& service, TreeT& waiting, const std::function<bool()>& isEnough, bool withRefused);
};

CloudUploader::CloudUploader() : m_apData(std::make_unique<Data>()) {}

CloudUploader::~CloudUploader() = default;

bool CloudUploader::SetCacheFolder(const StringC& folder)
{
    m_apData->CacheFolder = folder;
    m_apData->IndexPath = IO::Path::Combine(folder, "index.info");
    return IO::Directory::Exists(folder) || IO::Directory::CreateDirectory(folder);
}

StringC CloudUploader::GetCacheFolder() const
{
    return m_apData->CacheFolder;
}

StringC CloudUploader::GetIndexPath() const
{
    return m_apData->IndexPath;
}

StringC CloudUploader::GetKeptPath(const StringC& name) const
{
    return IO::Path::Combine(m_apData->CacheFolder, name);
}

bool CloudUploader::ReadIndexFile()
{
    // Cleared first, so a missing file or a failed read leaves an empty index and no entries of an
    // earlier folder. ListForgottenFiles then finds the text files in the folder unlisted and
    // takes them up again, without their job parameters.
    m_apData->Index.clear();
    if (!IO::File::Exists(m_apData->IndexPath)) {
        return true;
    }
    try {
        std::ifstream file(IO::Path::ToFilesystemPath(m_apData->IndexPath));
        boost::property_tree::read_info(file, m_apData->Index);
        return true;
    } catch (const boost::property_tree::ptree_error& error) {
        API::Log(LOG, 6, "Error: %s", error.what());
        return false;
    }
}

bool CloudUploader::Data::WriteIndex()
{
    constexpr int indentation = 4;
    // The whole text is built in memory before the file is touched, so an error while formatting
    // leaves the old index in place.
    std::ostringstream text;
    boost::property_tree::write_info(text, Index, boost::property_tree::info_writer_make_settings(' ', indentation));
    return API::WriteWholeFile(IndexPath, text.str());
}

// Services.

void CloudUploader::Data::Add(std::vector<ServicePtrT>& services, const ServicePtrT& service)
{
    // A std::string makes the search compare contents; GetId returns a char pointer, and two of
    // those would be compared by address. A service with a known id replaces the earlier one, so
    // there is at most one for each id.
    const std::string id = service->GetId();
    const auto found = std::ranges::find(services, id, [](const ServicePtrT& one) { return one->GetId(); });
    if (found == services.end()) {
        services.push_back(service);
    } else {
        *found = service;
    }
}

CloudUploader::ServicePtrT CloudUploader::Data::Find(const std::string& id) const
{
    const auto found = std::ranges::find(Services, id, [](const ServicePtrT& one) { return one->GetId(); });
    return found == Services.end() ? nullptr : *found;
}

void CloudUploader::AddService(const ServicePtrT& service, bool active)
{
    Data::Add(m_apData->Services, service);
    if (active) {
        Data::Add(m_apData->ActiveServices, service);
    }
}

void CloudUploader::ClearServices()
{
    m_apData->Services.clear();
    m_apData->ActiveServices.clear();
}

int CloudUploader::ServicesCount() const
{
    return static_cast<int>(m_apData->Services.size());
}

int CloudUploader::ActiveServicesCount() const
{
    return static_cast<int>(m_apData->ActiveServices.size());
}

Internet::Errors CloudUploader::GetError() const
{
    return m_apData->Error;
}

void CloudUploader::Data::SetError(Internet::Errors error)
{
    Error = error;
    API::Log(LOG, 6, Describe(error));
}

// Files that wait. Their names hold dots, so they are never used as paths of the tree.

/// Null when there are none.
const TreeT* CloudUploader::Data::FindWaiting(const CloudService& service) const
{
    const auto services = Index.find(SERVICES);
    if (services == Index.not_found()) {
        return nullptr;
    }
    const auto waiting = services->second.find(service.GetId());
    // A section can be there without files, since Drop removes the entries but not the section
    // around them. It counts as nothing waiting.
    return waiting != services->second.not_found() && !waiting->second.empty() ? &waiting->second : nullptr;
}

bool CloudUploader::Data::HasFilesToSend(const CloudService& service, bool withRefused) const
{
    const TreeT* const waiting = FindWaiting(service);
    return waiting != nullptr &&
           std::ranges::any_of(*waiting, [&](const auto& file) { return IsToSend(service, file.second, withRefused); });
}

// Also counts files that a round would pass over, such as refused ones. HasFilesToSend tells
// whether a round would have something to try.
bool CloudUploader::HasPendingFiles() const
{
    return std::ranges::any_of(
        m_apData->Services, [this](const ServicePtrT& service) { return m_apData->FindWaiting(*service) != nullptr; });
}

bool CloudUploader::HasFilesToSend(bool withRefused) const
{
    return std::ranges::any_of(m_apData->Services, [&](const ServicePtrT& service) {
        return m_apData->HasFilesToSend(*service, withRefused);
    });
}

bool CloudUploader::Data::IsListed(const std::string& name) const
{
    // Looks through the sections of all ids in the index, also those for which no service is
    // registered now, so their files aren't taken for forgotten.
    const auto services = Index.get_child_optional(SERVICES);
    return services && std::ranges::any_of(*services, [&name](const auto& service) {
               return service.second.find(name) != service.second.not_found();
           });
}

TreeT& CloudUploader::Data::GetWaiting(const std::string& id)
{
    auto services = Index.find(SERVICES);
    // Missing levels are created on the way, so the caller can append at once. Reading code uses
    // FindWaiting instead, which leaves the index as it is.
    TreeT& tree = services == Index.not_found() ? Index.push_back({SERVICES, TreeT()})->second : services->second;
    auto waiting = tree.find(id);
    return waiting == tree.not_found() ? tree.push_back({id, TreeT()})->second : waiting->second;
}

// Takes up files that were written into the cache but never entered in the index, as when a
// restart came during the first try. The index must have been read before, or files already in it
// would look forgotten, and the services must have been added, or nothing is listed.
void CloudUploader::ListForgottenFiles()
{
    Data& data = *m_apData;
    std::vector<std::string> names;
    std::error_code ignored;
    // With the error code, a folder that can't be opened gives an empty range instead of an
    // exception.
    for (const auto& entry :
         std::filesystem::directory_iterator(IO::Path::ToFilesystemPath(data.CacheFolder), ignored)) {
        const std::string name = entry.path().filename().string();
        if (entry.path().extension() == ".txt" && !data.IsListed(name)) {
            names.push_back(name);
        }
    }
    if (names.empty() || data.ActiveServices.empty()) {
        return;
    }
    std::ranges::sort(names);  // they begin with the time
    for (const ServicePtrT& service : data.ActiveServices) {
        for (const std::string& name : names) {
            API::Log(LOG, 4, "File %.64s was not sent before the restart", name);
            data.GetWaiting(service->GetId()).push_back({name, MakeEntry(Internet::E_Unknown, {})});
        }
    }
    data.WriteIndex();
}

// Keeps nothing when it fails, so the caller must hold on to the text. The first service that has
// files to send or doesn't take the text ends the loop, and the ones behind it aren't tried. True
// when no service is active.
bool CloudUploader::SendTextToActiveServices(const StringC& name, const std::string& text,
                                             const CloudService::JobT& job)
{
    return std::ranges::all_of(m_apData->ActiveServices, [&](const ServicePtrT& service) {
        return !m_apData->HasFilesToSend(*service, false) && service->SendText(name, text, job);
    });
}

// True when no active service is left without the file; the file then stays where it is, and
// removing it is up to the caller. Otherwise it ends up in the cache and is listed for just the
// services that lack it.
bool CloudUploader::SendFileToActiveServices(const StringC& path, const CloudService::JobT& job)
{
    Data& data = *m_apData;
    const StringC name = IO::Path::GetFileName(path);
    const StringC kept = GetKeptPath(name);
    API::Log(LOG, 4, "Sending file %.64S ...", name);
    data.Error = Internet::E_Unknown;
    std::vector<std::pair<ServicePtrT, Internet::Errors>> left;
    for (const ServicePtrT& service : data.ActiveServices) {
        if (data.HasFilesToSend(*service, false)) {
            API::Log(LOG, 4, " file moved to the cache because pending files to upload");
            const Internet::Errors error = service->GetError();
            // The service's last error is noted for a file that wasn't tried. A refusal was about
            // some other file, and taking it over would keep this one out of ordinary rounds.
            left.emplace_back(service, error == Internet::E_FileRefused ? Internet::E_Unknown : error);
        } else if (service->SendFile(path, job)) {
            data.Error = Internet::E_NoError;
            API::Log(LOG, 4, " file successfully uploaded to %.32s", service->GetId());
        } else {
            left.emplace_back(service, service->GetError());
            data.SetError(service->GetError());
        }
    }
    if (left.empty()) {
        return true;
    }
    // A caller may have written the file straight into the cache, and then there is nothing to
    // move. When the move fails, the entries below are not made, so the index doesn't name a file
    // that isn't there.
    if (path != kept && !IO::File::Move(path, kept)) {
        API::Log(LOG, 6, "Can't move %S into the cache", path);
        return false;
    }
    for (const auto& [service, error] : left) {
        data.GetWaiting(service->GetId()).push_back({name.ToUtf8(), MakeEntry(error, job)});
    }
    if (!data.WriteIndex()) {
        API::Log(LOG, 6, "Can't write %S", data.IndexPath);
    }
    return false;
}

/// Its file goes with the last service that wanted it.
TreeT::iterator CloudUploader::Data::Drop(TreeT& waiting, TreeT::iterator file)
{
    // A copy, because erase destroys the node that holds the name.
    const std::string name = file->first;
    const auto next = waiting.erase(file);
    // Asked after the erase, so the entry just removed no longer counts. If two services list a
    // file, the first Drop leaves it on disk and the second deletes it.
    if (!IsListed(name)) {
        IO::File::Delete(IO::Path::Combine(CacheFolder, StringC(name)));
    }
    return next;
}

/// False when one could not be sent; unless it was refused, the others then wait behind it.
bool CloudUploader::Data::SendWaiting(CloudService& service, TreeT& waiting, const std::function<bool()>& isEnough,
                                      bool withRefused)
{
    bool isAllSent = true;
    // The limit is checked between files, not during one, and an empty function means no limit.
    // Stopping for it isn't a failure: the result stays true if nothing went wrong until then.
    for (auto file = waiting.begin(); file != waiting.end() && !(isEnough && isEnough());) {
        auto& [name, entry] = *file;
        if (!IsToSend(service, entry, withRefused)) {
            // IsToSend is false for two reasons. A refused file that is skipped keeps its "7",
            // while one the service isn't for is marked with "5".
            if (!service.IsFor(GetJob(entry))) {
                entry.data() = std::to_string(Internet::E_IncorrectUserOrPassword);
            }
            ++file;
            continue;
        }
        const StringC path = IO::Path::Combine(CacheFolder, StringC(name));
        // Missing and empty files fall through to Drop, as there is nothing to send. If they
        // stayed, they would hold back new results in each round.
        if (!IO::File::Exists(path)) {
            API::Log(LOG, 6, " file '%.32s' does not exist!", name);
        } else if (IO::File::GetSize(IO::Path::ToFilesystemPath(path)) == 0) {
            API::Log(LOG, 6, " file '%.32s' is empty!", name);
        } else if (!service.SendFile(path, GetJob(entry))) {
            entry.data() = std::to_string(service.GetError());
            API::Log(LOG, 4, " fail when re-sending file %.32s", name);
            SetError(service.GetError());
            if (service.GetError() != Internet::E_FileRefused) {
                return false;
            }
            // If the second of three files is refused, the first and third are still sent, the
            // second stays with "7", and the result is false.
            isAllSent = false;
            ++file;
            continue;
        } else if (IsRefused(entry)) {
            // Such a file is only tried when refused ones are included, so those before it had
            // their turn in this round. Those behind it are freed in case the time runs out first;
            // later ordinary rounds then take them.
            ForgetRefusals(std::next(file), waiting.end());  // it was the service's own fault
        }
        file = Drop(waiting, file);
    }
    return isAllSent;
}

bool CloudUploader::ProcessCacheFolder(const std::function<bool()>& isEnough, bool withRefused)
{
    Data& data = *m_apData;
    API::Log(LOG, 4, "ProcessCacheFolder...");
    data.Error = Internet::E_Unknown;
    const auto services = data.Index.find(SERVICES);
    if (services == data.Index.not_found()) {
        API::Log(LOG, 6, "Error: No such node (%s)", SERVICES);
        return false;
    }
    bool isSent = true;
    for (auto& [id, waiting] : services->second) {
        // A section without a registered service is passed over and its files stay listed.
        if (const ServicePtrT service = data.Find(id)) {
            API::Log(LOG, 4, " service %.32s", id);
            // SendWaiting stands on the left so that it also runs after an earlier service has
            // failed.
            isSent = data.SendWaiting(*service, waiting, isEnough, withRefused) && isSent;
        }
    }
    if (isSent) {
        data.Error = Internet::E_NoError;
    }
    // The index is written first and in any case: even a failed round may have dropped files or
    // changed their errors.
    return data.WriteIndex() && isSent;
}

}  // namespace FWT
