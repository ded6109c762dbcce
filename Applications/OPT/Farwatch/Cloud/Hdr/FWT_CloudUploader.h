#pragma once

#include "FWT_CloudService.h"

#include <functional>
#include <memory>

namespace FWT {

/// Gives files to the services, to each in their order. What a service can't take now waits in a folder, and a list
/// beside it says for whom.
class CloudUploader {
public:
    using ServicePtrT = std::shared_ptr<CloudService>;

    CloudUploader();
    ~CloudUploader();
    CloudUploader(const CloudUploader&) = delete;
    CloudUploader& operator=(const CloudUploader&) = delete;

    bool SetCacheFolder(const StringC& folder);  ///< made when it is missing
    StringC GetCacheFolder() const;
    StringC GetIndexPath() const;
    StringC GetKeptPath(const StringC& name) const;  ///< in the folder
    bool ReadIndexFile();

    /// Takes the place of one with the same id. New files go to active services only.
    void AddService(const ServicePtrT& service, bool active);
    void ClearServices();
    int ServicesCount() const;
    int ActiveServicesCount() const;

    /// What lies in the folder for nobody: the power went while it was sent. It waits again, for the active services.
    void ListForgottenFiles();
    /// False: the file waits, unless the folder didn't take it either.
    bool SendFileToActiveServices(const StringC& path, const CloudService::JobT& job);
    /// What finds no room in the folder. False: it is still to be sent.
    bool SendTextToActiveServices(const StringC& name, const std::string& text, const CloudService::JobT& job);
    /// The oldest first, until the service fails or it is enough for now. A file that it refuses stays, and the next
    /// one follows; once it takes one that it had refused, those behind it get another chance. False when one failed.
    bool ProcessCacheFolder(const std::function<bool()>& isEnough = {}, bool withRefused = true);
    bool HasPendingFiles() const;
    /// Some wait neither for another login nor, unless wanted, because they were refused.
    bool HasFilesToSend(bool withRefused) const;
    Internet::Errors GetError() const;

private:
    struct Data;
    std::unique_ptr<Data> m_apData;
};

}  // namespace FWT
