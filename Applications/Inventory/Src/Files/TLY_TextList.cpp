/*
 * Packs several texts into one, separated by commas, and takes them apart again. Commas inside a
 * text travel as COMMA_INSIDE, so that character must not occur in the texts themselves: it would
 * come back as a comma.
 */
#include "TLY_TextList.h"

namespace TLY {
namespace {

constexpr wchar_t COMMA_INSIDE = L'\x1f';

StringC Replace(StringC text, wchar_t from, wchar_t to)
{
    text.Replace(from, to);
    return text;
}

}  // namespace

StringC JoinTexts(const std::vector<StringC>& texts)
{
    StringC joined;
    const wchar_t* separator = L"";
    for (const StringC& text : texts) {
        joined += separator + Replace(text, L',', COMMA_INSIDE);
        separator = L",";
    }
    return joined;
}

std::vector<StringC> SplitTexts(const StringC& joined)
{
    std::vector<StringC> texts;
    std::wstring_view rest = joined.c_str();
    for (std::size_t end = 0; end != rest.npos;) {
        // The part behind the last comma counts too, so "a," gives "a" and an empty text. An empty
        // input gives one empty text, not an empty list.
        end = rest.find(L',');
        texts.push_back(Replace(StringC(std::wstring(rest.substr(0, end))), COMMA_INSIDE, L','));
        rest.remove_prefix(end != rest.npos ? end + 1 : 0);
    }
    return texts;
}

}  // namespace TLY
