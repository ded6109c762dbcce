#pragma once

#include "GUI_BaseCtrl.h"
#include "GUI_InputValidation.h"

#include <initializer_list>
#include <memory>

namespace GUI {

class ComboBoxCtrlC;
class ComboBoxDynCtrlC;
class EditStringCtrlC;
class EditValueCtrlC;

/// What a line takes; also the kinds of FormatValue and UnitText.
enum InputControlT {
    IC_String = 1,
    IC_Int = 2,
    IC_Float = 3,
    IC_Value = 5,
    IC_Time = 6,         ///< date-time, shows its time of day
    IC_Date = 7,         ///< date-time, shows its date
    IC_SubDistance = 8,  ///< metres, as the next two
    IC_Distance = 9,
    IC_Chainage = 10,
    IC_Angle = 11,  ///< radians, as the next three
    IC_Azimuth = 14,
    IC_AngleHz = 15,
    IC_AngleV = 16,
    IC_Ppm = 17,        ///< fraction; 0.0001 shows as 100
    IC_IpAddress = 18,  ///< 32 bits, the first number highest
    IC_Slider = 22,     ///< level
    IC_ComboBox = 24,
    IC_ComboBoxDyn = 25,
    IC_Grade = 26,  ///< tangent, shown in percent
    IC_Slope = 27,  ///< tangent, shown as 1:n
    IC_Grade2 = 28,
    IC_Grade3 = 29,
};

/// A label and one input. State, focus, emptiness and changes of the line are those of its input.
class VELLOR_EXPORT ComboLineCtrlC : public BaseCtrlC, public InputValidationC {
public:
    using InputControlT = GUI::InputControlT;
    using enum GUI::InputControlT;

    explicit ComboLineCtrlC(int kind);
    ComboLineCtrlC(int id, const StringC& label, int kind);
    ~ComboLineCtrlC() override;

    bool SetInputCtrl(BaseCtrlC* input, int kind);  ///< owned when true
    BaseCtrlC* GetInputCtrl() const { return m_pInput; }
    int GetInputControlType() const { return m_iKind; }
    /// Makes a shown line one of another kind; the value is emptied unless both are numbers.
    bool SetInputInputControlType(int kind);

    // The inputs; null for a line of another kind.
    virtual EditStringCtrlC* GetStringInputCtrl() const;
    ComboBoxCtrlC* GetComboBoxInputCtrl() const;
    ComboBoxDynCtrlC* GetComboBoxDynInputCtrl() const;
    EditValueCtrlC* GetValueInputCtrl() const;  ///< for every numeric kind
    EditValueCtrlC* GetIntInputCtrl() const;
    EditValueCtrlC* GetFloatInputCtrl() const;
    EditValueCtrlC* GetTimeInputCtrl() const;
    EditValueCtrlC* GetDateInputCtrl() const;
    EditValueCtrlC* GetSubDistanceInputCtrl() const;
    EditValueCtrlC* GetDistanceInputCtrl() const;  ///< for chainages as well
    EditValueCtrlC* GetChainageInputCtrl() const;
    EditValueCtrlC* GetAngleInputCtrl() const;  ///< for azimuths as well
    EditValueCtrlC* GetAngleHzInputCtrl() const;
    EditValueCtrlC* GetAngleVInputCtrl() const;
    EditValueCtrlC* GetGradeInputCtrl() const;
    EditValueCtrlC* GetSliderInputCtrl() const;

    void SetValue(double value);
    void SetText(const StringC& text);  ///< an empty text empties
    void SetEmpty();

    virtual bool HasList() const;
    virtual void OpenList();

    void SetId(int id) override;
    bool SetCtrlState(CtrlStateT state) override;
    CtrlStateT GetCtrlState() const override;
    void OnFocusGot() override;
    void OnFocusLost() override;
    bool IsInputChanged() const override;
    void SetInputChanged(bool changed = true) override;
    bool IsWhollyShown() const override { return m_pInput->IsWhollyShown(); }
    void SetEmptyAllowed(bool allowed) override;
    bool IsEmptyAllowed() const override;
    bool IsEmpty() const override;
    int Validate() override;
    void RaiseEvent(int code) override;
    void InitCtrl() override;
    void ExitCtrl() override;
    void Refresh() override;

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    bool CheckRange() override;
    void ShowItem(const GModelC& model, int itemId) override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowNumber(double value) override;
    void ShowText(const StringC& text) override;
    void ShowNothing() override;

private:
    class InputHolderC;

    void DeleteInput();
    InputValidationC* GetInputValidation() const;
    EditValueCtrlC* GetValueInputCtrl(std::initializer_list<int> kinds) const;

    std::unique_ptr<InputHolderC> m_pInputHolder;
    int m_iKind;
    BaseCtrlC* m_pInput = nullptr;  ///< always there once the line is made
    bool m_bInitialised = false;
};

}  // namespace GUI
