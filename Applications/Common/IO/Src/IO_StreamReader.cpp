/*
 * Reads a file through a C stream. Open chooses the mode and steps over a byte-order mark;
 * ReadLine then collects bytes in one string, used again for each line, and hands out a pointer
 * into it. That is why Close and SetBufferSize, which clear the string, also end the life of the
 * last line.
 */
#include "IO_StreamReader.h"

#include "API_Assert.h"
#include "API_File.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"

#include <cstring>
#include <utility>

namespace IO {
namespace {

[[noreturn]] void Fail(const char* message)
{
    throw IOException(message, "StreamReaderC");
}

const char* GetOpenMode(int mode)
{
    switch (mode) {
        case StreamReaderC::SR_Text:
            return "r";
        case StreamReaderC::SR_Append:
            return "a+";
        case StreamReaderC::SR_Binary:
            return "rb";
        case StreamReaderC::SR_Create:
            return "wb";
        default:
            return nullptr;
    }
}

}  // namespace

StreamReaderC::~StreamReaderC()
{
    // Doesn't call Close, which may throw.
    if (m_pStream != nullptr) {
        std::fclose(m_pStream);
    }
}

void StreamReaderC::SetPath(const StringC& path)
{
    if (VERIFY(m_pStream == nullptr)) {
        m_strPath = path;
    }
}

void StreamReaderC::SetBufferSize(unsigned size)
{
    m_uBufferSize = size;
    m_strLine.clear();
}

void StreamReaderC::Open(int mode, const StringC& path)
{
    if (!VERIFY(m_pStream == nullptr)) {
        Close();
    }
    if (!path.IsEmpty()) {
        m_strPath = path;
    }
    const char* const openMode = GetOpenMode(mode);
    // An unknown mode fails in the same way as a file that can't be opened.
    m_pStream = openMode != nullptr ? API::OpenFile(m_strPath, openMode) : nullptr;
    if (m_pStream == nullptr) {
        Fail("Opening file failed.");
    }
    m_bText = mode == SR_Text;

    char start[3];
    const bool hasMark = std::fread(start, 1, 3, m_pStream) == 3 && std::memcmp(start, "\xEF\xBB\xBF", 3) == 0;
    // Also needed for files shorter than three bytes: fread has met their end, and fseek clears
    // that state.
    std::fseek(m_pStream, hasMark ? 3 : 0, SEEK_SET);
}

int StreamReaderC::ReadCharacter()
{
    // Reads without locking the stream, so one reader must not be used by two threads at once.
    const int character = getc_unlocked(m_pStream);
    if (m_bText && character == '\r') {
        const int next = getc_unlocked(m_pStream);
        if (next == '\n') {
            return next;
        }
        // A CR alone is kept, and the byte behind it goes back for the next call. Putting back EOF
        // does nothing.
        std::ungetc(next, m_pStream);
    }
    return character;
}

const char* StreamReaderC::ReadLine()
{
    if (m_pStream == nullptr) {
        return nullptr;
    }
    m_strLine.clear();
    int character = 0;
    // One place is kept for the terminating zero: a size of 512 gives up to 511 bytes. The size is
    // tested first, as otherwise a byte would be read and lost when the piece is full.
    while (m_strLine.size() + 1 < m_uBufferSize && (character = ReadCharacter()) != EOF) {
        if (character == '\n') {
            return m_strLine.c_str();
        }
        m_strLine += static_cast<char>(character);
    }
    // EOF also stands for a read error, which must not pass as the end of the file.
    if (std::ferror(m_pStream) != 0) {
        Fail("Failed when processing buffer");
    }
    // An empty line has returned "" above, so null means the end. A last line without a line end
    // still arrives.
    return m_strLine.empty() ? nullptr : m_strLine.c_str();
}

long StreamReaderC::Tell() const
{
    return m_pStream != nullptr ? std::ftell(m_pStream) : 0;
}

void StreamReaderC::Seek(long position)
{
    if (m_pStream != nullptr) {
        // Counts from the start of the file, so 0 leads to a byte-order mark again, not behind it.
        std::fseek(m_pStream, position, SEEK_SET);
    }
}

unsigned long long StreamReaderC::GetFileSize() const
{
    return File::GetSize(Path::ToFilesystemPath(m_strPath));
}

void StreamReaderC::Close()
{
    m_strLine.clear();
    // The member is null before the result is known, so the destructor doesn't close a second time
    // after an exception.
    if (VERIFY(m_pStream != nullptr) && std::fclose(std::exchange(m_pStream, nullptr)) != 0) {
        Fail("Closing file failed.");
    }
}

}  // namespace IO
