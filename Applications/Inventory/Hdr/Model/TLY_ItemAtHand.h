#pragma once

#include "ODM_DbCodeInstance.h"
#include "ODM_DbTechnicalPoint.h"

namespace ABL {
class IdGeneratorC;
}

namespace TLY {

class CodeC;

enum TaskT { TK_Survey = 1, TK_Items = 2 };

/// What is known of an item while it is on the screen.
struct ItemT {
    ODM::DbCodeInstanceRefC m_refItemCodeInstance;  ///< as stored
    StringC m_strItemID;
    StringC m_strAnnotation1;
    StringC m_strAnnotation2;
    StringC m_strAnnotation3;  ///< has the item id
    StringC m_strAnnotation4;
    bool m_bAnnotationsChanged = false;
    const CodeC* m_pItemDataDescription = nullptr;  ///< code and attributes of m_strItemData; somebody else's
    StringC m_strItemData;                          ///< id and values with commas between; U+001F is a comma in a value
    bool m_bIgnoreStoredValues = false;             ///< they don't fit the rules any more
    ODM::DbTechnicalPointRefC m_refItemIdOwnerTP;   ///< loses the item id
};

/// What the screen of an item works on.
struct ItemAtHandT {
    int m_eTask = TK_Survey;  ///< the item is measured, or looked at
    ODM::DbTechnicalPointRefC m_refItemTP;
    ItemT m_item;  ///< of that point
    StringC m_strLastCode;
    bool m_bItemIdTakenOver = false;

    // Several items on one measured point
    ODM::DbTechnicalPointRefC m_refBatchBaseTP;
    ABL::IdGeneratorC* m_pBatchPointIdGenerator = nullptr;  ///< the sensor's
    StringC m_strBatchPointId;
};

/// Keeps the item at hand while somebody is asked for another one. It comes back when this object ends.
class ItemStateC {
public:
    explicit ItemStateC(ItemAtHandT& atHand) : m_atHand(atHand), m_before(atHand) {}
    ~ItemStateC() { m_atHand = m_before; }

    ItemStateC(const ItemStateC&) = delete;
    ItemStateC& operator=(const ItemStateC&) = delete;

private:
    ItemAtHandT& m_atHand;
    const ItemAtHandT m_before;
};

}  // namespace TLY
