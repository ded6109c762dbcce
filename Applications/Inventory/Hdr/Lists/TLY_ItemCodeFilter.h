#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"

namespace TLY {

class InventoryModelC;

/// Of which codes the lists show items: all, one, or several. Closes with EC_KEY_CONT.
class VELLOR_EXPORT ItemCodeFilterControllerC : public GUI::ControllerC {
public:
    explicit ItemCodeFilterControllerC(InventoryModelC* model);

    void OnF1Pressed() override;
    void OnF2Pressed() override;
    void OnF4Pressed() override;
    void OnF5Pressed() override;
    void OnUserEvent(int event, int ctrlId) override;

private:
    class ItemCodeFilterDialogC;
    enum DialogIdT { DLG_Filter = 1 };

    ItemCodeFilterDialogC& GetFilterDialog() const;
    void RefreshFilterKeys();
};

}  // namespace TLY
