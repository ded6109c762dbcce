/*
 * Holds the matches of a search sorted by item id and shows them in two columns, item id and code.
 * The list control fills each row from the iterator's current match, and the same current match is
 * what the choice finally returns.
 */
#include "TLY_MatchedItemList.h"

#include "API_HostTexts.h"
#include "GUI_ListRow.h"
#include "TLY_ItemId.h"
#include "TLY_Texts.h"

#include <algorithm>

namespace TLY {

MatchedItemListIteratorC::MatchedItemListIteratorC(const std::vector<MatchedItemRowDataC>& items)
{
    for (const MatchedItemRowDataC& item : items) {
        // Each match is copied, so the caller's vector may go while the choice is still open.
        m_vecRowData.push_back(std::make_shared<MatchedItemRowDataC>(item));
    }
    // Being stable, the sort leaves matches with equal ids in the order in which they were found.
    std::ranges::stable_sort(m_vecRowData, IsCountedBefore, [](const std::shared_ptr<GTK::RowDataC>& row) {
        return static_cast<const MatchedItemRowDataC&>(*row).m_strItemId;
    });
}

bool MatchedItemListIteratorC::Search(const StringC& text, bool nearest)
{
    return SearchRow<MatchedItemRowDataC>(text, nearest, &MatchedItemRowDataC::m_strItemId);
}

const StringC& MatchedItemListIteratorC::GetElementStr()
{
    // The result is a reference, so the case without a row needs a string that outlives the call.
    static const StringC none;
    const MatchedItemRowDataC* item = GetMatchedItem();
    return item != nullptr ? item->m_strItemId : none;
}

const StringC& MatchedItemListIteratorC::GetUniqueStr()
{
    // Kept in a member because a reference to it is returned; the next call overwrites it.
    m_strUnique = StringC(std::to_string(GetSelectedId()));
    return m_strUnique;
}

MatchedItemListCtrlC::MatchedItemListCtrlC(MatchedItemListIteratorC* items)
{
    AddCol(StringC(TEXTS, TX_ItemIdColumn), colItemId);
    AddCol(StringC(0, MD_POINT_CODE_TOK), colCode);
    SetIterator(items);
}

bool MatchedItemListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const MatchedItemRowDataC* item = static_cast<const MatchedItemListIteratorC*>(list)->GetMatchedItem();
    return item != nullptr && row->SetItemText(colItemId, item->m_strItemId) &&
           row->SetItemText(colCode, item->m_strCode.IsEmpty() ? StringC(0, HT_None) : item->m_strCode);
}

}  // namespace TLY
