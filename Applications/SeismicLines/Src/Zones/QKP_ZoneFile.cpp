/*
 * Reads a zone file by copying its bytes straight into packed structs and checking them before
 * use. Open has to succeed first; then ReadRecord is called until it returns false. IsDamaged then
 * tells a regular end from a record that was cut off or refused.
 */
#include "QKP_ZoneFile.h"

#include "API_File.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <string_view>

namespace QKP {
namespace {

// As in the file: little-endian, without gaps.
#pragma pack(push, 1)
struct FileHeadT {
    char m_magic[4];
    char m_description[38];
    double m_bounds[4];  // latitude and longitude, the lowest and the highest
};
struct RecordHeadT {
    char m_kind[4];
    char m_datum[4];
    char m_description[40];
    double m_dSize;
    std::int16_t m_nPoints;
};
#pragma pack(pop)
static_assert(sizeof(FileHeadT) == 74 && sizeof(RecordHeadT) == 58);

template <std::size_t SIZE>
StringC ReadText(const char (&bytes)[SIZE])
{
    // A text that fills its field has no closing zero, so the search stops at SIZE.
    return StringC::FromCodePage(std::string(bytes, strnlen(bytes, SIZE)));
}

bool IsOnEarth(const GeodeticPointT& point)
{
    // NaN fails both comparisons and is refused too. Longitudes may count from -180 or from 0 up
    // to 360.
    return std::abs(point.m_dLatitude) <= 90.0 && std::abs(point.m_dLongitude) <= 360.0;
}

}  // namespace

bool ZoneFileC::Open(const StringC& path)
{
    m_pFile.reset(API::OpenFile(path, "rb"));
    FileHeadT head;
    if (m_pFile == nullptr || std::fread(&head, sizeof head, 1, m_pFile.get()) != 1 ||
        std::string_view(head.m_magic, 4) != "QWMB") {
        return false;
    }
    m_bounds = {GeodeticPointT{head.m_bounds[0], head.m_bounds[1]}, {head.m_bounds[2], head.m_bounds[3]}};
    if (!std::ranges::all_of(m_bounds, IsOnEarth)) {
        return false;
    }
    m_strDescription = ReadText(head.m_description);
    m_bDamaged = false;
    return true;
}

bool ZoneFileC::ReadRecord(RecordT& record)
{
    constexpr std::string_view kinds[] = {"CIRC", "RECT", "POLY"};
    RecordHeadT head;
    // Read in single bytes to tell the cases apart: 0 is the end of the file, 30 of 58 a record
    // cut off.
    const std::size_t read = std::fread(&head, 1, sizeof head, m_pFile.get());
    if (read == 0) {
        return false;
    }
    const auto* const kind = std::ranges::find(kinds, std::string_view(head.m_kind, 4));
    m_bDamaged = read != sizeof head || kind == std::end(kinds) || std::string_view(head.m_datum, 4) != "WG84" ||
                 !std::isfinite(head.m_dSize);
    if (m_bDamaged) {
        return false;
    }
    // The position in kinds becomes the enum value, so both must keep the same order: "POLY" at 2
    // is ZF_Polygon.
    record.m_eKind = static_cast<KindT>(kind - kinds);
    record.m_strDescription = ReadText(head.m_description);
    record.m_dSize = head.m_dSize;
    record.m_points.resize(static_cast<std::size_t>(std::max<int>(head.m_nPoints, 0)));
    m_bDamaged = std::fread(record.m_points.data(), sizeof(GeodeticPointT), record.m_points.size(), m_pFile.get()) !=
                     record.m_points.size() ||
                 !std::ranges::all_of(record.m_points, IsOnEarth);
    return !m_bDamaged;
}

int ZoneFileC::CountZones(const RecordT& record)
{
    const int points = static_cast<int>(record.m_points.size());
    switch (record.m_eKind) {
        case ZF_Circles:
            return points;
        case ZF_Rectangles:
            // Each pair of neighbours on the axis makes one: 3 points give 2 rectangles, a single
            // point none.
            return std::max(points - 1, 0);
        default:
            return std::min(points, 1);
    }
}

}  // namespace QKP
