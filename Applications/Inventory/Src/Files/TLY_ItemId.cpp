/*
 * Gives item ids the forms in which they are compared: trimmed, folded to upper case, or put in
 * order by CompareTexts.
 */
#include "TLY_ItemId.h"

#include "StringHelper.h"

namespace TLY {

StringC TrimItemId(StringC id)
{
    id.Trim();
    return id;
}

std::wstring FoldItemId(const StringC& id)
{
    StringC folded = TrimItemId(id);
    folded.ToUpper();
    return folded.c_str();
}

bool IsCountedBefore(const StringC& id, const StringC& other)
{
    return CompareTexts(id.c_str(), other.c_str(), true, true) < 0;
}

}  // namespace TLY
