/*
 * Implements a number field that also serves as a slider and as a field for time spans. Typed text
 * goes through ReadTyped, Parse and the range check before Operate stores it and raises the
 * events. Format is the way back from number to text, and several checks rely on parsing its
 * result again. Values set by the program skip the range, which CheckRange tests later. An
 * undefined value stands for an empty field.
 */
#include "GUI_EditValueCtrl.h"

#include "API_HostTexts.h"
#include "CTT_Compare.h"
#include "GMP_Undefined.h"
#include "GUI_Arguments.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_GModel.h"
#include "GUI_ItemValue.h"
#include "GUI_Message.h"
#include "GUI_ValueText.h"

#include <cmath>
#include <limits>

namespace GUI {

// Starts empty and with an infinite range, so any number fits until SetRangeStd narrows it.
EditValueCtrlC::EditValueCtrlC(int kind)
    : m_iKind(kind),
      m_dValue(GMP::UNDEFINED),
      m_dMin(-std::numeric_limits<double>::infinity()),
      m_dMax(std::numeric_limits<double>::infinity()),
      m_dLimit(GMP::UNDEFINED)
{
}

bool EditValueCtrlC::SetValueStd(double value)
{
    // Stored without a range check and marked as not changed by the user.
    m_dValue = value;
    SetInputChanged(false);
    CountRevision();
    return true;
}

void EditValueCtrlC::SetEmpty()
{
    SetValueStd(GMP::UNDEFINED);
}

bool EditValueCtrlC::IsEmpty() const
{
    return GMP::IsNAN(m_dValue);
}

bool EditValueCtrlC::IsWhollyShown() const
{
    // False when the display rounds: 1.234 shown as 1.23 reads back as 1.23. Text that can't be
    // parsed gives false as well.
    return IsEmpty() || Parse(Format(m_dValue)) == m_dValue;
}

bool EditValueCtrlC::SetRangeStd(double min, double max)
{
    // Written as a negation so that NaN is refused too, as any comparison with it is false.
    if (!(min <= max)) {
        return false;
    }
    m_dMin = min;
    m_dMax = max;
    CountRevision();
    return true;
}

bool EditValueCtrlC::SetDecimalPlaces(int places)
{
    if (places < -1 || places > 12) {
        return false;
    }
    m_iDecimals = places;
    CountRevision();
    return true;
}

void EditValueCtrlC::SetUnitText(const StringC& unit)
{
    m_strUnit = unit;
    CountRevision();
}

void EditValueCtrlC::SetTimeSpan(bool span)
{
    m_bTimeSpan = span;
    CountRevision();
}

void EditValueCtrlC::SetLimit(double limit)
{
    m_dLimit = limit;
    CountRevision();
}

void EditValueCtrlC::SetBeyondLimit(bool beyond)
{
    m_bBeyondLimit = beyond;
    CountRevision();
}

void EditValueCtrlC::SetLevels(int start, int min, int max)
{
    SetRangeStd(min, max);
    SetValueStd(start);
}

int EditValueCtrlC::GetLevel() const
{
    // Halves are rounded away from zero, so 2.5 gives 3. An empty field gives 0, which may lie
    // outside the range.
    return IsEmpty() ? 0 : static_cast<int>(std::lround(m_dValue));
}

void EditValueCtrlC::SetKind(int kind)
{
    m_iKind = kind;
    CountRevision();
}

void EditValueCtrlC::Describe(nlohmann::json& state, int firstRow, int rows) const
{
    // JSON has no infinity or NaN, so an open limit or an empty value becomes null.
    const auto numberOrNull = [](double value) { return std::isfinite(value) ? nlohmann::json(value) : nullptr; };
    BaseCtrlC::Describe(state, firstRow, rows);
    state["class"] = "EditValueCtrl";
    state["kind"] = m_iKind;
    state["text"] = Format(m_dValue).ToUtf8();
    state["value"] = numberOrNull(m_dValue);
    state["unit"] = GetUnit().ToUtf8();
    state["min"] = numberOrNull(m_dMin);
    state["max"] = numberOrNull(m_dMax);
    state["decimals"] = m_iDecimals;
    state["empty"] = IsEmpty();
    if (IsBeyondLimit()) {
        state["beyond"] = true;
    }
}

bool EditValueCtrlC::Operate(const std::string& call, const nlohmann::json& arguments, std::string& error)
{
    const bool isSlider = m_iKind == IC_Slider;
    // A slider answers only to "Level" and the other kinds to "Enter"; other calls go to the base
    // class.
    if (call != (isSlider ? "Level" : "Enter")) {
        return BaseCtrlC::Operate(call, arguments, error);
    }
    double value = m_dValue;
    if (!IsWritable(error) || !ReadTyped(GetText(arguments, 0), value, error)) {
        return false;
    }
    if (isSlider) {
        // Moving a slider to where it stands raises no event. Unlike "Enter", a move has no
        // Editing before it.
        if (value != m_dValue) {
            m_dValue = value;
            SetInputChanged();
            RaiseEvent(EV_Chosen);
        }
        return true;
    }
    const auto lifeMark = GetLifeMark();
    RaiseEvent(EV_Editing);
    // The Editing handler may have deleted the control. While it runs, m_dValue still holds the
    // old number.
    if (!lifeMark.expired()) {
        m_dValue = value;
        SetInputChanged();
        RaiseEvent(EV_Entered);
    }
    return true;
}

bool EditValueCtrlC::ReadTyped(const StringC& text, double& value, std::string& error) const
{
    StringC typed = text;
    typed.Trim();
    // Clearing the field is accepted whatever the range.
    if (typed.IsEmpty()) {
        value = GMP::UNDEFINED;
        return true;
    }
    const auto parsed = Parse(typed);
    StringC refusal;
    if (parsed) {
        // The caller's value is overwritten even if the range then refuses it, so it counts only
        // when true is returned.
        value = *parsed;
        // A limit may lie a little inside of what is shown for it in the user's unit.
        for (const double limit : {m_dMin, m_dMax}) {
            // A maximum of 30 m is shown as 98.43 ft with two decimals, but 98.43 ft is about
            // 30.0015 m. Typing the shown limit would fail, so it is taken as the limit itself.
            if (!IsInRange(value) && Parse(Format(limit)) == parsed) {
                value = limit;
            }
        }
        if (IsInRange(value)) {
            return true;
        }
        refusal = GetRangeText();
    } else {
        constexpr int howToTypeTimes = 8742;
        refusal = StringC(0, m_bTimeSpan ? howToTypeTimes : HT_InvalidInput);
    }
    ShowInfoText(refusal);
    error = refusal.ToUtf8();
    return false;
}

std::optional<double> EditValueCtrlC::Parse(StringC text) const
{
    if (m_bTimeSpan) {
        return ParseTimeSpan(text);
    }
    const int rest = text.GetLength() - m_strUnit.GetLength();
    // Cuts off a typed unit: with the unit "m", "12m" becomes "12". Text that is just the unit is
    // left whole, as rest is 0 then. Only a unit from SetUnitText is cut here.
    if (!m_strUnit.IsEmpty() && rest > 0 && text.Mid(rest) == m_strUnit) {
        text = text.Left(rest);
    }
    return ParseValue(text, m_iKind, m_dValue);
}

bool EditValueCtrlC::CheckRange()
{
    // An empty field passes; whether input is required isn't decided here.
    if (IsEmpty() || IsInRange(m_dValue)) {
        return true;
    }
    ShowInfoText(GetRangeText());
    return false;
}

bool EditValueCtrlC::IsInRange(double value) const
{
    // Both limits belong to the range, and NaN is never inside.
    return value >= m_dMin && value <= m_dMax;
}

bool EditValueCtrlC::IsBeyondLimit() const
{
    // The size counts, not the sign: with a limit of 0.05, -0.07 is beyond it. An undefined limit
    // is never exceeded, but SetBeyondLimit can still mark the value.
    const bool isOverLimit = !GMP::IsNAN(m_dLimit) && !CTT::IsLessEqual(std::abs(m_dValue), m_dLimit);
    return !IsEmpty() && (m_bBeyondLimit || isOverLimit);
}

StringC EditValueCtrlC::GetRangeText() const
{
    StringC text;
    if (m_bTimeSpan) {
        text.Format(StringC(0, HT_EnterTime), Format(m_dMin), Format(m_dMax));
        return text;
    }
    const StringC unit = GetUnit().IsEmpty() ? StringC() : " " + GetUnit();
    // An open side is left out of the message. The unit follows the last number only.
    if (!std::isfinite(m_dMin)) {
        text.Format(StringC(0, HT_AllowedTo), Format(m_dMax) + unit);
    } else if (!std::isfinite(m_dMax)) {
        text.Format(StringC(0, HT_AllowedFrom), Format(m_dMin) + unit);
    } else {
        text.Format(StringC(0, HT_AllowedRange), Format(m_dMin), Format(m_dMax) + unit);
    }
    return text;
}

StringC EditValueCtrlC::Format(double value) const
{
    return m_bTimeSpan ? FormatTimeSpan(value)
                       : FormatValue(value, m_iKind, 0, 0, GetDecimalsBeyond(value, m_dLimit, m_iKind, m_iDecimals));
}

StringC EditValueCtrlC::GetUnit() const
{
    if (m_bTimeSpan) {
        return "h:mm:ss";  // else 6:00 would pass for hours
    }
    // A unit from SetUnitText takes precedence over that of the kind.
    return m_strUnit.IsEmpty() ? UnitText(m_iKind) : m_strUnit;
}

void EditValueCtrlC::StoreItem(GModelC& model, int itemId) const
{
    if (IsEmpty()) {
        model.SetItemEmpty(itemId);
    } else if (IsTextItem(model, itemId)) {
        // A text item receives the number as displayed, so it is rounded to the shown decimals;
        // other items get the full value.
        WriteText(model, itemId, Format(m_dValue));
    } else {
        WriteNumber(model, itemId, m_dValue);
    }
}

void EditValueCtrlC::ShowText(const StringC& text)
{
    if (text.IsEmpty()) {
        SetEmpty();
    } else if (const auto value = Parse(text)) {
        SetValueStd(*value);
    }
}

}  // namespace GUI
