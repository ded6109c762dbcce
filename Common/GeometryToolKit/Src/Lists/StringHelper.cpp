/*
 * Keeps a text as wide characters and compares texts so that numbers in them can sort by size. The
 * narrow form is made on the first call of GetAnsiString() and kept until the text or the
 * replacement character changes, so whatever changes either must reset it.
 */
#include "StringHelper.h"

#include <algorithm>

namespace {

std::wstring Widen(const char* sz)
{
    std::wstring text;
    for (; sz != nullptr && *sz != 0; ++sz) {
        // Without the cast a byte such as 0xE9 could be negative where char is signed, and would
        // not become 233. A null pointer gives an empty text.
        text += static_cast<unsigned char>(*sz);
    }
    return text;
}

bool IsDigit(wchar_t character)
{
    return character >= L'0' && character <= L'9';
}

// Only A to Z are folded; letters with accents keep their case in comparisons.
wchar_t ToLower(wchar_t character)
{
    return character >= L'A' && character <= L'Z' ? character - L'A' + L'a' : character;
}

}  // namespace

int CompareTexts(std::wstring_view left, std::wstring_view right, bool isCaseSensitive, bool hasDigitRuns)
{
    const auto fold = [isCaseSensitive](wchar_t character) { return isCaseSensitive ? character : ToLower(character); };
    // Finds the first place where the texts differ; the rest of the function looks only from there
    // on.
    const auto [here, there] = std::ranges::mismatch(left, right, {}, fold, fold);
    if (hasDigitRuns) {
        // Of two numbers with the same beginning the one with more digits to come is greater.
        const auto hereEnd = std::find_if_not(here, left.end(), IsDigit);
        const auto thereEnd = std::find_if_not(there, right.end(), IsDigit);
        const bool inNumber = here != left.begin() && IsDigit(here[-1]);
        const auto more = (hereEnd - here) - (thereEnd - there);
        // "P9" and "P10" differ at 9 and 1, where one digit stands against two, so "P9" is less.
        // "P1" and "P10" differ after the 1, inside a number, so "P1" is less although it has no
        // digits left.
        if (more != 0 && (inNumber || (hereEnd != here && thereEnd != there))) {
            return more > 0 ? 1 : -1;
        }
    }
    // The end counts as zero, so a text sorts before its own continuation.
    const wchar_t next = here != left.end() ? fold(*here) : L'\0';
    const wchar_t other = there != right.end() ? fold(*there) : L'\0';
    return (next > other) - (next < other);
}

StringHelperC::StringHelperC(const char* sz, char cReplacement) : m_wcsString(Widen(sz)), m_cReplacement(cReplacement)
{
}

StringHelperC::StringHelperC(const wchar_t* wsz, char cReplacement)
    : m_wcsString(wsz != nullptr ? wsz : L""), m_cReplacement(cReplacement)
{
}

StringHelperC& StringHelperC::operator=(const StringHelperC& other)
{
    // The replacement character of the target is kept; only the text is taken over.
    m_wcsString = other.m_wcsString;
    m_strNarrow.reset();
    return *this;
}

StringHelperC& StringHelperC::operator=(const char* sz)
{
    return *this = StringHelperC(sz);
}

StringHelperC& StringHelperC::operator=(const wchar_t* wsz)
{
    return *this = StringHelperC(wsz);
}

StringHelperC& StringHelperC::operator+=(const StringHelperC& other)
{
    m_wcsString += other.m_wcsString;
    m_strNarrow.reset();
    return *this;
}

StringHelperC& StringHelperC::operator+=(const char* sz)
{
    return *this += StringHelperC(sz);
}

StringHelperC& StringHelperC::operator+=(const wchar_t* wsz)
{
    return *this += StringHelperC(wsz);
}

// The pointer is valid until this object is changed or destroyed. Characters from 256 on become
// the replacement character.
const char* StringHelperC::GetAnsiString() const
{
    if (!m_strNarrow) {
        m_strNarrow.emplace();
        for (const wchar_t character : m_wcsString) {
            *m_strNarrow += character < 256 ? static_cast<char>(character) : m_cReplacement;
        }
    }
    return m_strNarrow->c_str();
}

void StringHelperC::SetReplacementChar(char cReplacement)
{
    m_cReplacement = cReplacement;
    m_strNarrow.reset();
}

wchar_t StringHelperC::GetAt(int position) const
{
    return position >= 0 && position < static_cast<int>(GetLength()) ? m_wcsString[static_cast<std::size_t>(position)]
                                                                     : L'\0';
}

bool StringHelperC::IsNumeric() const
{
    // Also true for an empty text.
    return std::ranges::all_of(m_wcsString, IsDigit);
}

int StringHelperC::Find(const StringHelperC& text) const
{
    const auto position = m_wcsString.find(text.m_wcsString);
    return position != std::wstring::npos ? static_cast<int>(position) : -1;
}

StringHelperC StringHelperC::Mid(unsigned position, unsigned length) const
{
    StringHelperC part(m_cReplacement);
    // substr() throws for a position beyond the end; here the result is just empty.
    if (position < GetLength()) {
        part.m_wcsString = m_wcsString.substr(position, length);
    }
    return part;
}

StringHelperC StringHelperC::Right(unsigned count) const
{
    // A count above the length gives the whole text: 10 of "abc" starts at 0.
    return Mid(GetLength() - std::min(count, GetLength()), count);
}
