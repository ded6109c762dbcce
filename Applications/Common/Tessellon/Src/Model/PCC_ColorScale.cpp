/*
 * Finds the colour for a deviation by interpolating between sorted stops. CalculateScale sorts
 * them and stores the smallest value and the range, on which GetColor and GetScalePosition rely.
 * After stops are added or removed it has to run again before either is called.
 */
#include "PCC_ColorScale.h"

#include "API_Assert.h"

#include <algorithm>
#include <cmath>

namespace PCC {

namespace {

constexpr double SAME_VALUE = 1e-12;

bool IsEqualStop(const ColorStop& a, const ColorStop& b)
{
    return a.m_color == b.m_color && std::abs(a.m_dValue - b.m_dValue) < SAME_VALUE;
}

}  // namespace

std::shared_ptr<ColorScale> ColorScale::Create()
{
    return std::make_shared<ColorScale>();
}

std::shared_ptr<ColorScale> ColorScale::Clone(const std::shared_ptr<ColorScale>& source)
{
    auto clone = Create();
    clone->m_strName = source->m_strName;
    clone->m_Stops = source->m_Stops;
    VERIFY(clone->CalculateScale());
    return clone;
}

bool ColorScale::IsEqual(const std::shared_ptr<ColorScale>& a, const std::shared_ptr<ColorScale>& b)
{
    // Null equals nothing, not even another null.
    return a && b && a->StopCount() == b->StopCount() &&
           std::ranges::all_of(b->m_Stops, [&](const ColorStop& stop) { return a->FindStop(stop) >= 0; });
}

void ColorScale::RemoveStop(int index)
{
    if (VERIFY(index >= 0 && index < StopCount())) {
        m_Stops.erase(m_Stops.begin() + index);
    }
}

int ColorScale::FindStop(const ColorStop& stop) const
{
    const auto found = std::ranges::find_if(m_Stops, [&](const ColorStop& other) { return IsEqualStop(stop, other); });
    return found == m_Stops.end() ? -1 : static_cast<int>(found - m_Stops.begin());
}

// With fewer than two stops, minimum and range stay as they were. Two stops at one value make a
// hard edge; the stable sort keeps each colour on its side of it.
bool ColorScale::CalculateScale()
{
    if (!VERIFY(m_Stops.size() > 1)) {
        return false;
    }
    std::ranges::stable_sort(m_Stops, {}, &ColorStop::m_dValue);
    m_dMinimum = m_Stops.front().m_dValue;
    m_dRange = m_Stops.back().m_dValue - m_dMinimum;
    return m_dRange > SAME_VALUE;
}

Color ColorScale::GetColor(double value) const
{
    if (value <= m_dMinimum) {
        return m_Stops.front().m_color;
    }
    if (value >= m_dMinimum + m_dRange) {
        return m_Stops.back().m_color;
    }
    // The first stop above the value, so at a hard edge the later stop wins: with blue, then green
    // at -0.02, the value -0.02 gives green. The end can be reached when rounding puts minimum
    // plus range just above the last stop.
    auto upper = std::ranges::find_if(m_Stops, [&](const ColorStop& stop) { return stop.m_dValue > value; });
    if (upper == m_Stops.end()) {
        --upper;
    }
    return upper == m_Stops.begin() ? Color{} : InterpolateColor(*(upper - 1), *upper, value);
}

Color ColorScale::InterpolateColor(const ColorStop& lower, const ColorStop& upper, double value)
{
    const double span = upper.m_dValue - lower.m_dValue;
    if (std::abs(span) < SAME_VALUE) {
        return lower.m_color;
    }
    // Needs a value between the two stops, as part isn't limited here. The cast drops the
    // fraction: halfway from 0 to 255 gives 127, from 255 to 0 gives 128.
    const double part = (value - lower.m_dValue) / span;
    const auto interpolate = [part](unsigned char from, unsigned char to) {
        return static_cast<unsigned char>(from + static_cast<int>((to - from) * part));
    };
    return {interpolate(lower.m_color.red, upper.m_color.red), interpolate(lower.m_color.green, upper.m_color.green),
            interpolate(lower.m_color.blue, upper.m_color.blue)};
}

double ColorScale::GetScalePosition(double value) const
{
    // With stops from -0.04 to 0.04, the value 0.02 gives (0.04 - 0.02) / 0.08 = 0.25. Without a
    // range there is no division.
    return m_dRange > SAME_VALUE ? std::clamp((m_Stops.back().m_dValue - value) / m_dRange, 0.0, 1.0) : 0.0;
}

}  // namespace PCC
