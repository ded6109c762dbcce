/*
 * Finds items by the end of their id in the rows of the point list, the points of the job or the
 * lines of the data file. The id and the entry both pass through FoldItemId before they are
 * compared. The results share one row type, but matches from the list and the job carry m_refTP,
 * while those from the file carry m_strItemData instead.
 */
#include "TLY_ItemSearch.h"

#include "ABL_PointCode.h"
#include "TLY_DataText.h"
#include "TLY_ItemId.h"
#include "TLY_Model.h"
#include "TLY_PointList.h"

namespace TLY {

std::vector<MatchedItemRowDataC> FindInList(const PointListIteratorC& points, const StringC& end)
{
    const std::wstring foldedEnd = FoldItemId(end);
    std::vector<MatchedItemRowDataC> matches;
    // Goes on at 20 matches and stops at 21, so the caller can tell a full result from one that is
    // too long.
    for (int i = 0; matches.size() <= MOST_MATCHES; ++i) {
        const PointRowDataC* point = points.GetPointRowData(i);
        if (point == nullptr) {
            break;
        }
        // A row without an item id holds dashes in its place, which an entry of "-" could
        // otherwise match.
        if (point->HasItemId() && FoldItemId(point->m_strItemId).ends_with(foldedEnd)) {
            MatchedItemRowDataC& match = matches.emplace_back();
            match.m_strItemId = point->m_strItemId;
            match.m_strCode = point->m_strCode;
            match.m_refTP = point->m_refTP;
        }
    }
    return matches;
}

std::vector<MatchedItemRowDataC> FindInJob(const InventoryModelC& model, const StringC& end)
{
    const std::wstring foldedEnd = FoldItemId(end);
    std::vector<MatchedItemRowDataC> matches;
    for (auto points = model.FindItemsByEnd(end); !points.IsAtEnd() && matches.size() <= MOST_MATCHES; points.Next()) {
        const StringC id = InventoryModelC::GetItemId(points.Get());
        if (FoldItemId(id).ends_with(foldedEnd)) {  // and not only with the mark before the id
            MatchedItemRowDataC& match = matches.emplace_back();
            match.m_strItemId = id;
            match.m_refTP = points.Get();
            const auto code = ABL::GetPointCode(match.m_refTP);
            match.m_strCode = code.IsNull() ? StringC() : code->GetCode()->GetName();
        }
    }
    return matches;
}

std::vector<MatchedItemRowDataC> FindInDataFile(InventoryModelC& model, const StringC& end)
{
    std::vector<MatchedItemRowDataC> matches;
    if (model.GetInventoryDataCodelist() == nullptr) {
        return matches;
    }
    // The entry goes through the bytes of a data field and back, so whatever that conversion
    // changes is changed here too before the comparison with the keys.
    const std::wstring foldedEnd = FoldItemId(FromBytes(ToBytes(ToDataField(end))));
    InventoryDataFileC& file = *model.GetInventoryDataFile();
    StringC code;
    for (auto line = file.GetItemDataDescription(); line && matches.size() <= MOST_MATCHES;
         line = file.ReadNextLine()) {
        if (line->IsDescription()) {
            // Holds for the item lines that follow, up to the next description. Items before the
            // first description get an empty code.
            code = line->GetKey();
        } else if (FoldItemId(line->GetKey()).ends_with(foldedEnd)) {
            MatchedItemRowDataC& match = matches.emplace_back();
            match.m_strItemId = TrimItemId(line->GetKey());
            match.m_strCode = code;
            match.m_strItemData = line->GetText();
        }
    }
    return matches;
}

}  // namespace TLY
