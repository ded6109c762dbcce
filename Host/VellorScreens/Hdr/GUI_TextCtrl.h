#pragma once

#include "GUI_BaseCtrl.h"

namespace GUI {

/// Read-only text of several lines, scrolled to its end.
class VELLOR_EXPORT TextCtrlC : public BaseCtrlC {
public:
    explicit TextCtrlC(const StringC& text = StringC());

    void SetText(const StringC& text);
    StringC GetText() const { return m_strText; }
    /// In front of the text, by its address; empty for none.
    void SetIcon(const StringC& address);

    bool AcceptsFocus() const override { return false; }
    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    void ShowItem(const GModelC& model, int itemId) override;
    void ShowText(const StringC& text) override { SetText(text); }
    void ShowNothing() override { SetText(StringC()); }

private:
    StringC m_strText;
    StringC m_strIcon;
};

}  // namespace GUI
