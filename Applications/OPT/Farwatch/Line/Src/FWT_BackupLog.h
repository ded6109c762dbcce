#pragma once

#include "API_String.h"

#include <cstdio>
#include <functional>
#include <memory>
#include <string>

namespace FWT {

/// A file of the lines that went to the office.
class BackupLog {
public:
    void Begin(const StringC& path);     ///< empty; an empty path closes
    void Continue(const StringC& path);  ///< behind what is there
    /// On a full card nothing is open, and the next line tries again.
    bool IsOpen() const { return m_pFile != nullptr; }
    const StringC& GetPath() const { return m_strPath; }
    long long GetPosition() const { return m_iPosition; }  ///< behind the last line

    bool Append(const std::string& lines, bool survivesPowerCut);  ///< all of them, or none
    /// Whole lines in place of all from a position on. When the power goes, the file is the old or the new one.
    bool ReplaceBehind(long long position, const std::string& lines);

    /// Gives the lines from a position on, without their ends. None when there is no such file.
    static void Read(const StringC& path, long long position, const std::function<void(const std::string&)>& take);

private:
    void Open(const StringC& path, const char* mode);
    bool Write(const std::string& bytes, bool survivesPowerCut);

    StringC m_strPath;
    std::unique_ptr<FILE, int (*)(FILE*)> m_pFile{nullptr, std::fclose};
    long long m_iPosition = 0;
};

}  // namespace FWT
