/*
 * Joins an item id and its attribute values into one text, id first, and splits them again without
 * it.
 */
#include "TLY_ItemData.h"

#include "TLY_TextList.h"

namespace TLY {

StringC JoinItemData(const StringC& itemId, std::vector<StringC> values)
{
    values.insert(values.begin(), itemId);
    return JoinTexts(values);
}

std::vector<StringC> SplitItemData(const StringC& data)
{
    std::vector<StringC> values = SplitTexts(data);
    values.erase(values.begin());
    return values;
}

}  // namespace TLY
