#include "TLY_ItemData.h"

namespace TLY {
namespace {

constexpr wchar_t COMMA_INSIDE = L'\x1f';

StringC Replace(StringC text, wchar_t from, wchar_t to)
{
    text.Replace(from, to);
    return text;
}

}  // namespace

StringC JoinItemData(const StringC& itemId, const std::vector<StringC>& values)
{
    StringC data = Replace(itemId, L',', COMMA_INSIDE);
    for (const StringC& value : values) {
        data += L"," + Replace(value, L',', COMMA_INSIDE);
    }
    return data;
}

std::vector<StringC> SplitItemData(const StringC& data)
{
    std::vector<StringC> values;
    StringC rest = data;
    for (int comma = 0; (comma = rest.Find(L",")) >= 0;) {
        rest = rest.Mid(comma + 1);
        const int end = rest.Find(L",");
        values.push_back(Replace(end >= 0 ? rest.Left(end) : rest, COMMA_INSIDE, L','));
    }
    return values;
}

}  // namespace TLY
