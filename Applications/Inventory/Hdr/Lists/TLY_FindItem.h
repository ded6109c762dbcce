#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace TLY {

class InventoryModelC;
class MatchedItemRowDataC;

/// Asks for the end of an item id. Finds the item in the list of points, which then stands on it, or in the job and the
/// inventory data file, and the model has it then; m_eFindItemMode decides. Closes with EC_KEY_CONT.
class VELLOR_EXPORT FindItemControllerC : public GUI::ControllerC {
public:
    explicit FindItemControllerC(InventoryModelC* model);

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;

private:
    enum ControllerIdT { CTL_ChooseItem = 1 };
    enum DialogIdT { DLG_FindItem = 1 };
    enum LineT { LN_ItemId = 1 };

    InventoryModelC& GetInventoryModel() const;
    void TakeItem(const MatchedItemRowDataC& item);
};

}  // namespace TLY
