#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "ODM_DbDatabaseInfo.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

namespace OBS {
class SubjectC;
}

namespace ODM {

class DbObjectC;
class DbStoreC;

/// One open job: the file <jobs folder>/<name>/<name>.job, with the folders Images and Scans beside it.
class VELLOR_EXPORT DbDatabaseC {
public:
    /// The same object while the job is open, since callers compare pointers.
    static std::shared_ptr<DbDatabaseC> Open(const StringC& jobsFolder, const DbDatabaseInfoC& info);
    /// A new job. Leaves nothing behind when it throws.
    static std::shared_ptr<DbDatabaseC> Create(const StringC& jobsFolder, const DbDatabaseInfoC& info);
    ~DbDatabaseC();

    DbDatabaseC(const DbDatabaseC&) = delete;
    DbDatabaseC& operator=(const DbDatabaseC&) = delete;

    StringC GetJobName() const { return m_info.GetJobName(); }
    const DbDatabaseInfoC& GetInfo() const;
    /// The jobs folder, with "/" at the end.
    StringC GetFolder() const { return m_strFolder; }
    /// Of the job's file; unique.
    StringC GetPath() const { return m_strPath; }
    /// With that file and the folders beside it.
    std::filesystem::path GetJobFolder() const;

    /// Never null.
    DbJobRefC GetJob() const;
    /// Equal numbers in two jobs are different records.
    bool Holds(const DbObjectC& record) const;

    /// "SecurityLevel": with "LOW" a power cut can cost the last stores, a killed process none; "HIGH" is the default.
    /// Outside transactions only.
    void SetProperty(const char* name, const char* value);

    /// Rises with every change, and is never that of another job. Maps and lists read again when it differs.
    unsigned GetRevision() const;
    struct ChangeT {
        unsigned m_uId;
        int m_iKind;  ///< DbKindT; 0 for a deleted record

        bool operator==(const ChangeT&) const = default;
    };
    /// The records made, changed or deleted since that revision; their fields do not count. Nothing when that is not
    /// known any more: then all may differ.
    std::optional<std::vector<ChangeT>> GetChanges(unsigned revision) const;
    void NotifyChanged();

    /// An open job stays open when its card is taken out.
    bool HasFile() const;

    /// (0, 0) at the end of each commit that gave the job another coordinate system or changed a part of its own.
    OBS::SubjectC* GetSystemSubject() const;

    /// Copies a record of another job with all it owns and refers to, but for other applications' results of a point.
    /// Codes and parts of coordinate systems that exist here under the same name are used instead. Gives the copy's id.
    /// Not for lines and what hangs on them, whose vertices are tied to points by number.
    unsigned Copy(const DbObjectC& record);

    /// For this library's own classes.
    DbStoreC& GetStore() const { return *m_pStore; }

    /// Null when the job is not open.
    static std::shared_ptr<DbDatabaseC> FindOpen(const StringC& path);
    /// The files of all open jobs are whole then, and can be copied alone.
    static void WriteBackAll();

private:
    DbDatabaseC(const StringC& jobsFolder, const StringC& jobName, std::shared_ptr<DbStoreC> store);

    mutable DbDatabaseInfoC m_info;
    StringC m_strFolder;
    StringC m_strPath;
    std::shared_ptr<DbStoreC> m_pStore;
};

}  // namespace ODM
