#pragma once

#include "GUI_BaseCtrl.h"
#include "GUI_InputValidation.h"

#include <optional>

namespace GUI {

/// All numeric inputs. Values are SI inside and shown in the user's unit and decimals. What nobody edited comes back
/// bit for bit, what was typed comes back as typed, not as shown.
class VELLOR_EXPORT EditValueCtrlC : public BaseCtrlC, public InputValidationC {
public:
    explicit EditValueCtrlC(int kind = 5);

    bool SetValueStd(double value);                  ///< an undefined number empties
    double GetValueStd() const { return m_dValue; }  ///< the undefined number when empty
    bool SetValue(double value) { return SetValueStd(value); }
    double GetValue() const { return GetValueStd(); }
    void SetEmpty();
    bool IsEmpty() const override;
    bool IsWhollyShown() const override;

    /// Limits included. What is typed outside is refused with a notice and raises no event; code may set anything.
    bool SetRangeStd(double min, double max);
    bool SetRange(double min, double max) { return SetRangeStd(min, max); }
    bool SetDecimalPlaces(int places);      ///< up to 12; -1 the user's
    void SetUnitText(const StringC& unit);  ///< for plain numbers
    void SetTimeSpan(bool span);            ///< hours in place of a time of day
    /// For a deviation: beyond this one, to either side, it reads so and catches the eye. Undefined for none.
    void SetLimit(double limit);
    /// The same for a value that isn't judged by its size alone: the application has found it bad.
    void SetBeyondLimit(bool beyond);
    void SetLevels(int start, int min, int max);
    int GetLevel() const;

    int GetKind() const { return m_iKind; }
    void SetKind(int kind);  ///< keeps the value

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    bool CheckRange() override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowNumber(double value) override { SetValueStd(value); }
    void ShowText(const StringC& text) override;
    void ShowNothing() override { SetEmpty(); }

private:
    /// What the user typed as a value inside the range, undefined for nothing; false after telling why not.
    bool ReadTyped(const StringC& text, double& value, std::string& error) const;
    std::optional<double> Parse(StringC text) const;
    bool IsInRange(double value) const;
    bool IsBeyondLimit() const;
    StringC GetRangeText() const;
    StringC Format(double value) const;
    StringC GetUnit() const;

    int m_iKind;
    double m_dValue;
    double m_dMin;
    double m_dMax;
    double m_dLimit;
    bool m_bBeyondLimit = false;
    int m_iDecimals = -1;
    StringC m_strUnit;
    bool m_bTimeSpan = false;
};

}  // namespace GUI
