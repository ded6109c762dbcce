#pragma once

#include "API_Export.h"

#include <string>
#include <string_view>
#include <type_traits>

class StringC;

namespace API {

/// One argument of StringC::Format or API::Log, made from whatever the caller passes. Lives as long as the call.
class VELLOR_EXPORT FormatArgumentC {
public:
    enum KindT { Signed, Unsigned, Real, Narrow, Wide };

    template <class T>
    requires std::is_integral_v<T> || std::is_enum_v<T> FormatArgumentC(T value)
        : m_kind(std::is_signed_v<T> ? Signed : Unsigned), m_iBytes(sizeof(T))
    {
        if constexpr (std::is_enum_v<T>) {
            m_kind = Signed;
        }
        m_iValue = static_cast<long long>(value);
    }
    FormatArgumentC(double value) : m_kind(Real), m_dValue(value) {}
    FormatArgumentC(const char* text) : m_kind(Narrow), m_narrow(text != nullptr ? text : "") {}
    FormatArgumentC(const wchar_t* text) : m_kind(Wide), m_wide(text != nullptr ? text : L"") {}
    FormatArgumentC(const std::string& text) : m_kind(Narrow), m_narrow(text) {}
    FormatArgumentC(const std::wstring& text) : m_kind(Wide), m_wide(text) {}
    FormatArgumentC(const StringC& text);

    KindT m_kind;
    int m_iBytes = 0;  ///< of a whole number; decides how a negative one looks in hexadecimal
    long long m_iValue = 0;
    double m_dValue = 0;
    std::string_view m_narrow;
    std::wstring_view m_wide;
};

}  // namespace API
