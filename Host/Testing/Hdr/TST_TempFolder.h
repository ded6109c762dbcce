#pragma once

#include <filesystem>

namespace TST {

/// A new empty folder, removed with all that it holds.
class TempFolderC {
public:
    TempFolderC();
    ~TempFolderC();

    TempFolderC(const TempFolderC&) = delete;
    TempFolderC& operator=(const TempFolderC&) = delete;

    const std::filesystem::path& GetPath() const { return m_path; }

private:
    std::filesystem::path m_path;
};

}  // namespace TST
