/*
 * Writes text through a C stream that Open or OpenForAppend must have opened. The text functions
 * all end in WriteBytes, which throws when the file is closed or takes fewer bytes than given. One
 * flag decides whether wide text becomes UTF-8 or code page; Open follows the constructor's
 * choice, while OpenForAppend sets it from the file.
 */
#include "IO_StreamWriter.h"

#include "API_File.h"
#include "API_SyncFolder.h"
#include "IO_IOException.h"
#include "IO_Utf8.h"

#include <cstring>
#include <cwchar>
#include <utility>

namespace IO {
namespace {

// Four bytes with the terminating zero; only the first three are written or compared.
constexpr char byteOrderMark[] = "\xEF\xBB\xBF";
constexpr const char* openingFailed = "Opening file for writing failed.";
constexpr const char* addingFailed = "Opening file for adding failed.";

[[noreturn]] void Fail(const char* message)
{
    throw IOException(message, "StreamWriterC");
}

}  // namespace

StreamWriterC::StreamWriterC(const StringC& path, bool utf8, unsigned lineLength) : m_bUtf8(utf8), m_strPath(path)
{
    m_strLine.reserve(lineLength);
}

StreamWriterC::~StreamWriterC()
{
    // Closes without a check, since a destructor must not throw.
    if (m_pFile != nullptr) {
        std::fclose(m_pFile);
    }
}

void StreamWriterC::OpenFile(const char* mode, const char* failure)
{
    m_pFile = API::OpenFile(m_strPath, mode);
    if (m_pFile == nullptr) {
        Fail(failure);
    }
}

void StreamWriterC::Open()
{
    // A virtual call: the Close of a derived class runs while the old file is still open.
    Close();
    OpenFile("wb", openingFailed);
    if (m_bUtf8 && std::fwrite(byteOrderMark, 1, 3, m_pFile) != 3) {
        Fail(openingFailed);
    }
}

void StreamWriterC::OpenForAppend()
{
    Close();
    // Reading first finds the mark and also refuses a missing file, which "ab" would create.
    OpenFile("rb", addingFailed);
    char start[3];
    // A file of fewer than three bytes has no mark and is continued in the code page.
    m_bUtf8 = std::fread(start, 1, 3, m_pFile) == 3 && std::memcmp(start, byteOrderMark, 3) == 0;
    std::fclose(std::exchange(m_pFile, nullptr));
    OpenFile("ab", addingFailed);
}

void StreamWriterC::Close()
{
    // Does nothing when closed. The member is null before anything can throw, so a failed Close
    // leaves a closed writer.
    if (FILE* const file = std::exchange(m_pFile, nullptr)) {
        if (!API::CloseWritten(file)) {
            Fail("Closing file failed.");
        }
        API::SyncFolder(API::ToSystemPath(m_strPath).parent_path());
    }
}

void StreamWriterC::Flush()
{
    if (m_pFile != nullptr) {
        std::fflush(m_pFile);
    }
}

void StreamWriterC::SetBufferSize(unsigned length)
{
    m_strLine.reserve(length);
}

void StreamWriterC::WriteBytes(const void* data, std::size_t size)
{
    // Nothing to write is no failure, not even while closed.
    if (size > 0 && (m_pFile == nullptr || std::fwrite(data, 1, size, m_pFile) != size)) {
        Fail("Can't write to file.");
    }
}

void StreamWriterC::WriteUtf8(const wchar_t* text, std::size_t length)
{
    m_strLine.clear();
    for (std::size_t i = 0; i < length; ++i) {
        AppendUtf8(m_strLine, text[i]);
    }
    // The whole text goes out in one call, from a buffer that keeps its memory for the next one.
    WriteBytes(m_strLine.data(), m_strLine.size());
}

StreamWriterC& StreamWriterC::Write(const char* text)
{
    WriteBytes(text, std::strlen(text));
    return *this;
}

StreamWriterC& StreamWriterC::WriteWide(const wchar_t* text)
{
    if (m_bUtf8) {
        WriteUtf8(text, std::wcslen(text));
    } else {
        const std::string bytes = StringC(text).ToCodePage();
        WriteBytes(bytes.data(), bytes.size());
    }
    return *this;
}

StreamWriterC& StreamWriterC::WriteLine()
{
    return Write("\r\n");
}

}  // namespace IO
