/*
 * Gathers bytes into lines across calls of Take, so a line may come in pieces; finished ones wait
 * until TakeLine hands them out, oldest first.
 */
#include "FWT_LineReader.h"

namespace FWT {

void LineReader::Take(std::string_view bytes)
{
    constexpr std::size_t longest = 4096;
    for (const char c : bytes) {
        if (c == '\r' && !m_strLine.empty()) {
            m_lines.push_back(m_strLine);
            m_strLine.clear();
        } else if (c == '\n' || m_strLine.size() == longest) {
            // Any character but CR after the 4096th drops the line.
            m_strLine.clear();
        } else if (!m_strLine.empty() || c == '%') {
            m_strLine += c;
        }
    }
}

std::optional<std::string> LineReader::TakeLine()
{
    if (m_lines.empty()) {
        return std::nullopt;
    }
    std::string line = std::move(m_lines.front());
    m_lines.pop_front();
    return line;
}

}  // namespace FWT
