#include "TLY_ItemId.h"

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

}  // namespace TLY
