#pragma once

#include "GUI_BaseCtrl.h"
#include "GUI_InputValidation.h"

#include <vector>

namespace GUI {

/// A choice among entries with ids, in the order added; the first one is selected until told otherwise.
class VELLOR_EXPORT ComboBoxCtrlC : public BaseCtrlC, public InputValidationC {
public:
    int AddItem(const StringC& text, int id);  ///< the id, -1 when it exists
    int AddItem(const StringC& text);          ///< takes the next free id
    bool InsertItem(int index, const StringC& text, int id);
    bool RemoveItem(int id);
    void Clear();
    int GetItemCount() const { return static_cast<int>(m_items.size()); }
    int GetItemId(int index) const;  ///< -1 for an index out of range

    // False and no change for something that is not there.
    bool SetSelectedId(int id);
    bool SetSelectedStr(const StringC& text);
    int GetSelectedId() const;  ///< -1 for none
    StringC GetSelectedStr() const;
    bool IsEmpty() const override { return GetSelectedStr().IsEmpty(); }

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    void ShowItem(const GModelC& model, int itemId) override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowNumber(double value) override;
    void ShowText(const StringC& text) override { SetSelectedStr(text); }
    void ShowNothing() override;

private:
    struct ItemT {
        int m_iId;
        StringC m_strText;
    };
    enum class SelectionT { First, Chosen, None };

    const ItemT* FindItem(int id) const;
    const ItemT* FindItem(const StringC& text) const;
    const ItemT* GetSelectedItem() const;

    std::vector<ItemT> m_items;
    SelectionT m_eSelection = SelectionT::First;
    int m_iChosenId = -1;
};

}  // namespace GUI
