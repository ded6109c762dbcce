#pragma once

#include "API_Export.h"

#include <string>
#include <type_traits>

namespace GMP {

/// A typed record: values one after the other, as bytes.
class VELLOR_EXPORT GeometryRecordC {
public:
    GeometryRecordC(int kind = 0, const std::string& bytes = {}) : m_iKind(kind), m_strBytes(bytes) {}

    int GetKind() const { return m_iKind; }
    unsigned GetLength() const { return static_cast<unsigned>(m_strBytes.size()); }
    const std::string& GetBytes() const { return m_strBytes; }
    /// Goes on behind what was read last; false, and nothing read, past the end.
    bool Read(void* data, unsigned length);
    bool Write(const void* data, unsigned length);

    template <class T>
    requires std::is_arithmetic_v<T>
    bool ReadValue(T& value) { return Read(&value, sizeof value); }
    template <class T>
    requires std::is_arithmetic_v<T>
    void WriteValue(T value) { Write(&value, sizeof value); }

private:
    int m_iKind;
    std::string m_strBytes;
    std::size_t m_uPlace = 0;
};

}  // namespace GMP
