/*
 * Fixes the layout of a scan file: a 16-byte header with the number of points, then 32 bytes for
 * each point, just as it lies in memory.
 */
#pragma once

#include "SIO_SdbPoint.h"

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace SIO {

static_assert(std::endian::native == std::endian::little, "scan files are little-endian");

struct SdbHeaderT {
    char m_mark[4] = {'V', 'S', 'D', 'B'};
    std::uint32_t m_uVersion = 1;
    std::uint64_t m_uCount = 0;
};

constexpr std::size_t SDB_POINT_SIZE = 32;
static_assert(sizeof(SdbHeaderT) == 16 && sizeof(SdbPointC) == SDB_POINT_SIZE && offsetof(SdbPointC, colour) == 26,
              "points lie in the file as they lie in memory");

}  // namespace SIO
