#pragma once

#include "GTK_RowData.h"
#include "ODM_DbTechnicalPoint.h"

namespace TLY {

/// An item that a search has found.
class VELLOR_EXPORT MatchedItemRowDataC : public GTK::RowDataC {
public:
    StringC m_strItemId;
    StringC m_strCode;                  ///< empty for none
    ODM::DbTechnicalPointRefC m_refTP;  ///< null for an item of the inventory data file,
    StringC m_strItemData;              ///< which has its line here
};

}  // namespace TLY
