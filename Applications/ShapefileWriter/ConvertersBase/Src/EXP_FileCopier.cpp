/*
 * Gathers the files that a job's records name and copies them in one go. The constructors of the
 * two derived classes read the records and fill the map through AddFile(). CopyFiles() first adds
 * up what is there and not yet in the target, asks for room for the sum, and only then copies,
 * with progress by bytes.
 */
#include "EXP_FileCopier.h"

#include "API_Log.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbScan.h"
#include "SDI_ImgImage.h"
#include "SDI_Scan.h"

namespace EXP {
void FileCopierC::AddFile(const std::filesystem::path& folder, const StringC& name)
{
    const std::string file = name.ToUtf8();
    if (file.find_first_of("/\\") == file.npos) {
        // emplace() keeps the first entry, so a name that comes again, even from another folder,
        // changes nothing.
        m_files.emplace(file, folder / file);
    }
}

ResultT FileCopierC::CopyFiles(const std::filesystem::path& target, BaseDataInfoC& info) const
{
    if (m_files.empty()) {
        return RC_Ok;
    }
    std::map<std::string, unsigned long long> sizes;
    unsigned long long total = 0;
    for (const auto& [name, source] : m_files) {
        std::error_code error;
        if (!std::filesystem::is_regular_file(source, error)) {
            API::Log("EXP_Converter", 4, "The job has lost its file %s", StringC(name));
        } else if (!std::filesystem::exists(target / name, error)) {
            // Only files that are to be copied get an entry in sizes; the second loop relies on
            // that.
            total += sizes[name] = IO::File::GetSize(source);
        }
    }
    std::error_code error;
    // The folder has to exist before CheckSpace(), which reports RC_NotWritten for one it cannot
    // ask about.
    std::filesystem::create_directories(target, error);
    if (error) {
        return RC_NotWritten;
    }
    if (const ResultT result = info.CheckSpace(target, total); result != RC_Ok) {
        return result;
    }
    unsigned long long copied = 0;
    for (const auto& [name, size] : sizes) {
        // Counts the files before this one: with 3000 and 1000 bytes it shows 0, then 75, and 100
        // follows after the loop. The total is 0 when all files are empty or none is left to copy.
        const int percent = total == 0 ? 0 : static_cast<int>(copied * 100 / total);
        if (!info.ReportProgress(percent, m_eStage)) {
            return RC_Cancelled;
        }
        if (!IO::File::Copy(StringC(m_files.at(name).string()), StringC((target / name).string()), false)) {
            return RC_NotWritten;
        }
        copied += size;
    }
    return info.ReportProgress(100, m_eStage) ? RC_Ok : RC_Cancelled;
}

ImageCopierC::ImageCopierC(ODM::DbDatabaseC* job) : FileCopierC(ProgressI::PS_CopyingImages)
{
    for (auto hit = ODM::DbImgImageInstanceExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
        if (const auto record = hit.Get()->GetImage(); !record.IsNull()) {
            const SDI::ImgImageC image = record->GetImage();
            AddFile(job->GetJobFolder() / "Images", image.GetName() + L"." + image.GetExtension());
        }
    }
}

ScanCopierC::ScanCopierC(ODM::DbDatabaseC* job) : FileCopierC(ProgressI::PS_CopyingScans)
{
    for (auto hit = ODM::DbScanExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
        const SDI::ScanC scan = hit.Get()->GetScan();
        if (scan.GetState() != SDI::ScanC::SS_Prepared) {
            const StringC& folder = scan.GetScanDataFilePath();
            AddFile(folder.IsEmpty() ? job->GetJobFolder() / "Scans" : IO::Path::ToFilesystemPath(folder),
                    scan.GetScanDataFileName() + L".sdb");
        }
    }
}

}  // namespace EXP
