#pragma once

#include "GMP_Undefined.h"
#include "GSV_CoordPnt.h"
#include "GSV_GeospatialViewType.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace GSV {

/// A place in the plane of a view, metres, the second value upwards.
struct PlaneT {
    double h = std::numeric_limits<double>::quiet_NaN();
    double v = std::numeric_limits<double>::quiet_NaN();

    bool IsEmpty() const { return !(std::isfinite(h) && std::isfinite(v)); }
};

struct BoxT {
    double h0 = std::numeric_limits<double>::infinity(), v0 = h0;
    double h1 = -h0, v1 = -h0;

    bool IsEmpty() const { return !(h0 <= h1); }
    /// At least a metre wide or high: a point alone shows what is around it, and can be zoomed.
    BoxT Widened() const
    {
        constexpr double least = 1.0;
        BoxT box = *this;
        if (std::max(h1 - h0, v1 - v0) < least) {
            box.h0 = (h0 + h1 - least) / 2.0, box.h1 = box.h0 + least;
            box.v0 = (v0 + v1 - least) / 2.0, box.v1 = box.v0 + least;
        }
        return box;
    }
    /// At least half of the other one to each side, and that is no speck on it.
    bool ShowsMostOf(const BoxT& whole) const
    {
        const double width = whole.h1 - whole.h0, height = whole.v1 - whole.v0;
        return std::min(h1, whole.h1) - std::max(h0, whole.h0) >= width / 2.0 &&
               std::min(v1, whole.v1) - std::max(v0, whole.v0) >= height / 2.0 &&
               std::max(width, height) >= std::max(h1 - h0, v1 - v0) / 4.0;
    }
    void Add(const PlaneT& point)
    {
        if (!point.IsEmpty()) {
            h0 = std::min(h0, point.h), h1 = std::max(h1, point.h);
            v0 = std::min(v0, point.v), v1 = std::max(v1, point.v);
        }
    }
};

/// Where the stake view stands in the plan, and the bearing that is up in it.
struct StandT {
    double north = 0.0;
    double east = 0.0;
    double bearing = 0.0;

    PlaneT ToPlane(const PlaneT& plan) const
    {
        const double toEast = plan.h - east, toNorth = plan.v - north;
        return {toEast * std::cos(bearing) - toNorth * std::sin(bearing),
                toEast * std::sin(bearing) + toNorth * std::cos(bearing)};
    }
    PlaneT FromPlane(const PlaneT& place) const
    {
        return {east + place.h * std::cos(bearing) + place.v * std::sin(bearing),
                north - place.h * std::sin(bearing) + place.v * std::cos(bearing)};
    }
};

constexpr double INCLINATION = 0.6;  ///< of the oblique view, from the vertical

/// Where a map point lies in the plane of a view.
/// @param base height at which things without one stand in the oblique view
inline PlaneT ToPlane(GeospatialViewTypeT view, double north, double east, double height, double base)
{
    switch (view) {
        case VT_Camera:
        case VT_CrossSection:
        case VT_Centreline:
            return {east, height};
        case VT_Orbital: {
            const double above = std::isnan(height) ? 0.0 : height - base;
            return {east, north * std::cos(INCLINATION) + above * std::sin(INCLINATION)};
        }
        default:
            return {east, north};
    }
}

/// The map point seen at this place; in the oblique view the one on the ground. Upright views have no northing.
inline CoordPntC FromPlane(GeospatialViewTypeT view, const PlaneT& place)
{
    switch (view) {
        case VT_Camera:
        case VT_CrossSection:
        case VT_Centreline:
            return {GMP::UNDEFINED, place.h, place.v};
        case VT_Orbital:
            return {place.v / std::cos(INCLINATION), place.h, GMP::UNDEFINED};
        default:
            return {place.v, place.h, GMP::UNDEFINED};
    }
}

/// The part of the plane that a drawing of a certain size shows.
class MapWindowC {
public:
    MapWindowC(const BoxT& shown, int width, int height) : m_dWidth(width), m_dHeight(height)
    {
        constexpr double narrowest = 0.001;
        constexpr double margin = 0.9;
        if (shown.IsEmpty()) {
            m_dScale = 1.0;
            m_dLeft = -width / 2.0;
            m_dTop = height / 2.0;
            return;
        }
        m_dScale = margin * std::min(width / std::max(shown.h1 - shown.h0, narrowest),
                                     height / std::max(shown.v1 - shown.v0, narrowest));
        m_dLeft = (shown.h0 + shown.h1) / 2.0 - width / 2.0 / m_dScale;
        m_dTop = (shown.v0 + shown.v1) / 2.0 + height / 2.0 / m_dScale;
    }

    double GetLeft() const { return m_dLeft; }    ///< metres at the left border
    double GetTop() const { return m_dTop; }      ///< metres at the upper border
    double GetScale() const { return m_dScale; }  ///< pixels for a metre
    double GetWidth() const { return m_dWidth; }
    double GetHeight() const { return m_dHeight; }

    /// In pixels, the second value downwards.
    PlaneT ToPixel(const PlaneT& point) const
    {
        return {(point.h - m_dLeft) * m_dScale, (m_dTop - point.v) * m_dScale};
    }

private:
    double m_dWidth, m_dHeight;
    double m_dLeft, m_dTop, m_dScale;
};

}  // namespace GSV
