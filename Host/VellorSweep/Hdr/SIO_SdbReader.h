#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "SIO_PointIterator.h"

namespace SIO {

/// Position in a scan file, in blocks. Made before the file is open.
class SdbChunkIteratorC {
public:
    explicit SdbChunkIteratorC(unsigned blockSize) : m_uBlockSize(blockSize) {}

    /// Until the last point was delivered, none was found, or reading failed.
    bool HasMore() const { return m_bMore; }
    void Next() { ++m_uBlock; }

private:
    friend class SdbReaderC;
    unsigned m_uBlockSize;
    unsigned long long m_uBlock = 0;
    bool m_bMore = true;
};

/// Reads scans front to back; no buffer holds a whole file. Results are CPI::RC_OK or another code.
class VELLOR_EXPORT SdbReaderC {
public:
    SdbReaderC() = default;
    ~SdbReaderC() { Close(); }
    SdbReaderC(const SdbReaderC&) = delete;
    SdbReaderC& operator=(const SdbReaderC&) = delete;

    /// Fails for a file that is missing, of another kind, or shorter than its number of points says.
    int Open(const StringC& path, int = 1);
    int GetNumberOfPoints(unsigned& count) const;
    /// The iterator's block; only the last one can be shorter.
    int ReadPoints(SdbChunkIteratorC& place, PointIteratorI& points, unsigned& read);
    void Close();

private:
    int m_iFile = -1;
    unsigned long long m_uCount = 0;
    std::vector<SdbPointC> m_block;
};

/// Writes scans block by block. A scan cut short by an empty battery keeps every block written before.
class VELLOR_EXPORT SdbWriterC {
public:
    SdbWriterC() = default;
    ~SdbWriterC() { Close(); }
    SdbWriterC(const SdbWriterC&) = delete;
    SdbWriterC& operator=(const SdbWriterC&) = delete;

    int Create(const StringC& path);
    int WritePoints(const SdbPointC* points, unsigned count);
    int Close();

private:
    int m_iFile = -1;
    unsigned long long m_uCount = 0;
    std::vector<char> m_bytes;
};

}  // namespace SIO
