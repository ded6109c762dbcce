/*
 * Reads polygons straight from the .shp by the offsets in the .shx, and attributes from the .dbf
 * through shapelib. Open has to succeed first: it tests the headers and sets the record count, the
 * shape type and the file size on which the later reads rely. ReadShape and CountPoints both go
 * through ReadHead, which holds the counts of a record against the file size before memory is
 * reserved for them. Record indices start at 0, the record numbers in the file at 1.
 */
#include "SHP_EsriShapefile.h"

#include "API_File.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace QKP {
namespace {

constexpr std::int64_t HEADER = 100;

// File code, lengths, offsets and record numbers are big-endian; shape types, boxes, counts and
// points are little-endian and are read as they stand, hence the assertion. The bytes 00 00 27 0A
// give 9994.
std::int32_t FromBigEndian(std::int32_t value)
{
    static_assert(std::endian::native == std::endian::little);
    return static_cast<std::int32_t>(__builtin_bswap32(static_cast<std::uint32_t>(value)));
}

std::int64_t GetSize(FILE* file)
{
    return std::fseek(file, 0, SEEK_END) == 0 ? std::ftell(file) : 0;
}

template <class T>
bool ReadAt(FILE* file, std::int64_t place, T* values, std::size_t count = 1)
{
    // Seeks each time, so no read depends on the one before. Beyond the end fread comes up short
    // and the result is false.
    return std::fseek(file, static_cast<long>(place), SEEK_SET) == 0 &&
           std::fread(values, sizeof(T), count, file) == count;
}

/// The library trusts a table whose fields reach beyond its records.
bool IsSoundTable(FILE* file)
{
    constexpr std::int64_t fieldSize = 32, widthAt = 16;
    std::uint32_t records = 0;
    std::uint16_t lengths[2];  // of the header and of a record
    if (!ReadAt(file, 4, &records) || !ReadAt(file, 8, lengths, 2) || lengths[0] < fieldSize ||
        lengths[0] + std::int64_t{records} * lengths[1] > GetSize(file)) {
        return false;
    }
    // Starts at 1 for the deletion mark in front of a record. Fields of 20 and 10 thus need
    // records of at least 31 bytes.
    int width = 1;
    for (std::int64_t field = fieldSize; field + fieldSize <= lengths[0]; field += fieldSize) {
        unsigned char name = 0, fieldWidth = 0;
        if (!ReadAt(file, field, &name) || !ReadAt(file, field + widthAt, &fieldWidth)) {
            return false;
        }
        constexpr unsigned char endOfFields = 0x0D;
        if (name == endOfFields) {
            break;
        }
        width += fieldWidth;
    }
    return width <= lengths[1];
}

}  // namespace

/// Where the parts and points of a shape stand. Both counts are 0 for a shape without geometry.
struct EsriShapefileC::ShapeHeadT {
    std::int64_t m_iParts = 0;
    std::int64_t m_iPoints = 0;
    std::int32_t m_iPartCount = 0;
    std::int32_t m_iPointCount = 0;
};

EsriShapefileC::EsriShapefileC() = default;

EsriShapefileC::~EsriShapefileC() = default;

void EsriShapefileC::TableCloserT::operator()(DBFInfo* table) const
{
    DBFClose(table);
}

EsriShapefileC::ErrorT EsriShapefileC::Open(const StringC& base)
{
    m_pShp.reset(API::OpenFile(base + L".shp", "rb"));
    m_pShx.reset(API::OpenFile(base + L".shx", "rb"));
    // Opened just to test it and closed on return; DBFOpen opens the path itself.
    const FileT table(API::OpenFile(base + L".dbf", "rb"));
    if (m_pShp == nullptr || m_pShx == nullptr || table == nullptr) {
        return m_pShp == nullptr ? SE_NoShp : m_pShx == nullptr ? SE_NoShx : SE_NoDbf;
    }
    m_pTable.reset(IsSoundTable(table.get()) ? DBFOpen(API::ToSystemPath(base + L".dbf").c_str(), "rb") : nullptr);
    if (m_pTable == nullptr) {
        return SE_BadDbf;
    }

    constexpr std::int32_t fileCode = 9994;
    constexpr std::int64_t entry = 8;
    std::int32_t code = 0, length = 0;
    double box[4];
    m_iSize = GetSize(m_pShp.get());
    if (!ReadAt(m_pShp.get(), 0, &code) || FromBigEndian(code) != fileCode ||
        !ReadAt(m_pShp.get(), 32, &m_iShapeType) || !ReadAt(m_pShp.get(), 36, box, 4) ||
        !std::ranges::all_of(box, [](double value) { return std::isfinite(value); }) ||
        !ReadAt(m_pShx.get(), 24, &length)) {
        return SE_BadShp;
    }
    // Lengths count 16-bit words. 62 of them are 124 bytes: 100 of header and three entries of 8.
    const std::int64_t indexSize = 2 * std::int64_t{FromBigEndian(length)};
    if (indexSize < HEADER || indexSize > GetSize(m_pShx.get())) {
        return SE_BadShp;
    }
    m_iRecords = static_cast<int>((indexSize - HEADER) / entry);
    m_lowest = {box[0], box[1]};
    m_highest = {box[2], box[3]};
    return IsIndexOlder() ? SE_BadShx : SE_None;
}

