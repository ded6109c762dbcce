#pragma once

#include "GUI_Dialog.h"
#include "GUI_FunctionKeyEvent.h"

#include <nlohmann/json_fwd.hpp>

namespace GUI {

/// A menu of pictures with texts, in the order added.
class VELLOR_EXPORT GraphMenuDialogC : public DialogC, public FunctionKeyEventI {
public:
    explicit GraphMenuDialogC(const StringC& title = StringC(), int helpId = 0, int = 0) : DialogC(title, helpId) {}

    /// An id that exists is renewed in its place, a removed one returns to its old place.
    bool AddItem(const StringC& icon, const StringC& focusIcon, const StringC& title, const StringC& description, int,
                 int itemId);
    bool RemoveItem(int itemId);
    void RemoveAllItems();
    void SetGroup(int itemId, const StringC& group);  ///< the heading under which the page shows the item
    bool SetSelection(int itemId);

    virtual void OnItemChosen(int itemId);  ///< base: (7, item id) on the dialog's subject

private:
    friend class ScreenC;
    struct ItemT {
        int m_iId;
        bool m_bRemoved;
        StringC m_strIcon, m_strTitle, m_strDescription, m_strGroup = {};
    };
    ItemT* FindItem(int itemId);
    void Describe(nlohmann::json& items) const;

    std::vector<ItemT> m_items;
    int m_iSelected = -1;
};

}  // namespace GUI
