#pragma once

#include "API_Export.h"

#include <optional>
#include <string>
#include <string_view>

/// -1, 0 or 1, by character code. With digit runs numbers inside the texts count as numbers: 9 before 10.
VELLOR_EXPORT int CompareTexts(std::wstring_view left, std::wstring_view right, bool isCaseSensitive,
                               bool hasDigitRuns);

/// A text for code that works with bytes and code that works with wide characters. A byte is the character of that
/// number; characters above 255 exist only in the wide form, the narrow one shows the replacement character for them.
class VELLOR_EXPORT StringHelperC {
public:
    explicit StringHelperC(char cReplacement = ' ') : m_cReplacement(cReplacement) {}
    StringHelperC(const char* sz, char cReplacement = ' ');  ///< null gives the empty text, as everywhere here
    StringHelperC(const wchar_t* wsz, char cReplacement = ' ');
    StringHelperC(const StringHelperC&) = default;
    StringHelperC& operator=(const StringHelperC& other);  ///< keeps its own replacement character
    virtual ~StringHelperC() = default;

    StringHelperC& operator=(const char* sz);
    StringHelperC& operator=(const wchar_t* wsz);
    StringHelperC& operator+=(const StringHelperC& other);
    StringHelperC& operator+=(const char* sz);
    StringHelperC& operator+=(const wchar_t* wsz);
    friend StringHelperC operator+(StringHelperC left, const StringHelperC& right) { return left += right; }

    const char* GetAnsiString() const;  ///< valid until the text changes
    const wchar_t* GetUnicodeString() const { return m_wcsString.c_str(); }
    void SetReplacementChar(char cReplacement);

    unsigned GetLength() const { return static_cast<unsigned>(m_wcsString.size()); }
    bool IsEmpty() const { return m_wcsString.empty(); }
    void Empty() { *this = L""; }
    wchar_t GetAt(int position) const;  ///< 0 outside the text
    wchar_t operator[](int position) const { return GetAt(position); }
    bool IsNumeric() const;  ///< digits alone; the empty text as well

    int Compare(const StringHelperC& other, bool bCaseSensitive, bool bDigitRuns) const
    {
        return CompareTexts(m_wcsString, other.m_wcsString, bCaseSensitive, bDigitRuns);
    }

    int Find(const StringHelperC& text) const;  ///< -1 when absent
    int Find(const char* sz) const { return Find(StringHelperC(sz)); }
    StringHelperC Mid(unsigned position, unsigned length) const;
    StringHelperC Left(unsigned count) const { return Mid(0, count); }
    StringHelperC Right(unsigned count) const;

private:
    std::wstring m_wcsString;
    char m_cReplacement;
    mutable std::optional<std::string> m_strNarrow;  ///< made on the first question
};
