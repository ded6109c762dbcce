#pragma once

#include "GUI_BaseCtrl.h"

namespace GUI {

class VELLOR_EXPORT CheckBoxCtrlC : public BaseCtrlC {
public:
    explicit CheckBoxCtrlC(const StringC& label = StringC());

    bool IsChecked() const { return m_bChecked; }
    virtual void SetValue(bool checked);

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowNumber(double value) override;

private:
    bool m_bChecked = false;
};

}  // namespace GUI
