#pragma once

#include "GUI_BaseCtrl.h"

#include <vector>

namespace GUI {

/// The buttons of a block choose one among them; without a block, all of the dialog.
class VELLOR_EXPORT RadioButtonCtrlC : public BaseCtrlC {
public:
    explicit RadioButtonCtrlC(const StringC& label = StringC(), int value = 0);

    bool IsSelected() const { return m_bSelected; }
    void SetSelected();
    int GetValue() const { return m_iValue; }
    RadioButtonCtrlC* GetSelectedSibling() const;  ///< null when none is on
    bool SelectSibling(int value);                 ///< false when no button has it

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    void ShowItem(const GModelC& model, int itemId) override;
    void StoreItem(GModelC& model, int itemId) const override;

private:
    std::vector<RadioButtonCtrlC*> GetSiblings() const;  ///< this one included

    int m_iValue;
    bool m_bSelected = false;
};

}  // namespace GUI
