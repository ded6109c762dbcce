#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace GTK {
class GtkFileComboLineC;
}
namespace GUI {
class CheckBoxCtrlC;
class ComboLineCtrlC;
}  // namespace GUI

namespace TLY {

class InventoryModelC;

/// Codes of the job, code rules, inventory data and how item ids go on.
class VELLOR_EXPORT CodeDataDialogC : public GUI::StandardDialogC {
public:
    explicit CodeDataDialogC(InventoryModelC& model);

    void OfferMergedFile();  ///< the inventory data files anew; a merged file that is to be used is selected

    void OnInitDialog() override;
    void UpdateData() override;

private:
    void EnableItemIds();

    InventoryModelC& m_model;
    GTK::GtkFileComboLineC* m_pCodeRulesFileCombo = nullptr;  ///< the dialog's, as all here
    GUI::CheckBoxCtrlC* m_pUseItemIdCtrl = nullptr;
    GTK::GtkFileComboLineC* m_pInventoryDataFileCombo = nullptr;
    GUI::ComboLineCtrlC* m_pItemIdIncrementCtrl = nullptr;
    OBS::ObserverC m_useItemIdObserver;
};

/// The first screen: closes with EC_KEY_CONT when the chosen files fit the job.
class VELLOR_EXPORT CodeDataControllerC : public GUI::ControllerC {
public:
    explicit CodeDataControllerC(InventoryModelC* model);

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF5Pressed() override;

protected:
    enum ControllerIdT { CTL_MergeFiles = 2 };
    enum DialogIdT { DLG_CodeData = 1 };

    InventoryModelC& GetInventoryModel() const;
    CodeDataDialogC* GetCodeDataDialog() const;
};

}  // namespace TLY
