#pragma once

#include "GUI_Controller.h"
#include "TLY_MatchedItemList.h"

namespace TLY {

/// One of several items that a search has found. Closes with EC_KEY_CONT, and the choice can be read until it is gone.
class ChooseItemControllerC : public GUI::ControllerC {
public:
    explicit ChooseItemControllerC(const std::vector<MatchedItemRowDataC>& items);

    const MatchedItemRowDataC& GetChosenItem() const { return *m_items.GetMatchedItem(); }

    void OnF1Pressed() override { Close(EC_KEY_CONT); }
    void OnUserEvent(int event, int ctrlId) override;

private:
    enum DialogIdT { DLG_ChooseItem = 1 };

    MatchedItemListIteratorC m_items;
};

}  // namespace TLY
