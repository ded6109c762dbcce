#pragma once

#include "GUI_BaseCtrl.h"
#include "GUI_InputValidation.h"

namespace GUI {

/// Sets of characters that may be typed; any other number allows everything.
enum AllowedCharsT {
    AC_PointId = 3,
    AC_FileName = 4,
};

class VELLOR_EXPORT EditStringCtrlC : public BaseCtrlC, public InputValidationC {
public:
    using AllowedCharsT = GUI::AllowedCharsT;
    using enum GUI::AllowedCharsT;

    bool SetString(const StringC& text);
    StringC GetString() const { return m_strText; }
    void SetEmpty();
    bool IsEmpty() const override { return m_strText.IsEmpty(); }

    // For typing only: what code sets is shown and kept whole.
    bool SetCharsCountMax(int characters);
    bool SetAllowedCharsDef(int set);

    void SetMasked(bool masked);  ///< a password, in no state and no log

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    void ShowItem(const GModelC& model, int itemId) override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowText(const StringC& text) override { SetString(text); }
    void ShowNothing() override { SetEmpty(); }

private:
    bool IsAllowed(const StringC& text, std::string& error) const;

    StringC m_strText;
    int m_iCharsMax = 0;  ///< 0: any length
    int m_iAllowedChars = 0;
    bool m_bMasked = false;
};

}  // namespace GUI
