#include "API_CodePage.h"

namespace API {
namespace {

constexpr wchar_t firstSpecial = 0x80;  // the only range where Windows-1252 differs from the character codes
constexpr wchar_t specials[32] = {
    0x20AC, 0x81,   0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
    0x2039, 0x0152, 0x8D,   0x017D, 0x8F,   0x90,   0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
    0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x9D,   0x017E, 0x0178,
};

bool IsCharacter(wchar_t code)
{
    return code >= 0 && code <= 0x10FFFF && !(code >= 0xD800 && code <= 0xDFFF);
}

}  // namespace

std::optional<std::wstring> FromUtf8(std::string_view bytes)
{
    std::wstring text;
    text.reserve(bytes.size());
    for (std::size_t i = 0; i < bytes.size();) {
        const auto first = static_cast<unsigned char>(bytes[i++]);
        if (first < 0x80) {
            text += static_cast<wchar_t>(first);
            continue;
        }
        const int more = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
        constexpr wchar_t smallest[] = {0, 0x80, 0x800, 0x10000};
        if (first < 0xC0 || first > 0xF7 || bytes.size() - i < static_cast<std::size_t>(more)) {
            return std::nullopt;
        }
        wchar_t code = first & (0x3F >> more);
        for (int k = 0; k < more; ++k) {
            const auto next = static_cast<unsigned char>(bytes[i++]);
            if ((next & 0xC0) != 0x80) {
                return std::nullopt;
            }
            code = code << 6 | (next & 0x3F);
        }
        if (code < smallest[more] || !IsCharacter(code)) {
            return std::nullopt;
        }
        text += code;
    }
    return text;
}

std::wstring FromNarrow(std::string_view bytes)
{
    auto text = FromUtf8(bytes);
    return text ? *std::move(text) : FromWindows1252(bytes);
}

void AppendUtf8(std::string& bytes, wchar_t character)
{
    const unsigned code = IsCharacter(character) ? character : 0xFFFD;
    const auto tail = [&](int shift) { bytes += static_cast<char>(0x80 | (code >> shift & 0x3F)); };
    if (code < 0x80) {
        bytes += static_cast<char>(code);
    } else if (code < 0x800) {
        bytes += static_cast<char>(0xC0 | code >> 6);
        tail(0);
    } else if (code < 0x10000) {
        bytes += static_cast<char>(0xE0 | code >> 12);
        tail(6);
        tail(0);
    } else {
        bytes += static_cast<char>(0xF0 | code >> 18);
        tail(12);
        tail(6);
        tail(0);
    }
}

std::string ToUtf8(std::wstring_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t character : text) {
        AppendUtf8(bytes, character);
    }
    return bytes;
}

std::wstring FromWindows1252(std::string_view bytes)
{
    std::wstring text;
    text.reserve(bytes.size());
    for (const char c : bytes) {
        const auto byte = static_cast<unsigned char>(c);
        text += byte >= 0x80 && byte < 0xA0 ? specials[byte - firstSpecial] : static_cast<wchar_t>(byte);
    }
    return text;
}

std::string ToWindows1252(std::wstring_view text)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t character : text) {
        if (character < 0x80 || (character >= 0xA0 && character <= 0xFF)) {
            bytes += static_cast<char>(character);
            continue;
        }
        const auto* found = std::find(std::begin(specials), std::end(specials), character);
        bytes += found == std::end(specials) ? '?' : static_cast<char>(firstSpecial + (found - specials));
    }
    return bytes;
}

}  // namespace API
