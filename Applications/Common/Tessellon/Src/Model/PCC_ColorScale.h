#pragma once

#include "API_String.h"
#include "PCC_Color.h"

#include <memory>
#include <vector>

namespace PCC {

struct ColorStop {
    Color m_color;
    double m_dValue = 0.0;  ///< deviation, metres
};

/// Colours of deviations: fixed at the stops, interpolated in between. Several owners may share one; a change calls
/// for CalculateScale before the next colour is asked for.
class ColorScale {
public:
    virtual ~ColorScale() = default;

    static std::shared_ptr<ColorScale> Create();
    /// With the name, calculated.
    static std::shared_ptr<ColorScale> Clone(const std::shared_ptr<ColorScale>& source);
    /// The same stops, in any order; names don't matter.
    static bool IsEqual(const std::shared_ptr<ColorScale>& a, const std::shared_ptr<ColorScale>& b);

    /// At the end; CalculateScale sorts.
    void AddStop(const ColorStop& stop) { m_Stops.push_back(stop); }
    void RemoveStop(int index);
    /// The first with this colour and value, -1 when there is none.
    int FindStop(const ColorStop& stop) const;
    int StopCount() const { return static_cast<int>(m_Stops.size()); }

    /// Sorts the stops; those of equal value keep their order. False for fewer than two or without a range.
    bool CalculateScale();

    Color GetColor(double value) const;
    static Color InterpolateColor(const ColorStop& lower, const ColorStop& upper, double value);
    /// From 0 at the largest stop to 1 at the smallest.
    double GetScalePosition(double value) const;

    StringC m_strName;  ///< of the template
    double m_dMinimum = 0.0;
    double m_dRange = 0.0;
    std::vector<ColorStop> m_Stops;
};

}  // namespace PCC
