#pragma once

#include "ABL_PointCodeDialog.h"
#include "GUI_ComboLineCtrl.h"
#include "TLY_Codelist.h"

namespace TLY {

class InventoryModelC;
struct DataItemT;

/// Point id, item id, code, and a line for each attribute that applies.
class VELLOR_EXPORT ItemDialogC : public ABL::PointCodeDialogC {
public:
    enum LineT { LN_ItemId = 102 };

    /// @param usesItemId false for a point that is only a part of an item
    ItemDialogC(InventoryModelC& model, bool usesItemId);
    ~ItemDialogC() override;

    /// False when something is missing, the user thinks better of it, or the job fails; the user knows why.
    virtual bool ValidateItem();
    virtual void StoreItem();  ///< code, values and what another point loses by it, inside the caller's transaction
    void PrepareNextItem();

    virtual void TakeItemIdFromAnnotation3(const StringC& annotation);
    virtual void TakeOverFoundItem();
    /// As if the user had typed it, with all that is known of this item, and in its spelling.
    virtual void EnterItemId(const StringC& id);

    void OnInitDialog() override;
    void OnFocusedCtrlChanged(int ctrlId) override;
    bool IsChanged() const override;

protected:
    void SetItemId(const StringC& text);               ///< without what is known of this item
    virtual void TakeOverData(const DataItemT& item);  ///< what the inventory data file has of it
    virtual void OfferItemId();                        ///< the next one, when ids are counted
    /// Another point has the item id: may it come here? Base: asks the user.
    virtual bool MayTakeItemIdFrom(const ODM::DbTechnicalPointRefC& owner);
    /// Whether code and values of a point go along when its item id goes to another one. Throws ODM::DbErrorC.
    virtual bool GoesWithItemId(const ODM::DbTechnicalPointRefC& /*owner*/) const { return true; }
    /// Whether that point then has no code any more. Base: what goes along is gone there. Throws ODM::DbErrorC.
    virtual bool LosesCode(const ODM::DbTechnicalPointRefC& owner) const { return GoesWithItemId(owner); }

    ODM::DbVariantC GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const override;
    bool AdaptAttribute(ABL::CodeAttributeLineC& line) override;
    void FocusFirstInput() override;
    std::vector<StringC> GetInputs() const override;
    ABL::CodeAttributeLineC* FindCodeAttributeComboline(const StringC& name) const;  ///< null when there is none

    InventoryModelC& m_model;
    GUI::ComboLineCtrlC* m_pItemId = nullptr;  ///< the dialog's; null when no item ids are in use

private:
    void OnItemIdEntered(const StringC& id);
    void TakeOverPoint(const ODM::DbTechnicalPointRefC& point);
    void ShowItem(const StringC& code);
    void ShowTypedValues();
    bool CheckRanges();
    bool CheckParents();
    bool CheckThirdNote();
    bool CheckItemIdOwner();

    GUI::ModelHandlerC m_modelHolder;  ///< the model's pointer into this dialog is cleared at its end
    CodeC m_itemDataDescription;       ///< of an item that was read from the job
    StringC m_strThirdNote;            ///< in whose place an item id comes
    OBS::ObserverC m_itemIdObserver;
};

}  // namespace TLY
