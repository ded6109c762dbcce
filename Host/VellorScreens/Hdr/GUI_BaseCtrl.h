#pragma once

#include "GUI_Ctrl.h"

namespace GUI {

enum CtrlStateT {
    CS_Disabled = 0,
    CS_FocusUnable = 1,  ///< shows its value, takes neither focus nor input
    CS_ReadOnly = 2,     ///< the same
    CS_ReadWrite = 3,
};

/// Controls with a value. Code sets it in every state.
class VELLOR_EXPORT BaseCtrlC : public CtrlC {
public:
    using CtrlStateT = GUI::CtrlStateT;
    using enum GUI::CtrlStateT;

    virtual bool SetCtrlState(CtrlStateT state);  ///< false for an unknown state
    virtual CtrlStateT GetCtrlState() const { return m_eState; }
    bool AcceptsFocus() const override;

    /// Still to be stored: the user entered the value, or code did so for him. What code only shows isn't.
    virtual bool IsInputChanged() const { return m_bInputChanged; }
    virtual void SetInputChanged(bool changed = true) { m_bInputChanged = changed; }
    /// The same, unless the user has put back what was there: then leaving loses nothing.
    bool HasOtherInput() const;
    /// False for a value that was typed finer than the screen shows it.
    virtual bool IsWhollyShown() const { return true; }
    void RememberInput();  ///< before the user changes it

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    void ShowItem(const GModelC& model, int itemId) override;

    // One way to any input, whatever its kind. An input that has no use for a number or a text leaves it alone.
    virtual void ShowNumber(double value);
    virtual void ShowText(const StringC& text);
    virtual void ShowNothing() {}

protected:
    /// False, with the reason, when the user may not change the control.
    bool IsWritable(std::string& error) const;

private:
    CtrlStateT m_eState = CS_ReadWrite;
    bool m_bInputChanged = false;
    std::string m_strRemembered;
};

}  // namespace GUI
