/*
 * Packs values into a plain row of bytes and takes them out again. Nothing in the bytes tells
 * their types, so both ends must call matching methods in the same order. Lists and texts have
 * their count in front, in the machine's own layout.
 */
#pragma once

#include "API_String.h"

#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

/// Values in a row of bytes, on their way from the process that reads the file.
class IfcWriterC {
public:
    template <class ValueT>
    requires std::is_trivially_copyable_v<ValueT>
    void Add(const ValueT& value) { m_strBytes.append(reinterpret_cast<const char*>(&value), sizeof value); }
    // The elements go as raw bytes, unchecked, so they must be trivially copyable, too.
    template <class ValueT>
    void Add(const std::vector<ValueT>& values)
    {
        Add(values.size());
        m_strBytes.append(reinterpret_cast<const char*>(values.data()), values.size() * sizeof(ValueT));
    }
    void Add(const StringC& text)
    {
        const std::string bytes = text.ToUtf8();
        Add(std::vector<char>(bytes.begin(), bytes.end()));
    }
    const std::string& GetBytes() const { return m_strBytes; }

private:
    std::string m_strBytes;
};

class IfcRecordC {
public:
    // Keeps only a view: the bytes must outlive the record.
    explicit IfcRecordC(std::string_view bytes) : m_bytes(bytes) {}

    /// Zero beyond the end.
    template <class ValueT>
    ValueT Get()
    {
        ValueT value{};
        Take(&value, 1, sizeof value);
        return value;
    }
    template <class ValueT>
    std::vector<ValueT> GetList()
    {
        const auto count = Get<std::size_t>();
        // A count that exceeds the bytes left gives an empty list, not a huge allocation. Dividing
        // avoids the overflow that a product could have.
        std::vector<ValueT> values(count <= m_bytes.size() / sizeof(ValueT) ? count : 0);
        Take(values.data(), values.size(), sizeof(ValueT));
        return values;
    }
    StringC GetText()
    {
        const std::vector<char> bytes = GetList<char>();
        return StringC(std::string(bytes.begin(), bytes.end()));
    }
    bool IsAtEnd() const { return m_bytes.empty(); }

private:
    void Take(void* values, std::size_t count, std::size_t size)
    {
        // All or nothing: with too few bytes left, the target keeps its zeros.
        if (count > 0 && count * size <= m_bytes.size()) {
            std::memcpy(values, m_bytes.data(), count * size);
            m_bytes.remove_prefix(count * size);
        }
    }

    std::string_view m_bytes;
};
