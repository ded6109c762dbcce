/*
 * Turns the results of a stake calculator into JSON: numbers under their names, and finished text
 * lines for a panel. DescribeGuidance hands the values one by one to PanelC, where Add stores a
 * number and a line and Keep only the number. Undefined values leave no trace, and the order of
 * the Add calls is the order of the lines.
 */
#include "GSV_Guidance.h"

#include "GMP_Undefined.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "MAT_StakeCalculator.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

namespace GSV {
namespace {

using ValueT = MAT::StakeCalculatorC::ValueT;

// Serves for one description: TakeState moves the collected values out, so nothing may be added
// afterwards.
class PanelC {
public:
    explicit PanelC(const MAT::StakeCalculatorC& calculator) : m_calculator(calculator) {}

    /// @param positive, negative stand before the amount
    void Add(const char* name, double value, const char* positive, const char* negative, bool isHeight = false,
             int kind = GUI::IC_Distance)
    {
        if (GMP::IsNAN(value)) {
            return;
        }
        m_values[name] = value;
        // Used for both texts below, so that the sign and the amount are rounded alike.
        const int decimals = GetDecimals(value, isHeight, kind);
        const StringC signedText = GUI::FormatValue(value, kind, 1, 0, decimals);
        const char* const sign = signedText.Left(1) == L"-" ? negative : positive;  // nothing is less than 0.000
        const bool isInside =
            isHeight ? m_calculator.IsWithinVerticalTolerance() : m_calculator.IsWithinHorizontalTolerance();
        // Lines for heights are large in height mode, the others in all other modes.
        m_lines.push_back({{"text", sign + GUI::FormatValue(std::abs(value), kind, 1, 0, decimals).ToUtf8()},
                           {"large", isHeight == (m_calculator.GetMode() == MAT::StakeCalculatorC::SM_Height)},
                           {"inside", isInside}});
    }
    void Add(const char* name, const ValueT& value, const char* positive, const char* negative,
             int kind = GUI::IC_Distance)
    {
        // An invalid value is handed on as undefined, for which the other Add writes nothing.
        Add(name, value.valid ? value.value : GMP::UNDEFINED, positive, negative, false, kind);
    }
    /// Not in the panel at present.
    void Keep(const char* name, const ValueT& value)
    {
        if (value.valid && !GMP::IsNAN(value.value)) {
            m_values[name] = value.value;
        }
    }

    nlohmann::json TakeState()
    {
        if (!m_lines.empty()) {
            m_values["panel"] = std::move(m_lines);
        }
        return std::move(m_values);
    }

private:
    /// What is beyond a limit never reads like it.
    int GetDecimals(double value, bool isHeight, int kind) const
    {
        if (kind != GUI::IC_Distance) {
            return -1;
        }
        const auto [first, second] = isHeight ? m_calculator.GetVerticalLimits() : m_calculator.GetHorizontalLimits();
        // The larger number of decimals serves both limits. With a limit of 0.02, a value of 0.024
        // shown with two decimals would read 0.02, as if it were on the limit.
        return std::max(GUI::GetDecimalsBeyond(value, std::abs(first), kind),
                        GUI::GetDecimalsBeyond(value, std::abs(second), kind));
    }

    const MAT::StakeCalculatorC& m_calculator;
    nlohmann::json m_values = nlohmann::json::object();
    nlohmann::json m_lines = nlohmann::json::array();
};

}  // namespace

nlohmann::json DescribeGuidance(MAT::StakeCalculatorC& calculator)
{
    PanelC panel(calculator);
    if (!calculator.IsEnabled()) {
        // A calculator that is not enabled gives an empty object, without a panel.
        return panel.TakeState();
    }
    const MAT::StakeCalculatorC::ResultC& result = calculator.GetResult();
    // Both branches deliver the same four names; only the pair that suits the mode gets lines in
    // the panel.
    if (calculator.IsPolar()) {
        panel.Add("turn", result.turnLeftRight, "↻ ", "↺ ", GUI::IC_Angle);
        panel.Add("distance", result.goDistance, "↑ ", "↓ ");
        panel.Keep("forward", result.goInOut);
        panel.Keep("right", result.goLeftRight);
    } else {
        panel.Add("forward", result.longitudinal, "↑ ", "↓ ");
        panel.Add("right", result.lateral, "→ ", "← ");
        panel.Keep("turn", result.turnLeftRight);
        panel.Keep("distance", result.goDistance);
    }
    panel.Add("station", result.station, "⌖ ", "⌖ −", GUI::IC_Chainage);
    if (calculator.GetOrientation() == MAT::StakeCalculatorC::OR_Alignment && !calculator.IsPolar()) {
        panel.Keep("chainageDifference", result.chainageDifference);  // the way ahead and to the side says the same
        panel.Keep("offsetDifference", result.offsetDifference);
    } else {
        panel.Add("chainageDifference", result.chainageDifference, "⇡ ", "⇣ ");
        panel.Add("offsetDifference", result.offsetDifference, "⇢ ", "⇠ ");
    }

    panel.Add("deviation", calculator.GetDistance(), "↔ ", "↔ ");

    const MAT::StakeDeltaC& deltas = calculator.GetDeltas();
    // Shared by the calls below, and used only after the getter has returned true.
    double value = 0.0;
    if (deltas.GetDeltaNorthing(value)) {
        panel.Add("north", value, "ΔN ", "ΔN −");
    }
    if (deltas.GetDeltaEasting(value)) {
        panel.Add("east", value, "ΔE ", "ΔE −");
    }
    if (deltas.GetDeltaHeight(value)) {
        panel.Add("height", value, "ΔH ", "ΔH −", true);
    }
    if (deltas.GetHeight(value)) {
        panel.Add("elevation", value, "H ", "H −", true);
    }
    return panel.TakeState();
}

}  // namespace GSV
