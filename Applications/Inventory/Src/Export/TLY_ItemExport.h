#pragma once

#include "API_String.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace TLY {

class InventoryModelC;
class PointRowDataC;

/// Columns that a derived application adds to those of the inventory; the texts go into the file as they are.
struct ExtraColumnsT {
    StringC m_strHeader;
    std::function<StringC(const PointRowDataC& point)> m_itemData = [](const auto&) { return StringC(); };
    std::function<StringC(const PointRowDataC& point)> m_attributeData = [](const auto&) { return StringC(); };
};

struct ExportT {
    std::string m_bytes;
    int m_iItems = 0;
    int m_iWithoutCode = 0;  ///< no format takes them
    int m_iWithoutId = 0;    ///< left out where the item id is what a line begins with
    int m_iReplaced = 0;     ///< letters that the file can't write
    int m_iSameId = 0;       ///< items whose id is written as that of another one
    bool m_bNotes = false;   ///< the user has written some, and the format has no place for them
};

/// Told now and then how many items are done. False cancels.
using ExportProgressT = std::function<bool(int items)>;

/// The items of these points as a file, in the format and with the columns that the model's settings say. Nothing when
/// a point has lost its item, or when cancelled. Throws ODM::DbErrorC and CVT::ErrorC.
std::optional<ExportT> ExportItems(const InventoryModelC& model, const std::vector<const PointRowDataC*>& points,
                                   const ExtraColumnsT& extra, const ExportProgressT& progress);

}  // namespace TLY
