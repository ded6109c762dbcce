#pragma once

#include "API_Export.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "TLY_Codelist.h"

#include <memory>
#include <vector>

namespace GUI {
class ComboLineCtrlC;
}

namespace TLY {

class CodeAttributeCombolineC;
class InventoryModelC;

/// Point id, item id, code, and a line for each attribute that applies.
class VELLOR_EXPORT ItemDialogC : public GUI::StandardDialogC {
public:
    enum SetValuesT { SV_Last = 1, SV_Default = 2 };

    explicit ItemDialogC(InventoryModelC& model);
    ~ItemDialogC() override;

    bool ValidateItem();  ///< false when something is missing or the user thinks better of it; the user knows why
    /// Code and values into the job, inside the caller's transaction. False: undo it all.
    bool StoreItem();
    void PrepareNextItem();
    void SetValues(SetValuesT which);

    virtual void TakeItemIdFromAnnotation3(const StringC& annotation);
    virtual void TakeOverFoundItem();

    void OnInitDialog() override;
    void OnDialogActivated() override;
    void RefreshControls() override;
    void OnFocusedCtrlChanged(int ctrlId) override;

protected:
    virtual void OnCodeChanged();
    virtual void OnItemIdChanged();
    virtual void OnCodeAttributeChanged(unsigned index, int which);

    CodeAttributeCombolineC* FindCodeAttributeComboline(const StringC& name) const;  ///< null when there is none

    InventoryModelC& m_model;
    GUI::ComboLineCtrlC* m_pPointID = nullptr;  ///< the dialog's, as the next two
    GUI::ComboLineCtrlC* m_pItemID = nullptr;   ///< null when no item ids are in use
    GUI::ComboLineCtrlC* m_pPointCode = nullptr;
    /// All attributes of the code in the job's order, also those that do not apply and aren't shown.
    std::vector<CodeAttributeCombolineC*> m_vecCodeAttributeCombolines;

private:
    OBS::ObserverC m_codeObserver;
    OBS::ObserverC m_itemIdObserver;
    StringC m_strInitialCode;
    CodeC m_itemDataDescription;  ///< of an item that was read from the job
    bool m_bItemIdOwnerConfirmed = false;
};

}  // namespace TLY
