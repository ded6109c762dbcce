#pragma once

#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace FWT {

/// Makes lines of what comes over the wire. They begin with '%' and end with CR; noise between them is dropped, and so
/// is a line that doesn't end.
class LineReader {
public:
    void Take(std::string_view bytes);
    std::optional<std::string> TakeLine();
    void Clear() { m_strLine.clear(); }

private:
    std::string m_strLine;
    std::deque<std::string> m_lines;
};

}  // namespace FWT
