#include "FWT_BackupLog.h"

#include "API_File.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "IO_File.h"
#include "IO_Path.h"

#include <unistd.h>
#include <algorithm>
#include <fstream>

namespace FWT {

void BackupLog::Open(const StringC& path, const char* mode)
{
    m_pFile.reset();
    m_strPath = path;
    if (path.IsEmpty()) {
        return;
    }
    if (const StringC folder = IO::Path::GetDirectoryName(path); !IO::Directory::Exists(folder)) {
        IO::Directory::CreateDirectory(folder);
    }
    m_pFile.reset(IO::File::Open(path, mode));
    if (m_pFile == nullptr) {
        API::Log(LOG, 6, "Can't open the log of sent messages %S", path);
        return;
    }
    std::setvbuf(m_pFile.get(), nullptr, _IONBF, 0);
    m_iPosition = static_cast<long long>(IO::File::GetSize(IO::Path::ToFilesystemPath(path)));
}

void BackupLog::Begin(const StringC& path)
{
    Open(path, "wb");
}

/// The power may have gone in the middle of the last line, and the next one must not be a part of it.
void BackupLog::Continue(const StringC& path)
{
    Open(path, "ab");
    Append("\n", false);
}

bool BackupLog::Write(const std::string& bytes, bool survivesPowerCut)
{
    return std::fwrite(bytes.data(), 1, bytes.size(), m_pFile.get()) == bytes.size() &&
           (!survivesPowerCut || fdatasync(fileno(m_pFile.get())) == 0);
}

bool BackupLog::Append(const std::string& lines, bool survivesPowerCut)
{
    if (!IsOpen()) {
        Open(StringC(m_strPath), "ab");
    }
    if (!IsOpen()) {
        return false;
    }
    if (!Write(lines, survivesPowerCut)) {
        API::Log(LOG, 6, "Can't write to the log of sent messages %S", m_strPath);
        std::clearerr(m_pFile.get());
        if (ftruncate(fileno(m_pFile.get()), m_iPosition) != 0 || fseeko(m_pFile.get(), m_iPosition, SEEK_SET) != 0) {
            m_pFile.reset();
        }
        return false;
    }
    m_iPosition += static_cast<long long>(lines.size());
    return true;
}

bool BackupLog::ReplaceBehind(long long position, const std::string& lines)
{
    std::string bytes(static_cast<std::size_t>(std::min(position, m_iPosition)), '\0');
    std::ifstream file(IO::Path::ToFilesystemPath(m_strPath), std::ios::binary);
    file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    if (!file || !API::WriteWholeFile(m_strPath, bytes + lines)) {
        API::Log(LOG, 6, "Can't shorten the log of sent messages %S", m_strPath);
        return false;
    }
    Open(StringC(m_strPath), "ab");
    return true;
}

void BackupLog::Read(const StringC& path, long long position, const std::function<void(const std::string&)>& take)
{
    std::ifstream file(IO::Path::ToFilesystemPath(path), std::ios::binary);
    file.seekg(position);
    for (std::string line; std::getline(file, line);) {
        take(line.substr(0, line.find('\r')));
    }
}

}  // namespace FWT
