#include "API_Format.h"

#include "API_CodePage.h"
#include "API_String.h"

#include <charconv>

namespace API {
namespace {

/// What stands between "%" and the letter.
struct ConversionT {
    bool m_bLeft = false;
    bool m_bPlus = false;
    bool m_bBlank = false;
    bool m_bZeros = false;
    bool m_bPrefix = false;
    int m_iWidth = 0;
    int m_iPrecision = -1;
    wchar_t m_letter = 0;
};

constexpr int largestNumber = 1000;  // of width and precision; texts may come from outside

int ReadNumber(std::wstring_view format, std::size_t& position)
{
    int number = 0;
    for (; position < format.size() && format[position] >= L'0' && format[position] <= L'9'; ++position) {
        number = std::min(number * 10 + static_cast<int>(format[position] - L'0'), largestNumber);
    }
    return number;
}

/// Reads what follows a "%" and moves the position behind it. None when it is no conversion.
std::optional<ConversionT> ReadConversion(std::wstring_view format, std::size_t& position)
{
    constexpr std::wstring_view lengths = L"hlLqjzt";
    constexpr std::wstring_view letters = L"diuxXcsSfFeEgG";

    ConversionT conversion;
    std::size_t i = position;
    for (; i < format.size(); ++i) {
        const wchar_t flag = format[i];
        if (flag == L'-') {
            conversion.m_bLeft = true;
        } else if (flag == L'+') {
            conversion.m_bPlus = true;
        } else if (flag == L' ') {
            conversion.m_bBlank = true;
        } else if (flag == L'0') {
            conversion.m_bZeros = true;
        } else if (flag == L'#') {
            conversion.m_bPrefix = true;
        } else {
            break;
        }
    }
    conversion.m_iWidth = ReadNumber(format, i);
    if (i < format.size() && format[i] == L'.') {
        conversion.m_iPrecision = ReadNumber(format, ++i);
    }
    while (i < format.size() && lengths.find(format[i]) != lengths.npos) {
        ++i;
    }
    if (i == format.size() || letters.find(format[i]) == letters.npos) {
        return std::nullopt;
    }
    conversion.m_letter = format[i];
    position = i + 1;
    return conversion;
}

std::string FormatReal(double value, const ConversionT& conversion)
{
    char buffer[largestNumber + 400];  // the longest double has 309 digits before the point
    const int precision = conversion.m_iPrecision < 0 ? 6 : conversion.m_iPrecision;
    const auto write = [&](auto... how) {
        return std::string(buffer, std::to_chars(buffer, std::end(buffer), value, how...).ptr);
    };
    switch (conversion.m_letter) {
        case L'f':
        case L'F':
            return write(std::chars_format::fixed, precision);
        case L'e':
            return write(std::chars_format::scientific, precision);
        case L'g':
            return write(std::chars_format::general, precision);
        case L'E':
        case L'G': {
            std::string text = write(
                conversion.m_letter == L'E' ? std::chars_format::scientific : std::chars_format::general, precision);
            std::ranges::replace(text, 'e', 'E');
            return text;
        }
        default:  // a place meant for a whole number or a text
            return write(std::chars_format::fixed);
    }
}

std::string FormatWhole(const FormatArgumentC& argument, const ConversionT& conversion)
{
    const wchar_t letter = conversion.m_letter;
    const bool hexadecimal = letter == L'x' || letter == L'X';
    const auto bits = static_cast<unsigned long long>(argument.m_iValue);

    char buffer[32];
    char* end = buffer;
    if (argument.m_kind == FormatArgumentC::Signed && !hexadecimal && letter != L'u') {
        end = std::to_chars(buffer, std::end(buffer), argument.m_iValue).ptr;
    } else {
        const unsigned long long mask = argument.m_iBytes >= 8 ? ~0ULL : (1ULL << argument.m_iBytes * 8) - 1;
        end = std::to_chars(buffer, std::end(buffer), bits & mask, hexadecimal ? 16 : 10).ptr;
    }
    std::string text(buffer, end);
    const std::size_t sign = text[0] == '-' ? 1 : 0;
    if (letter != L's' && letter != L'S' && conversion.m_iPrecision > static_cast<int>(text.size() - sign)) {
        text.insert(sign, conversion.m_iPrecision - (text.size() - sign), '0');
    }
    if (hexadecimal && conversion.m_bPrefix && bits != 0) {
        text.insert(0, "0x");
    }
    if (letter == L'X') {
        std::ranges::transform(text, text.begin(),
                               [](char c) { return c >= 'a' ? static_cast<char>(c - 'a' + 'A') : c; });
    }
    return text;
}

std::wstring FormatNumber(const FormatArgumentC& argument, const ConversionT& conversion)
{
    const wchar_t letter = conversion.m_letter;
    const bool real = argument.m_kind == FormatArgumentC::Real;
    if (letter == L'c') {
        const auto code = real ? static_cast<long long>(argument.m_dValue) : argument.m_iValue;
        // A narrow character above 127 is negative.
        return std::wstring(1, static_cast<wchar_t>(argument.m_iBytes == 1 ? code & 0xFF : code));
    }

    std::string text;
    if (real) {
        text = FormatReal(argument.m_dValue, conversion);
    } else if (std::wstring_view(L"fFeEgG").find(letter) != std::wstring_view::npos) {
        text = FormatReal(argument.m_kind == FormatArgumentC::Signed
                              ? static_cast<double>(argument.m_iValue)
                              : static_cast<double>(static_cast<unsigned long long>(argument.m_iValue)),
                          conversion);
    } else {
        text = FormatWhole(argument, conversion);
    }

    if (text[0] != '-' && (conversion.m_bPlus || conversion.m_bBlank)) {
        text.insert(0, 1, conversion.m_bPlus ? '+' : ' ');
    }
    const bool finite = !real || std::isfinite(argument.m_dValue);
    if (conversion.m_bZeros && !conversion.m_bLeft && finite && conversion.m_iWidth > static_cast<int>(text.size())) {
        std::size_t begin = text.find_first_not_of("+- ");
        if (text.compare(begin, 2, "0x") == 0 || text.compare(begin, 2, "0X") == 0) {
            begin += 2;
        }
        text.insert(begin, conversion.m_iWidth - text.size(), '0');
    }
    return {text.begin(), text.end()};
}

void AppendArgument(std::wstring& result, const FormatArgumentC& argument, const ConversionT& conversion)
{
    std::wstring text;
    if (argument.m_kind == FormatArgumentC::Narrow || argument.m_kind == FormatArgumentC::Wide) {
        text =
            argument.m_kind == FormatArgumentC::Narrow ? FromNarrow(argument.m_narrow) : std::wstring(argument.m_wide);
        // The precision of a place meant for a number says nothing about the length of a text.
        if (conversion.m_iPrecision >= 0 && (conversion.m_letter == L's' || conversion.m_letter == L'S')) {
            text.resize(std::min<std::size_t>(text.size(), conversion.m_iPrecision));
        }
    } else {
        text = FormatNumber(argument, conversion);
    }
    const std::size_t padding = std::max(0, conversion.m_iWidth - static_cast<int>(text.size()));
    result.append(conversion.m_bLeft ? 0 : padding, L' ');
    result += text;
    result.append(conversion.m_bLeft ? padding : 0, L' ');
}

}  // namespace

FormatArgumentC::FormatArgumentC(const StringC& text) : m_kind(Wide), m_wide(text.c_str(), text.GetLength()) {}

bool FormatText(std::wstring& result, std::wstring_view format, std::initializer_list<FormatArgumentC> arguments)
{
    const auto* argument = arguments.begin();
    bool complete = true;
    for (std::size_t i = 0; i < format.size();) {
        const std::size_t next = std::min(format.find(L'%', i), format.size());
        result += format.substr(i, next - i);
        if (next == format.size()) {
            break;
        }
        i = next + 1;
        if (i < format.size() && format[i] == L'%') {
            result += L'%';
            ++i;
        } else if (const auto conversion = ReadConversion(format, i); !conversion) {
            result += L'%';  // not meant as one
        } else if (argument == arguments.end()) {
            complete = false;
        } else {
            AppendArgument(result, *argument++, *conversion);
        }
    }
    return complete && argument == arguments.end();
}

}  // namespace API
