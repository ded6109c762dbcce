/*
 * Turns a format file into a beginning and a list of pieces, and writes points from them. Load
 * passes the bytes to Read, which splits them at the line [Point]; ReadPoint cuts the rest into
 * pieces, and ReadPlace reads what stands between braces. AppendPoint walks the pieces and asks
 * its caller for the values, so nothing here depends on how a point is stored. After false from
 * Load or Read the pieces may be incomplete, and the layout must not be used.
 */
#include "FMT_Layout.h"

#include "API_File.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <fstream>
#include <iterator>

namespace FMT {
namespace {

constexpr int WIDEST = 255;

// In the order of ValueT, since ReadPlace casts the index to it: "Height" is at 3, which is
// VA_Height. A new name goes into both at the same position.
constexpr std::array<std::string_view, 8> NAMES{"Id", "Easting", "Northing", "Height", "Code", "Date", "Time", "Unit"};

/// Where the line [Point] begins and where the next one does; false without it.
bool FindPointLine(const std::string& text, std::size_t& begin, std::size_t& next)
{
    for (begin = 0; begin < text.size(); begin = next) {
        const std::size_t end = std::min(text.find('\n', begin), text.size());
        next = std::min(end + 1, text.size());
        std::string line = text.substr(begin, end - begin);
        // Lets "[Point]\r" match as well. In a blank line nothing is found, and npos + 1 is 0, so
        // the whole line is erased.
        line.erase(line.find_last_not_of(" \t\r") + 1);
        if (line == "[Point]") {
            return true;
        }
    }
    return false;
}

}  // namespace

bool LayoutC::Load(const StringC& path, StringC& error)
{
    // Binary, so that a \r\n of the format file reaches the output as it is.
    std::ifstream file(API::ToSystemPath(path), std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    if (!file.is_open()) {
        error = GUI::FormatText(0, HT_NotOpened, path);
        return false;
    }
    return Read(text, path, error);
}

bool LayoutC::Read(const std::string& text, const StringC& path, StringC& error)
{
    std::size_t begin = 0;
    std::size_t next = 0;
    if (!FindPointLine(text, begin, next)) {
        error = GUI::FormatText(0, HT_NoFormatFile, path);
        return false;
    }
    // Bytes that are not UTF-8 do not come back the same from StringC, so the comparison finds
    // them.
    if (text.find('\0') != std::string::npos || StringC(text).ToUtf8() != text) {
        error = GUI::FormatText(0, HT_FileDamaged, path);
        return false;
    }
    m_strBeginning = text.substr(0, begin);
    return ReadPoint(text.substr(next), error);
}

bool LayoutC::ReadPoint(const std::string& text, StringC& error)
{
    // Setting the bit 0x20 makes a capital small: 'E' is 0x45 and becomes 0x65. A brace before
    // anything but a letter stays plain text.
    const auto isLetter = [](char character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; };
    m_pieces.assign(1, {});
    for (std::size_t i = 0; i < text.size(); ++i) {
        PieceT& piece = m_pieces.back();
        if (text[i] != '{' || i + 1 == text.size() || !isLetter(text[i + 1])) {
            piece.m_strText += text[i];
            continue;
        }
        // The search also stops at the end of the line, so an unclosed "{Id" is reported by
        // itself, without the lines that follow.
        const std::size_t end = std::min(text.find_first_of("}\n", i), text.size());
        const std::string place = text.substr(i + 1, end - i - 1);
        if (end == text.size() || text[end] != '}' || !ReadPlace(place, piece)) {
            error = GUI::FormatText(0, HT_UnknownPlace, StringC("{" + place + "}"));
            return false;
        }
        // The text behind a place needs a piece of its own: "{Id}\n" gives one piece with the
        // place and one with "\n" and no place. The reference piece is invalid from here on.
        m_pieces.emplace_back();
        i = end;
    }
    return true;
}

bool LayoutC::ReadPlace(const std::string& place, PieceT& piece)
{
    const std::size_t colon = std::min(place.find(':'), place.size());
    const auto* const name = std::ranges::find(NAMES, std::string_view(place).substr(0, colon));
    piece.m_bHasPlace = true;
    piece.m_eValue = static_cast<ValueT>(name - NAMES.begin());
    if (name == NAMES.end() || colon == place.size()) {
        return name != NAMES.end();
    }
    const char* const end = place.data() + place.size();
    // The whole rest must be a number: "-16" is read as it stands, while "16x" leaves an x over
    // and "{Id:}" has no digits, so both are refused.
    const auto [rest, failure] = std::from_chars(place.data() + colon + 1, end, piece.m_iWidth);
    return failure == std::errc() && rest == end && std::abs(piece.m_iWidth) <= WIDEST;
}

void LayoutC::AppendPoint(std::string& output, const std::function<StringC(ValueT)>& getValue) const
{
    for (const PieceT& piece : m_pieces) {
        output += piece.m_strText;
        if (piece.m_bHasPlace) {
            const StringC value = getValue(piece.m_eValue);
            // "M1" with width -6 gets 4 blanks behind it. A value of 20 characters with width 6
            // would give -14, which is raised to 0, so long values are written whole and never
            // cut.
            const std::string padding(std::max(std::abs(piece.m_iWidth) - value.GetLength(), 0), ' ');
            output += piece.m_iWidth < 0 ? value.ToUtf8() + padding : padding + value.ToUtf8();
        }
    }
}

}  // namespace FMT
