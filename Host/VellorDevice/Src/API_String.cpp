#include "API_String.h"

#include "API_CodePage.h"
#include "API_Format.h"
#include "API_TextTables.h"

#include <locale.h>
#include <cwctype>
#include <ostream>

namespace {

/// Letters and white space of all scripts, whatever the locale of the process.
locale_t Unicode()
{
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return unicode != nullptr ? unicode : LC_GLOBAL_LOCALE;
}

bool IsSpace(wchar_t character)
{
    return iswspace_l(character, Unicode()) != 0;
}

}  // namespace

StringC::StringC(const wchar_t* text) : m_strText(text != nullptr ? text : L"") {}

StringC::StringC(const char* text) : m_strText(API::FromNarrow(text != nullptr ? text : "")) {}

StringC::StringC(const std::string& text) : m_strText(API::FromNarrow(text)) {}

StringC::StringC(int applicationId, int token)
{
    if (!LoadTxt(applicationId, token) && token != API::noToken) {
        Format("(%d/%d)", applicationId, token);
    }
}

bool StringC::LoadTxt(int applicationId, int token)
{
    auto text = API::FindText(applicationId, token);
    m_strText = text ? *std::move(text) : std::wstring();
    return text.has_value();
}

int StringC::CompareNoCase(const StringC& other) const
{
    const auto lower = [](wchar_t character) { return static_cast<wchar_t>(towlower_l(character, Unicode())); };
    const auto order = std::lexicographical_compare_three_way(
        m_strText.begin(), m_strText.end(), other.m_strText.begin(), other.m_strText.end(),
        [&](wchar_t a, wchar_t b) { return a == b ? std::strong_ordering::equal : lower(a) <=> lower(b); });
    return order < 0 ? -1 : order > 0 ? 1 : 0;
}

StringC& StringC::operator+=(const StringC& other)
{
    m_strText += other.m_strText;
    return *this;
}

StringC StringC::Left(int count) const
{
    return Mid(0, std::max(count, 0));
}

StringC StringC::Mid(int position, int count) const
{
    if (position < 0 || position >= GetLength()) {
        return {};
    }
    return StringC(m_strText.substr(position, count < 0 ? std::wstring::npos : count));
}

int StringC::Find(const StringC& text) const
{
    return static_cast<int>(m_strText.find(text.m_strText));
}

int StringC::ReverseFind(wchar_t character) const
{
    return static_cast<int>(m_strText.rfind(character));
}

bool StringC::BeginsWith(const StringC& text) const
{
    return m_strText.starts_with(text.m_strText);
}

void StringC::Trim()
{
    const auto first = std::find_if_not(m_strText.begin(), m_strText.end(), IsSpace);
    const auto last = std::find_if_not(m_strText.rbegin(), std::make_reverse_iterator(first), IsSpace).base();
    m_strText = std::wstring(first, last);
}

void StringC::Replace(wchar_t from, wchar_t to)
{
    std::ranges::replace(m_strText, from, to);
}

void StringC::Remove(wchar_t character)
{
    std::erase(m_strText, character);
}

void StringC::ToUpper()
{
    std::ranges::transform(m_strText, m_strText.begin(),
                           [](wchar_t character) { return static_cast<wchar_t>(towupper_l(character, Unicode())); });
}

bool StringC::FormatArguments(const StringC& format, std::initializer_list<API::FormatArgumentC> arguments)
{
    std::wstring text;  // format and arguments may be this text
    const bool complete = API::FormatText(text, format.m_strText, arguments);
    m_strText = std::move(text);
    return complete;
}

std::string StringC::ToUtf8() const
{
    return API::ToUtf8(m_strText);
}

bool StringC::ToUtf8(char* buffer, std::size_t size) const
{
    if (buffer == nullptr || size == 0) {
        return false;
    }
    std::size_t used = 0;
    std::string bytes;
    for (const wchar_t character : m_strText) {
        bytes.clear();
        API::AppendUtf8(bytes, character);
        if (used + bytes.size() >= size) {
            buffer[used] = 0;
            return false;
        }
        used += bytes.copy(buffer + used, bytes.size());
    }
    buffer[used] = 0;
    return true;
}

std::string StringC::ToCodePage() const
{
    return API::ToWindows1252(m_strText);
}

StringC StringC::FromCodePage(const std::string& bytes)
{
    return StringC(API::FromWindows1252(bytes));
}

std::ostream& operator<<(std::ostream& stream, const StringC& text)
{
    return stream << text.ToUtf8();
}
