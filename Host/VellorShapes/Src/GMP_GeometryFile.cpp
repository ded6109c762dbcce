/*
 * Keeps geometries in a binary file that starts with MAGIC, followed by records of a head and as
 * many bytes as the head says. AddRecord appends and flushes. For reading, OpenRecords must
 * succeed first: it walks the whole chain of records and sets m_iNext to the first, from where
 * GetNextRecord goes on. Reading and appending share one file handle, so each seeks to its own
 * place before it starts.
 */
#include "GMP_GeometryFile.h"

#include "API_File.h"
#include "GMP_GeometryBase.h"

#include <cstdint>
#include <utility>

namespace GMP {
namespace {

constexpr char MAGIC[8] = {'V', 'G', 'E', 'O', 'M', '1', '\r', '\n'};

// Written and read as raw memory, so order and size of the fields are part of the file format.
struct HeadT {
    std::int32_t m_iKind;
    std::uint32_t m_uLength;
};

}  // namespace

bool GeometryFileC::Open(const StringC& path)
{
    Close();
    m_strPath = path;
    m_pFile = API::OpenFile(path, "r+b");
    // The first mode needs an existing file and keeps its content; if that fails, Clear creates an
    // empty one and Prepare writes the mark.
    return m_pFile != nullptr || (Clear() && Prepare());
}

void GeometryFileC::Close()
{
    if (FILE* const file = std::exchange(m_pFile, nullptr)) {
        std::fclose(file);
    }
}

bool GeometryFileC::Clear()
{
    Close();
    m_iNext = 0;
    // This mode empties the file. The mark is not written here but by the next Prepare, which
    // AddRecord calls.
    m_pFile = API::OpenFile(m_strPath, "w+b");
    return m_pFile != nullptr;
}

bool GeometryFileC::Prepare()
{
    // Besides finding the end, the seek is what C requires between reading and writing on the same
    // stream.
    if (m_pFile == nullptr || std::fseek(m_pFile, 0, SEEK_END) != 0) {
        return false;
    }
    return std::ftell(m_pFile) > 0 || (std::fwrite(MAGIC, sizeof MAGIC, 1, m_pFile) == 1 && std::fflush(m_pFile) == 0);
}

bool GeometryFileC::AddRecord(int kind, const void* data, unsigned length)
{
    const HeadT head{kind, length};
    // Stops at the first step that fails. Length 0 is handled apart because fwrite then returns 0,
    // which would look like an error.
    return Prepare() && std::fwrite(&head, sizeof head, 1, m_pFile) == 1 &&
           (length == 0 || std::fwrite(data, length, 1, m_pFile) == 1) && std::fflush(m_pFile) == 0;
}

bool GeometryFileC::AddRecord(int kind, const GeometryBaseC& geometry, const void* fields, unsigned length)
{
    GeometryRecordC record(kind);
    // The caller's fields follow the geometry in the same record, so a reader has to load the
    // geometry first.
    return geometry.Store(record) == S_OK && record.Write(fields, length) &&
           AddRecord(kind, record.GetBytes().data(), record.GetLength());
}

bool GeometryFileC::OpenRecords()
{
    if (m_pFile == nullptr) {
        m_pFile = API::OpenFile(m_strPath, "r+b");
    }
    if (m_pFile == nullptr || std::fseek(m_pFile, 0, SEEK_END) != 0) {
        return false;
    }
    // Every record has to be whole, or the file counts as damaged.
    const long end = std::ftell(m_pFile);
    char magic[sizeof MAGIC];
    std::rewind(m_pFile);
    if (std::fread(magic, sizeof magic, 1, m_pFile) != 1 || std::string_view(magic, 8) != std::string_view(MAGIC, 8)) {
        return false;
    }
    m_iNext = sizeof MAGIC;
    HeadT head;
    long place = m_iNext;
    while (place < end) {
        std::fseek(m_pFile, place, SEEK_SET);
        if (std::fread(&head, sizeof head, 1, m_pFile) != 1) {
            return false;
        }
        // Steps from head to head without reading the contents. A first record of 20 bytes leads
        // from 8 to 8 + 8 + 20 = 36.
        place += static_cast<long>(sizeof head) + static_cast<long>(head.m_uLength);
    }
    // A last record that is cut short puts place beyond the end. A file with the mark alone gives
    // false as well.
    return place == end && end > m_iNext;
}

bool GeometryFileC::GetNextRecord(GeometryRecordC& record)
{
    HeadT head;
    if (m_pFile == nullptr || std::fseek(m_pFile, m_iNext, SEEK_SET) != 0 ||
        std::fread(&head, sizeof head, 1, m_pFile) != 1) {
        return false;
    }
    std::string bytes(head.m_uLength, '\0');
    if (head.m_uLength > 0 && std::fread(bytes.data(), head.m_uLength, 1, m_pFile) != 1) {
        return false;
    }
    // Moves on only after a whole record, so a failed call leaves both the place and the caller's
    // record unchanged.
    m_iNext = std::ftell(m_pFile);
    record = GeometryRecordC(head.m_iKind, bytes);
    return true;
}

}  // namespace GMP
