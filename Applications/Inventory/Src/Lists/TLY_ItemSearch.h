#pragma once

#include "TLY_MatchedItem.h"

#include <vector>

namespace TLY {

class InventoryModelC;
class PointListIteratorC;

// Items whose id ends with this text, whatever stands before it. More than MOST_MATCHES are not worth a choice: the
// search ends with one above them.

constexpr std::size_t MOST_MATCHES = 20;

std::vector<MatchedItemRowDataC> FindInList(const PointListIteratorC& points, const StringC& end);
std::vector<MatchedItemRowDataC> FindInJob(const InventoryModelC& model, const StringC& end);  ///< throws ODM::DbErrorC
std::vector<MatchedItemRowDataC> FindInDataFile(InventoryModelC& model, const StringC& end);

}  // namespace TLY
