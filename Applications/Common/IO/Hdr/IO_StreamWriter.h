#pragma once

#include "API_String.h"

#include <cstdio>

namespace IO {

/// Writes text files: UTF-8 with a byte-order mark, or the controller's code page. Lines end in CR LF. Every failure is
/// an IOException; who needs to know whether the last bytes reached the medium calls Close.
class StreamWriterC {
public:
    /// The file stays closed.
    explicit StreamWriterC(const StringC& path, bool utf8 = true, unsigned lineLength = 512);
    virtual ~StreamWriterC();
    StreamWriterC(const StreamWriterC&) = delete;
    StreamWriterC& operator=(const StreamWriterC&) = delete;

    void CloseFile() { StreamWriterC::Close(); }
    /// The file must exist; its byte-order mark decides about the mode.
    virtual void OpenForAppend();
    virtual void Close();

    /// Creates or truncates the file. Closes what is open first.
    void Open();
    void Flush();
    /// Length of the lines to come, to be reserved at once.
    void SetBufferSize(unsigned length);

    StreamWriterC& Write(const char* text);  ///< the bytes unchanged, in both modes
    StreamWriterC& WriteWide(const wchar_t* text);
    StreamWriterC& WriteString(const StringC& text) { return WriteWide(text.c_str()); }
    StreamWriterC& WriteLine();  ///< CR LF

protected:
    bool IsOpen() const { return m_pFile != nullptr; }
    void WriteBytes(const void* data, std::size_t size);
    void WriteUtf8(const wchar_t* text, std::size_t length);

private:
    void OpenFile(const char* mode, const char* failure);

    FILE* m_pFile = nullptr;
    bool m_bUtf8;
    StringC m_strPath;
    std::string m_strLine;  ///< used again for each text
};

}  // namespace IO
