#pragma once

#include "API_String.h"

#include <cstdio>
#include <string>

namespace IO {

/// Reads text files line by line and hands out the lines as raw bytes; a byte-order mark is skipped. A line longer than
/// the buffer comes in pieces. Failures are IOExceptions.
class StreamReaderC {
public:
    enum ModeT {
        SR_Text = 1,  ///< CR LF arrives as one line end
        SR_Append = 2,
        SR_Binary = 3,  ///< CR stays in the line
        SR_Create = 4,
    };

    StreamReaderC() = default;
    explicit StreamReaderC(const StringC& path) : m_strPath(path) {}
    ~StreamReaderC();
    StreamReaderC(const StreamReaderC&) = delete;
    StreamReaderC& operator=(const StreamReaderC&) = delete;

    /// Only while closed.
    void SetPath(const StringC& path);
    /// Terminating zero included; 512 at first. The current line is lost.
    void SetBufferSize(unsigned size);
    /// An empty path keeps the one given before.
    void Open(int mode, const StringC& path = StringC());
    bool IsOpen() const { return m_pStream != nullptr; }
    /// Null at the end of the file; else valid until the next call.
    const char* ReadLine();
    long Tell() const;
    void Seek(long position);
    /// Of the file at the path, open or not; 0 when it cannot be read.
    unsigned long long GetFileSize() const;
    void Close();

private:
    int ReadCharacter();

    unsigned m_uBufferSize = 512;
    FILE* m_pStream = nullptr;
    bool m_bText = false;
    StringC m_strPath;
    std::string m_strLine;
};

}  // namespace IO
