#pragma once

#include "PCC_Point.h"

#include <string>
#include <vector>

namespace PCC {

class ColorScale;
class PointCloudI;

/// One compared point.
struct DeviationT {
    double m_dDistance = 0.0;
    Point m_point;
    const PointCloudI* m_pCloud = nullptr;
    unsigned m_uIndex = 0;  ///< in its cloud
};

/// By their size, whatever their sign.
void SortLargestFirst(std::vector<DeviationT>& deviations);

/// Places in the sorted list of those that no larger one of the same sign lies beside, closer than this: one for each
/// bulge and each dent.
std::vector<std::size_t> FindPeaks(const std::vector<DeviationT>& largestFirst, double distance, std::size_t most);

/// All deviations in their colours, seen from the side that shows most of them: walls from the front, terrain from
/// above with north at the top.
class DeviationPicture {
public:
    struct PlaceT {
        double m_dRight;
        double m_dDown;
    };

    /// Not without deviations.
    DeviationPicture(const std::vector<DeviationT>& largestFirst, const ColorScale& scale);

    /// "above" or where the viewer stands: "south-west".
    const std::string& GetViewpoint() const { return m_strViewpoint; }
    // Metres; places from the upper left corner.
    double GetWidth() const { return m_dWidth; }
    double GetHeight() const { return m_dHeight; }
    PlaceT GetPlace(const Point& point) const;

    const std::string& GetPng() const { return m_strPng; }

private:
    void ChooseView(const std::vector<DeviationT>& deviations);
    void Draw(const std::vector<DeviationT>& largestFirst, const ColorScale& scale);

    Point m_right{1.0, 0.0, 0.0};
    Point m_up{0.0, 1.0, 0.0};
    Point m_origin;  ///< a point of the cloud: differences keep their millimetres
    double m_dLeft = 0.0, m_dTop = 0.0;
    double m_dWidth = 0.0, m_dHeight = 0.0;
    std::string m_strViewpoint = "above";
    std::string m_strPng;
};

/// Where a direction leads: "above", "below", "north-east".
std::string GetDirectionName(const Point& direction);

std::string ToBase64(const std::string& bytes);

}  // namespace PCC
