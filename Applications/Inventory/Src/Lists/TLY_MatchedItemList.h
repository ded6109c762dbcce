#pragma once

#include "GUI_ListDynCtrl.h"
#include "TLY_MatchedItem.h"

namespace TLY {

/// What a search has found, by item id.
class MatchedItemListIteratorC : public GTK::RowDataListIteratorC {
public:
    explicit MatchedItemListIteratorC(const std::vector<MatchedItemRowDataC>& items);

    const MatchedItemRowDataC* GetMatchedItem() const { return GetRowOf<MatchedItemRowDataC>(); }

    void Refresh(bool) override {}  ///< holds what was found
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;
    const StringC& GetUniqueStr() override;  ///< an id may stand twice

private:
    StringC m_strUnique;
};

class MatchedItemListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit MatchedItemListCtrlC(MatchedItemListIteratorC* items);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colItemId = 0, colCode = 1 };
};

}  // namespace TLY
