#pragma once

#include "API_Export.h"
#include "API_FormatArgument.h"

#include <compare>
#include <initializer_list>
#include <iosfwd>
#include <string>
#include <utility>

/// Wide text by value: every name, path, label and message.
class VELLOR_EXPORT StringC {
public:
    StringC() = default;
    StringC(const wchar_t* text);  ///< null gives the empty text
    StringC(const char* text);     ///< UTF-8, or Windows-1252 when it is not valid UTF-8; null gives the empty text
    explicit StringC(std::wstring text) : m_strText(std::move(text)) {}
    explicit StringC(const std::string& text);  ///< as from const char*

    /// The text of a token; a number that nobody knows gives a visible stand-in such as "(15035/1072)".
    StringC(int applicationId, int token);

    /// Looks in the application's own table, then in the host's. False, and empty, for an unknown number and for 65535.
    bool LoadTxt(int applicationId, int token);

    const wchar_t* c_str() const { return m_strText.c_str(); }
    int GetLength() const { return static_cast<int>(m_strText.size()); }
    bool IsEmpty() const { return m_strText.empty(); }

    // By character code. This one order sorts every list and decides every search while typing.
    friend bool operator==(const StringC& a, const StringC& b) { return a.m_strText == b.m_strText; }
    friend auto operator<=>(const StringC& a, const StringC& b) { return a.m_strText <=> b.m_strText; }
    int Compare(const StringC& other, int = 0) const { return m_strText.compare(other.m_strText); }
    int CompareNoCase(const StringC& other) const;

    StringC& operator+=(const StringC& other);
    friend StringC operator+(StringC a, const StringC& b) { return std::move(a += b); }

    // Positions outside the text give the empty text.
    StringC Left(int count) const;
    StringC Mid(int position, int count = -1) const;
    int Find(const StringC& text) const;       ///< -1 when absent
    int ReverseFind(wchar_t character) const;  ///< -1 when absent
    bool BeginsWith(const StringC& text) const;

    void Trim();  ///< white space at both ends
    void Replace(wchar_t from, wchar_t to);
    void Remove(wchar_t character);
    void ToUpper();

    /// Replaces the text. The conversions are those of printf, but the argument decides how it is shown, not the
    /// letter. A missing argument leaves its place empty, one too many is dropped; both give false.
    template <class... ArgumentsT>
    bool Format(const StringC& format, const ArgumentsT&... arguments)
    {
        return FormatArguments(format, {API::FormatArgumentC(arguments)...});
    }
    bool FormatArguments(const StringC& format, std::initializer_list<API::FormatArgumentC> arguments);

    std::string ToUtf8() const;
    /// Always terminated, cut between characters; false when cut.
    bool ToUtf8(char* buffer, std::size_t size) const;

    /// Windows-1252, one byte a character, '?' for what it lacks. For file formats that want it, never for paths.
    std::string ToCodePage() const;
    static StringC FromCodePage(const std::string& bytes);

    /// UTF-8; shows the text in messages of tests, too.
    VELLOR_EXPORT friend std::ostream& operator<<(std::ostream& stream, const StringC& text);

private:
    std::wstring m_strText;
};
