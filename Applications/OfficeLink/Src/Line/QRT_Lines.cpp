/*
 * Turns the bytes of a connection into lines and takes the lines apart. LineBufferC collects bytes
 * across blocks until a line feed and keeps finished lines in a queue; the free functions then
 * split a command, its pairs or its value, and read numbers strictly. A number that cannot be read
 * becomes GMP::UNDEFINED instead of an error, so callers must test for it.
 */
#include "QRT_Lines.h"

#include "API_Log.h"
#include "GMAT_Angle.h"
#include "GMP_Undefined.h"

#include <charconv>
#include <cmath>

namespace QRT {
namespace {

/// The number at the start, and what follows it.
std::pair<double, std::string> SplitNumber(const std::string& text)
{
    double number = 0.0;
    const char* const end = text.data() + text.size();
    // from_chars takes no leading plus sign, so it is skipped; it does take "inf" and "nan", which
    // isfinite sorts out.
    const auto [rest, error] = std::from_chars(text.data() + (text.starts_with('+') ? 1 : 0), end, number);
    return error == std::errc() && std::isfinite(number) ? std::pair(number, std::string(rest, end))
                                                         : std::pair(GMP::UNDEFINED, text);
}

}  // namespace

void LineBufferC::Append(const std::string& bytes)
{
    for (const char byte : bytes) {
        if (byte != '\n') {
            // The 19999th byte spoils the line; the flag stays until the line feed, so the rest is
            // skipped across blocks too.
            m_bTooLong = m_bTooLong || byte == '\0' || m_strBegun.size() >= LONGEST;
            if (!m_bTooLong) {
                m_strBegun += byte;
            }
            continue;
        }
        if (std::exchange(m_bTooLong, false)) {
            API::Log("QRT_Quarrant", 4, "A line that cannot be read: %.100s ...", m_strBegun);
        } else if (!m_strBegun.empty()) {
            m_lines.push_back(m_strBegun);
        }
        m_strBegun.clear();
    }
}

std::optional<std::string> LineBufferC::Take()
{
    if (m_lines.empty()) {
        return std::nullopt;
    }
    std::string line = std::move(m_lines.front());
    m_lines.pop_front();
    return line;
}

std::optional<CommandT> SplitCommand(const std::string& line)
{
    const std::size_t open = line.find('(');
    if (open == std::string::npos) {
        return CommandT{line, std::nullopt};
    }
    const std::size_t close = line.rfind(')');
    if (open == 0 || close == std::string::npos || close < open) {
        return std::nullopt;
    }
    return CommandT{line.substr(0, open), line.substr(open + 1, close - open - 1)};
}

std::vector<std::pair<std::string, std::string>> SplitPairs(const std::string& text)
{
    std::vector<std::pair<std::string, std::string>> pairs;
    for (std::size_t begin = 0; begin < text.size();) {
        // Without a last semicolon the pair runs to the end of the text. A piece without a blank
        // ends the whole search: "HZ 1;X;VZ 2" yields only HZ.
        const std::size_t end = std::min(text.find(';', begin), text.size());
        const std::size_t blank = text.find(' ', begin);
        if (blank >= end) {
            break;
        }
        pairs.emplace_back(text.substr(begin, blank - begin), text.substr(blank + 1, end - blank - 1));
        begin = end + 1;
    }
    return pairs;
}

std::string GetValue(const std::string& line)
{
    // Without "=" find gives npos, and adding 1 makes it 0, so the value starts at the beginning
    // of the line.
    const std::size_t begin = line.find('=') + 1;
    return line.substr(begin, line.find(' ', begin) - begin);
}

double ParseAngle(const std::string& text)
{
    const auto [angle, unit] = SplitNumber(text);
    if (unit == "Gon") {
        return GMAT::ToRadians(angle, GMAT::AU_Gon);
    }
    return unit.empty() || unit == "Rad" ? angle : GMP::UNDEFINED;
}

double ParseWholeNumber(const std::string& text)
{
    constexpr const char* blanks = " \t\r\n";
    const std::size_t begin = text.find_first_not_of(blanks);
    if (begin == std::string::npos) {
        return GMP::UNDEFINED;
    }
    const auto [number, rest] = SplitNumber(text.substr(begin, text.find_last_not_of(blanks) - begin + 1));
    return rest.empty() ? number : GMP::UNDEFINED;
}

}  // namespace QRT
