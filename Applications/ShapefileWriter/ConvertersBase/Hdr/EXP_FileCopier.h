#pragma once

#include "API_String.h"
#include "EXP_BaseConfig.h"
#include "EXP_BaseDataInfo.h"

#include <map>

namespace EXP {

/// Copies files of a job into a folder beside its export.
class FileCopierC {
public:
    int GetFileCount() const { return static_cast<int>(m_files.size()); }

    /// A file that the job has lost is left out, and one that the folder has already stays as it is. Nothing is copied
    /// when there is no room for all.
    ResultT CopyFiles(const std::filesystem::path& target, BaseDataInfoC& info) const;

protected:
    explicit FileCopierC(ProgressI::StageT stage) : m_eStage(stage) {}

    /// Once each; names that lead out of the folder are left out.
    void AddFile(const std::filesystem::path& folder, const StringC& name);

private:
    ProgressI::StageT m_eStage;
    std::map<std::string, std::filesystem::path> m_files;  ///< where each name lies
};

/// The pictures of a job. Throws ODM::DbErrorC.
class ImageCopierC : public FileCopierC {
public:
    explicit ImageCopierC(ODM::DbDatabaseC* job);
};

/// The points of a job's scans. Throws ODM::DbErrorC.
class ScanCopierC : public FileCopierC {
public:
    explicit ScanCopierC(ODM::DbDatabaseC* job);
};

}  // namespace EXP
