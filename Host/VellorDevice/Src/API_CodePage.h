#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace API {

/// None when the bytes are not valid UTF-8.
std::optional<std::wstring> FromUtf8(std::string_view bytes);

/// UTF-8, or Windows-1252 when it is not valid UTF-8.
std::wstring FromNarrow(std::string_view bytes);

void AppendUtf8(std::string& bytes, wchar_t character);
std::string ToUtf8(std::wstring_view text);

/// Windows-1252. Its five unused bytes stand for the same character codes, so that every byte survives there and back.
std::wstring FromWindows1252(std::string_view bytes);
std::string ToWindows1252(std::wstring_view text);

}  // namespace API
