#pragma once

#include "API_String.h"
#include "GMP_GeometryRecord.h"

#include <string>
#include <type_traits>

namespace ODM {

/// Writes values one after the other.
class DbPackerC {
public:
    template <class ValueT>
    void Exchange(ValueT& value)
    {
        static_assert(std::is_arithmetic_v<ValueT>);
        m_record.Write(&value, sizeof value);
    }
    void Exchange(StringC& text)
    {
        const std::string bytes = text.ToUtf8();
        auto length = static_cast<unsigned>(bytes.size());
        Exchange(length);
        m_record.Write(bytes.data(), length);
    }

    const std::string& GetBytes() const { return m_record.GetBytes(); }

private:
    GMP::GeometryRecordC m_record;
};

/// Reads them back in the same order. A value behind the end stays as it is: the record was written before there was
/// such a value.
class DbUnpackerC {
public:
    explicit DbUnpackerC(const std::string& bytes) : m_record(0, bytes) {}

    template <class ValueT>
    void Exchange(ValueT& value)
    {
        static_assert(std::is_arithmetic_v<ValueT>);
        m_record.Read(&value, sizeof value);
    }
    void Exchange(bool& value)
    {
        unsigned char byte = value;
        Exchange(byte);
        value = byte != 0;  // in a damaged job it can be anything
    }
    void Exchange(StringC& text)
    {
        unsigned length = 0;
        Exchange(length);
        std::string bytes(std::min(length, m_record.GetLength()), '\0');
        if (length != 0 && m_record.Read(bytes.data(), length)) {
            text = StringC(bytes);
        }
    }

private:
    GMP::GeometryRecordC m_record;
};

}  // namespace ODM
