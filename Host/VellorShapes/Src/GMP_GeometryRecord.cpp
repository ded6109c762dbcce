/*
 * Appends raw bytes to a string and reads them back from a moving place, so values must be read in
 * the order and sizes in which they were written.
 */
#include "GMP_GeometryRecord.h"

#include <cstring>

namespace GMP {

bool GeometryRecordC::Read(void* data, unsigned length)
{
    // Compares with what is left; a refused read does not move the place.
    if (length > m_strBytes.size() - m_uPlace) {
        return false;
    }
    std::memcpy(data, m_strBytes.data() + m_uPlace, length);
    m_uPlace += length;
    return true;
}

bool GeometryRecordC::Write(const void* data, unsigned length)
{
    m_strBytes.append(static_cast<const char*>(data), length);
    return true;
}

}  // namespace GMP
