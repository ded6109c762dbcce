#pragma once

#include "GSV_MapWindow.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace GSV {

/// Dots as one picture. A browser shows it at once, and needs a second for as many strokes.
class DotPictureC {
public:
    explicit DotPictureC(const MapWindowC& window);

    /// From the topmost dot to the lowest. Places and sizes are pixels of the map.
    void Add(PlaneT place, int size, std::uint16_t colour);

    /// @param colours what the numbers mean, as SVG writes it
    std::string MakePng(std::span<const std::string> colours) const;

private:
    int m_iWidth, m_iHeight;
    std::vector<std::uint32_t> m_pixels;  ///< number of the colour and 1; 0 where nothing is
    std::vector<bool> m_taken;            ///< pixels of the map with the middle of a dot: the next one there is hidden
};

}  // namespace GSV
