/*
 * Reads and writes scans at explicit places in the file. The writer puts new points behind those
 * already counted, syncs them and then raises the count in the header. The reader goes by that
 * count: it ignores what follows the last counted point and refuses a file too short for it. A
 * block reaches the caller's iterator only after it was read and checked as a whole.
 */
#include "SIO_SdbReader.h"

#include "API_File.h"
#include "API_SyncFolder.h"
#include "CPI_Result.h"
#include "SIO_SdbFormat.h"

#include <algorithm>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace SIO {
namespace {

/// The system may give less than asked for.
bool ReadFully(int file, void* target, std::size_t size, unsigned long long place)
{
    auto* bytes = static_cast<char*>(target);
    while (size > 0) {
        const ssize_t got = pread(file, bytes, size, static_cast<off_t>(place));
        // Zero means the end of the file, so a block that is not there in full fails like a read
        // error.
        if (got <= 0) {
            return false;
        }
        bytes += got;
        size -= static_cast<std::size_t>(got);
        place += static_cast<unsigned long long>(got);
    }
    return true;
}

bool WriteFully(int file, const void* source, std::size_t size, unsigned long long place)
{
    const auto* bytes = static_cast<const char*>(source);
    while (size > 0) {
        const ssize_t put = pwrite(file, bytes, size, static_cast<off_t>(place));
        if (put <= 0) {
            return false;
        }
        bytes += put;
        size -= static_cast<std::size_t>(put);
        place += static_cast<unsigned long long>(put);
    }
    return true;
}

/// Whatever spoilt a part of the file hardly left these three bytes of each point at zero.
bool IsDamaged(const SdbPointC& point)
{
    const auto* bytes = reinterpret_cast<const unsigned char*>(&point);
    // Coordinates take bytes 0 to 23, intensity 24 and 25, colour 26 to 28. The last three are
    // padding, which WritePoints leaves at zero.
    return (bytes[29] | bytes[30] | bytes[31]) != 0;
}

constexpr unsigned long long GetPlace(unsigned long long point)
{
    return sizeof(SdbHeaderT) + point * SDB_POINT_SIZE;
}

}  // namespace

int SdbReaderC::Open(const StringC& path, int)
{
    Close();
    m_iFile = open(API::ToSystemPath(path).c_str(), O_RDONLY | O_CLOEXEC);
    SdbHeaderT header;
    const SdbHeaderT expected;
    struct stat state {};
    // The header is read before the size is used: this proves at least 16 bytes, so the unsigned
    // subtraction cannot wrap. Dividing the size, instead of multiplying the count, keeps a huge
    // count from overflowing. For 10 points, 368 bytes give room for 11 and pass; 304 give 9 and
    // fail.
    if (m_iFile < 0 || fstat(m_iFile, &state) != 0 || !ReadFully(m_iFile, &header, sizeof header, 0) ||
        !std::equal(header.m_mark, header.m_mark + 4, expected.m_mark) || header.m_uVersion != expected.m_uVersion ||
        header.m_uCount > (static_cast<unsigned long long>(state.st_size) - sizeof header) / SDB_POINT_SIZE) {
        Close();
        return CPI::RC_FAILED;
    }
    m_uCount = header.m_uCount;
    return CPI::RC_OK;
}

int SdbReaderC::GetNumberOfPoints(unsigned& count) const
{
    if (m_iFile < 0) {
        return CPI::RC_FAILED;
    }
    count = static_cast<unsigned>(m_uCount);
    return CPI::RC_OK;
}

int SdbReaderC::ReadPoints(SdbChunkIteratorC& place, PointIteratorI& points, unsigned& read)
{
    read = 0;
    const unsigned long long first = place.m_uBlock * place.m_uBlockSize;
    // With 20000 points and blocks of 15000, block 1 starts at 15000 and gets 5000. Past the end
    // the count is 0, which succeeds without delivering anything.
    const auto count = first < m_uCount ? std::min<unsigned long long>(place.m_uBlockSize, m_uCount - first) : 0;
    m_block.resize(count);
    if (m_iFile < 0 || !ReadFully(m_iFile, m_block.data(), count * SDB_POINT_SIZE, GetPlace(first)) ||
        std::ranges::any_of(m_block, IsDamaged)) {
        place.m_bMore = false;
        return CPI::RC_FAILED;
    }
    place.m_bMore = count > 0 && first + count < m_uCount;
    read = static_cast<unsigned>(count);
    if (count > 0) {
        points.Append(m_block.data(), read);
    }
    return CPI::RC_OK;
}

void SdbReaderC::Close()
{
    if (m_iFile >= 0) {
        close(m_iFile);
    }
    m_iFile = -1;
    m_uCount = 0;
}

int SdbWriterC::Create(const StringC& path)
{
    Close();
    const std::filesystem::path file = API::ToSystemPath(path);
    m_iFile = open(file.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    API::SyncFolder(file.parent_path());
    m_uCount = 0;
    const SdbHeaderT header;
    return m_iFile >= 0 && WriteFully(m_iFile, &header, sizeof header, 0) ? CPI::RC_OK : CPI::RC_FAILED;
}

int SdbWriterC::WritePoints(const SdbPointC* points, unsigned count)
{
    // The padding of points in memory is not zero.
    m_bytes.assign(std::size_t{count} * SDB_POINT_SIZE, 0);
    for (unsigned i = 0; i < count; ++i) {
        std::memcpy(&m_bytes[i * SDB_POINT_SIZE], &points[i], offsetof(SdbPointC, colour) + sizeof points[i].colour);
    }
    SdbHeaderT header;
    header.m_uCount = m_uCount + count;
    // If a step fails, m_uCount stays and the next call writes to the same place again. The new
    // header is synced with the next block or in Close.
    const bool written = m_iFile >= 0 && WriteFully(m_iFile, m_bytes.data(), m_bytes.size(), GetPlace(m_uCount)) &&
                         fdatasync(m_iFile) == 0 && WriteFully(m_iFile, &header, sizeof header, 0);
    if (!written) {
        return CPI::RC_FAILED;
    }
    m_uCount = header.m_uCount;
    return CPI::RC_OK;
}

int SdbWriterC::Close()
{
    if (m_iFile < 0) {
        return CPI::RC_OK;
    }
    // The file is closed even if syncing failed, so the descriptor is not lost.
    const bool isOnDisk = fdatasync(m_iFile) == 0;
    const bool isClosed = close(m_iFile) == 0;
    m_iFile = -1;
    return isOnDisk && isClosed ? CPI::RC_OK : CPI::RC_FAILED;
}

}  // namespace SIO