/// Behind the last shape that it knows stands the next one: nobody copied the index along.
bool EsriShapefileC::IsIndexOlder() const
{
    constexpr std::int64_t recordHead = 8;
    std::int32_t last[2]{};  // offset and length, in words
    std::int64_t end = HEADER;
    if (m_iRecords > 0) {
        if (!ReadAt(m_pShx.get(), HEADER + 8 * std::int64_t{m_iRecords - 1}, last, 2)) {
            return true;
        }
        // A first record with one part and five points starts at word 50 and holds 64 words, so it
        // ends at 2 * (50 + 64) + 8 = 236. If number 2 stands there, the index is older; if the
        // file ends there, ReadAt fails and the index is taken as current.
        end = 2 * (std::int64_t{FromBigEndian(last[0])} + FromBigEndian(last[1])) + recordHead;
    }
    std::int32_t number = 0;
    return ReadAt(m_pShp.get(), end, &number) && FromBigEndian(number) == m_iRecords + 1;
}

bool EsriShapefileC::ReadHead(int index, ShapeHeadT& head)
{
    constexpr std::int64_t recordHead = 8, countsAt = 44, partsAt = 52;
    std::int32_t offset = 0, type = 0;
    std::int32_t counts[2];
    head = ShapeHeadT();
    if (index < 0 || index >= m_iRecords || !ReadAt(m_pShx.get(), HEADER + 8 * std::int64_t{index}, &offset)) {
        return false;
    }
    const std::int64_t record = 2 * std::int64_t{FromBigEndian(offset)};
    if (record < HEADER || !ReadAt(m_pShp.get(), record + recordHead, &type)) {
        return false;
    }
    // A null shape is sound: both counts stay 0.
    if (type == 0) {
        return true;
    }
    if (type != m_iShapeType || !ReadAt(m_pShp.get(), record + countsAt, counts, 2) || counts[0] < 0 || counts[1] < 0) {
        return false;
    }
    head.m_iPartCount = counts[0];
    head.m_iPointCount = counts[1];
    head.m_iParts = record + partsAt;
    head.m_iPoints = head.m_iParts + 4 * std::int64_t{counts[0]};
    // For a record at 100 with one part and five points: parts at 152, points at 156, end at 236.
    // Heights and measures stand behind that and are not read. A count that is too large fails
    // here, before ReadShape reserves memory for it.
    return head.m_iPoints + 16 * std::int64_t{counts[1]} <= m_iSize;
}

bool EsriShapefileC::CountPoints(int index, unsigned& points)
{
    ShapeHeadT head;
    if (!ReadHead(index, head)) {
        return false;
    }
    points = static_cast<unsigned>(head.m_iPointCount);
    return true;
}

bool EsriShapefileC::ReadShape(int index, std::vector<RingT>& parts)
{
    parts.clear();
    ShapeHeadT head;
    if (!ReadHead(index, head)) {
        return false;
    }
    std::vector<std::int32_t> starts(static_cast<std::size_t>(head.m_iPartCount));
    RingT points(static_cast<std::size_t>(head.m_iPointCount));
    if (points.empty()) {
        return true;
    }
    if (!ReadAt(m_pShp.get(), head.m_iParts, starts.data(), starts.size()) ||
        !ReadAt(m_pShp.get(), head.m_iPoints, points.data(), points.size()) ||
        !std::ranges::all_of(points, [](VertexT p) { return std::isfinite(p.m_dX) && std::isfinite(p.m_dY); })) {
        return false;
    }
    // The point count closes the list, so being sorted proves that every start lies within the
    // points. Starts 0 and 5 of 10 points become 0, 5, 10: two rings of five. Points without a
    // part fail here too, as the list then begins with the point count.
    starts.push_back(head.m_iPointCount);
    if (starts.front() != 0 || !std::ranges::is_sorted(starts)) {
        return false;
    }
    for (std::size_t part = 0; part + 1 < starts.size(); ++part) {
        parts.emplace_back(points.begin() + starts[part], points.begin() + starts[part + 1]);
    }
    return true;
}

StringC EsriShapefileC::GetAttribute(int index, const char* field) const
{
    const int column = DBFGetFieldIndex(m_pTable.get(), field);
    const char* const text = column >= 0 ? DBFReadStringAttribute(m_pTable.get(), index, column) : nullptr;
    return StringC(text);
}

}  // namespace QKP
