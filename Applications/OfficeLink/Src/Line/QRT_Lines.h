#pragma once

#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace QRT {

/// Cuts what comes over a connection into lines. Empty ones don't count; one that is too long, or holds a zero byte, is
/// left out whole, because half of it could mean something else.
class LineBufferC {
public:
    static constexpr std::size_t LONGEST = 19998;

    void Append(const std::string& bytes);
    bool IsEmpty() const { return m_lines.empty(); }
    std::size_t GetCount() const { return m_lines.size(); }
    /// Nothing when no line is complete.
    std::optional<std::string> Take();
    /// Will be taken next.
    void PutBack(const std::string& line) { m_lines.push_front(line); }
    /// Begun lines end here: their sender writes no line feed behind the last one.
    void EndLine() { Append("\n"); }
    void Clear() { *this = {}; }

private:
    std::deque<std::string> m_lines;
    std::string m_strBegun;
    bool m_bTooLong = false;
};

/// "CADSHOW(DOT,A1)": the name, and all up to the last bracket. Without brackets there are no parameters; what was not
/// closed has neither.
struct CommandT {
    std::string m_strName;
    std::optional<std::string> m_parameters;
};
std::optional<CommandT> SplitCommand(const std::string& line);

/// "HZ 100Gon;VZ 98.5Gon;"
std::vector<std::pair<std::string, std::string>> SplitPairs(const std::string& text);

/// What stands behind the first "=", up to a blank.
std::string GetValue(const std::string& line);

/// "100Gon" or "1.5Rad", in radians; without a unit they are radians. Undefined when it is anything else, as "12,5Gon".
double ParseAngle(const std::string& text);

/// The whole text, or undefined: who reads "12,5" as 12 has a wrong point.
double ParseWholeNumber(const std::string& text);

}  // namespace QRT
