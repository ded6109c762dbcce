#pragma once

#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace TLY {

class InventoryModelC;

/// Asks for the end of an item id.
class FindItemDialogC : public GUI::StandardDialogC {
public:
    explicit FindItemDialogC(InventoryModelC& model);

    void OnInitDialog() override;
    void UpdateData() override;

private:
    InventoryModelC& m_model;
    GUI::ComboLineCtrlC* m_pItemId = nullptr;  ///< the dialog's
    OBS::ObserverC m_itemIdObserver;
};

/// Finds an item in the list of points, which then stands on it, or in the job and the inventory data file, and the
/// model has it then; m_eFindItemMode decides. Closes with EC_KEY_CONT.
class VELLOR_EXPORT FindItemControllerC : public GUI::ControllerC {
public:
    explicit FindItemControllerC(InventoryModelC* model);

    void OnControllerActivated() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;

private:
    enum ControllerIdT { CTL_ChooseItem = 1 };
    enum DialogIdT { DLG_FindItem = 1 };

    InventoryModelC& GetInventoryModel() const;
};

}  // namespace TLY
