#pragma once

#include "GUI_Dialog.h"
#include "GUI_FunctionKeyEvent.h"

#include <nlohmann/json_fwd.hpp>

namespace GUI {

/// A list of entries with pictures, one of them highlighted.
class VELLOR_EXPORT BitmapTextSelectDialogC : public DialogC, public FunctionKeyEventI {
public:
    /// The highlighted id is always written into this item of the controller's model; -1 for none.
    BitmapTextSelectDialogC(int modelItemId, const StringC& title);

    bool AddItem(int id, const StringC& text, const StringC& text2, const StringC& picture);
    bool SetSelectedId(int id);  ///< false for an unknown id
    int GetSelectedId() const { return m_iSelected; }

    void OnDialogActivated() override;

private:
    friend class ScreenC;
    struct ItemT {
        int m_iId;
        StringC m_strText, m_strText2, m_strPicture;
    };
    void StoreSelection();
    void Describe(nlohmann::json& items) const;

    int m_iModelItemId;
    std::vector<ItemT> m_items;
    int m_iSelected = -1;
};

}  // namespace GUI
