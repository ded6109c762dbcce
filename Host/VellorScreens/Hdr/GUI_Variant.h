#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <utility>
#include <variant>

namespace GUI {

/// A property's value: a number, a text, a pair of whole numbers or nothing.
class VELLOR_EXPORT VariantC {
public:
    VariantC() = default;
    VariantC(double value) : m_value(value) {}
    VariantC(const StringC& text) : m_value(text) {}
    VariantC(const std::pair<int, int>& pair) : m_value(pair) {}
    VariantC(int first, int second) : m_value(std::pair(first, second)) {}

    bool IsEmpty() const { return std::holds_alternative<std::monostate>(m_value); }

    // 0, an empty text or a pair of zeros for a value of another type.
    double GetDouble() const { return Get<double>(); }
    StringC GetString() const { return Get<StringC>(); }
    std::pair<int, int> GetPair() const { return Get<std::pair<int, int>>(); }

    template <class T>
    bool Holds() const
    {
        return std::holds_alternative<T>(m_value);
    }

private:
    template <class T>
    T Get() const
    {
        const T* value = std::get_if<T>(&m_value);
        return value ? *value : T();
    }

    std::variant<std::monostate, double, StringC, std::pair<int, int>> m_value;
};

}  // namespace GUI
